using QuillfenVR;

namespace Tidewick.Tests.Progression;

/// <summary>A day at work.</summary>
public sealed class JobTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static VEROdiravManager Job => VEROdiravManager.Instance;
    private static T Find<T>() where T : Component => World.Current.Scenes.FindAll<T>().First();

    private static PageData Breakfast => Assets.Load<PageData>("Tasks/BreakfastTrayPage");
    private static PageData Lemons => Assets.Load<PageData>("Tasks/LemonadePage");

    private static TaskData TaskOf(params PageData[] pages)
    {
        var (order, task) = (new ObjectiveData(), new TaskData());
        order.Pages.AddRange(pages);
        task.Objectives.Add(new([order], 1f));
        return task;
    }

    private void GiveToGig(string fruit)
    {
        var gig = Find<Bot>();
        var item = World.Current.Scenes.FindAll<PickupableItem>().First(i => i.WorldItem.Data.Name == fruit && !gig.InventoryController.GetCurrentContentsItems().Contains(i.WorldItem));
        gig.InventoryController.AddItemToInventory(item.WorldItem);
        world.Run(seconds: 4); // he takes it, and has a look
    }

    [Fact]
    public void TheStoryEndsInAnEndlessStreamOfOrders()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 12);
        var board = Find<TaskBoardController>();
        Assert.True(Job.InDLCMode);
        Assert.NotNull(TidewickWatchManager.Instance.ActiveWatchDLC);
        Assert.Equal("BreakfastTray", board.CurrentTask.Name);

        GiveToGig("Apple");
        Assert.Equal(1, board.NumberOfCompleteSubtasks);
        GiveToGig("Orange");
        Assert.Equal(["BreakfastTray"], Job.StoryTasksCompleted);

        world.Run(seconds: 18);
        Assert.Equal(5, Job.StarCount);
        Assert.Equal("Lemonade", board.CurrentTask.Name);
        Assert.Equal(1, Job.CurrentTaskIndex);
        for (int i = 0; i < 3; i++) GiveToGig("Lemon");
        world.Run(seconds: 18);
        Assert.Equal(VEROdiravManager.ProgressionMode.InfiniteTasks, Job.TaskProgressionMode);
        Assert.Equal("FruitOrder", board.CurrentTask.Name);
        Assert.Equal(100, Job.GetStoryCompletionPercent());
    }

    [Fact]
    public void WorkBeginsWithTheTaskChosenAtTheDesk()
    {
        Resort.Open("VEROdirav");
        Job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, Job.TaskOrder[1]);
        world.Run(seconds: 6);
        Assert.Equal("Lemonade", Find<TaskBoardController>().CurrentTask.Name);
    }

    [Fact]
    public void APageMayComeTwice()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 12); // Gig waits for his fruit
        var board = Find<TaskBoardController>();
        int timesAllDone = 0, timesCompleted = 0;
        board.OnAllSubtasksCompleted += _ => timesAllDone++;
        board.OnTaskCompleted += _ => timesCompleted++;

        board.BeginTask(TaskOf(Breakfast, Breakfast, Lemons));
        for (int turn = 0; turn < 4; turn++)
        {
            Assert.Equal((0, 0), (timesAllDone, timesCompleted));
            board.TransitionToNextPage();
            world.Run(seconds: 2);
        }
        Assert.Equal((1, 1), (timesAllDone, timesCompleted));
    }

    [Fact]
    public void SubtasksCountOnceHoweverThePageIsLeft()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 12);
        var board = Find<TaskBoardController>();
        board.BeginTask(TaskOf(Breakfast, Lemons));
        board.TransitionToNextPage();
        world.Run(seconds: 2);
        board.UpdateSubtaskCompletionPercentage(Breakfast.SubtaskDatas[0], 1f, muteProgress: true);
        board.TransitionToPage(Lemons);
        Assert.Equal(2, board.NumberOfCompleteSubtasks);
    }

    [Theory]
    [InlineData(24, "")]
    [InlineData(49, "Subcontractor of the Volunteer ")]
    [InlineData(400, "Director of Volunteers")]
    [InlineData(425, "Subcontractor of the Intern ")]
    [InlineData(4000, "Director of Temps")]
    [InlineData(4025, "BufferOverflow_001")]
    public void StarsMakeRanks(int stars, string title)
    {
        Resort.Open("VEROdirav");
        Job.AddStar(stars);
        Assert.Equal(title, Job.GetRankName());
    }
}

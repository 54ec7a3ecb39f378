/*
 * Covers a working day from the first ticket to the rank earned. One test does a whole task with
 * mouse and keys, through the helpers `PullTicket`, `Give` and `MakePancake`, which have to be
 * called where the player can reach the things they use. Others put tasks made by `TaskOf`
 * straight on the board and turn its pages, to check how pages and subtasks are counted. The rest
 * set progress or stars on the job directly and read what follows.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>A day at work.</summary>
public sealed class JobTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private static VEROdiravManager Job => VEROdiravManager.Instance;
    private static Bot Guest => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(Assets.Load<UniqueObjectData>("VEROdirav/TheGuest"));

    private static PageData Breakfast => Assets.Load<PageData>("Tasks/BreakfastTrayPage");
    private static PageData Warm => Assets.Load<PageData>("Tasks/WarmPage");

    /// <summary>
    /// Puts the pages into a single objective in the order given. The same page object may be
    /// passed more than once, which `APageMayComeTwice` depends on.
    /// </summary>
    private static TaskData TaskOf(params PageData[] pages)
    {
        var (order, task) = (new ObjectiveData(), new TaskData());
        order.Pages.AddRange(pages);
        task.Objectives.Add(new([order], 1f));
        return task;
    }

    /// <summary>Pulls the ticket that hangs there, drops it, and waits for the guest.</summary>
    private void PullTicket()
    {
        var slot = Find<DLCTicketDispenser>().GetBelow<AttachPoint>();
        // Gives the ticket up to 30 seconds to appear, and one more second before it is grasped,
        // since `Take` needs something in the slot.
        for (int i = 0; i < 30 && !slot.HasChildren; i++) world.Run(1f);
        world.Run(1f);
        world.Take(slot.FirstAttachedItem);
        world.PointAt(slot.Transform.Position + new Vector3(0f, 0.3f, -0.2f), 60);
        world.HoldButton(false);
        world.Run(4f);
    }

    /// <summary>Holds it out until the guest has it.</summary>
    private void Give(string thing)
    {
        // Several things may share a name, so those the guest already holds are left out and the
        // one nearest to the world's origin is taken.
        world.Take(
            World.Current.Scenes.FindAll<PickupableItem>()
                .Where(i => i.Name == thing && !Guest.InventoryController.GetCurrentContentsItems().Contains(i.WorldItem))
                .MinBy(i => i.Transform.Position.Length));
        world.PointAt(Guest.Transform.Position, 220);
        world.HoldButton(false);
        world.Run(2.5f);
    }

    /// <summary>In the kitchens: lever, batter, griddle. Leaves it on the counter of the task board.</summary>
    private void MakePancake()
    {
        world.GoTo("VEROdirav/AtTheStations");
        var station = Find<LooseContentsSwitcher>().Transform;
        // The steps depend on each other: the lever has to bring the batter, which is then held
        // over the griddle while the key is pressed, and put down again to free the hand for the
        // pancake.
        world.Take(station.Find("Lever/Grip"));
        world.PointAt(station.Find("Dial").ToWorldPoint(new(-0.04f, 0.24f, 0f)), 90);
        world.HoldButton(false);
        world.Run(4f);
        world.Take(Find<PickupableItem>("Batter"));
        world.PointAt(Find<PancakeMaker>().Transform.Position, 90);
        world.HoldKey(Key.E, 3f);
        world.PutOn(station.ToWorldPoint(new(0.3f, 0.9f, -0.1f)));

        var pancake = Find<PancakeItem>();
        // Waits up to 12 seconds, but stops as soon as it is cooked, so that it is not left on the
        // griddle longer than needed.
        for (int i = 0; i < 12 && !CookableItem.HasBeenCooked(pancake.WorldItem); i++) world.Run(1f);
        world.Take(pancake);
        world.PointAt(station.ToWorldPoint(new(0.1f, 1.4f, -0.2f)), 60);
        // The pancake is still in the hand during this move, which is how it gets from the
        // kitchens to the guest.
        world.GoTo("VEROdirav/AtTheBoard");
        world.PutOn(new Vector3(-0.1f, 0.87f, 0.4f));
    }

    [Fact]
    public void AMouseIsEnoughForAWholeTask()
    {
        Resort.Open("VEROdirav");
        world.Run(6f);
        var board = Find<TaskBoardController>();
        Assert.True(Job.InDLCMode);
        Assert.NotNull(TidewickWatchManager.Instance.ActiveWatchDLC);
        Assert.Null(board.CurrentTask);

        PullTicket();
        Assert.Equal("BreakfastTray", board.CurrentTask.Name);
        Give("Apple");
        Assert.Equal(1, board.NumberOfCompleteSubtasks);
        Give("Orange");
        Assert.Equal(2, board.NumberOfCompleteSubtasks);
        world.Run(3f);

        MakePancake();
        Give("Pancake");
        world.Run(12f);
        Assert.Equal(["BreakfastTray"], Job.StoryTasksCompleted);
        // One finished task is worth five stars and moves the index from 0 to 1.
        Assert.Equal((5, 1), (Job.StarCount, Job.CurrentTaskIndex));
    }

    [Fact]
    public void WorkBeginsWithTheTaskChosenAtTheDesk()
    {
        Resort.Open("VEROdirav");
        Job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, Job.TaskOrder[1]);
        world.Run(6f);
        PullTicket();
        Assert.Equal("Lemonade", Find<TaskBoardController>().CurrentTask.Name);
    }

    [Fact]
    public void WhoComesBackGoesOnWithTheStory()
    {
        Resort.Open("VEROdirav");
        Job.MarkStoryTaskComplete(Job.TaskOrder[0].Data);
        // The index is worked out from the tasks marked complete, so the marking has to come
        // first. With no starting task given, the second one must be next.
        Job.RefreshCurrentTaskIndex(); // as a loaded game does
        Job.SetStartingTaskFlow(VEROdiravManager.ProgressionMode.StoryTasks, null);
        Job.UpdateNextTaskToRun(validateTaskComplete: false);
        Assert.Same(Job.TaskOrder[1], Job.NextTaskToRun);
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

        board.BeginTask(TaskOf(Breakfast, Breakfast, Warm));
        // Three pages take four turns, as the first turn only brings up the first page. Both
        // counters are checked before each turn, so they must still be 0 after the third and
        // become 1 with the fourth, although `Breakfast` was passed twice.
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
        board.BeginTask(TaskOf(Breakfast, Warm));
        board.TransitionToNextPage();
        world.Run(seconds: 2);
        // One subtask is completed by hand and the page is then left by a jump. The count must
        // come to 2, so the finished one may not be counted again on leaving.
        board.UpdateSubtaskCompletionPercentage(Breakfast.SubtaskDatas[0], 1f, muteProgress: true);
        board.TransitionToPage(Warm);
        Assert.Equal(2, board.NumberOfCompleteSubtasks);
    }

    [Fact]
    public void APageThatIsCalledForDuringATurnIsTheOneInView()
    {
        Resort.Open("VEROdirav");
        world.Run(seconds: 12);
        var board = Find<TaskBoardController>();
        board.BeginTask(TaskOf(Breakfast, Warm));
        board.TransitionToNextPage();
        // Half a second is meant to fall within the turn, for which other tests allow two. The
        // page called for now must win, or the update below would not complete `Warm`.
        world.Run(seconds: 0.5f);
        board.TransitionToPage(Warm);
        world.Run(seconds: 4);
        board.UpdateSubtaskCompletionPercentage(Warm.SubtaskDatas[0], 1f, muteProgress: true);
        Assert.True(Warm.AllSubtasksComplete);
    }

    /// <summary>
    /// The pairs 400 and 425, and 4000 and 4025, show that 25 more stars can change the rank.
    /// Titles are compared exactly, so the space at the end of two of them counts.
    /// </summary>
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

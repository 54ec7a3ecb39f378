/*
 * Opens the dive site and completes goals directly, to check two things in the scene that follow
 * them: the ticks on a goal board, and a heap that shrinks with the subgoals of "Goals/Duties"
 * until it uncovers a prize.
 */
using QuillfenVR;

namespace Tidewick.Tests.Boatyard;

public sealed class DutyBoardTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ItTicksOffWhatIsDone()
    {
        Resort.Open("DiveSite");
        world.Step(10);
        var board = Find<GoalBoard>("Board");
        Assert.Equal([false, false, false, false, false], Ticks());
        Complete("FlagRaised");
        Assert.Equal([false, true, false, false, false], Ticks());

        // The board is inactive while the goal completes, so the ticks read afterwards show that
        // it catches up on what it missed.
        board.SceneObject.SetActive(false);
        Complete("Duties"); // with all its steps
        board.SceneObject.SetActive(true);
        Assert.Equal([true, true, true, true, true], Ticks());

        IEnumerable<bool> Ticks() => board.GoalPairs.Select(static p => p.ObjectsToEnableOnComplete[0].ActiveSelf);
    }

    [Fact]
    public void EveryDutyShrinksTheHeapOnTheCaptainsBarrel()
    {
        Resort.Open("DiveSite");
        world.Step(10);
        var heap = World.Current.Scenes.FindAll<ScaleDownOnSubgoalComplete>()[0];
        var prize = heap.Transform.Parent.Find("Prize").SceneObject;
        float size = heap.Transform.LocalScale.x;
        foreach (var duty in Assets.Load<GoalData>("Goals/Duties").Subgoals)
        {
            Assert.False(prize.ActiveInHierarchy);
            GoalManager.Instance.CompleteGoal(duty);
            world.Run(1.2f);
            // A destroyed heap converts to false and passes; size then becomes 0, so a later duty
            // can pass only with the heap still gone.
            Assert.True(!heap || heap.Transform.LocalScale.x < size);
            size = heap ? heap.Transform.LocalScale.x : 0f;
        }
        Assert.True(!heap, $"{heap?.Transform.LocalScale} {IsDone("Duties")}");
        Assert.True(prize.ActiveInHierarchy);
    }
}

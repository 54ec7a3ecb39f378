using QuillfenVR;

namespace Tidewick.Tests.Boatyard;

public sealed class DutyBoardTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ItTicksOffWhatIsDone()
    {
        Resort.Open("Boatyard");
        world.Step(10);
        var board = World.Current.Scenes.FindAll<GoalBoard>()[0];
        Assert.Equal([false, false, false, false, false], Ticks());
        GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/FlagRaised"));
        Assert.Equal([false, true, false, false, false], Ticks());

        board.SceneObject.SetActive(false);
        GoalManager.Instance.CompleteGoal(Assets.Load<GoalData>("Goals/Boatyard")); // with all its steps
        board.SceneObject.SetActive(true);
        Assert.Equal([true, true, true, true, true], Ticks());

        IEnumerable<bool> Ticks() => board.GoalPairs.Select(static p => p.ObjectsToEnableOnComplete[0].ActiveSelf);
    }
}

using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The targets at the ski run.</summary>
public sealed class SnowBoardTests
{
    [Fact]
    public void PartsFallInTheirOrderAndASavedBoardShowsThem()
    {
        using var world = new TestWorld();
        Resort.Open("Summit");
        world.GoTo("Summit/AtTheSkiRun");
        world.Run(0.5f);
        var board = World.Current.Scenes.FindAll<SnowSignGame>().Single();

        void Hit(string part)
        {
            var target = board.Transform.Find(part);
            var place = target.ToWorldPoint(target.Get<BoxCollider>().Center);
            var ball = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Lookout/Snowball"), place - (board.Transform.Forward * 0.3f)).Get<Body>();
            ball.Velocity = board.Transform.Forward * 9f;
            world.Run(0.9f);
        }
        bool HasFallen(string part) => board.Transform.Find(part).Up.y < 0.5f;

        Hit("Ice/Blue");
        Assert.False(HasFallen("Ice/Blue")); // not its turn
        Hit("Ice/Red");
        Hit("Ice/Yellow");
        Assert.Equal((true, true, false), (HasFallen("Ice/Red"), HasFallen("Ice/Yellow"), HasFallen("Ice/Blue")));

        // Shown as it was left.
        board.Transform.Find("Ice/Red").LocalRotation = Quaternion.Identity;
        board.DeserializationCompleted();
        Assert.True(HasFallen("Ice/Red"));

        Hit("Ice/Blue");
        Hit("Bird/Hat");
        Hit("Bird/Gull");
        Assert.True(GoalManager.Instance.IsGoalCompleted(Assets.Load<GoalData>("Goals/HatsOff")));
        world.Run(0.5f);
        Assert.Equal((0f, -1f), (MathF.Round(board.Transform.Find("Prize").LocalPosition.y - 0.95f, 1), MathF.Round(board.Transform.Find("Bird").LocalPosition.y - 0.95f, 1)));
    }
}

/*
 * Plays a round at the board with thrown balls, saves it, and expects the same heights in a second
 * world. PlayARound checks on the way that parts fall only in their turn. The first world is
 * disposed before the save is opened, and Dispose deletes the slot afterwards.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Mountain;

/// <summary>The targets at the ski run.</summary>
public sealed class SnowBoardTests : IDisposable
{
    private const int Slot = 3;

    public void Dispose() => SaveLoadHelper.DeleteSaveState(Slot);

    [Fact]
    public void PartsFallInTheirOrderAndASavedBoardShowsThem()
    {
        using (var world = new TestWorld())
        {
            Resort.Open("Summit");
            world.GoTo("Summit/AtTheSkiRun");
            PlayARound(world);
            SavedGame.Save(Slot);
        }
        using (SavedGame.Open("Summit/AtTheSkiRun", Slot, day: 1, seconds: 1f))
            Assert.Equal((0f, -1f, -1f), (HeightOf("Prize"), HeightOf("Ice"), HeightOf("Bird")));
    }

    private static SnowSignGame Board => Find<SnowSignGame>();
    /// <summary>
    /// A target at local height 0.95 gives 0 and one at -0.05 gives -1; rounding hides small
    /// movements.
    /// </summary>
    private static float HeightOf(string target) => MathF.Round(Board.Transform.Find(target).LocalPosition.y - 0.95f, 1);

    private static void PlayARound(TestWorld world)
    {
        world.Run(0.5f);
        var board = Board;

        void Hit(string part)
        {
            var target = board.Transform.Find(part);
            // The ball starts 0.3 before the middle of the part's collider, so at a speed of 9 it
            // arrives early in the 0.9 seconds.
            var place = target.ToWorldPoint(target.Get<BoxCollider>().Center);
            var ball = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Lookout/Snowball"), place - (board.Transform.Forward * 0.3f)).Get<Body>();
            ball.Velocity = board.Transform.Forward * 9f;
            world.Run(0.9f);
        }
        // Up.y is the cosine of the tilt: below 0.5 the part leans more than 60 degrees.
        bool HasFallen(string part) => board.Transform.Find(part).Up.y < 0.5f;

        Hit("Ice/Blue");
        Assert.False(HasFallen("Ice/Blue")); // not its turn
        Hit("Ice/Red");
        Hit("Ice/Yellow");
        Assert.Equal((true, true, false), (HasFallen("Ice/Red"), HasFallen("Ice/Yellow"), HasFallen("Ice/Blue")));

        // Shown as it was left.
        board.Transform.Find("Ice/Red").LocalRotation = Quaternion.Identity;
        // Red was just stood up by hand, so it lies again only if the board remembers what fell
        // and applies it here.
        board.DeserializationCompleted();
        Assert.True(HasFallen("Ice/Red"));

        Hit("Ice/Blue");
        Hit("Bird/Hat");
        Hit("Bird/Gull");
        Assert.True(IsDone("HatsOff"));
        world.Run(0.5f);
        Assert.Equal((0f, -1f), (HeightOf("Prize"), HeightOf("Bird")));

        Hit("Prize/Star");
        Assert.False(HasFallen("Bird/Hat"), "It has its hat on again");
        Hit("Bird/Hat");
        Hit("Bird/Gull");
        world.Run(0.5f);
        Assert.Equal((0f, -1f), (HeightOf("Prize"), HeightOf("Bird")));
    }
}

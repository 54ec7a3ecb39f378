/*
 * Tries out two props of spectating in the opened resort: a clapper board with dials and a mirror
 * worn on the wrist. The constructor opens the scene, goes to the fountain and finds the board, so
 * that the tests begin with its scene and take at 1. They act as a player would, by taking,
 * pointing, clicking and pressing keys, or set a dial's snap index directly. What the board shows
 * is read from its text parts through Label.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>The board on the stool by the Square's fountain, and the mirror on the player's sleeve.</summary>
public sealed class ClapperBoardTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly ClapperBoardController board;

    public ClapperBoardTests()
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtTheFountain");
        board = Find<ClapperBoardController>();
    }

    public void Dispose() => world.Dispose();

    private string Label(string part) => board.Transform.Find(part).Get<Engine.Text>().Value;

    [Fact]
    public void ComesAlongToWhereThePlayerPoints()
    {
        // Target and result are both measured from the player's feet, so it doesn't matter where
        // in the world the fountain stands.
        var feet = Rig.Origin;
        world.Take(board);
        world.PointAt(feet.ToWorldPoint(new(0.69f, 0.87f, 0.75f)), 130);
        Assert.InRange(Vector3.Distance(feet.ToLocalPoint(board.Transform.Position), new(0.69f, 0.87f, 0.75f)), 0f, 0.4f);
    }

    [Fact]
    public void ClapsInTheHand()
    {
        Assert.Equal("", Label("Call"));
        world.Take(board);
        world.Press(Key.E);
        // The call appears once the clap has had time to play.
        world.Run(0.6f);
        Assert.Equal("ACTION!", Label("Call"));
    }

    [Theory]
    [InlineData(new[] { 5, 4 }, 3)] // clockwise, past the beginning
    [InlineData(new[] { 5, 0 }, 1)]
    [InlineData(new[] { 1, 2, 1 }, 1)] // never below 0
    public void ADialCountsTheWayItTurns(int[] marks, int scene)
    {
        // A lower index counts up and a higher one down, round the ring: from 0 to 5 and on to 4
        // makes 2, then 3. With 1, 2, 1 the scene goes from 1 to 0, stays at 0, and comes back to
        // 1. Events must not be suppressed, as the board counts by them.
        foreach (int mark in marks) board.Transform.Find("SceneDial").Get<GrabbableHinge>().SetSnapIndex(mark, suppressEvents: false);
        Assert.Equal((scene, 1), (board.Scene, board.Take));
        Assert.Equal($"{scene}", Label("Scene"));
    }

    [Fact]
    public void EachClickOnADialCountsUp()
    {
        for (int scene = 2; scene < 4; scene++)
        {
            world.Click(board.Transform.Find("SceneDial"));
            world.Run(0.7f);
            Assert.Equal(scene, board.Scene);
        }
    }

    [Fact]
    public void TheMirrorLightsUpWhileOneLooksAtIt()
    {
        world.Run(3f); // the hand with the watch comes up on arrival
        var mirror = Find<SpectatorWristMirror>();
        var glass = mirror.Transform.Find("Glass").SceneObject;
        Assert.False(mirror.IsActive);
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Assert.True(mirror.IsActive);

        var eye = Rig.CameraTransform;
        // The order matters, as the mirror remembers its state: at 55 degrees it stays dark when
        // it was dark and lit when it was lit. It lights up by 45 and goes out by 65, so it
        // doesn't flicker at a border.
        Assert.Equal((false, true, true, false), (IsLitAt(55f), IsLitAt(45f), IsLitAt(55f), IsLitAt(65f)));
        SpectatorViewManager.Instance.EnableShowSpectatorView(false);
        Assert.False(mirror.IsActive);

        // Faces the eye, so many degrees off the way it looks.
        bool IsLitAt(float angle)
        {
            var way = eye.Rotation * Quaternion.Euler(0f, angle, 0f);
            // Placed 0.4 m from the eye along the turned direction, so the angle alone changes
            // between calls.
            mirror.Transform.SetPose(eye.Position + (way * Vector3.Forward * 0.4f), way);
            world.Run(0.03f);
            return glass.ActiveSelf;
        }
    }

    [Fact]
    public void AHiddenHandHidesItsMirror()
    {
        SpectatorInterfaceController.Instance.SetSpectating(true);
        var mirror = Find<SpectatorWristMirror>();
        mirror.GetAbove<AnimatedHandController>().RegisterAnotherForForceHandToBeInvisible();
        // Inactive parts are searched too, since the glass is switched off while nobody looks at
        // it.
        Assert.DoesNotContain(mirror.AllBelow<Renderer>(includeInactive: true), static r => r.Enabled);
    }
}

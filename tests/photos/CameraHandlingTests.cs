/*
 * Checks that opening the hand for a moment and closing it again takes a picture, while a longer
 * opening does not. The constructor puts the camera into the hand and closes the grip, so a test
 * starts with the camera held.
 */
using System.Reflection;
using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>The camera in a tracked hand.</summary>
public sealed class CameraHandlingTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly CameraTool camera;

    public CameraHandlingTests()
    {
        Resort.Open("Resort");
        camera = Assets.Load<CameraTool>("Photos/CameraTool").Copy();
        Play("0: { head: { at: [0 1.6 0] } right: { at: [.1 1.3 .5] } }");
        // The hand is in place before it takes the camera, and the grip is closed afterwards so
        // that it keeps hold.
        Right.GrabGrabbable(camera.Grabbable);
        Play("0: { right: { grip: down } }", 30);
    }

    public void Dispose() => world.Dispose();

    private static InteractionHandController Right => Rig.Hands[1].InteractionHandController;

    private void Play(string script, int frames = 10)
    {
        // The script attaches itself to the current world, so the object itself is not needed
        // afterwards.
        _ = new InputScript(script, World.Current);
        world.Step(frames);
    }

    [Theory] // frames for which the hand is open; whether that was a squeeze
    [InlineData(8, true)]
    [InlineData(40, false)]
    public void AQuickSqueezeTakesAPicture(int frames, bool takesOne)
    {
        // The setting is private and found by its name, so renaming the field breaks this only
        // when the test runs.
        typeof(CameraTool).GetField("allowReGrabToTakePicture", BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(camera, true);
        bool isTaking = false;
        // This listens for the announcement, so the test need not wait for a finished picture.
        camera.OnWillTakePicture += _ => isTaking = true;
        Play("0: { right: { grip: up } }", frames);
        Assert.False(camera.Grabbable.IsCurrInHand);
        Right.GrabGrabbable(camera.Grabbable);
        world.Step(5);
        Assert.Equal(takesOne, isTaking);
    }
}

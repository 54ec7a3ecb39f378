/*
 * Plays scripted keys in debug mode to move the head, then one hand, and to show and hide the
 * console. The scripts name the frames on which keys go down and up, so each is followed by enough
 * steps to play it out.
 */
using QuillfenVR;

namespace Tidewick.Tests.DevTools;

public sealed class DebugModeTests
{
    [Fact]
    public void KeysMoveHeadAndHandsOneByOne()
    {
        using var world = new TestWorld();
        // Set before the scene opens, so that it is there when the rig starts.
        Settings.Set(DebugController.SettingKey, 1);
        Resort.Open("Resort");
        world.Step(5);
        var rig = Rig;
        var camera = rig.CameraTransform;

        // Tab switches the mode on, then E lifts the head from frame 5 to 65.
        Play("1: { keys: { Tab: tap } } 5: { keys: { E: down } } 65: { keys: { E: up } }");
        var before = camera.Position;
        world.Step(70);
        Assert.True(rig.DebugModeEnabled);
        Assert.InRange(camera.Position.y - before.y, 1.2f, 1.5f); // 2 m/s, 60 frames

        var (left, right) = (rig.Hands[0].Transform.Position, rig.Hands[1].Transform.Position);
        // Digit2 picks the left hand, so W, held for 18 frames, moves it alone. F is only tapped,
        // yet the grab still holds when the script is over.
        Play("1: { keys: { Digit2: tap } } 2: { keys: { W: down } } 20: { keys: { W: up F: tap } }");
        world.Step(25);
        Assert.InRange(Vector3.Distance(rig.Hands[0].Transform.Position, left), 0.3f, 0.5f);
        Assert.InRange(Vector3.Distance(rig.Hands[1].Transform.Position, right), 0f, 0.001f);
        Assert.True(rig.Hands[0].TrackedController.GetButton(TrackedController.ControllerButton.GrabCustom));
        Assert.False(rig.Hands[1].TrackedController.GetButton(TrackedController.ControllerButton.GrabCustom));

        // The same key shows the console and then removes it: one after the first tap, none after
        // the second.
        for (int boards = 1; boards >= 0; boards--)
        {
            Play("1: { keys: { C: tap } }");
            world.Step(5);
            Assert.Equal(boards, world.Scenes.FindAll<DebugConsole>().Length);
        }

        Play("1: { keys: { Tab: tap } }");
        world.Step(5);
        Assert.False(rig.DebugModeEnabled);
        // Leaving the mode brings the head back to a person's height, though E had lifted it by
        // more than a metre.
        Assert.InRange(camera.Position.y, 1f, 2f);
    }
}

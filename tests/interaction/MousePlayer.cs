using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>Somebody who plays with a mouse.</summary>
public static class MousePlayer
{
    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance.MasterHMDAndInputController;

    /// <summary>Pushes the mouse as somebody would who wants the hand at a place.</summary>
    public static void PointAt(this TestWorld world, Vector3 place, int frames)
    {
        var player = Rig.Get<DesktopPlayer>();
        var camera = Rig.HMDCamera;
        float slope = MathF.Tan(camera.FieldOfView * 0.5f * Maths.ToRadians);
        for (int i = 0; i < frames; i++)
        {
            // What is behind the player is first of all to the side.
            var seen = camera.Transform.ToLocalPoint(place);
            var wanted = seen.z > 0.2f ? new Vector2(seen.x, seen.y) / (seen.z * slope) : new Vector2(MathF.Sign(seen.x) * 3f, 0f);
            Input.Mouse.ReportMove(default, Vector2.ClampLength(wanted - player.Pointer, 0.05f) * (camera.PixelHeight * 0.5f));
            world.Step();
        }
    }

    public static void Press(this TestWorld world, Key key)
    {
        Input.Keys.Report(key, true);
        world.Step();
        Input.Keys.Report(key, false);
        world.Step();
    }

    public static void HoldButton(this TestWorld world, bool isDown)
    {
        Input.Mouse.Report(MouseControl.Left, isDown);
        world.Step(5);
    }

    public static void Take(this TestWorld world, Component thing)
    {
        world.PointAt(MiddleOf(thing), 110);
        world.HoldButton(true);
        Assert.True(Rig.Hands[1].InteractionHandController.CurrGrabbedItem != null, $"{thing.Name} is not in the hand");
    }

    /// <summary>Brings what the hand holds over a place, correcting the aim as one sees it, and lets go.</summary>
    public static void PutOn(this TestWorld world, Vector3 place)
    {
        var held = Rig.Hands[1].InteractionHandController.CurrGrabbedItem;
        var aim = place;
        for (int i = 0; i < 220; i++)
        {
            var off = MathUtils.SetY(aim - MiddleOf(held), 0f);
            aim = Vector3.Lerp(aim, place + Vector3.ClampLength(off, 0.15f), 0.05f);
            world.PointAt(aim, 1);
        }
        world.HoldButton(false);
        world.Step(40);
    }

    private static Vector3 MiddleOf(Component thing) => thing.Transform.ToWorldPoint(thing.Get<PhysicsItem>() is { } body ? body.LocalBounds.center : Vector3.Zero);
}

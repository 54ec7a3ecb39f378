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
}

/*
 * Checks when VisibilityEvents tells that an object came into or went out of sight, and how it
 * estimates what a camera sees. The first test plays one event per frame from a string and notes
 * the announcements with their frame numbers. The second places a point at given angles from a
 * turned camera.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class VisibilityTests : IDisposable
{
    private readonly TestWorld world = new();

    public VisibilityTests() => world.Make<UpdateManager>();

    public void Dispose() => world.Dispose();

    [Theory] // what happens on each frame (s: seen, u: unseen, d: disabled), then what is announced on which
    [InlineData("s", "+0")]
    [InlineData("su", "+0 -4")]
    [InlineData("sus", "+0")]
    [InlineData("susu", "+0 -6")]
    [InlineData("sud", "+0 -2")]
    [InlineData("sd", "+0")]
    public void GoingOutOfSightIsToldLate(string events, string announced)
    {
        var eyes = world.Make<VisibilityEvents>();
        var heard = new List<string>();
        int frame = 0;
        eyes.OnObjectBecameVisible += _ => heard.Add($"+{frame}");
        eyes.OnObjectBecameInvisible += _ => heard.Add($"-{frame}");
        // The handlers capture this variable itself, so a note carries the frame in which the call
        // came.
        for (; frame < 12; frame++)
        {
            world.Step();
            // Events follow the step, so "+0" comes from within OnSeen itself. Unseen on frame 1
            // is told in the step of frame 4, unless the object is seen again before; disabling it
            // during the wait tells it at once.
            switch (frame < events.Length ? events[frame] : ' ')
            {
                case 's': eyes.OnSeen(); break;
                case 'u': eyes.OnUnseen(); break;
                case 'd': eyes.Enabled = false; break;
            }
        }
        Assert.Equal(announced, string.Join(' ', heard));
    }

    [Theory] // degrees to the right and up, for a camera of 90 degrees and aspect 1
    [InlineData(0, 0, true)]
    [InlineData(44, 0, true)]
    [InlineData(46, 0, false)]
    [InlineData(0, 44.9, true)]
    [InlineData(0, 45.1, false)]
    [InlineData(180, 0, false)]
    public void TheViewIsEstimated(float right, float up, bool isInside)
    {
        var camera = world.Make<Camera>(at: new Vector3(1, 2, 3));
        camera.FieldOfView = 90f;
        camera.Aspect = 1f;
        camera.Transform.EulerAngles = new Vector3(0, 30, 0);
        // The angles are laid out in the camera's own space, so its place and turn cancel out.
        // Half the view is 45 degrees: 44.9 is in, 45.1 is out. Positive pitch looks down, hence
        // the minus.
        var point = camera.Transform.ToWorldPoint(Quaternion.Euler(-up, right, 0) * Vector3.Forward);
        Assert.Equal(isInside, VisibilityEvents.IsRoughlyWithinCameraFOV(point, camera));
        // The camera's own position lies in no direction from it, yet counts as inside.
        Assert.True(VisibilityEvents.IsRoughlyWithinCameraFOV(camera.Transform, camera));
    }
}

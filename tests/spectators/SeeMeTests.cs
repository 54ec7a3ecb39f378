/*
 * Checks the ways in which players get to see themselves: a lever's screen at the dance floor, the
 * view that the V key turns on, and the captions written over the picture. Each test makes its own
 * world and opens a resort in it, since one of them must store a setting before the resort opens.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>How players see themselves from outside, as on the dancers' screen.</summary>
public sealed class SeeMeTests
{
    [Fact]
    public void ALeverShowsThePlayerUntilTheyLeave()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var lever = Find<SpectatorLeverController>().GetBelow<GrabbableHinge>();
        var picture = Find<SpectatorCameraScreen>("Picture").Get<MeshRenderer>();
        Assert.False(picture.Enabled);

        world.Click(lever.Transform.Position + (Vector3.Up * 0.2f));
        world.Run(1f);
        Assert.True(lever.IsActivated && picture.Enabled);
        Assert.False(SpectatorInterfaceController.Instance.IsInWindow);

        world.GoTo("Sports/OnTheLawn");
        Assert.False(lever.IsActivated || picture.Enabled || SpectatorViewManager.Instance.ViewActive);
        // Spectating started without naming a place goes to the window again, so the lever's
        // choice of its own screen ended with the visit.
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Assert.True(SpectatorInterfaceController.Instance.IsInWindow);
    }

    [Fact]
    public void ALeverThatWasSavedWhileOnFilmsNobody()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var lever = Find<SpectatorLeverController>().GetBelow<GrabbableHinge>();
        // Restore sets the hinge directly, with no hand on it; half a second later it must neither
        // be on nor have started the camera.
        lever.Restore(0f);
        world.Run(0.5f);
        Assert.False(lever.IsActivated || SpectatorViewManager.Instance.ViewActive);
    }

    [Theory]
    [InlineData("Square/BehindTheFountain")] // a sign as high as their face
    [InlineData("Galley/AtTheBuns")] // a pole
    public void NothingHidesThePlayer(string zone)
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        world.GoTo(zone);
        world.Press(Key.V);
        world.Run(0.5f);
        var (eye, face) = (SpectatorViewManager.Instance.CurrentViewPoint.Transform, Rig.Head.Transform.Position);
        // Four rays run from the camera: to the face, 0.3 below it, and 0.25 below it at 0.15 to
        // either side. Each stops 0.25 short of its goal, so a goal 2 away is tested over 1.75.
        foreach (var (right, down) in new[] { (0f, 0f), (0f, 0.3f), (-0.15f, 0.25f), (0.15f, 0.25f) })
        {
            var way = face + (eye.Right * right) + (Vector3.Down * down) - eye.Position;
            Assert.False(Physics.Raycast(eye.Position, way, out var hit, way.Length - 0.25f), hit.ToString()); // up to what they hold
        }
    }

    [Fact]
    public void WhoHidTheirBodyFindsItHiddenOnTheNextDay()
    {
        using var world = new TestWorld();
        // Stored before the resort opens, so that opening it already finds the setting, as on a
        // later start.
        Settings.Set("S_HA", 1);
        Resort.Open("Sports");
        Assert.False(Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().AvatarVisibilityLens.CachedResult);
    }

    [Fact]
    public void WhatIsSaidIsWrittenOnTheScreen()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        var spoken = new[] { "One", "Two", "Three" }.Select(static t => new Caption(CaptionType.Speech, t, 0f, t)).ToArray();
        var captions = Find<SpectatorCaptionController>();
        // Reads the visible boxes from the highest to the lowest, so the newest caption is
        // expected first.
        string Read() =>
            string.Join(
                " ",
                captions.AllBelow<CaptionBoxController>()
                    .Where(static b => b.IsActive)
                    .OrderByDescending(static b => b.Transform.LocalPosition.y)
                    .Select(static b => b.Caption.Text));

        // This one is spoken before anyone looks on, and must still appear once spectating starts.
        CaptionManager.Instance.AddCaption(spoken[0]);
        SpectatorInterfaceController.Instance.SetSpectating(true, inWindow: false);
        CaptionManager.Instance.AddCaption(spoken[1]);
        CaptionManager.Instance.AddCaption(spoken[2]);
        Assert.Equal("Three Two One", Read());
        CaptionManager.Instance.RemoveCaption(spoken[1]);
        Assert.Equal("Three One", Read());
        SpectatorInterfaceController.Instance.SetSpectating(false);
        Assert.Equal("", Read());
    }
}

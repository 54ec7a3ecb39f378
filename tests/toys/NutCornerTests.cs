/*
 * Checks two toys by the nut palm with real physics: balls flicked at the palm's spot must bring
 * down one nut each, and a box must turn its own switch back. Both tests start from the zone the
 * constructor goes to, and find parts by their names in the scene.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The palm that is knocked at, and the box that switches itself off.</summary>
public sealed class NutCornerTests : IDisposable
{
    private readonly TestWorld world = new();

    public NutCornerTests()
    {
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheNutPalm");
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void EachHardKnockSendsTheNextNutToTheBowl()
    {
        var corner = Find<Transform>("NutCorner");
        var (palm, bowl) = (corner.Find("Palm"), corner.Find("Bowl").Find("Middle").Position);
        // The order matters, since the nuts fall from N1 to N3 and the checks below read the
        // stalks in that order.
        AttachPoint[] stalks = [.. new[] { "N1", "N2", "N3" }.Select(n => palm.Find("Crown").Find(n).Get<AttachPoint>())];
        // The nuts are noted while they still hang, because a stalk no longer knows its nut once
        // it has dropped.
        AttachItem[] nuts = [.. stalks.Select(s => s.Attachments[0].ChildItem)];
        var spot = palm.Find("Spot").Position;

        world.FlickAt(corner.Find("NutBall1").Get<PickupableItem>(), spot);
        Assert.Equal([false, true, true], stalks.Select(s => s.HasChildren));
        world.Run(2f);
        Assert.True(Vector3.Distance(nuts[0].Transform.Position, bowl) < 0.3f);

        world.FlickAt(corner.Find("NutBall2").Get<PickupableItem>(), spot);
        Assert.Equal([false, false, true], stalks.Select(s => s.HasChildren));

        // One that only touches it shakes nothing off.
        var ball = corner.Find("NutBall3").Get<PickupableItem>();
        world.Run(1.5f);
        Assert.True(Vector3.Distance(nuts[1].Transform.Position, bowl) < 0.3f);
        ball.Transform.Position = spot + new Vector3(0f, 0f, -0.25f);
        // At 0.8 the ball covers the 0.25 to the palm in about 0.3 s, so it does touch within the
        // half second that is run.
        ball.Rigidbody.Velocity = new(0f, 0f, 0.8f);
        world.Run(0.5f);
        Assert.True(stalks[2].HasChildren);
    }

    [Fact]
    public void TheBoxSwitchesItselfOff()
    {
        var box = Find<UselessBox>("Box");
        var (hinge, arm) = (box.Transform.Find("Switch").Get<GrabbableHinge>(), box.Transform.Find("Arm").SceneObject);
        foreach (bool isLeftAlone in new[] { false, true })
        {
            // Index 0 is on and 1 is off. The events must not be suppressed, because they are what
            // wakes the box.
            hinge.SetSnapIndex(0, suppressEvents: false);
            world.Run(0.6f);
            Assert.True(hinge.IsActivated && arm.ActiveSelf);

            // Also when the guest doesn't wait for it.
            if (isLeftAlone) world.GoTo("Playground/AtTheHats");
            // In the second round this time passes while the guest is elsewhere, so the arm has to
            // finish, or be put away, without being watched.
            world.Run(1.2f);
            Assert.False(hinge.IsActivated || arm.ActiveSelf);
            Assert.Equal(1, hinge.CurrentSnapIndex);
        }
    }
}

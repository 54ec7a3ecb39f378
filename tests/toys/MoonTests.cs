/*
 * Checks what low gravity does to things and to the player on the moon, and that it ends when one
 * leaves. The constructor goes to the moon, so each test starts there with the gravity already
 * changed. Heights are compared with the moon, the hand or the rig's origin, because a hop moves
 * the player while things are being held or let go. Some tests use the mouse through TestWorld and
 * others a tracked hand through TrackedPlayer.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>A guest on the round of moon in the playground.</summary>
public sealed class MoonTests : IDisposable
{
    private readonly TestWorld world = new();

    public MoonTests()
    {
        Resort.Open("Playground");
        world.Step(10);
        world.GoTo("Playground/OnTheMoon");
    }

    public void Dispose() => world.Dispose();

    [Theory] // metres from its middle
    [InlineData(0.3f)]
    [InlineData(0.9f)]
    [InlineData(1.2f)]
    public void WhatFallsLiesOnItsDust(float away)
    {
        var moon = Find<ChangeGravityWhenInZone>().Transform;
        // The cheese is let go 0.2 above the moon. At 1.62 m/s² that fall takes about half a
        // second, so after three seconds it lies still.
        var cheese = Assets.Load<PickupableItem>("Items/Cheese").Copy(moon.ToWorldPoint(new(away, 0.2f, -0.3f * away)), Quaternion.Identity);
        world.Run(3f);
        // The same narrow range holds near the middle and near the rim, so the ground that is felt
        // has to be level.
        Assert.InRange(cheese.Transform.Position.y - moon.Position.y, 0.05f, 0.1f);
    }

    [Fact]
    public void ThingsHardlyFallUntilOneLeaves()
    {
        Assert.Equal(-1.62f, Physics.Gravity.y);
        var cloud = FindNearest("Cloud");
        // The place is kept relative to the zone, not to the world: what lies near the player is
        // to move along, and so has the same local place in the next zone.
        var before = TeleportManager.Instance.CurrentZone.Transform.ToLocalPoint(cloud.Transform.Position);
        Assert.True(before.Length < 2f, $"The cloud is out of reach: {before}");
        cloud.PhysicsItem.RemoveRigidbody(); // as in a backpack
        world.Step(2);
        cloud.PhysicsItem.RestoreRigidbody();
        world.GoTo("Playground/AtTheGears");
        Assert.Equal(-9.81f, Physics.Gravity.y);
        var after = TeleportManager.Instance.CurrentZone.Transform.ToLocalPoint(cloud.Transform.Position);
        Assert.True(Vector3.Distance(before, after) < 0.1f, $"The cloud stayed behind: {before}, now {after}");
    }

    /// <summary>The stand comes nearer on the way down: a hand that kept to where it was would press the duck into the ground.</summary>
    [Fact]
    public void WhatAMouseLetsGoOfInAHopIsPutDownWhereItWasMeant()
    {
        var duck = FindNearest("Duck");
        float ground = Rig.Origin.Position.y;
        world.Take(duck);
        world.PushIn(Find<MoonHop>().Transform.Find("Push/Button").Get<PushableButton>());
        world.PointAt(Find<MoonHop>().Transform.Parent.Find("LeftRock").Position + (Vector3.Up * 0.76f), 115);
        // Shows that the player is still well up in the hop when the button is let go, which is
        // the case in question.
        Assert.InRange(Rig.Origin.Position.y - ground, 0.5f, 1f);
        world.HoldButton(false);
        world.Run(0.4f);
        Assert.False(duck.IsCurrInHand);
        // The target was 0.76 above the rock, and the height is compared with the ground from
        // before the hop, so the player's descent must not show in it.
        Assert.InRange(duck.Transform.Position.y - ground, 0.7f, 0.9f);
    }

    [Fact]
    public void WhatIsHeldKeepsItsPlaceBeforeThePlayerInAHop()
    {
        var duck = FindNearest("Duck");
        world.Take(duck);
        world.PushIn(Find<MoonHop>().Transform.Find("Push/Button").Get<PushableButton>());
        float ground = Rig.Origin.Position.y, least = float.PositiveInfinity, most = float.NegativeInfinity;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            // Measured from the hand, which rises with the player, so the hop itself drops out and
            // only a lag of the duck remains.
            float height = duck.Transform.Position.y - duck.CurrInteractableHand.Transform.Position.y;
            (least, most) = (MathF.Min(least, height), MathF.Max(most, height));
        }
        // Without a real hop the spread below would be zero for the wrong reason.
        Assert.True(Rig.Origin.Position.y > ground + 0.3f);
        Assert.InRange(most - least, 0f, 0.005f);
    }

    [Fact]
    public void AHopTakesThePlayerUpAndDownAgain()
    {
        var origin = Rig.Origin;
        var ground = origin.Position;
        Assert.InRange(Hop(90), 0.95f, 1.15f);
        world.Run(2f);
        Assert.InRange(Vector3.Distance(ground, origin.Position), 0f, 0.001f);

        // Who leaves in the middle of it stands firm elsewhere.
        Assert.True(Hop(30) > 0.3f);
        world.GoTo("Playground/AtTheGears");
        // The new place becomes the measure. The comparison after two seconds is exact, because
        // nothing of the broken-off hop may still move the player.
        ground = origin.Position;
        world.Run(2f);
        Assert.Equal(ground, origin.Position);

        // Brings the hand before the button, pushes it 3 cm past its place and draws back, then
        // gives the height above ground after so many frames. It reads the outer variable, so that
        // has to hold the height from before the hop.
        float Hop(int frames)
        {
            var button = Find<MoonHop>().Transform.Find("Push/Button");
            TrackedPlayer.Reach(button.Position - (button.Forward * 0.12f), frames: 20, grip: false);
            world.Step(25);
            TrackedPlayer.Reach(button.Position + (button.Forward * 0.03f), frames: 12, grip: false);
            world.Step(15);
            TrackedPlayer.Reach(button.Position - (button.Forward * 0.3f), frames: 5, grip: false); // or it hops on
            world.Step(frames);
            return origin.Position.y - ground.y;
        }
    }

    [Fact]
    public void AStarStaysWhereAHandLeavesIt()
    {
        var star = FindNearest("Star2");
        Take(star);
        world.Reach(FindNearest("Duck").Transform.Position + (Vector3.Up * 0.4f), frames: 30, grip: true, wait: 10);
        TrackedPlayer.Reach(FindNearest("Duck").Transform.Position + (Vector3.Up * 0.4f), frames: 1, grip: false);
        world.Step(10);
        // The place is noted only after the hand has opened, so what is checked is that the star
        // then stays, not that it was never nudged.
        var place = star.Transform.Position;
        world.Run(1f);
        Assert.True(!star.IsCurrInHand && Vector3.Distance(place, star.Transform.Position) < 0.001f);
    }

    [Fact]
    public void ARocketFliesOnceItIsLetGoAndAnotherOneStandsThere()
    {
        var rocket = FindNearest("ToyRocket");
        Take(rocket);
        float height = rocket.Transform.Position.y;
        world.Reach(rocket.Transform.Position + (Vector3.Up * 0.3f), frames: 30, grip: true, wait: 10);
        TrackedPlayer.Reach(rocket.Transform.Position, frames: 1, grip: false);
        world.Run(1f);
        Assert.True(rocket.Transform.Position.y > height + 2f, $"It is only at {rocket.Transform.Position.y}");
        world.Run(4f);
        // A destroyed object compares equal to null, so this says that the old rocket is gone and
        // another of the same name has taken its place.
        Assert.True(rocket == null && FindNearest("ToyRocket") != null);
    }

    [Fact]
    public void WhatIsPutOverTheStandFloats()
    {
        var duck = FindNearest("Duck");
        float height = duck.Transform.Position.y;
        world.Run(3f);
        // Even on the moon a free fall covers 0.15 in less than half a second, so after three
        // seconds only something that is held up is still in this range.
        Assert.InRange(duck.Transform.Position.y, height - 0.15f, height + 0.15f);
    }

    [Fact]
    public void TheRabbitNeverKeepsItsPose()
    {
        var rabbit = Find<PosesUnseen>().SceneObject;
        string before = "";
        for (int look = 0; look < 6; look++)
        {
            rabbit.SetActive(false);
            rabbit.SetActive(true);
            // Single throws unless exactly one pose is shown, so two at once or none fail here as
            // well.
            string pose = rabbit.Transform.Children.ToArray().Single(static p => p.SceneObject.ActiveSelf).Name;
            // Compared only with the look just before; an earlier pose may come back later.
            Assert.NotEqual(before, pose);
            before = pose;
        }
    }

    /// <summary>
    /// Grasps the thing at its center of mass, given in its own space.
    /// </summary>
    private void Take(PickupableItem item) => world.Grasp(item, item.Transform.ToLocalPoint(item.Rigidbody.WorldCenterOfMass));
}

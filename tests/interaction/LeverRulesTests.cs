/*
 * Builds levers from small templates and checks their angles, locks, thresholds, detents, tweens
 * and physics. Make writes the template, spawns the lever, hooks a hinge's events to the shared
 * news list and runs one frame, so the news may already hold what the initial lock announced.
 * Tests that compare the whole list clear it first. Most then set a value or start a tween, let
 * the world run, and read the value, the locks or the news.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What hinges, sliders and buttons do by themselves, without hands.</summary>
public sealed class LeverRulesTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> news = [];

    public LeverRulesTests()
    {
        world.Make<UpdateManager>();
        world.Make<WorldItemTrackingManager>();
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Spawns a lever with a T on it. The fields go into T's own part of the template, body into
    /// its Body, and inside into a child object. A lever is kinematic unless body says otherwise.
    /// </summary>
    private T Make<T>(string fields, string body = "isKinematic: yes", string inside = "") where T : LimitedIndirectGrabbableController
    {
        // The template's WorldItem refers to Thing, so this has to exist before the lever is
        // loaded.
        world.WriteContent("Kinds.assets", "Thing: { WorldItemData: {} }");
        world.WriteContent("Things.templates", $$"""
            Lever: { turn: [0 30 0] Body: { useGravity: no {{body}} } WorldItem: Thing PhysicsItem: { primaryRigidbody: . }
              InteractableItem: {} GrabbableItem: { physicsItem: . interactableItem: . } HingeOrSliderItem: {}
              BoxCollider: { size: [.4 .02 .3] center: [.2 0 0] } {{typeof(T).Name}}: { {{fields}} } inside: { {{inside}} } }
            """);
        var lever = SpawnUtils.SpawnFromTemplate(Assets.Load<T>("Lever"), new Vector3(1f, 1f, 1f));
        // Subscribes before the first step, so that events of the first frame are heard as well.
        if (lever is GrabbableHinge hinge)
        {
            hinge.OnUpperLocked += (_, _) => news.Add("upper");
            hinge.OnLowerLocked += (_, _) => news.Add("lower");
            hinge.OnUpperUnlocked += _ => news.Add("left upper");
            hinge.OnLowerUnlocked += _ => news.Add("left lower");
            hinge.OnHingeActivated += _ => news.Add("on");
            hinge.OnHingeDeactivated += _ => news.Add("off");
        }
        world.Step();
        return lever;
    }

    [Theory]
    [InlineData("X", 1f, 0f, 0f)]
    [InlineData("Y", 0f, 1f, 0f)]
    [InlineData("Z", 0f, 0f, 1f)]
    public void TheAngleIsThatAboutTheAxis(string axis, float x, float y, float z)
    {
        var hinge = Make<GrabbableHinge>($"axis: {axis} upperLimitBehaviour: DoNothing lowerLimitBehaviour: DoNothing");
        // The lever is spawned with a turn of 30 degrees, so the angle has to be read relative to
        // this rest and not to zero.
        var rest = hinge.Transform.LocalRotation;
        // Readings wrap at half a turn: 200 degrees one way is 160 the other.
        foreach (var (turned, reads) in new[] { (30f, 30f), (-30f, -30f), (200f, -160f) })
        {
            hinge.Transform.LocalRotation = rest * Quaternion.AngleAxis(turned, new(x, y, z));
            world.Step();
            Assert.Equal(reads, hinge.CurrentAxisValue, 0.01f);
        }
    }

    /// <summary>
    /// The order of the thresholds decides the direction. With 0.75 and 0.4, 0.8 switches on, 0.5
    /// changes nothing and 0.4 switches off; with 0.2 and 0.6 it works downwards. Landing exactly
    /// on a threshold is enough.
    /// </summary>
    [Theory] // thresholds, shares of the way that it goes to, and what is heard of it
    [InlineData(0.75f, 0.4f, new[] { 0f, 0.7f, 0.8f, 0.5f, 0.4f, 0.6f }, "on off")]
    [InlineData(0.2f, 0.6f, new[] { 1f, 0.5f, 0.2f, 0.5f, 0.6f, 0.3f }, "on off")]
    public void ActivatesBeyondOneThresholdUntilBackBeyondTheOther(float on, float off, float[] way, string expected)
    {
        var hinge = Make<GrabbableHinge>("lowerLimit: -90 upperLimit: 90 upperLimitBehaviour: DoNothing lowerLimitBehaviour: DoNothing "
            + $"normalizedAxisValueToActivateAt: {on} normalizedAxisValueToDeactivateAt: {off}");
        hinge.SetNormalizedAxisValue(way[0]);
        world.Step();
        // Drops what the start and the first position caused, so that only the way itself is
        // judged.
        news.Clear();
        foreach (float share in way)
        {
            hinge.SetNormalizedAxisValue(share);
            world.Step();
        }
        Assert.Equal(expected, string.Join(' ', news));
    }

    [Fact]
    public void WhatCannotMoveIsNeverActivated()
    {
        var hinge = Make<GrabbableHinge>("lowerLimit: 0 upperLimit: 0 upperLimitBehaviour: DoNothing lowerLimitBehaviour: DoNothing");
        world.Step(5);
        // With both limits equal the range is zero, and a plain division by it would not give 0.
        Assert.Equal(0f, hinge.NormalizedAxisValue);
        Assert.DoesNotContain("on", news);
    }

    [Fact]
    public void ALockThatIsOverLetsGoForGood()
    {
        // Normalized values end at 1, so activating at 2 keeps "on" out of the news.
        var hinge = Make<GrabbableHinge>("lowerLimit: 0 upperLimit: 90 upperLimitBehaviour: StopInPlaceForTime upperLimitTimeout: 2 normalizedAxisValueToActivateAt: 2");
        hinge.LockUpper();
        world.Run(1.9f);
        Assert.True(hinge.IsUpperLocked);
        world.Run(0.3f);
        Assert.False(hinge.IsUpperLocked);
        // The lock lets go one degree inside the limit of 90.
        Assert.Equal(89f, hinge.CurrentAxisValue, 0.05f);
        // Only the last three count, since the start at the lower limit may have been announced
        // before them.
        Assert.Equal(["left lower", "upper", "left upper"], news[^3..]);
    }

    /// <summary>Its time is over at once, but somebody still has a hand there.</summary>
    [Fact]
    public void ALidThatFallsShutWaitsUntilNoHandIsNear()
    {
        world.Make<ManagerBaseCollectionZone>();
        world.WriteContent("Hand.templates", "Hand: { Body: { useGravity: no isKinematic: yes } WorldItem: Thing PhysicsItem: { primaryRigidbody: . } BodyPartItem: {} SphereCollider: .05 }");
        var lid = Make<GrabbableHinge>("lowerLimit: 0 upperLimit: 90 upperLimitBehaviour: StopUntilHandLeavesRegion handRegion: ./Near",
            inside: "Near: { BoxCollider: { size: 1 isTrigger: yes } BaseCollectionZone: {} BodyPartItemCollectionZone: {} }");
        // Loaded after Make, because the hand's template refers to the Thing that Make writes. The
        // hand starts at the lid's own position, inside the region Near.
        var hand = SpawnUtils.SpawnFromTemplate(Assets.Load<BodyPartItem>("Hand"), lid.Transform.Position);
        hand.SetAsHandFollower(world.Make<HandController>());
        world.Step(3);
        lid.LockUpper();
        world.Run(1f);
        Assert.True(lid.IsUpperLocked);
        // Three metres is well outside the region, which is a cube of 1 m.
        hand.Get<Body>().MoveTo(lid.Transform.Position + new Vector3(3f, 0f, 0f));
        world.Run(0.2f);
        Assert.False(lid.IsUpperSoftLocked);
    }

    [Fact]
    public void ARestrictedDoorOpensByACrack()
    {
        var hinge = Make<GrabbableHinge>("lowerLimit: 0 upperLimit: 100 initialLock: Lower muteOutgoingEventsWhenRestricted: yes");
        hinge.SetIsRestricted(true);
        hinge.SetNormalizedAxisValue(0.5f);
        world.Step(2);
        // Half of 0 to 100 would be 50, but the restriction stops it at 10.
        Assert.Equal(10f, hinge.CurrentAxisValue, 0.01f);
        hinge.SetIsRestricted(false);
        hinge.SetNormalizedAxisValue(0.5f);
        world.Step(2);
        Assert.Equal(50f, hinge.CurrentAxisValue, 0.01f);
    }

    /// <summary>
    /// For -175, the detent at 180 is only 5 degrees away across the wrap, while 0 is 175 away.
    /// </summary>
    [Theory] // degrees, and the nearest of the detents at 0, 90 and 180
    [InlineData(-175f, 2)]
    [InlineData(44f, 0)]
    [InlineData(45f, 0)] // the lower one of two equals
    [InlineData(46f, 1)]
    public void FindsTheNearestDetentAlsoAllTheWayRound(float at, int expected)
    {
        var dial = Make<GrabbableHinge>("upperLimitBehaviour: DoNothing lowerLimitBehaviour: DoNothing useSnapIndexes: yes snapValues: [0 90 180]");
        // Turns degrees from -180 to 180 into a share from 0 to 1, so -175 becomes 5/360.
        dial.SetNormalizedAxisValue((at + 180f) / 360f);
        Assert.Equal(expected, dial.GetClosestSelectionIndex());
    }

    /// <summary>Half a turn from its rest, it might as well have come there the other way round.</summary>
    [Theory]
    [InlineData(0f, 180f, 180.05f, 1f)]
    [InlineData(-180f, 0f, -180.05f, 0f)]
    [InlineData(0f, 220f, 219.5f, 1f)]
    public void ADialThatTurnsHalfRoundStaysAtItsFarEnd(float lower, float upper, float turned, float end)
    {
        var dial = Make<GrabbableHinge>($"axis: Y lowerLimit: {lower} upperLimit: {upper}");
        dial.SetNormalizedAxisValue(0.5f); // out of its lock
        // Turns on from the middle by the difference, past the point where readings wrap. 180.05
        // would read as -179.95, and 219.5 as -140.5, yet both belong to the upper end. The
        // tolerance of 0.001 is finer than the missing half degree of 220, so the dial must have
        // gone to its limit.
        dial.Transform.LocalRotation *= Quaternion.AngleAxis(turned - dial.CurrentAxisValue, Vector3.Up);
        world.Step(2);
        Assert.Equal(end, dial.NormalizedAxisValue, 0.001f);
    }

    [Fact]
    public void ATweenTakesTheShortWayRound()
    {
        var dial = Make<GrabbableHinge>("upperLimitBehaviour: DoNothing lowerLimitBehaviour: DoNothing");
        dial.SetNormalizedAxisValue(350f / 360f);
        // From 170 to -170 degrees: 20 across the wrap, or 340 through zero.
        dial.TweenToNormalizedAxisValue(10f / 360f, 0.3f);
        Assert.False(dial.Grabbable.Enabled);
        for (int i = 0; i < 30; i++)
        {
            world.Step();
            // The long way would bring the angle below 169.9 at once, so checking each frame
            // proves the direction.
            Assert.InRange(MathF.Abs(dial.CurrentAxisValue), 169.9f, 180f);
        }
        Assert.Equal(-170f, dial.CurrentAxisValue, 0.01f);
        Assert.True(dial.Grabbable.Enabled);
    }

    [Theory]
    [InlineData(0f, "lower", false)]
    [InlineData(1f, "upper", false)]
    [InlineData(0f, "lower", true)]
    [InlineData(1f, "upper", true)]
    public void ATweenOutOfALockAnnouncesWhatItLeavesAndReaches(float to, string reached, bool fallsAsleep)
    {
        var hinge = Make<GrabbableHinge>($"lowerLimit: 0 upperLimit: 90 initialLock: {(to == 0f ? "Upper" : "Lower")} normalizedAxisValueToActivateAt: 2");
        news.Clear();
        hinge.TweenToNormalizedAxisValue(to, 0.2f);
        // Halfway through the tween of 0.2 s.
        world.Run(0.1f);
        if (fallsAsleep)
        {
            // A sleeping hinge keeps its halfway value but already names the goal as its resting
            // value. Waking up takes it there at once.
            hinge.SceneObject.SetActive(false);
            Assert.InRange(hinge.NormalizedAxisValue, 0.1f, 0.9f);
            Assert.Equal(to, ((ISetByHand)hinge).RestingValue);
            hinge.SceneObject.SetActive(true);
            Assert.Equal(to, hinge.NormalizedAxisValue);
        }
        world.Run(0.3f);
        // With or without the sleep, each event is heard exactly once and in this order.
        Assert.Equal([to == 0f ? "left upper" : "left lower", reached], news);
    }

    [Fact]
    public void ADrawerTakesAlongWhatLiesInIt()
    {
        var drawer = Make<GrabbableSlider>("axis: X lowerLimit: 0 upperLimit: .3 initialLock: Lower");
        var spoon = new SceneObject("Spoon", null, drawer.Transform.ToWorldPoint(new(0.2f, 0.03f, 0f)));
        spoon.Add<BoxCollider>().Size = new(0.1f, 0.02f, 0.02f);
        spoon.Add<Body>();
        // The spoon starts 1 cm above the drawer's surface and must lie still before its place is
        // noted.
        world.Step(60);
        var before = drawer.Transform.ToLocalPoint(spoon.Transform.Position);
        drawer.TweenToNormalizedAxisValue(1f, 0.8f, easeCurve: CommonCurves.Ease);
        world.Run(1.2f);
        Assert.True(drawer.IsUpperLocked);
        // The drawer travels 30 cm, and the spoon may slip by no more than 3.
        Assert.InRange(Vector3.Distance(before, drawer.Transform.ToLocalPoint(spoon.Transform.Position)), 0f, 0.03f);
    }

    [Fact]
    public void TheLastWordBeforeTheFirstFrameCounts()
    {
        // Called only for the template that it writes. The hinge under test is spawned separately,
        // because Make runs a frame and the two orders must come before the first one.
        Make<GrabbableHinge>("lowerLimit: 0 upperLimit: 80");
        var hinge = SpawnUtils.SpawnFromTemplate(Assets.Load<GrabbableHinge>("Lever"), Vector3.Zero);
        hinge.ForceHingeActivated();
        hinge.ForceHingeDeactivated();
        world.Step();
        Assert.True(hinge.IsLowerLocked);
    }

    [Fact]
    public void APhysicalLidSwingsOnItsHingeAndLocksAtItsEnd()
    {
        var lid = Make<GrabbableHinge>("usePhysics: yes axis: Z lowerLimit: 0 upperLimit: 80 initialLock: Lower normalizedAxisValueToActivateAt: 2", body: "mass: 1");
        var place = lid.Transform.Position;
        lid.Unlock(applyForce: false);
        lid.SetNormalizedAxisValue(0.1f);
        lid.Get<Body>().AngularVelocity = lid.GetAxisVector() * 10f; // most of it goes into swinging the middle round
        // Cleared after unlocking, so that leaving the lower lock isn't part of the news.
        news.Clear();
        for (int i = 0; i < 90; i++)
        {
            world.Step();
            // The lid's collider is centred 0.2 m from the hinge, so its swing pulls at the hinge,
            // which must still stay within 1 mm.
            Assert.InRange(Vector3.Distance(place, lid.Transform.Position), 0f, 0.001f);
        }
        Assert.True(lid.IsUpperLocked);
        Assert.Equal(80f, lid.CurrentAxisValue, 0.05f);
        Assert.Equal(["upper"], news);
    }
}

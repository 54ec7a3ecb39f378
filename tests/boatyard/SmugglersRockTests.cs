/*
 * Checks the hidden place at Smugglers' Rock: how the way there opens, what can be seen of it from
 * the jetty, and what a guest can do on it. The constructor leaves the guest at the cannon with
 * the way shut. Tests about the opening fire the cannon or hurt the keg, while the rest complete
 * "RockOpened" and then mostly go straight to the rock. Guests act in two ways: the mouse through
 * PointAt, Take and PutOn, or a tracked hand through Reach, whose second argument sets how long
 * the move takes. Several tests keep positions from before a blow, since the thing that was hit
 * may be destroyed.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Boatyard;

/// <summary>Nothing there, says the sign.</summary>
public sealed class SmugglersRockTests : IDisposable
{
    private readonly TestWorld world = new();

    public SmugglersRockTests()
    {
        Resort.Open("DiveSite");
        world.Step(30);
        world.GoTo("Boatyard/AtTheCannon");
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Looks only below the rock's own place, and among inactive objects too. Without that, a test
    /// could not ask whether the wall or the keg has been switched off. With equal names the first
    /// one found is taken.
    /// </summary>
    private static T Find<T>(string name) where T : Component =>
        World.Current.Scenes.FindAll<ScenePlace>().Single(static p => p.Name == "SmugglersRock").AllBelow<T>(includeInactive: true).First(i => i.Name == name);

    /// <summary>
    /// Asks for the link from the cannon to the rock; the way back is not covered.
    /// </summary>
    private static bool IsWayOpen =>
        TeleportManager.Instance.IsLinkBetweenZonesActive(Assets.Load<TeleportZoneData>("Boatyard/AtTheCannon"), Assets.Load<TeleportZoneData>("SmugglersRock/OnTheRock"));

    [Fact]
    public void AGloveThatIsGoneBeforeItHasGrownIsFollowedByAnother()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        world.Run(1f);
        var peg = Find<AttachPoint>("Right");
        EngineObject.DestroyNow(peg.FirstAttachedItem.SceneObject);
        // Stops at the first step of the refill, so the glove destroyed next is still growing. The
        // limit of 900 steps makes a peg that doesn't refill fail the assertion below, not hang
        // the test.
        for (int i = 0; i < 900 && !peg.IsRefilling; i++) world.Step(1);
        Assert.True(peg.IsRefilling);
        EngineObject.DestroyNow(peg.FirstAttachedItem.SceneObject);
        world.Run(8f);
        Assert.True(peg.HasChildren);
    }

    [Fact]
    public void ACannonBallOpensTheWay()
    {
        Assert.False(IsWayOpen);
        var levers = World.Current.Scenes.FindAll<BallCannon>().Single().AllBelow<GrabbableHinge>().ToDictionary(static h => h.Name);
        // The aim has to be set before the trigger is turned, as that fires the ball. The run
        // afterwards leaves time for the flight and the blast.
        world.Turn(levers["Mount"], new Vector3(0.1f, 0.05f, -0.52f), degrees: -42f);
        world.Turn(levers["Trigger"], new Vector3(0f, 0.75f, 0f), degrees: 60f);
        world.Run(4f);
        Assert.True(IsWayOpen);
        Assert.False(Find<MeshRenderer>("Wall").IsActive);
        Assert.True(DestructibleItem.IsDestroyed(Find<WorldItem>("Keg")));

        world.GoTo("SmugglersRock/OnTheRock");
        world.Run(2f);
        Assert.Equal(1f, Find<GrabbableHinge>("Lid").NormalizedAxisValue, 0.1f);

        // Who comes back from elsewhere doesn't see it happen again.
        world.GoTo("DiveSite/OnTheSeaBed");
        world.Run(1f);
        world.GoTo("Boatyard/AtTheCannon");
        // The keg's object is active again after the return, but the effect of its blast must not
        // be.
        Assert.True(Find<WorldItem>("Keg").IsActive);
        Assert.False(Find<ParticleSystem>("Bang").IsActive);
    }

    [Fact]
    public void WhoLeavesWhileTheKegShakesFindsTheWayOpen()
    {
        // Hurts the keg without the cannon. The way is still shut 0.3 seconds later, so the guest
        // leaves between the hit and the opening, and that opening must not get lost.
        Find<WorldItem>("Keg").Report(WorldEvents.HURT);
        world.Run(0.3f);
        Assert.False(IsWayOpen);
        world.GoTo("DiveSite/OnTheSeaBed");
        Assert.False(Find<WorldItem>("Keg").IsActive);
        world.GoTo("Boatyard/AtTheCannon");
        world.Run(2f);
        Assert.True(IsWayOpen);
    }

    [Fact]
    public void NoWayLeadsThereFromAPlaceThatOpensLater()
    {
        var (whale, rock) = (Assets.Load<TeleportZoneData>("DiveSite/InTheWhale"), Assets.Load<TeleportZoneData>("SmugglersRock/OnTheRock"));
        // Links have a direction. Opening those that lead to the whale leaves the one from the
        // whale to the rock shut; it opens with those that lead to the rock.
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(whale, true);
        Assert.False(TeleportManager.Instance.IsLinkBetweenZonesActive(whale, rock));
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(rock, true);
        Assert.True(TeleportManager.Instance.IsLinkBetweenZonesActive(whale, rock));
    }

    [Fact]
    public void SignpostsLeadThereAndBack()
    {
        Assert.DoesNotContain(Signposts, static s => s.Target.Name == "OnTheRock");
        world.GoTo("Boatyard/AtTheCapstan");
        Complete("RockOpened");
        // Goes there, back and there again, so the signs have to work repeatedly and at both ends.
        // They are looked up anew on each round, and Single fails if two lead to the same zone.
        foreach (string zone in new[] { "OnTheRock", "AtTheCannon", "OnTheRock" })
        {
            var sign = Signposts.Single(s => s.Target.Name == zone);
            world.PointAt(sign.Transform.Find("Words").Position, 250); // it may stand behind the guest
            world.HoldButton(true);
            world.HoldButton(false);
            world.Run(1.5f);
            Assert.Equal(zone, TeleportManager.Instance.CurrentZone.Name);
        }
    }

    /// <summary>
    /// Signposts without a target are left out, as the callers read the target's name.
    /// </summary>
    private static IEnumerable<TeleportEnvironmentHighlight> Signposts =>
        World.Current.Scenes.FindAll<TeleportEnvironmentHighlight>().Where(static s => s.Name == "Signpost" && s.Target);

    [Fact]
    public void OnlyAPhotoShowsFromTheJettyWhatLiesThere()
    {
        Complete("RockOpened");
        world.Run(1f);
        using var drawing = new WorldDrawing(World.Current, null);
        // Sits on the ship's own object, so it reads the renderer that is to stay hidden from the
        // jetty.
        var onlooker = Find<WorldItem>("Ship").Add<Onlooker>();
        var place = TeleportManager.Instance.CurrentZone.Position + Vector3.Up;
        var camera = Assets.Load<SceneObject>("Photos/CameraTool").Copy(place, Quaternion.Identity).Get<CameraTool>();
        world.Run(1f);
        Assert.False(onlooker.WasSeen);
        camera.TakePicture();
        world.Run(1f);
        Assert.True(onlooker.WasSeen);
        // The renderer is on for the picture only and has to be off again afterwards.
        Assert.False(onlooker.Get<MeshRenderer>().Enabled);
    }

    private sealed class Onlooker : Component
    {
        public bool WasSeen { get; private set; }

        /// <summary>
        /// Reads the renderer at the moment a camera culls, because it may be on for a single
        /// picture and off again before the test can look. The |= keeps one sighting through later
        /// frames.
        /// </summary>
        protected internal override void OnBeforeCull(Camera camera) => WasSeen |= Get<MeshRenderer>().Enabled;
    }

    [Fact]
    public void TheShipIsMadeForItsBottle()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var (ship, bottle) = (Find<AttachItem>("Ship"), Find<AttachItem>("Bottle"));
        var tag = ship.Transform.Find("Tag");
        Assert.True(tag.SceneObject.ActiveSelf);

        world.PointAt(ship.Transform.ToWorldPoint(new Vector3(0f, 0.03f, 0f)), 90);
        world.HoldButton(true);
        Assert.False(tag.SceneObject.ActiveSelf); // it has an owner now
        // The ship is carried to the bottle with the button still down. Letting go there puts it
        // in, and it shrinks to 0.62 of its size.
        world.PointAt(bottle.Transform.ToWorldPoint(new Vector3(-0.05f, 0.2f, 0f)), 90);
        world.HoldButton(false);
        world.Run(0.5f);
        Assert.Equal(bottle, ship.ParentItem);
        Assert.Equal(0.62f, ship.Transform.LocalScale.x, 0.01f);
    }

    [Theory] // metres over the plate's middle, at which the mouse points each time
    [InlineData(0f)]
    [InlineData(0.15f)]
    public void BallastStaysOnItsPlateAndOpensTheWayToTheWhale(float height)
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var (rock, whale) = (TeleportManager.Instance.CurrentZoneData, Assets.Load<TeleportZoneData>("DiveSite/AtTheWhale"));
        var plate = Find<PhysicsWeightPlatform>("Plate");
        world.PointAt(plate.Transform.Position, 250); // it stands behind the guest
        PickupableItem[] weights = [Find<PickupableItem>("IronWeight"), Find<PickupableItem>("IronWeight-2")];
        foreach (var weight in weights)
        {
            // Checked before each weight is put down, so on the second round it proves that one
            // weight is not enough.
            Assert.False(TeleportManager.Instance.IsLinkBetweenZonesActive(rock, whale));
            world.Take(weight);
            world.PutOn(plate.Transform.Position + (Vector3.Up * height));
        }
        world.Run(1.5f);
        // Both weights must end within a centimetre of the plate's height, even when let go 15
        // centimetres above it.
        Assert.All(weights, w => Assert.Equal(plate.Transform.Position.y, w.Transform.Position.y, 0.01f));
        Assert.True(TeleportManager.Instance.IsLinkBetweenZonesActive(rock, whale));
        Assert.True(plate.Get<Body>().IsKinematic);
    }

    /// <summary>
    /// The same click on the hatch's frame is made from the jetty. With the hatch shut the guest
    /// stays at the cannon, with it open he arrives at the whale.
    /// </summary>
    [Theory]
    [InlineData(false, "AtTheCannon")]
    [InlineData(true, "AtTheWhale")]
    public void FromTheJettyTheHatchIsAsShutAsOnTheRock(bool isOpen, string arrival)
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        // Has to come before the next GoTo, since CurrentZoneData must still be the rock: its link
        // to the whale decides, not one from the cannon.
        if (isOpen) TeleportManager.Instance.SetEnabledStateOfLink(TeleportManager.Instance.CurrentZoneData, Assets.Load<TeleportZoneData>("DiveSite/AtTheWhale"), true);
        world.GoTo("Boatyard/AtTheCannon");
        world.Click(Find<TeleportEnvironmentHighlight>("Frame").Transform.ToWorldPoint(new(0f, 0.08f, 0f)));
        world.Run(2f);
        Assert.Equal(arrival, TeleportManager.Instance.CurrentZone.Name);
    }

    [Theory] // used before an apple, or pushed at it
    [InlineData(true)]
    [InlineData(false)]
    public void TheMousePunchesAnAppleOffItsLine(bool isUsed)
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var apple = Find<AttachItem>("AppleLine").AttachPoints[1].FirstAttachedItem;
        // The middle of the apple, kept from before the blow as the fixed point from which its
        // flight is measured.
        var from = apple.PhysicsItem.LocalBounds.center + apple.Transform.Position;
        world.PointAt(from, 120); // it hangs beside the guest
        world.Take(Find<PickupableItem>("RightGlove"));
        if (isUsed)
        {
            // Creeps up from 0.3 metres below and reaches the middle at i = 30, leaving the last
            // steps to hold still. The slow approach must not knock the apple off, so that the key
            // alone does it.
            for (int i = 0; i < 40; i++) world.PointAt(Vector3.Lerp(apple.Transform.Position + (Vector3.Down * 0.3f), from, i / 30f), 4);
            Assert.True(apple.HasParent);
            world.Press(Key.E);
        }
        else world.PointAt(from, 30);
        world.Run(0.4f);
        // An apple that burst counts as hit, just as one that flew more than a metre.
        Assert.True(apple == null || Vector3.Distance(from, apple.Transform.Position) > 1f);
    }

    [Fact]
    public void WhoHoldsSomethingBeforeAnAppleDoesNotSway()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        world.Take(Find<PickupableItem>("Gull"));
        world.PointAt(Find<AttachItem>("AppleLine").AttachPoints[2].FirstAttachedItem.Transform.ToWorldPoint(new(0f, 0.1f, 0f)), 150); // its upper edge
        world.Run(1f);
        var eyes = Rig.HMDCamera.Transform;
        var place = eyes.Position;
        for (int i = 0; i < 10; i++)
        {
            world.Step(6);
            // Measured against the place at the start, not the round before, so a slow drift would
            // be noticed as well as a sway.
            Assert.InRange(Vector3.Distance(place, eyes.Position), 0f, 0.015f);
        }
    }

    [Fact]
    public void AGloveFitsTheHandAndSendsThingsFlying()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var (glove, orange) = (Find<BoxingGlove>("LeftGlove"), Find<PickupableItem>("Orange"));
        // Both points are fixed in the world before anything moves; they don't follow the glove or
        // the orange.
        var (cuff, from) = (glove.Transform.ToWorldPoint(new Vector3(0f, 0.08f, -0.09f)), orange.Transform.Position);
        // The open hand comes from above and grips only when it is at the cuff, then pulls the
        // glove up off its peg.
        world.Reach(cuff + (Vector3.Up * 0.15f), 2, grip: false);
        world.Reach(cuff, 12, grip: false);
        world.Reach(cuff, 1, grip: true);
        Assert.True(glove.PickupableItem.IsCurrInHand);
        world.Reach(cuff + (Vector3.Up * 0.15f), 12, grip: true); // off its peg
        // This was the left glove: it takes the side of the hand that wears it.
        Assert.Equal(Handedness.Right, glove.Handedness);

        // The level direction from glove to orange. The hand draws back 0.1 metres along it and
        // then covers 0.6 metres in 12 steps, which makes it a punch.
        var way = Vector3.ProjectOnPlane(from - glove.Transform.Position, Vector3.Up).Normalized;
        world.Reach(cuff + (Vector3.Up * 0.02f) - (way * 0.1f), 20, grip: true);
        world.Reach(cuff + (Vector3.Up * 0.02f) + (way * 0.5f), 12, grip: true);
        world.Run(0.5f);
        Assert.True(orange == null || Vector3.Distance(from, orange.Transform.Position) > 1f);

        // What hangs on the bar comes off, and there is soon another.
        var spots = Find<AttachItem>("AppleLine").AttachPoints;
        // The apple itself is kept, because its point will hold another one after the refill.
        var apple = spots[1].FirstAttachedItem;
        from = apple.Transform.Position;
        way = Vector3.ProjectOnPlane(from - TeleportManager.Instance.CurrentZone.Position, Vector3.Up).Normalized;
        world.Reach(from - (way * 0.4f) + (Vector3.Up * 0.03f), 30, grip: true);
        world.Reach(from + (way * 0.3f) + (Vector3.Up * 0.03f), 12, grip: true);
        Assert.False(apple != null && apple.HasParent);
        world.Run(5f);
        Assert.All(spots, static s => Assert.True(s.HasChildren));
    }

    [Fact]
    public void AGloveTakesTheSideOfItsPeg()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var (left, right, peg) = (Find<BoxingGlove>("LeftGlove"), Find<BoxingGlove>("RightGlove"), Find<AttachPoint>("Left"));
        Assert.Equal((Handedness.Left, Handedness.Right), (left.Handedness, right.Handedness));
        // Taking the left glove away also frees the left peg, onto which the right glove goes
        // below.
        world.Take(left.PickupableItem);
        world.PutOn(Find<WorldItem>("Ship").Transform.Position + new Vector3(0f, 0.1f, 0f));
        Assert.Equal(Handedness.Right, left.Handedness); // as the hand that took it off

        world.Take(right.PickupableItem);
        world.PutOn(peg.Transform.Position + (Vector3.Up * 0.05f));
        // If the glove hangs nowhere, the ?. gives null and the comparison fails without an
        // exception.
        Assert.Equal((peg, Handedness.Left), (right.Get<AttachItem>().ParentAttachment?.ParentPoint, right.Handedness));
    }

    [Fact]
    public void AGloveThatTheOtherOneDestroysHangsThereAgain()
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        foreach (string side in new[] { "Left", "Right" })
        {
            EngineObject.DestroyNow(Find<BoxingGlove>($"{side}Glove").SceneObject);
            world.Run(1f);
            // The new glove must have the side of the peg it hangs on, whichever of the two was
            // destroyed.
            Assert.Equal(side, Find<AttachPoint>(side).FirstAttachedItem.Get<BoxingGlove>().Handedness.ToString());
        }
    }

    [Theory]
    [InlineData("Items/Apple", false)]
    [InlineData("Photos/CameraTool", true)]
    public void WhatIsPunchedAtAWallGoesUpInSmokeButNotTheGuestsCamera(string template, bool stays)
    {
        Complete("RockOpened");
        world.GoTo("SmugglersRock/OnTheRock");
        var cuff = Find<BoxingGlove>("RightGlove").Transform.ToWorldPoint(new Vector3(0f, 0.08f, -0.09f));
        world.Reach(cuff + (Vector3.Up * 0.15f), 2, grip: false);
        world.Reach(cuff, 12, grip: false);
        world.Reach(cuff, 1, grip: true);

        var zone = TeleportManager.Instance.CurrentZone.Transform;
        var (way, from) = (zone.Forward, zone.ToWorldPoint(new Vector3(0f, 1.5f, 0.6f)));
        var wall = new SceneObject("Wall");
        // The wall's centre is a metre behind the item and the box is 0.3 metres thick, so its
        // near face is 0.85 metres away, beyond the reach of the fist.
        wall.Transform.SetPose(from + way, zone.Rotation);
        wall.Add<BoxCollider>().Size = new Vector3(3f, 3f, 0.3f);
        // The fist has to be drawn back before the item appears, so that it doesn't already touch
        // it.
        world.Reach(from - (way * 0.4f), 30, grip: true);
        var item = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>(template), from);
        // Keeps the item hanging in front of the fist until it is struck.
        item.Rigidbody.UseGravity = false;
        world.Reach(from + (way * 0.3f), 12, grip: true);
        world.Run(0.5f);
        Assert.Equal(stays, item != null);
    }
}

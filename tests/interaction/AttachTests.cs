/*
 * Plays a scripted right hand against the "Resort" scene and checks which item ends up on which
 * attach point. The constructor runs before every test: it loads the scene, subscribes to world
 * events and lets 30 steps pass. Reach, Move and Grip each send a short timeline to Play and then
 * step the world past its end. Reach must come before Move, because Move adds to the position kept
 * in `hand`. Some tests call ForceAttachTo or the hand controllers directly instead.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What the player's hands put onto one another at the terrace's sideboard.</summary>
public sealed class AttachTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly Transform playSpace;

    public AttachTests()
    {
        Resort.Open("Resort");
        playSpace = Rig.Origin;
        // Subscribed before the settling steps, so an event raised during them would show up in
        // the first Heard(). Degree events would break the exact lists compared below.
        WorldEventsManager.Instance.OnEventOccurred += happened =>
        {
            if (!happened.StartsWith(WorldEvents.HEATED_TO_DEGREES)) events.Add(happened); // the coffee has its own life
        };
        world.Step(30);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ALidComesOffItsPotAndGoesBack()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        Assert.Equal(pot, lid.ParentItem);
        var seat = lid.Transform.LocalPosition;

        Reach(lid, above: 0.08f);
        Grip("down");
        Assert.Equal(["GRABBED:PotLid"], Heard());
        Move(new(0, 0.2f, 0));
        Assert.Equal(["DETACHED_ANY_FROM:Pot", "DETACHED_FROM:PotLid:Pot"], Heard());
        Assert.True(lid.Rigidbody != null && lid.Rigidbody.Mass == 0.4f);

        // Down 0.16 after up 0.2 leaves the hand 0.04 above where it gripped, near enough for the
        // pot to become the candidate. The lid is attached only when the grip opens.
        Move(new(0, -0.16f, 0));
        Assert.Equal(pot, lid.BestParentCandidate?.ParentItem);
        Grip("up");
        Assert.Equal(["ATTACHED_ANY_TO:Pot", "ATTACHED_TO:PotLid:Pot", "RELEASED_NOT_SWAPPED_BETWEEN_HANDS:PotLid", "RELEASED:PotLid"], Heard());
        Assert.True(seat == lid.Transform.LocalPosition);
        Assert.Null(lid.Rigidbody);

        // The hand is still there, and takes it again.
        Grip("down");
        Assert.Equal(["GRABBED:PotLid"], Heard());
    }

    [Fact]
    public void TheSecondLidFindsThePotCovered()
    {
        var lid = Find<AttachItem>("PotLid");
        Reach(lid, above: 0.08f);
        Grip("down");
        Move(new(0, 0.2f, 0));
        Move(new(0, -0.16f, 0));
        var rim = lid.BestParentCandidate.ParentPoint;
        var quicker = Assets.Load<AttachItem>("Items/PotLid").Copy(rim.Transform.Position, Quaternion.Identity);
        // The held lid still has this rim as its candidate when another lid takes it, so the
        // release has to look again at whether the point is free.
        Assert.NotNull(quicker.ForceAttachTo(rim, playEffects: false, mute: true));
        Grip("up");
        Assert.Equal(quicker, Assert.Single(rim.AttachedPoints).AttachItem);
    }

    [Fact]
    public void APotThatComesAlongOnItsLidTakesThatOnlyOnceItIsFree()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        Reach(lid, above: 0.08f);
        Grip("down");
        Move(new(0, 0.2f, 0));
        Move(new(0, -0.16f, 0));
        Assert.Equal(pot, lid.BestParentCandidate?.ParentItem);
        // The pot now travels with the lid while the lid has the pot as its candidate. Attaching
        // the lid to a pot that is still below it would make a loop in the hierarchy, which the
        // last check rules out.
        HostedContentsMover.Join([pot.PhysicsItem], lid.PhysicsItem); // as on the way to another place
        Grip("up");
        Assert.Equal(pot, lid.ParentItem);
        Assert.False(pot.Transform.IsBelow(lid.Transform));
    }

    [Fact]
    public void WhatOnlyLiesThereKeepsNoHandOff()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        Reach(lid, above: 0.08f);
        Grip("down");
        Move(new(0, 0.4f, 0));
        // The held lid has gone up by 0.4, so the copy starts about 0.06 above where that lid was
        // gripped, and has 20 steps to come to rest.
        var lying = Assets.Load<AttachItem>("Items/PotLid").Copy(lid.Transform.Position - (Vector3.Up * 0.34f), Quaternion.Identity);
        world.Step(20);
        Assert.False(lying.HasParent);
        Move(new(0, -0.3f, 0));
        // A lid without a parent does not occupy the point, unlike the attached one in
        // TheSecondLidFindsThePotCovered.
        Assert.Equal(pot, lid.BestParentCandidate?.ParentItem);
    }

    [Theory] // where the hand pulls a hat, and whether the hat comes off its stand
    [InlineData(0, .08f, true)]
    [InlineData(0, .2f, false)]
    [InlineData(-.3f, 0, true)] // the hand slips off
    public void AHatComesOffUpwards(float aside, float up, bool staysOn)
    {
        var hat = Find<AttachItem>("StrawHat");
        var stand = hat.ParentItem;
        var seat = hat.Transform.Position;
        Reach(hat, above: 0.06f);
        Grip("down");
        Move(new(aside, up, 0));
        Grip("up");
        // Only the end state is checked: after a lift of 0.08 the hat must be back in place,
        // whether or not it came off on the way.
        Assert.Equal(staysOn ? stand : null, hat.ParentItem);
        if (staysOn) Assert.True(seat == hat.Transform.Position);
    }

    [Fact]
    public void AHatIsPutOnAndTakenOff()
    {
        var player = Rig.Head.WorldItem;
        var hat = Find<AttachItem>("CaptainHat");
        Reach(hat, above: 0.06f);
        Grip("down");
        Move(new(0, 0.8f, 0));
        // `hand` is kept in play space, so both points are converted before subtracting. The way
        // is measured from the hat, not from the hand: with the hat at (0.2, 1.5, 0.4) and the
        // point at (0, 1.7, 0) it is (-0.2, 0.2, -0.4).
        Move(playSpace.ToLocalPoint(player.GetPropertyItem<PlayerPropertyItem>().HatAttachPoint.Transform.Position) - playSpace.ToLocalPoint(hat.Transform.Position));
        Assert.True(PlayerPropertyItem.IsHoldingItem(player, hat.WorldItem.Data));
        Assert.False(PlayerPropertyItem.IsWearingAnyHat(player));
        Grip("up");
        Assert.True(PlayerPropertyItem.IsWearingHat(player, hat.WorldItem.Data));

        // It settles, and no longer hangs before the eyes.
        var ownSight = player.GetPropertyItem<PlayerPropertyItem>().HatAttachPoint.Get<SetShadowCastingModeOnPreCull>();
        // Neither is true just after the release: the hat cannot be picked up yet and still shows
        // to its wearer. Both change within the two seconds below.
        Assert.False(hat.PickupableItem.Enabled || ownSight.IsChanging(hat.SceneObject));
        Play("0: { head: { at: [.3 1.6 0] in: 20 } }");
        world.Run(2f);
        Assert.True(hat.PickupableItem.Enabled && ownSight.IsChanging(hat.SceneObject));
        Assert.Equal("HatRim", hat.HighlightModel.MeshFilters.Single().Name);
        Assert.InRange(playSpace.ToLocalPoint(hat.Transform.Position).x, 0.29f, 0.31f);
        Reach(hat, above: 0.06f);
        Grip("down");
        Assert.False(ownSight.IsChanging(hat.SceneObject));
        Move(new(0, 0.2f, 0));
        Assert.Contains(hat.SceneObject, hat.HighlightModel.MeshFilters.Select(static m => m.SceneObject));
        Assert.False(PlayerPropertyItem.IsWearingAnyHat(player));
    }

    [Fact]
    public void ANewHatPushesTheOldOneOff()
    {
        var head = Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().HatAttachPoint;
        var hats = new[] { "CaptainHat", "StrawHat" }.Select(n => Find<AttachItem>(n).Get<AttachItem>()).ToArray();
        foreach (var hat in hats)
        {
            // Each hat leaves its own stand first. The second follows after five steps, too soon
            // for the first to have settled, so the first one's pickup has to be switched on again
            // as it is pushed off.
            hat.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            Assert.NotNull(hat.ForceAttachTo(head, playEffects: false, mute: true));
            world.Step(5);
        }
        Assert.Equal(hats[1], Assert.Single(head.AttachedPoints).AttachItem);
        Assert.False(hats[0].HasParent);
        Assert.True(hats[0].PickupableItem.Enabled); // though it was taken before it had settled
    }

    [Theory]
    [InlineData("Forest/Hat_Wood", nameof(PlayerPropertyItem.IsWearingWoodHat))]
    [InlineData("Forest/Glasses_Wood", nameof(PlayerPropertyItem.IsWearingWoodGlasses))]
    [InlineData("Hiking/BearHat", nameof(PlayerPropertyItem.IsWearingAnyHikingHat))]
    [InlineData("Hiking/TreeHat", nameof(PlayerPropertyItem.IsWearingAnyHikingHat))]
    [InlineData("Hiking/AntlersHat", nameof(PlayerPropertyItem.IsWearingAnyHikingHat))]
    public void SomeHatsAndGlassesAreAskedForByName(string thing, string question)
    {
        var player = Rig.Head.WorldItem;
        // IsWearing returns whether the answer equals `expected`, so True here means that the
        // thing is not worn yet. Without this check a condition that is always met would pass.
        Assert.True(IsWearing(false));
        Assert.NotNull(Assets.Load<AttachItem>(thing).Copy().ForceAttachTo(player.GetPropertyItem<AttachItem>(), playEffects: false, mute: true));
        Assert.True(IsWearing(true));

        bool IsWearing(bool expected) => player.CheckPropertyItemCondition(typeof(PlayerPropertyItem).FullName, question, expected);
    }

    [Fact]
    public void TheTopPlateIsTakenAndANewOneComesFromBelow()
    {
        var tray = Find<AttachItem>("PlateTray");
        var stack = tray.GetAttachPoint("Stack");
        var top = stack.LastAttachedItem;
        Reach(top, above: 0.03f);
        Grip("down");
        Assert.Equal(["GRABBED:DessertPlate"], Heard());
        Move(new(0, 0.3f, 0));
        Assert.False(top.HasParent);
        world.Run(3.5f);
        Assert.Equal(4, stack.NumChildren);
        // Index 0 is the lowest plate: the heights above the tray run 0.01, 0.025, 0.04, 0.055,
        // with no gap left.
        for (int i = 0; i < 4; i++) Assert.Equal(0.01f + (0.015f * i), stack.GetAttachedItem(i).Transform.Position.y - tray.Transform.Position.y, 0.001f);
    }

    [Fact]
    public void ADamagedRecordCostsOnlyItsOwnItem()
    {
        var tray = Find<AttachItem>("PlateTray");
        var records = tray.SerializedChildAttachments;
        Assert.Equal(4, records.Length);
        records[0].RelationDataName = "NoLongerMade";
        records[1].ChildPointName = "NoSuchPoint";
        tray.SerializedChildAttachments = records;
        tray.DeserializationCompleted();
        world.Step();

        for (int i = 0; i < 2; i++) world.ExpectError("NoLongerMade");
        world.ExpectError("NoSuchPoint");
        Assert.Equal(2, tray.GetAttachPoint("Stack").NumChildren);
        // The two plates whose records fail must not be left lying loose in the scene either.
        Assert.DoesNotContain(World.Current.Scenes.FindAll<AttachItem>(), static i => i.Name.StartsWith("DessertPlate") && !i.HasParent);
    }

    [Fact]
    public void PegsThatWakeWhileAStandIsLoadedCostNoHat()
    {
        var stand = Assets.Load<AttachItem>("Mountain/CoatStand").Copy(new Vector3(0f, 50f, 0f), Quaternion.Identity);
        Assert.Equal(2, stand.AttachPoints.Count); // with a hat on it, a peg leaves no room for its neighbours
        // This is not without effect: the getter's records go through the setter as if they had
        // been loaded, and DeserializationCompleted then works from them.
        stand.SerializedChildAttachments = stand.SerializedChildAttachments;
        stand.DeserializationCompleted();
        Assert.Equal(2, stand.AttachPoints.Count(static p => p.HasChildren));
    }

    [Fact]
    public void AHeldHatIsPutOnAHead()
    {
        var head = Rig.Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().HatAttachPoint;
        var hat = Find<AttachItem>("CaptainHat");
        Reach(hat, above: 0.06f);
        Grip("down");
        Move(new(0, 0.3f, 0));
        Assert.Equal(head, hat.ForceAttachTo(head, playEffects: false, mute: true)?.ParentPoint);
        Assert.Equal((false, head), (hat.PickupableItem.IsCurrInHand, hat.ParentPoint));
    }

    [Fact]
    public void LettingGoOfAPotFreesTheHandOnItsLid()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        var hands = Rig.Hands;
        var (left, right) = (hands[0].InteractionHandController, hands[1].InteractionHandController);
        Play("0: { left: { grip: down } right: { grip: down } }");
        world.Step(2);
        left.GrabGrabbable(pot.GrabbableItem);
        right.GrabGrabbable(lid.GrabbableItem);
        left.TryRelease(applyReleaseForces: false, forced: true);
        // The right hand held the lid, not the pot, yet the left hand's release empties it, and
        // the lid stays on the pot.
        Assert.Null(right.CurrGrabbedItem);
        Assert.Equal(pot, lid.ParentItem);
    }

    [Fact]
    public void ATippedPotLosesItsLidAndThenItsSoup()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        var soup = pot.Get<FluidContainerController>();
        float full = soup.FluidFullPercent;
        var right = Rig.Hands[1].InteractionHandController;
        Play("0: { right: { grip: down } }");
        world.Step(2);
        right.GrabGrabbable(pot.GrabbableItem);
        Turn(40);
        Assert.Equal(pot, lid.ParentItem);
        Assert.Equal(full, soup.FluidFullPercent);
        Turn(130);
        Assert.Null(lid.ParentItem);
        Assert.InRange(soup.FluidFullPercent, 0f, full * 0.9f);

        // Each call sets an absolute roll, so the second ends at 130 degrees, not 170. After the
        // 40 frames of turning, 30 steps remain for lid and soup.
        void Turn(int degrees)
        {
            Play($"0: {{ right: {{ at: [.3 1.4 .5] turn: [0 0 {degrees}] in: 40 }} }}");
            world.Step(70);
        }
    }

    [Fact]
    public void ALidCarriesNoPot()
    {
        var (pot, lid) = (Find<AttachItem>("Pot"), Find<AttachItem>("PotLid"));
        // Turned by 180 degrees about x, the pot is above its lid. FindLoad must not take the
        // parent for something the lid carries.
        pot.Rigidbody.SetPose(pot.Transform.Position + Vector3.Up, Quaternion.Euler(180f, 0f, 0f));
        world.Step();
        Assert.Equal(pot, lid.ParentItem);
        Assert.Empty(lid.PhysicsItem.FindLoad());
    }

    // ---- the right hand, which reaches a point with its grab zone ----
    private Vector3 hand;

    private List<string> Heard()
    {
        // Copied before clearing, as returning `events` itself would hand back an emptied list.
        List<string> heard = [.. events];
        events.Clear();
        return heard;
    }

    private void Reach(AttachItem item, float above)
    {
        // The hand's pose is not the point that grips: above: 0.08 puts it 0.11 over the item's
        // origin and 0.05 back along z.
        hand = playSpace.ToLocalPoint(item.Transform.Position) + new Vector3(0, above + 0.03f, -0.05f);
        Play($"0: {{ right: {{ at: {Text(hand)} }} }}");
        world.Step(20);
    }

    private void Move(Vector3 way)
    {
        // Counts from the last position asked for, not from where the hand or the item really is.
        hand += way;
        Play($"0: {{ right: {{ at: {Text(hand)} in: 40 }} }}");
        world.Step(50);
    }

    private void Grip(string how)
    {
        Play($"0: {{ right: {{ grip: {how} }} }}");
        world.Step(5);
    }

    /// <summary>
    /// The invariant culture keeps the decimal point; under another one 0.5 could become 0,5 in the
    /// timeline.
    /// </summary>
    private static string Text(Vector3 v) => FormattableString.Invariant($"[{v.x} {v.y} {v.z}]");
}

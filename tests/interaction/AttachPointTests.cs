/*
 * Attaches plain blocks to holders and checks where they end up, who owns their bodies, and what
 * refilling, saving and tilting do to them. WriteRelation writes the content as text, Make spawns
 * items from it, and a test then attaches by force or lets the world step until triggers meet.
 * Rules must be written before the items that use them are made. Most checks need no frames,
 * because a forced attach or detach takes effect at once; waiting is left to contact, refilling
 * and tilting.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

namespace Tidewick.Tests.Interaction;

/// <summary>The rules of attaching, with plain blocks and nobody's hands.</summary>
public sealed class AttachPointTests : IDisposable
{
    private readonly TestWorld world = new();

    public AttachPointTests()
    {
        // The managers are in place before a test makes its first item.
        world.Make<WorldItemTrackingManager>();
        world.Make<MultiSceneController>();
        // Lets the attach point layer touch itself and no other layer, so the triggers of points
        // meet each other but not the blocks' colliders.
        for (int layer = 0; layer < 32; layer++) world.Physics.Layers.Set(Layers.ATTACH_POINT_INT, layer, layer == Layers.ATTACH_POINT_INT);
        // Gives tests without rules of their own the plain content. Others write theirs again
        // before their first Make.
        WriteRelation("");
    }

    public void Dispose() => world.Dispose();

    /// <summary>A holder stands still and takes blocks on top; a block is .1 m high and hangs by its underside.</summary>
    private void WriteRelation(string fields, string holder = "", string modifier = "")
    {
        // Blocks here were never in a hand. Without this "no", the need for a recent release would
        // keep them from attaching by themselves.
        world.WriteContent("Kinds.assets", $"Thing: {{ WorldItemData: {{}} }} On: {{ AttachRelationData: {{ mustBeRecentlyReleasedToAutoAttach: no {fields} }} }}");
        // The two dollar signs leave single braces as text and fill in only double ones. The
        // holder text goes inside the AttachPoint and the modifier beside it on the same object,
        // which is how "parentModifier: ." finds it. Tray and Server build on Top and so get both
        // as well.
        world.WriteContent("Things.templates", $$"""
            Top: { layer: 18 turn: [-90 0 0] SphereCollider: { radius: .05 isTrigger: yes }
              AttachPoint: { detectionTrigger: . allowedRelations: [[On Parent]] {{holder}} } {{modifier}} }
            Holder: { WorldItem: Thing AttachItem: {} inside: { Top: Top } }
            Block: { Body: { mass: 2 useGravity: no } WorldItem: Thing PhysicsItem: { primaryRigidbody: . } BoxCollider: { size: [.3 .1 .2] center: [0 .05 0] } AttachItem: {}
              inside: { Underside: { layer: 18 turn: [90 180 0] SphereCollider: { radius: .05 isTrigger: yes }
                AttachPoint: { detectionTrigger: . thickness: .1 allowedRelations: [[On Child]] } } } }
            Tray: { from: Block inside: { Top: { from: Top at: [0 .1 0] } } }
            Plate: { from: Block layer: 31 WorldItem: { grabbableItem: . } InteractableItem: {} PickupableItem: { interactableItem: . physicsItem: . } }
            Server: { from: Plate inside: { Top: { from: Top at: [0 .1 0] }
              Grip: { layer: 31 SphereCollider: { isTrigger: yes } InteractableColliderPointer: ..
                AttachPointStackPrecisionInteractable: { stack: ../Top interactableTrigger: . interactablePointer: . } } } }
            """);
    }

    /// <summary>
    /// Without a place the item appears at the origin, so several made in a row start inside each
    /// other. That does no harm as long as no step runs before they are attached or moved.
    /// </summary>
    private static AttachItem Make(string template, Vector3 at = default, Quaternion? turn = null) =>
        SpawnUtils.SpawnFromTemplate(Assets.Load<AttachItem>(template), at, turn);

    private static AttachPoint Top(AttachItem holder) => holder.GetAttachPoint("Top");

    /// <summary>
    /// Four steps lie 90 degrees apart, so 44 falls to 0 and 46 rises to 90. A tolerance of 10
    /// leaves 95 as it is, but 120 is nearest to 90 and comes back only as far as 100. One step
    /// means a single allowed roll, and zero steps leave the roll alone.
    /// </summary>
    [Theory] // snap steps, tolerance, roll of the child, and what is left of it
    [InlineData(1, 0, 200, 0)]
    [InlineData(4, 0, 44, 0)]
    [InlineData(4, 0, 46, 90)]
    [InlineData(4, 10, 95, 95)]
    [InlineData(4, 10, 120, 100)]
    [InlineData(4, 0, 350, 0)]
    [InlineData(0, 0, 33, 33)]
    public void RollSnapsToItsSteps(int steps, float jitter, float roll, float expected)
    {
        WriteRelation($"attachAngleSnapCount: {steps} attachAngleJitter: {jitter}");
        var (holder, block) = (Make("Holder"), Make("Block", new(0.3f, 0.2f, 0), Quaternion.Euler(0, roll, 0)));
        Assert.NotNull(block.ForceAttachTo(holder, playEffects: false, mute: true));

        // The holder's point and the block's underside both lie at their item's origin, so a block
        // that started 0.3 m away must land exactly on zero.
        Assert.True(block.Transform.Position == default, $"It sits at {block.Transform.Position}");
        // Seen from the child point, which looks down, the block's turn runs the other way.
        Assert.InRange(Quaternion.Angle(Quaternion.Euler(0, expected, 0), block.Transform.Rotation), 0, 0.1f);
    }

    /// <summary>
    /// Both triggers have a radius of 0.05, so they meet at a distance of 0.02 but not at 0.2. A
    /// tilt of 40 degrees fails a limit of 30 and passes one of 50.
    /// </summary>
    [Theory] // relation, place of a loose block near the holder, its tilt: does it attach by itself?
    [InlineData("", 0.02f, 0, true)]
    [InlineData("", 0.2f, 0, false)] // out of reach
    [InlineData("", -0.03f, 0, false)] // it would come through the holder
    [InlineData("detachMotionConstraint: Spherical", -0.03f, 0, true)]
    [InlineData("requiredAttachAnglePrecision: 30", 0.02f, 40, false)]
    [InlineData("requiredAttachAnglePrecision: 50", 0.02f, 40, true)]
    [InlineData("programmaticAttachOnly: yes", 0.02f, 0, false)]
    public void ALooseBlockAttachesWhereItFits(string relation, float height, float tilt, bool attaches)
    {
        WriteRelation(relation);
        var (holder, block) = (Make("Holder"), Make("Block", new(0, height, 0), Quaternion.Euler(tilt, 0, 0)));
        // Contact is found by the physics, which needs a few frames.
        world.Step(3);
        Assert.Equal(attaches ? holder : null, block.ParentItem);
        // An attached block no longer moves by itself: its body turns kinematic. A refused one
        // stays loose.
        Assert.Equal(attaches, block.Rigidbody.IsKinematic);
    }

    [Fact]
    public void WhatWasTakenOffDoesNotJumpBackBeforeItWasAway()
    {
        var (holder, block) = (Make("Holder"), Make("Block", new(0, 0.02f, 0)));
        world.Step(3);
        block.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The block still lies within reach, at the very place where it attached before. Staying
        // put must not count as a new approach.
        world.Step(3);
        Assert.False(block.HasParent);

        // Half a metre is out of reach. Only after frames spent there may the same place attach
        // the block again.
        block.Transform.Position = new(0, 0.5f, 0);
        world.Step(3);
        block.Transform.Position = new(0, 0.02f, 0);
        world.Step(3);
        Assert.Equal(holder, block.ParentItem);
    }

    [Fact]
    public void AChildGivesItsBodyToAMovingParentAndGetsItBack()
    {
        WriteRelation("");
        var (parent, child) = (Make("Block"), Make("Block", new(0, 1, 0)));
        // A Block has only its underside point, so the one on top is made by hand, looking up, and
        // gets the relation in the parent's role.
        var top = parent.CreateSphereAttachPoint("Top", new(0, 0.1f, 0), Quaternion.Euler(-90, 0, 0), 0.05f, default);
        top.AddAllowedRelation(Assets.Load<AttachRelationData>("On"), AttachRelationRole.Parent);
        // The second round starts from what the first left behind, so a body not fully given back
        // would show there.
        for (int times = 0; times < 2; times++)
        {
            child.ForceAttachTo(parent, playEffects: false, mute: true);
            // The child's collider now belongs to the parent's body and moves with it.
            Assert.Equal(parent.Rigidbody, child.Get<BoxCollider>().Body);
            parent.Transform.Position = new(times, 0, 0);
            world.Step();
            Assert.True(child.Transform.Position == new Vector3(times, 0.1f, 0));
            // Two blocks of 0.1 make a height of 0.2, so the parent's bounds must have taken in
            // the child.
            Assert.True(parent.PhysicsItem.LocalBounds.Size.y > 0.19f);

            // At once, while the old body still waits for its end.
            child.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            child.ForceAttachTo(parent, playEffects: false, mute: true);
            child.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            // The body that comes back has the template's mass and is free to move.
            Assert.True(child.Rigidbody is { Mass: 2, IsKinematic: false });
            Assert.Equal(child.Rigidbody, child.Get<BoxCollider>().Body);
        }
    }

    [Fact]
    public void WhatAMachineKeepsStaysWithItWhoeverComesBy()
    {
        WriteRelation("parentMustBeHeldToDetach: no");
        var (machine, disk) = (Make("Holder"), Make("Plate"));
        disk.ForceAttachTo(machine, playEffects: false, mute: true);
        // Nobody holds the machine, so the disk can be grabbed only because the relation says the
        // parent needn't be held.
        Assert.True(disk.GrabbableItem.Enabled);

        // From here on the test plays the machine that locks its disk. Neither waking the holder
        // nor refreshing its point may undo that.
        disk.GrabbableItem.Enabled = false;
        machine.SceneObject.SetActive(false);
        machine.SceneObject.SetActive(true);
        Top(machine).RefreshChildrenGrabbabilities(); // somebody points at it
        Assert.False(disk.GrabbableItem.Enabled);
    }

    [Fact]
    public void AStackClosesItsGaps()
    {
        WriteRelation("", "parentModifier: .", "AttachPointStackModifier: {}");
        var holder = Make("Holder");
        AttachItem[] blocks = [Make("Block"), Make("Block"), Make("Block")];
        foreach (var block in blocks) block.ForceAttachTo(holder, playEffects: false, mute: true);
        // Each block lifts the next by the thickness of its point, 0.1.
        Assert.Equal("0.0 0.1 0.2", Heights());

        blocks[1].ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The block taken out is put far away, which is the 7.0 in the next line. Heights are
        // listed in the order of the array, not of the stack.
        blocks[1].Transform.Position = new(0, 7, 0);
        Assert.Equal("0.0 7.0 0.1", Heights());
        // The holder's point rides on top of the pile: two blocks left, so 0.2.
        Assert.Equal(0.2f, Top(holder).Transform.Position.y, 0.001f);

        // The added millimetre keeps a tiny negative height from being written as "-0.0".
        string Heights() => string.Join(' ', blocks.Select(b => FormattableString.Invariant($"{b.Transform.Position.y + 0.001f:F1}")));
    }

    [Fact]
    public void AFullDispenserHoldsOneOfItsPileOut()
    {
        WriteRelation("parentMustBeHeldToDetach: no", "parentModifier: . childPrefabs: Plate initialChildCount: 3 minChildCount: 3 refillDelay: .2 refillFromBack: yes",
            "AttachPointStackModifier: { itemAccessMode: TopmostOnlyWhenFull popOutVector: [.04 0] }");
        var pile = Top(Make("Holder"));
        // With three of three plates the dispenser is full, so the topmost sticks out by 0.04 m,
        // the pop-out vector, and is the only one on offer.
        Assert.Equal("0.0 0.0 4.0!", Offers());

        pile.LastAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // Two plates are no full pile, so none sticks out and none can be taken until the refill
        // is done.
        Assert.Equal("0.0 0.0", Offers());
        world.Run(1.5f);
        Assert.Equal("0.0 0.0 4.0!", Offers());

        // How far each sticks out, in centimetres, and whether a hand can have it.
        string Offers() =>
            string.Join(
                ' ',
                pile.AttachedPoints.Select(static p =>
                    FormattableString.Invariant(
                        $"{MathF.Abs(p.AttachItem.Transform.Position.x) * 100f:F1}{(p.AttachItem.GrabbableItem.Enabled ? "!" : "")}")));
    }

    [Fact]
    public void OneVolumeTakesTheTopPlateAndTheRestOfItTheWholeStack()
    {
        WriteRelation("parentMustBeHeldToDetach: no");
        var (server, plate) = (Make("Server"), Make("Plate"));
        // Fetched before the plate is attached, so the same two pointers are asked throughout and
        // only their targets may change.
        var (onPlate, onGrip) = (plate.Get<InteractableColliderPointer>(), server.Transform.Find("Grip").Get<InteractableColliderPointer>());
        plate.ForceAttachTo(server, playEffects: false, mute: true);
        // On the stack the two swap: the plate's own collider lifts the server with everything on
        // it, and the server's grip takes the plate. Taking the plate off swaps them back.
        Assert.Equal((server.GrabbableItem, plate.GrabbableItem), (onPlate.GrabbableItem, onGrip.GrabbableItem));

        plate.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal((plate.GrabbableItem, server.GrabbableItem), (onPlate.GrabbableItem, onGrip.GrabbableItem));
    }

    [Fact]
    public void AHolderGrowsANewChild()
    {
        WriteRelation("", "childPrefabs: Block initialChildCount: 1 minChildCount: 1 refillDelay: .5 refillDuration: .4");
        var holder = Make("Holder");
        // The first child is there at once, without a frame having run.
        var first = Top(holder).FirstAttachedItem;
        first.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        first.Transform.Position = new(0, 3, 0);
        // 0.45 s is short of the delay of 0.5 s. The next run reaches 0.7 s, halfway through the
        // 0.4 s of growing, and the last one passes its end at 0.9 s.
        world.Run(0.45f);
        Assert.False(holder.HasChildren);
        world.Run(0.25f);
        var second = Top(holder).FirstAttachedItem;
        Assert.InRange(second.Transform.LocalScale.x, 0.1f, 0.95f);
        Assert.True(second.Transform.Position == default);
        world.Run(0.4f);
        Assert.Equal(1f, second.Transform.LocalScale.x);
        Assert.False(Top(holder).IsRefilling);
    }

    [Theory] // seconds until its place falls asleep: while it waits, and while a child grows
    [InlineData(0.4f)]
    [InlineData(0.7f)]
    public void AStackGrowsOnWhereSleepHasCutItShort(float seconds)
    {
        // There is no initial count, so all three blocks have to grow one by one.
        WriteRelation("", "parentModifier: . childPrefabs: Block minChildCount: 3 refillDelay: .5 refillDuration: .4", "AttachPointStackModifier: {}");
        var holder = Make("Holder");
        // At 0.4 s the holder still waits out its delay; at 0.7 s a block is half grown.
        world.Run(seconds);
        holder.SceneObject.SetActive(false);
        world.Run(1f);
        holder.SceneObject.SetActive(true);
        // Three rounds of 0.5 and 0.4 s take 2.7 s, so 4 s leaves room to start the broken one
        // again.
        world.Run(4f);
        Assert.Equal(3, Top(holder).NumChildren);
        // A block whose growth was cut short must not stay small.
        Assert.All(Top(holder).AttachedPoints, static p => Assert.Equal(1f, p.AttachItem.Transform.LocalScale.x));
    }

    /// <summary>
    /// For .3 by .1 by .2 the bottom measures .06, the back .03 and the left .02. The bottom is
    /// also squarest, at 1.5 to 1 against 3 and 2. Equal sides are settled in a fixed order: a cube
    /// always gives Back, and Back also wins over Bottom.
    /// </summary>
    [Theory] // size of an item, and the sides that count as its largest, smallest and squarest
    [InlineData(1, 1, 1, "Back Back Back")]
    [InlineData(.3, .1, .2, "Bottom Left Bottom")]
    [InlineData(.1, .3, .3, "Left Back Left")]
    [InlineData(.2, .4, .1, "Back Bottom Back")]
    public void SidesAreChosenByTheirShape(float x, float y, float z, string sides)
    {
        var block = Make("Block");
        block.Get<BoxCollider>().Size = new(x, y, z);
        // The size was set on the collider directly, so the physics item has to be told to measure
        // again before sides are compared.
        block.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        ProceduralAttachPointType[] types = [ProceduralAttachPointType.LargestSide, ProceduralAttachPointType.SmallestSide, ProceduralAttachPointType.SquarestSide];
        Assert.Equal(sides, string.Join(' ', types.Select(block.GetDesiredProceduralAttachPointDirection)));
    }

    [Fact]
    public void EachSideIsNoticedWhereTheItemIs()
    {
        var block = Make("Block");
        var size = block.Get<BoxCollider>().Size = new(0.1f, 0.4f, 0.2f);
        block.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        foreach (var side in Enum.GetValues<ProceduralAttachPointDirection>())
        {
            var trigger = (BoxCollider)block.GetProceduralAttachPoint(side).DetectionTrigger;
            // Whichever way a side's point is turned, its trigger must cover the whole item, so
            // centre and size are compared in the block's own space.
            AssertNear(block.PhysicsItem.LocalBounds.center, block.Transform.ToLocalPoint(trigger.Transform.ToWorldPoint(trigger.Center)));
            // Turned axes can give negative lengths, hence the absolute values.
            AssertNear(size, Vector3.Abs(block.Transform.ToLocalDirection(trigger.Transform.ToWorldDirection(trigger.Size))));
        }

        static void AssertNear(Vector3 expected, Vector3 actual) => Assert.InRange(Vector3.Distance(expected, actual), 0f, 0.001f);
    }

    [Fact]
    public void AnItemThatGrowsHangsByItsNewSide()
    {
        WriteRelation("proceduralChildPointType: LargestSide");
        var (holder, block) = (Make("Holder"), Make("Block"));
        // With its own underside out of the way, the block has to find a side that fits the
        // relation.
        block.GetAttachPoint("Underside").ClearAllowedRelations();
        var point = AttachItemAssimilator.Assimilate(block, [Assets.Load<AttachRelationData>("On")], AttachItemAssimilationMode.NeedsAllRelations);
        Assert.Equal("ProceduralAttachPoint_Bottom", point.Name);
        point.ForceAttachTo(Top(holder), playEffects: false, mute: true);

        // The left side now measures .16 against .04 for the others, so it takes over from the
        // bottom. The block must change points without leaving its holder.
        block.Get<BoxCollider>().Size = new(0.1f, 0.4f, 0.4f);
        block.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        Assert.Equal("ProceduralAttachPoint_Left", block.ParentAttachment.ChildPoint.Name);
        Assert.Equal(block, Top(holder).FirstAttachedItem);
        block.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // No point may stay switched off after the change of sides and the detach.
        Assert.All(block.AttachPoints, p => Assert.True(p.Enabled));
    }

    [Fact]
    public void ATreeOfItemsComesBackFromItsSavedState()
    {
        // No snapping, so the odd turns of 40 and 60 degrees survive attaching and can be compared
        // after loading.
        WriteRelation("attachAngleSnapCount: 0");
        var (holder, tray, block) = (Make("Holder"), Make("Tray", turn: Quaternion.Euler(0, 40, 0)), Make("Block", turn: Quaternion.Euler(0, 60, 0)));
        block.ForceAttachTo(tray, playEffects: false, mute: true);
        tray.ForceAttachTo(holder, playEffects: false, mute: true);

        // The state of the holder alone must bring back tray and block, each under its own parent,
        // 5 m to the side.
        var copy = holder.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo(new Vector3(5, 0, 0), Quaternion.Identity);
        var trayCopy = Top(copy.GetPropertyItem<AttachItem>()).FirstAttachedItem;
        var blockCopy = Top(trayCopy).FirstAttachedItem;
        Assert.True(blockCopy.Transform.Position == new Vector3(5, 0.1f, 0));
        Assert.InRange(Quaternion.Angle(block.Transform.Rotation, blockCopy.Transform.Rotation), 0, 0.1f);
    }

    [Fact]
    public void WhoFailsAtTheSightOfOneSavedChildCostsNoOther()
    {
        WriteRelation("", holder: "parentModifier: .", modifier: "AttachPointStackModifier: {}");
        var (holder, again) = (Make("Holder"), Make("Holder"));
        for (int i = 0; i < 3; i++) Make("Block").ForceAttachTo(holder, playEffects: false, mute: true);
        // Throws while exactly one child is attached, that is, at the first of the three.
        Top(again).OnChildAttached += static (point, _) => Assert.NotEqual(1, point.Attachments.Count);

        holder.WorldItem.BuildWorldItemState(representsInstance: true).ApplyStateToExistingWorldItem(again.WorldItem);
        world.ExpectError("Assert.NotEqual");
        // The failure is logged, the two children after it still arrive, and the mark for
        // restoring is taken away again.
        Assert.Equal((3, false), (Top(again).Attachments.Count, again.IsBeingRestored));
    }

    /// <summary>
    /// 45 degrees is still level enough, 46 is not. When children go one at a time, each look costs
    /// one: three, two, one.
    /// </summary>
    [Theory] // what tips a holder of three loses, and when
    [InlineData(45, "yes", 3, 3)]
    [InlineData(46, "yes", 0, 0)]
    [InlineData(46, "no", 2, 1)]
    public void ATippedHolderLosesItsChildren(float tilt, string allAtOnce, int leftAfterOneLook, int leftAfterTwo)
    {
        WriteRelation("", "parentModifier: .", $"AttachPointSurfaceModifier: {{}} DetachOnTilt: {{ attachPoint: . detachAllChildrenAtOnce: {allAtOnce} }}");
        var holder = Make("Holder", turn: Quaternion.Euler(0, 0, tilt));
        for (int i = 0; i < 3; i++) Make("Block", new(i, 5, 0)).ForceAttachTo(holder, playEffects: false, mute: true);
        // Long enough for one look at the tilt; 0.1 s more brings the second.
        world.Run(0.15f);
        Assert.Equal(leftAfterOneLook, holder.GetNumAttachedChildren());
        world.Run(0.1f);
        Assert.Equal(leftAfterTwo, holder.GetNumAttachedChildren());
    }

    [Fact]
    public void PointsOfAGroupExcludeEachOther()
    {
        AttachItem[] holders = [Make("Holder"), Make("Holder"), Make("Holder")];
        var mutex = world.Make<AttachPointMutex>();
        mutex.Enabled = false;
        // The middle holder is in both pairs, but the outer two share none, so they don't shut
        // each other.
        mutex.AddMutexPair(Top(holders[0]), Top(holders[1]));
        mutex.AddMutexPair(Top(holders[1]), Top(holders[2]));
        mutex.Enabled = true;
        AttachItem[] blocks = [Make("Block"), Make("Block")];

        blocks[0].ForceAttachTo(holders[0], playEffects: false, mute: true);
        // A filled point stays open itself and closes only its partner.
        Assert.Equal("+-+", Open());
        blocks[1].ForceAttachTo(holders[2], playEffects: false, mute: true);
        blocks[0].ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        // The middle one has two reasons to be closed and opens only when both are gone.
        Assert.Equal("+-+", Open()); // the other still holds one
        blocks[1].ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.Equal("+++", Open());

        string Open() => string.Concat(holders.Select(h => Top(h).IsActive ? '+' : '-'));
    }
}

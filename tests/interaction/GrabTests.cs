/*
 * Plays scripted hand and mouse movements in the opened resort and checks what is grabbed, held,
 * passed on and thrown. The constructor opens the scene, collects grab and release events in a
 * shared list and lets everything settle before a test starts. Most tests then queue input with
 * Play, advance the world by a number of steps that covers the script, and look at the items, the
 * hands or the events. Some call GrabGrabbable directly, to test the joint without having to reach
 * for the thing.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>The player's hands on the terrace, moved as a headset would move them.</summary>
public sealed class GrabTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> events = [];
    private readonly MasterHMDAndInputController rig;

    public GrabTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        WorldEventsManager.Instance.OnEventOccurred += happened =>
        {
            // The coffee cools and spills as it likes.
            if (happened.StartsWith(WorldEvents.GRABBED) || happened.StartsWith(WorldEvents.RELEASED)) events.Add(happened);
        };
        World.Current.Scenes.FindAll<BotInventoryController>().ToList().ForEach(static host => host.Enabled = false); // who would catch what is thrown
        world.Step(30); // everything has come to rest
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AHeldThingGoesWithTheHand()
    {
        var mug = Find<PickupableItem>("Mug");
        Play("""
            0:  { right: { at: [.19 .8 .49] } }
            30: { right: { grip: down } }
            40: { right: { at: [.19 1.2 .4] in: 40 } }
            """);
        // Stops between the grip at 30 and the lift at 40, so that the mug's place in the hand is
        // recorded before the hand moves.
        world.Step(35);
        Assert.Equal(["GRABBED:Mug"], events);
        var hand = rig.Hands[1].Transform;
        // Kept in the hand's own space, where a mug that follows perfectly doesn't move at all,
        // however far the hand travels.
        var held = hand.ToLocalPoint(mug.Transform.Position);
        world.Step(60);
        Assert.InRange(Vector3.Distance(held, hand.ToLocalPoint(mug.Transform.Position)), 0f, 0.002f);
    }

    [Theory] // where the hand takes it, seen from the thing
    [InlineData("Mug", "right", 0f, 0.06f, -0.18f)]
    [InlineData("Plate", "left", -0.17f, 0.05f, -0.02f)]
    [InlineData("Lemon", "right", 0f, 0.08f, -0.04f)]
    [InlineData("Tumbler", "right", 0f, 0.12f, -0.1f)]
    [InlineData("IslandBook", "right", 0.03f, 0.06f, -0.06f)]
    public void TheHandIsSeenWhereItHoldsAThing(string name, string side, float x, float y, float z)
    {
        var thing = Find<PickupableItem>(name);
        // The offset is added in the space of the rig's origin, because the script gives hand
        // positions there.
        var at = rig.Origin.ToLocalPoint(thing.Transform.Position) + new Vector3(x, y, z);
        Play($"0: {{ {side}: {{ at: [{at.x} {at.y} {at.z}] turn: 0 }} }} 20: {{ {side}: {{ grip: down }} }} 25: {{ {side}: {{ at: [0 1.2 .4] in: 40 }} }}");
        world.Step(100);
        Assert.True(thing.IsCurrInHand);

        var model = rig.Hands[side == "left" ? 0 : 1].GetBelow<FingerCurl>().Transform;
        // Distance to the nearest solid collider of the thing. Triggers are left out because they
        // may reach far beyond what can be seen.
        float ToThing(Vector3 point) => thing.AllBelow<Collider>().Where(static c => !c.IsTrigger).Min(c => Vector3.Distance(c.ClosestPoint(point), point));
        Assert.True(ToThing(model.Position) > 0.01f, "The palm sticks in it");
        // One of the three fingers within 3 cm is enough, since small things can't touch them all.
        Assert.True(
            new[] { "index1/index2/index3", "middle1/middle2/middle3", "thumb1/thumb2/thumb3" }.Min(f => ToThing(model.Find(f).Position)) < 0.03f,
            "It floats beside the fingers");
    }

    [Theory] // what the fingers press, and what others see
    [InlineData("grip: down trigger: down", "ThumbsUp")]
    [InlineData("grip: down", "FingerGun")]
    [InlineData("grip: .5 trigger: down", "None")] // on their way
    [InlineData("grip: up", "None")]
    public void FingersTalk(string pressed, string pose)
    {
        Play($"0: {{ right: {{ at: [0 1.3 .3] {pressed} }} }}");
        world.Step(40);
        var hand = rig.Hands[1];
        var form = (HumanHandFormController)hand.CurrentHandForm;
        Assert.Equal(pose, form.CurrentPose.ToString());
        // SingleOrDefault throws if two poses have weight, so this also proves that poses don't
        // mix. No weighted pose at all counts as "None".
        Assert.Equal(pose, form.SpecificPoseEntries.SingleOrDefault(static e => e.Weight > 0f)?.Pose.ToString() ?? "None");
        // A pointing finger is solid.
        Assert.Equal(pose == "FingerGun", hand.InteractionHandController.Follower.Transform.Find("Colliders/Index").SceneObject.ActiveSelf);
    }

    [Fact]
    public void TakesAMugHandsItOverAndThrowsItIntoTheBasket()
    {
        var (mug, basket) = (Find<PickupableItem>("Mug"), Find<PickupableItem>("Basket"));
        // Keys with a plus count from the key before, so these fall at 0, 30, 40, 90, 125, 130,
        // 150, 175 and 188. The left hand closes at 125, before the right one opens at 130. The
        // last swing would take until 189, so the grip opens at 188 while the hand still moves,
        // which gives the mug its speed.
        Play("""
            0:   { right: { at: [.19 .8 .49] } left: { at: [-.2 1.1 .2] } }
            30:  { right: { grip: down } }
            +10: { right: { at: [0 1.1 .35] in: 45 } }
            +50: { left: { at: [-.17 1.1 .52] turn: 90 in: 30 } }
            +35: { left: { grip: down } }
            +5:  { right: { grip: up at: [.3 1 .2] in: 20 } }
            +20: { left: { at: [-.4 1.15 .4] in: 20 } }
            +25: { left: { at: [-.5 1.2 .44] in: 14 } }
            +13: { left: { grip: up } }
            """);
        // Leaves 142 steps after the release for the mug to fly and come to rest.
        world.Step(330);

        // The left hand's grab releases the mug from the right hand first. Only the final throw
        // also reports a release that is no swap.
        Assert.Equal(["GRABBED:Mug", "RELEASED:Mug", "GRABBED:Mug", "RELEASED_NOT_SWAPPED_BETWEEN_HANDS:Mug", "RELEASED:Mug"], events);
        var place = basket.Transform.ToLocalPoint(mug.Transform.Position);
        // Measured in the basket's space: less than 17 cm from its axis, and above its base by
        // less than 25 cm.
        Assert.True(new Vector2(place.x, place.z).Length < 0.17f && place.y is > 0f and < 0.25f, $"The mug lies at {place} from the basket");
    }

    [Fact]
    public void AHandThatLosesItsJointGrabsAgain()
    {
        var hand = rig.Hands[1].InteractionHandController;
        // The hand closes on empty air, so that the mug can be given to it by a direct call.
        Play("0: { right: { grip: down at: [0 1.2 .3] } }");
        world.Step(5);
        hand.GrabGrabbable(Find<PickupableItem>("Mug"));
        Play("0: { right: { at: [0 1.5 .3] in: 20 } }");
        world.Step(40);
        // Destroys the joint behind the hand's back. The hand has to notice by itself, report the
        // error and forget the mug.
        EngineObject.DestroyNow(hand.CfjTransform.Get<Joint>());
        world.Step(2);
        world.ExpectError("Hand joint became null");
        Assert.Null(hand.CurrGrabbedItem);

        // This time no step comes between the loss and the next grab, so the hand has no frame in
        // which to notice it first.
        EngineObject.DestroyNow(hand.CfjTransform.Get<Joint>());
        hand.GrabGrabbable(Find<PickupableItem>("Lemon"));
        world.Step(40);
        Assert.InRange(Vector3.Distance(Find<PickupableItem>("Lemon").Transform.Position, hand.Transform.Position), 0f, 1.5f);
        Assert.True(Find<PickupableItem>("Lemon").IsCurrInHand);
    }

    [Fact]
    public void WhatIsTakenFromTheHandAtOnceStaysOutOfIt()
    {
        var (mug, hand) = (Find<PickupableItem>("Mug"), rig.Hands[1].InteractionHandController);
        // The handler runs inside GrabGrabbable, so the item leaves while the grab is still under
        // way. The checks follow without a step: nothing may be left over from the unfinished
        // grab, neither a connected body nor a BodyPartItem on the mug.
        mug.OnGrabbed += static (item, hand) => item.LeaveHand();
        hand.GrabGrabbable(mug);
        Assert.Equal((false, null), (mug.IsCurrInHand, hand.CurrGrabbedItem));
        Assert.Null(hand.CfjTransform.Get<Joint>().ConnectedBody);
        Assert.Null(mug.Get<BodyPartItem>());
    }

    [Fact]
    public void TheMouseCarriesABowlWithItsFruit()
    {
        var bowl = Find<PickupableItem>("Bowl");
        world.PointAt(bowl.Transform.Position + new Vector3(0f, 0.07f, -0.13f), 70); // its rim
        world.HoldButton(true);
        Play("10: { mouse: { push: [-150 0] in: 40 } }");
        world.Step(110); // over the glass beside it
        Assert.Same(bowl, rig.Hands[1].InteractionHandController.CurrGrabbedItem);
        Assert.InRange(bowl.Transform.Position.x, -0.15f, 0.15f);
        // The names alone don't identify the fruit, as others may share them, so one of that name
        // near the bowl suffices.
        foreach (string fruit in new[] { "Apple", "Apple-2", "Orange" })
            Assert.True(
                World.Current.Scenes.FindAll<PickupableItem>()
                    .Any(i => i.Name == fruit && Vector3.Distance(i.Transform.Position, bowl.Transform.Position) < 0.25f),
                $"The {fruit} is no longer in the bowl");
    }
}

/*
 * Drives the two tracked hands of a headset player by scripts in the Overlook scene, and checks
 * who holds what and what is attached to what. The constructor closes both hands 0.24 apart before
 * anything exists, so that PutInto can spawn an item at a hand and have the gripping hand take it
 * at once. Later scripts name only what changes, and the tests rely on the other hand keeping its
 * grip and place meanwhile.
 */
using System.Globalization;
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

/// <summary>What two hands do together.</summary>
public sealed class TwoHandsTests : IDisposable
{
    private readonly TestWorld world = new();

    public TwoHandsTests()
    {
        Resort.Open("Overlook");
        Play("0: { head: { at: [0 1.6 0] } left: { at: [-.12 1.3 .4] grip: down } right: { at: [.12 1.3 .4] grip: down } }", 20);
    }

    public void Dispose() => world.Dispose();

    private static AttachItem PutInto(InteractionHandController hand, string template)
    {
        var item = SpawnUtils.SpawnFromTemplate<AttachItem>(Assets.Load<SceneObject>(template), hand.Transform.Position);
        hand.ReGrabGrabbable(item.GrabbableItem);
        return item;
    }

    [Theory]
    [InlineData("Items/HotDogBun", "Sausage", "Items/Sausage")]
    [InlineData("Lookout/IceCone", "Scoops", "Lookout/Scoop")]
    public void WhoLetsGoOfTheLowerPartHoldsBoth(string parent, string place, string child)
    {
        var (left, right) = (Rig.Hands[0].InteractionHandController, Rig.Hands[1].InteractionHandController);
        var (below, above) = (PutInto(left, parent), PutInto(right, child));
        world.Step(10);
        // Script positions are relative to the rig, attach points are in the world. So the gap
        // from the child's underside to a spot 0.02 above the parent's place is turned into the
        // rig's axes and added to where the right hand already is.
        var way = new Vector3(0.12f, 1.3f, 0.4f)
            + Rig.Origin.ToLocalDirection(
                below.GetAttachPoint(place).Transform.Position + (Vector3.Up * 0.02f) - above.GetAttachPoint("Under").Transform.Position);
        // First 0.2 too high and then down, so that the child comes onto its place from above;
        // each move takes 20 frames and rests for 20.
        foreach (float height in new[] { 0.2f, 0f })
            Play(string.Create(CultureInfo.InvariantCulture, $"0: {{ right: {{ at: [{way.x} {way.y + height} {way.z}] in: 20 }} }}"), 40);
        Play("0: { left: { grip: up } }", 10);
        Assert.Null(left.CurrGrabbedItem);
        Assert.Equal(below.GrabbableItem, right.CurrGrabbedItem);
        Assert.Equal(below, above.ParentItem);
    }

    [Fact]
    public void TwoCrackersLetGoAtOnceMakeASandwich()
    {
        Play("0: { left: { at: [0 1.3 .4] } right: { at: [0 1.3 .4] } }", 20);
        AttachItem[] crackers = [.. Rig.Hands.Select(static h => PutInto(h.InteractionHandController, "Forest/Cracker"))];
        crackers[1].Transform.SetPose(crackers[0].Transform.Position + (Vector3.Down * 0.01f), Quaternion.Euler(0f, 0f, 180f));
        // The cracker was moved under the hand's grip, so the hand takes it anew in its turned
        // pose.
        Rig.Hands[1].InteractionHandController.ReGrabGrabbable(crackers[1].GrabbableItem);
        world.Step(3);
        // Each cracker names the other as its parent to be; this is the tie that letting go of
        // both at once has to settle.
        Assert.Equal([crackers[1], crackers[0]], crackers.Select(static c => c.BestParentCandidate?.ParentItem));
        Play("0: { left: { grip: up } right: { grip: up } }", 10);
        // Distinct leaves one entry only if both crackers have the same parent, which must also be
        // a sandwich.
        Assert.NotNull(Assert.Single(crackers.Select(static c => c.ParentItem).Distinct())?.WorldItem.GetPropertyItem<SandwichItem>());
    }

    [Theory]
    [InlineData(0, "right: { at: [.12 1.31 .4] }")]
    [InlineData(1, "left: { at: [-.12 1.31 .4] }")]
    public void ACapThatIsNotYetPulledOffItsBottleIsThereOnceAfterAJourney(int hand, string pull)
    {
        var mouth = PutInto(Rig.Hands[hand].InteractionHandController, "GuestRoom/FizzBottle").GetAttachPoint("Mouth");
        world.Step(10);
        // The other hand takes the cap and then rises by just 0.01, from 1.3 to 1.31, which must
        // leave the cap on the mouth.
        Rig.Hands[1 - hand].InteractionHandController.GrabGrabbable(mouth.FirstAttachedItem.GrabbableItem);
        Play($"0: {{ {pull} }}", 10);
        Assert.True(mouth.HasChildren);

        world.TravelTo("Beach");
        // Fails if the journey loses the cap as well as if it brings a second one.
        var cap = Assert.Single(World.Current.Scenes.FindAll<AttachItem>(), static i => i.Name == "FizzCap");
        Assert.Equal(Rig.Hands[hand].InteractionHandController.CurrGrabbedItem, cap.ParentItem?.GrabbableItem);
        Assert.InRange(cap.ParentAttachment.GetAlignmentPositionalOffset().Length, 0f, 0.001f);
    }

    [Fact]
    public void TheTopSliceComesOffASandwichThatAHandHolds()
    {
        SandwichSliceItem Make(string slice) => SpawnUtils.SpawnFromTemplate<SandwichSliceItem>(Assets.Load<SceneObject>(slice), Rig.Hands[0].InteractionHandController.Transform.Position, Quaternion.Identity);
        var (bread, ham) = (Make("Items/Bread"), Make("Items/Ham"));
        ham.BottomFaceAttachPoint.ForceAttachTo(bread.TopFaceAttachPoint, playEffects: false, mute: true);
        world.Step(3);
        var sandwich = ham.GetAbove<SandwichItem>().GrabbableItem;
        var pointer = ham.Get<InteractableColliderPointer>();
        // As long as no hand holds the sandwich, reaching for the ham means the whole of it; once
        // one does, the ham itself.
        Assert.Equal(sandwich, pointer.GrabbableItem.GrabbedInstead);
        Rig.Hands[0].InteractionHandController.GrabGrabbable(sandwich);
        world.Step(3);
        Assert.Equal(ham.GrabbableItem, pointer.GrabbableItem.GrabbedInstead);
    }
}

/*
 * Tests a cupboard in the guest room that opens towards a hand, restocks itself and keeps its
 * goods sealed until a cap, lid or wrapper comes off. The constructor opens the scene, lets it
 * settle and keeps the cupboard and its wings. Tests swing the wings with Move or switch the
 * cupboard off and on as a visit would, then look the goods up again with Find and compare counts,
 * places and enabled states.
 */
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Interaction;

/// <summary>A thirsty guest at the cupboard in the guest room.</summary>
public sealed class MinibarTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly Transform minibar;
    private readonly GrabbableHinge[] wings;

    public MinibarTests()
    {
        Resort.Open("GuestRoom");
        world.Step(20);
        minibar = World.Current.Scenes.Active.Roots[0].Transform.Find("GuestRoom/Near/Minibar");
        wings = minibar.AllBelow<GrabbableHinge>();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void ItsWingsComeTowardsAHand()
    {
        // The wings have to be shut at first, or the half-open range below would prove nothing
        // about the hand. The grip stays open, so nearness alone moves them.
        Assert.All(wings, static w => Assert.Equal(0f, w.NormalizedAxisValue));
        TrackedPlayer.Reach(minibar.ToWorldPoint(new(0, 0.5f, -0.4f)), frames: 30, grip: false);
        world.Run(2f);
        Assert.All(wings, static w => Assert.InRange(w.NormalizedAxisValue, 0.5f, 0.6f));
    }

    [Fact]
    public void WhatIsTakenIsThereAgainOnceItIsShut()
    {
        Move(0.9f);
        var bottles = Find("FizzBottle");
        Assert.Equal(3, bottles.Length);
        Assert.All(bottles, b => Assert.True(b.Enabled && b.Transform.Position.y < minibar.Position.y + 1f));
        // Puts one bottle well outside the cupboard. After shutting there are 4: this one and a
        // full set of 3.
        bottles[0].Rigidbody.SetPose(minibar.Parent.ToWorldPoint(new(0, 1f, -1.2f)), Quaternion.Identity);
        world.Step(30);
        Move(0f);
        Assert.Equal(4, Find("FizzBottle").Length);

        // Behind shut doors they are out of the way, but not in a saved game.
        Assert.Equal(3, Find("FizzBottle").Count(static b => b.Transform.Position.y > 100f));
        // Starts at -1, so the check for 0 also fails if the handler is never called.
        int far = -1;
        SaveStateManager.Instance.OnPreprocessSave += _ => far = Find("FizzBottle").Count(static b => b.Transform.Position.y > 100f);
        SaveStateManager.Instance.SetSaveStateIndex(0);
        // Saves without going async, so the count is there on the next line. Five frames later the
        // bottles must be out of the way again.
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        Assert.Equal(0, far);
        world.Step(5);
        Assert.Equal(3, Find("FizzBottle").Count(static b => b.Transform.Position.y > 100f));
    }

    [Fact]
    public void CapLidAndPaperComeOffFirst()
    {
        Move(0.9f);
        var bottle = Find("FizzBottle")[0];
        var lolly = Find("Lollipop")[0];
        var sweets = Find("Sweet").Where(s => Vector3.Distance(s.Transform.Position, minibar.Position) < 2f).ToArray(); // others lie in the corridor
        var bent = Below(bottle, "FizzCap").Transform.Find("Bent").SceneObject;
        Assert.True(!bottle.Get<GravityDispensingItem>().Enabled && !lolly.Get<EdibleItem>().Enabled && sweets.All(static s => !s.Enabled) && !bent.ActiveInHierarchy);

        // Nothing gets through the wall of a jar with its lid on.
        var place = sweets[0].Transform.Position;
        // Lifts a sweet 0.4 m while the lid is on; within two frames it must be back to within 2
        // cm of its old place.
        sweets[0].Transform.Position += Vector3.Up * 0.4f;
        world.Step(2);
        Assert.True(Vector3.Distance(place, sweets[0].Transform.Position) < 0.02f);

        // Takes off all three closures by code, without a hand. The frames after it let the goods
        // inside react before they are checked.
        foreach (var closure in (PickupableItem[])[Below(bottle, "FizzCap"), Below(lolly, "LollyWrapper"), Find("SweetJarLid")[0]])
            closure.WorldItem.GetPropertyItem<AttachItem>().ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        world.Step(3);
        Assert.True(bottle.Get<GravityDispensingItem>().Enabled && lolly.Get<EdibleItem>().Enabled && sweets.All(static s => s.Enabled) && bent.ActiveInHierarchy);

        // Nor does the jar take back on a later visit what was fetched out of it.
        place = minibar.ToWorldPoint(new(0f, 1.2f, 0f));
        sweets[0].Transform.Position = place;
        // Off and on again stands for leaving and coming back. The sweet now lies outside, and
        // must keep both its place and its enabled state.
        minibar.SceneObject.SetActive(false);
        minibar.SceneObject.SetActive(true);
        world.Step(2);
        Assert.True(sweets[0].Enabled && Vector3.Distance(place, sweets[0].Transform.Position) < 0.02f);
    }

    [Fact]
    public void LolliesMoveUpWhenTheFrontOneIsTaken()
    {
        var row = Find("Lollipop");
        // Single throws unless exactly one lolly is enabled, so this also checks that just the
        // front one can be taken.
        var taken = row.Single(static l => l.Enabled);
        var front = taken.Transform.Position;
        // Must be picked before the grab, while the row still stands in order: the next lolly is
        // the one nearest to the front place.
        var next = row.Where(l => l != taken).MinBy(l => Vector3.Distance(l.Transform.Position, front));
        var hand = Rig.Hands[1].InteractionHandController;
        hand.GrabGrabbable(taken);
        world.Run(0.6f);
        minibar.SceneObject.SetActive(false); // the guest leaves meanwhile
        world.Step(5);
        minibar.SceneObject.SetActive(true);
        world.Run(1.5f);
        // The one in the hand counts too, so 5 means that the interrupted visit neither lost nor
        // doubled a lolly.
        Assert.Equal(5, Find("Lollipop").Length);
        Assert.True(next.Enabled && Vector3.Distance(next.Transform.Position, front) < 0.01f, $"{next.Transform.Position}, not {front}");
    }

    /// <summary>
    /// Goes from 0, shut, towards 1, open. The swing takes 0.2 s, and 60 frames last about 0.67 s
    /// at 90 a second, which leaves time for what follows from it.
    /// </summary>
    private void Move(float to)
    {
        foreach (var wing in wings) wing.TweenToNormalizedAxisValue(to, 0.2f);
        world.Step(60);
    }

    /// <summary>
    /// Looks at inactive children as well and compares just the start of the name. Single throws on
    /// none or on several, so a wrong match cannot slip by.
    /// </summary>
    private static PickupableItem Below(PickupableItem item, string name) =>
        item.AllBelow<PickupableItem>(includeInactive: true).Single(i => i.Name.StartsWith(name));
    /// <summary>
    /// Goes by the name in the item's data, not the object's, and searches the scenes anew on each
    /// call, so counts before and after a step can be compared.
    /// </summary>
    private static PickupableItem[] Find(string name) => World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.WorldItem.Data.Name == name).ToArray();
}

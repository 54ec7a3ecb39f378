/*
 * Checks on a running world that things lying on a carried tray go where the tray goes, through
 * teleports, scene changes, saving and the tray being switched off. One test steers with a mouse
 * and sets the tray down after travelling; the other drives a tracked hand by short scripts
 * through one long chain of steps. In that chain a stage starts from what the hand holds and which
 * scene is open at the end of the stage before, so the stages cannot be reordered singly.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Common;

/// <summary>What lies on a tray comes along, whatever happens to the tray.</summary>
public sealed class LoadedTrayTests : IDisposable
{
    /// <summary>
    /// xUnit creates the class anew for each test case, so each has a world of its own, which
    /// Dispose ends.
    /// </summary>
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // let go on arrival, or over the floor out of reach
    [InlineData(false)]
    [InlineData(true)]
    public void WhatAMouseSetsDownElsewhereTakesItsLoadThere(bool hasPointed)
    {
        Resort.Open("DiveSite/AtTheMarbles");
        world.Run(1f);
        var (tray, mug) = (Find<PickupableItem>("CarryTray"), Assets.Load<PickupableItem>("Items/GuestMug").Copy());
        // The offset is in the tray's own space: 0.1 to the side and 0.05 up, about 0.11 in all.
        // The mug settles on the tray in the second that follows, and the limit of 0.15 at the end
        // leaves little room beyond that.
        mug.Transform.Position = tray.Transform.ToWorldPoint(new(0.1f, 0.05f, 0f));
        world.Run(1f);
        world.Take(tray);
        world.Run(0.5f);
        world.Travel("Boatyard/AtTheCannon");
        if (hasPointed) world.PointAt(Rig.CameraTransform.Position + Rig.CameraTransform.Forward + (Vector3.Down * 0.9f), 120);
        world.HoldButton(false);
        world.Run(1.5f);
        Assert.False(tray.IsCurrInHand);
        Assert.InRange(Vector3.Distance(tray.Transform.Position, mug.Transform.Position), 0f, 0.15f);
    }

    [Fact]
    public void AGuestTravelsWithALoadedTray()
    {
        Resort.Open("DiveSite");
        var hand = Rig.Hands[1].InteractionHandController;
        var root = hand.SceneObject.GetTransientSceneRoot();
        Play("0: { right: { at: [.2 1.1 .4] } }");
        world.Step(30);
        var tray = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Boatyard/CarryTray"), hand.GetGrabPointPos(), parent: root);
        var tin = SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Boatyard/FishTin"), tray.Transform.Position + new Vector3(0f, 0.03f, 0f), parent: root);
        // From here on its name differs from that of its template, which the last stage needs:
        // there the tin is made anew and is called FishTin again.
        tin.SceneObject.Name = "P1";
        Play("0: { right: { grip: down } }");
        hand.GrabGrabbable(tray);
        world.Step(60);
        Assert.Equal(tray.Transform, tin.Transform.Parent);

        // It is saved as a thing of its own.
        SaveStateManager.Instance.SetSaveStateIndex(4);
        // Saved synchronously, because the slot is read back right below.
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
        SaveStateManager.Instance.SetSaveStateIndex(-1);
        var saved = SaveLoadHelper.ReadSaveState(4).SceneStates.SelectMany(static s => s.PersistentItems).SelectMany(static i => i.PropertyItemStates)
            .Select(static p => p.GetPropertyStateValueByKey(nameof(PlaceMemory.LooseItems)) as PlaceMemory.LooseItem[])
            .OfType<PlaceMemory.LooseItem[]>()
            .SelectMany(static l => l)
            .ToArray();
        SaveLoadHelper.DeleteSaveState(4);
        // Both will hover where the hand was.
        var savedTray = saved.Where(static l => l.Item.ID == "CarryTray").MaxBy(static l => l.Position.y);
        Assert.Contains(saved, l => l.Item.ID == "FishTin" && Vector3.Distance(l.Position, savedTray.Position) < 0.2f && l.IsAsleep);
        Assert.True(savedTray.IsAsleep);

        world.TravelTo("Beach");
        Assert.True(tray && tin && hand.CurrGrabbedItem == tray);
        Assert.Equal(tray.Transform, tin.Transform.Parent);
        Assert.Equal("Beach", tray.SceneObject.Scene.Name);

        // Switched off, it carries nothing any more.
        hand.TryRelease(applyReleaseForces: false, forced: true);
        hand.GrabGrabbable(tray);
        world.Step(60);
        Assert.Equal(tray.Transform, tin.Transform.Parent);
        tray.SceneObject.SetActive(false);
        world.Step(5);
        // A tin still below the tray would be inactive with it, so being active and not kinematic
        // shows that it was let go and moves by itself again.
        Assert.True(tin.SceneObject.ActiveInHierarchy && tin.Rigidbody is { IsKinematic: false });

        // A photo in the hand keeps its picture.
        var photo = SpawnUtils.SpawnFromTemplate<PickupableItem>(
            Assets.Load<SceneObject>("Photos/CameraPicture"), hand.GetGrabPointPos(), parent: hand.SceneObject.GetTransientSceneRoot());
        photo.Get<CameraPicture>().PictureTexture = new SaveableTexture(new Texture(4, 4), TextureTags.None);
        hand.GrabGrabbable(photo);
        world.Step(5);
        world.TravelTo("DiveSite");
        Assert.True(hand.CurrGrabbedItem.Get<CameraPicture>().Texture);

        // A hand that opens on the way drops it where one arrives.
        MultiSceneController.Instance.DoSceneGroupTransition("Beach");
        // Steps until the photo is in a scene with a negative build index, taken as the sign that
        // the change is under way, but at most 200 times so that the wait ends.
        for (int i = 0; i < 200 && photo.SceneObject.Scene.BuildIndex >= 0; i++) world.Step();
        hand.TryRelease(applyReleaseForces: false, forced: true);
        Play("0: { right: { grip: up } }");
        world.Run(4f);
        Assert.Null(hand.CurrGrabbedItem);
        Assert.InRange(Vector3.Distance(photo.Transform.Position, hand.Transform.Position), 0f, 2f);
        Play("0: { right: { grip: down } }");

        // A thing of another name than its template's comes along, too. The photo lies against it, and would be its load.
        EngineObject.DestroyNow(photo.SceneObject);
        hand.GrabGrabbable(tin);
        world.Step(5);
        world.TravelTo("DiveSite");
        // The old object is gone; the hand holds a new one under the template's name.
        Assert.False(tin);
        Assert.Equal("FishTin", hand.CurrGrabbedItem?.Name);
    }
}

/*
 * Checks that what hangs on the playground's mannequin also appears on the player's bust, and goes
 * again when it is taken off. The tests attach the ButterflyWings to the mannequin's Nape point,
 * let a few frames pass, and then look for mesh renderers below the bust. They also cover loading
 * another save while the player is elsewhere, putting the wings on by mouse, and carrying the look
 * over to the next day through a save slot.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Saving;

namespace Tidewick.Tests.Avatars;

/// <summary>The playground's, and what hangs beside it.</summary>
public sealed class MannequinTests
{
    [Fact]
    public void ThePlayerWearsWhatTheMannequinWears()
    {
        using var world = new TestWorld();
        Resort.Open("Playground");
        world.Step(10);
        var worn = Rig.Head.Get<AvatarController>().Bust;
        var mannequin = MannequinController.MannequinRoot.Get<AttachItem>();
        Assert.Empty(Looks());

        var wings = Find<AttachItem>("ButterflyWings");
        wings.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        Assert.NotNull(wings.ForceAttachTo(mannequin.AttachPoints.Single(static p => p.Name == "Nape"), playEffects: false, mute: true));
        world.Step(3);
        var look = Assert.Single(Looks());
        // The player wears a separate object that shares the wings' mesh and sits on the external
        // camera's layer, while the wings themselves stay on the mannequin.
        Assert.Equal((wings.Get<MeshRenderer>().Mesh, Layers.EXTERNAL_CAMERA_ONLY_INT), (look.Mesh, look.SceneObject.Layer));
        // The place is given in the bust's own space, so it holds wherever the player stands and
        // looks; 3 cm of play is allowed.
        Assert.True(Vector3.Distance(look.Transform.Position, worn.Transform.ToWorldPoint(new(0f, -0.3f, -0.24f))) < 0.03f, "The wings are where they are on the mannequin");

        wings.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Step(3);
        Assert.Empty(Looks());

        // The next guest comes while the place sleeps.
        wings.ForceAttachTo(mannequin.AttachPoints.Single(static p => p.Name == "Nape"), playEffects: false, mute: true);
        world.Step(3);
        world.GoTo("Square/AtTheFountain");
        // Walking off to another place must not undress the player; only the load that follows
        // does.
        Assert.Single(Looks());
        SaveStateManager.Instance.SetSaveStateIndex(3);
        SaveStateManager.Instance.LoadSaveState();
        world.Step(30);
        Assert.Empty(Looks());
        SaveStateManager.Instance.SetSaveStateIndex(-1);

        // Searches anew on each call, as the worn copies come and go during the test.
        MeshRenderer[] Looks() => [.. worn.AllBelow<MeshRenderer>()];
    }

    [Fact]
    public void WingsHeldToItsBellyGoOntoItsBack()
    {
        using var world = new TestWorld();
        Resort.Open("Playground");
        world.GoTo("Playground/AtTheHats");
        var wings = Find<PickupableItem>("ButterflyWings");
        world.Take(wings);
        world.PutOn(MannequinController.MannequinRoot.Get<Collider>().Bounds.center);
        // The pointer aims at the middle of the mannequin's collider, yet the wings must end up at
        // the nape. If they hang nowhere, ParentPoint is null and the comparison fails instead of
        // throwing.
        Assert.Equal("Nape", wings.Get<AttachItem>().ParentPoint?.Name);
    }

    [Fact]
    public void TheNextMorningThePlayerStillWearsIt()
    {
        const int slot = 5;
        using (SavedGame.Open("Playground", slot, day: 0, seconds: 0.5f))
        {
            var wings = Find<AttachItem>("ButterflyWings");
            wings.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            wings.ForceAttachTo(MannequinController.MannequinRoot.Get<AttachItem>().AttachPoints.Single(static p => p.Name == "Nape"), playEffects: false, mute: true);
            // The look gets two frames to reach the player before the game is saved.
            World.Current.Step(TestWorld.Frame);
            World.Current.Step(TestWorld.Frame);
            SavedGame.Save(slot);
        }
        // The first day's game is disposed of at the end of its block, before this one opens on
        // the same slot.
        using var nextDay = SavedGame.Open("GuestRoom", slot, day: 1, seconds: 0.5f);
        // Deleted as soon as it is loaded and before the checks, so that a failing check leaves no
        // save behind for other tests.
        SaveLoadHelper.DeleteSaveState(slot);
        var bust = Rig.Head.Get<AvatarController>().Bust;
        var worn = Assert.Single(bust.AllBelow<MeshRenderer>());
        Assert.True(Vector3.Distance(worn.Transform.Position, bust.Transform.ToWorldPoint(new(0f, -0.3f, -0.24f))) < 0.03f);
    }
}

/*
 * Checks which of a thing's two renderers is on as its distance from the current teleport zone
 * changes, and what a toggle distance, an override, hiding and the manager's bulk calls do to that
 * choice. One thing goes through the whole test, so each step starts from the state the step
 * before left. Make builds it with one renderer of each kind, and Near reads which one shows.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Retrieval;

public class DetailLevelTests
{
    [Fact]
    public void ThingsFarFromTheZoneShowLessDetail()
    {
        using var world = new TestWorld();
        Resort.Open("Square");
        var manager = LODManager.Instance;
        var center = TeleportManager.Instance.CurrentZone.Transform.ToWorldPoint(new(0f, 1.25f, 0f));
        // 3.9 from the centre counts as near and 4.1 as far, so the limit must lie between them
        // until SetToggleDistance(5f) takes 4.1 in again, without a step of the world.
        var thing = Make(center + new Vector3(3.9f, 0f, 0f));
        Assert.True(Near(thing));

        thing.Transform.Position = center + new Vector3(4.1f, 0f, 0f);
        world.Step(600); // each has its turn
        Assert.False(Near(thing));
        thing.SetToggleDistance(5f);
        Assert.True(Near(thing));

        // A photo overrides it; hidden things stay hidden whatever the level.
        thing.OverrideLOD(useHigh: false);
        world.Step(600);
        Assert.False(Near(thing));
        thing.SetHidden(true);
        thing.SetHidden(false);
        Assert.False(thing.HighDetailRenderers[0].Enabled || thing.LowDetailRenderers[0].Enabled); // until that is over
        thing.ClearLODOverride();
        Assert.True(Near(thing));
        thing.SetHidden(true);
        // The call comes while the thing is hidden. It must switch no renderer on, yet it must be
        // remembered, for the low one shows once the thing is unhidden.
        manager.ForceAllLowLOD();
        Assert.DoesNotContain(thing.HighDetailRenderers.Concat(thing.LowDetailRenderers), static r => r.Enabled);
        thing.SetHidden(false);
        Assert.False(Near(thing));
        manager.RefreshAllLODs(continuous: true, teleportOnly: true);
        Assert.True(Near(thing));
    }

    private static LODController Make(Vector3 at)
    {
        var home = new SceneObject("Thing", null, at);
        var controller = home.Add<LODController>();
        controller.InitializeFromScript([new SceneObject("High", home.Transform).Add<MeshRenderer>()], [new SceneObject("Low", home.Transform).Add<MeshRenderer>()], 0f);
        return controller;
    }

    private static bool Near(LODController thing)
    {
        // Exactly one of the two must be on, so this fails for a hidden thing; there the test
        // reads the renderers itself.
        Assert.NotEqual(thing.HighDetailRenderers[0].Enabled, thing.LowDetailRenderers[0].Enabled);
        return thing.HighDetailRenderers[0].Enabled;
    }
}

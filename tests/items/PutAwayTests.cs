/*
 * Drops a plate and melts an ice cube, and takes each out of play halfway. The constructor lays
 * out layers, storage, air temperature and a floor before Make copies a template into the world.
 * PutsAwayOnceHit switches the plate off after its first contact, so that a second fall can show
 * whether it still breaks.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

/// <summary>Things that are switched off, or end, in the middle of what happens to them.</summary>
public sealed class PutAwayTests : IDisposable
{
    private readonly TestWorld world = new();

    public PutAwayTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
        // Half of the 0.2 height lies above the centre at -0.1, so the top is at 0.
        world.Make<BoxCollider>("Floor", new(0, -0.1f, 0)).Size = new(4, 0.2f, 4);
    }

    public void Dispose() => world.Dispose();

    private static SceneObject Make(string template, Vector3 at) => Assets.Load<SceneObject>(template).Copy(at, Quaternion.Identity);

    [Fact]
    public void WhatWasPutAwayAsItWasHitBreaksFromTheNextBlow()
    {
        var plate = Make("Items/Plate", new(0, 3f, 0)).Get<BreakableItem>();
        plate.Add<PutsAwayOnceHit>();
        world.Run(1f);
        Assert.True(plate != null && !plate.Broken && !plate.SceneObject.ActiveSelf);

        plate.Get<Body>().SetPose(new(0, 3f, 0), Quaternion.Identity);
        plate.SceneObject.SetActive(true);
        world.Run(1f);
        Assert.True(plate == null);
    }

    private sealed class PutsAwayOnceHit : Component
    {
        private int hits;

        protected internal override void OnContactBegan(Contact contact) => hits++;

        protected internal override void OnFrame()
        {
            // The contact only counts, and the switching off waits for the next frame. The
            // component then removes itself, or it would put the plate away again in the second
            // fall.
            if (hits > 0) SceneObject.SetActive(false);
            if (hits > 0) Destroy(this);
        }
    }

    [Fact]
    public void IceThatIsTakenAwayWhileItMeltsLeavesNothing()
    {
        var ice = Make("Items/IceCube", new(0, 0.5f, 0)).Get<MeltableItem>();
        int melted = 0;
        ice.OnMeltComplete += _ => melted++;
        ice.Melt(immediate: false);
        world.Step(3);
        Assert.True(ice.IsMelting);
        Engine.EngineObject.Destroy(ice.SceneObject);
        // Gives a melt that had outlived its object the time to report.
        world.Step(2);
        Assert.Equal(0, melted);
    }
}

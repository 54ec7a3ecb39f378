/*
 * Checks two ways of sparing the machine: a performance level that follows from the graphics card,
 * and a chest that swaps its detailed parts for one whole while its lid rests. The card is a
 * global setting, which the tests replace and Dispose puts back.
 */
using QuillfenVR;

namespace Tidewick.Tests.Water;

public sealed class PerformanceTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// Read before a test replaces the card, as later tests share the same Machine.
    /// </summary>
    private readonly GraphicsCard own = Machine.Graphics;

    public void Dispose()
    {
        Machine.Graphics = own;
        world.Dispose();
    }

    [Theory] // vendor, device, the level that follows
    [InlineData(0x10DE, 0x1C82, PerformanceLevel.BelowAverage)]
    [InlineData(0x10DE, 0x1C8C, PerformanceLevel.Standard)]
    [InlineData(0x1002, 0x1C82, PerformanceLevel.Standard)]
    public void SparesWeakGraphicsCards(int vendor, int device, PerformanceLevel level)
    {
        // Vendor and device count together: the same device number under another vendor stays at
        // the standard level.
        Machine.Graphics = new GraphicsCard(vendor, device);
        world.Make<GPUPerfChecker>();
        Assert.Equal(level, FenPlatformManager.GetPerformanceLevel());

        Machine.Graphics = new GraphicsCard(0x10DE, 0x1C82);
        world.Make<GPUPerfChecker>(); // the first look counts
        Assert.Equal(level, FenPlatformManager.GetPerformanceLevel());
    }

    [Fact]
    public void AHingedLidShowsItsPartsOnlyWhileItIsOpen()
    {
        world.WriteContent("Chest.template", """
            ComplexObjectArtOptimizer: { hinges: ./Lid objectsOnWhileResting: ./Whole objectsOffWhileResting: ./Parts }
            inside: { Whole: {} Parts: {}
              Lid: { Body: { isKinematic: yes } BoxCollider: {} WorldItem: { worldItemData: Lid grabbableItem: . }
                PhysicsItem: { primaryRigidbody: . } GrabbableItem: { physicsItem: . } HingeOrSliderItem: {} GrabbableHinge: { upperLimit: 90 lowerLimit: 0 initialLock: Lower } } }
            """);
        world.WriteContent("Lid.asset", "WorldItemData: {}");
        world.Make<WorldItemTrackingManager>();
        var chest = Assets.Load<SceneObject>("Chest").Copy();
        var (lid, whole, parts) = (chest.GetBelow<GrabbableHinge>(), chest.Transform.Find("Whole").SceneObject, chest.Transform.Find("Parts").SceneObject);
        // The lid starts out locked at its lower end, so the chest is at rest once these steps
        // have passed.
        world.Step(3);
        Assert.True(whole.ActiveSelf && !parts.ActiveSelf);
        // No step follows, so the swap has to happen within the call that unlocks or locks the
        // lid.
        lid.Unlock(applyForce: false);
        Assert.True(!whole.ActiveSelf && parts.ActiveSelf);
        lid.LockLower();
        Assert.True(whole.ActiveSelf && !parts.ActiveSelf);
    }
}

namespace QuillfenVR;

/// <summary>A vessel whose width changes with its height: a goblet, a shaker, a teapot. It
/// holds as much as a straight one; its liquid fits its shape.</summary>
public class NonUniformFluidContainerController : FluidContainerController
{
    /// <summary>How many radii wide it is, from the bottom (0) to the rim (1).</summary>
    [Authored] private Curve containerScaleByHeight = Curve.Line(0f, 1f, 1f, 1f);

    /// <summary>Its width where the surface is, in radii.</summary>
    public float VisualFillPercent => WidthAt(FluidFullPercent);

    public float WidthAt(float share) => containerScaleByHeight.Evaluate(share);

    /// <summary>All of it leaves at once, into a record of what leaves.</summary>
    public void EmptyParticleQuantities(FluidImpactParticleManager.FluidImpactDetails details) =>
        RemoveParticleQuantity(ParticleCollectionZone.GetTotalQuantity(), details);
}

namespace QuillfenVR;

/// <summary>The liquid in a vessel whose width changes with its height.</summary>
public class NonUniformFluidMeshVisualsController : FluidMeshVisualsController
{
    private NonUniformFluidContainerController Vessel => field ??= GetAbove<NonUniformFluidContainerController>(includeInactive: true);

    protected override float WidthAt(float share) => Vessel.WidthAt(share);
}

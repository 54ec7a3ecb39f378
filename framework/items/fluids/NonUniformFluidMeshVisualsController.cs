namespace QuillfenVR;

/// <summary>The liquid in a vessel whose width changes with its height.</summary>
public class NonUniformFluidMeshVisualsController : FluidMeshVisualsController
{
    private NonUniformFluidContainerController Vessel => field ??= GetAbove<NonUniformFluidContainerController>(includeInactive: true);

    protected override float WidthAt(float share) => Vessel.WidthAt(share);

    /// <summary>A wider side takes the middle with it. Corners under the bottom don't count.</summary>
    protected override Vector3 MiddleOf(ReadOnlySpan<Vector3> ring, float level)
    {
        var (sum, count) = (Vector3.Zero, 0);
        foreach (var corner in ring)
        {
            if (corner.y <= 0f) continue;

            sum += corner;
            count++;
        }
        return count > 0 ? sum / count : base.MiddleOf(ring, level);
    }
}

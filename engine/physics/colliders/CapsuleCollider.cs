/*
 * Lays a solver capsule along x, y or z. Setters store and queue a refit; when Settle runs, Fit
 * measures along the collider's own axes, then turns the form to match.
 */
using Jitter2.Collision.Shapes;

namespace Tidewick.Engine;

public sealed class CapsuleCollider : Collider
{
    [Authored] private float radius = 0.5f;
    [Authored] private float height = 1f;
    [Authored] private int axis = 1;
    [Authored] private Vector3 center;

    public float Radius { get => radius; set => Set(out radius, value); }

    /// <summary>How long it is from end to end, the round caps included.</summary>
    public float Height { get => height; set => Set(out height, value); }

    /// <summary>The axis it lies along: 0 is x, 1 is y, 2 is z.</summary>
    public int Axis { get => axis; set => Set(out axis, value); }
    public Vector3 Center { get => center; set => Set(out center, value); }

    public override Bounds LocalBounds
    {
        get
        {
            var half = Vector3.One * radius;
            // At least the radius: height 0.6 with radius 0.5 gives 0.5, a ball, not 0.3.
            half[Math.Clamp(axis, 0, 2)] = MathF.Max(height * 0.5f, radius);
            return new(center, half);
        }
    }

    private protected override RigidBodyShape MakeForm() => new CapsuleShape();

    private protected override void Fit(SolidPart part, in FormPlace place)
    {
        int along = Math.Clamp(axis, 0, 2);
        var widths = place.Size(Vector3.One * radius);
        float length = place.Size(Vector3.One * height)[along];
        // Leaves only the two axes across for Largest: scale (1, 3, 2) and radius 0.5 along y give
        // 1, not 1.5.
        widths[along] = 0;
        float width = widths.Largest;

        var form = (CapsuleShape)part.OriginalShape;
        form.Radius = width * SolverValues.Scale;
        // Only the straight stretch between the caps counts: length 2 and width 0.5 leave 1,
        // length 0.8 leaves 0.
        form.Length = MathF.Max(length - (2f * width), 0f) * SolverValues.Scale;
        // The solver's capsule stands upright.
        var upright = along switch { 0 => Quaternion.Euler(0, 0, 90), 2 => Quaternion.Euler(90, 0, 0), _ => Quaternion.Identity };
        part.Put(place.Point(center), place.Turn * upright);
    }
}

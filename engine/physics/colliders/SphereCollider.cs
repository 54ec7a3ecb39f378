/*
 * Keeps a solver ball in step with a radius and center, which setters queue and Fit applies during
 * Settle.
 */
using Jitter2.Collision.Shapes;

namespace Tidewick.Engine;

/// <summary>Stays round under uneven scales: the greatest one counts.</summary>
public sealed class SphereCollider : Collider
{
    [Authored] private float radius = 0.5f;
    [Authored] private Vector3 center;

    public float Radius { get => radius; set => Set(out radius, value); }
    public Vector3 Center { get => center; set => Set(out center, value); }

    public override Bounds LocalBounds => new(center, Vector3.One * radius);

    private protected override RigidBodyShape MakeForm() => new SphereShape();

    private protected override void Fit(SolidPart part, in FormPlace place)
    {
        // Scale (-1, 3, 2) with radius 0.5 gives (0.5, 1.5, 1), so the ball gets 1.5.
        var size = place.Size(Vector3.One * radius);
        ((SphereShape)part.OriginalShape).Radius = size.Largest * SolverValues.Scale;
        // A ball is alike from every side, so place.Turn is left out.
        part.Put(place.Point(center), Quaternion.Identity);
    }
}

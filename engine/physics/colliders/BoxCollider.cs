/*
 * Keeps a solver box in step with a size and center: the setters only store and queue a refit, and
 * Fit hands both over once Settle runs.
 */
using Jitter2.Collision.Shapes;

namespace Tidewick.Engine;

public sealed class BoxCollider : Collider
{
    [Authored] private Vector3 size = Vector3.One;
    [Authored] private Vector3 center;

    public Vector3 Size { get => size; set => Set(out size, value); }
    public Vector3 Center { get => center; set => Set(out center, value); }

    public override Bounds LocalBounds => new(center, size * 0.5f);

    /// <summary>
    /// The 1 doesn't last: MakeParts calls Fit right after.
    /// </summary>
    private protected override RigidBodyShape MakeForm() => new BoxShape(1f);

    private protected override void Fit(SolidPart part, in FormPlace place)
    {
        ((BoxShape)part.OriginalShape).Size = place.Size(size).ToSolver();
        part.Put(place.Point(center), place.Turn);
    }
}

namespace QuillfenVR;

/// <summary>Makes the colliders of food as small as what is left of it, so that a hand holds what one sees.</summary>
internal sealed class BittenShape(List<Collider> colliders)
{
    private const float Thinnest = 0.002f;

    private readonly (Collider Part, Bounds Whole)[] parts = [.. colliders.Where(static c => c != null && !c.IsTrigger).Select(static c => (c, c.LocalBounds))];

    public void Restore()
    {
        foreach (var (part, whole) in parts) Resize(part, whole, whole);
    }

    public void Fit(params ReadOnlySpan<SceneObject> rest)
    {
        foreach (var (part, whole) in parts)
        {
            if (part == null || SeenFrom(part.Transform, rest) is not { } seen) continue;

            // What is eaten up shrinks to the edge of the rest.
            var (min, max) = (seen.ClosestPoint(whole.Min), seen.ClosestPoint(whole.Max));
            var box = Bounds.FromMinMax(min, max);
            box.extents = Vector3.Max(box.extents, Vector3.One * Thinnest);
            Resize(part, box, whole);
        }
    }

    private static Bounds? SeenFrom(Transform part, ReadOnlySpan<SceneObject> rest)
    {
        Bounds? all = null;
        foreach (var piece in rest)
        {
            if (piece == null || !piece.ActiveSelf) continue;

            foreach (var renderer in piece.AllBelow<MeshRenderer>())
            {
                if (renderer.Mesh is not { } mesh) continue;

                var bounds = mesh.Bounds.Transformed(part.ToWorld.Inverse * renderer.Transform.ToWorld);
                if (all is { } others) bounds.Encapsulate(others);
                all = bounds;
            }
        }
        return all;
    }

    private static void Resize(Collider part, Bounds bounds, Bounds whole)
    {
        var (center, half) = (bounds.center, bounds.extents);
        switch (part)
        {
            case BoxCollider box:
                (box.Center, box.Size) = (center, half * 2f);
                break;
            case CapsuleCollider bar:
                // As thick as before: it is eaten from its end. But a stump doesn't bulge below its foot, or it would roll about.
                var middle = bar.Center;
                middle[bar.Axis] = center[bar.Axis];
                (bar.Center, bar.Height, bar.Radius) = (middle, half[bar.Axis] * 2f, MathF.Min(whole.extents[(bar.Axis + 1) % 3], half[bar.Axis]));
                break;
            case SphereCollider ball:
                // A half is as round as the whole, and a core is small.
                ball.Radius = half.Largest;
                break;
        }
    }
}

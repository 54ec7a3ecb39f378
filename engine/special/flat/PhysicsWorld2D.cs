namespace Tidewick.Engine;

/// <summary>The plane of the flat games: a few bodies among a few dozen colliders. Stacks don't hold.</summary>
public sealed class PhysicsWorld2D
{
    private readonly List<Body2D> bodies = [];
    private readonly List<Collider2D> colliders = [];
    private readonly List<(Collider2D A, Collider2D B, bool IsIn)> news = [];
    private HashSet<(Collider2D A, Collider2D B)> inside = [], wasInside = [];

    public Vector2 Gravity { get; set; } = new(0f, -9.81f);

    /// <summary>The nearest collider on a ray, triggers included; one around its start is met at once.</summary>
    public Collider2D? Raycast(Vector2 origin, Vector2 direction, float distance = float.PositiveInfinity, int layers = PhysicsWorld.AllLayers)
    {
        Collider2D? nearest = null;
        direction = direction.Normalized;
        foreach (var collider in colliders)
        {
            if ((layers >> collider.SceneObject.Layer & 1) == 0 || !collider.Outline.Raycast(origin, direction, out float reach) || reach > distance) continue;

            (nearest, distance) = (collider, reach);
        }
        return nearest;
    }

    /// <summary>A collider, triggers included, that an upright box overlaps; null when it is free.</summary>
    public Collider2D? OverlapBox(Vector2 center, Vector2 size, int layers = PhysicsWorld.AllLayers)
    {
        var half = size * 0.5f;
        ReadOnlySpan<Vector2> corners = [center - half, center + new Vector2(half.x, -half.y), center + half, center + new Vector2(-half.x, half.y)];
        var box = new Outline2D(corners, 0f);
        foreach (var collider in colliders)
            if ((layers >> collider.SceneObject.Layer & 1) != 0 && collider.Outline.Overlaps(box, out _)) return collider;
        return null;
    }

    internal void Add(Body2D body) => bodies.Add(body);
    internal void Remove(Body2D body) => bodies.Remove(body);
    internal void Add(Collider2D collider) => colliders.Add(collider);
    internal void Remove(Collider2D collider) => colliders.Remove(collider);

    internal void Step(float seconds)
    {
        if (colliders.Count == 0 && bodies.Count == 0) return;

        foreach (var body in bodies) body.Move(seconds, Gravity);
        foreach (var body in bodies)
            if (!body.IsKinematic) Separate(body);
        Report();
    }

    /// <summary>Takes a body out of whatever it sits in deepest, again and again: out of the floor
    /// first, which also frees it from the edges of flush tiles.</summary>
    private void Separate(Body2D body)
    {
        for (int round = 0; round < 8; round++)
        {
            var wayOut = Vector2.Zero;
            foreach (var own in colliders)
            {
                if (own.IsTrigger || own.Body != body) continue;

                foreach (var other in colliders)
                {
                    if (!other.IsTrigger
                        && own.Bounds.Overlaps(other.Bounds)
                        && own.Outline.Overlaps(other.Outline, out var way)
                        && way.LengthSquared > wayOut.LengthSquared
                        && other.Body != body)
                    {
                        wayOut = way;
                    }
                }
            }
            if (wayOut.Length < 1e-4f) return;

            body.Leave(wayOut);
        }
    }

    private void Report()
    {
        (inside, wasInside) = (wasInside, inside);
        inside.Clear();
        for (int i = 0; i < colliders.Count; i++)
        {
            for (int j = i + 1; j < colliders.Count; j++)
            {
                var (a, b) = (colliders[i], colliders[j]);
                if (!(a.IsTrigger || b.IsTrigger) || !a.Bounds.Overlaps(b.Bounds) || !a.Outline.Overlaps(b.Outline, out _)) continue;

                var (bodyA, bodyB) = (a.Body, b.Body);
                if (bodyA == bodyB) continue; // one thing, or none that moves

                // The list's order changes when colliders come and go.
                if (a.Id > b.Id) (a, b) = (b, a);
                inside.Add((a, b));
                if (!wasInside.Contains((a, b))) news.Add((a, b, true));
            }
        }
        foreach (var (a, b) in wasInside)
            if (a.IsRunning && b.IsRunning && !inside.Contains((a, b))) news.Add((a, b, false));

        // Only now, since listeners may switch and destroy colliders.
        foreach (var (a, b, isIn) in news)
        {
            if (isIn)
            {
                a.TellEntered(b);
                b.TellEntered(a);
            }
            else
            {
                a.TellLeft(b);
                b.TellLeft(a);
            }
        }
        news.Clear();
    }
}

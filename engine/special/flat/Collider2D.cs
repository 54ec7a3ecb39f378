namespace Tidewick.Engine;

/// <summary>A shape in the plane of the world's x and y, for the flat games that run on screens within the game.</summary>
public abstract class Collider2D : Component
{
    [Authored] private bool isTrigger;

    private Vector2[] corners = [];
    private uint poseVersion;
    private bool isFitted;

    /// <summary>Another collider has come in; one of the two is a trigger, and one has a body. Told to both.</summary>
    public event Action<Collider2D>? OnEntered;

    /// <summary>It has moved out again. Nothing is told when either was switched off or destroyed.</summary>
    public event Action<Collider2D>? OnLeft;

    /// <summary>Stops nothing, and reports what comes in and goes.</summary>
    public bool IsTrigger { get => isTrigger; set => isTrigger = value; }

    /// <summary>The nearest body on its object or above.</summary>
    public Body2D? Body => GetAbove<Body2D>(includeInactive: true);

    /// <summary>The upright rectangle around it.</summary>
    public Rect Bounds
    {
        get
        {
            Fit();
            var (min, max) = (corners[0], corners[0]);
            foreach (var corner in corners) (min, max) = (Vector2.Min(min, corner), Vector2.Max(max, corner));
            var margin = Vector2.One * Rounding;
            return Rect.FromMinMax(min - margin, max + margin);
        }
    }

    internal Outline2D Outline
    {
        get
        {
            Fit();
            return new(corners, Rounding);
        }
    }

    /// <summary>How far it reaches beyond its corners.</summary>
    private protected virtual float Rounding => 0f;

    internal void TellEntered(Collider2D other) => Guard.Run(this, other, static (c, o) => c.OnEntered?.Invoke(o));
    internal void TellLeft(Collider2D other) => Guard.Run(this, other, static (c, o) => c.OnLeft?.Invoke(o));

    protected internal override void OnEnabled() => World.Current.Physics2D.Add(this);
    protected internal override void OnDisabled() => World.Current.Physics2D.Remove(this);

    /// <summary>The corners in the collider's own space, convex, in order.</summary>
    private protected abstract ReadOnlySpan<Vector2> LocalCorners { get; }

    /// <summary>For a measure that was set.</summary>
    private protected void Set<T>(out T measure, T value)
    {
        measure = value;
        isFitted = false;
    }

    private void Fit()
    {
        if (isFitted && poseVersion == Transform.Version) return;

        ref readonly var toWorld = ref Transform.ToWorld;
        (isFitted, poseVersion) = (true, Transform.Version);
        var local = LocalCorners;
        if (corners.Length != local.Length) corners = new Vector2[local.Length];
        for (int i = 0; i < local.Length; i++) corners[i] = (Vector2)toWorld.Point(local[i]);
    }
}

public sealed class BoxCollider2D : Collider2D
{
    [Authored] private Vector2 size = Vector2.One;
    [Authored] private Vector2 center;

    private readonly Vector2[] corners = new Vector2[4];

    public Vector2 Size { get => size; set => Set(out size, value); }
    public Vector2 Center { get => center; set => Set(out center, value); }

    private protected override ReadOnlySpan<Vector2> LocalCorners
    {
        get
        {
            var half = size * 0.5f;
            corners[0] = center - half;
            corners[1] = center + new Vector2(half.x, -half.y);
            corners[2] = center + half;
            corners[3] = center + new Vector2(-half.x, half.y);
            return corners;
        }
    }
}

public sealed class CircleCollider2D : Collider2D
{
    [Authored] private float radius = 0.5f;
    [Authored] private Vector2 center;

    /// <summary>The radius at scale 1; the greater scale of x and y makes it larger.</summary>
    public float Radius { get => radius; set => radius = value; }

    public Vector2 Center { get => center; set => Set(out center, value); }

    private protected override float Rounding
    {
        get
        {
            var scale = Vector3.Abs(Transform.WorldScale);
            return radius * MathF.Max(scale.x, scale.y);
        }
    }

    private protected override ReadOnlySpan<Vector2> LocalCorners => new(in center);
}

public sealed class PolygonCollider2D : Collider2D
{
    [Authored] private Vector2[] corners = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0f, 0.5f)];

    /// <summary>The corners in order: at least two, around a convex shape.</summary>
    public Vector2[] Corners { get => corners; set => Set(out corners, value); }

    private protected override ReadOnlySpan<Vector2> LocalCorners => corners;
}

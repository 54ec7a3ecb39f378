namespace Tidewick.Engine;

/// <summary>Moves its object in the plane of the world's x and y, and keeps its solid colliders out of others. It never turns.</summary>
public sealed class Body2D : Component
{
    [Authored] private float mass = 1f;
    [Authored] private float drag;
    [Authored] private float gravityScale = 1f;
    [Authored] private float friction = 0.4f;
    [Authored] private bool isKinematic;

    private Vector2 force;

    public float Mass { get => mass; set => mass = value; }

    /// <summary>The share of its velocity that the body loses in a second.</summary>
    public float Drag { get => drag; set => drag = value; }

    /// <summary>How much of the world's gravity it feels.</summary>
    public float GravityScale { get => gravityScale; set => gravityScale = value; }

    /// <summary>How well it holds on to what it rests on: 0 is ice.</summary>
    public float Friction { get => friction; set => friction = value; }

    /// <summary>Moved by its velocity alone: nothing stops or pulls it.</summary>
    public bool IsKinematic { get => isKinematic; set => isKinematic = value; }

    public Vector2 Velocity { get; set; }

    public Vector2 Position
    {
        get => (Vector2)Transform.Position;
        set => Transform.Position = new(value.x, value.y, Transform.Position.z);
    }

    public void AddForce(Vector2 push, ForceKind kind = ForceKind.Force)
    {
        if (kind is ForceKind.Acceleration or ForceKind.VelocityChange) push *= mass;
        if (kind is ForceKind.Force or ForceKind.Acceleration) force += push;
        else Velocity += push / mass;
    }

    protected internal override void OnEnabled() => World.Current.Physics2D.Add(this);
    protected internal override void OnDisabled() => World.Current.Physics2D.Remove(this);

    internal void Move(float seconds, Vector2 gravity)
    {
        if (!isKinematic) Velocity = (Velocity + (((gravity * gravityScale) + (force / mass)) * seconds)) * MathF.Max(0f, 1f - (drag * seconds));
        force = default;
        if (Velocity != Vector2.Zero) Position += Velocity * seconds;
    }

    /// <summary>Comes out of a surface and loses the speed that led into it, and some of the speed along it.</summary>
    internal void Leave(Vector2 wayOut)
    {
        Position += wayOut;
        var normal = wayOut.Normalized;
        float into = -Vector2.Dot(Velocity, normal);
        if (into <= 0f) return;

        Velocity += normal * into;
        Velocity = Vector2.MoveTowards(Velocity, Vector2.Zero, friction * into);
    }
}

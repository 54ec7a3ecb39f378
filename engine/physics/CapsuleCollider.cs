namespace Tidewick.Engine;

public sealed class CapsuleCollider : Collider
{
    [Authored] private float radius = 0.5f;
    [Authored] private float height = 1f;
    [Authored] private int axis = 1;
    [Authored] private Vector3 center;

    public Vector3 Center { get => center; set => center = value; }
    public float Radius { get => radius; set => radius = value; }

    /// <summary>From end to end, the round caps included.</summary>
    public float Height { get => height; set => height = value; }

    /// <summary>The axis it lies along: 0 is x, 1 is y, 2 is z.</summary>
    public int Axis { get => axis; set => axis = value; }
}

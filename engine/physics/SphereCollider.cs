namespace Tidewick.Engine;

public sealed class SphereCollider : Collider
{
    [Authored] private Vector3 centre;
    [Authored] private float radius = 0.5f;

    public Vector3 Centre { get => centre; set => centre = value; }
    public float Radius { get => radius; set => radius = value; }
}

/*
 * Holds the authored centre and radius of a sphere collider, reached through plain properties.
 */
namespace Tidewick.Engine;

public sealed class SphereCollider : Collider
{
    [Authored] private float radius = 0.5f;
    [Authored] private Vector3 center;

    public Vector3 Center { get => center; set => center = value; }
    public float Radius { get => radius; set => radius = value; }
}

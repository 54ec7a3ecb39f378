/*
 * Holds a box collider's size and centre, which start at one and zero along each axis.
 */
namespace Tidewick.Engine;

public sealed class BoxCollider : Collider
{
    [Authored] private Vector3 size = Vector3.One;
    [Authored] private Vector3 center;

    public Vector3 Center { get => center; set => center = value; }
    public Vector3 Size { get => size; set => size = value; }
}

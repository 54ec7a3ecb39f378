namespace Tidewick.Engine;

public sealed class BoxCollider : Collider
{
    [Authored] private Vector3 centre;
    [Authored] private Vector3 size = Vector3.One;

    public Vector3 Centre { get => centre; set => centre = value; }
    public Vector3 Size { get => size; set => size = value; }
}

namespace Tidewick.Engine;

/// <summary>A collider in the shape of a mesh: its very triangles while it stands still, their convex hull on a body or as a trigger.</summary>
public sealed class MeshCollider : Collider
{
    [Authored] private Mesh? mesh;
    [Authored] private bool isConvex;

    /// <summary>Set it again when the mesh itself has changed.</summary>
    public Mesh? Mesh { get => mesh; set => mesh = value; }

    /// <summary>Uses the convex hull also where the triangles would serve.</summary>
    public bool IsConvex { get => isConvex; set => isConvex = value; }
}

namespace Tidewick.Engine;

/// <summary>A collider in the shape of a mesh: its very triangles while it stands still, their convex hull on a moving body.</summary>
public sealed class MeshCollider : Collider
{
    [Authored] private bool isConvex;

    /// <summary>Uses the convex hull also where the triangles would serve.</summary>
    public bool IsConvex { get => isConvex; set => isConvex = value; }

    /// <summary>Takes the shape of a mesh made by code: points, and three places in them per triangle.</summary>
    public void SetTriangles(ReadOnlySpan<Vector3> points, ReadOnlySpan<int> triangles) { }
}

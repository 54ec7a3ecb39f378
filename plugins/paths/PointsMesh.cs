namespace Corvane.Paths;

/// <summary>A tube through points of the world, with a ring at each.</summary>
public class PointsMesh : TubeMesh
{
    /// <summary>Metres.</summary>
    [Authored] private float radius = 0.1f;
    [Authored] private List<Vector3> points = [];

    public PointsMesh() => subdivisions = 12;

    /// <summary>Keeps the list itself, so that its owner can change it and build anew.</summary>
    public void SetPoints(List<Vector3> inPoints, bool buildMesh)
    {
        points = inPoints;
        if (buildMesh) BuildMesh();
    }

    public void SetRadius(float inRadius, bool buildMesh)
    {
        radius = inRadius;
        if (buildMesh) BuildMesh();
    }

    public override void BuildMesh()
    {
        if (points is not { Count: >= 2 } || !Get<MeshRenderer>()) return;

        Vector3 start = WayTo(1), end = WayTo(points.Count - 1);
        Begin(points[0] - (start * (radius * 0.5f)), -start);
        for (int i = 0; i < points.Count; i++)
        {
            var way = WayTo(Math.Max(i, 1));
            var side = Vector3.Cross(Vector3.Up, way).Normalized;
            if (side == Vector3.Zero) side = Vector3.Right; // straight up or down
            float share = (float)i / points.Count;
            AddRing(points[i], side, Vector3.Cross(way, side), radius, share, share);
        }
        float length = 0f;
        for (int i = 1; i < points.Count; i++) length += Vector3.Distance(points[i - 1], points[i]);
        End(points[^1] + (end * (radius * 0.5f)), end, length);
    }

    private Vector3 WayTo(int point) => (points[point] - points[point - 1]).Normalized;
}

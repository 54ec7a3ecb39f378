/*
 * Builds a tube around a path, from its start to fillAmount. PathWalk first chooses the rings'
 * places, then FindCorners adds one at each corner of a line path, and WayAt turns the rings near
 * it. Vertices and mesh are left to TubeMesh, which needs Begin, then the rings in order, then
 * End.
 */
namespace Corvane.Paths;

/// <summary>A tube along a path, or along the first part of it.</summary>
public class PathMesh : TubeMesh
{
    private const float BesideCorner = 0.01f;

    [Authored] private PathBase path;

    /// <summary>Metres between two rings.</summary>
    [Authored] private float spacing = 0.7f;
    [Authored] private float fillAmount = 1f;

    /// <summary>How closely it follows the path while it looks for the rings' places.</summary>
    [Authored] private float alphaIter = 0.01f;

    /// <summary>How far around the corner of a line path its rings are turned, so that it doesn't break.</summary>
    [Authored] private float lineCornerFalloff = 0.05f;

    private readonly PathWalk walk = new();
    private readonly List<(float Alpha, Vector3 Way)> corners = [];

    public float FillAmount => fillAmount;
    public bool HasLinePath => path is LinePath;

    public void SetFillAmount(float inFillAmount)
    {
        if (inFillAmount == fillAmount) return;

        fillAmount = inFillAmount;
        BuildMesh();
    }

    protected override void OnCreated()
    {
        // Must come first, as the base method already builds the mesh.
        if (!path) path = PathBase.Beside(this);
        base.OnCreated();
    }

    public override void BuildMesh()
    {
        if (!path) path = Get<PathBase>();
        if (!path || !Get<MeshRenderer>()) return;

        walk.Go(path, spacing, alphaIter, fillAmount);
        // Go empties its stops, so corners can only be inserted after it; WayAt needs them before
        // the first ring.
        corners.Clear();
        if (path is LinePath line) FindCorners(line);

        var (start, end) = (path.GetDirection(0f), path.GetDirection(fillAmount));
        float length = walk.Distances[^1];
        Begin(path.GetPoint(0f) - (start * (path.Radius * 0.5f)), -start);
        for (int i = 0; i < walk.Alphas.Count; i++)
        {
            float alpha = walk.Alphas[i];
            var way = WayAt(alpha);
            // Crossing twice keeps just the part of the normal that is square to the way, also
            // where WayAt has turned it.
            var side = Vector3.Cross(way, path.GetNormal(alpha)).Normalized;
            AddRing(path.GetPoint(alpha), Vector3.Cross(side, way).Normalized, side, path.Radius, length > 0f ? walk.Distances[i] / length : 0f, walk.Distances[i]);
        }
        End(path.GetPoint(fillAmount) + (end * (path.Radius * 0.5f)), end, length);
    }

    private void FindCorners(LinePath line)
    {
        // An open path of 5 points has 4 stretches, with corners at 0.25, 0.5 and 0.75.
        int count = line.Loop ? line.PointCount : line.PointCount - 1;
        for (int i = 1; i < count; i++)
        {
            float alpha = (float)i / count;
            if (alpha >= fillAmount) break;

            corners.Add((alpha, (line.GetDirection(alpha - BesideCorner) + line.GetDirection(alpha + BesideCorner)).Normalized));
            walk.Insert(alpha);
        }
    }

    /// <summary>The path's direction, softened around corners.</summary>
    private Vector3 WayAt(float alpha)
    {
        var way = path.GetDirection(alpha);
        float nearest = lineCornerFalloff;
        var softened = way;
        foreach (var (corner, cornerWay) in corners)
        {
            float away = MathF.Abs(corner - alpha);
            if (away >= nearest) continue;

            // With a falloff of 0.05, a ring 0.02 away takes 0.6 of the corner's way, and one at
            // the corner all of it. A falloff of 0 never gets here, so it divides nothing.
            softened = Vector3.Lerp(way, cornerWay, 1f - (away / lineCornerFalloff));
            nearest = away;
        }
        return softened.Normalized;
    }
}

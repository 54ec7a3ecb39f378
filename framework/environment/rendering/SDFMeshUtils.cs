namespace QuillfenVR.Environment;

/// <summary>Which triangles of a place reach into a box, and where a ray meets them: for tools that measure shores and rooms.</summary>
public static class SDFMeshUtils
{
    public delegate void GenerateCombinedMeshProgressDelegate(int meshesDone, int meshCount);

    // ---- meshes ----

    /// <summary>One mesh of all triangles that touch a box, in the world, with corners of their own.</summary>
    public static Mesh GenerateCombinedMeshInVolume(MeshRenderer[] meshes, Bounds volume, in Matrix4x4 worldToVolume, GenerateCombinedMeshProgressDelegate progress = null)
    {
        var corners = new List<Vector3>();
        for (int i = 0; i < meshes.Length; i++)
        {
            var (mesh, toWorld) = (meshes[i].Mesh, meshes[i].Transform.ToWorld);
            var places = mesh.Positions;
            var indices = mesh.Triangles();
            for (int t = 0; t < indices.Length; t += 3)
            {
                Vector3 a = toWorld.Point(places[indices[t]]), b = toWorld.Point(places[indices[t + 1]]), c = toWorld.Point(places[indices[t + 2]]);
                if (TriangleIntersectsBounds(a, b, c, volume, worldToVolume)) corners.AddRange([a, b, c]);
            }
            progress?.Invoke(i + 1, meshes.Length);
        }
        var combined = new Mesh("Volume") { Positions = corners.ToArray() };
        combined.SetTriangles([.. Enumerable.Range(0, corners.Count)]);
        combined.ComputeNormals();
        return combined;
    }

    // ---- triangles and boxes ----

    public static bool TriangleIntersectsBounds(Vector3 a, Vector3 b, Vector3 c, Bounds box, in Matrix4x4 worldToBox) =>
        TriangleIntersectsBounds(worldToBox.Point(a), worldToBox.Point(b), worldToBox.Point(c), box);

    /// <summary>Whether they touch; lying on a side counts.</summary>
    public static bool TriangleIntersectsBounds(Vector3 a, Vector3 b, Vector3 c, Bounds box) =>
        TriangleIntersectsOriginAABB(a - box.center, b - box.center, c - box.center, box.extents);

    /// <summary>A quick look: whether the triangle's own box overlaps.</summary>
    public static bool TriangleBoundsCheck(Bounds box, Vector3 a, Vector3 b, Vector3 c)
    {
        var triangle = GetTriangleBounds(a, b, c);
        for (int axis = 0; axis < 3; axis++)
            if (triangle.Min[axis] > box.Max[axis] || triangle.Max[axis] < box.Min[axis]) return false;
        return true;
    }

    public static Bounds GetTriangleBounds(Vector3 a, Vector3 b, Vector3 c) => Bounds.Around([a, b, c]);

    /// <summary>The box lies around the origin. They are apart if they are so along any side of the box,
    /// the triangle's normal, or what is upright on a side of each.</summary>
    public static bool TriangleIntersectsOriginAABB(Vector3 a, Vector3 b, Vector3 c, Vector3 halfSize)
    {
        ReadOnlySpan<Vector3> axes = [Vector3.Right, Vector3.Up, Vector3.Forward], sides = [b - a, c - b, a - c];
        foreach (var axis in axes)
            if (!TriangleIntersectsAxis(a, b, c, halfSize, axis)) return false;

        var normal = Vector3.Cross(sides[0], c - a).Normalized;
        if (!OriginAABBIntersectsPlane(halfSize, normal, Vector3.Dot(normal, a))) return false;

        foreach (var axis in axes)
            foreach (var side in sides)
                if (!TriangleIntersectsAxis(a, b, c, halfSize, Vector3.Cross(axis, side))) return false;
        return true;
    }

    /// <param name="halfSize">Of a box around the origin.</param>
    /// <param name="normal">Of the plane.</param>
    /// <param name="distance">From the origin to the plane, along its normal.</param>
    public static bool OriginAABBIntersectsPlane(Vector3 halfSize, Vector3 normal, float distance) => MathF.Abs(distance) <= Vector3.Dot(halfSize, Abs(normal));

    /// <summary>Whether the shadows that both throw on an axis overlap.</summary>
    public static bool TriangleIntersectsAxis(Vector3 a, Vector3 b, Vector3 c, Vector3 halfSize, Vector3 axis)
    {
        float reach = Vector3.Dot(halfSize, Abs(axis)), p = Vector3.Dot(a, axis), q = Vector3.Dot(b, axis), r = Vector3.Dot(c, axis);
        return Min(p, q, r) <= reach && Max(p, q, r) >= -reach;
    }

    // ---- rays ----

    /// <returns>Whether the ray meets the triangle ahead of its start.</returns>
    /// <remarks>Both results are there for a triangle behind it, too.</remarks>
    public static bool RayTriangleIntersectDistance(Ray ray, Vector3 a, Vector3 b, Vector3 c, out float distance, out bool isFacingAway)
    {
        (distance, isFacingAway) = (0f, false);
        Vector3 ab = b - a, ac = c - a, across = Vector3.Cross(ray.direction, ac);
        float determinant = Vector3.Dot(ab, across);
        if (MathF.Abs(determinant) <= float.Epsilon) return false;

        var start = (ray.origin - a) / determinant;
        float u = Vector3.Dot(start, across);
        var upright = Vector3.Cross(start, ab);
        float v = Vector3.Dot(ray.direction, upright);
        if (u < 0f || v < 0f || 1f - u - v < 0f) return false;

        distance = Vector3.Dot(ac, upright);
        isFacingAway = Vector3.Dot(Vector3.Cross(ab, ac).Normalized, ray.direction) >= 0f;
        return distance >= 0f;
    }

    /// <summary>The middle of a texel, on a picture that covers a volume's middle.</summary>
    public static Vector3 CreateRayOrigin(int x, int y, int width, int height, float volumeWidth, float volumeHeight) =>
        new((((x + 0.5f) / width) - 0.5f) * volumeWidth, (((y + 0.5f) / height) - 0.5f) * volumeHeight, 0f);

    /// <summary>One of many ways all around, in the picture's plane.</summary>
    public static Vector3 CreateRayDirection(int index, int count)
    {
        var (sin, cos) = MathF.SinCos(index * MathF.Tau / count);
        return new Vector3(cos, sin, 0f);
    }

    // ---- numbers ----

    public static float Min(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
    public static float Max(float a, float b, float c) => MathF.Max(a, MathF.Max(b, c));
    public static Vector3 Abs(Vector3 v) => Vector3.Abs(v);
}

namespace Tidewick.Engine;

/// <summary>From where and how something is drawn, and what can be seen that way.</summary>
internal readonly struct CameraView
{
    private readonly Planes planes;

    /// <param name="worldToCamera">x right, y up, z forward.</param>
    /// <param name="projection">Maps that to the picture.</param>
    /// <param name="culling">The projection of what is to be seen, if that is less than the picture holds.</param>
    public CameraView(in Matrix4x4 worldToCamera, in Matrix4x4 projection, Matrix4x4? culling = null)
    {
        (WorldToCamera, Projection) = (worldToCamera, projection);
        WorldToClip = projection * worldToCamera;
        var cameraToWorld = worldToCamera.Inverse;
        (Eye, Forward) = (cameraToWorld.Position, cameraToWorld.Vector(Vector3.Forward).Normalized);

        // A point is inside where -w <= x, y, z <= w in clip space: six planes in the world.
        var seen = culling is { } less ? less * worldToCamera : WorldToClip;
        var (x, y, z, w) = (Row(seen, 0), Row(seen, 1), Row(seen, 2), Row(seen, 3));
        planes[0] = w + x;
        planes[1] = w - x;
        planes[2] = w + y;
        planes[3] = w - y;
        planes[4] = w - z;
        planes[5] = w + z;
    }

    public Matrix4x4 WorldToCamera { get; }
    public Matrix4x4 Projection { get; }
    public Matrix4x4 WorldToClip { get; }
    public Vector3 Eye { get; }
    public Vector3 Forward { get; }

    /// <summary>Whether some of the box may be in view.</summary>
    /// <param name="box">In the world.</param>
    /// <param name="upToNear">Leaves out what lies before the near plane; shadows come from there too.</param>
    public bool Sees(in Bounds box, bool upToNear = true)
    {
        int count = upToNear ? 6 : 5;
        for (int i = 0; i < count; i++)
        {
            var p = planes[i];
            float reach = (MathF.Abs(p.x) * box.extents.x) + (MathF.Abs(p.y) * box.extents.y) + (MathF.Abs(p.z) * box.extents.z);
            if ((p.x * box.center.x) + (p.y * box.center.y) + (p.z * box.center.z) + p.w + reach < 0) return false;
        }
        return true;
    }

    public bool Sees(Vector3 center, float radius)
    {
        foreach (ref readonly var p in planes)
        {
            float length = MathF.Sqrt((p.x * p.x) + (p.y * p.y) + (p.z * p.z));
            if ((p.x * center.x) + (p.y * center.y) + (p.z * center.z) + p.w < -radius * length) return false;
        }
        return true;
    }

    private static Vector4 Row(in Matrix4x4 m, int row) => new(m[row, 0], m[row, 1], m[row, 2], m[row, 3]);

    [System.Runtime.CompilerServices.InlineArray(6)]
    private struct Planes
    {
        private Vector4 first;
    }
}

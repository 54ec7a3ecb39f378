namespace QuillfenVR.Environment;

/// <summary>Shows whether a triangle touches a box: green if it does. The triangle's own box is white where a quick look would say so.</summary>
public class TriangleIntersectsBoundsTest : Component
{
    private const float Thin = 0.004f;

    /// <summary>The corners, which may move.</summary>
    [Authored] private Transform v0, v1, v2;

    /// <summary>The box that is tested, in the world.</summary>
    [Authored] private Bounds bounds;

    protected override void OnFrame()
    {
        Vector3 a = v0.Position, b = v1.Position, c = v2.Position;
        DebugGraphics.SetColor(Color.Blue);
        DebugGraphics.DrawBox(bounds.center, bounds.Size, Quaternion.Identity, Thin);

        DebugGraphics.SetColor(SDFMeshUtils.TriangleIntersectsBounds(a, b, c, bounds) ? Color.Green : Color.Red);
        DebugGraphics.DrawLine([a, b, c, a], Thin);

        DebugGraphics.SetColor(SDFMeshUtils.TriangleBoundsCheck(bounds, a, b, c) ? Color.White : Color.Grey);
        var around = SDFMeshUtils.GetTriangleBounds(a, b, c);
        DebugGraphics.DrawBox(around.center, around.Size, Quaternion.Identity, Thin / 2f);
    }
}

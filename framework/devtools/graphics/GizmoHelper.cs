namespace QuillfenVR;

/// <summary>Arrows, and shapes that lie level, as <see cref="DebugGraphics"/> draws them.</summary>
public static class GizmoHelper
{
    private const float Thin = 0.004f;

    /// <param name="position">Where it begins.</param>
    /// <param name="direction">From there to its tip.</param>
    /// <param name="capLength">Of the four lines that make the tip.</param>
    /// <param name="capAngle">How far they stand off, in degrees.</param>
    public static void DrawArrow(Vector3 position, Vector3 direction, float capLength = 0.25f, float capAngle = 20f)
    {
        if (direction == Vector3.Zero) return;

        var (tip, facing) = (position + direction, Quaternion.LookRotation(direction));
        DebugGraphics.DrawLine(position, tip, Thin);
        foreach (var (up, aside) in ((float, float)[])[(capAngle, 0f), (-capAngle, 0f), (0f, capAngle), (0f, -capAngle)])
            DebugGraphics.DrawLine(tip, tip + (facing * Quaternion.Euler(up, aside, 0f) * Vector3.Back * capLength), Thin);
    }

    public static void DrawCircle(Vector3 position, float radius, int density = 30)
    {
        if (density > 0) DebugGraphics.DrawRegularPolygon(position, Vector3.Up, radius, density, Thin);
    }

    /// <param name="center">Of the rectangle.</param>
    /// <param name="extents">Half its sides, along x and z.</param>
    public static void DrawRect(Vector3 center, Vector2 extents)
    {
        Vector3 across = new(extents.x, 0f, -extents.y), corner = new(extents.x, 0f, extents.y);
        DebugGraphics.DrawLine([center - corner, center + across, center + corner, center - across, center - corner], Thin);
    }
}

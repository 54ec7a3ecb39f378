using QuillfenVR;

/// <summary>Shows the spot on the way from A to B that is nearest to C: that is where D goes.</summary>
public class MathTest : Component
{
    [Authored] private Transform pointA, pointB, pointC, pointD;

    protected override void OnLateFrame()
    {
        var (a, b, c) = (pointA.Position, pointB.Position, pointC.Position);
        pointD.Position = ProjectPointLineClamped(a, b, c);
        if (!DebugGraphics.ShouldRun) return;

        DebugGraphics.SetColor(Color.Green);
        DebugGraphics.DrawLine(a, b, 0.005f);
        DebugGraphics.SetColor(Color.Red);
        DebugGraphics.DrawLine(c, pointD.Position, 0.005f);
    }

    public static Vector3 ProjectPointLineClamped(Vector3 a, Vector3 b, Vector3 point)
    {
        float length = Vector3.Distance(a, b);
        if (length <= float.Epsilon) return a;

        var way = (b - a) / length;
        return a + (way * Math.Clamp(Vector3.Dot(way, point - a), 0f, length));
    }
}

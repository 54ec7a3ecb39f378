/*
 * Samples the path by a share from 0 to 1 and draws it anew in each late frame, as four stretches
 * of one colour each. Splines with a tilt also get short lines that show which way is up.
 */
using Corvane.Paths;
using QuillfenVR;

/// <summary>Draws a path from green to red, and marks one place of it.</summary>
public class PathDebug : Component
{
    private const int Colors = 4, PointsEach = 13;
    private const float Thin = 0.006f, MarkSize = 0.05f, UpLength = 0.12f;

    /// <summary>The one beside it, if none is given.</summary>
    [Authored] private PathBase path;
    [Authored] private float alpha;

    private readonly Vector3[] points = new Vector3[PointsEach];

    protected override void OnCreated()
    {
        if (!path) path = Get<PathBase>();
    }

    protected override void OnLateFrame()
    {
        if (!path || !DebugGraphics.ShouldRun) return;

        for (int part = 0; part < Colors; part++)
        {
            // Stretches share their ends, so no gap shows: part 0 ends at (0 + 12/12) / 4 = 0.25,
            // where part 1 begins.
            for (int i = 0; i < PointsEach; i++) points[i] = path.GetPoint((part + (i / (PointsEach - 1f))) / Colors);
            float red = part / (Colors - 1f);
            DebugGraphics.SetColor(new Color(red, 1f - red, 0f));
            DebugGraphics.DrawLine(points, Thin);
        }
        if (path is OrientSpline tilted) DrawTilt(tilted);

        // 1.25 becomes 0.25 on a loop, but 1 on an open path.
        alpha = Maths.Clamp01(path.Loop ? Maths.Repeat(alpha, 1f) : alpha);
        DebugGraphics.SetColor(Color.White);
        DebugGraphics.DrawPoint(path.GetPoint(alpha), MarkSize);
    }

    private void DrawTilt(OrientSpline tilted)
    {
        const float step = 0.25f;
        DebugGraphics.SetColor(Color.White);
        for (float at = 0f; at <= 1f; at += step)
        {
            // World up, made square to the direction, then turned about it by the spline's angle.
            Vector3 way = tilted.GetDirection(at), up = Quaternion.AngleAxis(tilted.GetAngle(at), way) * Vector3.ProjectOnPlane(Vector3.Up, way).Normalized;
            DebugGraphics.DrawLine(tilted.GetPoint(at), tilted.GetPoint(at) + (up * UpLength), Thin);
        }
    }
}

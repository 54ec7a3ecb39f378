/*
 * Keeps two sets of points, one for each hand, and draws them in green every frame; with Move each
 * point is also joined by a line to the one before it, with Hold the points stand alone.
 */
using QuillfenVR;

public enum PathType { Move, Hold }

/// <summary>Lays out where both hands go, or stay. Developers see it.</summary>
public class YogaPath : Component
{
    [Authored] private SceneObject leftPointsContainer, rightPointsContainer;
    [Authored] private PathType pathType;

    /// <summary>
    /// Looked up on first use and then kept, so points added below the container later don't show.
    /// </summary>
    public YogaPoint[] LeftHandPoints => field ??= leftPointsContainer.AllBelow<YogaPoint>(includeInactive: true);
    public YogaPoint[] RightHandPoints => field ??= rightPointsContainer.AllBelow<YogaPoint>(includeInactive: true);

    protected override void OnFrame()
    {
        DebugGraphics.SetColor(Color.Green);
        Draw(LeftHandPoints);
        Draw(RightHandPoints);
    }

    private void Draw(YogaPoint[] points)
    {
        for (int i = 0; i < points.Length; i++)
        {
            DebugGraphics.DrawPoint(points[i].Transform.Position, YogaPoint.Radius * 2f);
            if (i > 0 && pathType == PathType.Move) DebugGraphics.DrawLine(points[i - 1].Transform.Position, points[i].Transform.Position);
        }
    }
}

/// <summary>A place for a hand.</summary>
public class YogaPoint : Component
{
    public const float Radius = 0.05f;
}

using QuillfenVR;

/// <summary>Shows a current in a square around its object: each line leads from its dot to where the water goes.</summary>
public class FlowVisualizer : Component
{
    private const float DotSize = 0.36f;

    [Authored] private FlowSurface flowSurface;

    /// <summary>Dots along each side.</summary>
    [Authored] private int gridIterations = 20;

    /// <summary>Metres between them.</summary>
    [Authored] private float iterationSize = 1f;

    /// <summary>How long the lines are.</summary>
    [Authored] private float gizmoScale = 1f;

    protected override void OnFrame()
    {
        if (!DebugGraphics.ShouldRun || flowSurface == null) return;

        float half = (gridIterations - 1) * iterationSize / 2f;
        DebugGraphics.SetColor(new Color(0.3f, 0.8f, 1f));
        GizmoHelper.DrawRect(Transform.Position, Vector2.One * (half + (iterationSize / 2f)));
        for (int i = 0; i < gridIterations * gridIterations; i++)
        {
            var from = Transform.Position + new Vector3((i % gridIterations * iterationSize) - half, 0f, (i / gridIterations * iterationSize) - half);
            DebugGraphics.DrawPoint(from, DotSize * gizmoScale);
            DebugGraphics.DrawLine(from, from + (flowSurface.GetFlowVectorAtWorldPointWithoutForceMultiplier(from, interpolate: true) * gizmoScale), DotSize * gizmoScale / 4f);
        }
    }
}

/// <summary>Shows where a current would carry its object, and how strongly.</summary>
public class FlowDirectionTester : Component
{
    private const float RingSize = 0.03f;

    [Authored] private FlowSurface flowSurface;

    protected override void OnFrame()
    {
        if (flowSurface == null) return;

        DebugGraphics.SetColor(new Color(1f, 0.5f, 0.2f));
        GizmoHelper.DrawCircle(Transform.Position, RingSize);
        GizmoHelper.DrawArrow(Transform.Position, flowSurface.GetFlowVectorAtWorldPoint(Transform.Position, interpolate: true), RingSize);
    }
}

using Corvane.Paths;
using QuillfenVR;

/// <summary>How large something is on its way, and where it looks.</summary>
public class ExampleSplineNodeData : SplineNodeData
{
    [Authored] public float size = 1f;
    [Authored] public Vector3 lookDirection;

    public override void Lerp(Corvane.Paths.SplinePath path, SplineNodeData a, SplineNodeData b, float alpha)
    {
        var (from, to) = ((ExampleSplineNodeData)a, (ExampleSplineNodeData)b);
        alpha = Maths.Clamp01(alpha);
        size = Maths.Lerp(from.size, to.size, alpha);
        lookDirection = Vector3.Lerp(from.lookDirection.Normalized, to.lookDirection.Normalized, alpha);
    }
}

/// <summary>Shows how to give a spline's nodes data of one's own: draws what holds at one place.</summary>
public class ExampleAdvSpline : AdvSpline<ExampleSplineNodeData>
{
    private const float Thin = 0.006f;

    [Authored] private float _testAlpha;

    private readonly ExampleSplineNodeData _interpData = new();

    protected override void OnLateFrame()
    {
        float at = Maths.Repeat(_testAlpha, 1f);
        InterpNodeData(_interpData, at);
        DebugGraphics.DrawSphere(GetPoint(at), _interpData.size, Quaternion.Identity, Thin);
        DebugGraphics.DrawLine(GetPoint(at), GetPoint(at) + _interpData.lookDirection, Thin);
    }
}

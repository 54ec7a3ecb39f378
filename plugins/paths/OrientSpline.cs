using Corvane.Paths;

/// <summary>How far the path is tilted about itself.</summary>
public class OrientSplineData : SplineNodeData
{
    /// <summary>Degrees.</summary>
    [Authored] public float angle;

    public override void Lerp(SplinePath path, SplineNodeData a, SplineNodeData b, float alpha) =>
        angle = Maths.Lerp(((OrientSplineData)a).angle, ((OrientSplineData)b).angle, alpha);
}

/// <summary>A spline that tilts in its curves.</summary>
public class OrientSpline : AdvSpline<OrientSplineData>
{
    private readonly OrientSplineData interpData = new();

    /// <summary>Degrees at one place.</summary>
    public float GetAngle(float alpha)
    {
        InterpNodeData(interpData, alpha);
        return interpData.angle;
    }
}

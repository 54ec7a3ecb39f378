using System.Runtime.InteropServices;

/// <summary>A smooth path through the objects inside its child "SplineGuides", in their order.</summary>
/// <remarks>Up to three guides make a line or an arc; four or more, a path through all of them.</remarks>
public class SplinePath : Component
{
    private const string GuidesName = "SplineGuides";

    [Authored] private bool loop;

    private readonly List<Vector3> splinePoints = [];
    private Transform splineGuideParent;
    private Spline spline;
    private SplinePathOptimized optimizedPath;

    public bool Loop => loop;

    /// <summary>None for a path without guides.</summary>
    public Spline GetSpline()
    {
        if (spline is null) ForceSplineUpdate();
        return spline;
    }

    /// <summary>The path as it is at the first call, for those who follow it each frame.</summary>
    public SplinePathOptimized GetOptimizedPath() => optimizedPath ??= new(this);

    /// <summary>Follows the guides to where they are now. The optimised path stays as it was.</summary>
    public void ForceSplineUpdate()
    {
        if (!splineGuideParent) splineGuideParent = Transform.Find(GuidesName);
        if (!splineGuideParent) splineGuideParent = new SceneObject(GuidesName, Transform).Transform;

        splinePoints.Clear();
        foreach (var guide in splineGuideParent.Children) splinePoints.Add(guide.Position);
        if (splinePoints.Count > 3)
        {
            // The outermost nodes only give a direction, so each end stands twice.
            splinePoints.Insert(0, splinePoints[0]);
            splinePoints.Add(splinePoints[^1]);
        }
        spline = splinePoints.Count > 0 ? new Spline(CollectionsMarshal.AsSpan(splinePoints), loop) : null;
    }

    protected override void OnCreated() => ForceSplineUpdate();
}

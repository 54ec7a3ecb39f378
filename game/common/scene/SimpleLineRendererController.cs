/// <summary>A line from one object to another.</summary>
public class SimpleLineRendererController : Component
{
    [Authored] private Line lineRenderer;
    [Authored] private Transform followPointOne, followPointTwo;

    private readonly Vector3[] ends = new Vector3[2];

    // After everything has moved, or the line would be a frame late.
    protected override void OnLateFrame()
    {
        (ends[0], ends[1]) = (followPointOne.Position, followPointTwo.Position);
        lineRenderer.IsInWorld = true;
        lineRenderer.Points = ends;
    }
}

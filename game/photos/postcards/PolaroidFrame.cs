using QuillfenVR;

/// <summary>Two corners of a picture frame, each at a hand.</summary>
public class PolaroidFrame : Component
{
    private static readonly Quaternion Turned = Quaternion.Euler(0f, 0f, 90f);

    /// <summary>Made for the lower left corner, and for the upper right one, as seen along z.</summary>
    [Authored] private Transform bottomEdge, topEdge;

    private Transform lower, upper, head;

    public void Follow(Transform one, Transform other, Transform eyes)
    {
        (lower, upper, head) = (one, other, eyes);
        OnLateFrame();
    }

    protected override void OnLateFrame()
    {
        var middle = Vector3.Lerp(lower.Position, upper.Position, 0.5f);
        Transform.SetPose(middle, Quaternion.LookRotation(head.Position - middle, Vector3.Up));
        bottomEdge.LocalPosition = MathUtils.SetZ(Transform.ToLocalPoint(lower.Position), 0f);
        topEdge.LocalPosition = MathUtils.SetZ(Transform.ToLocalPoint(upper.Position), 0f);
        bottomEdge.LocalRotation = topEdge.LocalRotation = bottomEdge.LocalPosition.x > topEdge.LocalPosition.x ? Turned : Quaternion.Identity;
        if (topEdge.LocalPosition.y < bottomEdge.LocalPosition.y) (lower, upper) = (upper, lower);
    }
}

using QuillfenVR;

/// <summary>Can be squashed, each one a little differently, and what lies on it sinks with it.</summary>
public class SquishableItem : PropertyItem
{
    /// <summary>Its scale when nothing more can be pressed out of it.</summary>
    [Authored] private Vector3 targetSquishSize = Vector3.One;
    [Authored] private Transform[] squishTransforms = [];
    [Authored] private AttachPoint thisAttachPoint;

    // Metres that it adds to a pile, and where the pile goes on; as it is, and squashed.
    private float baseSquishSize, finalSquishSize;
    private Vector3 baseAttachpointPosition, targetAttachpointPosition;
    private bool manuallySet;

    protected override void OnStarted()
    {
        if (!manuallySet) SetSquishJitter();
    }

    /// <summary>Squashes the whole item, and leaves the point where it is.</summary>
    public void SetTargetSquishAmount(AttachPoint point, Vector3 amount)
    {
        manuallySet = true;
        targetSquishSize = new Vector3(MathF.Abs(amount.x), MathF.Abs(amount.y), MathF.Abs(amount.z));
        squishTransforms = [Transform];
        SetAttachPoint(point);
        SetSquishJitter();
    }

    /// <summary>Another one follows from now on, by the same measures.</summary>
    public void SetAttachPoint(AttachPoint point) => thisAttachPoint = point;

    private void SetSquishJitter()
    {
        (baseSquishSize, baseAttachpointPosition) = (thisAttachPoint.Thickness, thisAttachPoint.Transform.LocalPosition);
        float least = 1f;
        if (targetSquishSize != Vector3.One)
        {
            targetSquishSize = Vector3.Scale(targetSquishSize, new Vector3(Any(), Any(), Any()));
            least = targetSquishSize.Smallest;
        }
        (finalSquishSize, targetAttachpointPosition) = (baseSquishSize * least, baseAttachpointPosition * least);

        static float Any() => SharedRandom.Range(0.9f, 1.1f);
    }

    /// <param name="amount">0 to 1.</param>
    public void updateSquishAmount(float amount)
    {
        float t = Maths.Clamp01(amount);
        foreach (var part in squishTransforms) part.LocalScale = Vector3.Lerp(Vector3.One, targetSquishSize, t);
        thisAttachPoint.Thickness = Maths.Lerp(baseSquishSize, finalSquishSize, t);
        if (!manuallySet) thisAttachPoint.Transform.LocalPosition = Vector3.Lerp(baseAttachpointPosition, targetAttachpointPosition, t);
    }
}

namespace QuillfenVR;

/// <summary>Lets the body of an avatar hang from its head, and trail behind when that moves.</summary>
public class AvatarBustPhysics : Component, IManualLateUpdate
{
    private const float FarthestStep = 2f; // metres: more than that is a jump
    private const float Fall = 10f, Follow = 30f; // shares a second
    private const float MostBend = 85f, MostTwist = 60f;

    /// <summary>From the pivot down to the lower end of the body.</summary>
    [Authored] private float bustHeight = 0.15f;

    private Quaternion prevRot;
    private Vector3 prevBustBottomPos, targetSpineDir;

    public Vector3 GetBustBottomPosition() => Transform.ToWorldPoint(Vector3.Down * bustHeight);

    protected override void OnEnabled()
    {
        Remember();
        UpdateManager.RegisterManualLateUpdate(this);
    }

    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    private void Remember() => (prevRot, prevBustBottomPos) = (Transform.Rotation, GetBustBottomPosition());

    public void ManualLateUpdate()
    {
        if (Vector3.Distance(GetBustBottomPosition(), prevBustBottomPos) <= FarthestStep)
        {
            float t = Maths.Clamp01(Time.Delta * Fall);
            var hang = Vector3.Lerp((prevBustBottomPos - Transform.Position).Normalized, Vector3.Down, t);
            targetSpineDir = Vector3.Slerp(targetSpineDir, hang, Maths.Clamp01(Time.Delta * Follow));
            var turned = Quaternion.FromTo(prevRot * Vector3.Down, targetSpineDir) * prevRot;
            var angles = AngleUtils.NormalizedAngles((Transform.Parent.Rotation.Inverse * turned).EulerAngles);
            Transform.Rotation = Transform.Parent.Rotation * Quaternion.Euler(Limit(angles, t));
        }
        Remember();
    }

    /// <summary>The farther it bends, the less it can turn and tilt.</summary>
    private static Vector3 Limit(Vector3 angles, float t)
    {
        float x = Math.Clamp(angles.x, -MostBend, MostBend), freedom = 1f - (MathF.Abs(x) / 90f);
        return new(x, Math.Clamp(angles.y * (1f - t), -MostTwist * freedom, MostTwist * freedom), Math.Clamp(angles.z, -MostBend * freedom, MostBend * freedom));
    }
}

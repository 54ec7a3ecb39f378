namespace QuillfenVR;

/// <summary>An arm from the avatar's shoulder to the player's hand, bent at the elbow. Who has no hands has no arms.</summary>
/// <remarks>Its two halves are a metre long along z. The player's own eyes see a plain sleeve instead, which can't get in the way.</remarks>
public class AvatarArm : Component, IManualLateUpdate
{
    private const float UpperLength = 0.3f, LowerLength = 0.3f, CuffFromWrist = 0.045f;

    [Authored] private Handedness side;
    [Authored] private Transform shoulder, upper, lower;

    private Transform wrist, eyes;

    protected override void OnStarted()
    {
        if (GetAbove<HeadController>() is null)
        {
            SceneObject.SetActive(false);
            return;
        }
        eyes = Rig.CameraTransform;
        wrist = Rig.Hands.First(h => h.Handedness == side).GetBelow<HandFingers>().Transform.Find("forearm");
    }

    protected override void OnEnabled() => UpdateManager.RegisterManualLateUpdate(this);
    protected override void OnDisabled() => UpdateManager.UnRegisterManualLateUpdate(this);

    public void ManualLateUpdate()
    {
        if (wrist == null) return;

        var (from, to) = (shoulder.Position, wrist.Position + (wrist.Forward * CuffFromWrist));
        var elbow = ElbowBetween(from, to, GripFinder.Elbow(eyes.Position, eyes.Forward, side == Handedness.Right ? -1f : 1f));
        Lay(upper, from, elbow);
        Lay(lower, elbow, to);
    }

    /// <summary>On the side of the body; an arm that is too short stretches.</summary>
    private static Vector3 ElbowBetween(Vector3 from, Vector3 to, Vector3 near)
    {
        var way = to - from;
        float distance = way.Length, share = UpperLength / (UpperLength + LowerLength);
        if (distance >= UpperLength + LowerLength || distance < 0.001f) return from + (way * share);

        var ahead = way / distance;
        float along = ((UpperLength * UpperLength) - (LowerLength * LowerLength) + (distance * distance)) / (2f * distance);
        var aside = near - from;
        aside = (aside - (ahead * Vector3.Dot(aside, ahead))).Normalized;
        return from + (ahead * along) + (aside * MathF.Sqrt(MathF.Max(0f, (UpperLength * UpperLength) - (along * along))));
    }

    private static void Lay(Transform half, Vector3 from, Vector3 to)
    {
        if (from == to) return;

        half.SetPose(from, Quaternion.LookRotation(to - from));
        half.LocalScale = half.LocalScale with { z = Vector3.Distance(half.Parent.ToLocalPoint(from), half.Parent.ToLocalPoint(to)) };
    }
}

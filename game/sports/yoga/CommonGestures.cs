using QuillfenVR;

/// <summary>How the player's head is turned towards somebody else's.</summary>
public class CommonGestures : Component
{
    [Authored] private Transform djHeadTransform;

    private Transform head;

    protected override void OnEnabled() => head = Rig.CameraTransform;

    /// <summary>Degrees that the head would have to turn to face the other one: 0 for who looks at it.</summary>
    public Vector3 GetPlayerEulersToDJ() =>
        AngleUtils.NormalizedAngles((head.Rotation.Inverse * Quaternion.FromTo(Vector3.Forward, djHeadTransform.Position - head.Position)).EulerAngles);
}

namespace QuillfenVR;

/// <summary>Holds the second view of a console still while the player looks about.</summary>
public class PS4PostReprojection : Component
{
    [Authored] private Camera _hmdCamera, _reprojectionCamera;

    protected override void OnCreated() => _reprojectionCamera.FieldOfView = _hmdCamera.FieldOfView;

    protected override void OnFrame() => Transform.SetPose(-_hmdCamera.Transform.Position, _hmdCamera.Transform.Rotation.Inverse);
}

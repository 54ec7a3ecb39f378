namespace QuillfenVR;

/// <summary>Draws the loading display so that it stays where it is while the player looks about.</summary>
public class LoadingDisplayCamera : Component
{
    [Authored] private Camera _hmdCamera, _displayCamera;

    protected override void OnCreated() => _displayCamera.FieldOfView = _hmdCamera.FieldOfView;

    protected override void OnFrame() => Transform.SetPose(-_hmdCamera.Transform.Position, _hmdCamera.Transform.Rotation.Inverse);
}

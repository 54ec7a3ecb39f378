namespace QuillfenVR;

public enum TrackedPart { Head, LeftHand, RightHand }

/// <summary>Moves its object with the headset or a controller, before the frame's physics, so that held things are never a frame late.</summary>
public class TrackedPoseDriver : Component
{
    [Authored] private TrackedPart part;

    private TrackedDevice Device => part switch
    {
        TrackedPart.Head => Input.Head,
        TrackedPart.LeftHand => Input.LeftHand,
        _ => Input.RightHand,
    };

    public void Follow(TrackedPart part) => this.part = part;

    protected override void OnEnabled() => World.Current.OnDevicesRead += Apply;
    protected override void OnDisabled() => World.Current.OnDevicesRead -= Apply;

    private void Apply()
    {
        if (Device.IsValid) Transform.SetLocalPose(Device.Position, Device.Rotation);
    }
}

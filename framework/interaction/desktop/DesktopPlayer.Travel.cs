using QuillfenVR.Teleportation;

namespace QuillfenVR;

// Going to another place: the player points at it, as at all else.
public partial class DesktopPlayer : ITeleportAim
{
    private const float DotDistance = 0.3f;

    // In the play space.
    private Ray pointing;
    private bool isHandAtPointer;

    Ray ITeleportAim.Ray => new(rig.Origin.ToWorldPoint(pointing.origin), rig.Origin.ToWorldDirection(pointing.direction));
    float ITeleportAim.Tolerance => 25f;
    Vector3 ITeleportAim.Standing => Vector3.Zero;

    private void ReportTravel(TrackedHand device)
    {
        if (controls.teleport.WentDown) TeleportManager.Instance.Aim = this;
        device.Controls.Report(HandControl.Primary, controls.teleport.IsDown);
    }

    /// <summary>Out of the way of what the player looks at. A dot shows the pointer instead.</summary>
    private void KeepLow(DesktopHand hand, Vector3 eye, Vector3 way, Quaternion rotation, float seconds)
    {
        hand.Follow(eye + (Heading * new Vector3(0.2f * hand.SideSign, -0.26f, 0.42f)) + (way * 0.1f), rotation, seconds);
        hand.Guide.IsSoft = true;
        isHandAtPointer = false;
    }

    private void ShowDot(Vector3 way)
    {
        dot.SceneObject.SetActive(!isHandAtPointer);
        dot.LocalPosition = HeadRotation.Inverse * way * DotDistance;
    }

    /// <summary>A walk about the room doesn't carry over: the player arrives in the middle of a place, and looks at what it has to show.</summary>
    private void Arrive(TeleportZone to, TeleportZone from)
    {
        if (Input.Headset.Mover != Move) return;

        var (position, turn) = (HeadPosition, Heading.Inverse);
        (feet, yaw, pitch, pointer) = (Vector2.Zero, 0f, UsualPitch, Vector2.Zero);
        foreach (var hand in hands) hand.Jump(HeadPosition + (turn * (hand.Position - position)), turn * hand.Rotation);
    }
}

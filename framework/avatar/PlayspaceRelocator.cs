using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Takes the player along with its object, wherever that goes and turns.</summary>
public class PlayspaceRelocator : Component
{
    /// <summary>Whoever stands there comes along; none takes everybody.</summary>
    [Authored] private TeleportZoneData zone;

    private Vector3 lastPosition;
    private Quaternion lastRotation;

    protected override void OnEnabled() => Remember();
    protected override void OnFrame() => TakeAlong();

    private void Remember() => (lastPosition, lastRotation) = (Transform.Position, Transform.Rotation);

    public void TakeAlong()
    {
        if (zone == null || (TeleportManager.Instance.CurrentZone is { } here && here.TeleportZoneData == zone))
        {
            var origin = Rig.Origin;
            var turn = Transform.Rotation * lastRotation.Inverse;
            origin.SetPose(Transform.Position + (turn * (origin.Position - lastPosition)), turn * origin.Rotation);
        }
        Remember();
    }
}

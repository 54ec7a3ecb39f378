using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Takes the player along with its object, wherever that goes and turns.</summary>
[Order(Frame = -1)] // before hands reckon how fast they are
public class PlayspaceRelocator : Component
{
    /// <summary>Whoever stands there comes along; none takes everybody.</summary>
    [Authored] private TeleportZoneData zone;

    /// <summary>A cabin: in it hands hold, put down and throw as if it stood still.</summary>
    [Authored] private bool isCabin;

    private Vector3 lastPosition;
    private Quaternion lastRotation;

    protected override void OnEnabled() => Remember();

    protected override void OnDisabled()
    {
        if (!isCabin) return;

        foreach (var hand in Rig.Hands) hand.InteractionHandController.CabinVelocity = default;
    }

    /// <summary>Once all has moved: who came later would see, and reach for, what is already elsewhere.</summary>
    protected override void OnLateFrame() => TakeAlong();

    private void Remember() => (lastPosition, lastRotation) = (Transform.Position, Transform.Rotation);

    public void TakeAlong()
    {
        if (zone == null || (TeleportManager.Instance.ZoneOfOrigin is { } here && here.TeleportZoneData == zone))
        {
            var turn = Transform.Rotation * lastRotation.Inverse;
            Rig.Origin.SetPose(Moved(Rig.Origin.Position, turn), turn * Rig.Origin.Rotation);
            TakeBodies(turn);
        }
        Remember();
    }

    private Vector3 Moved(Vector3 place, Quaternion turn) => Transform.Position + (turn * (place - lastPosition));

    /// <summary>Else they would follow the player a step later, and what is in the hand would hang too low on the way up.</summary>
    private void TakeBodies(Quaternion turn)
    {
        if (Rig.Head.HeadFollower.Alive is { PhysicsItem.PrimaryRigidbody: { } head }) head.SetPose(Moved(head.Position, turn), turn * head.Rotation);
        foreach (var hand in Rig.Hands)
        {
            hand.InteractionHandController.Ride(Transform, lastPosition, turn);
            if (isCabin) hand.InteractionHandController.CabinVelocity = Time.Delta > 0f ? (Transform.Position - lastPosition) / Time.Delta : default;
        }
    }
}

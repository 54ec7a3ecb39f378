using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Takes the player along with its object, wherever that goes and turns.</summary>
public class PlayspaceRelocator : Component
{
    /// <summary>Whoever stands there comes along; none takes everybody.</summary>
    [Authored] private TeleportZoneData zone;

    /// <summary>A cabin: what hands let go of in it moves with it, so they throw no faster than they would if it stood still.</summary>
    [Authored] private bool isCabin;

    private Vector3 lastPosition;
    private Quaternion lastRotation;

    protected override void OnEnabled() => Remember();
    protected override void OnDisabled() => TellHands(default);
    protected override void OnFrame() => TakeAlong();

    private void Remember() => (lastPosition, lastRotation) = (Transform.Position, Transform.Rotation);

    public void TakeAlong()
    {
        if (zone == null || (TeleportManager.Instance.CurrentZone is { } here && here.TeleportZoneData == zone))
        {
            var origin = Rig.Origin;
            var turn = Transform.Rotation * lastRotation.Inverse;
            origin.SetPose(Transform.Position + (turn * (origin.Position - lastPosition)), turn * origin.Rotation);
            TellHands(Time.Delta > 0f ? (Transform.Position - lastPosition) / Time.Delta : default);
        }
        Remember();
    }

    private void TellHands(Vector3 velocity)
    {
        if (!isCabin) return;

        foreach (var hand in Rig.Hands) hand.InteractionHandController.CabinVelocity = velocity;
    }
}

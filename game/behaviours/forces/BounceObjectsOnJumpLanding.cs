/*
 * Throws the items in a collection zone towards the player's head when the jump detector reports a
 * landing, the harder the faster the head came down. If a teleport zone is set, the player has to
 * be in it at the landing.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>When the player lands from a jump, what lies on something springy jumps towards them.</summary>
public class BounceObjectsOnJumpLanding : Component
{
    [Authored] private PlayerJumpDetector jumpDetector;
    [Authored] private PickupableItemCollectionZone pickupableItemCollectionZone;

    /// <summary>None means everywhere.</summary>
    [Authored] private TeleportZoneData onlyBounceWhenInZone;
    [Authored] private float TowardsYouForceMultiplier = 2.25f, UpForceMultiplier = 5f;

    protected override void OnEnabled() => jumpDetector.OnPlayerFinishedJump += JumpDetector_OnPlayerFinishedJump;
    protected override void OnDisabled() => jumpDetector.OnPlayerFinishedJump -= JumpDetector_OnPlayerFinishedJump;

    private void JumpDetector_OnPlayerFinishedJump(PlayerJumpDetector detector, float landingVelocity)
    {
        if (onlyBounceWhenInZone != null && TeleportManager.Instance.CurrentZoneData != onlyBounceWhenInZone) return;

        var head = Rig.Head.Transform.Position;
        foreach (var item in pickupableItemCollectionZone.CollectionList)
        {
            if (item == null || item.Rigidbody is not { } body) continue;

            var way = (head - body.WorldCenterOfMass).Normalized;
            // The detector's velocity is negative on the way down, hence the Abs, without which
            // items would fly away from the head. As a velocity change it ignores mass: at -3, an
            // item straight below the head gains 1 * 5 * 3 = 15 upwards.
            body.AddForce(
                new Vector3(way.x * TowardsYouForceMultiplier, way.y * UpForceMultiplier, way.z * TowardsYouForceMultiplier)
                    * MathF.Abs(landingVelocity),
                ForceKind.VelocityChange);
        }
    }
}

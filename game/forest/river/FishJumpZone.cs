using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Makes fish leap that swim into it.</summary>
public class FishJumpZone : Component
{
    [Authored] private PhysicsItemCollectionZone collectionZone;

    /// <summary>Metres a second.</summary>
    [Authored] private FloatRange jumpForceRange = new(0.5f, 1f);
    [Authored] private float jumpChance = 1f;

    /// <summary>How far they get, in the zone's own space, when they have no target.</summary>
    [Authored] private Vector3 endPosOffset;
    [Authored] private Transform target;

    /// <summary>Who stands elsewhere misses it, and so do the fish.</summary>
    [Authored] private TeleportZoneData requirePlayerInZone;

    protected override void OnEnabled() => collectionZone.OnPropertyItemEntered += CollectionZone_OnPropertyItemEntered;
    protected override void OnDisabled() => collectionZone.OnPropertyItemEntered -= CollectionZone_OnPropertyItemEntered;

    private void CollectionZone_OnPropertyItemEntered(PhysicsItem item)
    {
        if (requirePlayerInZone != null && TeleportManager.Instance.CurrentZoneData != requirePlayerInZone) return;
        if (!item.TryGet(out FishController fish) || SharedRandom.Value > jumpChance) return;

        fish.ForceJump(
            new FishController.JumpParams(
                target != null ? target.Position : fish.Transform.Position + Transform.ToWorldVector(endPosOffset),
                jumpForceRange.Random(),
                target != null));
    }
}

using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>What lies loose in it when its door is shut is ice when it is opened again.</summary>
public class Freezer : Component
{
    private const float Celsius = -25f;

    // Set in the template.
    [Authored] private IceBlockWithItem _iceBlockPrefab;
    [Authored] private GrabbableHinge _doorHinge;
    [Authored] private PickupableItemCollectionZone _itemCollectionZone;
    [Authored] private SoundClip freezeSound;

    protected override void OnEnabled() => _doorHinge.OnUpperLocked += Door_OnShut;
    protected override void OnDisabled() => _doorHinge.OnUpperLocked -= Door_OnShut;

    private void Door_OnShut(GrabbableHinge door, bool isInitial)
    {
        if (isInitial) return;

        bool hasFrozen = false;
        foreach (var item in _itemCollectionZone.CollectionList.ToArray()) // what freezes leaves the zone
            if (item && IsLoose(item.WorldItem)) hasFrozen |= ConvertToIceBlock.Freeze(item.WorldItem, _iceBlockPrefab, Celsius);
        if (hasFrozen) AudioManager.Instance.Play(freezeSound, _itemCollectionZone.Transform.Position, volume: 1f, pitch: 1f);
    }

    /// <summary>The ham in a sandwich freezes with the sandwich.</summary>
    private static bool IsLoose(WorldItem item) =>
        item.GetPropertyItem<IceBlockWithItem>() is null && item.GetPropertyItem<AttachItem>() is not { HasParent: true };
}

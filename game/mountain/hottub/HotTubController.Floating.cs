/*
 * Saves the work of floating things while the guest is in a zone that isn't allowed for them, and
 * limits how many supplied things gather in the water. Each teleport leads to
 * UpdateStateFromTeleportZone, which may turn the jets off and calls Pause or Resume. Pause hides
 * the loose items in the tub and notes them in pausedBuoyancyItems, and Resume brings back just
 * those. EnableFloating and DisableFloating have to be called in pairs when the tub is enabled and
 * disabled.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

// Where nobody sees the tub, the jets rest, and what floats in it is put away.
public partial class HotTubController
{
    [Authored] private PickupableItemCollectionZone itemZone;

    /// <summary>So many are left in the tub of things of which there are always more.</summary>
    [Authored] private int maxContinuouslySuppliedItemsInTub = 5;
    /// <summary>
    /// The two lists are tested apart from each other, and an empty one allows no zone.
    /// </summary>
    [Authored] private TeleportZoneData[] jetsAllowedZones = [], buoyancyAllowedZones = [];
    [Authored] private SceneObject[] deactivateWhenBuoyancyPaused = [];

    /// <summary>
    /// Holds just what was hidden here, so that Resume doesn't wake a body that is kinematic for
    /// another reason.
    /// </summary>
    private readonly List<PickupableItem> pausedBuoyancyItems = [];
    private bool isBuoyancyPaused;

    private void EnableFloating()
    {
        itemZone.OnPropertyItemEntered += ItemEnteredZone;
        itemFreezer.OnFreezeItems += ItemFreezer_OnFreezeItems;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        SaveStateManager.Instance.OnPreprocessSave += ResumeForSave;
    }

    private void DisableFloating()
    {
        itemZone.OnPropertyItemEntered -= ItemEnteredZone;
        itemFreezer.OnFreezeItems -= ItemFreezer_OnFreezeItems;
        // At the end of a scene the managers may be gone before the tub.
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        SaveStateManager.Instance?.OnPreprocessSave -= ResumeForSave;
        // Otherwise the hidden items would stay hidden, with nothing left to bring them back.
        Resume();
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        if (to) UpdateStateFromTeleportZone(to);
    }

    public void UpdateStateFromCurrentTeleportZone()
    {
        // For the start, when no teleport has yet told which zone the guest is in.
        if (TeleportManager.Instance.CurrentZone.Alive is { } zone) UpdateStateFromTeleportZone(zone);
    }

    public void UpdateStateFromTeleportZone(TeleportZone zone)
    {
        // Coming back to an allowed zone doesn't switch the jets on again.
        if (!jetsAllowedZones.Contains(zone.TeleportZoneData) && jetsSwitch.IsActivated) jetsSwitch.LockLower();
        // A save resumes the floating wherever the guest is. It then goes on until the next call
        // with a zone that isn't allowed.
        if (buoyancyAllowedZones.Contains(zone.TeleportZoneData)) Resume();
        else if (!isBuoyancyPaused) Pause();
    }

    private void Pause()
    {
        isBuoyancyPaused = true;
        foreach (var thing in deactivateWhenBuoyancyPaused) thing.SetActive(false);
        // A copy, as hiding an item can take it out of the zone's list during the loop.
        foreach (var item in itemZone.CollectionList.ToArray()) TryPauseBuoyantItem(item);
    }

    /// <summary>What is put away would be missing.</summary>
    private void ResumeForSave(ProposedSave save) => Resume();

    private void Resume()
    {
        if (!isBuoyancyPaused) return;

        isBuoyancyPaused = false;
        foreach (var item in pausedBuoyancyItems)
        {
            // An item may have been destroyed while it was put away.
            if (!item || item.Rigidbody is not { } body) continue;

            // Restores what was there before, since TryPauseBuoyantItem accepts no body that was
            // kinematic already.
            body.IsKinematic = false;
            item.SceneObject.SetActive(true);
        }
        pausedBuoyancyItems.Clear();
        foreach (var thing in deactivateWhenBuoyancyPaused) thing.SetActive(true);
    }

    /// <summary>
    /// Returns false, and changes nothing, for an item already put away, without a body, or with a
    /// kinematic one.
    /// </summary>
    public bool TryPauseBuoyantItem(PickupableItem item)
    {
        if (pausedBuoyancyItems.Contains(item) || item.Rigidbody is not { IsKinematic: false } body) return false;

        body.IsKinematic = true;
        pausedBuoyancyItems.Add(item);
        item.SceneObject.SetActive(false);
        return true;
    }

    private void ItemEnteredZone(PickupableItem item)
    {
        // What drops in while the tub is paused is put away at once.
        if (isBuoyancyPaused) TryPauseBuoyantItem(item);
    }

    private void ItemFreezer_OnFreezeItems(FreezeItemsIfBelowTemperature freezer) => EnforceContinuouslySuppliedItemLimitsForIceBlocks();

    public void EnforceContinuouslySuppliedItemLimitsForIceBlocks()
    {
        var supplied = itemZone.CollectionList.FindAll(static i => i && IsContinuouslySupplied(i.WorldItem));
        // Takes away one item per call: with a limit of 5, six become five and eight become seven.
        if (supplied.Count > maxContinuouslySuppliedItemsInTub) ItemRetrievalManager.Instance.DestroyItemUsingCleanupEffects(supplied[0].WorldItem);
    }

    /// <summary>
    /// An ice block counts as well if the thing frozen inside is of such a kind.
    /// </summary>
    private static bool IsContinuouslySupplied(WorldItem item) => ItemRetrievalManager.Instance.IsItemContinuouslySupplied(item.Data)
        || ItemRetrievalManager.Instance.IsItemContinuouslySupplied(item.GetPropertyItem<IceBlockWithItem>()?.WorldItemDataOfItemWithin);
}

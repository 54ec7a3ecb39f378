/*
 * Keeps an item inactive inside a block of ice until the ice melts. Encase is the way in, whether
 * the item comes from a template in OnStarted, from a save in DeserializationCompleted or from a
 * caller; MeltComplete is the way out. Between the two, the block holds both the live instance and
 * a saved state of it, and the state can make a new item if the instance is gone. The tracking
 * count, the item proxy, the contents and the name follow what is inside.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A block of ice with something in it, which comes out as good as new when the ice has melted.</summary>
/// <remarks>Until then the thing itself sleeps in the block, which shows a copy of it, and counts for it wherever such things are counted.</remarks>
public class IceBlockWithItem : PropertyItem, IBecomesAnother
{
    /// <summary>Under these a saved block tells what is in it.</summary>
    public const string KindKey = nameof(worldItemDataOfItemWithin), StateKey = nameof(itemStateWithinBlock);

    /// <summary>Metres.</summary>
    private const float EXTRA_ICE_THICKNESS = 0.03f;

    // Set in the template.
    [Authored] private PhysicsItem physicsItem;
    [Authored] private MeltableItem meltableItem;
    [Authored] private TemperatureItem temperatureItem;
    [Authored] private ContentsItem contentsItem;
    [Authored] private Replica replica;

    /// <summary>The ice itself, as large as the block's bounds. It grows around whatever is in it.</summary>
    [Authored] private Transform transformToScaleToFit;

    /// <summary>Frozen into the block when that is made.</summary>
    [Authored] private SceneObject itemWithinBlockPrefab;

    // What the efficiency bot orders, and its likeness in plush.
    [Authored] private WorldItemData TopSliceOfEfficiencyBotOrder;
    [Authored] private WorldItemDataCollection ContentsOfEfficiencyBotsOrder;
    [Authored] private WorldItemData effBotPlushieData;

    /// <summary>
    /// Null means that the block is empty. This is what a save keeps; the live instance isn't saved
    /// and is built again from it after loading.
    /// </summary>
    [SaveAndLoad] private WorldItemState itemStateWithinBlock;
    [SaveAndLoad] private WorldItemData worldItemDataOfItemWithin;
    [SaveAndLoad] private bool DoesContainEfficiencyBotsFavoriteSmore, containsKnitItem, containsShrubbedEffBotPlushie;
    private WorldItem itemInstanceToRestore;
    /// <summary>
    /// The kind last reported as present, kept so that Count can take back exactly that one.
    /// </summary>
    private WorldItemData worldItemDataCountBeingFaked;

    /// <summary>With what was in it. The block is about to go.</summary>
    public event Action<IceBlockWithItem, WorldItem> OnItemReleasedPreDestroy;

    public WorldItemState ItemStateWithinBlock => itemStateWithinBlock;
    /// <summary>
    /// Asks the live instance, not the saved field, so it is null when the instance has been
    /// destroyed, even while the state is still there.
    /// </summary>
    public WorldItemData WorldItemDataOfItemWithin => itemInstanceToRestore != null ? itemInstanceToRestore.Data : null;
    public bool IsMelting => meltableItem && meltableItem.IsMelting;

    // ---- questions about items ----
    public static bool HasEdibleItemInside(WorldItem item) => Inside(item)?.GetPropertyItemStateByType(typeof(EdibleItem).AssemblyQualifiedName) is not null;
    /// <summary>
    /// The flag alone isn't enough: MeltComplete clears the state but leaves the flag as it was.
    /// </summary>
    public static bool HasEfficiencyBotsFavoriteSmore(WorldItem item) =>
        item.GetPropertyItem<IceBlockWithItem>() is { itemStateWithinBlock: not null, DoesContainEfficiencyBotsFavoriteSmore: true };
    public static bool ContainsItemWithState(WorldItem item, PropertyStateCondition condition) => Inside(item) is { } state && condition.Evaluate(state);

    /// <summary>
    /// Null both for an item that is no ice block and for a block with nothing in it, so the
    /// questions above answer false for either.
    /// </summary>
    private static WorldItemState Inside(WorldItem item) => item.GetPropertyItem<IceBlockWithItem>()?.itemStateWithinBlock;

    /// <summary>
    /// Only remembers the template. OnStarted uses it, so a later call has no effect.
    /// </summary>
    public void SetItemWithinBlockPrefab(SceneObject template) => itemWithinBlockPrefab = template;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (meltableItem) meltableItem.OnMeltComplete += MeltComplete;
        // Nothing is counted if the block is still empty; Encase does it then.
        Count(WorldItemDataOfItemWithin);
        if (WorldItem.GetPropertyItem<AttachItem>() is not { } attachItem) return;

        attachItem.OnAttachedToParent += AttachItem_OnChanged;
        attachItem.OnDetachedFromParent += AttachItem_OnChanged;
    }

    protected override void OnStarted()
    {
        // A block that already got its item, from a save or through Encase, must not get a second
        // one.
        if (itemWithinBlockPrefab != null && itemInstanceToRestore == null)
            Encase(SpawnUtils.SpawnFromTemplate<WorldItem>(itemWithinBlockPrefab, Transform.Position, Transform.Rotation));
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (meltableItem is not null) meltableItem.OnMeltComplete -= MeltComplete;
        // Takes the count back while the block is disabled; OnEnabled reports it again.
        Count(null);
        if (WorldItem.GetPropertyItem<AttachItem>() is not { } attachItem) return;

        attachItem.OnAttachedToParent -= AttachItem_OnChanged;
        attachItem.OnDetachedFromParent -= AttachItem_OnChanged;
    }

    protected override void OnDestroyed()
    {
        // Ends the proxy that Encase set up, which would otherwise still point to this block.
        ItemRetrievalManager.Instance?.ClearItemProxy(WorldItem);
        base.OnDestroyed();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (itemStateWithinBlock is not { } state)
        {
            Log.Error("Tried to set item state within ice block to null", this);
            return;
        }
        // Encase overwrites the reference, so an earlier item has to go first or it would stay
        // behind, asleep under the block.
        if (itemInstanceToRestore != null) Destroy(itemInstanceToRestore.SceneObject);
        if (state.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation) is { } item) Encase(item);
        else Log.Error($"Unable to instantiate item from passed in WorldItemState: {state.UniqueName}. Check error above this for why.", this);
    }

    /// <summary>What is frozen was knitted before.</summary>
    public bool ContainsKnitItem => containsKnitItem;

    /// <summary>The efficiency bot's likeness, and leaves have grown on it.</summary>
    public bool ContainsShrubbedEffBotPlushie => containsShrubbedEffBotPlushie;

    /// <summary>Freezes an item. A hand that holds it holds the block instead.</summary>
    public void Encase(WorldItem item)
    {
        // Detached before its state is built below, so that the state describes a free item.
        var attached = item.GetPropertyItem<AttachItem>();
        if (attached is not null) attached.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        itemInstanceToRestore = item;
        (itemStateWithinBlock, worldItemDataOfItemWithin) = (item.BuildWorldItemState(representsInstance: true), item.Data);
        // The three answers are worked out while the item is at hand, and saved, so that later
        // questions don't need the instance.
        DoesContainEfficiencyBotsFavoriteSmore = IsEfficiencyBotsFavoriteSmore(item);
        containsKnitItem = item.TryGet(out KnitItem _);
        containsShrubbedEffBotPlushie = effBotPlushieData != null && item.Data.IsConsideredAs(effBotPlushieData) && item.TryGet(out ShrubItem _);
        // Taking the old affixes off first keeps a second Encase, as after loading, from adding to
        // the first name.
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        WorldItem.AddNameAffixes(this, [new(item.ItemName, NameAffixes.Name), new("Frozen", NameAffixes.IceCubed)]);
        contentsItem.SetContent(item.Data);
        var body = item.GetPropertyItem<PhysicsItem>();
        if (LivingThingController.HasLivingThingInChildren(body) && !LivingThingController.IsLivingThing(WorldItem)) Add<LivingThingController>();

        // The hand is read and let go before the item moves under the block. It grabs again near
        // the end, when the ice has its size.
        var hand = item.GrabbableItem ? item.GrabbableItem.CurrInteractableHand : null;
        if (hand != null) hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        item.Transform.SetParent(Transform, keepWorldPose: false);
        // The item lies at the block's origin while the replica is copied and the bounds are
        // measured. Only then is it switched off.
        item.Transform.SetToDefaultPosRotScale();
        replica.CopyFrom(item.Transform, item.Transform);
        GrowAround(body);
        item.SceneObject.SetActive(false);

        ItemRetrievalManager.Instance?.SetItemProxy(WorldItem, item.Data);
        // An inactive block isn't counted here; OnEnabled catches up on it.
        if (IsActive) Count(item.Data);
        if (hand != null) hand.ReGrabGrabbable(GrabbableItem);
        CountPhoto();
        StateChanged();
    }

    private bool IsEfficiencyBotsFavoriteSmore(WorldItem item)
    {
        // The order has to be known and the item has to be a sandwich. After that both the top
        // slice and everything in the contents, however deeply nested, must match.
        if (ContentsOfEfficiencyBotsOrder == null || item.GetPropertyItem<SandwichItem>() is not { } sandwich) return false;
        if (item.GetPropertyItem<ContentsItem>() is not { } contents)
        {
            Log.Error($"Shouldn't ever have a sandwich without contents item: {item}", item);
            return false;
        }
        return sandwich.TopSlice is { } top
            && top.WorldItem.Data.IsConsideredAs(TopSliceOfEfficiencyBotOrder)
            && contents.DoesContainAllItemsRecursive([.. ContentsOfEfficiencyBotsOrder.Collection]);
    }

    private void AttachItem_OnChanged(AttachItem item, Attachment attachment) => CountPhoto();

    /// <summary>A photo in the ice lies about as long as the block does: too many, and the oldest go.</summary>
    private void CountPhoto()
    {
        // Does nothing unless the thing inside is a photo. After melting the instance is null, so
        // detaching the block no longer touches the photo's registration.
        if (!itemInstanceToRestore || !itemInstanceToRestore.TryGet(out CameraPicture photo)) return;

        if (WorldItem.GetPropertyItem<AttachItem>() is { HasParent: true }) photo.UnregisterAsLoose();
        else photo.RegisterAsLoose();
    }

    /// <summary>
    /// Scales the ice to the item's bounds plus 0.03 along each axis, which leaves 0.015 on either
    /// side because the centres coincide. Ice 0.2 wide at scale 1 around an item 0.37 wide gives
    /// (0.37 + 0.03) / 0.2 = 2.
    /// </summary>
    private void GrowAround(PhysicsItem body)
    {
        if (transformToScaleToFit == null || MeltableItem.IsMelted(WorldItem)) return;

        // Back to scale 1, because the division below needs the unscaled size. Ice left at scale 2
        // would measure 0.4 in that example, and the result would be 1, half of what is needed.
        transformToScaleToFit.LocalScale = Vector3.One;
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        var ice = physicsItem.LocalBounds.Size;
        // Measured in the block's own space, so the block's rotation doesn't swell the box.
        body.CalculateBounds(physicsItem.Transform, includeChildren: true, out _, out var bounds);
        var size = bounds.Size + (Vector3.One * EXTRA_ICE_THICKNESS);
        transformToScaleToFit.LocalScale = new Vector3(size.x / ice.x, size.y / ice.y, size.z / ice.z);
        transformToScaleToFit.LocalPosition = bounds.center;
        // Colliders and bounds still belong to scale 1 until this second call.
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    /// <summary>Such an item is there, though nobody sees it: it isn't missing.</summary>
    private void Count(WorldItemData kind)
    {
        // Reporting the same kind twice changes nothing. Without a manager the field stays as it
        // is, so it tells only what was really reported.
        if (kind == worldItemDataCountBeingFaked || !WorldItemTrackingManager.Instance) return;

        // The old kind is taken back before the new one is reported, so one block stands for one
        // item at most.
        if (worldItemDataCountBeingFaked != null) WorldItemTrackingManager.Instance.ForceItemDisabledEvent(worldItemDataCountBeingFaked);
        if (kind != null) WorldItemTrackingManager.Instance.ForceItemEnabledEvent(kind);
        worldItemDataCountBeingFaked = kind;
    }

    private void MeltComplete(MeltableItem ice)
    {
        // An empty block has nothing to release, and a second call ends here too, since the first
        // one clears the state.
        if (itemStateWithinBlock is not { } state) return;

        // Somebody may have cleared it away meanwhile, as the oldest of too many photos.
        if (!itemInstanceToRestore)
        {
            Log.Warning(
                $"No item instance was available to restore from ice block, instantiating a new copy using the WorldItemState: {this} (Nothing is blocked, but this is worse for performance)",
                this);
        }
        // The instance is preferred, since it is the very item that went in; the state is only the
        // fallback.
        var item = itemInstanceToRestore ? itemInstanceToRestore : state.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation);
        // If nothing could be made, the block keeps its state, its count and its replica.
        if (item == null) return;

        Count(null);
        (itemInstanceToRestore, itemStateWithinBlock, worldItemDataOfItemWithin) = (null, null, null);
        replica.Clear();
        contentsItem.SetContents([]);
        // Both are read before the hand lets go and before the item moves, while they still tell
        // where the block is.
        var (hand, place) = (GrabbableItem.CurrInteractableHand, WorldItem.GetPropertyItem<AttachItem>()?.ParentAttachment);
        if (hand != null) hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
        item.PutIntoWorld();
        item.Transform.SetPose(Transform.Position, Transform.Rotation);
        if (item.PickupableItem) ItemRetrievalManager.Instance?.ForceUpdateCurrentPlayspaceForItem(item.PickupableItem); // it travelled unseen
        if (TryGet(out KnitItem _) && !item.TryGet(out KnitItem _)) item.Add<KnitItem>(); // who knits a block, knits what is in it
        // The hand goes before the attachment. An item that can't be grabbed takes the block's
        // place if there was one, and otherwise lies at the block's pose.
        if (hand != null && item.GrabbableItem) hand.ReGrabGrabbable(item.GrabbableItem);
        else if (place is not null) TakePlace(item, place);
        // Raised last, when the item has its final place and the block is already empty.
        OnItemReleasedPreDestroy?.Invoke(this, item);
    }

    /// <summary>Where the block hung, the item hangs.</summary>
    private static void TakePlace(WorldItem item, Attachment place)
    {
        // The item is fitted to the relation first, then the point is cleared of the block, then
        // the item goes on. If it doesn't fit, child is null: the point stays empty and the item
        // remains at the block's pose.
        var child = AttachItemAssimilator.Assimilate(item, [place.RelationData], AttachItemAssimilationMode.NeedsAllRelations);
        place.ParentPoint.ForceDetachChildren(playEffects: true);
        if (child != null) child.AttachItem.ForceAttachTo(place.ParentPoint, playEffects: false, mute: true);
    }
}

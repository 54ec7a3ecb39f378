/*
 * Answers what the player wears from the attach points on the head, and what they hold from the
 * hands of the rig. Grabs, releases and changes of hat or glasses end in StateChanged, once
 * TryToAttachEvents has found a rig with hands. The look of the avatar is kept here too: a loaded
 * one waits in savedLook until both the loading is complete and an avatar has registered, in
 * whichever order that happens. The lens for visibility switches the avatar and most of the worn
 * things together.
 */
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>The player as an item, on the head: what they wear and hold, for brains and conditions to ask and for the save to keep.</summary>
public class PlayerPropertyItem : PropertyItem
{
    [Authored] private AttachPoint hatAttachPoint;
    [Authored] private AttachPoint glassesAttachPoint;
    [Authored] private AttachPoint leftMonocleAttachPoint, rightMonocleAttachPoint;
    [Authored] private AttachPoint mouthAttachPoint;
    [Authored] private Handedness watchHandedness = Handedness.Right;

    private PlayerAvatarController playerAvatarController;
    /// <summary>
    /// Keeps the handlers from being added twice, as OnEnabled, OnStarted and outside callers may
    /// all try.
    /// </summary>
    private bool areEventsAttached;

    public AttachPoint HatAttachPoint => hatAttachPoint;
    public AttachPoint GlassesAttachPoint => glassesAttachPoint;
    public AttachPoint LeftMonocleAttachPoint => leftMonocleAttachPoint;
    public AttachPoint RightMonocleAttachPoint => rightMonocleAttachPoint;
    public AttachPoint MouthAttachPoint => mouthAttachPoint;

    /// <summary>Those that this player has, from top to bottom.</summary>
    public AttachPoint[] WearPoints =>
        field ??= [.. new[] { hatAttachPoint, glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint, mouthAttachPoint }.Where(static p => p != null)];

    /// <summary>Whether the player's body shows, and what is worn with it. A single "no" hides them.</summary>
    public LensManager<bool> AvatarVisibilityLens { get; } = new(static wishes => LensUtils.AllTrue(wishes, true));

    /// <summary>The hand that wears the watch.</summary>
    [SaveAndLoad]
    public Handedness WatchHandedness
    {
        get => watchHandedness;
        set
        {
            watchHandedness = value;
            StateChanged();
        }
    }

    /// <summary>Registers itself.</summary>
    public PlayerAvatarController PlayerAvatarController
    {
        get => playerAvatarController;
        set
        {
            // The first avatar stays. A second one is refused with a warning and the look is left
            // alone.
            if (playerAvatarController != null)
            {
                Log.Warning("Tried to register player avatar when one was already registered.", this);
                return;
            }
            playerAvatarController = value;
            UpdateAvatarGlasses();
            // A look that was loaded before the avatar came is applied now. Otherwise the avatar
            // brings its own look, which is a change to report.
            if (savedLook is not null) UpdateAvatarWithDeserializedData();
            else StateChanged();
        }
    }

    /// <summary>Loaded, but not yet applied: the avatar may come later than its look.</summary>
    private AvatarCustomizationData savedLook;

    [SaveAndLoad]
    public AvatarCustomizationData CustomizationData
    {
        // A look that still waits goes first, so saving before the avatar has come doesn't lose
        // it. The avatar's data is given out as a copy. Without either the result is null.
        get => savedLook ?? (playerAvatarController != null ? playerAvatarController.CustomizationData.Copy() : null);
        set
        {
            // Only stores the look. It reaches the avatar in DeserializationCompleted, or when the
            // avatar registers.
            savedLook = value;
            StateChanged();
        }
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Without an avatar nothing is applied yet, and the setter of PlayerAvatarController does
        // it later.
        if (playerAvatarController != null) UpdateAvatarWithDeserializedData();
    }

    /// <summary>A save without a look gives the usual one, not that of the game before.</summary>
    private void UpdateAvatarWithDeserializedData()
    {
        var look = savedLook;
        // Cleared first, so that CustomizationData reads from the avatar again by the time
        // StateChanged is raised.
        savedLook = null;
        if (look is not null) playerAvatarController.ApplyCustomizationData(look, saveChange: true);
        else playerAvatarController.ReapplyDefaultCustomizationData();
        StateChanged();
    }

    /// <summary>The avatar's own glasses make room for those that are put on.</summary>
    public void UpdateAvatarGlasses()
    {
        // A missing attach point counts as empty, so the avatar's own glasses stay visible.
        if (playerAvatarController != null) playerAvatarController.SetGlassesVisible(glassesAttachPoint is not { HasChildren: true });
    }

    // ---- what the player wears ----
    public static bool IsWearingAnyHat(WorldItem worldItem) => Wears(HatOf(worldItem));
    public static bool IsWearingAnyGlasses(WorldItem worldItem) => Wears(GlassesOf(worldItem));
    public static bool IsWearingAnyMouthItem(WorldItem worldItem) => Wears(MouthOf(worldItem));
    public static bool IsWearingHat(WorldItem worldItem, WorldItemData hatType) => Wears(HatOf(worldItem), hatType);
    public static bool IsWearingGlasses(WorldItem worldItem, WorldItemData glassesType) => Wears(GlassesOf(worldItem), glassesType);
    public static bool IsWearingMouthItem(WorldItem worldItem, WorldItemData mouthItemType) => Wears(MouthOf(worldItem), mouthItemType);

    /// <summary>
    /// Goes by the item name in the data, so renaming that item changes the answer. Nothing worn
    /// gives null, which matches no name.
    /// </summary>
    [SaveResultWhenSerialized]
    public static bool IsWearingWoodHat(WorldItem worldItem) => NameOfWorn(HatOf(worldItem)) == "Hat_Wood";

    [SaveResultWhenSerialized]
    public static bool IsWearingWoodGlasses(WorldItem worldItem) => NameOfWorn(GlassesOf(worldItem)) == "Glasses_Wood";

    [SaveResultWhenSerialized]
    public static bool IsWearingAnyHikingHat(WorldItem worldItem) => NameOfWorn(HatOf(worldItem)) is "BearHat" or "TreeHat" or "AntlersHat";

    private static AttachPoint HatOf(WorldItem worldItem) => worldItem.GetPropertyItem<PlayerPropertyItem>() is { } player ? player.hatAttachPoint : null;
    private static AttachPoint GlassesOf(WorldItem worldItem) =>
        worldItem.GetPropertyItem<PlayerPropertyItem>() is { } player ? player.glassesAttachPoint : null;
    private static AttachPoint MouthOf(WorldItem worldItem) => worldItem.GetPropertyItem<PlayerPropertyItem>() is { } player ? player.mouthAttachPoint : null;
    private static bool Wears(AttachPoint point) => point is { HasChildren: true };

    /// <summary>
    /// The first attached item has to be one that can be picked up, and its data must be the very
    /// same object as the kind asked for. Equal names are not enough.
    /// </summary>
    private static bool Wears(AttachPoint point, WorldItemData kind) =>
        Worn(point) is { PickupableItem: { } worn }
        && worn
        && ReferenceEquals(worn.WorldItem.Data, kind);

    private static string NameOfWorn(AttachPoint point) => Worn(point) is { } worn && worn.WorldItem.Data != null ? worn.WorldItem.Data.ItemName : null;
    /// <summary>
    /// Looks at the first item on the point. Callers get null for a missing point and have to allow
    /// for it.
    /// </summary>
    private static AttachItem Worn(AttachPoint point) => point != null ? point.FirstAttachedItem.Alive : null;

    public void DestroyHat(bool immediate) => DestroyWorn(hatAttachPoint, immediate);
    public void DestroyGlasses(bool immediate) => DestroyWorn(glassesAttachPoint, immediate);

    private static void DestroyWorn(AttachPoint point, bool immediate)
    {
        // With nothing worn there is nothing to destroy, so the call may be made at any time.
        if (Worn(point) is not { } worn) return;

        if (immediate) DestroyNow(worn.SceneObject);
        else Destroy(worn.SceneObject);
    }

    // ---- what the player holds, whichever item is asked ----
    public static bool IsHoldingAnyItem(WorldItem worldItem) => Holds(static _ => true);
    public static bool IsHoldingItem(WorldItem worldItem, WorldItemData holdingItem) => Holds(held => ReferenceEquals(held.Data, holdingItem));
    public static bool IsHoldingAnyItemWithCondition(WorldItem worldItem, PropertyItemCondition condition) => Holds(condition.Evaluate);
    public static bool IsHoldingAnyItemWithConditionList(WorldItem worldItem, PropertyItemConditionParameterList conditionList) =>
        Holds(conditionList.Evaluate);

    /// <summary>
    /// Goes through the hands and stops at the first held item that fits. Without a rig the answer
    /// is false. The test gets the held item, not the one that was passed to the public methods.
    /// </summary>
    private static bool Holds(Predicate<WorldItem> isMeant)
    {
        if (Rig.Alive is not { } rig) return false;

        foreach (var hand in rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && isMeant(held.WorldItem)) return true;
        return false;
    }

    // ---- life ----
    protected override void OnCreated()
    {
        base.OnCreated();
        // The lens belongs to this object and is not replaced, so the handler may stay on while
        // the component is disabled.
        AvatarVisibilityLens.OnEvaluate += AvatarVisibilityLens_OnEvaluate;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TryToAttachEvents();
    }

    /// <summary>
    /// A second try, for a rig that had no hands yet when the component was enabled.
    /// </summary>
    protected override void OnStarted() => TryToAttachEvents();

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // If the handlers were never attached, there is nothing to take off.
        if (!areEventsAttached) return;

        areEventsAttached = false;
        // Has to name the same points as TryToAttachEvents, or a handler would stay behind.
        foreach (var point in (AttachPoint[])[hatAttachPoint, glassesAttachPoint])
        {
            if (point is null) continue;

            point.OnChildAttached -= AttachPointStateChanged;
            point.OnChildDetached -= AttachPointStateChanged;
        }
        TeleportManager.Instance?.OnTeleport -= Player_OnTeleport;
        // The rig may be gone before the head, and its hands with it.
        if (Rig.Alive is not { } rig) return;

        foreach (var hand in rig.Hands)
        {
            hand.InteractionHandController.OnGrabSuccess -= Hand_OnGrabSuccess;
            hand.InteractionHandController.OnReleasedGrabbable -= Hand_OnReleasedGrabbable;
        }
    }

    /// <summary>The head may wake before the rig has hands.</summary>
    public void TryToAttachEvents()
    {
        // Leaves the flag unset while there is no rig with hands, so a later call can try again.
        if (areEventsAttached || Rig is not { Hands.Count: > 0 } rig || !rig) return;

        areEventsAttached = true;
        // Glasses may have been put on or taken off while no handler was listening.
        UpdateAvatarGlasses();
        // Hat and glasses are the points that report a change. Monocles and the mouth are not
        // watched here.
        foreach (var point in (AttachPoint[])[hatAttachPoint, glassesAttachPoint])
        {
            if (point == null) continue;

            point.OnChildAttached += AttachPointStateChanged;
            point.OnChildDetached += AttachPointStateChanged;
        }
        TeleportManager.Instance?.OnTeleport += Player_OnTeleport;
        foreach (var hand in rig.Hands)
        {
            hand.InteractionHandController.OnGrabSuccess += Hand_OnGrabSuccess;
            hand.InteractionHandController.OnReleasedGrabbable += Hand_OnReleasedGrabbable;
        }
    }

    public void ForceStateChanged() => StateChanged();
    private void AttachPointStateChanged(AttachPoint thisPoint, Attachment attachment)
    {
        // The avatar is brought up to date before others are told, so they see its glasses as they
        // now are.
        UpdateAvatarGlasses();
        StateChanged();
    }

    private void Hand_OnGrabSuccess(InteractionHandController hand, GrabbableItem item) => StateChanged();
    private void Hand_OnReleasedGrabbable(InteractionHandController hand, GrabbableItem item) => StateChanged();

    /// <summary>
    /// Takes the worn things along to the new zone. What is in the mouth is not on this list.
    /// </summary>
    private void Player_OnTeleport(TeleportZone to, TeleportZone from) =>
        ItemRetrievalManager.TakeAlong([hatAttachPoint, glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint], to, from);

    private void AvatarVisibilityLens_OnEvaluate(bool visible)
    {
        // The avatar may not have registered yet. The attach points are switched regardless.
        if (playerAvatarController != null)
        {
            playerAvatarController.BustTransformParent.SceneObject.SetActive(visible);
            playerAvatarController.SceneObject.SetActive(visible);
        }
        // The items hang on these points and vanish with them. The point at the mouth is left as
        // it is.
        foreach (var point in (AttachPoint[])[hatAttachPoint, glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint])
            if (point != null) point.SceneObject.SetActive(visible);
    }
}

using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Anything can be a waffle: it has the outline of what was waffled, and shows its picture on both sides.</summary>
/// <remarks>A living thing stays inside, and frees itself once the waffle is out of the iron.</remarks>
public partial class WaffleItem : PropertyItem
{
    public const int Width = 12, Height = 12;

    [Authored] private VoxelWaffler wholeWaffle, biteWaffle;
    [Authored] private float cellSize = 0.015f;
    [Authored] private WaffleGridOverridesMap waffleGridOverrideMap;
    [Authored] private HighlightModel highlightModel;
    [Authored] private AttachItem attachItem;
    [Authored] private ContentsItem contentsItem;
    [Authored] private OneShotEffect poofEffectOnLivingThingEscape;

    /// <summary>Waffled glasses still sit on a nose; what carries glasses still does.</summary>
    [Authored] private AttachRelationData[] glassesAttachRelations = [];
    [Authored] private AttachPoint[] glassesAttachPoints = [];

    /// <summary>Goes into a console: waffled games can still be played.</summary>
    [Authored] private AttachPoint gameCartridgeAttachPoint;
    [Authored] private WorldItemDataCollection gameCartridgeWIDCollection;

    // Seconds and metres.
    [Authored] private float timeToShake = 1.5f, shakeAmount = 0.01f;

    [SaveAndLoad] private WorldItemState waffledItemState;
    [SaveAndLoad] private bool doesContainHotdogWithSpecialSauces;
    [SaveAndLoad] private bool doesContainLivingThing;
    private WorldItem waffledItem;
    private Routine livingThingEscapeRoutine;

    public WorldItemState WaffledItemState => waffledItemState;
    public VoxelWaffler WholeWaffle => wholeWaffle;

    /// <summary>Row after row, the lowest first.</summary>
    [SaveAndLoad]
    public bool[] CellDatas
    {
        get => wholeWaffle.GetCellDatas() is { } cells
            ? [.. Enumerable.Range(0, cells.Length).Select(i => cells[i % Width, i / Width])]
            : new bool[Width * Height];
        set
        {
            wholeWaffle.SetCellDatas(value);
            biteWaffle.SetCellDatas(value);
        }
    }

    // ---- what brains ask ----
    public static bool WaffledItemIsWID(WorldItem item, WorldItemData kind) =>
        item.GetPropertyItem<WaffleItem>()?.waffledItemState?.ID is { } waffled && SerializationHelper.GetFormattedWorldItemID(waffled) == kind.ItemName;
    public static bool WaffledItemHasState(WorldItem item, PropertyStateCondition condition) =>
        item.GetPropertyItem<WaffleItem>()?.waffledItemState is { } state && condition.Evaluate(state);
    public static bool CheckForPropertyItemConditionOnWaffledItem(PropertyStateCondition condition, WorldItem item) => WaffledItemHasState(item, condition);

    /// <summary>Mint and cooking oil on a hot dog: a certain robot's taste.</summary>
    public static bool DoesContainWildBotHotdog(WorldItem item) =>
        item.GetPropertyItem<WaffleItem>() is { } waffle ? waffle.doesContainHotdogWithSpecialSauces
            : item.GetPropertyItem<SandwichItem>() is { } sandwich && Array.Exists(sandwich.GetAllSlices(), static s =>
                s.WorldItem.GetPropertyItem<WaffleItem>() != null
                && DoesContainWildBotHotdog(s.WorldItem));

    // ---- life ----
    protected override void FlexibleAwake()
    {
        wholeWaffle.SetSize(Width, Height, cellSize);
        biteWaffle.SetSize(Width, Height, cellSize);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        EscapeIfLoose();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        livingThingEscapeRoutine = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        OnWaffledPhoto -= Waffle_OnWaffledPhoto;
        // The newest photo is shown by others, too.
        if (waffleTexture is not null
            && !(isPhotoOnWeakCard && photoWaffleMaterial != null && photoWaffleMaterial.MainTexture == waffleTexture))
        {
            DestroyNow(waffleTexture);
        }
    }

    /// <summary>The picture isn't saved: the item is, and sits for it again.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (waffledItemState == null) return;

        // A waffle that hangs on the one that is copied comes along, and is another one.
        if (cloneContext.Waffled == waffledItemState) CopyFrom(cloneContext.Source);
        else if (waffledItemState.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation, Transform) is { } source)
            RunThrough(RenderItemToWaffle_Async(source, instant: true));
        else Log.Error($"Unable to instantiate item from passed in WorldItemState: {waffledItemState.UniqueName}. Check error above this for why.", this);
    }

    private static void RunThrough(IEnumerator steps)
    {
        while (steps.MoveNext())
            if (steps.Current is IEnumerator inner) RunThrough(inner);
    }

    // ---- a living thing inside ----

    /// <summary>In the iron it waits. A saved game puts it there when it trembles already.</summary>
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        Stop(livingThingEscapeRoutine);
        livingThingEscapeRoutine = null;
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => EscapeIfLoose();

    private void EscapeIfLoose()
    {
        if (doesContainLivingThing
            && waffledItem != null
            && IsActive
            && livingThingEscapeRoutine is null
            && !attachItem.HasParent)
        {
            livingThingEscapeRoutine = Start(Escape.Tremble(this, timeToShake, shakeAmount, () => Escape.Free(WorldItem, [waffledItem], poofEffectOnLivingThingEscape)));
        }
    }
}

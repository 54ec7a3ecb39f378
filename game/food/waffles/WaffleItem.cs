using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Anything can be a waffle: it has the outline of what was waffled, and shows its picture on both sides.</summary>
/// <remarks>A living thing stays inside, and frees itself once the waffle is out of the iron.</remarks>
public class WaffleItem : PropertyItem
{
    private const int Width = 12, Height = 12, PictureSize = 512, PictureSizeOnWeakCards = 256;
    private const float Paler = 0.4f;

    /// <summary>So that no edge of it is lost.</summary>
    private const float ShareOfPicture = 0.97f;

    /// <summary>The one that is being copied.</summary>
    private static WaffleItem cloneContext;

    [Authored] private VoxelWaffler wholeWaffle, biteWaffle;
    [Authored] private float cellSize = 0.015f;
    [Authored] private WaffleGridOverridesMap waffleGridOverrideMap;
    [Authored] private HighlightModel highlightModel;
    [Authored] private AttachItem attachItem;
    [Authored] private ContentsItem contentsItem;
    [Authored] private OneShotEffect poofEffectOnLivingThingEscape;

    // Seconds and metres.
    [Authored] private float timeToShake = 1.5f, shakeAmount = 0.01f;

    [SaveAndLoad] private WorldItemState waffledItemState;
    [SaveAndLoad] private bool doesContainHotdogWithSpecialSauces;
    [SaveAndLoad] private bool doesContainLivingThing;
    private WorldItem waffledItem;
    private string waffledItemName;
    private Color waffledItemColor;
    private Texture waffleTexture;
    private Routine livingThingEscapeRoutine;

    public event Action<WaffleItem> OnFinishedCreatingWaffle;

    public WorldItemState WaffledItemState => waffledItemState;
    public VoxelWaffler WholeWaffle => wholeWaffle;

    /// <summary>Row after row, the lowest first.</summary>
    [SaveAndLoad]
    public bool[] CellDatas
    {
        get => wholeWaffle.GetCellDatas() is { } cells ? [.. Enumerable.Range(0, cells.Length).Select(i => cells[i % Width, i / Width])] : new bool[Width * Height];
        set
        {
            wholeWaffle.SetCellDatas(value);
            biteWaffle.SetCellDatas(value);
        }
    }

    // ---- what brains ask ----
    public static bool WaffledItemIsWID(WorldItem item, WorldItemData kind) => item.GetPropertyItem<WaffleItem>()?.waffledItemState?.ID is { } waffled && SerializationHelper.GetFormattedWorldItemID(waffled) == kind.ItemName;
    public static bool WaffledItemHasState(WorldItem item, PropertyStateCondition condition) =>
        item.GetPropertyItem<WaffleItem>()?.waffledItemState is { } state && condition.Evaluate(state);

    /// <summary>Mint and cooking oil on a hot dog: a certain robot's taste.</summary>
    public static bool DoesContainWildBotHotdog(WorldItem item) =>
        item.GetPropertyItem<WaffleItem>() is { } waffle ? waffle.doesContainHotdogWithSpecialSauces
            : item.GetPropertyItem<SandwichItem>() is { } sandwich && Array.Exists(sandwich.GetAllSlices(), static s => s.WorldItem.GetPropertyItem<WaffleItem>() != null && DoesContainWildBotHotdog(s.WorldItem));

    // ---- life ----
    protected override void FlexibleAwake()
    {
        wholeWaffle.SetSize(Width, Height, cellSize);
        biteWaffle.SetSize(Width, Height, cellSize);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        EscapeIfLoose();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        livingThingEscapeRoutine = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (waffleTexture is not null) DestroyNow(waffleTexture);
    }

    /// <summary>The picture isn't saved: the item is, and sits for it again.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (waffledItemState == null) return;

        if (cloneContext != null) CopyFrom(cloneContext);
        else if (waffledItemState.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation, Transform) is { } source) RunThrough(RenderItemToWaffle_Async(source, instant: true));
        else Log.Error($"Unable to instantiate item from passed in WorldItemState: {waffledItemState.UniqueName}. Check error above this for why.", this);
    }

    private static void RunThrough(IEnumerator steps)
    {
        while (steps.MoveNext())
            if (steps.Current is IEnumerator inner) RunThrough(inner);
    }

    // ---- waffling ----

    /// <summary>Takes an item in, and becomes its waffle: at once, or within the next frames, also while this waffle sleeps.</summary>
    public Routine RenderItemToWaffle(WorldItem source, bool instant)
    {
        if (!instant) return QuillfenVRStorage.Instance.Start(RenderItemToWaffle_Async(source, instant: false));

        RunThrough(RenderItemToWaffle_Async(source, instant: true));
        return null;
    }

    private IEnumerator RenderItemToWaffle_Async(WorldItem source, bool instant)
    {
        Remember(source);
        if (source.GetPropertyItem<AttachItem>() is { } hanging) hanging.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        var picture = ItemPhotographer.Shoot(source, FenPlatformManager.IsPerformanceLevelBelowStandard ? PictureSizeOnWeakCards : PictureSize, withBack: true, ShareOfPicture);
        source.SceneObject.SetActive(false);
        if (instant)
        {
            picture.Read();
            TakePicture(picture.Width, picture.Height, picture.Bytes);
        }
        else
        {
            var request = AsyncGPUReadback.Request(picture);
            while (!request.IsDone) yield return null;

            TakePicture(picture.Width, picture.Height, request.GetData());
        }
        RenderTarget.GiveBack(picture);
        if (!instant || wholeWaffle.GetCellDatas() == null) FindCells(source.Data);
        KeepOrDestroy(source);

        foreach (var shape in (VoxelWaffler[])[wholeWaffle, biteWaffle])
        {
            shape.SetTexture(waffleTexture);
            yield return shape.Voxelize(makeBiteMesh: shape == biteWaffle, instant);
        }
        Finish();
    }

    private void Remember(WorldItem source)
    {
        waffledItem = source;
        contentsItem.AddContent(source.Data);
        if (source.GetPropertyItem<ContentsItem>() is { } contents) contentsItem.AddContents(contents.GetContentsRecursive());
        waffledItemState = source.BuildWorldItemState(representsInstance: true);
        foreach (var photo in source.AllBelow<CameraPicture>())
            if (photo.PictureTexture is { } picture) picture.IsShared = true; // the photo goes, what it shows is kept in its state
        (waffledItemName, waffledItemColor) = (source.ItemName, source.OverallColor);
        doesContainHotdogWithSpecialSauces |= HotdogCondimentController.HasMintAndOil(source);
    }

    private void TakePicture(int width, int height, ReadOnlySpan<byte> pixels)
    {
        waffleTexture ??= new Texture(width, height) { Name = $"{Name} contents: {contentsItem.Contents[0].Name}", Wrap = TextureWrap.Clamp };
        if (pixels.Length == waffleTexture.Bytes.Length) pixels.CopyTo(waffleTexture.Bytes);
        waffleTexture.Apply();
    }

    private void FindCells(WorldItemData kind)
    {
        var cells = WaffleShape.CellsOf(waffleTexture.Bytes, waffleTexture.Width, waffleTexture.Height, Width, Height);
        if (waffleGridOverrideMap != null) waffleGridOverrideMap.AddCells(kind, cells);
        wholeWaffle.SetCellDatas(cells);
        biteWaffle.SetCellDatas((bool[,])cells.Clone());
    }

    private void KeepOrDestroy(WorldItem source)
    {
        if (source.GetPropertyItem<PhysicsItem>() is not { } body || !LivingThingController.HasLivingThingInChildren(body))
        {
            Destroy(source.SceneObject);
            return;
        }
        doesContainLivingThing = true;
        if (source.GetPropertyItem<CritterController>() is { } critter) critter.ForceFrozenState();
        source.Transform.SetParent(Transform);
        source.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        if (Get<EdibleItem>() is { } edible) Destroy(edible);
        if (Get<LivingThingController>() == null) SceneObject.Add<LivingThingController>();
        if (Get<SandwichSliceItem>() is not { } slice) return;

        slice.SetSandwichInteractionsEnabled(false);
        slice.Enabled = false;
    }

    private void Finish()
    {
        if (Get<SandwichSliceItem>() is { } slice) slice.SetRadius(SmallestReach());
        Wear();
        GetBelow<ColorableItem>()?.SetDefaultColor(Color.Lerp(waffledItemColor, Color.White, Paler));
        OnFinishedCreatingWaffle?.Invoke(this);
        EscapeIfLoose();
    }

    private void Wear()
    {
        var body = Get<PhysicsItem>();
        body.AllColliders.RemoveAll(static c => c == null);
        body.AllColliders.AddRange(wholeWaffle.GetColliders().Concat(biteWaffle.GetColliders()).Except(body.AllColliders).ToArray());
        body.RecalculateCollidersSettingsChangeAndSendEvents();
        highlightModel.Refresh();
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        WorldItem.AddNameAffixes(this, [new AffixAndType(waffledItemName, NameAffixes.Name), new AffixAndType("Waffle", NameAffixes.Contents)]);
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(waffledItemColor, this);
        StateChanged();
    }

    /// <summary>From its middle to the nearer edge, of the two ways across.</summary>
    private float SmallestReach()
    {
        var cells = wholeWaffle.GetCellDatas();
        float across = 0f, up = 0f;
        for (int x = 0; x < Width; x++)
        {
            for (int y = 0; y < Height; y++)
            {
                if (!cells[x, y]) continue;

                across = MathF.Max(across, MathF.Abs(x - ((Width - 1) * 0.5f)) + 0.5f);
                up = MathF.Max(up, MathF.Abs(y - ((Height - 1) * 0.5f)) + 0.5f);
            }
        }
        return cellSize * MathF.Min(across, up);
    }

    // ---- copies ----

    /// <summary>Another one, without a new picture being taken.</summary>
    public WaffleItem Clone()
    {
        cloneContext = this;
        try
        {
            return WorldItem.CloneFromState().GetPropertyItem<WaffleItem>();
        }
        finally
        {
            cloneContext = null;
        }
    }

    private void CopyFrom(WaffleItem source)
    {
        (waffledItem, waffledItemName, waffledItemColor) = (source.waffledItem, source.waffledItemName, source.waffledItemColor);
        waffleTexture = source.waffleTexture.Duplicate();
        wholeWaffle.CopyFrom(source.wholeWaffle);
        biteWaffle.CopyFrom(source.biteWaffle);
        wholeWaffle.SetTexture(waffleTexture);
        biteWaffle.SetTexture(waffleTexture);
        Wear();
    }

    // ---- a living thing inside ----
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => EscapeIfLoose();

    private void EscapeIfLoose()
    {
        if (doesContainLivingThing && waffledItem != null && IsActive && livingThingEscapeRoutine is null && !attachItem.HasParent)
            livingThingEscapeRoutine = Start(Escape.Tremble(this, timeToShake, shakeAmount, () => Escape.Free(WorldItem, [waffledItem], poofEffectOnLivingThingEscape)));
    }
}

/// <summary>Cells that waffles of certain things have, whatever their pictures cover: the thin arm of a pair of glasses.</summary>
public class WaffleGridOverridesMap : Asset
{
    public class WaffleGridOverrideData
    {
        public WorldItemData associatedWID;

        /// <summary>Row after row, the lowest first, as the picture is seen.</summary>
        public bool[] waffleData = [];
    }

    [Authored] private List<WaffleGridOverrideData> overrideDatas = [];

    public void AddCells(WorldItemData kind, bool[,] cells)
    {
        if (overrideDatas.Find(d => d.associatedWID == kind) is not { } data) return;

        int width = cells.GetLength(0);
        for (int i = 0; i < data.waffleData.Length; i++)
            if (data.waffleData[i]) cells[width - 1 - (i % width), i / width] = true;
    }
}

/// <summary>Turns the item that it sits on into a waffle.</summary>
public class ConvertToWaffleItem : PropertyItem
{
    [Authored] private bool instant = true;

    protected override void OnStarted()
    {
        var waffle = ConvertToWaffle();
        if (waffle.Get<Body>() is { } body) body.IsKinematic = true;
    }

    public WaffleItem ConvertToWaffle()
    {
        var waffle = SpawnUtils.SpawnFromTemplate(Assets.Load<WaffleItem>("Items/Waffle"), Transform.Position, Transform.Rotation, Transform.Parent);
        var kind = WorldItem.Data;
        waffle.RenderItemToWaffle(WorldItem, instant);
        waffle.Get<ContentsItem>().SetContent(kind);
        return waffle;
    }
}

/// <summary>A waffle of something that never was in an iron.</summary>
public class WafflePrefabIniter : ComponentTemplateIniter<WaffleItem>
{
    [Authored] private WorldItem sourceItemPrefab;

    protected override void Init(WaffleItem copy) => copy.RenderItemToWaffle(SpawnUtils.SpawnFromTemplate(sourceItemPrefab), instant: true);
}

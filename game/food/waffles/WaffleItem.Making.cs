/*
 * Photographs an item, derives the cells from the picture, bakes the whole and the bitten shape
 * and then puts the result on as this waffle's colliders, name and colour. RenderItemToWaffle
 * drives one iterator either straight through or over several frames. In the slow case the waffle,
 * the source or the run itself may be outdated after any pause, so the steps check IsGone before
 * they go on. Clone takes another way: it instantiates the saved state and leaves the source in
 * cloneContext meanwhile, and CopyFrom takes over picture and shapes without baking.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

// How an item becomes its waffle, and a waffle another one.
public partial class WaffleItem
{
    private const int PictureSize = 512, PictureSizeOnWeakCards = 256;
    /// <summary>
    /// Share of white in the batter's default colour: a channel of 0.5 becomes 0.7, and one of 0
    /// becomes 0.4.
    /// </summary>
    private const float Paler = 0.4f;

    /// <summary>Leaves a little room around the picture, so that no edge of it is lost.</summary>
    private const float ShareOfPicture = 0.97f;

    /// <summary>The one that is being copied.</summary>
    private static (WaffleItem Source, object Waffled) cloneContext; // and what the copy's state holds of the thing that it was

    /// <summary>Weak cards have room for a single waffled photo: all show the newest.</summary>
    private static Material photoWaffleMaterial;

    private string waffledItemName;
    private Color waffledItemColor;
    private Texture waffleTexture;
    private bool isPhotoOnWeakCard;
    /// <summary>
    /// Number of the newest run. An older run sees that its own number differs and gives up.
    /// </summary>
    private int lastTurn;

    private static event Action<WorldItemState> OnWaffledPhoto;
    public event Action<WaffleItem> OnFinishedCreatingWaffle;

    /// <summary>Takes an item in, and becomes its waffle: at once, or within the next frames, also while this waffle sleeps.</summary>
    public Routine RenderItemToWaffle(WorldItem source, bool instant)
    {
        // Runs on the storage object, not on this one, so that it goes on while the waffle is
        // inactive. The routine is returned so that callers can wait for it.
        if (!instant) return QuillfenVRStorage.Instance.Start(RenderItemToWaffle_Async(source, instant: false));

        RunThrough(RenderItemToWaffle_Async(source, instant: true));
        return null;
    }

    /// <summary>A picture of both sides of an item. Give it back.</summary>
    public static RenderTarget GetWaffleTexture(WorldItem item) =>
        ItemPhotographer.Shoot(item, FenPlatformManager.IsPerformanceLevelBelowStandard ? PictureSizeOnWeakCards : PictureSize, withBack: true, ShareOfPicture,
            $"Trying to waffle {item.Name} but the physicsItem bounds are zeroed out. Probably no colliders or incorrectly set up PhysicsItem");

    /// <summary>A step in each frame, so that none is felt.</summary>
    private IEnumerator RenderItemToWaffle_Async(WorldItem source, bool instant)
    {
        RenderTarget picture = null;
        int turn = ++lastTurn;
        bool isDone = false;
        try
        {
            // Has to come first: it records the source while that is still active and whole, and
            // fills the contents from which TakePicture names the texture.
            Remember(source);
            picture = GetWaffleTexture(source);
            source.SceneObject.SetActive(false);
            if (instant)
            {
                picture.Read();
                // A copy, because the picture itself is given back at the end.
                TakePicture(picture.Width, picture.Height, picture.Bytes.ToArray());
            }
            else
            {
                // The slow way lets the graphics card answer in its own time instead of halting
                // the frame for it.
                var request = AsyncGPUReadback.Request(picture);
                while (!request.done) yield return null;
                if (IsGone(source, turn)) yield break;

                TakePicture(picture.Width, picture.Height, request.GetData());
            }
            yield return null;
            if (IsGone(source, turn)) yield break;

            if (!instant || wholeWaffle.GetCellDatas() == null) FindCells(source.Data); // ready-made ones look like those from the iron
            KeepHabits(source);
            foreach (var shape in (VoxelWaffler[])[wholeWaffle, biteWaffle])
            {
                if (isPhotoOnWeakCard) shape.SetMaterialOverride(photoWaffleMaterial);
                // Before Voxelize, which puts this picture on the material and, for a shape
                // without fitting cells, reads them from it.
                shape.SetTexture(waffleTexture);
                yield return shape.Voxelize(makeBiteMesh: shape == biteWaffle, instant);
                if (IsGone(source, turn)) yield break;
            }
            KeepOrDestroy(source);
            // Set only once the source's fate is settled, so that the block below leaves it alone.
            isDone = true;
        }
        finally
        {
            if (picture is not null) RenderTarget.GiveBack(picture);
            // Two ways to fail. If run 2 began while run 1 waited, run 1 destroys only its own
            // source, since the waffle now belongs to run 2. In other cases the waffle goes and
            // the source returns.
            if (!isDone && this != null && turn != lastTurn) Destroy(source.SceneObject);
            else if (!isDone) GiveBack(source);
        }
        // Out of reach for a run that broke off, as yield break leaves after the finally block.
        Finish();
    }

    /// <summary>What has not become a waffle is what it was.</summary>
    private void GiveBack(WorldItem source)
    {
        if (this != null) Destroy(SceneObject);
        source.PutIntoWorld();
    }

    /// <summary>A game may be loaded meanwhile, in which this is the waffle of something else.</summary>
    private bool IsGone(WorldItem source, int turn) => this == null || source == null || turn != lastTurn;

    private void Remember(WorldItem source)
    {
        waffledItem = source;
        contentsItem.AddContent(source.Data);
        if (source.GetPropertyItem<ContentsItem>() is { } contents) contentsItem.AddContents(contents.GetContentsRecursive());
        waffledItemState = source.BuildWorldItemState(representsInstance: true);
        foreach (var photo in source.AllBelow<CameraPicture>())
            if (photo.PictureTexture is { } picture) picture.IsShared = true; // the photo goes, what it shows is kept in its state
        (waffledItemName, waffledItemColor) = (source.ItemName, source.OverallColor);
        // Adds to the flag and never clears it.
        doesContainHotdogWithSpecialSauces |= HotdogCondimentController.HasMintAndOil(source);
    }

    private void TakePicture(int width, int height, byte[] pixels)
    {
        // The waffle owns its texture, so the one from an earlier run is destroyed here. This is
        // why copies need a duplicate.
        if (waffleTexture is not null) DestroyNow(waffleTexture);
        waffleTexture = new Texture(width, height, pixels) { Name = $"{Name} contents: {contentsItem.Contents[0].Name}", Wrap = TextureWrap.Clamp };
    }

    private void FindCells(WorldItemData kind)
    {
        var cells = WaffleShape.CellsOf(waffleTexture.Bytes, waffleTexture.Width, waffleTexture.Height, Width, Height);
        if (waffleGridOverrideMap != null) waffleGridOverrideMap.AddCells(kind, cells);
        wholeWaffle.SetCellDatas(cells);
        // A grid of its own: Voxelize clears the upper half of the bitten shape in place, and
        // would cut the whole waffle as well if they shared one.
        biteWaffle.SetCellDatas((bool[,])cells.Clone());
    }

    /// <summary>What one could do with the thing, one can do with its waffle.</summary>
    private void KeepHabits(WorldItem source)
    {
        bool isCartridge = gameCartridgeWIDCollection != null && gameCartridgeWIDCollection.Contains(source.Data, topLevelSearch: true);
        // One attach point that allows one of the listed relations is enough.
        bool hasToDoWithGlasses = source.GetPropertyItem<AttachItem>() is { } hanging
            && hanging.AttachPoints.Exists(p => Array.Exists(glassesAttachRelations, p.HasAllowedRelation));
        ShowHabits(isCartridge, hasToDoWithGlasses);
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard || source.GetPropertyItem<CameraPicture>() == null) return;

        isPhotoOnWeakCard = true;
        if (photoWaffleMaterial == null) photoWaffleMaterial = new Material(wholeWaffle.MeshRenderer.SharedMaterial);
        // Raised before this waffle subscribes, so only the earlier ones hear it. They wear the
        // same material, which is about to show the new photo, and so take over its state to
        // match.
        OnWaffledPhoto?.Invoke(waffledItemState);
        OnWaffledPhoto += Waffle_OnWaffledPhoto;
    }

    private void ShowHabits(bool isCartridge, bool hasToDoWithGlasses)
    {
        if (gameCartridgeAttachPoint != null) gameCartridgeAttachPoint.SceneObject.SetActive(isCartridge);
        foreach (var point in glassesAttachPoints) point.SceneObject.SetActive(hasToDoWithGlasses);
    }

    private void Waffle_OnWaffledPhoto(WorldItemState newest)
    {
        waffledItemState = newest;
        StateChanged();
    }

    private void KeepOrDestroy(WorldItem source)
    {
        // Without a PhysicsItem, or with nothing alive in it, the source is no longer needed.
        // Something living is kept inside the waffle instead.
        if (source.GetPropertyItem<PhysicsItem>() is not { } body || !LivingThingController.HasLivingThingInChildren(body))
        {
            Destroy(source.SceneObject);
            return;
        }
        doesContainLivingThing = true;
        if (source.GetPropertyItem<CritterController>() is { } critter) critter.ForceFrozenState();
        source.ShutUpIn(WorldItem);
        source.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        // A waffle with something living in it cannot be eaten, nor used as a sandwich slice.
        if (Get<EdibleItem>() is { } edible) Destroy(edible);
        if (Get<LivingThingController>() == null) SceneObject.Add<LivingThingController>();
        if (Get<SandwichSliceItem>() is not { } slice) return;

        slice.SetSandwichInteractionsEnabled(false);
        slice.Enabled = false;
    }

    private void Finish()
    {
        // Needs the baked cells, so it cannot happen before both shapes are done.
        if (Get<SandwichSliceItem>() is { } slice) slice.SetRadius(SmallestReach());
        Wear();
        if (GetBelow<ColorableItem>() is { } batter)
        {
            // Wear has just set a new default colour. It is applied first, and doneness is shown
            // on top of it.
            batter.ChangeColor(batter.DefaultColor);
            WorldItem.GetPropertyItem<CookableItem>()?.ShowDoneness();
        }
        // one from a saved game was bitten before it had its shape
        if (Get<EdibleItem>() is { NumberOfBitesTaken: > 0 } food && food) food.ForceNumBitesTaken(food.NumberOfBitesTaken);
        // Listeners get the waffle with its colliders, name and colour in place.
        OnFinishedCreatingWaffle?.Invoke(this);
        EscapeIfLoose();
    }

    private void Wear()
    {
        var body = Get<PhysicsItem>();
        // Baking anew destroys the shapes' earlier colliders, which would stay in the list as dead
        // entries.
        body.AllColliders.RemoveAll(static c => c == null);
        // Except keeps out those already listed, and ToArray ends the query before the list that
        // it reads begins to grow.
        body.AllColliders.AddRange(wholeWaffle.GetColliders().Concat(biteWaffle.GetColliders()).Except(body.AllColliders).ToArray());
        body.RecalculateCollidersSettingsChangeAndSendEvents();
        highlightModel.Refresh();
        // Taken off before being added again, here and for the colour, so that wearing twice
        // leaves no second entry.
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        WorldItem.AddNameAffixes(this, [new AffixAndType(waffledItemName, NameAffixes.Name), new AffixAndType("Waffle", NameAffixes.Contents)]);
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(waffledItemColor, this);
        GetBelow<ColorableItem>()?.SetDefaultColor(Color.Lerp(waffledItemColor, Color.White, Paler));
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

                // Measured to the outer edge of the cell: with a Width of 12, column 0 gives 5.5 +
                // 0.5 = 6 cells, and columns 5 and 6 give 1.
                across = MathF.Max(across, MathF.Abs(x - ((Width - 1) * 0.5f)) + 0.5f);
                up = MathF.Max(up, MathF.Abs(y - ((Height - 1) * 0.5f)) + 0.5f);
            }
        }
        // In metres. A grid without any cell gives 0.
        return cellSize * MathF.Min(across, up);
    }

    // ---- copies ----

    /// <summary>Another one, without a new picture being taken.</summary>
    public WaffleItem Clone()
    {
        var state = WorldItem.BuildWorldItemState(representsInstance: true).Copy();
        cloneContext = (this, state.GetPropertyStateValueByKey(typeof(WaffleItem).FullName, nameof(waffledItemState)));
        try
        {
            return state.InstantiateItemFromSerializedInfo().GetPropertyItem<WaffleItem>();
        }
        finally
        {
            // Cleared even when instantiating fails, so that no later item finds a source that is
            // not its own.
            cloneContext = default;
        }
    }

    private void CopyFrom(WaffleItem source)
    {
        (waffledItem, waffledItemName, waffledItemColor) = (source.waffledItem, source.waffledItemName, source.waffledItemColor);
        // Each waffle destroys its own texture when it gets a new one, so sharing would leave the
        // other without a picture.
        waffleTexture = source.waffleTexture.Duplicate();
        wholeWaffle.CopyFrom(source.wholeWaffle);
        biteWaffle.CopyFrom(source.biteWaffle);
        wholeWaffle.SetTexture(waffleTexture);
        biteWaffle.SetTexture(waffleTexture);
        // Read from what the source has switched on, as the thing it was made from may be gone.
        ShowHabits(source.gameCartridgeAttachPoint is { SceneObject.ActiveSelf: true }, Array.Exists(source.glassesAttachPoints, static p => p.SceneObject.ActiveSelf));
        // Only Wear, not Finish: this raises no OnFinishedCreatingWaffle and does not repaint the
        // batter.
        Wear();
    }
}

/*
 * Dresses an item in knitted materials and undoes that when the behaviour is destroyed. The first
 * OnEnabled calls Knitify, which gives attached items a KnitItem of their own, puts on the dress,
 * and sets highlight, surface, name and colour. SetKnitColor then carries the colour down through
 * the children. Events pass the wool on to broken pieces and refilled attach points, and renew it
 * after cooking. Whether stitches is null tells if the item is dressed.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Makes any item look and feel as if it were knitted, with all that hangs on it. Without this behaviour it is itself again.</summary>
public class KnitItem : PropertyItem
{
    private const string SettingsPath = "KnitSettings", Affix = "Knitted";
    private static readonly PropertyName KnitColorName = "_KnitColor";

    [Authored, SaveAndLoad] private Color knitColor = Color.White;

    /// <summary>
    /// One block reused for each renderer; Dye fills it afresh each time.
    /// </summary>
    private readonly PropertyBlock yarn = new();
    private ItemDress stitches;
    /// <summary>
    /// The highlight from before knitting, for Deknitify to put back.
    /// </summary>
    private Material preKnitGrabHighlightOverrideMaterial;

    public Color KnitColor => knitColor;

    public static KnitSettings GetKnitSettings() => Assets.Load<KnitSettings>(SettingsPath);
    /// <summary>
    /// Handed to the dress as its rule for swapping materials; an empty slot stays empty.
    /// </summary>
    public static Material GetKnittedVersionOfMaterial(Material source) => source == null ? null : GetKnitSettings().Knit(source);

    // ---- life ----
    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        if (TryGet(out ShrubItem shrub)) DestroyNow(shrub); // it can't be both
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Only the first time. Disabling leaves the dress on, so enabling again just renews the
        // subscriptions.
        if (stitches is null) Knitify();
        if (TryGet(out BreakableItem breakable)) breakable.OnBreakAndSpawnItems += Breakable_OnBreakAndSpawnItems;
        if (TryGet(out CookableItem cookable))
        {
            cookable.OnCooked += Cookable_OnChanged;
            cookable.OnBurned += Cookable_OnChanged;
        }
        foreach (var point in Points) point.OnRefillStarted += Point_OnRefillStarted;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (TryGet(out BreakableItem breakable)) breakable.OnBreakAndSpawnItems -= Breakable_OnBreakAndSpawnItems;
        if (TryGet(out CookableItem cookable))
        {
            cookable.OnCooked -= Cookable_OnChanged;
            cookable.OnBurned -= Cookable_OnChanged;
        }
        foreach (var point in Points) point.OnRefillStarted -= Point_OnRefillStarted;
    }

    protected override void OnDestroyed()
    {
        // Skipped if nothing was put on, or if the whole object is going, when there is no look
        // left to restore.
        if (stitches is not null && !PlantableItem.IsGoing(SceneObject)) Deknitify();
        base.OnDestroyed();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The loaded colour is so far only in the field; this brings it to the renderers, the
        // override and the children.
        SetKnitColor(knitColor);
    }

    private IReadOnlyList<AttachPoint> Points => TryGet(out AttachItem attachItem) ? attachItem.AttachPoints : [];

    /// <summary>What was hung on wool, or dyed by itself, is still so the next day.</summary>
    private IEnumerable<PhysicsItem> Children =>
        TryGet(out PhysicsItem item) ? item.PhysicsItemChildren.ToArray().Where(c => !WorldItem.IsGettingBack(c.WorldItem)) : [];

    // ---- into wool ----
    public void Knitify()
    {
        var settings = GetKnitSettings();
        // Deknitify unlocks it again.
        if (TryGet(out BookController book)) book.SetLocked(true);
        // In a book only children that can be stowed in the inventory are knitted, elsewhere all
        // of them. Those already knitted are passed over, and each new one sees to its own
        // children.
        foreach (var child in Children)
            if ((book == null || StowableItem.GetStowBehaviour(child.WorldItem) == StowBehaviour.InventoryItem)
                && !child.TryGet(out KnitItem _))
            {
                child.Add<KnitItem>().AwakeIfNeeded(); // what is hidden in a box is saved so, too
            }

        if (stitches is null)
        {
            stitches = new ItemDress(this, GetKnittedVersionOfMaterial);
            // Subscribed before PutOn, so that the first renderers are dyed as well.
            stitches.OnPutOn += Dye;
            stitches.PutOn();
        }
        else stitches.Mend();
        if (GrabbableItem != null)
        {
            if (GrabbableItem.HighlightModel != null) GrabbableItem.HighlightModel.Refresh();
            // Knitify can run again, as after cooking. Without this test the second run would
            // store the knitted highlight as the one to go back to.
            if (GrabbableItem.GrabHighlightOverrideMaterial != settings.HighlightOverrideMaterial)
                preKnitGrabHighlightOverrideMaterial = GrabbableItem.GrabHighlightOverrideMaterial;
            GrabbableItem.SetGrabHighlightOverrideMaterial(settings.HighlightOverrideMaterial);
        }
        // Removing first leaves a single override, however often this runs.
        WorldItem.RemoveOverrideSurfaceTypeData(this);
        WorldItem.AddOverrideSurfaceTypeData(settings.ClothSurfaceTypeData, this);
        WorldItem.SetNameAffix(new AffixAndType(Affix, NameAffixes.Knitted), this);
        // Last, because it needs the dress and the children's KnitItems made above. It replaces
        // the colour of children that were already knitted.
        SetKnitColor(knitColor);
    }

    /// <summary>Each thing has a colour of its own, also where things share their materials.</summary>
    public void SetKnitColor(Color color)
    {
        WorldItem.RemoveOverrideColor(this);
        knitColor = color;
        // Dye reads the field, so that had to be set first. Without a dress nothing is painted
        // yet, and OnPutOn does it later.
        foreach (var renderer in stitches?.Renderers ?? []) Dye(renderer); // what is hidden in a box becomes wool when it comes out
        // White is the neutral case and leaves the item without an override.
        if (color != Color.White) WorldItem.AddOverrideColor(color, this);
        foreach (var child in Children)
            if (child.TryGet(out KnitItem knit)) knit.SetKnitColor(color);
        StateChanged();
    }

    private void Dye(Renderer renderer)
    {
        // Fetching the renderer's present values first keeps its other properties; writing a fresh
        // block would replace them.
        renderer.GetPropertyBlock(yarn);
        yarn.SetColor(KnitColorName, knitColor);
        renderer.SetPropertyBlock(yarn);
    }

    // ---- and back ----
    public void Deknitify()
    {
        // Without the manager nothing is undone, and stitches stays set.
        if (!MeshProcessManager.Instance) return;

        // Needs a dress: the caller has to check that stitches isn't null, as OnDestroyed does.
        stitches.TakeOff();
        // Null again, so that a later Knitify builds a new dress instead of mending this one.
        stitches = null;
        if (TryGet(out BookController book)) book.SetLocked(false);
        if (GrabbableItem != null)
        {
            if (GrabbableItem.HighlightModel != null) GrabbableItem.HighlightModel.Refresh();
            GrabbableItem.SetGrabHighlightOverrideMaterial(preKnitGrabHighlightOverrideMaterial);
        }
        // These were registered under this behaviour, so only its own entries go. Children keep
        // their KnitItem.
        WorldItem.RemoveOverrideColor(this);
        WorldItem.RemoveOverrideSurfaceTypeData(this);
        WorldItem.RemoveNameAffixes(this);
    }

    // ---- what becomes of its parts ----
    private void Breakable_OnBreakAndSpawnItems(BreakableItem breakable, SceneObject[] pieces)
    {
        // Inactive items in the pieces are included. A piece that is already knitted keeps its
        // colour, the others take this one's.
        foreach (var piece in pieces)
            foreach (var item in piece.AllBelow<WorldItem>(includeInactive: true))
                if (!item.TryGet(out KnitItem _)) item.Add<KnitItem>().SetKnitColor(knitColor);
    }

    /// <summary>
    /// Runs with the dress already on, so it takes the mending branch.
    /// </summary>
    private void Cookable_OnChanged(CookableItem food) => Knitify();

    private void Point_OnRefillStarted(AttachPoint point, Attachment attachment)
    {
        // A refilled child is a new item, which Knitify hasn't seen.
        if (!attachment.ChildItem.TryGet(out KnitItem _)) attachment.ChildItem.Add<KnitItem>();
    }
}

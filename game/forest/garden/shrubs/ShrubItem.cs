/*
 * Gives an item leaves, a plant component, flowers and a name affix, and takes them away when the
 * component is destroyed. OnEnabled normally runs ShrubifyAsync to its end at once;
 * ShrubMakerController instead steps through it over several frames. OnDestroyed calls Deshrubify,
 * so destroying the component is the way back, and living things do that to themselves after
 * shaking. Bites renew leaves and flowers, and broken pieces become shrubs in turn. LoadResources
 * must have run before anything reads the settings, which all shrubs share.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Turns any item into a shrub of the same shape, with small flowers on it. Without this behaviour the item is itself again.</summary>
/// <remarks>Living things shake their leaves off. Beside it: Leaves (how it looks), Flowers.</remarks>
public partial class ShrubItem : PropertyItem, IPlantStylable
{
    private const string ShrubSettingsPath = "ShrubSettings", Affix = "Shrubbed";
    private const float SecondsToShake = 1.5f, ShakeReach = 0.01f;

    private static ShrubSettings shrubSettings;

    private PlantableItem plant;
    /// <summary>
    /// Kept so that Deshrubify can remove the very request that Prepare added.
    /// </summary>
    private LensRequest<bool> hasShrubPancakeSplatRequest;
    private Material preShrubGrabHighlightOverrideMaterial;
    /// <summary>
    /// True from the end of ShrubifyAsync to the end of Deshrubify, so a clipping that was broken
    /// off still counts as not done.
    /// </summary>
    private bool itemShrubbed;

    /// <summary>Off, somebody else runs <see cref="ShrubifyAsync"/>, in their own time.</summary>
    public bool ShrubifyOnEnable { get; set; } = true;

    private bool IsLiving => LivingThingController.IsLivingThing(WorldItem);

    public static void LoadResources() => shrubSettings = Assets.Load<ShrubSettings>(ShrubSettingsPath);

    // ---- life ----
    protected override void FlexibleAwake()
    {
        LoadResources();
        if (TryGet(out KnitItem knit)) DestroyNow(knit); // it can't be both
    }

    protected override void OnStarted()
    {
        Leaves.Mend(); // a cupcake has put on its paper cup again
        if (GrabbableItem == null) return;

        // The item's own material is kept before it is replaced; Deshrubify puts it back.
        preShrubGrabHighlightOverrideMaterial = GrabbableItem.GrabHighlightOverrideMaterial;
        GrabbableItem.SetGrabHighlightOverrideMaterial(shrubSettings.HighlightOverrideMaterial);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (TryGet(out EdibleItem edible)) edible.OnBiteTaken += Edible_OnBiteTaken;
        if (TryGet(out BreakableItem breakable)) breakable.OnBreakAndSpawnItems += Breakable_OnBreakAndSpawnItems;
        // A living thing on a parent keeps its leaves until it is let go; without one it begins to
        // shake now. Other items register here because a later enabling doesn't run Prepare again.
        if (!IsLiving)
        {
            if (TryGet(out PlantableItem known)) known.RegisterStylable(this);
        }
        else if (TryGet(out AttachItem attachItem) && attachItem.HasParent) attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        else Start(ShakeOffAsync());

        // On a shrub maker the machine decides when to clip: it runs ShrubifyAsync itself, or
        // calls ShrubifyIfNeeded when it is enabled.
        bool isMakers = TryGet(out AttachItem hangs) && hangs.HasParent && hangs.ParentItem.TryGet(out ShrubMakerController _);
        if (ShrubifyOnEnable && !isMakers) ShrubifyIfNeeded();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (TryGet(out EdibleItem edible)) edible.OnBiteTaken -= Edible_OnBiteTaken;
        if (TryGet(out BreakableItem breakable)) breakable.OnBreakAndSpawnItems -= Breakable_OnBreakAndSpawnItems;
        if (TryGet(out AttachItem attachItem)) attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        if (TryGet(out PlantableItem known)) known.UnregisterStylabe(this);
    }

    protected override void OnDestroyed()
    {
        if (itemShrubbed && !PlantableItem.IsGoing(SceneObject)) Deshrubify();
        base.OnDestroyed();
    }

    /// <summary>
    /// Steps through without waiting and ignores what is yielded, so a nested enumerator would not
    /// run. That is why ShrubifyAsync calls Flowerize directly when it is immediate.
    /// </summary>
    private static void RunNow(IEnumerator steps)
    {
        while (steps.MoveNext()) { }
    }

    // ---- into a shrub ----

    internal void ShrubifyIfNeeded()
    {
        if (!itemShrubbed) RunNow(ShrubifyAsync(immediate: true));
    }

    /// <summary>A step a frame, or all at once. One that was broken off begins anew.</summary>
    public IEnumerator ShrubifyAsync(bool immediate)
    {
        // Clears what an unfinished run may have left, so that the steps below start from a bare
        // item.
        Undress();
        Prepare();
        if (!immediate) yield return null;

        Leaves.PutOnSkinned();
        if (!immediate) yield return null;

        Leaves.PutOnMeshes();
        if (!immediate) yield return null;

        Leaves.PutOnDetailLevels();
        // Living things get leaves but no flowers. For others this step is left out once flowering
        // has begun before.
        if (!beenFlowerized && !IsLiving)
        {
            if (immediate) Flowerize();
            else yield return FlowerizeAsync(immediate: false);
        }
        WorldItem.SetNameAffix(new AffixAndType(Affix, NameAffixes.Shrubbed), this);
        // Set last, so that ShrubifyIfNeeded repeats the whole run if it stopped anywhere above.
        itemShrubbed = true;
    }

    private void Prepare()
    {
        if (TryGet(out PancakeItem pancake)) pancake.GrowImpactZoneLens.AddRequest(hasShrubPancakeSplatRequest ??= new(this, false, "Has ShrubItem"));
        if (TryGet(out CookableItem cookable)) Destroy(cookable);
        // A book is locked, and what hangs on it is left alone.
        if (TryGet(out BookController book)) book.SetLocked(true);
        else ShrubifyChildren();

        plant = Get<PlantableItem>() ?? Add<PlantableItem>();
        SetSandwichEnabled(false);
        plant.SetWeedKillerData(shrubSettings.WeedKillerData);
        plant.RegisterStylable(this);
        // Its own override is removed first, in case an earlier run added one. The colorable reads
        // OverallColor only after the new one is in place.
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(shrubSettings.ShrubColor, this);
        if (TryGet(out ColorableItem colorable)) colorable.ChangeColor(WorldItem.OverallColor);
    }

    /// <summary>What hung on a shrub of an earlier day is still as it was: a blossom in a pot.</summary>
    private void ShrubifyChildren()
    {
        if (!TryGet(out PhysicsItem physicsItem)) return;

        // Works on a copy, as the children are changed on the way. Each new shrub goes through
        // Prepare too, and so reaches its own children.
        foreach (var child in physicsItem.PhysicsItemChildren.ToArray())
            if (!child.TryGet(out ShrubItem _) && !WorldItem.IsGettingBack(child.WorldItem) && StowableItem.GetStowBehaviour(child.WorldItem) == StowBehaviour.InventoryItem) child.Add<ShrubItem>().AwakeIfNeeded();
    }

    /// <summary>
    /// An item can be a sandwich, a slice or neither. Prepare passes false, Deshrubify true.
    /// </summary>
    private void SetSandwichEnabled(bool isEnabled)
    {
        if (TryGet(out SandwichItem sandwich))
        {
            sandwich.SetSandwichInteractionsEnabled(isEnabled);
            sandwich.Enabled = isEnabled;
        }
        if (!TryGet(out SandwichSliceItem slice)) return;

        slice.SetSandwichInteractionsEnabled(isEnabled);
        slice.Enabled = isEnabled;
    }

    // ---- and back ----
    public void Deshrubify()
    {
        // Without the manager, the world item or a highlight model nothing is undone, and
        // itemShrubbed stays as it is.
        if (!MeshProcessManager.Instance || WorldItem == null || GrabbableItem is not { HighlightModel: { } highlight }) return;

        WorldItem.RemoveOverrideColor(this);
        if (TryGet(out ColorableItem colorable)) colorable.ChangeColor(WorldItem.OverallColor);
        Undress();
        if (TryGet(out PhysicsItem physicsItem))
        {
            // Destroying a child's component leads to its own Deshrubify, so the change runs on
            // down the tree.
            foreach (var child in physicsItem.PhysicsItemChildren)
                if (child.TryGet(out ShrubItem shrub)) Destroy(shrub);
        }
        if (plant)
        {
            // Flowers go before the plant, because DropFlowers finds their highlight through it.
            DropFlowers();
            Destroy(plant);
        }
        if (hasShrubPancakeSplatRequest is not null && TryGet(out PancakeItem pancake)) pancake.GrowImpactZoneLens.RemoveRequest(hasShrubPancakeSplatRequest);
        SetSandwichEnabled(true);
        if (TryGet(out BookController book)) book.SetLocked(false);

        GrabbableItem.SetGrabHighlightOverrideMaterial(preShrubGrabHighlightOverrideMaterial);
        highlight.Refresh();
        physicsItem?.RemoveMissingColliders(recalculate: true);
        WorldItem.RemoveNameAffixes(this);
        itemShrubbed = false;
    }

    // ---- what becomes of its parts ----
    private void Edible_OnBiteTaken(EdibleItem edible, MouthController mouth)
    {
        // After the last bite there is nothing left to dress. Otherwise flowers are placed anew on
        // the meshes that are still active, and those already made are used again.
        if (edible.NumOfBitesRemaining == 0) return;

        Leaves.Mend();
        Flowerize();
    }

    private void Breakable_OnBreakAndSpawnItems(BreakableItem breakable, SceneObject[] pieces)
    {
        foreach (var piece in pieces)
        {
            // One piece may hold several items, inactive ones too. Each that isn't a shrub yet
            // becomes one, and takes this plant's flower style if it has a plant.
            foreach (var item in piece.AllBelow<WorldItem>(includeInactive: true))
            {
                if (item.TryGet(out ShrubItem _)) continue;

                item.Add<ShrubItem>();
                if (plant && item.TryGet(out PlantableItem itsPlant)) itsPlant.SetStyle(plant.StyleIndex);
            }
        }
    }

    // ---- living things ----
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        // Unsubscribes itself, so that being let go again doesn't start a second shaking.
        item.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        Start(ShakeOffAsync());
    }

    private IEnumerator ShakeOffAsync()
    {
        // The random delay keeps several living things from shaking in step.
        yield return Wait.Seconds(SharedRandom.Range(0.1f, 1f));

        for (float elapsed = 0f; elapsed < SecondsToShake && plant; elapsed += Time.Delta)
        {
            // The steps add up from frame to frame, and each may be longer than the last: at 0.75
            // of 1.5 seconds and scale 1, up to 0.005. Afterwards the root goes back to zero.
            plant.GrowthRoot.LocalPosition += SharedRandom.InsideSphere * (ShakeReach * Transform.WorldScale.x * elapsed / SecondsToShake);
            yield return null;
        }
        if (plant) plant.GrowthRoot.LocalPosition = Vector3.Zero;
        if (shrubSettings.PoofOnLivingThingEscaping is { } poof) OneShotEffectManager.Instance?.PlayEffect(poof, Transform.Position);
        // Ends in OnDestroyed, which takes off the leaves.
        Destroy(this);
    }
}

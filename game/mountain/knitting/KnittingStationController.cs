/*
 * Keeps count of how far the thing on the plate, or a garment when the plate is empty, has been
 * knitted. Attaching, detaching, a bite or enabling leads to SetUpKnitting, which picks the
 * pattern, resets tonesComplete and shows the row and the hologram. FinishTone then adds one tone
 * at a time. For a thing on the plate, UpdateKnitPreview lowers the clip height and turns the
 * holder, until progress reaches 1 and Complete makes the item a KnitItem.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Turns whatever is put on it into wool, tone by tone, as the tips of two needles touch.</summary>
/// <remarks>Here: the thing, and how far it is knitted. Beside it: Pattern (the row of tones), Needles, Colour, Garment, Practice.</remarks>
public partial class KnittingStationController : Component
{
    private const float PulseScale = 1.05f, NothingHidden = 1000f;
    private static readonly PropertyName HeightClip = "_HeightClip", HologramColor = "_HologramColor", Fade = "_Fade", KnitColor = "_KnitColor";

    // Set in the template.
    [Authored] private WorldItem worldItem;

    /// <summary>Turns as the thing is knitted.</summary>
    [Authored] private AttachPoint knitItemAttachPoint;

    /// <summary>Seconds from one tone to the next.</summary>
    [Authored] private float scaleTweenTime = 0.15f;

    /// <summary>Shows on the thing what it will be like, from the top down to where it is done.</summary>
    [Authored] private Replica replica;
    [Authored] private Transform replicaOrigin;
    [Authored] private Shader glassShader;
    [Authored] private Color hologramColor = new(0f, 0f, 1f, 1f);
    [Authored] private float hologramFade = 40f;
    [Authored] private SoundClip knitCompleteSound, knitProgressSound;
    [Authored] private float knitProgressPitchMin = 1f, knitProgressPitchMax = 1.5f;
    [Authored] private SpriteRenderer spriteRenderer;

    /// <summary>Where the plate can be raised.</summary>
    [Authored] private GrabbableSlider heightSlider;

    /// <summary>
    /// The glass materials of the present hologram, kept so that UpdateKnitPreview can move the
    /// clip height in each. ShowHologram refills the list and CancelKnitting empties it.
    /// </summary>
    private readonly List<Material> replicaMats = [];
    private int tonesComplete;
    private EdibleItem watchedFood;

    private AttachItem Item => knitItemAttachPoint.FirstAttachedItem;
    /// <summary>
    /// Also true with an empty plate, where a garment is being knitted. A thing that is a KnitItem
    /// already has nothing left to do.
    /// </summary>
    private bool IsKnitting => (Item is not { } item || !item.TryGet(out KnitItem _)) && tonesComplete < pattern.Length;
    public float GetProgress => pattern.Length == 0 ? 0f : (float)tonesComplete / pattern.Length;

    protected override void OnCreated()
    {
        // The pools must be there before OnEnabled, whose SetUpKnitting fetches tones from them.
        CreatePools();
        replica.SetMeshProcessor(static mesh => MeshProcessManager.Instance.GetProcessedMesh(MeshProcessType.SmoothShade, mesh));
        DyeStation();
    }

    protected override void OnEnabled()
    {
        knitItemAttachPoint.OnChildAttached += Item_OnAttached;
        knitItemAttachPoint.OnChildDetached += Item_OnDetached;
        colorDial.OnSnapIndexSelected += ColorDial_OnSnapIndexSelected;
        if (heightSlider != null) heightSlider.OnAxisValueChanged += HeightSlider_OnAxisValueChanged;
        EnableNeedles();
        // The attach event tells only of things that come later, so one that hangs there already
        // is watched from here.
        if (Item is { } item) Watch(item);
        SetUpKnitting(isBack: true);
    }

    protected override void OnDisabled()
    {
        knitItemAttachPoint.OnChildAttached -= Item_OnAttached;
        knitItemAttachPoint.OnChildDetached -= Item_OnDetached;
        colorDial.OnSnapIndexSelected -= ColorDial_OnSnapIndexSelected;
        if (heightSlider != null) heightSlider.OnAxisValueChanged -= HeightSlider_OnAxisValueChanged;
        Watch(null);
        CancelKnitting();
        UnravelGarment();
        DisableNeedles();
    }

    protected override void OnLateFrame()
    {
        if (replica.HasContent) replica.SyncWithOriginal();
    }

    // ---- the thing ----
    private void Item_OnAttached(AttachPoint point, Attachment attachment)
    {
        Watch(attachment.ChildItem);
        UnravelGarment();
        SetUpKnitting(isBack: point.AttachItem.IsBeingRestored);
    }

    private void Item_OnDetached(AttachPoint point, Attachment attachment)
    {
        Watch(null);
        CancelKnitting();
        // The item comes from the attachment, because the plate may no longer name it as its own.
        StopPulse(attachment.ChildItem);
        SetUpKnitting();
    }

    /// <summary>A bite changes what there is to knit.</summary>
    private void Watch(AttachItem item)
    {
        // The old food is let go first, so that one food at most is listened to. Null, or an item
        // without EdibleItem, just ends the watch.
        if (watchedFood is not null) watchedFood.OnPropertyStateChanged -= Food_OnPropertyStateChanged;
        watchedFood = item == null ? null : item.Get<EdibleItem>();
        if (watchedFood is not null) watchedFood.OnPropertyStateChanged += Food_OnPropertyStateChanged;
    }

    private void Food_OnPropertyStateChanged(PropertyItem food)
    {
        CancelKnitting();
        StopPulse(Item);
        SetUpKnitting();
    }

    private static void StopPulse(AttachItem item)
    {
        if (!item || item.IsBeingDestroyed) return;

        // A pulse cut off midway would leave the item slightly too large, so its scale is put back
        // as well.
        item.Transform.StopTweens();
        item.Transform.LocalScale = Vector3.One;
    }

    /// <summary>Begins anew with whatever hangs there.</summary>
    /// <param name="isBack">It hung there before: what is knitted has been counted.</param>
    private void SetUpKnitting(bool isBack = false)
    {
        var item = Item;
        (pattern, tonesComplete) = (item == null ? GarmentPattern : PatternOf(item.PhysicsItem), 0);
        spriteRenderer.Sprite = (item == null ? garmentPrefab.WorldItem : item.WorldItem).Data.ItemIcon;
        if (item != null && item.TryGet(out ShrubItem shrub)) DestroyNow(shrub);
        if (item != null && item.TryGet(out KnitItem _)) tonesComplete = pattern.Length;
        else if (item != null) ShowHologram(item);
        ShowPattern();
        // A finished thing that was here before is left out, or Complete would report it again.
        // One newly put on does go through Complete, takes the chosen colour and makes no sound.
        if (item != null && !(isBack && GetProgress >= 1f)) UpdateKnitPreview(hasJustAttached: true);
        RefreshYarnVisibility();
    }

    private void ShowHologram(AttachItem item)
    {
        replica.CopyFrom(replicaOrigin, item.Transform);
        replicaMats.Clear();
        foreach (var renderer in replica.CorePivot.AllBelow<Renderer>(includeInactive: true))
            renderer.SharedMaterials = Array.ConvertAll(renderer.SharedMaterials is { Length: > 0 } worn ? worn : [Material.Plain], MakeHologram);
    }

    private Material MakeHologram(Material source)
    {
        var glass = new Material(KnitItem.GetKnittedVersionOfMaterial(source ?? Material.Plain)) { Shader = glassShader };
        glass.SetFloat(HeightClip, NothingHidden);
        glass.SetColor(HologramColor, hologramColor);
        glass.SetFloat(Fade, hologramFade);
        glass.SetColor(KnitColor, ChosenColor);
        replicaMats.Add(glass);
        return glass;
    }

    // ---- progress ----
    private void FinishTone()
    {
        bool isOnPlate = Item != null;
        var place = isOnPlate ? MathUtils.SetY(knitItemAttachPoint.Transform.Position, ClipHeight) : BetweenTips;
        // Place and pitch are taken before the count goes up. With 10 tones the first sounds at
        // pitch 1 and the last, at progress 0.9, at 1.45.
        AudioManager.Instance.Play(knitProgressSound, place, 0.5f, Maths.Lerp(knitProgressPitchMin, knitProgressPitchMax, GetProgress));
        tonesComplete++;
        hasFinishedToneSinceHolding = true;
        if (isOnPlate) UpdateKnitPreview(hasJustAttached: false);
        else KnitGarment();
    }

    /// <summary>Above it the thing is wool already.</summary>
    private float ClipHeight
    {
        get
        {
            // Measures along the holder's z, from the top down: with bounds from 0 to 0.4 and a
            // quarter done, the height is at 0.3, then turned into a world y. The point lies on
            // the axis about which the holder turns, so the turn does not move it. Needs an item
            // on the plate.
            var holder = knitItemAttachPoint.Transform;
            Item.PhysicsItem.CalculateBounds(holder, includeChildren: true, out _, out var bounds);
            return holder.ToWorldPoint(new Vector3(0f, 0f, Maths.Lerp(bounds.Min.z, bounds.Max.z, 1f - GetProgress))).y;
        }
    }

    private void UpdateKnitPreview(bool hasJustAttached)
    {
        float height = ClipHeight;
        foreach (var material in replicaMats) material.SetFloat(HeightClip, height);
        var holder = knitItemAttachPoint.Transform;
        // An earlier turn may still be running and would pull against the new one.
        holder.StopTweens();
        if (GetProgress >= 1f) Complete(Item.WorldItem, hasJustAttached);
        holder.TurnLocalTo(Quaternion.Euler(0f, 0f, GetProgress * 360f), scaleTweenTime).Ease(Easing.CubicOut);
    }

    private void HeightSlider_OnAxisValueChanged(LimitedIndirectGrabbableController slider)
    {
        // The clip height is in world space, so it has to be worked out again when the plate
        // moves.
        if (Item != null && IsKnitting) UpdateKnitPreview(hasJustAttached: false);
    }

    private void Complete(WorldItem item, bool wasKnitted)
    {
        if (!wasKnitted) AudioManager.Instance.Play(knitCompleteSound, item.Transform.Position);
        worldItem.Report(WorldEvents.DELIVERED);
        // A thing that is wool already keeps its KnitItem and only changes colour.
        var knit = item.Get<KnitItem>() ?? item.Add<KnitItem>();
        knit.SetKnitColor(ChosenColor);
        RefreshYarnVisibility();
        AnalyticsManager.CustomEvent("Knit_Item", ["Item_Name", "Item_Color"], [item.ItemName, Write(ChosenColor)]);
        CancelKnitting();
        item.Transform.LocalScale = Vector3.One;
        // Goes up to 1.05 and back in two legs of 0.075 seconds each, at the default time,
        // starting from a scale of one so that it also ends there.
        item.Transform.ScaleTo(PulseScale, scaleTweenTime * 0.5f).Repeat(2, pingPong: true);

        // The invariant culture keeps the decimal point, so the commas between the numbers stay
        // clear in every locale.
        static string Write(Color color) => FormattableString.Invariant($"RGBA({color.r:F3}, {color.g:F3}, {color.b:F3}, {color.a:F3})");
    }

    /// <summary>
    /// Leaves the pattern and the count alone: UpdateKnitPreview still reads GetProgress after
    /// Complete has called this, and needs 1 there for the full turn.
    /// </summary>
    private void CancelKnitting()
    {
        StopTone();
        replica.Clear();
        replicaMats.Clear();
    }
}

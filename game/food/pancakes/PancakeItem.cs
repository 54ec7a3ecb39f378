/*
 * Grows a disc of batter while fluid hits it on a plate, and lets it serve as a sandwich slice.
 * Fluid comes in through its own impact zone or from the plate, and both ways meet in
 * ApplyFluidQuantity, which enlarges the radius, hands the fluid on as sauce or drops it. The
 * radius drives the mesh scale and the colliders, and reaching its maximum ends the growth. The
 * impact zone is open only while both lenses agree. A new pancake needs its contents and radius
 * set before it is attached, because the attach handler reads both.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Grows on its plate while more of what it is made of is poured on it. Off the plate it is food like any other, and a slice for sandwiches.</summary>
public class PancakeItem : PropertyItem
{
    /// <summary>Seconds that it sizzles after the last drop.</summary>
    private const float SOUNDMAXTIME = 0.2f;
    private const float SecondsToFade = 0.1f, SizzleVolume = 0.4f;

    [Authored] private PhysicsItem physicsItem;
    [Authored] private AttachItem attachItem;
    [Authored] private SandwichSliceItem sliceItem;
    [Authored] private ParticleImpactZone growImpactZone;

    /// <summary>The pancake lies on the plate by this point.</summary>
    [Authored] private AttachPoint pancakeMakerAttach;

    // Metres, and metres a second.
    [Authored] private float growSpeed = 0.03f, radius = 0.1f;
    [Authored] private FloatRange radiusRange = new(0.04f, 0.1f);
    [Authored] private HighlightModel highlightModel;
    [Authored] private Transform meshScaler;
    [Authored] private SoundClip pancakeSoundLoop;

    /// <summary>The first is the batter.</summary>
    [Authored] private ContentsItem contents;

    /// <summary>
    /// Each of these says false, and a lens wants all to say true, so either one alone shuts the
    /// zone.
    /// </summary>
    private LensRequest<bool> fullyGrownGrowZoneRequest, notAttachedToPancakerGrowZoneRequest;
    /// <summary>
    /// A neutralRadius of 0 also means that FlexibleAwake has not run yet; SetRadius relies on
    /// that.
    /// </summary>
    private float neutralRadius, soundTimer;
    private Routine soundCoroutine;
    private AudioSourceHelper sizzle;

    /// <summary>Whether batter can reach it; of all who have a say, none may say no.</summary>
    public LensManager<bool> GrowImpactZoneLens { get; } = new(static says => LensUtils.AllTrue(says));
    public LensManager<bool> PancakeZonesAllowedLens { get; } = new(static says => LensUtils.AllTrue(says));

    public PhysicsItem PhysicsItem => physicsItem;
    public AttachItem AttachItem => attachItem;
    public SandwichSliceItem SliceItem => sliceItem;
    public bool IsAtMaxRadius => radius >= radiusRange.max;

    /// <summary>
    /// Loading goes through SetRadius, so a value that arrives before waking is only stored, and
    /// OnEnabled shows it.
    /// </summary>
    [SaveAndLoad] public float Radius { get => radius; set => SetRadius(value); }

    private WorldItemData Batter => contents.NumContents > 0 ? contents.Contents[0] : null;

    // ---- life ----
    protected override void FlexibleAwake()
    {
        neutralRadius = sliceItem.LooseRadius;
        (fullyGrownGrowZoneRequest, notAttachedToPancakerGrowZoneRequest) = (new(this, false), new(this, false));
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrowImpactZoneLens.OnEvaluate += RefreshGrowZone;
        PancakeZonesAllowedLens.OnEvaluate += RefreshGrowZone;
        growImpactZone.OnSpecificParticleAppliedUpdate += GrowZone_OnFluid;
        pancakeMakerAttach.OnAttached += Plate_OnAttached;
        pancakeMakerAttach.OnDetached += Plate_OnDetached;
        SetRadius(radius);
    }

    protected override void OnStarted()
    {
        // The attach events report changes only, so the state at the start is told to the lens
        // here.
        if (IsAtMaxRadius) GrowImpactZoneLens.AddRequest(fullyGrownGrowZoneRequest);
        else if (!pancakeMakerAttach.HasParent) GrowImpactZoneLens.AddRequest(notAttachedToPancakerGrowZoneRequest);
        ApplyContentsAffix();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrowImpactZoneLens.OnEvaluate -= RefreshGrowZone;
        PancakeZonesAllowedLens.OnEvaluate -= RefreshGrowZone;
        growImpactZone.OnSpecificParticleAppliedUpdate -= GrowZone_OnFluid;
        pancakeMakerAttach.OnAttached -= Plate_OnAttached;
        pancakeMakerAttach.OnDetached -= Plate_OnDetached;
        // Both fields are cleared, since a leftover soundCoroutine would make Sizzle return early
        // from then on.
        if (sizzle != null) sizzle.Stop();
        (sizzle, soundCoroutine) = (null, null);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The colours follow from the batter, so they are worked out again from the loaded
        // contents.
        if (Batter is { } batter) SetWorldItemContents(batter);
        if (IsActive) Start(ApplyContentsAffixSoon());
    }

    private IEnumerator ApplyContentsAffixSoon()
    {
        yield return null;

        ApplyContentsAffix();
    }

    /// <summary>
    /// The argument is the result of just one lens, so it is ignored and both are read.
    /// </summary>
    private void RefreshGrowZone(bool isAllowed) => growImpactZone.SceneObject.SetActive(GrowImpactZoneLens && PancakeZonesAllowedLens);

    // ---- what it is made of ----
    public void SetWorldItemContents(WorldItemData fluid)
    {
        contents.SetContent(fluid);
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(fluid.OverallColor, this);
        // Without a ColorableItem the method ends here, and doneness is not shown either.
        if (WorldItem.GetPropertyItem<ColorableItem>() is not { } colorable) return;

        // Halfway to white: a channel of 0.4 becomes 0.7. ShowDoneness has to follow ChangeColor,
        // so that it works on the new colour.
        colorable.SetDefaultColor(Color.Lerp(fluid.OverallColor, Color.White, 0.5f));
        colorable.ChangeColor(colorable.DefaultColor);
        WorldItem.GetPropertyItem<CookableItem>()?.ShowDoneness();
    }

    public void ApplyContentsAffix()
    {
        // The removal asks for an evaluation only when no new affixes follow it.
        WorldItem.RemoveNameAffixes(this, evaluate: Batter == null);
        if (Batter != null)
            WorldItem.AddNameAffixes(this, [new AffixAndType(Batter.ItemName, NameAffixes.Name), new AffixAndType("Pancake", NameAffixes.Contents)]);
    }

    // ---- size ----
    public void SetRadius(float metres)
    {
        radius = metres;
        if (neutralRadius == 0f) return; // it sleeps: it will be shown when it wakes

        sliceItem.SetRadius(radius);
        // Only the width changes, never the thickness: with a neutral radius of 0.08, a radius of
        // 0.04 gives a scale of 0.5 in x and z.
        meshScaler.LocalScale = new Vector3(radius / neutralRadius, 1f, radius / neutralRadius);
        highlightModel.Refresh();
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        StateChanged();
    }

    /// <summary>
    /// With the default range, 0 gives 0.04, 0.5 gives 0.07 and 1 gives 0.1.
    /// </summary>
    public void SetNormalizedRadius(float share) => SetRadius(Maths.Lerp(radiusRange.min, radiusRange.max, share));

    private void GrowZone_OnFluid(ParticleImpactZone zone, WorldItemData fluid, float quantity, Vector3 position) =>
        ApplyFluidQuantity(fluid, quantity, comesFromStove: false);

    /// <summary>Its own batter makes it grow, by time and not by quantity. Anything else is sauce, unless the plate has caught it.</summary>
    public void ApplyFluidQuantity(WorldItemData fluid, float quantity, bool comesFromStove)
    {
        if (!pancakeMakerAttach.HasParent || IsAtMaxRadius) return;

        // For batter the quantity plays no part. Other fluid from the stove is dropped; from the
        // pancake's own zone it goes to the sauce receiver, if there is one.
        if (contents.Contents.Contains(fluid)) Grow();
        else if (!comesFromStove && sliceItem.TopSplatReceiver is { } sauce) sauce.ApplyFluidQuantity(fluid, quantity);
    }

    private void Grow()
    {
        // Each call adds one frame's growth: with the default values, going from 0.04 to 0.1 at
        // 0.03 a second takes 2 seconds of pouring. The clamp lands exactly on the maximum, which
        // is what lets IsAtMaxRadius become true.
        SetRadius(Math.Clamp(radius + (growSpeed * Time.Delta), radiusRange.min, radiusRange.max));
        Sizzle();
        if (!IsAtMaxRadius) return;

        // Sauce was held off while the pancake grew on the plate; now it may land on top, and the
        // zone for batter shuts.
        SetTopSauce(isOn: true);
        GrowImpactZoneLens.AddRequest(fullyGrownGrowZoneRequest);
    }

    // ---- on the plate and off it ----
    private void Plate_OnAttached(AttachPoint point, Attachment attachment)
    {
        GrowImpactZoneLens.RemoveRequest(notAttachedToPancakerGrowZoneRequest);
        // Batter must be known by now, or the receiver would not learn which fluid to refuse.
        sliceItem.TopSplatReceiver?.AddFluidToBlacklist(Batter);
        if (!IsAtMaxRadius) SetTopSauce(isOn: false);
    }

    private void Plate_OnDetached(AttachPoint point, Attachment attachment)
    {
        GrowImpactZoneLens.AddRequest(notAttachedToPancakerGrowZoneRequest);
        sliceItem.TopSplatReceiver?.RemoveFluidFromBlacklist(Batter);
        SetTopSauce(isOn: true);
    }

    private void SetTopSauce(bool isOn) => sliceItem.TopSplatReceiver?.SceneObject.SetActive(isOn);

    // ---- sizzle ----
    private void Sizzle()
    {
        // Each drop restarts the countdown, even when the loop is already playing, so steady
        // pouring gives one unbroken sound.
        soundTimer = 0f;
        if (soundCoroutine is not null || pancakeSoundLoop == null || !AudioManager.Instance) return;

        sizzle = AudioManager.Instance.PlayLooping(pancakeSoundLoop, Transform, SizzleVolume);
        if (sizzle == null) return;

        sizzle.Time = SharedRandom.Range(0f, pancakeSoundLoop.Length); // several at once don't sizzle as one
        soundCoroutine = Start(SizzleAsync());
    }

    private IEnumerator SizzleAsync()
    {
        sizzle.ApplyVolumeCurve(CommonCurves.Linear, SecondsToFade);
        // The time is counted from the last drop, because Sizzle sets soundTimer back to 0 while
        // this waits.
        for (; soundTimer < SOUNDMAXTIME; soundTimer += Time.Delta) yield return null;

        // The fields are cleared as the fade begins, so a drop during the fade starts a new loop.
        sizzle.FadeOutAndStop(SecondsToFade);
        (sizzle, soundCoroutine) = (null, null);
    }
}

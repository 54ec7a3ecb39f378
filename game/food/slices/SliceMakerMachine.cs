/*
 * Runs a slicing machine from a lever's event. A pull is checked against the output, the source
 * point and whether the thing lives; then it either starts a refusal with sound and captions, or
 * builds the slice, bites, melts or uses up the source, tells listeners, and brings the slice out.
 * Coroutines do the slower parts, so the source may vanish after the pull has been handled. The
 * flag canMakeSlice links the two ends: dispensing clears it, and a detachment from the output
 * point sets it again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>A machine with a lever and a blade. Each pull takes a bite off what lies in it, and a slice of that comes out.</summary>
public class SliceMakerMachine : CookingStation, ICaptionTrigger
{
    private const float SecondsToComeOut = 0.4f, BeforeVoice = 0.5f, BeforeShrinking = 0.1f;

    /// <summary>
    /// Factors on the starting size over the run of a shake; this one ends at 0 and the next at 1,
    /// so one leaves nothing to see and the other the size it began with.
    /// </summary>
    private static readonly Curve Vanishes = new(new CurveKey(0f, 1f), new CurveKey(0.25f, 0.8f), new CurveKey(0.5f, 1.2f), new CurveKey(1f, 0f));
    private static readonly Curve Shakes = new(new CurveKey(0f, 1f), new CurveKey(0.33f, 0.8f), new CurveKey(0.66f, 1.2f), new CurveKey(1f, 1f));

    [Authored] private GrabbableHinge slicerLever;
    [Authored] private AttachPoint sourceItemAttachPoint, slicedItemAttachPoint;

    /// <summary>How a slice hangs on the output point.</summary>
    [Authored] private AttachRelationData sliceDispenserAttachRelation;

    /// <summary>Its place is where the blade is heard.</summary>
    [Authored] private ClipPlayer bladeAnimation;

    /// <summary>Impulse for what has to make room.</summary>
    [Authored] private float sliceEjectionSpeedModifier = 1f;
    [Authored] private bool preventSliceCreationIfPointNotEmpty;
    [Authored] private SlicePrefabLookupData slicePrefabLookup;
    [Authored] private SoundClip sliceDispensingSound, bladeSliceSound, bladeErrorSound, livingThingErrorClip;
    [Authored] private AudioSourceHelper errorAudioSource;
    [Authored] private ParticleSystem sliceParticleEffect, outputParticleEffect;
    [Authored] private bool itemsCanBeTooSmallToSlice;
    [Authored] private WorldItemData[] itemDatasTooSmallToSlice = [];

    private bool canMakeSlice;
    private Vector3 dispenserAttachPointOriginalLocalPosition;
    private Tween comingOut;

    public CaptionEvents Captions { get; } = new();

    /// <summary>With the kind of what was cut.</summary>
    public event Action<SliceMakerMachine, WorldItemData> OnSliceMade = delegate { };

    /// <summary>
    /// Taken once, before any slide, because DispenseSlice moves the point and needs a fixed place
    /// to return it to.
    /// </summary>
    protected override void OnStarted() => dispenserAttachPointOriginalLocalPosition = slicedItemAttachPoint.Transform.LocalPosition;

    protected override void OnEnabled()
    {
        // Read anew, since detachments go unheard while disabled.
        canMakeSlice = !slicedItemAttachPoint.HasChildren;
        slicerLever.OnHingeActivated += OnLeverPulled;
        slicedItemAttachPoint.OnDetached += SlicedItemDetached;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        slicerLever.OnHingeActivated -= OnLeverPulled;
        slicedItemAttachPoint.OnDetached -= SlicedItemDetached;
        Captions.Disable(this);
    }

    public bool CanBeSliced(WorldItem source, out SoundClip errorClip)
    {
        bool lives = source.Get<LivingThingController>() != null;
        errorClip = lives ? livingThingErrorClip : null;
        return !lives;
    }

    private void SlicedItemDetached(AttachPoint point, Attachment attachment) => canMakeSlice = true;

    private void OnLeverPulled(GrabbableHinge lever)
    {
        if (lever.IsBeingRestored || !canMakeSlice || sourceItemAttachPoint.FirstAttachedItem is not { } food || food.WorldItem == null) return;

        if (CanBeSliced(food.WorldItem, out var refusal)) CreateSliceOfItem(food.WorldItem);
        else Start(Refuse(refusal));
    }

    private void PlayAtBlade(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance?.Play(clip, bladeAnimation.Transform);
    }

    private IEnumerator Refuse(SoundClip clip)
    {
        // The blade is heard first and the voice half a second later; captions stay until the clip
        // has run its length.
        PlayAtBlade(bladeErrorSound);
        errorAudioSource.Stop();
        yield return Wait.Seconds(BeforeVoice);

        errorAudioSource.Play(clip);
        Captions.Begin(this, errorAudioSource);
        yield return Wait.Seconds(clip.Length);

        Captions.End(this, errorAudioSource);
    }

    // ---- cut ----
    private void CreateSliceOfItem(WorldItem source)
    {
        bladeAnimation.Play();
        PlayInColor(sliceParticleEffect, source);
        var slice = FindSlice(source); // it may have to see the item before it is bitten
        // At least 2 bites must be left for a bite; food down to 1 goes on to be used up whole,
        // unless it is an ice block with ice to melt. The source shakes only if the bite was
        // really taken.
        if (source.GetPropertyItem<EdibleItem>() is { } food && food.GetHighestNumberOfBitesRemaining() >= 2)
        {
            if (food.TakeBite(null) == EdibleItem.BiteResultType.BiteTaken) Start(Shake(source, Shakes, 0.2f));
        }
        else if (source.GetPropertyItem<IceBlockWithItem>() is { } block && block.TryGet(out MeltableItem ice)) ice.Melt(immediate: false); // what is in it stays whole
        else Start(Consume(source));
        PlayAtBlade(bladeSliceSound);
        // Raised before the slice is dispensed, and also when there is none, so listeners cannot
        // count on finding it at the output.
        OnSliceMade(this, source.Data);
        ReportMade(source);
        DispenseSlice(source, slice);
    }

    private static void PlayInColor(ParticleSystem effect, WorldItem source)
    {
        if (effect == null) return;

        effect.Color = source.Data.OverallColor;
        effect.Play();
    }

    private IEnumerator Consume(WorldItem source)
    {
        // The shake takes 0.1 + 0.4 = 0.5 seconds, the same as the wait below, so the plate is
        // cleared about when the thing has shrunk to 0.
        Start(Shake(source, Vanishes, 0.4f));
        // A save during the wait would otherwise record a thing that is already used up.
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
        try
        {
            yield return Wait.Seconds(0.5f);
        }
        finally
        {
            // In a finally, so the handler is also taken off when the iterator is disposed early.
            SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
            if (source != null) ClearPlate();
        }
    }

    /// <summary>A saved game has only the last slice.</summary>
    private void WillSave(ProposedSave save) => ClearPlate();
    private void ClearPlate() => sourceItemAttachPoint.DestroyChildren(playEffects: false);

    /// <summary>No hand can take it meanwhile.</summary>
    private static IEnumerator Shake(WorldItem item, Curve sizes, float seconds)
    {
        var size = item.Transform.LocalScale;
        var hold = item.PickupableItem;
        if (hold != null) hold.Enabled = false;
        try
        {
            yield return Wait.Seconds(BeforeShrinking);

            for (float time = 0f; time < seconds && item != null; time += Time.Delta)
            {
                item.Transform.LocalScale = size * sizes.Evaluate(time / seconds);
                yield return null;
            }
        }
        finally
        {
            // The loop can end short of the full time, so the last size is set outright. The item
            // may be gone by now, as Consume destroys the source.
            if (item != null) item.Transform.LocalScale = size * sizes.Evaluate(1f);
            if (hold != null) hold.Enabled = true;
        }
    }

    // ---- what comes out ----
    private bool IsTooSmall(WorldItem source) => itemsCanBeTooSmallToSlice && itemDatasTooSmallToSlice.Contains(source.Data);

    private SceneObject FindSlice(WorldItem source) =>
        IsTooSmall(source) || (preventSliceCreationIfPointNotEmpty && slicedItemAttachPoint.HasChildren)
            ? null
            : slicePrefabLookup.BuildSliceFromSource(source);

    private void DispenseSlice(WorldItem source, SceneObject slice)
    {
        if (slicedItemAttachPoint.HasChildren)
        {
            if (preventSliceCreationIfPointNotEmpty) return;
            MakeRoom();
        }
        // A slide still under way would go on moving the point after it is set back.
        comingOut?.Stop();
        if (slice == null)
        {
            PlayInColor(outputParticleEffect, source);
            return;
        }

        var place = slicedItemAttachPoint.Transform;
        float thickness = slice.Get<PhysicsItem>() is { } body ? body.LocalBounds.Size.y : 0f; // slices are modelled lying flat
        // Turned by its rotation because the local position is in the parent's space. With a
        // thickness of 0.02 the point starts 0.02 behind its place, and the slide carries the
        // slice forward.
        place.LocalPosition = dispenserAttachPointOriginalLocalPosition - (place.LocalRotation * Vector3.Forward * thickness);
        AttachSliceObjectToDispenserPoint(slice);
        if (sliceDispensingSound != null) this.PlayHere(sliceDispensingSound);
        comingOut = place.MoveLocalTo(dispenserAttachPointOriginalLocalPosition, SecondsToComeOut);
        canMakeSlice = false;
    }

    private void MakeRoom()
    {
        // Listed before detaching, as afterwards the point could no longer tell which things to
        // push.
        var old = slicedItemAttachPoint.AttachedPoints.ConvertAll(static p => p.AttachItem);
        slicedItemAttachPoint.ForceDetachChildren(playEffects: false);
        foreach (var item in old)
            item.Get<Body>()?.AddForce(slicedItemAttachPoint.Transform.Forward * (sliceEjectionSpeedModifier * SharedRandom.Range(1f, 1.2f)), ForceKind.Impulse);
    }

    private void AttachSliceObjectToDispenserPoint(SceneObject slice)
    {
        // A slice without a WorldItem cannot be fitted to the point and is left unattached.
        if (slice.Get<WorldItem>() is not { } item) return;

        AttachItemAssimilator.Assimilate(item, [sliceDispenserAttachRelation], AttachItemAssimilationMode.NeedsAllRelations)
            ?.ForceAttachTo(slicedItemAttachPoint, playEffects: false, mute: true);
    }
}

/*
 * Melts an item in two stages. TakeHeat first swallows what rises above the melting point until
 * its store is empty; the temperature then gets past that point, and the whole-degree event calls
 * Melt. MeltAsync shrinks the item while pouring most of its fluid, and FinalizeMelt pours the
 * rest, spawns replacements and then destroys the item or disables this component. A loaded item
 * that had melted skips all this and only takes on its melted look.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Ice, butter, chocolate: it stays as warm as its melting point until it has had enough heat, then runs away.</summary>
[Needs(typeof(FluidDispenser))]
public class MeltableItem : PropertyItem
{
    public enum SpawnMeltedTemplateBehavior { AlwaysSpawnMeltedItem, OnlySpawnMeltedTemplateWhenAttached }

    /// <summary>So fast it shrinks, in a second.</summary>
    private const float PREMELT_SPEED = 0.6f;
    /// <summary>
    /// Of the standard 500 ml, 450 flow while the item shrinks and the last 50 in FinalizeMelt.
    /// </summary>
    private const float PercentageOfFluidReleasedDuringPreMelt = 0.9f;

    /// <summary>Seconds. A melt at once comes to its end even while time stands still.</summary>
    private const float ShortestStep = 0.005f;

    [Authored] private SpawnMeltedTemplateBehavior spawnMeltedTemplateBehavior;

    /// <summary>Where it hangs by one of these, nothing takes its place.</summary>
    [Authored] private AttachRelationData[] forbiddenAttachmentsWhenSpawningMeltedTemplate = [];
    [Authored] private TemperatureItem temperatureItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private FluidDispenser fluidDispenser;
    [Authored] private Transform scaleableTransform;
    [Authored] private float meltingPointCelsius;
    [Authored] private float defaultRemainingHeatEnergyToMelt = 5f;
    [Authored] private WorldItemData fluidToMeltInto;
    [Authored] private float fluidToAddTotalMeltML = 500f;
    /// <summary>
    /// The share of its size that is left at the end of the shrinking. A negative value skips the
    /// shrinking.
    /// </summary>
    [Authored] private float percentageOfScaleInPremeltStage = 0.65f;
    [Authored] private SceneObjectTemplateSpawner[] spawners = [];
    [Authored] private bool destroyOnMelt = true;
    [Authored] private SceneObject[] customDeactivateOnMeltSceneObjects = [];
    [Authored] private SceneObject premeltEffectTemplate;

    /// <summary>Gets thinner with the item, and the stack with it.</summary>
    [Authored] private AttachPoint thicknessAffectedAttachPoint;
    [Authored] private WorldItemData optionalWIDToBecomeWhenMelted;
    [Authored] private bool overrideFluidToMeltIntoWIDWithBaseWorldItem;
    [Authored] private SoundClip[] beginCompleteMeltSounds = [], meltingStateChangeSoundLoop = [];
    [Authored] private AudioSourceHelper optionalAudioSourceHelperPreset;

    /// <summary>
    /// The heat store and the progress of a melt are not saved with it; only a finished melt is
    /// known after loading.
    /// </summary>
    [SaveAndLoad] private bool isMelted;
    private bool isRestored;
    private float currentRemainingHeatEnergyToMelt;
    private float startThickness = 1f;
    private Vector3 startingLocalScale;
    private AudioSourceHelper temporaryAudioSourceHelper;
    private LoopingEffectController premeltEffectController;
    /// <summary>
    /// Not null exactly as long as a melt counts as running: IsMelting, TakeHeat and OnDisabled all
    /// go by it.
    /// </summary>
    private Routine meltCoroutine;

    public event Action<MeltableItem> OnMeltComplete;

    public float MeltingPointCelsius => meltingPointCelsius;
    public WorldItemData FluidToMeltInto => fluidToMeltInto;
    public bool DestroyOnMelt => destroyOnMelt;
    public bool IsMeltedItem => isMelted;
    public bool IsMelting => meltCoroutine != null;

    public static bool IsMelted(WorldItem worldItem) => worldItem.GetPropertyItem<MeltableItem>() is { isMelted: true };

    // ---- life ----
    protected override void FlexibleAwake()
    {
        if (thicknessAffectedAttachPoint != null) startThickness = thicknessAffectedAttachPoint.Thickness;
        currentRemainingHeatEnergyToMelt = defaultRemainingHeatEnergyToMelt;
        // Read once, so the fluid stays the same if the item's data changes later.
        if (overrideFluidToMeltIntoWIDWithBaseWorldItem) fluidToMeltInto = WorldItem.Data;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Without a temperature item no heat can melt it, but a direct call to Melt still does.
        if (temperatureItem == null) return;

        temperatureItem.OnPreProcessProposedTemperatureChange += TakeHeat;
        temperatureItem.OnTemperatureChangeWholeUnit += MeltIfTooWarm;
        temperatureItem.OnInitComplete += MeltIfMadeTooWarm;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (temperatureItem is not null)
        {
            temperatureItem.OnPreProcessProposedTemperatureChange -= TakeHeat;
            temperatureItem.OnTemperatureChangeWholeUnit -= MeltIfTooWarm;
            temperatureItem.OnInitComplete -= MeltIfMadeTooWarm;
        }
        StopMeltingEffects();
        // A melt cut short by disabling is finished at once, since its routine cannot go on. Not
        // so for an item that is being destroyed, which would otherwise pour and spawn things
        // while it goes.
        if (!IsMelting) return;

        Stop(meltCoroutine);
        meltCoroutine = null;
        if (!IsLeavingTheWorld) FinalizeMelt();
    }

    /// <summary>Whether it is being destroyed, or all around it.</summary>
    private bool IsLeavingTheWorld
    {
        get
        {
            // Starts at the item itself and climbs, because a doomed parent takes it along.
            for (var at = Transform; at is not null; at = at.Parent)
                if (at.SceneObject.IsDoomed) return true;
            return false;
        }
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Set for unmelted items too, so that the check after the temperature's start leaves them
        // alone.
        isRestored = true;
        if (!isMelted) return;

        // Only the look is repeated. The fluid, the replacements and OnMeltComplete belong to the
        // moment of melting and do not come again.
        ReflectMeltedState();
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        BecomeWhatIsLeft();
    }

    // ---- heat ----
    private void TakeHeat(ProposedTemperatureChange change)
    {
        // During a melt the temperature changes as proposed, and the store no longer counts.
        if (isMelted || IsMelting) return;

        float excess = change.NewTemperature - meltingPointCelsius;
        if (excess <= 0f)
        {
            // Cooling to the melting point or below fills the store again, so the next warming
            // starts from the beginning.
            currentRemainingHeatEnergyToMelt = defaultRemainingHeatEnergyToMelt;
            StopMeltingEffects();
            return;
        }
        ShowMelting();
        // With a store of 5, a change to 3 degrees above takes all 3 and leaves the item at its
        // melting point with 2 in store. The next one to 4 above takes those 2, and the item ends
        // 2 degrees too warm, which lets MeltIfTooWarm start the melt.
        float absorbed = MathF.Min(currentRemainingHeatEnergyToMelt, excess);
        currentRemainingHeatEnergyToMelt -= absorbed;
        change.SetNewTemperature(change.NewTemperature - absorbed);
    }

    private void ShowMelting()
    {
        // Called at each warm change, so both this sound and the effect below start only if none
        // is running.
        if (temporaryAudioSourceHelper == null && meltingStateChangeSoundLoop.Length > 0 && AudioManager.Instance)
        {
            temporaryAudioSourceHelper = AudioManager.Instance.PlayLooping(
                MathUtils.Random(meltingStateChangeSoundLoop), optionalAudioSourceHelperPreset, Transform, SharedRandom.Range(0.4f, 0.6f), SharedRandom.Range(0.85f, 1.1f));
        }
        if (premeltEffectController == null && premeltEffectTemplate != null && LoopingEffectManager.Instance)
            premeltEffectController = LoopingEffectManager.Instance.PlayEffect(premeltEffectTemplate, Transform, mute: true);
        // Runs from 0 with a full store towards 1 with an empty one: 2 left of 5 gives 0.6. It
        // shows the store before the present change is taken off.
        premeltEffectController?.SetMainValue(1f - (currentRemainingHeatEnergyToMelt / defaultRemainingHeatEnergyToMelt));
    }

    private void StopMeltingEffects()
    {
        if (temporaryAudioSourceHelper != null) temporaryAudioSourceHelper.Stop();
        temporaryAudioSourceHelper = null;
        if (premeltEffectController != null) LoopingEffectManager.Instance?.StopEffect(premeltEffectController);
        premeltEffectController = null;
    }

    /// <summary>What a saved game puts back may be at its melting point, and a little above: that it had borne.</summary>
    private void MeltIfMadeTooWarm(TemperatureItem item)
    {
        if (!isRestored) MeltIfTooWarm(item);
    }

    private void MeltIfTooWarm(TemperatureItem item)
    {
        // Being exactly at the melting point is not enough, as that is where TakeHeat holds the
        // item.
        if (item.TemperatureCelsius > meltingPointCelsius) Melt(immediate: false);
    }

    // ---- melting ----
    public void Melt(bool immediate)
    {
        if (isMelted) return;

        if (!immediate)
        {
            // Further calls during a melt leave the running one alone.
            if (!IsMelting) meltCoroutine = Start(MeltAsync(shortestStep: 0f));
            return;
        }
        if (IsMelting) Stop(meltCoroutine);
        meltCoroutine = null;
        // Steps through the whole melt within this call, without waiting at the yields. With no
        // time passing each step is 0.005 * 0.6 = 0.003, so the shrinking ends after about 334
        // steps.
        for (var steps = MeltAsync(ShortestStep); steps.MoveNext();) { }
    }

    private IEnumerator MeltAsync(float shortestStep)
    {
        StopMeltingEffects();
        if (beginCompleteMeltSounds.Length > 0 && AudioManager.Instance)
            AudioManager.Instance.Play(MathUtils.Random(beginCompleteMeltSounds), Transform, SharedRandom.Range(0.75f, 1f), SharedRandom.Range(0.85f, 1.1f));
        if (scaleableTransform != null)
        {
            startingLocalScale = scaleableTransform.LocalScale;
            // At 0.6 a second the shrinking takes about 1.7 seconds.
            for (float progress = 0f; percentageOfScaleInPremeltStage >= 0f && progress < 1f;)
            {
                float previous = progress;
                // The cap at 1 keeps a long frame from shrinking too far or pouring more than the
                // stage's share.
                progress = MathF.Min(previous + (MathF.Max(Time.Delta, shortestStep) * PREMELT_SPEED), 1f);
                // With 0.65 the size is 0.825 halfway and 0.65 at the end.
                Shrink(1f - ((1f - percentageOfScaleInPremeltStage) * progress));
                // Only the progress of this step counts, so the total poured does not depend on
                // the frame rate.
                Pour((progress - previous) * PercentageOfFluidReleasedDuringPreMelt);
                StateChanged();
                yield return null;
            }
        }
        yield return null;

        FinalizeMelt();
    }

    private void Shrink(float factor)
    {
        // Taken from the starting size and not the current one, or the factors would multiply from
        // step to step.
        scaleableTransform.LocalScale = startingLocalScale * factor;
        if (thicknessAffectedAttachPoint == null) return;

        thicknessAffectedAttachPoint.Thickness = factor * startThickness;
        // The others in the stack must move up as this one gets thinner.
        if (thicknessAffectedAttachPoint.ParentPoint is { ParentModifier: AttachPointStackModifier stack }) stack.ForceRealignChildren();
    }

    private void Pour(float share)
    {
        // A step in which no time passed has nothing to pour.
        if (share <= 0f || fluidToMeltInto == null) return;

        float celsius = temperatureItem != null ? temperatureItem.TemperatureCelsius : meltingPointCelsius;
        fluidDispenser.DispensingUpdate(share * fluidToAddTotalMeltML, fluidToMeltInto, celsius);
    }

    // ---- melted ----
    private void FinalizeMelt()
    {
        StopMeltingEffects();
        Pour(1f - PercentageOfFluidReleasedDuringPreMelt);
        fluidDispenser.StopDispensing();
        foreach (var spawner in spawners)
            if (IsReplacedHere) Replace(spawner);

        ReflectMeltedState();
        // Cleared before the component is disabled or destroyed; otherwise OnDisabled would take
        // the melt as still running and finish it a second time.
        meltCoroutine = null;
        isMelted = true;
        if (!destroyOnMelt)
        {
            physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
            StateChanged();
        }
        // Listeners are told before the item is destroyed or changes its data, and find isMelted
        // already true.
        OnMeltComplete?.Invoke(this);
        if (destroyOnMelt) Destroy(SceneObject);
        else BecomeWhatIsLeft();
    }

    private void BecomeWhatIsLeft()
    {
        if (optionalWIDToBecomeWhenMelted != null) WorldItem.ManualSetData(optionalWIDToBecomeWhenMelted);
        // Disabling unhooks the temperature events, so what is left takes no more heat here.
        Enabled = false;
    }

    /// <summary>
    /// In the attached-only mode an item that hangs nowhere gets no replacement, nor does one whose
    /// relation is in the forbidden list.
    /// </summary>
    private bool IsReplacedHere => spawnMeltedTemplateBehavior == SpawnMeltedTemplateBehavior.AlwaysSpawnMeltedItem
        || (WorldItem.GetPropertyItem<AttachItem>() is { ParentAttachment: { } attachment } && !forbiddenAttachmentsWhenSpawningMeltedTemplate.Contains(attachment.RelationData));

    /// <summary>What appears goes on where this one was: just as fast, and in the same stack.</summary>
    private void Replace(SceneObjectTemplateSpawner spawner)
    {
        var spawned = spawner.SpawnObject();
        if (spawned == null) return;

        // Moved out to the scene's root, so that it does not go when this item is destroyed.
        spawned.Transform.SetParent(this.GetTransientSceneRoot());
        if (spawned.Get<WorldItem>().Alive is not { } item) return;

        // It starts at the melting point, however warm this item has become.
        if (item.GetPropertyItem<TemperatureItem>() is { } temperature) temperature.ForceSetTemperature(meltingPointCelsius);
        if (spawned.TryGet<Body>(out var body) && TryGet<Body>(out var ownBody))
            (body.Velocity, body.AngularVelocity) = (ownBody.Velocity, ownBody.AngularVelocity);
        // Taking over the place needs this item to hang somewhere and the new one to be
        // attachable. Otherwise the new one stays loose where it was spawned.
        if (WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true } place || item.GetPropertyItem<AttachItem>() is not { } successor) return;

        // Point and index must be read before the detaching, which takes this item off the point.
        // If it was at index 2 in a stack of five, the successor is attached and then moved to
        // index 2.
        var parentPoint = place.ParentPoint;
        int index = parentPoint.GetAttachedItemIndex(place);
        place.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: destroyOnMelt);
        successor.ForceAttachTo(parentPoint, playEffects: false, mute: true);
        parentPoint.SetAttachedItemIndex(successor, index);
        parentPoint.ForceRealignChildren();
    }

    private void ReflectMeltedState()
    {
        // What has melted can no longer be eaten. FinalizeMelt and loading both come through here,
        // so the two end up looking alike.
        if (WorldItem.GetPropertyItem<EdibleItem>() is { } edible) edible.Enabled = false;
        foreach (var thing in customDeactivateOnMeltSceneObjects)
            if (thing != null) thing.SetActive(false);
        if (scaleableTransform == null) return;

        scaleableTransform.LocalScale = Vector3.Zero;
        scaleableTransform.SceneObject.SetActive(false);
    }
}

/*
 * Pours liquid from a tip, either for as long as the tip points down or for a moment after each
 * shake. OnFrame makes that choice and calls DoDispensing, which looks straight down for a landing
 * place, fits the stream to the fall and hands a pooled portion to the FluidImpactParticleManager,
 * stamped with the time it lands. StopDispensing ends the flow at once but leaves the particles a
 * few seconds to fall. PourFor enables the component for a set time and puts what is left straight
 * into the vessel below when it is cut short or the game is saved. The latest cast result is
 * shared by these paths, so LookBelow has to run before it is read.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Pours without end while its tip points down, or a little with every shake: a sauce bottle, a salt shaker, a tap.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
[Needs(typeof(FluidParticleRaycastEmitter))]
public class GravityDispensingItem : PropertyItem
{
    public enum FluidTemperatureModes { DispenseAtSetTemperature, DispenseAtTemperatureOfItem }

    private const float HAPTICS_SHACK_PULSE_RATE_MICRO_SEC = 650f, HAPTICS_SHACK_LENGTH_SECONDS = 0.02f;
    /// <summary>
    /// Seconds. Longer than the 2.5 that a particle lives at most, so the last drops have landed
    /// before their object is switched off.
    /// </summary>
    private const float TimeToRunDry = 4f;

    // A little farther than to the surface, so that no gap shows there.
    private const float IntoSurface = 0.03f;

    /// <summary>Pours while the tip's up is less than so many degrees away from straight down.</summary>
    [Authored] private float maxDownwardAngle;

    /// <summary>Its up points out of the spout.</summary>
    [Authored] private Transform tipLocation;
    /// <summary>
    /// When on, portions are made of myWorldItem instead of the listed fluids, and an empty list
    /// doesn't stop the flow.
    /// </summary>
    [Authored] private bool dispenseMyWorldItem;
    [Authored] private WorldItem myWorldItem;
    [Authored] private WorldItemData fluidToDispense;
    [Authored] private FluidTemperatureModes fluidTemperatureMode;
    [Authored] private float fluidTemperatureCelsius = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
    [Authored] private TemperatureItem temperatureItem;
    /// <summary>
    /// The value at waking is also the yardstick for the stream's thickness: DoDispensing scales
    /// the emission rate by the current value divided by that one.
    /// </summary>
    [Authored] private float dispenseQuantityMLPerSecond = 100f;
    [Authored] private ParticleSystem particleEffect;
    [Authored] private bool setParticlesToFluidColor;

    /// <summary>The item that it sits on, for those that need a hand.</summary>
    [Authored] private PickupableItem item;
    [Authored] private bool forceToBeInHand;

    // A shake goes down and quickly up again (metres a second), and lets it pour for a moment.
    [Authored] private bool doesRequireShake;
    [Authored] private float shakeTime = 0.3f, requiredDownwardVelocity = 10f;
    [Authored] private AudioSourceHelper pouringQuillfenAudioSource;
    [Authored] private SoundClip dispenseSound;

    /// <summary>
    /// Begins with fluidToDispense, if there is one. Repeats are allowed and count as further
    /// parts.
    /// </summary>
    private readonly List<WorldItemData> allFluidsBeingDispensed = [];
    private readonly CombinedColorBuilder combinedColorBuilder = new();
    /// <summary>
    /// Overwritten by each LookBelow. Deliver and PourRest read the zone from it, so it tells what
    /// the latest cast found.
    /// </summary>
    private readonly FluidParticleEmitCollisionInfo fluidParticleEmitCollisionInfo = new();
    private readonly HapticInfoObject shakeDispenseHaptic = new(HAPTICS_SHACK_PULSE_RATE_MICRO_SEC, HAPTICS_SHACK_LENGTH_SECONDS);
    /// <summary>
    /// Held in a field so that Invoke and CancelInvoke are given the same delegate.
    /// </summary>
    private readonly TimeManager.DelegateTimeComplete turnOffParticles;
    private FluidParticleRaycastEmitter fluidParticleRaycastEmitter;
    private FluidImpactParticleManager fluidImpactParticleEffectManagerCached;
    /// <summary>
    /// True only while the list has at least one entry, because it is set after an Add and reset
    /// where the list is cleared. TakePortion relies on that when it divides by the count.
    /// </summary>
    private bool hasMixedFluids, isWaitingToTurnOffParticles;
    private Color? fluidColorOverride;
    private Vector3 prevPos;
    private float timeSinceLastRelease;
    private bool wasPrevDirectionNegative;
    /// <summary>
    /// What PourFor still owes. At zero or below, PourRest does nothing.
    /// </summary>
    private float secondsToPour;
    /// <summary>
    /// Taken once at waking. Later settings are worked out from these and not from the current
    /// values, so repeated changes don't add up.
    /// </summary>
    private float origDispenseQuantityMLPerSecond, origEmissionRate, origGravityModifier;
    private int origMaxParticles;

    public event Action<GravityDispensingItem> OnBeganDispensing;
    public event Action<GravityDispensingItem> OnStoppedDispensing;

    public GravityDispensingItem() => turnOffParticles = TurnOffParticles;

    public Transform TipLocation => tipLocation;
    public WorldItemData FluidToDispense => fluidToDispense;
    public float DispenseQuantityMLPerSecond { get => dispenseQuantityMLPerSecond; set => dispenseQuantityMLPerSecond = value; }
    public bool DoesRequireShake => doesRequireShake;
    public bool IsDispensing { get; private set; }
    public Color LastCalculatedDispenseColor { get; private set; }

    // ---- what it pours ----

    public void SetFluidToDispense(WorldItemData fluid)
    {
        fluidToDispense = fluid;
        hasMixedFluids = false;
        allFluidsBeingDispensed.Clear();
        // With null the list stays empty, and the next DoDispensing stops the flow unless it pours
        // its own item.
        if (fluid != null) allFluidsBeingDispensed.Add(fluid);
        UpdateParticleColorIfNeeded();
    }

    /// <summary>Adds to the mix, in equal parts. One that is named twice has two parts.</summary>
    public void AddMixedFluidTypeToDispense(WorldItemData fluidType)
    {
        // The base fluid is already in the list as one part, so adding one other fluid makes
        // halves. Adding that one again makes it two thirds.
        allFluidsBeingDispensed.Add(fluidType);
        hasMixedFluids = true;
        UpdateParticleColorIfNeeded();
    }

    /// <summary>
    /// Setting the base fluid anew empties the list and puts back just that one.
    /// </summary>
    public void RemoveMixedFluidTypes() => SetFluidToDispense(fluidToDispense);

    public void SetFluidColorOverride(Color color)
    {
        fluidColorOverride = color;
        UpdateParticleColorIfNeeded();
    }

    public void RemoveFluidColorOverride()
    {
        fluidColorOverride = null;
        UpdateParticleColorIfNeeded();
    }

    public void SetZeroGravityMode(bool isZeroGravity)
    {
        particleEffect.Gravity = origGravityModifier * (isZeroGravity ? LowGravitySettings.NO_GRAVITY_FLUID_GRAVITY : 1f);
        // From the original each time: 200 particles become 600, and 200 again when gravity
        // returns.
        particleEffect.MaxCount = origMaxParticles * (isZeroGravity ? 3 : 1);
    }

    private void UpdateParticleColorIfNeeded()
    {
        // An override wins, then the colour of its own item, then the mix. This is worked out even
        // if the particles keep their own colour, because the portions carry it too.
        LastCalculatedDispenseColor = fluidColorOverride ?? (dispenseMyWorldItem && myWorldItem != null ? myWorldItem.OverallColor : MixedColor());
        if (setParticlesToFluidColor) particleEffect.Color = LastCalculatedDispenseColor;
    }

    private Color MixedColor()
    {
        if (allFluidsBeingDispensed.Count == 0) return Color.White;
        if (allFluidsBeingDispensed.Count == 1) return allFluidsBeingDispensed[0].OverallColor;

        // The builder is used again for every mix, so colours from the last one would stay in
        // without this.
        combinedColorBuilder.Clear();
        foreach (var fluid in allFluidsBeingDispensed) combinedColorBuilder.AddColor(fluid.OverallColor, 1f, allFluidsBeingDispensed.Count);
        return combinedColorBuilder.GetCombinedResult();
    }

    // ---- life ----

    protected override void FlexibleAwake()
    {
        if (fluidToDispense != null) allFluidsBeingDispensed.Add(fluidToDispense);
        if (myWorldItem == null) myWorldItem = WorldItem;
        if (temperatureItem == null) temperatureItem = Get<TemperatureItem>();
        // After this check TakePortion can read temperatureItem in the item's mode without testing
        // it for null.
        if (fluidTemperatureMode == FluidTemperatureModes.DispenseAtTemperatureOfItem && temperatureItem == null)
        {
            Log.Error($"{this} was told to dispense fluid at the temperature of the item, but it does not have a TemperatureItem. Changing mode to use set temperature.", this);
            fluidTemperatureMode = FluidTemperatureModes.DispenseAtSetTemperature;
        }
        origDispenseQuantityMLPerSecond = dispenseQuantityMLPerSecond;
        origEmissionRate = MathF.Max(particleEffect.Rate.Low, particleEffect.Rate.High);
        origGravityModifier = particleEffect.Gravity;
        origMaxParticles = particleEffect.MaxCount;
        particleEffect.IsEmissionOn = false;
        particleEffect.SceneObject.SetActive(false);
        fluidParticleRaycastEmitter = Get<FluidParticleRaycastEmitter>();
        shakeDispenseHaptic.DeactiveHaptic();
        UpdateParticleColorIfNeeded();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (item != null) item.OnReleased += Item_OnReleased;
        // Changes of the item's state go unheard while this is disabled, so the colour has to
        // catch up here.
        UpdateParticleColorIfNeeded();
        myWorldItem.OnPropertyItemChangedState += MyWorldItem_OnPropertyItemChangedState;
    }

    protected override void OnStarted()
    {
        // Otherwise the first shake measurement would count the way from the world's origin as
        // movement.
        prevPos = Transform.Position;
        if (pouringQuillfenAudioSource == null) return;

        pouringQuillfenAudioSource.Clip = dispenseSound;
        pouringQuillfenAudioSource.Loop = true;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (item is not null) item.OnReleased -= Item_OnReleased;
        myWorldItem.OnPropertyItemChangedState -= MyWorldItem_OnPropertyItemChangedState;
        // Also tells listeners that the flow ended, if it was pouring.
        StopDispensing();
    }

    private void MyWorldItem_OnPropertyItemChangedState(PropertyItem changed) => UpdateParticleColorIfNeeded();

    private void Item_OnReleased(GrabbableItem released, InteractionHandController hand)
    {
        if (shakeDispenseHaptic.IsRunning) hand.HapticsController.RemoveHaptic(shakeDispenseHaptic);
    }

    // ---- pouring ----

    /// <summary>Pours for so long. Who leaves meanwhile finds all of it in the cup, and so does who continues a game that was saved then.</summary>
    public IEnumerator PourFor(float seconds)
    {
        secondsToPour = seconds;
        // Before the first frame, so that PourRest knows the vessel even if the pouring is cut
        // short at once.
        LookBelow();
        // Lets OnFrame run, which does the actual pouring. The tip must still point down for that.
        Enabled = true;
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
        try
        {
            // A save that pours the rest sets the time to zero, so the loop ends at its next step
            // and nothing is poured twice.
            for (; secondsToPour > 0f; secondsToPour -= Time.Delta) yield return null;
        }
        finally
        {
            SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
            // Does nothing after a full run, because no time is left then.
            PourRest();
            Enabled = false;
        }
    }

    private void WillSave(ProposedSave save) => PourRest();

    /// <summary>At once, into the vessel that stands there. If there is none, one may still be put there after a pause.</summary>
    private void PourRest()
    {
        // The vessel is checked before a portion is taken, so none is drawn from the pool without
        // a use. With 1.5 seconds left at 100 ml a second, the cup gets 150 ml at once.
        if (secondsToPour <= 0f || fluidParticleEmitCollisionInfo.zone.Alive is not { ParticleCollectionZone: not null } cup) return;
        // Without a portion the time is kept, so a later call can try again.
        if (TakePortion(secondsToPour) is not { } rest) return;

        secondsToPour = 0f;
        cup.ApplyFluidImpact(rest);
        // This portion never goes through AddFluidImpact, so it has to be given back to the pool
        // here.
        fluidImpactParticleEffectManagerCached.ReleasePooledFluidImpactDetails(rest);
    }

    protected override void OnFrame()
    {
        if (forceToBeInHand && !IsInHand())
        {
            if (IsDispensing) StopDispensing();
            return;
        }
        // With a limit of 60, a tip 50 degrees away from straight down pours and one at 60
        // doesn't.
        bool pointsDown = Vector3.Angle(tipLocation.Up, Vector3.Down) < maxDownwardAngle;
        if (doesRequireShake) Shake(pointsDown);
        else if (pointsDown) DoDispensing();
        else if (IsDispensing) StopDispensing();
    }

    /// <summary>A dispenser that nobody can hold gives the condition up.</summary>
    private bool IsInHand()
    {
        if (item != null) return item.IsCurrInHand;

        Log.Warning($"forceToBeInHand is on but there is no reference to a PickupableItem. Attempting to automatically find one: {Name}", this);
        item = GetAbove<PickupableItem>();
        if (item != null)
        {
            // OnEnabled had no item to subscribe to. The hand is asked from the next frame on.
            item.OnReleased += Item_OnReleased;
            return false;
        }
        Log.Warning($"couldn't find any PickupableItem to use the forceToBeInHand setting with: {Name}, deactivating the setting.", this);
        forceToBeInHand = false;
        return true;
    }

    private void Shake(bool pointsDown)
    {
        // Speed along the item's own y, so its sign turns with the item: held upside down, a move
        // upwards in the world is negative. 0.2 m in 0.016 seconds gives 12.5, enough for the
        // default of 10. A frame without duration counts as standing still.
        float speed = Time.Delta > 0f ? Transform.ToLocalDirection((Transform.Position - prevPos) / Time.Delta).y : 0f;
        prevPos = Transform.Position;
        // Stays set until a shake starts the flow, so the two strokes needn't be in neighbouring
        // frames. A stroke made while it pours counts for the next shake.
        if (speed < 0f) wasPrevDirectionNegative = true;
        if (IsDispensing)
        {
            // Once begun, the flow lasts for shakeTime even if the tip is turned up. The frame
            // that passes the limit still pours.
            timeSinceLastRelease += Time.Delta;
            DoDispensing();
            if (timeSinceLastRelease > shakeTime) StopDispensing();
        }
        else if (wasPrevDirectionNegative && speed > requiredDownwardVelocity && pointsDown)
        {
            timeSinceLastRelease = 0f;
            DoDispensing();
            wasPrevDirectionNegative = false;
            PlayShakeAudio(speed);
            FeelShake();
        }
    }

    private void PlayShakeAudio(float speed)
    {
        if (pouringQuillfenAudioSource == null) return;

        if (!pouringQuillfenAudioSource.IsPlaying) pouringQuillfenAudioSource.Play();
        // A speed of 0.4 gives 0.6; from about 0.67 on it is full volume.
        pouringQuillfenAudioSource.Volume = Math.Clamp(speed * 1.5f, 0.1f, 1f);
    }

    private void FeelShake()
    {
        if (item != null && item.CurrInteractableHand != null) item.CurrInteractableHand.HapticsController.Play(shakeDispenseHaptic);
    }

    /// <summary>A frame's worth of liquid.</summary>
    protected virtual void DoDispensing()
    {
        if (!dispenseMyWorldItem && allFluidsBeingDispensed.Count == 0)
        {
            if (IsDispensing) StopDispensing(); // it ran dry while it poured
            return;
        }

        // The cast goes straight down however the tip is tilted, and ignores no vessel or body.
        LookBelow();
        float distance = fluidParticleEmitCollisionInfo.distanceToHit;
        // Time to fall, capped at 2.5 seconds, which also catches the infinity of liquid that
        // never lands. A distance of 0.77 becomes 0.8; at an acceleration of -10 and no starting
        // speed that takes 0.4 seconds.
        float lifetime = MathF.Min(FluidParticleRaycastEmitter.MAX_TIME_TO_IMPACT, FluidParticleRaycastEmitter.GetTimeToParticleImpact(
            distance + IntoSurface, Physics.Gravity.y * particleEffect.Gravity, particleEffect.Speed.High * particleEffect.Transform.Forward.y));
        particleEffect.Rate = dispenseQuantityMLPerSecond / origDispenseQuantityMLPerSecond * origEmissionRate;
        particleEffect.Life = lifetime;
        // After rate and life are set, so that the first particles already have them.
        Begin();
        // At either limit the liquid is lost: the stream shows, but no portion is made. If the
        // cast meets nothing at all the distance is 0, so a portion is still delivered at the tip,
        // with no zone.
        if (distance < FluidParticleRaycastEmitter.MAX_PARTICLE_DISTANCE && lifetime < FluidParticleRaycastEmitter.MAX_TIME_TO_IMPACT)
            Deliver(distance, lifetime);
        if (pouringQuillfenAudioSource != null && !pouringQuillfenAudioSource.IsPlaying) pouringQuillfenAudioSource.Play();
    }

    /// <summary>For the vessel that stands there.</summary>
    private void LookBelow() =>
        fluidParticleRaycastEmitter.DispensingFluidQuantity(tipLocation.Position, Vector3.Down, null, null, fluidParticleEmitCollisionInfo);

    private void Begin()
    {
        // The flow resumed before the last one had run dry. The old timer would switch the
        // particles off in the middle of it.
        if (isWaitingToTurnOffParticles) TimeManager.CancelInvoke(turnOffParticles);
        isWaitingToTurnOffParticles = false;
        if (IsDispensing) return;

        particleEffect.SceneObject.SetActive(true);
        particleEffect.IsEmissionOn = true;
        IsDispensing = true;
        OnBeganDispensing?.Invoke(this);
        WorldItem.Report(WorldEvents.STARTED);
    }

    private void Deliver(float distance, float lifetime)
    {
        // If there is none, this frame's liquid is left out while the stream goes on.
        if (TakePortion(Time.Delta) is not { } portion) return;

        portion.pos = tipLocation.Position + (Vector3.Down * distance);
        portion.zone = fluidParticleEmitCollisionInfo.zone;
        // The portion takes effect when the particles that leave now arrive.
        portion.time = Time.Now + lifetime;
        fluidImpactParticleEffectManagerCached.AddFluidImpact(portion);
    }

    /// <summary>What it pours in so much time.</summary>
    private FluidImpactParticleManager.FluidImpactDetails TakePortion(float seconds)
    {
        if (fluidImpactParticleEffectManagerCached == null) fluidImpactParticleEffectManagerCached = FluidImpactParticleManager.Instance;
        if (fluidImpactParticleEffectManagerCached.Alive is not { } impacts) return null;
        // Whoever gets the details has to pass them to AddFluidImpact or release them. A pool at
        // its limit is an expected case and gives null without a warning.
        if (impacts.FetchPooledFluidImpactDetails() is not { } details)
        {
            if (!impacts.HasPoolExceededLimit) Log.Warning("FluidImpactDetails was returned as null and pool limit was not exceeded");
            return null;
        }
        // 0.03 seconds at 100 ml a second are 3 ml. With the list A, B, B each entry adds 1 ml, so
        // B gets 2.
        float total = seconds * dispenseQuantityMLPerSecond, each = hasMixedFluids ? total / allFluidsBeingDispensed.Count : total;
        if (dispenseMyWorldItem) details.Add(myWorldItem.Data, LastCalculatedDispenseColor, each);
        else foreach (var fluid in allFluidsBeingDispensed) details.Add(fluid, LastCalculatedDispenseColor, each);

        details.particleColor = LastCalculatedDispenseColor;
        details.temperatureCelsius = fluidTemperatureMode == FluidTemperatureModes.DispenseAtTemperatureOfItem
            ? temperatureItem.TemperatureCelsius
            : fluidTemperatureCelsius;
        return details;
    }

    public void StopDispensing()
    {
        // One timer at a time, since this can be called again while the last drops fall.
        if (!isWaitingToTurnOffParticles)
        {
            isWaitingToTurnOffParticles = true;
            TimeManager.Invoke(turnOffParticles, TimeToRunDry);
        }
        particleEffect.IsEmissionOn = false;
        if (IsDispensing)
        {
            // Before the event, so that listeners already see it as stopped.
            IsDispensing = false;
            OnStoppedDispensing?.Invoke(this);
        }
        if (pouringQuillfenAudioSource != null) pouringQuillfenAudioSource.Stop();
    }

    private void TurnOffParticles()
    {
        isWaitingToTurnOffParticles = false;
        // The timer may outlive the particles, which can be destroyed while it waits.
        if (particleEffect != null) particleEffect.SceneObject.SetActive(false);
    }
}

/*
 * Keeps one item's temperature and moves it towards a target made up of its general area, the
 * modifier areas around it and any fluid poured onto it. The item registers with
 * TemperatureManager, which finds its area and then calls FinishInitialization; until that has
 * happened, wake-ups, teleports and poured fluid are ignored. A change in the surroundings calls
 * WakeUpSetToNonEquilibrium, which puts the item on the manager's list, and the manager calls
 * UpdateAndCheckForEquilibrium on it until IsEquilibrium is true again. From then on new values go
 * through InternalSetTemperature, where listeners can alter them before a change of whole degree
 * is announced.
 */
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

public interface ITemperature
{
    float TemperatureCelsius { get; }
}

/// <summary>From cold to hot, so that they can be compared.</summary>
public enum SimplifiedTemperatureType { Cold, Neutral, SteamingHot, BoilingHot }

/// <summary>
/// Read with the item on the left: ColderThan holds when the item's own kind comes before the given
/// one.
/// </summary>
public enum TemperatureComparisonType { ColderThan, EqualOrColderThan, EqualTo, EqualOrHotterThan, HotterThan }

/// <summary>A change into another whole degree that is about to happen. Who hears of it may change the new temperature: melting, say, takes heat.</summary>
public class ProposedTemperatureChange(TemperatureItem item)
{
    public TemperatureItem TemperatureItem { get; } = item;
    public float PreviousTemperature { get; private set; }
    public float NewTemperature { get; private set; }
    public float TemperatureDelta => NewTemperature - PreviousTemperature;

    public void Setup(float from, float to) => (PreviousTemperature, NewTemperature) = (from, to);
    /// <summary>
    /// Counts only while OnPreProcessProposedTemperatureChange is being raised, because
    /// InternalSetTemperature reads NewTemperature back straight after it. With several listeners,
    /// each sees what the one before it left, and the last value stands.
    /// </summary>
    public void SetNewTemperature(float value) => NewTemperature = value;
}

/// <summary>The item's temperature, which drifts towards that of its surroundings, and of what is poured onto it.</summary>
/// <remarks>Once it has arrived it costs nothing, until something about its surroundings changes.</remarks>
public class TemperatureItem : PropertyItem, ITemperature
{
    public const float MAX_TEMP_FOR_COLD = 10f, MIN_TEMP_FOR_STEAM = 32f, MIN_TEMP_FOR_BOIL = 100f;

    private const float REACHED_TARGET_TEMP_EPSILON = 0.1f;
    private const float BASE_TEMPERATURE_TRANSFER_PER_SECOND = 2f;

    // Fluid on the item, in millilitres: the most that waits to be absorbed heats the fastest.
    private const float FLUID_CONSUMPTION_ML_PER_SECOND = 80f, MAX_FLUID_ML_WAITING_TO_ABSORB = 100f;

    // Cubic metres. Small things follow their surroundings faster than large ones.
    private const float VOLUME_FOR_SLOWEST_HEAT_TRANSFER = 0.07f, VOLUME_FOR_NEUTRAL_HEAT_TRANSFER = 0.001f, VOLUME_FOR_FASTEST_HEAT_TRANSFER = 0.00017f;
    private const float VOLUME_TRANSFER_MODIFIER_SLOWEST = 0.7f, VOLUME_TRANSFER_MODIFIER_FASTEST = 1.2f;

    // The rate wobbles, so that things of one kind don't change in step.
    private const float OFFSET_WAVELENGTH = 0.5f, OFFSET_FACTOR = 0.4f;

    // Set in the template.
    [Authored] private bool canBeFrozen = true;

    /// <summary>Where poured fluid reaches the item.</summary>
    [Authored] private ParticleImpactZone[] optionalFluidTemperatureReceivers = [];

    /// <summary>Degrees a second, while it is soaked.</summary>
    [Authored] private float transferFromFluid = 14.5f;

    /// <summary>
    /// One object serves all of the item's changes, and Setup overwrites it each time, so a
    /// listener must read it during the event and not keep it.
    /// </summary>
    private readonly ProposedTemperatureChange proposedTemperatureChange;
    private readonly List<TemperatureModifierArea> activeTemperatureModifiers = [];
    private float temperatureCelsius = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
    private float rateOfChangeMultiplier = 1f, currentTransferModifierFromVolume = 1f, waveOffset;
    private float activeTemperatureOfParticles, activeAmountOfParticlesML;
    /// <summary>
    /// Null until a whole degree is first recorded. Null equals no number, so the first value that
    /// reaches InternalSetTemperature always counts as a new degree.
    /// </summary>
    private int? temperatureLastRecordedWholeUnit;
    private TemperatureGeneralArea currentTemperatureArea;
    private PhysicsItem physicsItem;
    /// <summary>
    /// hasInitialized stays true when the item is disabled, while isRegistered and
    /// HasCompletedRegistration are reset. That is how an item that is switched on again finds its
    /// area anew but keeps its temperature.
    /// </summary>
    private bool hasStartRun, isRegistered, hasInitialized, wasTemperatureManuallySet;

    public TemperatureItem() => proposedTemperatureChange = new(this);

    /// <summary>The temperature is about to reach another whole degree.</summary>
    public event Action<ProposedTemperatureChange> OnPreProcessProposedTemperatureChange;
    public event Action<TemperatureItem> OnTemperatureChangeWholeUnit;

    /// <summary>The item has found its surroundings, and takes on their temperature unless it was given its own.</summary>
    public event Action<TemperatureItem> OnInitComplete;

    public float TemperatureCelsius => temperatureCelsius;
    /// <summary>
    /// Starts out true because WakeUpSetToNonEquilibrium acts only on items at equilibrium; a false
    /// here would keep the first wake-up from reaching the manager.
    /// </summary>
    public bool IsEquilibrium { get; private set; } = true;
    public float LastCalculatedChangePerSecond { get; private set; }
    public float LastCalculatedTargetTemperature { get; private set; }
    public bool CanBeFrozen => canBeFrozen;
    internal bool HasCompletedRegistration { get; private set; }

    /// <summary>None while the item hasn't found its surroundings yet: what is in a freezer where nobody has been is as cold as that.</summary>
    [SaveAndLoad]
    private float? SerializedTemperature
    {
        get => hasInitialized || wasTemperatureManuallySet ? temperatureCelsius : null;
        set
        {
            // A loaded value counts as set by hand, so FinishInitialization won't replace it with
            // that of the surroundings. A loaded null leaves the item to take theirs.
            if (value is { } celsius) ForceSetTemperature(celsius);
        }
    }

    public TemperatureGeneralArea GetCurrentTemperatureArea() => currentTemperatureArea;
    public List<TemperatureModifierArea> GetTemperatureModifiers() => activeTemperatureModifiers;

    /// <summary>
    /// An item without a TemperatureItem gives false for every comparison.
    /// </summary>
    public static bool IsTemperatureCorrect(WorldItem item, TemperatureComparisonType comparison, SimplifiedTemperatureType type) =>
        item.GetPropertyItem<TemperatureItem>() is { } own && TemperatureManager.EvaluateTemperatureComparison(comparison, own, type);

    public SimplifiedTemperatureType GetSimplifiedTemperatureType() => GetSimplifiedTemperatureType(temperatureCelsius);

    /// <summary>
    /// The limits belong to the outer kinds: 10 is Cold, 32 is SteamingHot and 100 is BoilingHot,
    /// while 10.5 is Neutral. Boiling has to be tested before steam, as 100 passes both tests.
    /// </summary>
    public static SimplifiedTemperatureType GetSimplifiedTemperatureType(float celsius) => celsius switch
    {
        <= MAX_TEMP_FOR_COLD => SimplifiedTemperatureType.Cold,
        >= MIN_TEMP_FOR_BOIL => SimplifiedTemperatureType.BoilingHot,
        >= MIN_TEMP_FOR_STEAM => SimplifiedTemperatureType.SteamingHot,
        _ => SimplifiedTemperatureType.Neutral,
    };

    /// <summary>Heats or chills the item at once; from there it drifts on. One that is still new keeps it.</summary>
    public void ForceSetTemperature(float celsius)
    {
        wasTemperatureManuallySet = true;
        if (!hasInitialized)
        {
            // Only stored, without events: the item has no area yet, and the flag set above makes
            // FinishInitialization leave the value alone.
            temperatureCelsius = celsius;
            return;
        }
        InternalSetTemperature(celsius, isInitialCall: false);
        WakeUpSetToNonEquilibrium();
    }

    /// <summary>Counts from the next change on.</summary>
    public void SetRateOfChangeMultiplier(float factor) => rateOfChangeMultiplier = factor;

    // ---- life ----

    protected override void OnCreated()
    {
        waveOffset = SharedRandom.Range(-10f, 10f);
        base.OnCreated();
    }

    protected override void OnStarted()
    {
        hasStartRun = true;
        RegisterInternal();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Before OnStarted has run, registering is left to it. Later enables must do it here,
        // since OnDisabled has unregistered the item.
        if (hasStartRun) RegisterInternal();
        foreach (var receiver in optionalFluidTemperatureReceivers)
        {
            if (receiver != null) receiver.OnAnyParticleAppliedUpdate += FluidPouredOntoItem;
            else Log.Info("Null optional fluidTemperatureReceivers", this);
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var receiver in optionalFluidTemperatureReceivers)
        {
            if (receiver is not null) receiver.OnAnyParticleAppliedUpdate -= FluidPouredOntoItem;
            else Log.Info($"Missing fluid receiver on {Name}", this);
        }
        if (!isRegistered) return;

        // With HasCompletedRegistration false, nothing can wake the item until the manager has
        // initialised it again.
        isRegistered = HasCompletedRegistration = false;
        TemperatureManager.Instance?.UnregisterTemperatureItem(this);
        // Makes the manager skip the item and drop it from its list of changing items, and lets
        // the next wake-up after an enable get through.
        IsEquilibrium = true;
        if (physicsItem is null) return;

        physicsItem.OnTeleport -= Teleported;
        physicsItem.OnLocalBoundsRecalculated -= CalcTransferModifierFromVolume;
    }

    private void RegisterInternal()
    {
        if (isRegistered || !TemperatureManager.Instance) return;

        // Says that the item has reported to the manager, not that it is ready: the manager may
        // hold it back for some frames. HasCompletedRegistration tells when it is done.
        isRegistered = true;
        TemperatureManager.Instance.RegisterTemperatureItem(this);
        physicsItem = Get<PhysicsItem>();
        if (physicsItem is null) return;

        // Needed once by hand, because the event below only tells of later changes in size. An
        // item without a PhysicsItem keeps the factor 1.
        CalcTransferModifierFromVolume(physicsItem);
        physicsItem.OnTeleport += Teleported;
        physicsItem.OnLocalBoundsRecalculated += CalcTransferModifierFromVolume;
    }

    /// <summary>The manager has found the item's surroundings.</summary>
    internal void FinishInitialization()
    {
        // Runs after the item was added to its area, so the target already takes in that area and
        // any modifier areas that have registered by now. A new item thus starts at the
        // temperature of its place instead of drifting there from 21.
        if (!wasTemperatureManuallySet && !hasInitialized) InternalSetTemperature(CalcTargetTemperature(), isInitialCall: true);
        // Has to come before the wake-up, which does nothing while HasCompletedRegistration is
        // false.
        hasInitialized = HasCompletedRegistration = true;
        WakeUpSetToNonEquilibrium();
        OnInitComplete?.Invoke(this);
    }

    private void Teleported(PhysicsItem item)
    {
        if (HasCompletedRegistration) TemperatureManager.Instance.TemperatureItemTeleported(this);
    }

    private void CalcTransferModifierFromVolume(PhysicsItem item)
    {
        float excess = item.LocalVolume - VOLUME_FOR_NEUTRAL_HEAT_TRANSFER;
        // The factor is 1 at 0.001 cubic metres. A volume of 0.036 has an excess of 0.035, half of
        // 0.07, which gives 0.85; a volume of 0.00017 gives the full 1.2.
        currentTransferModifierFromVolume = excess > 0f
            ? Maths.Lerp(1f, VOLUME_TRANSFER_MODIFIER_SLOWEST, excess / VOLUME_FOR_SLOWEST_HEAT_TRANSFER)
            : Maths.Lerp(1f, VOLUME_TRANSFER_MODIFIER_FASTEST, -excess / (VOLUME_FOR_NEUTRAL_HEAT_TRANSFER - VOLUME_FOR_FASTEST_HEAT_TRANSFER));
    }

    // ---- surroundings ----

    internal void SetCurrentTemperatureArea(TemperatureGeneralArea area)
    {
        if (currentTemperatureArea != null)
        {
            Log.Warning($"Set temperature area of {Name} to {area.Name}({area.SceneObject.Scene}), "
                + $"but it was already {currentTemperatureArea.Name}({currentTemperatureArea.SceneObject.Scene})", SceneObject);
        }
        currentTemperatureArea = area;
    }

    private static bool IsBetweenPlaces => MultiSceneController.Instance is { IsChangingScene: true };

    internal void UnSetCurrentTemperatureArea(TemperatureGeneralArea area, bool findReplacement)
    {
        // An area can only let go of an item it still holds; a late call from an earlier area
        // leaves the present one in place.
        if (!ReferenceEquals(area, currentTemperatureArea))
        {
            Log.Warning($"Unset temperature area on item that was not set: {area.Name}", SceneObject);
            return;
        }
        // Cleared before the search, or the next area's AddTemperatureItem would run into the
        // warning in SetCurrentTemperatureArea.
        currentTemperatureArea = null;
        if (!findReplacement || !TemperatureManager.Instance) return;

        var next = TemperatureManager.Instance.FindCurrentTemperatureArea(this);
        if (next != null && next != area)
        {
            next.AddTemperatureItem(this);
            WakeUpSetToNonEquilibrium();
        }
        else if (!World.Current.IsQuitting && !IsBetweenPlaces && area.SceneObject.Scene?.Name != Scenes.TRAVEL_MUSEUM)
            Log.Error($"{this} temperature area was unset (with replacement) but no replacement could be found", SceneObject);
    }

    internal void RegisterTemperatureModifierArea(TemperatureModifierArea area)
    {
        // Each area may be listed once, or it would weigh double in the mean that
        // CalcTargetTemperature takes.
        if (activeTemperatureModifiers.Contains(area))
        {
            Log.Warning($"Attempted to register temperature modifier area that was already registered:{area}");
            return;
        }
        activeTemperatureModifiers.Add(area);
        WakeUpSetToNonEquilibrium();
    }

    internal void UnregisterTemperatureModifierArea(TemperatureModifierArea area)
    {
        if (activeTemperatureModifiers.Remove(area)) WakeUpSetToNonEquilibrium();
        else Log.Warning($"Attempted to unregister temperature modifier area that was not registered{area}");
    }

    /// <summary>The fluid gives its heat or cold by and by.</summary>
    private void FluidPouredOntoItem(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams fluid)
    {
        if (!HasCompletedRegistration) return;

        if (activeAmountOfParticlesML == 0f) (activeTemperatureOfParticles, activeAmountOfParticlesML) = (fluid.temperatureCelsius, fluid.totalAmountOfFluid);
        else
        {
            // Mixes by amount: 50 ml at 80 degrees onto 50 ml at 20 gives a share of 0.5 and so 50
            // degrees. The share must be worked out before the amount is raised and capped.
            float share = fluid.totalAmountOfFluid / (activeAmountOfParticlesML + fluid.totalAmountOfFluid);
            activeTemperatureOfParticles = Maths.Lerp(activeTemperatureOfParticles, fluid.temperatureCelsius, share);
            activeAmountOfParticlesML = MathF.Min(activeAmountOfParticlesML + fluid.totalAmountOfFluid, MAX_FLUID_ML_WAITING_TO_ABSORB);
        }
        WakeUpSetToNonEquilibrium();
    }

    // ---- change ----

    /// <summary>Something has changed what the item is heading for.</summary>
    internal void WakeUpSetToNonEquilibrium()
    {
        // An item that is already changing needs no second wake-up, since its target is worked out
        // afresh at every update.
        if (!IsEquilibrium || !HasCompletedRegistration || !IsActive || !TemperatureManager.Instance) return;

        IsEquilibrium = false;
        TemperatureManager.Instance.SetTemperatureItemAsNonEquilibrium(this);
    }

    /// <summary>Moves on by some seconds. True once the item has the temperature of its surroundings.</summary>
    internal bool UpdateAndCheckForEquilibrium(float seconds)
    {
        // Must come first: it also sets LastCalculatedChangePerSecond, which the step below uses,
        // and it has to see the fluid before this update's share is used up.
        float target = CalcTargetTemperature();
        bool isWet = activeAmountOfParticlesML > 0f;
        activeAmountOfParticlesML = MathF.Max(activeAmountOfParticlesML - (FLUID_CONSUMPTION_ML_PER_SECOND * seconds), 0f);
        if (MathF.Abs(temperatureCelsius - target) < REACHED_TARGET_TEMP_EPSILON)
        {
            InternalSetTemperature(target, isInitialCall: false);
            // A wet item stays awake even at its target, because the target moves back to that of
            // the surroundings as the fluid runs out. It may rest only after an update that began
            // dry.
            return IsEquilibrium = !isWet;
        }
        float wave = CommonCurves.Wave.Evaluate((Time.Now + waveOffset) * OFFSET_WAVELENGTH);
        // A wave value of 0.5 makes the step 1.2 times as long. Each item reads the curve at its
        // own random waveOffset.
        float step = LastCalculatedChangePerSecond * seconds * (1f + (OFFSET_FACTOR * wave));
        InternalSetTemperature(Maths.MoveTowards(temperatureCelsius, target, step), isInitialCall: false);
        return false;
    }

    /// <summary>Areas around the item hide the general one; several of them count by their strength.</summary>
    internal float CalcTargetTemperature()
    {
        float target = TemperatureManager.ROOM_TEMPERATURE_CELSIUS, strength = 1f;
        if (activeTemperatureModifiers.Count == 1)
        {
            target = activeTemperatureModifiers[0].TemperatureCelsius;
            strength = activeTemperatureModifiers[0].TransferSpeedMultiplier;
        }
        else if (activeTemperatureModifiers.Count > 1)
        {
            float heat = 0f, weight = 0f;
            foreach (var area in activeTemperatureModifiers)
            {
                heat += area.TemperatureCelsius * area.TransferSpeedMultiplier;
                weight += area.TransferSpeedMultiplier;
            }
            // Keeps the division from failing when the areas' multipliers add up to zero.
            // Otherwise 100 degrees at strength 1 and 0 degrees at strength 3 give 100 / 4 = 25
            // degrees, with a strength of 4 / 2 = 2.
            weight = MathF.Max(weight, 0.01f);
            target = heat / weight;
            strength = weight / activeTemperatureModifiers.Count;
        }
        else if (currentTemperatureArea != null)
        {
            target = currentTemperatureArea.TemperatureCelsius;
            strength = currentTemperatureArea.TransferSpeedMultiplier;
        }
        float rate = BASE_TEMPERATURE_TRANSFER_PER_SECOND * strength * rateOfChangeMultiplier * currentTransferModifierFromVolume;
        // An item with neither an area nor a modifier ignores its fluid and heads for room
        // temperature.
        bool isAnywhere = currentTemperatureArea != null || activeTemperatureModifiers.Count > 0;
        // The first fluid of all is taken whole, so that there can be too much of it.
        float wetness = isAnywhere ? activeAmountOfParticlesML / MAX_FLUID_ML_WAITING_TO_ABSORB : 0f;
        // With 50 ml waiting, wetness is 0.5: a rate of 2 and the default 14.5 give 8.25 degrees a
        // second, and a target of 21 with fluid at 100 becomes 60.5.
        LastCalculatedChangePerSecond = Maths.Lerp(rate, transferFromFluid, wetness);
        return LastCalculatedTargetTemperature = Maths.Lerp(target, activeTemperatureOfParticles, wetness);
    }

    private void InternalSetTemperature(float value, bool isInitialCall)
    {
        float before = temperatureCelsius;
        temperatureCelsius = value;
        // Within one whole degree the value changes silently. The cast cuts towards zero, so 20.9
        // counts as 20, and everything between -1 and 1 as 0.
        if ((int)value == temperatureLastRecordedWholeUnit) return;

        // The first temperature and changes to a disabled item are recorded without asking or
        // telling the listeners.
        if (isInitialCall || !Enabled)
        {
            temperatureLastRecordedWholeUnit = (int)value;
            StateChanged();
            return;
        }
        proposedTemperatureChange.Setup(before, value);
        OnPreProcessProposedTemperatureChange?.Invoke(proposedTemperatureChange);
        temperatureCelsius = proposedTemperatureChange.NewTemperature;
        // A listener may have held the item back: going from 20.9 to 21.1 and set to 20.95, it is
        // still at 20, and no change is announced.
        if ((int)temperatureCelsius == temperatureLastRecordedWholeUnit) return;

        temperatureLastRecordedWholeUnit = (int)temperatureCelsius;
        OnTemperatureChangeWholeUnit?.Invoke(this);
        StateChanged();
    }
}

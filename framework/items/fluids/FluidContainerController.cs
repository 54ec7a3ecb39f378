using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>An open vessel: it fills, sloshes, pours over its rim when it is tilted, boils, and grows heavier with what is in it.</summary>
/// <remarks>Inside it is a cylinder. Its <see cref="ParticleCollectionZone"/> knows what it holds; all the rest follows from there.</remarks>
[Needs(typeof(FluidParticleRaycastEmitter))]
public partial class FluidContainerController : PropertyItem
{
    private const float CUBIC_METERS_TO_ML = 1000000f, CC_TO_KG_WATER = 0.001f;
    private const float UnspecifiedTemperature = -300f, SmallestViscosity = 0.01f;
    private const float MostSwing = 0.5f; // of what would spill

    // Millilitres that boil away for each degree above 100, and the most degrees that a change of temperature can lose that way.
    private const float BASE_ML_EVAPORATED_PER_DEGREE = 1f, MAX_DEGREES_TO_DISPERSE_THROUGH_EVAPORATION_PER_TICK = 1.5f;

    // Set in the template.
    [Authored] private ParticleCollectionZone particleCollectionZone;
    [Authored] private int numFluidSides = 8;
    [Authored] private bool showFluidSides, showFluidBottom;

    /// <summary>The middle of the inside's bottom; its up runs along the vessel.</summary>
    [Authored] private Transform fluidBottomPosition;
    [Authored] private float containerRadius = 0.1f, containerHeight = 0.25f;
    [Authored] private FluidMeshVisualsController fluidMeshVisualsControllerTemplate;
    [Authored] private FluidOverflowParticle fluidOverflowParticleTemplate;
    [Authored] private FluidMeshVisualsController fluid;

    /// <summary>A spout: liquid leaves there once it lies lower than the rim.</summary>
    [Authored] private Transform additionalLowPoint;
    [Authored] private WorldItemData startingFluidData;
    [Authored] private float startingPercentageOfCupFilled;
    [Authored] private bool isPouringEnabled = true;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private AudioSourceHelper pouringQuillfenAudioSource;
    [Authored] private SoundClip dispenseSound;

    private float fluidFullPercent, fluidOverFillPercent;
    private float containerMass, centerOfMassOffsetFromBottom = 0.45f;
    private Vector3 liquidCenterOfMass, emptyCenterOfMass;
    private Color prevFluidColor;
    private bool isParticleCollectionZoneDirty = true;

    // A point that trails the surface like something on a spring: the liquid leans the way it lags behind.
    private Vector3 fluidSurfaceLaggedPos, fluidSurfaceVelocity;
    private SerializedParticleQuantityInfo[] serializedQuantitiesWaitingToApply;

    public event Action<FluidContainerController> OnFluidPartiallyFilled;
    public event Action<FluidContainerController> OnFluidEmptied;

    public ParticleCollectionZone ParticleCollectionZone => particleCollectionZone;

    /// <summary>0 to 1.</summary>
    public float FluidFullPercent => fluidFullPercent;
    public float ContainerRadius => containerRadius;
    public float ContainerHeight => containerHeight;
    public Vector3 Bottom => fluidBottomPosition.Position;
    public WorldItemData StartingFluidData => startingFluidData;
    public float StartingPercentageOfCupFilled => startingPercentageOfCupFilled;
    public bool IsPouringEnabled => isPouringEnabled;

    /// <summary>Millilitres.</summary>
    public float TotalContainerVolume { get; private set; }

    /// <summary>What most of the contents are, or were before the last drop left.</summary>
    public WorldItemData CurrMajorityFluidData { get; private set; }
    public Color FluidColor => prevFluidColor;

    [SaveAndLoad]
    public SerializedParticleQuantityInfo[] SerializedFluidQuantities
    {
        get => particleCollectionZone.Describe();
        set => serializedQuantitiesWaitingToApply = value;
    }

    private Transform Surface => fluid.SurfaceTransform;
    private Body Body => physicsItem != null ? physicsItem.PrimaryRigidbody : null;

    /// <summary>Thick fluids move slower; 1 is as thin as water.</summary>
    private float Thickness => GetViscosity() / WorldItemData.NEUTRAL_FLUID_VISCOSITY;

    // ---- life ----

    protected override void FlexibleAwake()
    {
        if (physicsItem == null) physicsItem = Get<PhysicsItem>();
        if (Body != null) containerMass = Body.Mass;

        var scale = Transform.LocalScale;
        if (scale != Vector3.One) Log.Warning($"Container Fluid System not scaled correctly:{Name}", this);
        TotalContainerVolume = VolumeInMLFromRadiusAndHeight(containerRadius * scale.x, containerHeight * scale.y);

        if (fluid == null)
            fluid = SpawnUtils.SpawnFromTemplate(fluidMeshVisualsControllerTemplate, fluidBottomPosition.Position, fluidBottomPosition.Rotation, fluidBottomPosition);
        particleCollectionZone.SetSurfaceLocationTransform(Surface);
        PrepareToPour();

        if (startingPercentageOfCupFilled > 0f && startingFluidData != null)
        {
            Surface.LocalPosition = new Vector3(0f, startingPercentageOfCupFilled * containerHeight, 0f);
            Log.Warning("Unsure why the temperature is to to room temperature this should be figured out");
            particleCollectionZone.ApplyParticleQuantity(
                startingFluidData, startingFluidData.OverallColor, TotalContainerVolume * startingPercentageOfCupFilled, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
        }
        UpdateStateFromParticleCollectionZone(shouldUpdateMass: false);
        UpdateLowestPositionOnCup();
        CalculateCenterOfMass();
    }

    protected override void OnStarted()
    {
        fluid.SetParticleEffectsBasedOnTemperature(particleCollectionZone.AvgTemperatureCelsius);
        CalmDown();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GlobalPropertyItemStateListener.Instance?.RegisterItem(this);
        isParticleCollectionZoneDirty = true;
        particleCollectionZone.OnParticleIsCollecting += Zone_OnParticleIsCollecting;
        particleCollectionZone.OnParticleQuantityUnitAdded += Zone_OnParticleQuantityUnitAdded;
        particleCollectionZone.OnParticlesBeingRemoved += Zone_OnParticlesBeingRemoved;
        particleCollectionZone.Get<ParticleImpactZone>().OnAnyParticleAppliedUpdate += Zone_OnAnyParticleAppliedUpdate;
        if (particleCollectionZone.TemperatureItem.Alive is { } temperature)
        {
            temperature.OnPreProcessProposedTemperatureChange += Temperature_OnPreProcessProposedTemperatureChange;
            temperature.OnTemperatureChangeWholeUnit += Temperature_OnTemperatureChangeWholeUnit;
        }
        if (physicsItem != null) physicsItem.OnRigidbodyAdded += PhysicsItem_OnRigidbodyAdded;
        fluid.SetParent(this);
        BuildFluid();
        CalmDown(); // the surface begins anew
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GlobalPropertyItemStateListener.Instance?.DeregisterItem(this);
        particleCollectionZone.OnParticleIsCollecting -= Zone_OnParticleIsCollecting;
        particleCollectionZone.OnParticleQuantityUnitAdded -= Zone_OnParticleQuantityUnitAdded;
        particleCollectionZone.OnParticlesBeingRemoved -= Zone_OnParticlesBeingRemoved;
        if (particleCollectionZone.TryGet(out ParticleImpactZone impacts)) impacts.OnAnyParticleAppliedUpdate -= Zone_OnAnyParticleAppliedUpdate;
        if (particleCollectionZone.TemperatureItem is { } temperature)
        {
            temperature.OnPreProcessProposedTemperatureChange -= Temperature_OnPreProcessProposedTemperatureChange;
            temperature.OnTemperatureChangeWholeUnit -= Temperature_OnTemperatureChangeWholeUnit;
        }
        if (physicsItem is not null) physicsItem.OnRigidbodyAdded -= PhysicsItem_OnRigidbodyAdded;
        isCurrentlyPouring = false;
        stream.Remove();
        sound.Stop();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (serializedQuantitiesWaitingToApply is not { } saved) return;

        particleCollectionZone.Restore(saved);
        serializedQuantitiesWaitingToApply = null;
        UpdateStateFromParticleCollectionZone(shouldUpdateMass: false);
        UpdateLowestPositionOnCup();
        UpdateMass();
        CalmDown();
    }

    protected override void OnFrame()
    {
        if (isParticleCollectionZoneDirty) UpdateStateFromParticleCollectionZone(shouldUpdateMass: true);
        if (fluidFullPercent > 0f) UpdateFluid();
        else RunDry();

        if (!ShouldPour() && isCurrentlyPouring && Time.FrameCount > lastFrameOfManualPour) StopPouring(instant: true);
    }

    protected override void OnLateFrame()
    {
        sound.Update();
        if (fluidFullPercent > 0f) TrailSurface();
    }

    // ---- contents ----

    /// <summary>Adds fluid until the vessel is so full, 0 to 1. One that is fuller stays as it is.</summary>
    /// <param name="incomingFluid">What comes in.</param>
    /// <param name="desiredPercentage">0 to 1.</param>
    /// <param name="temperature">Celsius; -300 for that of a room.</param>
    public void FillToAmount(WorldItemData incomingFluid, float desiredPercentage, float temperature) =>
        FillToAmount(incomingFluid, desiredPercentage, incomingFluid.OverallColor, temperature);

    /// <inheritdoc cref="FillToAmount(WorldItemData, float, float)"/>
    public void FillToAmount(WorldItemData incomingFluid, float desiredPercentage, Color fluidColor, float temperature)
    {
        // What the vessel holds by now: its level is a frame old.
        float missing = (desiredPercentage * TotalContainerVolume) - particleCollectionZone.GetTotalQuantity();
        if (!(missing > 0f)) return;

        if (temperature == UnspecifiedTemperature) temperature = TemperatureManager.ROOM_TEMPERATURE_CELSIUS;
        particleCollectionZone.ApplyParticleQuantity(incomingFluid, fluidColor, missing, temperature);
        ContentsChanged();
    }

    public void Empty()
    {
        particleCollectionZone.Clear();
        ContentsChanged();
    }

    /// <summary>Takes so many millilitres of all fluids in proportion, into a record of what leaves.</summary>
    public void RemoveParticleQuantity(float amount, FluidImpactParticleManager.FluidImpactDetails details)
    {
        particleCollectionZone.RemoveParticleQuantity(amount, details);
        ContentsChanged();
    }

    public static float VolumeInMLFromRadiusAndHeight(float radiusMeters, float heightMeters) =>
        MathF.PI * radiusMeters * radiusMeters * heightMeters * CUBIC_METERS_TO_ML;

    public float GetViscosity() =>
        CurrMajorityFluidData != null ? MathF.Max(CurrMajorityFluidData.ViscosityAsFluid, SmallestViscosity) : WorldItemData.NEUTRAL_FLUID_VISCOSITY;

    private void ContentsChanged()
    {
        isParticleCollectionZoneDirty = true;
        StateChanged();
    }

    private void Zone_OnParticleIsCollecting(ParticleCollectionZone zone, WorldItemData fluidData, float quantity)
    {
        ContentsChanged(); // the game may be saved before the next frame
        ReportFilled();
    }

    private void Zone_OnParticleQuantityUnitAdded(ParticleCollectionZone zone, WorldItemData fluidData) => ReportFilled();
    private void Zone_OnParticlesBeingRemoved(ParticleCollectionZone zone) => isParticleCollectionZoneDirty = true;

    private void Zone_OnAnyParticleAppliedUpdate(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact) =>
        fluid.ShowRipples(impact.pos, 0.5f);

    /// <summary>Says how full it is, unless a saved game has filled it: nobody has poured that.</summary>
    private void ReportFilled()
    {
        if (serializedQuantitiesWaitingToApply is null) Report(WorldEvents.FILLED_TO_AMOUNT, fluidFullPercent);
    }

    private void Report(string verb, float amount)
    {
        WorldEventsManager.Instance?.EventOccurredSingleItemWithAmount(WorldItem.Data, verb, amount);
    }

    private void UpdateStateFromParticleCollectionZone(bool shouldUpdateMass)
    {
        float ratio = particleCollectionZone.GetTotalQuantity() / TotalContainerVolume;
        fluidFullPercent = MathF.Min(ratio, 1f);
        fluidOverFillPercent = MathF.Max(ratio - 1f, 0f);
        if (ratio > 0f)
        {
            CurrMajorityFluidData = particleCollectionZone.MajorityFluidData;
            var color = particleCollectionZone.CalculateCombinedFluidColor(forceRecalculation: false);
            if (color != prevFluidColor)
            {
                stream.SetColor(color);
                fluid.SetFluidColor(color);
                prevFluidColor = color;
            }
        }
        if (shouldUpdateMass) UpdateMass();
        StateChanged();
    }

    // ---- warmth ----

    /// <summary>Liquid can't grow hotter than 100 degrees: what is too much turns some of it into steam.</summary>
    private void Temperature_OnPreProcessProposedTemperatureChange(ProposedTemperatureChange change)
    {
        if (fluidFullPercent <= 0f || change.NewTemperature <= TemperatureItem.MIN_TEMP_FOR_BOIL) return;

        float excess = MathF.Min(change.NewTemperature - TemperatureItem.MIN_TEMP_FOR_BOIL, MAX_DEGREES_TO_DISPERSE_THROUGH_EVAPORATION_PER_TICK);
        var fluids = particleCollectionZone.ParticleQuantities;
        float share = excess * BASE_ML_EVAPORATED_PER_DEGREE / fluids.Count;
        for (int i = 0; i < fluids.Count;)
        {
            particleCollectionZone.RemoveParticleQuantity(fluids[i], share * (1f - fluids[i].FluidData.ViscosityAsFluid), out bool isGone);
            if (!isGone) i++;
        }
        change.SetNewTemperature(change.NewTemperature - excess);
        isParticleCollectionZoneDirty = true;
    }

    private void Temperature_OnTemperatureChangeWholeUnit(TemperatureItem temperature)
    {
        if (fluid.SceneObject.ActiveSelf) fluid.SetParticleEffectsBasedOnTemperature(particleCollectionZone.AvgTemperatureCelsius);
        Report(WorldEvents.HEATED_TO_DEGREES, temperature.TemperatureCelsius);
    }

    // ---- weight ----

    /// <summary>It may have been filled while it hung somewhere, as in a machine.</summary>
    private void PhysicsItem_OnRigidbodyAdded(PhysicsItem item) => UpdateMass();

    private void UpdateMass()
    {
        var body = Body;
        if (body == null) return;

        body.CenterOfMass = fluidFullPercent < 0.05f ? emptyCenterOfMass : liquidCenterOfMass;
        body.Mass = containerMass + (fluidFullPercent * TotalContainerVolume * CC_TO_KG_WATER);
    }

    private void CalculateCenterOfMass()
    {
        var body = Body;
        if (body != null)
        {
            var bounds = physicsItem.LocalBounds;
            emptyCenterOfMass = body.CenterOfMass;
            liquidCenterOfMass = MathUtils.SetY(emptyCenterOfMass, bounds.Min.y + (bounds.Size.y * centerOfMassOffsetFromBottom));
            UpdateMass();
            return;
        }
        if (PickupableItem != null) Log.Error($"Couldn't find a PhysicsItem and Rigidbody on {this} to calculate the center of mass.", this);
        liquidCenterOfMass = emptyCenterOfMass;
    }

    // ---- surface ----

    /// <summary>Shows the walls and the bottom of the liquid too, as for a vessel that has become see-through. Once both show, that is final.</summary>
    public void ShowSidesAndBottom(bool sides, bool bottom)
    {
        if (showFluidSides && showFluidBottom) return;

        (showFluidSides, showFluidBottom) = (sides, bottom);
        BuildFluid();
    }

    private void BuildFluid()
    {
        if (numFluidSides > 0) fluid.BuildMesh(numFluidSides, showFluidSides, showFluidBottom);
    }

    private void UpdateFluid()
    {
        UpdateFluidMovement();
        bool isAwake = Body != null && !Body.IsAsleep;
        if (isAwake) UpdateLowestPositionOnCup();
        if (isAwake || fluidFullPercent >= 1f || isParticleCollectionZoneDirty)
        {
            isParticleCollectionZoneDirty = false;
            if (isPouringEnabled) PourOutOverfilledLiquid();
        }
        if (fluid.SceneObject.ActiveSelf) return;

        OnFluidPartiallyFilled?.Invoke(this);
        fluid.SceneObject.SetActive(true);
        fluid.SetParticleEffectsBasedOnTemperature(particleCollectionZone.AvgTemperatureCelsius);
    }

    private void RunDry()
    {
        if (fluid.SceneObject.ActiveSelf)
        {
            OnFluidEmptied?.Invoke(this);
            StopPouring(instant: true);
            fluid.SceneObject.SetActive(false);
            fluid.SetParticleEffectsBasedOnTemperature(-100f);
        }
        isParticleCollectionZoneDirty = false;
    }

    private void UpdateFluidMovement()
    {
        var lag = Surface.Position - fluidSurfaceLaggedPos;
        if (lag == Vector3.Zero && fluidFullPercent < 1f && !isParticleCollectionZoneDirty) return;

        if (lag.LengthSquared > 1f) lag = Vector3.Zero; // carried off, not moved
        var swing = MathUtils.SetY(lag, 0f) / (3f * GetViscosity());
        if (IsLedByPointer) swing = Vector3.ClampLength(swing, MostSwing * fluid.SlopeToRim);
        fluid.UpdateMesh((swing + Vector3.Up).Normalized);
    }

    /// <summary>A mouse jerks a hand about as nobody would who carries a full cup. So what is in it swings about, and not over the rim.</summary>
    private bool IsLedByPointer => PickupableItem is { IsCurrInHand: true, CurrInteractableHand.IsLedByPointer: true };

    /// <summary>It was put there at once, which is no reason to spill.</summary>
    public void CalmDown() => (fluidSurfaceLaggedPos, fluidSurfaceVelocity) = (Surface.Position, Vector3.Zero);

    private void TrailSurface()
    {
        var lag = Surface.Position - fluidSurfaceLaggedPos;
        if (lag == Vector3.Zero && fluidSurfaceVelocity == Vector3.Zero) return;

        if (lag.LengthSquared < 1f)
        {
            fluidSurfaceVelocity += lag * (Time.Delta / Thickness * 200f);
            fluidSurfaceLaggedPos += fluidSurfaceVelocity * Time.Delta;
        }
        else fluidSurfaceLaggedPos = Surface.Position;
        fluidSurfaceVelocity *= 1f - (2.5f * Time.Delta);
    }
}

namespace QuillfenVR;

/// <summary>Liquid on its way: what leaves a vessel arrives below when its stream has had time to fall, and splashes there.</summary>
/// <remarks>
/// Who pours takes a record, fills it and queues it; a record that isn't queued must be given back.
/// One manager serves all places: what is in the air when the player travels still arrives.
/// </remarks>
[Order(Wake = OrderAttribute.Managers)]
public partial class FluidImpactParticleManager : Component
{
    private const int PoolSize = 400;

    // So much before its time, or the splash would come after the stream's end.
    private const float Earlier = 0.02f;
    private const float SecondsBetweenWarnings = 0.5f;
    private static readonly PerWorld<FluidImpactParticleManager> _instance = new();

    [Authored] private FluidImpactParticleEffect defaultImpactEffect = new();
    [Authored] private FluidImpactParticleEffect[] customImpactEffects = [];

    private readonly List<FluidImpactDetails> pool = new(PoolSize);
    private readonly List<FluidImpactDetails> fluidImpactDetailsList = new(PoolSize);
    private readonly Dictionary<FluidImpactDetails.FluidImpactType, FluidImpactParticleEffect> customImpactEffectLookup = [];

    // Records up to this place are lent out.
    private int nextPoolIndex = -1;

    // Splashes show in every so many frames.
    private int showParticleEffectFrameIndex = 2;
    private float timeOfLastInsufficentPooledItemsWarning = -1f;

    public static FluidImpactParticleManager Instance => _instance.Value;

    protected override void OnCreated()
    {
        if (_instance.Value != null)
        {
            Destroy(SceneObject);
            return;
        }
        _instance.Value = this;
        for (int i = 0; i < PoolSize; i++) pool.Add(new FluidImpactDetails());
        defaultImpactEffect.UpdateMainModule();
        foreach (var effect in customImpactEffects)
        {
            effect.UpdateMainModule();
            customImpactEffectLookup[effect.ImpactType] = effect;
        }
    }

    protected override void OnEnabled()
    {
        if (!GlobalParticleLifeTracker.Instance) return;

        foreach (var effect in customImpactEffects) effect.Track(GlobalParticleLifeTracker.Instance);
        defaultImpactEffect.Track(GlobalParticleLifeTracker.Instance);
    }

    protected override void OnDisabled()
    {
        if (!GlobalParticleLifeTracker.Instance) return;

        foreach (var effect in customImpactEffects) effect.Untrack(GlobalParticleLifeTracker.Instance);
        defaultImpactEffect.Untrack(GlobalParticleLifeTracker.Instance);
    }

    protected override void OnDestroyed()
    {
        if (ReferenceEquals(_instance.Value, this)) _instance.Value = null;
    }

    // ---- records ----

    public bool HasPoolExceededLimit => nextPoolIndex + 1 >= pool.Count;

    /// <summary>A record to fill; none when so much liquid is in the air that nobody would miss this.</summary>
    public FluidImpactDetails FetchPooledFluidImpactDetails()
    {
        if (!HasPoolExceededLimit) return pool[++nextPoolIndex];

        if (Time.Now - timeOfLastInsufficentPooledItemsWarning > SecondsBetweenWarnings)
        {
            timeOfLastInsufficentPooledItemsWarning = Time.Now;
            Log.Warning("Insufficent Pooled Fluid Impact (ignore impact)", this);
        }
        return null;
    }

    public void ReleasePooledFluidImpactDetails(FluidImpactDetails details)
    {
        details.Clear();
        pool[nextPoolIndex--] = details;
    }

    /// <summary>Queues a filled record until its time. Of those that are due together the newest comes first.</summary>
    public void AddFluidImpact(FluidImpactDetails details)
    {
        details.time -= Earlier;
        int at = fluidImpactDetailsList.Count;
        while (at > 0 && fluidImpactDetailsList[at - 1].time >= details.time) at--;
        fluidImpactDetailsList.Insert(at, details);
    }

    // ---- arrivals ----

    protected override void OnFrame()
    {
        while (fluidImpactDetailsList.Count > 0 && fluidImpactDetailsList[0] is var due && due.time <= Time.Now)
        {
            fluidImpactDetailsList.RemoveAt(0); // first, since the arrival may make something else pour
            try
            {
                Arrive(due);
            }
            finally
            {
                ReleasePooledFluidImpactDetails(due);
            }
        }
    }

    private void Arrive(FluidImpactDetails impact)
    {
        bool show = true;
        if (impact.zone != null)
        {
            impact.zone.ApplyFluidImpact(impact);
            show = impact.zone.UseAutomaticImpactParticleEffect;
        }
        if (!show || Time.FrameCount % showParticleEffectFrameIndex != 0) return;

        var effect = customImpactEffectLookup.GetValueOrDefault(impact.GetImpactType(), defaultImpactEffect);
        effect.Emit(impact.pos, impact.particleColor);
    }

    /// <summary>One portion of liquid in the air.</summary>
    public partial class FluidImpactDetails
    {
        /// <summary>How a fluid splashes.</summary>
        public enum FluidImpactType { Default, Bubble }

        private readonly CollectedParticleQuantityInfo[] fluidQuantities = new CollectedParticleQuantityInfo[ParticleCollectionZone.MAX_NUM_OF_PARTICLES_COLLECTED];
        private int numOfFluids;

        /// <summary>Where it lands.</summary>
        public Vector3 pos;

        /// <summary>When it lands, on the game clock; -1 while the record is free.</summary>
        public float time = -1f;

        /// <summary>What it lands in; none where it only splashes.</summary>
        public ParticleImpactZone zone;

        /// <summary>Millilitres.</summary>
        public float totalAmountOfFluid;
        public Color particleColor;
        public float temperatureCelsius;

        public FluidImpactDetails()
        {
            for (int i = 0; i < fluidQuantities.Length; i++) fluidQuantities[i] = new CollectedParticleQuantityInfo();
        }

        public ReadOnlySpan<CollectedParticleQuantityInfo> Fluids => fluidQuantities.AsSpan(0, numOfFluids);

        /// <summary>Adds a fluid, and its quantity to the total. There is room for as many as a vessel holds.</summary>
        public void Add(WorldItemData fluid, Color color, float quantityML)
        {
            if (numOfFluids == fluidQuantities.Length) return;

            fluidQuantities[numOfFluids++].SetValuesDirectly(fluid, color, quantityML);
            totalAmountOfFluid += quantityML;
        }

        public void Clear()
        {
            zone = null;
            time = -1f;
            numOfFluids = 0;
            totalAmountOfFluid = 0f;
        }

        /// <summary>The first one that isn't the default.</summary>
        public FluidImpactType GetImpactType()
        {
            foreach (var fluid in Fluids)
                if (fluid.FluidData.FluidImpactType != FluidImpactType.Default) return fluid.FluidData.FluidImpactType;
            return FluidImpactType.Default;
        }
    }
}

/// <summary>How an arrival looks: a particle, and one of each system below it, in the liquid's colour.</summary>
public class FluidImpactParticleEffect
{
    [Authored] private FluidImpactParticleManager.FluidImpactDetails.FluidImpactType impactType;
    [Authored] private ParticleSystem particles;

    /// <summary>Moves to each splash.</summary>
    [Authored] private Transform particleContainer;

    private ParticleSystem[] systems = [];

    public FluidImpactParticleManager.FluidImpactDetails.FluidImpactType ImpactType => impactType;
    public ParticleSystem Particles => particles;

    /// <summary>Looks up what is emitted. Call it when systems have come or gone.</summary>
    public void UpdateMainModule() => systems = particles == null ? [] : particles.AllBelow<ParticleSystem>(includeInactive: true);

    public void Emit(Vector3 position, Color color)
    {
        if (particleContainer != null) particleContainer.Position = position;
        foreach (var system in systems)
        {
            system.Color = color;
            system.Play(withChildren: false); // one that rests isn't drawn
            system.Emit(1);
        }
    }

    internal void Track(GlobalParticleLifeTracker tracker)
    {
        foreach (var system in systems) tracker.RegisterParticleSystem(system);
    }

    internal void Untrack(GlobalParticleLifeTracker tracker)
    {
        foreach (var system in systems) tracker.UnregisterParticleSystem(system);
    }
}

namespace QuillfenVR;

/// <summary>What all that pours has in common: a stream to see, and the portions of liquid that go along with it.</summary>
internal sealed class PourStream
{
    /// <summary>Seconds after its end until the last drops have fallen.</summary>
    private const float TimeToRunDry = 3f;

    private readonly FluidParticleRaycastEmitter emitter;
    private readonly FluidOverflowParticle particles;
    private readonly FluidParticleEmitCollisionInfo fall = new();
    private readonly TimeManager.DelegateTimeComplete deactivate;
    private FluidImpactParticleManager impacts;
    private bool isDeactivationDue;

    /// <summary>Hangs a copy of the stream's template on a spout, still dry.</summary>
    public PourStream(FluidParticleRaycastEmitter emitter, FluidOverflowParticle template, Transform spout)
    {
        this.emitter = emitter;
        particles = SpawnUtils.SpawnFromTemplate(template, spout.Position, spout.Rotation, spout);
        particles.SetEmissionMultiplier(0f, instant: true);
        particles.SceneObject.SetActive(false);
        deactivate = Deactivate;
    }

    public Transform Transform => particles.Transform;
    public bool IsZeroGravity { get; set; }

    /// <summary>None where nothing can be poured.</summary>
    public FluidImpactParticleManager Impacts => impacts != null ? impacts : impacts = FluidImpactParticleManager.Instance;

    public void SetColor(Color color) => particles.SetColor(color);

    public void Begin(bool instant)
    {
        particles.SceneObject.SetActive(true);
        particles.SetEmissionMultiplier(1f, instant);
        CancelDeactivation();
    }

    public void End(bool instant)
    {
        particles.SetEmissionMultiplier(0f, instant);
        if (isDeactivationDue) return;

        isDeactivationDue = true;
        TimeManager.Invoke(deactivate, TimeToRunDry);
    }

    public void Remove()
    {
        CancelDeactivation();
        if (particles != null) particles.SceneObject.SetActive(false);
    }

    /// <summary>A record to fill; none, with a word in the log where it is nobody's fault, when there is none to be had.</summary>
    public FluidImpactParticleManager.FluidImpactDetails Fetch()
    {
        var details = Impacts.FetchPooledFluidImpactDetails();
        if (details is null && !Impacts.HasPoolExceededLimit) Log.Warning("FluidImpactDetails was returned as null and pool limit was not exceeded");
        return details;
    }

    /// <summary>Sends a filled record down from a point in the world. False when it would fall too far: the caller gives the record back.</summary>
    public bool TryLaunch(FluidImpactParticleManager.FluidImpactDetails details, Vector3 from, ParticleCollectionZone ignoredZone, Body ignoredBody)
    {
        emitter.DispensingFluidQuantity(from, Vector3.Down, ignoredZone, ignoredBody, fall);
        float lifetime = particles.SetLifetimeUsingDistance(fall.distanceToHit, IsZeroGravity);
        if (Impacts == null
            || fall.distanceToHit >= FluidParticleRaycastEmitter.MAX_PARTICLE_DISTANCE
            || lifetime >= FluidParticleRaycastEmitter.MAX_TIME_TO_IMPACT)
        {
            return false;
        }

        details.pos = from + (Vector3.Down * fall.distanceToHit);
        details.zone = fall.zone;
        details.time = Time.Now + lifetime;
        Impacts.AddFluidImpact(details);
        return true;
    }

    private void Deactivate()
    {
        isDeactivationDue = false;
        if (particles != null) particles.SceneObject.SetActive(false);
    }

    private void CancelDeactivation()
    {
        if (!isDeactivationDue) return;

        isDeactivationDue = false;
        TimeManager.CancelInvoke(deactivate);
    }
}

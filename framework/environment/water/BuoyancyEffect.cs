namespace QuillfenVR;

/// <summary>Something that the water does once at a place: a splash, a ring, a few bubbles.</summary>
public class BuoyancyEffect : Component
{
    private const float LeastRing = 0.15f; // metres

    /// <param name="position">In the world.</param>
    /// <param name="source">What floats there.</param>
    public virtual void Play(Vector3 position, BuoyancyBodyController source) { }

    /// <summary>The size of a ring that stays within its tub. In open water that is its own.</summary>
    private protected static float InWater(float size, Vector3 position, BuoyancyBodyController source) =>
        source.ActiveFluidArea.Alive is { } area ? MathF.Min(size, MathF.Max(2f * area.DistanceToShore(position), LeastRing)) : size;

    private protected static void Track(ParticleSystem system, bool isTracked)
    {
        if (system == null || !GlobalParticleLifeTracker.Instance) return;

        if (isTracked) GlobalParticleLifeTracker.Instance.RegisterParticleSystem(system);
        else GlobalParticleLifeTracker.Instance.UnregisterParticleSystem(system);
    }
}

/// <summary>One particle for each call, if wanted as large as the body.</summary>
public class BuoyancyParticleEffect : BuoyancyEffect
{
    [Authored] private ParticleSystem particle;
    [Authored] private bool scaleWithBodySize;

    private float originalSize;

    protected override void OnCreated() => originalSize = particle.Size.High;
    protected override void OnEnabled() => Track(particle, true);
    protected override void OnDisabled() => Track(particle, false);

    public override void Play(Vector3 position, BuoyancyBodyController source)
    {
        Transform.Position = position;
        if (scaleWithBodySize) particle.Size = InWater(originalSize * source.PhysicsItem.LocalBounds.Size.Length, position, source);
        particle.Play(withChildren: false); // one that rests isn't drawn
        particle.Emit(1);
    }
}

/// <summary>An animated model, as of a bubble that wobbles upwards.</summary>
public class BuoyancySpawningEffect : BuoyancyEffect
{
    [Authored] private AnimationWithCompleteEvent animatedEffectPrefab;

    /// <summary>Metres around the place.</summary>
    [Authored] private float radius = 0.1f;
    [Authored] private int poolCount = 10;

    private readonly Action<AnimationWithCompleteEvent> takeBack;
    private ObjectPool<AnimationWithCompleteEvent> effectPool;

    public BuoyancySpawningEffect() => takeBack = TakeBack; // once, not for each of a hundred bubbles a second

    protected override void OnCreated() => effectPool = new ObjectPool<AnimationWithCompleteEvent>(animatedEffectPrefab, poolCount, Transform);

    public override void Play(Vector3 position, BuoyancyBodyController source)
    {
        var effect = effectPool.Fetch(position + (SharedRandom.InsideSphere * radius), Quaternion.Identity);
        if (effect == null) return;

        effect.OnFinished += takeBack;
        effect.Play();
    }

    private void TakeBack(AnimationWithCompleteEvent effect)
    {
        effect.OnFinished -= takeBack;
        effectPool.Release(effect);
    }
}

/// <summary>Drops and a ring; on weak devices the ring alone.</summary>
public class BuoyancySplashEffect : BuoyancyEffect
{
    [Authored] private ParticleSystem splashParticle, rippleParticle;

    private float originalSize;

    protected override void OnCreated() => originalSize = rippleParticle.Size.High;

    protected override void OnEnabled()
    {
        Track(splashParticle, true);
        Track(rippleParticle, true);
    }

    protected override void OnDisabled()
    {
        Track(splashParticle, false);
        Track(rippleParticle, false);
    }

    public override void Play(Vector3 position, BuoyancyBodyController source)
    {
        Transform.Position = position;
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard) splashParticle.Play();
        rippleParticle.Size = InWater(originalSize, position, source);
        rippleParticle.Play();
    }
}

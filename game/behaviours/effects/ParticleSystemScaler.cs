/// <summary>Grows out of nothing with each round of its particles; after the last one it is gone.</summary>
public class ParticleSystemScaler : Component
{
    [Authored] private ParticleSystem rootParticleSystem;

    /// <summary>Seconds to full size.</summary>
    [Authored] private float scaleDuration;

    private float timer;

    protected override void OnFrame()
    {
        timer += Time.Delta;
        Transform.LocalScale = Vector3.One * (scaleDuration > 0f ? Maths.Clamp01(timer / scaleDuration) : 1f);
        if (timer < rootParticleSystem.Duration - Time.Delta) return;

        timer = 0f;
        if (!rootParticleSystem.Loops) Destroy(SceneObject);
    }
}

/// <summary>Lets a system make its first particle while nobody looks, so that the first real one doesn't hold up the game.</summary>
public class ParticleSystemInitializer : Component
{
    [Authored] private ParticleSystem _particleSystem;

    protected override void OnCreated()
    {
        if (_particleSystem == null || _particleSystem.PlaysWhenEnabled || _particleSystem.IsPlaying || _particleSystem.Count > 0) return;

        _particleSystem.Emit(1);
        _particleSystem.Stop(withChildren: true, clears: true);
    }
}

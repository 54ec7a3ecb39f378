using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Fires one coloured ball after the other out of its end, and then is only a tube.</summary>
public class RomanCandleController : ExplosiveObject_Legacy
{
    [Authored] private RomanCandleBurstController burstPrefab;

    /// <summary>A flash for each shot, and a fuse that burns meanwhile.</summary>
    [Authored] private ParticleSystem fireEffect, fuseEffect;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private int numberOfBursts = 8;
    [Authored] private float timeBetweenBursts = 1.5f;
    [Authored] private Transform burstLaunchPoint;
    [Authored] private SoundClip launchSfx;

    private ObjectPool<RomanCandleBurstController> burstPool;
    private SceneObject bursts;
    private int fired;
    private bool isFiring;

    protected override void OnStarted() => PrepareBursts();

    /// <summary>They fly where the candle is now, not where it came from.</summary>
    private void PrepareBursts()
    {
        if (bursts)
        {
            bursts.Transform.SetParent(this.GetTransientSceneRoot());
            return;
        }
        bursts = new("RomanCandleBursts", this.GetTransientSceneRoot());
        burstPool = new(burstPrefab, numberOfBursts, bursts.Transform);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (isFiring) Start(Fire());
    }

    protected override void OnDestroyed() => Destroy(bursts);

    protected override void Explode()
    {
        HasExploded = isFiring = true;
        Start(Fire());
    }

    private IEnumerator Fire()
    {
        fuseEffect.Play();
        yield return Wait.Seconds(timeBetweenBursts);

        while (fired < numberOfBursts)
        {
            fired++;
            fireEffect.Play();
            audioSourceHelper.Play(launchSfx);
            PrepareBursts();
            burstPool.Fetch(burstLaunchPoint.Position, burstLaunchPoint.Rotation).Shoot(burstPool);
            yield return Wait.Seconds(timeBetweenBursts);
        }
        fuseEffect.Stop();
        isFiring = false;
    }
}

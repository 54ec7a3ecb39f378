/*
 * Turns the single explosion of the base class into a row of shots. The base burns the fuse and
 * calls Explode, which here starts the Fire coroutine and leaves the tube in the world. Fired is
 * saved and counts the shots, so Fire can go on after disabling or loading without repeating any.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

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

    private CandleBursts bursts;
    private bool isFiring;

    /// <summary>How many balls have left it.</summary>
    [SaveAndLoad] public int Fired { get; set; }

    /// <summary>
    /// HasExploded is already true at the first shot, so isFiring keeps the trembling available to
    /// a hand that grabs it between shots.
    /// </summary>
    protected override bool IsBurning => base.IsBurning || isFiring;

    protected override void OnStarted()
    {
        bursts = new(burstPrefab, numberOfBursts);
        bursts.Prepare(this);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (isFiring) Start(Fire());
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        bursts?.Destroy();
    }

    public override void DeserializationCompleted()
    {
        // Must come before the base call, which reads it to place the fuse and to decide whether
        // to count down. With 8 balls, Fired 3 leaves five to shoot, 8 leaves an empty tube, and 0
        // leaves the base to burn the fuse if it is lit.
        HasExploded = Fired > 0;
        base.DeserializationCompleted();
        isFiring = HasExploded && Fired < numberOfBursts;
        if (isFiring && IsActive) Start(Fire());
    }

    protected override void Explode()
    {
        HasExploded = isFiring = true;
        Start(Fire());
    }

    private IEnumerator Fire()
    {
        fuseEffect.Play();
        // By default the first ball leaves after 1.5 seconds, the eighth after 12, and firing ends
        // at 13.5.
        yield return Wait.Seconds(timeBetweenBursts);

        while (Fired < numberOfBursts)
        {
            // Counted before StateChanged, so that the new number is there when the change is
            // announced.
            Fired++;
            StateChanged();
            fireEffect.Play();
            audioSourceHelper.Play(launchSfx);
            bursts.Shoot(this, burstLaunchPoint);
            yield return Wait.Seconds(timeBetweenBursts);
        }
        fuseEffect.Stop();
        Trembling.End();
        isFiring = false;
    }
}

using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Pull off its fuse, and it fires a salvo. Put the fuse back, and it stops, ready for the next one.</summary>
public class PartyRomanCandle_Controller : Component, IWorksByTrigger
{
    private const float SoundFade = 0.2f;

    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachPoint fuseAttach;
    [Authored] private RomanCandleBurstController burstPrefab;
    [Authored] private int numberOfBursts = 8;
    [Authored] private float timeBetweenBursts = 1.5f;
    [Authored] private Transform burstLaunchPoint;

    /// <summary>A flash for each shot, and a fire that burns meanwhile.</summary>
    [Authored] private ParticleSystem fireEffect, fuseEffect;
    [Authored] private AudioSourceHelper launchSource, fuseSource;
    [Authored] private SoundClip launchSfx, loopClip;

    /// <summary>Kicks it back by so many newton seconds while nobody holds it.</summary>
    [Authored] private float recoil = 2.2f;

    private CandleBursts bursts;
    private Routine shootingRoutine;

    public bool IsShooting => shootingRoutine is { IsRunning: true };

    protected override void OnStarted()
    {
        bursts = new(burstPrefab, numberOfBursts);
        bursts.Prepare(this);
    }

    protected override void OnEnabled()
    {
        fuseAttach.OnChildDetached += FuseTaken;
        fuseAttach.OnChildAttached += FuseBack;
    }

    protected override void OnDisabled()
    {
        fuseAttach.OnChildDetached -= FuseTaken;
        fuseAttach.OnChildAttached -= FuseBack;
    }

    protected override void OnDestroyed() => bursts?.Destroy();

    /// <summary>Only a hand does that: a saved candle that comes back without its fuse has been fired.</summary>
    private void FuseTaken(AttachPoint point, Attachment fuse)
    {
        bool isPulled = grabbable.IsCurrInHand || fuse.ChildItem.GrabbableItem.IsCurrInHand;
        if (IsActive && isPulled && !IsShooting) shootingRoutine = Start(Shoot());
    }

    private void FuseBack(AttachPoint point, Attachment fuse) => Stop(shootingRoutine);

    protected override void OnFrame()
    {
        if (!grabbable.IsCurrInHand || !fuseAttach.IsAttached || !grabbable.CurrInteractableHand.IsSqueezedButton()) return;

        // A thumb flicks it away.
        var fuse = fuseAttach.Attachments[0].ChildItem;
        fuse.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        fuse.Rigidbody.Velocity += burstLaunchPoint.Forward + burstLaunchPoint.Right;
    }

    private IEnumerator Shoot()
    {
        fuseEffect.Play();
        (fuseSource.Loop, fuseSource.VolumeScale) = (true, 1f); // after the last fuse it has faded
        fuseSource.Play(loopClip);
        try
        {
            for (int i = 0; i < numberOfBursts; i++)
            {
                yield return Wait.Seconds(timeBetweenBursts);

                fireEffect.Play();
                launchSource.Play(launchSfx);
                bursts.Shoot(this, burstLaunchPoint);
                if (grabbable.IsCurrInHand) grabbable.CurrInteractableHand.HapticsController.BeginBasicHaptic(500f, 0.1f);
                else if (TryGet(out Body body) && !body.IsKinematic) body.AddForce(burstLaunchPoint.Forward * -recoil, ForceKind.Impulse);
            }
            yield return Wait.Seconds(timeBetweenBursts);
        }
        finally
        {
            if (fuseEffect) fuseEffect.Stop();
            if (fuseSource) fuseSource.FadeOutAndStop(SoundFade);
        }
    }
}

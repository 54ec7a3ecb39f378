using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The water gun in its head, and who sits before the air.
public partial class WhaleController
{
    private const float Reach = 5f, SecondsToHit = 0.1f, BlinkSeconds = 0.2f;
    private const int Blinks = 4;

    [Authored] private AttachPoint gunYawCrankAttachPoint, gunPitchCrankAttachPoint;
    [Authored] private GrabbableHinge gunYawCrankHinge, gunPitchCrankHinge;
    [Authored] private Transform gunPivot;

    /// <summary>It fires when it is pulled all the way down.</summary>
    [Authored] private GrabbableSlider gunShootButton;
    [Authored] private AudioSourceHelper gunErrorAudio, gunShootAudio;
    [Authored] private ParticleSystem gunShootPfx;
    [Authored] private SceneObject gunErrorText;

    // Degrees, for a whole turn of a crank, and from end to end.
    [Authored] private float gunCrankTurnRatio = 45f, minGunPitch = -60f, maxGunPitch = 60f;
    [Authored] private WorldItemData octopusData;

    /// <summary>It clings to the vent: only water drives it away.</summary>
    [Authored] private AttachPoint octopusSeat;

    /// <summary>Metres a second.</summary>
    [Authored] private float gunHitForce = 5f;

    private Routine showGunErrorCoroutine;
    private float prevGunYawCrankVal, prevGunPitchCrankVal, targetGunYaw, targetGunPitch;

    private bool HasBothHandles => gunYawCrankHinge.Grabbable.Enabled && gunPitchCrankHinge.Grabbable.Enabled;

    private void ListenToGun()
    {
        gunYawCrankAttachPoint.OnChildAttached += YawHandlePutOn;
        gunPitchCrankAttachPoint.OnChildAttached += PitchHandlePutOn;
        gunYawCrankHinge.Grabbable.OnGrabbed += Crank_OnGrabbed;
        gunPitchCrankHinge.Grabbable.OnGrabbed += Crank_OnGrabbed;
        gunYawCrankHinge.Grabbable.OnGrabbedUpdate += YawCrank_OnGrabbedUpdate;
        gunPitchCrankHinge.Grabbable.OnGrabbedUpdate += PitchCrank_OnGrabbedUpdate;
        gunShootButton.OnLowerLocked += ShootButton_OnLowerLocked;
    }

    private void StopListeningToGun()
    {
        if (gunYawCrankAttachPoint) gunYawCrankAttachPoint.OnChildAttached -= YawHandlePutOn;
        if (gunPitchCrankAttachPoint) gunPitchCrankAttachPoint.OnChildAttached -= PitchHandlePutOn;
        if (gunYawCrankHinge) gunYawCrankHinge.Grabbable.OnGrabbed -= Crank_OnGrabbed;
        if (gunPitchCrankHinge) gunPitchCrankHinge.Grabbable.OnGrabbed -= Crank_OnGrabbed;
        if (gunYawCrankHinge) gunYawCrankHinge.Grabbable.OnGrabbedUpdate -= YawCrank_OnGrabbedUpdate;
        if (gunPitchCrankHinge) gunPitchCrankHinge.Grabbable.OnGrabbedUpdate -= PitchCrank_OnGrabbedUpdate;
        if (gunShootButton) gunShootButton.OnLowerLocked -= ShootButton_OnLowerLocked;
    }

    // ---- aiming ----
    private void ReadGunAngles()
    {
        var angles = gunPivot.LocalEulerAngles;
        (targetGunPitch, targetGunYaw) = (AngleUtils.NormalizedAngle(angles.x), AngleUtils.NormalizedAngle(angles.y));
    }

    private void YawHandlePutOn(AttachPoint point, Attachment attachment)
    {
        CrankController.PutOn(gunYawCrankHinge.Grabbable, attachment.ChildItem);
        ShowNextStep();
    }

    private void PitchHandlePutOn(AttachPoint point, Attachment attachment)
    {
        CrankController.PutOn(gunPitchCrankHinge.Grabbable, attachment.ChildItem);
        ShowNextStep();
    }

    /// <summary>A saved game may have turned it meanwhile.</summary>
    private void Crank_OnGrabbed(GrabbableItem crank, InteractionHandController hand) =>
        (prevGunYawCrankVal, prevGunPitchCrankVal) = (gunYawCrankHinge.NormalizedAxisValue, gunPitchCrankHinge.NormalizedAxisValue);

    private void YawCrank_OnGrabbedUpdate(GrabbableItem crank, InteractionHandController hand)
    {
        targetGunYaw = AngleUtils.NormalizedAngle(targetGunYaw - Turned(gunYawCrankHinge, ref prevGunYawCrankVal));
        TurnGun();
    }

    private void PitchCrank_OnGrabbedUpdate(GrabbableItem crank, InteractionHandController hand)
    {
        targetGunPitch = Math.Clamp(AngleUtils.NormalizedAngle(targetGunPitch - Turned(gunPitchCrankHinge, ref prevGunPitchCrankVal)), minGunPitch, maxGunPitch);
        crank.Get<TurnsOnClick>()?.Follow(Maths.InverseLerp(maxGunPitch, minGunPitch, targetGunPitch));
        TurnGun();
    }

    /// <summary>Degrees of the gun.</summary>
    private float Turned(GrabbableHinge crank, ref float previous)
    {
        float turned = crank.NormalizedAxisValue - previous;
        previous = crank.NormalizedAxisValue;
        return (turned - MathF.Round(turned)) * gunCrankTurnRatio; // past the top it begins anew
    }

    private void TurnGun() => gunPivot.LocalRotation = Quaternion.Euler(targetGunPitch, targetGunYaw, 0f);

    // ---- firing ----
    private void ShootButton_OnLowerLocked(GrabbableSlider button, bool isInitial)
    {
        if (!isWaterPowerOn)
        {
            gunErrorAudio.Play();
            showGunErrorCoroutine?.Stop();
            showGunErrorCoroutine = Start(BlinkError());
            return;
        }
        gunShootPfx.Play();
        gunShootAudio.Play();
        if (!isAirPowerOn) Start(Shoot());
    }

    private IEnumerator BlinkError()
    {
        var wait = Wait.Seconds(BlinkSeconds);
        try
        {
            for (int i = 0; i < Blinks; i++)
            {
                gunErrorText.SetActive(true);
                yield return wait;
                gunErrorText.SetActive(false);
                yield return wait;
            }
        }
        finally
        {
            gunErrorText.SetActive(false);
        }
    }

    private IEnumerator Shoot()
    {
        yield return Wait.Seconds(SecondsToHit);
        if (isAirPowerOn) yield break;

        if (octopusSeat.FirstAttachedItem is { } octopus)
        {
            if (!Physics.Raycast(gunPivot.Position, gunPivot.Forward, out var hit, Reach)
                || hit.Collider.GetAbove<WorldItem>() is not { } target
                || target.Data != octopusData)
            {
                yield break;
            }

            octopus.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            octopus.Transform.SetParent(interiorRoot.Transform); // or it would fall through the floor once the guest leaves
            octopus.PickupableItem.Rigidbody.AddForce(gunPivot.Forward * gunHitForce, ForceKind.VelocityChange);
        }
        TurnOnAirPower();
    }
}

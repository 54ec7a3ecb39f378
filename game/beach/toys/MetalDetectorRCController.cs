/*
 * Turns the tilt of a held remote control into ForwardSpeed and RightSpeed, which the detector
 * reads on its physics steps, and tells the distance to the metal with text, light and sound.
 * While it is held, OnFrame passes the distance to Detect, which beeps at shrinking gaps or,
 * within distanceToFullBeep, hands over to StayOnLocation until the metal counts as found.
 * StartTracking and StopTracking switch this on and off with the grip. Flash and the steady light
 * share one lamp, so a running flash is stopped before the other takes over.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The detector's remote control: tilt it to drive; its light and its beeps hurry the nearer the metal is.</summary>
public class MetalDetectorRCController : Component, IWorksByTilting
{
    [Authored] private PickupableItem remoteControlPickupable;
    [Authored] private ClipPlayer antennaAnimation;
    [Authored] private string opens = "", closes = "";
    [Authored] private UniqueObjectData metalDetectorUnique;

    /// <summary>Seconds over the metal until it counts as found.</summary>
    [Authored] private float detectedMetalWaitToGrabTime = 2f;
    [Authored] private MeshRenderer lightRenderer;
    [Authored] private Material lightOffMaterial, lightOnMaterial;

    /// <summary>Says how many metres it is to the metal.</summary>
    [Authored] private Text xRotationText;

    /// <summary>Seconds between beeps, from that distance on.</summary>
    [Authored] private float maxBeepGap = 2.5f, distanceToSlowestBeep = 5f;

    /// <summary>Metres within which the tone doesn't stop.</summary>
    [Authored] private float distanceToFullBeep = 0.1f;

    /// <summary>Degrees from which on it drives, and for full speed.</summary>
    [Authored] private float leastTilt, fullTilt = 90f;
    private const float SecondsBetweenRings = 0.12f; // while the tone doesn't stop
    private const float LeastShown = 0.001f; // metres

    [Authored] private SoundClip beepClip, grabbedClip;
    [Authored] private AudioSourceHelper loopingBeepAudioSourceHelper;

    private MetalDetectorController metalDetector;
    private bool isTracking;
    /// <summary>
    /// beepDeltaTime is the time since the last beep or ring, whether the tone is steady or not.
    /// onLocationDeltaTime is also a state: 0 means not over the metal.
    /// </summary>
    private float beepDeltaTime, onLocationDeltaTime, shownDistance;
    private Routine flash;

    /// <summary>-1 to 1. Tilted to the left is above zero.</summary>
    public float ForwardSpeed { get; private set; }
    public float RightSpeed { get; private set; }

    protected override void OnStarted() =>
        metalDetector = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MetalDetectorController>(metalDetectorUnique);

    protected override void OnEnabled()
    {
        remoteControlPickupable.OnGrabbed += StartTracking;
        remoteControlPickupable.OnReleased += StopTracking;
    }

    protected override void OnDisabled()
    {
        remoteControlPickupable.OnGrabbed -= StartTracking;
        remoteControlPickupable.OnReleased -= StopTracking;
        // Covers being disabled while in the hand; when it isn't held, StopTracking returns at
        // once.
        StopTracking(remoteControlPickupable, null);
    }

    private void StartTracking(GrabbableItem item, InteractionHandController hand)
    {
        isTracking = true;
        antennaAnimation.CrossFade(opens, 0.1f);
    }

    private void StopTracking(GrabbableItem item, InteractionHandController hand)
    {
        if (!isTracking) return;

        isTracking = false;
        antennaAnimation.CrossFade(closes, 0.1f);
        // The detector goes on reading the speeds after the release, so they must be zero for it
        // to get no more drive.
        ForwardSpeed = RightSpeed = beepDeltaTime = 0f;
        LeaveLocation();
        Stop(flash);
        Light(false);
    }

    protected override void OnFrame()
    {
        if (!isTracking || metalDetector == null) return;

        var angles = Transform.Rotation.EulerAngles;
        // The mouse can't lean it over, but turn it: then its near side follows the pointer.
        float aside = Input.Headset.Mover is null ? Maths.DeltaAngle(0f, angles.z) : Maths.DeltaAngle(metalDetector.Transform.Rotation.EulerAngles.y, angles.y);
        (ForwardSpeed, RightSpeed) = (Tilt(Maths.DeltaAngle(0f, angles.x)), Tilt(aside));
        Detect(metalDetector.GetDistanceFromClosestTarget());
    }

    /// <summary>
    /// A dead zone without rescaling: with a leastTilt of 10 and a fullTilt of 90, 9 degrees give
    /// 0, 10 give 0.11, 45 give 0.5, and beyond 90 it stays at 1.
    /// </summary>
    private float Tilt(float degrees) => MathF.Abs(degrees) < leastTilt ? 0f : Math.Clamp(degrees / fullTilt, -1f, 1f);

    private void Detect(float distance)
    {
        beepDeltaTime += Time.Delta;
        if (distance == MetalDetectorController.NothingToFind) return;

        ShowDistance(distance);
        if (distance < distanceToFullBeep) StayOnLocation();
        else
        {
            LeaveLocation();
            // The gap grows with the distance up to distanceToSlowestBeep: by default 1 m gives 1
            // / 5 * 2.5 = 0.5 s, and 5 m or more give 2.5 s.
            if (beepDeltaTime < MathF.Min(distance / distanceToSlowestBeep, 1f) * maxBeepGap) return;

            beepDeltaTime = 0f;
            AudioManager.Instance.Play(beepClip, lightRenderer.Transform.Position);
            metalDetector.ShowBeep();
            // Near the metal the gap is shorter than a flash, by default 0.075 s at 0.15 m against
            // 0.1 s, and the old flash would put out the new one.
            Stop(flash);
            flash = Start(Flash());
        }
    }

    private void ShowDistance(float distance)
    {
        if (MathF.Abs(distance - shownDistance) < LeastShown) return;

        shownDistance = distance;
        xRotationText.Value = distance.ToString("n3", CultureInfo.InvariantCulture);
    }

    private void StayOnLocation()
    {
        if (onLocationDeltaTime == 0f)
        {
            // A flash still running would switch the steady light off when it ends.
            Stop(flash);
            Light(true);
            loopingBeepAudioSourceHelper.Play();
        }
        if (beepDeltaTime > SecondsBetweenRings)
        {
            beepDeltaTime = 0f;
            metalDetector.ShowBeep();
        }
        onLocationDeltaTime += Time.Delta;
        if (onLocationDeltaTime < detectedMetalWaitToGrabTime) return;

        // Back to 0 first, which also ends the tone, so that the next metal has to be held over
        // for the full time again.
        LeaveLocation();
        metalDetector.GrabMetalTargetObject();
        AudioManager.Instance.Play(grabbedClip, lightRenderer.Transform.Position);
    }

    private void LeaveLocation()
    {
        // Detect calls this on each frame out of range. Without the return it would put out the
        // light of a running flash.
        if (onLocationDeltaTime == 0f) return;

        onLocationDeltaTime = 0f;
        loopingBeepAudioSourceHelper.Stop();
        Light(false);
    }

    private IEnumerator Flash()
    {
        Light(true);
        yield return Wait.Seconds(distanceToFullBeep);
        Light(false);
    }

    private void Light(bool isOn) => lightRenderer.Material = isOn ? lightOnMaterial : lightOffMaterial;
}

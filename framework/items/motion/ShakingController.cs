using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Notices when a held item is shaken: a rattle, a spray can, a snow globe.</summary>
/// <remarks>A fast hand charges the shake; turning back, or a jolt, sets it off. One that a pointer leads always sets out
/// with a jolt, and carries everything fast: it shakes what it moves to and fro without a rest.</remarks>
public class ShakingController : Component
{
    private const float TurnsBack = 130f;
    private const float AtRest = 0.25f; // of the speed that charges

    [Authored] private GrabbableItem grabbableItem;

    /// <summary>Metres a second, of the hand; a jolt gains as much between two looks.</summary>
    [Authored] private float minimumVelocityToCharge = 1.5f;
    [Authored] private float maxVelocityClamp = 5f;

    /// <summary>Seconds between two looks.</summary>
    [Authored] private float refreshRate = 0.05f;

    /// <summary>Tipping it over counts too, however slowly: once for each time.</summary>
    [Authored] private bool triggerShakeWhenTippedToAngle;
    [Authored] private float angleToTriggerTippedShake = 120f;
    [Authored] private float minVolume = 0.2f, maxVolume = 0.6f, minPitch = 0.8f, maxPitch = 1.1f;

    /// <summary>One for each shake, in turn.</summary>
    [Authored] private SoundClip[] shakeClips = [];
    [Authored] private ParticleSystem localParticleSystem;
    [Authored] private int emitCountPerShake = 20;
    [Authored] private bool enableHaptics;

    /// <summary>Microseconds and seconds.</summary>
    [Authored] private float hapticsPulseRate = 300f, hapticsLength = 0.3f;

    private InteractionHandController hand;
    private Vector3 prevPos, lastDistanceMade;
    private float lastVelocity, lastAngle;
    private bool isUpdatingVelocity, isFirstTime = true, isCharged;
    private int shakeCounter;

    public event Action<ShakingController> OnShakeDetected;

    /// <summary>Something comes out, as pepper.</summary>
    public bool Scatters => localParticleSystem != null;

    /// <summary>When it was shaken last.</summary>
    public float ShakenAt { get; private set; } = float.NegativeInfinity;

    public int NextShakeCount => shakeCounter = (shakeCounter + 1) % shakeClips.Length;

    protected override void OnEnabled()
    {
        hand = grabbableItem.CurrInteractableHand;
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased += GrabbableItem_OnReleased;
    }

    protected override void OnStarted() => prevPos = Transform.Position;

    protected override void OnDisabled()
    {
        if (grabbableItem is null) return;

        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        grabbableItem.OnReleased -= GrabbableItem_OnReleased;
        (hand, isUpdatingVelocity) = (null, false);
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController by) => hand = by;
    private void GrabbableItem_OnReleased(GrabbableItem item, InteractionHandController by) => hand = null;

    protected override void OnFrame()
    {
        if (hand != null && !isUpdatingVelocity) Start(UpdateVelocity());
    }

    private IEnumerator UpdateVelocity()
    {
        var way = prevPos - Transform.Position;
        float speed = hand.GetHandVelocity().Length, tilt = Vector3.Angle(Transform.Up, Vector3.Up);
        if (!isFirstTime && IsShaken(way, speed, tilt)) Shake(speed);
        bool wasFirst = isFirstTime;
        (lastVelocity, lastAngle, prevPos, lastDistanceMade, isFirstTime) = (speed, tilt, Transform.Position, way, false);
        if (wasFirst) yield break;

        isUpdatingVelocity = true;
        yield return Wait.Seconds(refreshRate);

        isUpdatingVelocity = false;
    }

    private bool IsShaken(Vector3 way, float speed, float tilt)
    {
        bool isLed = hand.IsLedByPointer;
        isCharged = speed >= minimumVelocityToCharge || (isCharged && !(isLed && speed < minimumVelocityToCharge * AtRest));
        bool isJolted = Vector3.Angle(way, lastDistanceMade) > TurnsBack || (!isLed && speed - lastVelocity > minimumVelocityToCharge);
        bool isTipped = triggerShakeWhenTippedToAngle && tilt >= angleToTriggerTippedShake && lastAngle < angleToTriggerTippedShake;
        return (isJolted && isCharged) || isTipped;
    }

    private void Shake(float speed)
    {
        float strength = Maths.InverseLerp(minimumVelocityToCharge, maxVelocityClamp, speed);
        if (shakeClips.Length > 0 && AudioManager.Instance)
            AudioManager.Instance.Play(shakeClips[NextShakeCount], Transform, Maths.Lerp(minVolume, maxVolume, strength), Maths.Lerp(minPitch, maxPitch, strength));
        if (enableHaptics && hand.HapticsController.Alive is { } haptics) haptics.BeginBasicHaptic(strength * hapticsPulseRate, hapticsLength);
        if (localParticleSystem != null) localParticleSystem.Emit(emitCountPerShake);
        (isCharged, ShakenAt) = (false, Time.Now);
        OnShakeDetected?.Invoke(this);
    }
}

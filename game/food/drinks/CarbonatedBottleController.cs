/*
 * Turns the shaking of a held, capped bottle into Pressure, and Pressure into haptics, trembling
 * art, foam, sound and recoil. Being grabbed or capped registers it for updates: each fixed step
 * feels the shaking, applies the pressure and lets some leak away, while each frame handles art
 * and foam. Once Pressure is 0 and the bottle can't be shaken, or when it is disabled, Calm ends
 * both updates and clears the state. isUpdatingPressure must match that registration, so change
 * them together.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shaken with its cap on, it builds up pressure, until the cap flies off. Open, it sprays foam and pushes back.</summary>
public class CarbonatedBottleController : Component, IManualUpdate, IManualFixedUpdate
{
    private const float LeastSpeed = 0.3f; // metres a second
    private const float SecondsBetweenSwishes = 0.15f, Lag = 0.4f, TremblesFrom = 0.2f;
    private const int FoamOnOpening = 50;

    /// <summary>Metres a second more or less than it was moving anyway. A hand led by a mouse makes 3.</summary>
    [Authored] private float shakeSpeed = 4f;

    /// <summary>Looks out of the neck.</summary>
    [Authored] private AttachPoint capAttachPoint;
    [Authored] private SoundClip fizzClip;
    [Authored] private ParticleSystem fizzPfx;
    [Authored] private PhysicsItem physItem;
    [Authored] private SoundClip[] swishClips = [];
    [Authored] private SoundClip sprayClip;
    [Authored] private bool canBurst = true;
    [Authored] private float burstSpeed = 2f;
    [Authored] private SoundClip burstClip;

    // At full pressure.
    [Authored] private float pressureForce = 15f;
    [Authored] private float pressureIncreasePerSwish = 1f;
    [Authored] private float pressureDecayTimeWithCap = 15f, pressureDecayTimeWithoutCap = 4f;
    [Authored] private GrabbableItem grabbable;

    /// <summary>What is seen of it, at its own origin.</summary>
    [Authored] private Transform artTransform;

    /// <summary>
    /// One object filled anew by each Tremble, so a tremble in every step allocates nothing.
    /// </summary>
    private readonly HapticInfoObject trembling = new(0f, 0f);
    private Vector3 laggedVelocity;
    private float lastSwishTime;
    private AudioSourceHelper sprayLoopSource;
    private bool isUpdatingPressure;

    /// <summary>How hard it presses, from 0 to 1.</summary>
    public float Pressure { get; private set; }
    private bool HasCap => capAttachPoint.HasChildren;
    private Vector3 OutOfNeck => capAttachPoint.Transform.Forward;

    // ---- life ----
    protected override void OnEnabled()
    {
        grabbable.OnGrabbedWasNotSwappedBetweenHands += Grabbable_OnGrabbed;
        capAttachPoint.OnChildAttached += CapAttachPoint_OnChildAttached;
        capAttachPoint.OnChildDetached += CapAttachPoint_OnChildDetached;
        // It may be in a hand already, and then no grab will come to start the updates.
        FollowPressureIfNeeded();
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbedWasNotSwappedBetweenHands -= Grabbable_OnGrabbed;
        capAttachPoint.OnChildAttached -= CapAttachPoint_OnChildAttached;
        capAttachPoint.OnChildDetached -= CapAttachPoint_OnChildDetached;
        if (isUpdatingPressure) Calm();
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => FollowPressureIfNeeded();

    private void CapAttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        // Ends the spray at once instead of with the next frame.
        StopSpray();
        FollowPressureIfNeeded();
    }

    private void CapAttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // A cap that is being destroyed, or a bottle that isn't active, isn't being opened, so
        // there is no foam or fizz.
        if (!IsActive || attachment.ChildItem.IsBeingDestroyed) return;

        fizzPfx.Emit(FoamOnOpening);
        if (fizzClip != null) AudioManager.Instance.Play(fizzClip, Transform);
        FollowPressureIfNeeded();
    }

    /// <summary>A bottle that nobody can shake, with nothing left in it, costs no time.</summary>
    private void FollowPressureIfNeeded()
    {
        // Only this starts the updates, but pressure alone keeps them going: a bottle put down
        // half full of pressure goes on until it is spent.
        bool canBeShaken = grabbable.IsCurrInHand && HasCap;
        if (isUpdatingPressure)
        {
            if (Pressure <= 0f && !canBeShaken) Calm();
        }
        else if (canBeShaken)
        {
            isUpdatingPressure = true;
            UpdateManager.RegisterManualUpdate(this);
            UpdateManager.RegisterManualFixedUpdate(this);
        }
    }

    private void Calm()
    {
        isUpdatingPressure = false;
        UpdateManager.UnRegisterManualUpdate(this);
        UpdateManager.UnRegisterManualFixedUpdate(this);
        (Pressure, laggedVelocity) = (0f, Vector3.Zero);
        // The last frame may have left the art off its origin, and no further one will put it
        // back.
        if (artTransform != null) artTransform.LocalPosition = Vector3.Zero;
        StopSpray();
    }

    // ---- pressure ----
    public void ManualFixedUpdate()
    {
        if (physItem.HasRigidbody) FeelShaking(physItem.Velocity);
        if (Pressure > 0f)
        {
            // The pulse lasts one step and is renewed by the next, so it feels unbroken. It grows
            // from just over 80 to 400.
            if (Pressure > TremblesFrom) Tremble(400f * Pressure, Time.StepLength);
            // Must come before the leak below, which takes Pressure under 1 in this same step.
            if (canBurst && HasCap && Pressure >= 1f) Burst();
            // Pushes against the way the neck looks, with the whole pressureForce at 1 and half of
            // it at 0.5.
            if (!HasCap && physItem.HasRigidbody) physItem.PrimaryRigidbody.AddForce(OutOfNeck * (-Pressure * pressureForce));
            // The times are for going from 1 to 0. With the default values, half pressure is gone
            // after 7.5 seconds with the cap on and after 2 without it.
            Pressure = MathF.Max(0f, Pressure - (Time.StepLength / (HasCap ? pressureDecayTimeWithCap : pressureDecayTimeWithoutCap)));
        }
        // Nothing here listens for the bottle being let go, so each step looks again whether the
        // updates are still needed.
        FollowPressureIfNeeded();
    }

    private void FeelShaking(Vector3 velocity)
    {
        // Follows slowly and before any return, so steady carrying is soon taken for granted,
        // while shaking to and fro keeps differing from it. At rest, then suddenly 5 metres a
        // second with steps of 0.02 s: it moves by 0.008 of the way to 0.04, the difference is
        // 4.96, and that beats a shakeSpeed of 4.
        laggedVelocity = Vector3.Lerp(laggedVelocity, velocity, Time.StepLength * Lag);
        if (velocity.Length <= LeastSpeed || !HasCap || Time.Now - lastSwishTime <= SecondsBetweenSwishes) return;

        float shaken = (velocity - laggedVelocity).Length;
        if (shaken > shakeSpeed) Swish(shaken / 10f);
    }

    private void Swish(float intensity)
    {
        // Kept at 1 or less, as the leak keeps it at 0 or more; the effects are scaled for that
        // range. It is raised before the sound, whose last number thus follows the new pressure,
        // up to 1.4.
        Pressure = MathF.Min(Pressure + pressureIncreasePerSwish, 1f);
        if (swishClips.Length > 0) AudioManager.Instance.Play(MathUtils.Random(swishClips), Transform, intensity, (Pressure * 0.7f) + 0.7f);
        Tremble(800f + (400f * Pressure), 0.1f);
        lastSwishTime = Time.Now;
    }

    private void Burst()
    {
        // Needs a cap in place, which the caller has checked.
        var cap = capAttachPoint.FirstAttachedItem;
        cap.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        var way = capAttachPoint.Transform;
        // Moves the cap 2 centimetres out along the neck before it gets its speed. With a
        // burstSpeed of 2 it then leaves at 2 metres a second, with up to 0.4 to either side. A
        // kinematic body, or none, gets no speed.
        cap.Transform.Position += way.Forward * 0.02f;
        AudioManager.Instance.Play(burstClip, way.Position);
        if (cap.Rigidbody is { IsKinematic: false } body)
            body.Velocity = (way.Forward + (way.Right * SharedRandom.Range(-0.2f, 0.2f)) + (way.Up * SharedRandom.Range(-0.2f, 0.2f))) * burstSpeed;
        Tremble(2000f, 0.1f);
    }

    private void Tremble(float pulseRate, float seconds)
    {
        if (!grabbable.IsCurrInHand) return;

        (trembling.PulseRateMicroSec, trembling.Length) = (pulseRate, seconds);
        grabbable.CurrInteractableHand.HapticsController.Play(trembling);
    }

    // ---- foam ----
    public void ManualUpdate()
    {
        // Moves only the art, up to 2.5 millimetres at full pressure, so the physics don't feel
        // it. At 0 it is back at its origin.
        if (artTransform != null) artTransform.LocalPosition = SharedRandom.InsideSphere * (0.0025f * Pressure);
        if (Pressure > 0f && !HasCap) Spray();
        else StopSpray();
    }

    private void Spray()
    {
        if (!fizzPfx.IsPlaying) fizzPfx.Play();
        // Between 13 and 15 at full pressure, and between 2 and 3 when nearly spent.
        fizzPfx.Speed = SharedRandom.Range((Pressure * 11f) + 2f, (Pressure * 12f) + 3f);
        // Started once and kept until StopSpray. If no source was given, the next frame tries
        // again.
        if (sprayLoopSource == null) sprayLoopSource = AudioManager.Instance.PlayLooping(sprayClip, capAttachPoint.Transform);
        // The volume reaches 1 at a sixth of full pressure, so it falls below that only near the
        // end, while the pitch sinks from 1.25 towards 0.75 all along.
        if (sprayLoopSource != null) (sprayLoopSource.Volume, sprayLoopSource.Pitch) = (Pressure * 6f, (Pressure * 0.5f) + 0.75f);
    }

    private void StopSpray()
    {
        if (fizzPfx.IsPlaying) fizzPfx.Stop();
        if (sprayLoopSource != null) sprayLoopSource.Stop();
        // Forgotten, so that the next Spray starts a new loop. Calling this again with nothing
        // playing does nothing, which lets ManualUpdate do so each frame.
        sprayLoopSource = null;
    }
}

/*
 * Runs a pull string through three states: stowed, in the hand, and winding up. Grabbed brings it
 * out, GrabbedUpdate ticks and may activate it or force it out of the hand, and Released or
 * Retract starts WindUp, which ends in Bump and Stow. isDeployed is true from the grab until Stow,
 * so also while it winds up, and Retract does nothing without it. The handle has a rigidbody only
 * from the grab until Retract.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A short string on a toy: drawn out of its socket it ticks, let go it winds itself up again, and gives the toy a bump.</summary>
public class PullStringController : Component
{
    public enum ActivationMode { OnReleasedFromPastThreshold, OnPulledPastThreshold }
    public delegate void ActivatedEventHandler(PullStringController controller);

    /// <summary>
    /// On the local z axis: a handle pushed a centimetre behind the origin is taken out of the
    /// hand.
    /// </summary>
    private const float BehindSocket = -0.01f;

    /// <summary>Metres that the handle was out for the full bump.</summary>
    private const float WayOfFullBump = 0.1f;

    [Authored] private Transform handlePivot;
    [Authored] private GrabbableItem handleGrabbable;
    [Authored] private ActivationMode activationMode;

    // Metres from tick to tick, and how they feel at no pull and at the full one.
    [Authored] private float pullTickInterval = 0.01f, minPullTickHapticRate = 200f, maxPullTickHapticRate = 600f, pullTickHapticDuration = 0.05f;
    [Authored] private float maxPullDistance = 0.3f, activationPullDistance = 0.1f;
    [Authored] private bool retractOnActivation;

    /// <summary>Metres a second.</summary>
    [Authored] private float retractSpeed = 1f;

    /// <summary>Seconds from one activation to the next.</summary>
    [Authored] private float activationCooldown = 0.2f;
    [Authored] private float fullRetractBumpForce = 1f;
    [Authored] private OneShotEffect fullRetractEffectTemplate;
    [Authored] private SoundClip fullRetractClip;

    /// <summary>The string, drawn in this object's space from its origin to the handle.</summary>
    [Authored] private Line lineRenderer;

    private Vector3 origHandleLocalPos, handleLocalPosOnRelease;
    private Quaternion origHandleLocalRot;
    private PhysicsItem hostPhysicsItem;
    private int prevPullTickIndex;
    private Routine retractCoroutine;
    private float lastActivationTime;
    private bool isDeployed, isLocked;

    public event ActivatedEventHandler OnActivated;

    // ---- life ----
    protected override void OnCreated()
    {
        (origHandleLocalPos, origHandleLocalRot) = (handlePivot.LocalPosition, handlePivot.LocalRotation);
        handleGrabbable.PhysicsItem.RemoveRigidbody();
        lineRenderer.Enabled = false;
    }

    protected override void OnEnabled()
    {
        // Passing the handle from hand to hand raises none of these two, so a swap neither
        // activates it nor winds it up.
        handleGrabbable.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        handleGrabbable.OnReleasedWasNotSwappedBetweenHands += Released;
        handleGrabbable.OnGrabbedUpdate += GrabbedUpdate;
    }

    protected override void OnDisabled()
    {
        // At once, as a disabled component can't be left to finish the winding. Released is still
        // subscribed here, so a string held past its threshold can still activate.
        Retract(immediate: true);
        handleGrabbable.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        handleGrabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
        handleGrabbable.OnGrabbedUpdate -= GrabbedUpdate;
    }

    /// <summary>The item that the string hangs from.</summary>
    public void SetHostPhysicsItem(PhysicsItem host)
    {
        // The host must not be null. Until one is set, Bump skips the push.
        hostPhysicsItem = host;
        host.RegisterPhysicsItemChild(handleGrabbable.PhysicsItem);
    }

    public void SetLocked(bool locked)
    {
        isLocked = locked;
        // While the string is out, Enabled is left to Stow, which reads isLocked at the end;
        // unlocking then needs no more than the flag.
        if (!isDeployed) handleGrabbable.Enabled = !locked;
        else if (locked) Retract();
    }

    // ---- pulled ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        isDeployed = true;
        handleGrabbable.PhysicsItem.RestoreRigidbody();
        lineRenderer.Enabled = true;
    }

    private void GrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        UpdateLine();
        // From the origin of the handle's parent, not from where the handle is stowed.
        float pull = handlePivot.LocalPosition.Length;
        // Whole intervals: at 0.01 a pull of 0.034 is tick 3. Going in or out across a border
        // buzzes once, however many intervals a frame skips.
        int tick = (int)(pull / pullTickInterval);
        if (tick != prevPullTickIndex)
        {
            prevPullTickIndex = tick;
            hand.HapticsController.BeginBasicHaptic(Maths.Lerp(minPullTickHapticRate, maxPullTickHapticRate, pull / maxPullDistance), pullTickHapticDuration);
        }
        // The limit is checked first, so activationPullDistance must be below maxPullDistance for
        // a pull to activate. Beyond it TryActivate is called in each update, and the cooldown
        // alone spaces the activations.
        if (handlePivot.LocalPosition.z <= BehindSocket || pull >= maxPullDistance) hand.TryRelease(applyReleaseForces: true, forced: true);
        else if (activationMode == ActivationMode.OnPulledPastThreshold && pull >= activationPullDistance) TryActivate();
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        // Bump needs this later, when the handle is back in its socket.
        handleLocalPosOnRelease = handlePivot.LocalPosition;
        if (activationMode == ActivationMode.OnReleasedFromPastThreshold && handleLocalPosOnRelease.Length >= activationPullDistance) TryActivate();
        // A listener of OnActivated may have called Retract already; a second call would start the
        // winding over.
        if (retractCoroutine is not { IsRunning: true }) Retract();
    }

    public void TryActivate()
    {
        if (Time.Now - lastActivationTime <= activationCooldown) return;

        // Set before the event, so a listener that calls TryActivate again is turned away by the
        // cooldown.
        lastActivationTime = Time.Now;
        OnActivated?.Invoke(this);
        // In the other mode Released winds it up anyway.
        if (activationMode == ActivationMode.OnPulledPastThreshold && retractOnActivation) Retract();
    }

    public void UpdateLine() => lineRenderer[1] = handlePivot.LocalPosition;

    // ---- winding up ----
    public void Retract(bool immediate = false)
    {
        if (!isDeployed) return;

        Stop(retractCoroutine);
        retractCoroutine = null;
        // Marked first: letting go would wind it up as well.
        isDeployed = false;
        handleGrabbable.LeaveHand();
        handleGrabbable.PhysicsItem.RemoveRigidbody();
        if (immediate)
        {
            Stow();
            return;
        }
        // Out again until Stow, so that disabling the component or locking the string can still
        // reach a running wind-up.
        isDeployed = true;
        retractCoroutine = Start(WindUp());
    }

    private IEnumerator WindUp()
    {
        SetTangible(false);
        handleGrabbable.Enabled = false;
        var (from, turn) = (handlePivot.Position, handlePivot.Rotation);
        // Fixed at the start: 0.2 metres at 1 metre a second take 0.2 seconds. retractSpeed must
        // be above zero, or the time is infinite and progress stands still.
        float seconds = Vector3.Distance(from, Socket) / retractSpeed;
        for (float progress = 0f; progress < 1f;)
        {
            UpdateLine();
            yield return null;

            // With no way to go it is done in one step, but still after a yield, so Stow clears
            // retractCoroutine only after Retract has stored it.
            progress = seconds > 0f ? MathF.Min(progress + (Time.Delta / seconds), 1f) : 1f;
            // Socket and rotation are read anew in each frame, so the handle arrives even if the
            // toy is moved meanwhile.
            handlePivot.SetPose(
                Vector3.Lerp(from, Socket, progress),
                Quaternion.Slerp(turn, Transform.Rotation * origHandleLocalRot, CommonCurves.SteepAcceleration.Evaluate(progress)));
        }
        Bump();
        Stow();
    }

    /// <summary>
    /// Holds only if handlePivot lies directly below this object, as its local position is read in
    /// this object's space.
    /// </summary>
    private Vector3 Socket => Transform.ToWorldPoint(origHandleLocalPos);

    private void SetTangible(bool tangible)
    {
        foreach (var collider in handleGrabbable.PhysicsItem.AllColliders) collider.Enabled = tangible;
    }

    private void Bump()
    {
        if (fullRetractBumpForce > 0f && hostPhysicsItem != null && hostPhysicsItem.HasRigidbody)
        {
            var way = -Transform.ToWorldDirection(handleLocalPosOnRelease).Normalized;
            // Grows with how far out the handle was let go: at 0.05 half the force, from 0.1 on
            // all of it.
            float force = fullRetractBumpForce * MathF.Min(handleLocalPosOnRelease.Length / WayOfFullBump, 1f);
            hostPhysicsItem.PrimaryRigidbody.AddForceAt(way * force, Transform.Position, ForceKind.Impulse);
        }
        if (fullRetractEffectTemplate != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(fullRetractEffectTemplate, Transform.Position, Quaternion.Identity, mute: fullRetractClip != null);
        if (fullRetractClip != null && AudioManager.Instance)
            this.PlayHere(fullRetractClip, SharedRandom.Range(0.8f, 1f), SharedRandom.Range(0.9f, 1.1f));
    }

    private void Stow()
    {
        isDeployed = false;
        // A lock set while the string was out takes effect here.
        handleGrabbable.Enabled = !isLocked;
        SetTangible(true);
        handlePivot.SetLocalPose(origHandleLocalPos, origHandleLocalRot);
        lineRenderer.Enabled = false;
        prevPullTickIndex = 0;
        retractCoroutine = null;
    }
}

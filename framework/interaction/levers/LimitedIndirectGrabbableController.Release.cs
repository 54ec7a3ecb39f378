using System.Collections;

namespace QuillfenVR;

// What goes on without the hand: a flick, a swing that dies down, a pull back to rest, and moves by script.
public abstract partial class LimitedIndirectGrabbableController
{
    /// <summary>A quick release throws it to the next detent, or to the end.</summary>
    [Authored] private bool useFlick;

    /// <summary>From the slowest that counts to the fastest that makes a difference, in units of <see cref="GetVelocityAsSingleFloat"/>.</summary>
    [Authored] private MinMaxRangedFloat flickVelocityRange = new(1.2f, 3f);

    /// <summary>Seconds, for the fastest and for the slowest flick.</summary>
    [Authored] private MinMaxRangedFloat flickTweenLengthRange = new(0.05f, 0.15f);

    /// <summary>It runs on without physics, as the hand left it, ever slower.</summary>
    [Authored] private bool simulateContinuedVelocityOnRelease;

    /// <summary>What it loses in a second; and at each detent; and below what it stands.</summary>
    [Authored] private float simulatedDrag, velocityDecreaseAtSnapIndex = 0.5f, minVelocityToSimulateContinuedVelocity = 0.5f;

    /// <summary>Where it wants to be, as a share of its way, for each share where it is.</summary>
    [Authored] private Curve naturalDriveCurve = Curve.Line(0f, 0f, 1f, 1f);
    [Authored] private float naturalDriveForceMultiplier;

    private float storedVelocity;
    private bool isTweening, kinematicStateWhenStartedTween;
    private Routine tweenCoroutine;
    private float? destination;

    public float NaturalDriveForceMultiplier => naturalDriveForceMultiplier;
    public bool SimulateContinuedVelocityOnRelease => simulateContinuedVelocityOnRelease;
    public bool UseFlick => useFlick;

    /// <summary>Moves by script or after a release, and can't be taken.</summary>
    public bool IsTweening => isTweening;

    /// <summary>Where a move by script leads, also one that sleep has cut short; where it will go when the hand lets go; else where it is.</summary>
    public float RestingValue =>
        destination ?? (WillSnap ? NormalizedSnapValue(selectionIndex) : NormalizedAxisValue);

    private bool WillSnap => IsHeld && HasSnaps && tweenToClosestSnapPointWhenReleased && selectionIndex >= 0;

    /// <summary>How far the axis value gets in one physics step at such a velocity.</summary>
    protected abstract float WayInStep(float velocity);

    protected override void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        CancelTween(); // the other hand may have let it go just now
        base.Grabbed(item, hand);
        storedVelocity = 0f;
        if (UsePhysics && rb != null) rb.IsKinematic = false;
        Unlock(applyForce: false);
        RefreshFixedUpdate();
    }

    protected override void Released(GrabbableItem item, InteractionHandController hand)
    {
        float velocity = GetVelocityAsSingleFloat();
        storedVelocity = simulateContinuedVelocityOnRelease && MathF.Abs(velocity) > minVelocityToSimulateContinuedVelocity ? velocity : 0f;
        int snap = HasSnaps ? GetClosestSelectionIndex() : -1;
        if (snap >= 0 && (UsePhysics || storedVelocity == 0f)) SettleOn(snap);
        if (UsePhysics && rb != null)
        {
            if (alwaysKinematicWhenNotGrabbed) rb.IsKinematic = true;
            else rb.Wake();
        }
        if (useFlick && MathF.Abs(velocity) >= flickVelocityRange.minValue) snap = Flick(velocity, snap);
        if (snap >= 0) OnReleasedAtSnapIndex?.Invoke(this, snap);
        // At an end it stays, whatever has been started above.
        if (upper.IsSoftLocked) Lock(upper, suppressEvents: true, suppressSounds: true);
        if (lower.IsSoftLocked) Lock(lower, suppressEvents: true, suppressSounds: true);
        RefreshFixedUpdate();
    }

    /// <returns>The detent to which it flies, if it has any.</returns>
    private int Flick(float velocity, int snap)
    {
        float speed = Maths.InverseLerp(flickVelocityRange.minValue, flickVelocityRange.maxValue, MathF.Abs(velocity));
        float seconds = Maths.Lerp(flickTweenLengthRange.maxValue, flickTweenLengthRange.minValue, speed);
        if (HasSnaps) snap = GetProjectedSnapIndex(velocity >= 0f);
        float target = snap >= 0 ? NormalizedSnapValue(snap) : velocity > 0f ? 1f : 0f;
        TweenToNormalizedAxisValue(target, seconds);
        return snap;
    }

    // ---- running on ----
    private void RunOn()
    {
        if (storedVelocity == 0f) return;

        float value = currentAxisValue, next = value + WayInStep(storedVelocity), way = MathF.Sign(storedVelocity);
        storedVelocity = Slowed(simulatedDrag * Time.Delta);
        if (StopAhead(next) is { } end)
        {
            (next, storedVelocity) = (end.Limit, 0f);
            Glide(next);
            return;
        }
        if (next < lowerLimit) next += Range;
        else if (next > upperLimit) next -= Range;

        if (HasSnaps && velocityDecreaseAtSnapIndex != 0f && storedVelocity != 0f)
        {
            float snap = snapValues[GetClosestSelectionIndex()];
            if (AngleUtils.NormalizedAngle(value - snap) * way <= 0f && AngleUtils.NormalizedAngle(next - snap) * way >= 0f)
            {
                storedVelocity = Slowed(velocityDecreaseAtSnapIndex);
                PlaySoundEffect(clickSound, forceTempAudioSource: true);
            }
        }
        if (MathF.Abs(storedVelocity) >= minVelocityToSimulateContinuedVelocity)
        {
            Glide(next);
            return;
        }
        storedVelocity = 0f;
        if (HasSnaps && tweenToClosestSnapPointWhenReleased) SettleOn(GetClosestSelectionIndex());

        float Slowed(float by) => Maths.MoveTowards(storedVelocity, 0f, by);
        End StopAhead(float at) => GoesRound ? null : at >= upperLimit && upper.Stops ? upper : at <= lowerLimit && lower.Stops ? lower : null;
    }

    // ---- moves by script ----

    /// <summary>Moves to a share of its way, 0 to 1. Nobody can take it meanwhile.</summary>
    /// <param name="easeCurve">None for an even pace.</param>
    public void TweenToNormalizedAxisValue(
        float normalizedValue, float tweenTime, float tweenDelay = 0f, Curve easeCurve = null, bool suppressEvents = false, bool suppressSounds = false)
    {
        if (IsHeld) Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        CancelTween();
        if (!Enabled) return;

        if (!SceneObject.ActiveInHierarchy)
        {
            SetNormalizedAxisValue(normalizedValue);
            return;
        }
        Unlock(applyForce: false, suppressEvents, suppressSounds);
        isTweening = true;
        destination = Maths.Clamp01(normalizedValue);
        RefreshFixedUpdate();
        Grabbable.Enabled = false;
        if (Grabbable.Rigidbody.Alive is { } body) (kinematicStateWhenStartedTween, body.IsKinematic) = (body.IsKinematic, true);
        tweenCoroutine = Start(Tween(destination.Value, tweenTime, tweenDelay, easeCurve ?? CommonCurves.Linear, suppressEvents, suppressSounds));
    }

    private IEnumerator Tween(float target, float seconds, float delay, Curve ease, bool suppressEvents, bool suppressSounds)
    {
        float from = NormalizedAxisValue, to = target;
        if (delay > 0f) yield return Wait.Seconds(delay);

        // All the way round, the short way may lead over the ends.
        if (GoesRound && MathF.Abs(to - from) > 0.5f)
        {
            if (to < from) to++;
            else from++;
        }
        yield return Wait.Over(seconds, way =>
        {
            float value = Maths.LerpUnclamped(from, to, Maths.Clamp01(ease.Evaluate(0.01f + (0.98f * way))));
            Glide(lowerLimit + (Range * Maths.Clamp01(value > 1f ? value - 1f : value)));
        });
        tweenCoroutine = null;
        SetNormalizedAxisValue(target, suppressEvents, suppressSounds);
    }

    /// <summary>Leaves it where it is.</summary>
    public void CancelTween()
    {
        destination = null;
        if (!isTweening) return;

        Stop(tweenCoroutine);
        tweenCoroutine = null;
        isTweening = false;
        if (Grabbable.Rigidbody.Alive is { } body) body.IsKinematic = kinematicStateWhenStartedTween;
        Grabbable.Enabled = true;
        RefreshFixedUpdate();
    }
}

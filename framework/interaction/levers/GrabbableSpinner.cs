using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>A wheel that turns about its x axis after the hand, spins on when it is let go, and may come to rest on one of its segments.</summary>
public class GrabbableSpinner : Component, ISetByHand, ITurnsRound, IRunsOn
{
    private const float MAX_OFFSET = 0.15f;

    /// <summary>What is left of the speed after a <see cref="Time.UsualStep"/>.</summary>
    private const float Running = 0.99f;

    /// <summary>The spin begins so many times faster than the hand was.</summary>
    [Authored] private float releaseFactor = 1.85f;
    [Authored] private float breakDistanceToleranceMultiplier = 1f;
    [Authored] private bool snapToAngle;

    /// <summary>All the way round, evenly.</summary>
    [Authored] private int numSnapAngles;

    /// <summary>Degrees in a <see cref="Time.UsualStep"/>, as its speeds are: slower than that, it settles on a segment.</summary>
    [Authored] private float snapThreshold;
    [Authored] private float snapTime = 0.2f;

    /// <summary>How far a click turns it; without, it goes on by a segment.</summary>
    [Authored] private MinMaxRangedFloat degreesPerClick;

    /// <summary>Heard at each border between two segments.</summary>
    [Authored] private SoundClip clickSound;

    private readonly HandTurn handTurn = new();
    private GrabbableItem grabbableItem;
    private Transform handTransform;
    private Vector3 handPosRelToSelfAtGrab;
    private HapticInfoObject click;
    private float overallSpinSpeed, pushSpeed, rotationAngle;
    private float targetSnapAngle, snapStartAngle, snapTimeElapsed;
    private int segment;
    private bool isGrabbed, isSnapping, hasSnapped;

    /// <summary>With the angle at which it lies.</summary>
    public event Action<float> OnSnapped;

    /// <summary>With the angle to which it goes.</summary>
    public event Action<float> OnBeginSnap;

    public GrabbableItem Grabbable
    {
        get
        {
            if (grabbableItem == null) grabbableItem = Get<GrabbableItem>();
            if (grabbableItem == null) Log.Error($"Couldn't find its required QuillfenVR.GrabbableItem: {Name}", this);
            return grabbableItem;
        }
    }

    /// <summary>Degrees, with all whole turns so far.</summary>
    public float RotationAngle => rotationAngle;
    public int NumSnapAngles => numSnapAngles;
    public float SnappedAngle => targetSnapAngle;
    public float NormalizedAxisValue => Maths.Repeat(rotationAngle / 360f, 1f);
    private float SnapAngleDegrees => 360f / Math.Max(1, numSnapAngles);
    Vector3 ITurnsRound.AxisCenter => Transform.Position;
    Vector3 ITurnsRound.AxisDirection => Transform.Right;

    protected override void OnCreated()
    {
        var turn = Transform.LocalRotation;
        rotationAngle = AngleUtils.NormalizedAngle(2f * MathF.Atan2(turn.x, turn.w) * Maths.ToDegrees);
        click = new HapticInfoObject(InteractionHandController.HAPTICS_GRAB_PULSE_RATE_MICRO_SEC, InteractionHandController.HAPTICS_GRAB_LENGTH_SECONDS);
        click.DeactiveHaptic();
    }

    protected override void OnEnabled()
    {
        if (Grabbable == null) return;

        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnGrabbedUpdate += GrabbedUpdate;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        isGrabbed = false; // nobody would hear of the release
        if (grabbableItem is null) return;

        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnGrabbedUpdate -= GrabbedUpdate;
        grabbableItem.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    /// <summary>It settles there anew, so that others hear where it is.</summary>
    public void Restore(float normalizedValue)
    {
        (rotationAngle, overallSpinSpeed) = (normalizedValue * 360f, 0f);
        isSnapping = hasSnapped = false;
    }

    /// <summary>A click gives it a push.</summary>
    public void Push()
    {
        float way = degreesPerClick.maxValue > 0f ? degreesPerClick.GetRandomInRange() : SnapAngleDegrees;
        overallSpinSpeed = pushSpeed = snapThreshold + (way * (1f - Running));
        isSnapping = hasSnapped = false;
    }

    // ---- held ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        isSnapping = hasSnapped = false;
        pushSpeed = 0f;
        handTransform = hand.GetGrabPointTransform();
        handPosRelToSelfAtGrab = HandInParent;
        isGrabbed = true;
        handTurn.Clear();
    }

    private Vector3 HandInParent => Transform.Parent is { } parent ? parent.ToLocalPoint(handTransform.Position) : handTransform.Position;

    private void GrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (handTransform == null) return;

        var place = HandInParent;
        if (Vector3.Distance(place, handPosRelToSelfAtGrab) > breakDistanceToleranceMultiplier * MAX_OFFSET)
        {
            hand.TryRelease(applyReleaseForces: false, forced: true);
            return;
        }
        var arm = place - Transform.LocalPosition;
        handTurn.Follow(MathF.Atan2(arm.z, arm.y) * Maths.ToDegrees);
        rotationAngle += handTurn.Average;
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        isGrabbed = false;
        float speed = handTurn.Fastest * releaseFactor;
        overallSpinSpeed = MathF.Abs(speed) > pushSpeed ? speed : pushSpeed;
    }

    // ---- free ----
    protected override void OnPhysicsStep()
    {
        if (!isGrabbed && !hasSnapped)
        {
            float steps = Time.Delta / Time.UsualStep;
            overallSpinSpeed *= MathF.Pow(Running, steps);
            if (isSnapping) Snap();
            else
            {
                rotationAngle += overallSpinSpeed * steps;
                if (snapToAngle && numSnapAngles > 0 && MathF.Abs(overallSpinSpeed) < snapThreshold) BeginSnap();
            }
        }
        Transform.LocalRotation = Quaternion.AngleAxis(rotationAngle, Vector3.Right);
        if (numSnapAngles > 0) ClickBetweenSegments();
    }

    private void BeginSnap()
    {
        (isSnapping, snapStartAngle, snapTimeElapsed) = (true, rotationAngle, 0f);
        targetSnapAngle = MathF.Floor((rotationAngle / SnapAngleDegrees) + 0.5f) * SnapAngleDegrees;
        OnBeginSnap?.Invoke(targetSnapAngle);
    }

    private void Snap()
    {
        snapTimeElapsed += Time.Delta;
        float done = snapTimeElapsed / snapTime;
        rotationAngle = snapStartAngle + (Maths.DeltaAngle(snapStartAngle, targetSnapAngle) * Maths.Clamp01(CommonCurves.Deceleration.Evaluate(done)));
        if (done >= 1f) OnSnapComplete();
    }

    /// <summary>Ends a snap where it is.</summary>
    public void OnSnapComplete()
    {
        (isSnapping, hasSnapped) = (false, true);
        OnSnapped?.Invoke(rotationAngle);
    }

    /// <summary>The segment that is up, counted against the turn, 0 up to their number.</summary>
    public int GetSnappedSegment() => numSnapAngles > 0 ? MathUtils.WrapIndex((int)MathF.Round(-rotationAngle / SnapAngleDegrees), numSnapAngles) : 0;

    private void ClickBetweenSegments()
    {
        int now = GetSnappedSegment();
        if (now == segment) return;

        segment = now;
        if (clickSound != null) this.PlayHere(clickSound);
        if (isGrabbed) grabbableItem.CurrInteractableHand.HapticsController.Play(click);
    }
}

/*
 * Opens and shuts a roller door by the pull on its chains. Each late frame takes its step from the
 * lever, else from the held chain, else from what is left of the last pull, and Pull adds it to
 * distanceYankedDownSinceLowered. MoveDoor then lets smoothedGarageScrub, the share that is shown,
 * run after that sum. Where something stands in the way, StopOnThings raises the shown share and
 * writes it back into the pull, so that both agree. LowerChain shuts a fully opened door with a
 * clip instead, and MoveDoor waits until that routine is done.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A roller door on a chain, pulled hand over hand. It lags behind, and coasts a little. A
/// second chain pulls it down, a lever lets it run by itself.</summary>
/// <remarks>Pull distances are in units of their own: so much opens the door fully.</remarks>
public class LiftController : Component, ISetByHand
{
    private const float SecondsToMoveChain = 2f, FullyOpen = 0.99f, LeastGap = 0.0001f, LeastInertia = 0.00001f, AudibleGap = 0.005f, PullPerLink = 0.1f;

    /// <summary>The lag was tuned for so many frames a second.</summary>
    private const float UsualFrameRate = 90f;
    private const int Stopped = 1; // the lever's middle

    /// <summary>Metres, and a share of the door's way.</summary>
    private const float Clearance = 0.003f, Notch = 0.001f;

    /// <summary>What the chains hang from.</summary>
    [Authored] private Transform chainOffsetTransform;
    [Authored] private Vector3 offsetLowPoint, offsetHighPoint;
    [Authored] private GrabbableSlider chainControlSliderForwards, chainControlSliderBackwards;
    [Authored] private WorldItem myWorldItem;
    [Authored] private ClipPlayer garageAnimation;
    [Authored] private AnimationClip garageOpenAnimClip, garageCloseAnimClip;

    /// <summary>The door itself, hanging down from its drum.</summary>
    [Authored] private BoxCollider slats;

    /// <summary>Pull for the whole way of a chain, and for the whole door.</summary>
    [Authored] private float speedMultiplier = 1f, pullDistanceRequiredForFullOpen = 2f;

    /// <summary>Seconds.</summary>
    [Authored] private float inertiaDecayTime = 1f;
    /// <summary>
    /// The door makes up one part in so many of its gap per usual frame: 10 means a tenth. At 1 or
    /// less it follows at once.
    /// </summary>
    [Authored] private float garageDoorLagAmount = 10f;
    [Authored] private SoundClip[] chainLinkClips = [];
    [Authored] private SoundClip garageOpenClip;
    [Authored] private AudioSourceHelper garageAudioSourceHelper;
    [Authored] private float minGaragePitch = 0.9f, maxGaragePitch = 1.1f, secondsToFadeLoopIn = 0.25f, secondsToFadeLoopOut = 0.25f, linkSFXSpeedMultiplier = 1f;

    /// <summary>Up, stop and down.</summary>
    [Authored] private GrabbableHinge automaticMovementHinge;
    [Authored] private float automaticMoveSpeed = 0.3f;

    /// <summary>
    /// Room for the finds of IsOnThings, which sees no more than 32 colliders at a time.
    /// </summary>
    private readonly Collider[] atEdge = new Collider[32];
    private GrabbableSlider heldChain;
    private Routine closing;
    private bool forwardChainIsGrabbed = true, garageDoorIsOpen, hasBeenFullyYankedDown, isLoopingGarageSoundPlaying;
    /// <summary>
    /// storedInertia is pull per frame, not per second. yankDistance runs on without limits, for
    /// the clicks alone, while distanceYankedDownSinceLowered stays between shut and fully open.
    /// </summary>
    private float lastSliderPosition, storedInertia, releasedTime, yankDistance, smoothedGarageScrub, distanceYankedDownSinceLowered, loopingGarageSoundVolume;
    private int automaticMoveDirection;

    private GrabbableItem ForwardGrip => chainControlSliderForwards.Get<GrabbableItem>();
    private GrabbableItem BackwardGrip => chainControlSliderBackwards == null ? null : chainControlSliderBackwards.Get<GrabbableItem>();
    /// <summary>
    /// The chain that was taken last, even after its release: coasting still needs to know which
    /// way it pulled.
    /// </summary>
    public GrabbableSlider GetGrabbedControlSlider => forwardChainIsGrabbed ? chainControlSliderForwards : chainControlSliderBackwards;

    /// <summary>How far it was pulled open, from 0 to 1.</summary>
    public float Opening => distanceYankedDownSinceLowered / pullDistanceRequiredForFullOpen;

    float ISetByHand.NormalizedAxisValue => Opening;

    protected override void OnEnabled()
    {
        Listen(ForwardGrip, on: true);
        Listen(BackwardGrip, on: true);
        if (automaticMovementHinge != null) automaticMovementHinge.OnSnapIndexSelected += Lever_OnSnapIndexSelected;
        ShowDoor();
    }

    protected override void OnDisabled()
    {
        Listen(ForwardGrip, on: false);
        Listen(BackwardGrip, on: false);
        if (automaticMovementHinge is not null) automaticMovementHinge.OnSnapIndexSelected -= Lever_OnSnapIndexSelected;
        LetGoOfChain();
        // Without this the door would coast on when enabled again. The lever's direction is kept,
        // so a door that ran by itself goes on.
        storedInertia = 0f;
        StopMotor();
    }

    public void Restore(float normalizedValue)
    {
        // Shown share and pull are set together, so the door stands in place at once instead of
        // gliding there, and nothing is reported.
        smoothedGarageScrub = normalizedValue;
        distanceYankedDownSinceLowered = normalizedValue * pullDistanceRequiredForFullOpen;
        hasBeenFullyYankedDown = garageDoorIsOpen = normalizedValue >= FullyOpen;
        ShowDoor();
        StopOnThings();
    }

    private void Listen(GrabbableItem grip, bool on)
    {
        if (grip is null) return;

        // Taken off before it is put on, so that listening twice still gives one call.
        grip.OnGrabbed -= Chain_OnGrabbed;
        grip.OnReleasedWasNotSwappedBetweenHands -= Chain_OnReleased;
        if (!on) return;

        grip.OnGrabbed += Chain_OnGrabbed;
        grip.OnReleasedWasNotSwappedBetweenHands += Chain_OnReleased;
    }

    // ---- hands ----
    private void Lever_OnSnapIndexSelected(GrabbableHinge lever, int index)
    {
        // Index 0 gives 1 and opens, 1 gives 0 and stops, 2 gives -1 and shuts. Other indices
        // change nothing.
        if (index is >= 0 and <= 2) automaticMoveDirection = Stopped - index;
    }

    /// <summary>Whichever hand takes a chain, the one that was held is let go, and the lever rests.</summary>
    private void Chain_OnGrabbed(GrabbableItem grip, InteractionHandController hand)
    {
        forwardChainIsGrabbed = grip == ForwardGrip;
        var other = forwardChainIsGrabbed ? BackwardGrip : ForwardGrip;
        // Done while heldChain still names the old chain, so that a release event coming from here
        // is recognised and centres that chain.
        if (other != null) other.LeaveHand();
        // The lever moves without its event, so the direction has to be cleared by hand below.
        if (automaticMovementHinge != null) automaticMovementHinge.SetSnapIndex(Stopped, suppressEvents: true);
        (automaticMoveDirection, storedInertia) = (0, 0f);
        heldChain = GetGrabbedControlSlider;
        // The first frame measures from here; an older position would make the door jump.
        lastSliderPosition = heldChain.NormalizedAxisValue;
    }

    private void Chain_OnReleased(GrabbableItem grip, InteractionHandController hand)
    {
        // A release of any chain but the held one must not end the pull. For the held one,
        // storedInertia keeps the last frame's step, and the door coasts on from that.
        if (heldChain == null || grip != heldChain.Get<GrabbableItem>()) return;

        LetGoOfChain();
        releasedTime = Time.RealNow;
    }

    private void LetGoOfChain()
    {
        if (heldChain != null) heldChain.SetNormalizedAxisValue(0.5f, suppressEvents: true, suppressSounds: true); // it has no end, and one link is like the other
        heldChain = null;
    }

    // ---- the chains ----
    /// <summary>Out of everybody's reach.</summary>
    public void RaiseChain()
    {
        SetGrip(ForwardGrip, canBeGrabbed: false);
        SetGrip(BackwardGrip, canBeGrabbed: false);
        MoveChain(offsetHighPoint);
    }

    /// <summary>Back to where hands are, and the door shuts.</summary>
    public void LowerChain()
    {
        // Cleared before the door shuts: when the clip is over, StopOnThings counts up from 0, and
        // MoveDoor finds no gap left to close.
        distanceYankedDownSinceLowered = smoothedGarageScrub = storedInertia = 0f;
        hasBeenFullyYankedDown = false;
        SetGrip(ForwardGrip, canBeGrabbed: true);
        SetGrip(BackwardGrip, canBeGrabbed: true);
        MoveChain(offsetLowPoint);
        // Set when the door was fully open, and kept even if it was pulled partly down since. Only
        // then is the closing clip played.
        if (!garageDoorIsOpen) return;

        garageDoorIsOpen = false;
        closing?.Stop();
        closing = Start(Close());
    }

    private static void SetGrip(GrabbableItem grip, bool canBeGrabbed)
    {
        if (grip == null) return;

        // The hand has to let go before the grip is switched off.
        if (!canBeGrabbed) grip.LeaveHand();
        grip.Enabled = canBeGrabbed;
    }

    private void MoveChain(Vector3 to)
    {
        chainOffsetTransform.StopTweens();
        chainOffsetTransform.MoveLocalTo(to, SecondsToMoveChain).Ease(Easing.QuadInOut);
    }

    private IEnumerator Close()
    {
        garageAnimation.Play(garageCloseAnimClip.Name);
        garageAudioSourceHelper.Loop = false;
        (garageAudioSourceHelper.Pitch, garageAudioSourceHelper.Volume) = (maxGaragePitch, 1f);
        garageAudioSourceHelper.Play();
        while (garageAnimation.IsPlaying && !IsOnThings()) yield return null;

        garageAnimation.Stop();
        // If something stopped the door, this looks for the lowest share at which it is clear, and
        // sets the pull to match.
        StopOnThings();
        garageAudioSourceHelper.Stop();
    }

    // ---- the door ----
    protected override void OnLateFrame()
    {
        if (automaticMoveDirection != 0) Pull(automaticMoveDirection * automaticMoveSpeed * Time.Delta, isForward: true);
        else if (heldChain != null)
        {
            float position = heldChain.NormalizedAxisValue;
            // With a multiplier of 1, a slide from 0.5 to 0.4 is a pull of 0.1, or a twentieth of
            // a door that needs 2.
            storedInertia = (lastSliderPosition - position) * speedMultiplier; // down is what opens
            lastSliderPosition = position;
            Pull(storedInertia, forwardChainIsGrabbed);
        }
        else if (inertiaDecayTime > 0f && MathF.Abs(storedInertia) > LeastInertia)
        {
            // The exponent makes the decay independent of the frame rate. Halfway through the
            // decay time the step is halved at 90 frames a second and quartered at 45; once the
            // time is up, the factor is 0 and coasting ends.
            storedInertia *= MathF.Pow(1f - Maths.Clamp01((Time.RealNow - releasedTime) / inertiaDecayTime), Time.Delta * UsualFrameRate);
            Pull(storedInertia, forwardChainIsGrabbed);
        }
        MoveDoor();
    }

    private void Pull(float step, bool isForward)
    {
        if (!isForward) step = -step;
        // Looks twice as far as StopOnThings does. A door that was lifted just clear still finds
        // the thing here, and is not lowered onto it again and again.
        if (step < 0f && IsOnThings(2f * Clearance)) return;

        // Before the clamp, so the chain goes on clicking at the end of the door's way.
        ClickLinks(step);
        distanceYankedDownSinceLowered = Math.Clamp(distanceYankedDownSinceLowered + step, 0f, pullDistanceRequiredForFullOpen);
        if (Opening < FullyOpen) ReportOpening(Opening);
        else if (!hasBeenFullyYankedDown)
        {
            hasBeenFullyYankedDown = garageDoorIsOpen = true;
            ReportOpening(1f);
            myWorldItem.Report(WorldEvents.USED);
        }
    }

    private void ReportOpening(float share) =>
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(myWorldItem.Data, WorldEvents.USED_PARTIALLY, share);

    /// <summary>One for each link that goes by.</summary>
    private void ClickLinks(float step)
    {
        // Counts links: with a multiplier of 1, going from 0.08 to 0.13 passes from 0.8 to 1.3 and
        // clicks. Several links in one step make a single sound. Floor also notices the way
        // through zero, from -0.2 to 0.2.
        float before = yankDistance * linkSFXSpeedMultiplier / PullPerLink;
        yankDistance += step;
        if (chainLinkClips.Length > 0 && MathF.Floor(before) != MathF.Floor(yankDistance * linkSFXSpeedMultiplier / PullPerLink))
            this.PlayHere(MathUtils.Random(chainLinkClips));
    }

    private void MoveDoor()
    {
        // The closing clip moves the door now, and sampling the opening clip would fight with it.
        // Pulls still add up meanwhile.
        if (closing is { IsRunning: true }) return;

        float gap = MathF.Abs(Opening - smoothedGarageScrub);
        if (gap > LeastGap)
        {
            // With a lag of 10, a frame at 90 a second closes 0.1 of the gap and one at 45 closes
            // 1 - 0.9 * 0.9 = 0.19, the same as two short ones.
            float share = garageDoorLagAmount <= 0f ? 1f : 1f - MathF.Pow(1f - MathF.Min(1f / garageDoorLagAmount, 1f), Time.Delta * UsualFrameRate);
            // Asked before the move, which may close the gap. Only a sinking door is checked, so a
            // rising one keeps its pull.
            bool comesDown = Opening < smoothedGarageScrub;
            smoothedGarageScrub = Maths.MoveTowards(smoothedGarageScrub, Opening, gap * share);
            ShowDoor();
            if (comesDown) StopOnThings();
        }
        RunMotor(gap > AudibleGap);
    }

    private void ShowDoor() => garageAnimation.SetToNormalizedTimeAndSample(garageOpenAnimClip, smoothedGarageScrub);

    /// <summary>What stands below it keeps it open.</summary>
    private void StopOnThings()
    {
        // Ends at the latest when the door is fully open, after about a thousand notches.
        while (smoothedGarageScrub < 1f && IsOnThings())
        {
            smoothedGarageScrub += Notch;
            // The door has to be posed before the next look, since IsOnThings measures from where
            // the slats are. The pull follows too, or MoveDoor would draw the door down again.
            ShowDoor();
            (distanceYankedDownSinceLowered, storedInertia) = (smoothedGarageScrub * pullDistanceRequiredForFullOpen, 0f);
        }
    }

    private bool IsOnThings(float clearance = Clearance)
    {
        var edge = slats.Transform.ToWorldPoint(slats.Center - new Vector3(0f, slats.Size.y / 2f, 0f));
        // A flat box around the lower edge, reaching the clearance up and down and a little
        // slimmer than the slats from front to back.
        int count = Physics.OverlapBox(edge, new(slats.Size.x / 2f, clearance, (slats.Size.z / 2f) - Clearance), slats.Transform.Rotation, atEdge);
        // Only bodies that physics moves count, so walls and floor do not hold the door. Places
        // past count may hold finds from earlier calls.
        return Array.FindIndex(atEdge, 0, count, static c => c.Body is { IsKinematic: false }) >= 0;
    }

    private void RunMotor(bool isMoving)
    {
        if (!isLoopingGarageSoundPlaying)
        {
            if (!isMoving || garageOpenClip == null) return;

            (isLoopingGarageSoundPlaying, loopingGarageSoundVolume) = (true, 0f);
            garageAudioSourceHelper.Loop = true;
            garageAudioSourceHelper.Play(garageOpenClip);
        }
        // Volume goes the whole way in the fade time, or at once if that is 0. MoveTowards lands
        // exactly on 0, which the last line relies on to end the loop.
        float fade = isMoving ? secondsToFadeLoopIn : secondsToFadeLoopOut;
        loopingGarageSoundVolume = Maths.MoveTowards(loopingGarageSoundVolume, isMoving ? 1f : 0f, fade <= 0f ? 1f : Time.Delta / fade);
        garageAudioSourceHelper.Volume = loopingGarageSoundVolume;
        garageAudioSourceHelper.Pitch = Maths.Lerp(minGaragePitch, maxGaragePitch, Maths.Clamp01(0.1f - smoothedGarageScrub));
        if (loopingGarageSoundVolume == 0f) StopMotor();
    }

    private void StopMotor()
    {
        if (garageAudioSourceHelper != null) garageAudioSourceHelper.Stop();
        isLoopingGarageSoundPlaying = false;
    }
}

/*
 * Turns the way of two slider grips into the travel of a rope, and tells listeners and the world
 * events how far it has been pulled. A grab drops the other grip, centres its own and registers
 * the manual late update. Each update passes the slider's movement to Pull, which either runs the
 * rope on or handles one of its ends. After a release the same update feeds in the stored speed
 * until it has faded, then unregisters. The links do not travel round: their poses are computed
 * from pullDistance, which wraps within one spacing.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>An endless rope or chain, pulled hand over hand. It has a grip on each side, and runs on a little when it is let go.</summary>
public class LoopingPullableController : Component, IManualLateUpdate
{
    public delegate void PulledHandler(LoopingPullableController pullable, float change);

    private const float Middle = 0.5f, Overpull = 0.15f, NearlyFull = 0.99f, SmallestInertia = 0.00001f;

    /// <summary>Where the loop begins; its links hang here, down on the side of -z, and up on that of +z.</summary>
    [Authored] private Transform pullableOffsetTransform;
    [Authored] private GrabbableSlider pullableControlSliderForwards, pullableControlSliderBackwards;
    [Authored] private WorldItem myWorldItem;
    [Authored] private HighlightModel[] highlightModels = [];

    [Authored] private bool createParabola = true;
    [Authored] private SceneObject pullableSegmentPrefab;
    [Authored] private int numberOfPullableSegments = 5;
    [Authored] private float distancePerPullableSegment = 0.1f;

    /// <summary>The length of each side, how far above the origin it begins, and half the width between the two.</summary>
    [Authored] private float parabolaHeight, parabolaOffsetHeight = 3.42f, parabolaRadius = 0.11f;

    /// <summary>Another loop that mirrors the first.</summary>
    [Authored] private bool duplicateParabolaOnOtherEnd;

    /// <summary>Straight pieces of rope that move along.</summary>
    [Authored] private Transform pullableSegmentHackUp, pullableSegmentHackDown;

    /// <summary>Metres of rope for the whole way of a grip.</summary>
    [Authored] private float speedMultiplier = -1f;
    [Authored] private float inertiaDecayTime = 6.5f;
    [Authored] private float pullDistanceRequiredForFullOpen = 2f;

    /// <summary>The rope goes round for ever; otherwise it stops at both ends.</summary>
    [Authored] private bool allowPullingPastLimits = true;
    [Authored] private SoundClip[] pullClips = [];
    [Authored] private float pullDistancePerSFX = 1f;

    private Transform[] spawnedLinks = [], spawnedLinksOther = [];
    /// <summary>
    /// isSliding holds while a grip is held, isMoving as long as the manual late update is
    /// registered; so isMoving outlasts isSliding while the rope runs on. forwardSliderIsGrabbed
    /// also keeps its value then, and with it the direction.
    /// </summary>
    private bool forwardSliderIsGrabbed, isSliding, isMoving, hasBeenFullyPulledDown;
    private float lastSliderPosition = Middle, releasedTime;

    /// <summary>Metres of rope in a <see cref="Time.UsualStep"/>.</summary>
    private float storedInertia;
    private float pullDistance, distancePulledDownSinceLowered, accumulatedDistForSFX;

    /// <summary>With the way that the rope has gone since the last call: more than 0 where the forward grip goes down.</summary>
    public event PulledHandler OnPulledDistanceChanged = delegate { };

    /// <summary>How far the links are from where they began, within the length of one.</summary>
    public float NetPullDistance => pullDistance;
    private GrabbableSlider HeldSlider => forwardSliderIsGrabbed ? pullableControlSliderForwards : pullableControlSliderBackwards;

    protected override void OnStarted()
    {
        if (createParabola) SpawnLinks();
        PlaceLinks();

        var looks = new List<MeshRenderer>();
        foreach (var part in (Transform[])[.. spawnedLinks, .. spawnedLinksOther, pullableSegmentHackUp, pullableSegmentHackDown])
            if (part) part.SceneObject.AllBelow(looks);
        foreach (var model in highlightModels)
        {
            model.SetMeshFilters([.. looks]);
            model.Refresh();
        }
    }

    protected override void OnEnabled()
    {
        Listen(pullableControlSliderForwards, GrabbedForwards);
        Listen(pullableControlSliderBackwards, GrabbedBackwards);

        void Listen(GrabbableSlider grip, GrabbableHandEventHandler grabbed)
        {
            if (!grip) return;

            grip.Grabbable.OnGrabbed += grabbed;
            grip.Grabbable.OnReleased += Released;
        }
    }

    protected override void OnDisabled()
    {
        StopMoving();
        Ignore(pullableControlSliderForwards, GrabbedForwards);
        Ignore(pullableControlSliderBackwards, GrabbedBackwards);

        void Ignore(GrabbableSlider grip, GrabbableHandEventHandler grabbed)
        {
            if (!grip) return;

            grip.Grabbable.OnGrabbed -= grabbed;
            grip.Grabbable.OnReleased -= Released;
        }
    }

    // ---- hands ----
    private void GrabbedForwards(GrabbableItem item, InteractionHandController hand) => Grab(isForward: true);
    private void GrabbedBackwards(GrabbableItem item, InteractionHandController hand) => Grab(isForward: false);

    private void Grab(bool isForward)
    {
        // Comes before the switch below, since a release raised by this call still belongs to
        // HeldSlider and clears isSliding, which the next line sets again.
        LetGo(isForward ? pullableControlSliderBackwards : pullableControlSliderForwards, applyReleaseForces: false);
        (isSliding, forwardSliderIsGrabbed) = (true, isForward);
        // Drops what was pulled beyond an end, such as 2.15 to 2, so the new hand has the whole
        // overpull again.
        distancePulledDownSinceLowered = Math.Clamp(distancePulledDownSinceLowered, 0f, pullDistanceRequiredForFullOpen);
        CenterGrip();
        if (isMoving) return;

        isMoving = true;
        UpdateManager.RegisterManualLateUpdate(this);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        // The other grip may have been taken by now.
        if (item != HeldSlider.Grabbable) return;

        isSliding = false;
        releasedTime = Time.RealNow;
        CenterGrip();
    }

    private void CenterGrip()
    {
        HeldSlider.SetNormalizedAxisValue(Middle, suppressEvents: true, suppressSounds: true);
        // Otherwise the jump to the middle would count as a pull in the next update.
        lastSliderPosition = Middle;
    }

    private static void LetGo(GrabbableSlider grip, bool applyReleaseForces)
    {
        if (grip && grip.IsHeld) grip.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces, forced: true);
    }

    // ---- rope ----
    public void ManualLateUpdate()
    {
        float steps = Time.Delta / Time.UsualStep;
        if (isSliding)
        {
            // With a multiplier of -1, a grip that goes from 0.5 to 0.6 gives -0.1 metres.
            float change = (HeldSlider.NormalizedAxisValue - lastSliderPosition) * speedMultiplier;
            lastSliderPosition = HeldSlider.NormalizedAxisValue;
            // Stored per step, so that the run-on does not depend on the frame rate; a frame
            // without time would divide by zero. A hand that is still in its last update leaves 0,
            // and the rope stops at once.
            storedInertia = steps > 0f ? change / steps : 0f;
            if (change != 0f) Pull(change);
        }
        else if (MathF.Abs(storedInertia) > SmallestInertia)
        {
            // The factor itself shrinks with time: with a decay time of 6.5 seconds it is 0.9 per
            // step after 0.65 seconds, 0.5 after 3.25, and 0 from 6.5 on, so the rope does come to
            // rest.
            storedInertia *= MathF.Pow(1f - Maths.Clamp01((Time.RealNow - releasedTime) / inertiaDecayTime), steps);
            Pull(storedInertia * steps);
        }
        else StopMoving();
    }

    private void StopMoving()
    {
        if (isMoving) UpdateManager.UnRegisterManualLateUpdate(this);
        isMoving = isSliding = false;
        storedInertia = 0f;
    }

    private void Pull(float amount)
    {
        // The two sides move in opposite ways, so the backward grip's movement is negated and both
        // add to one signed total.
        float change = forwardSliderIsGrabbed ? amount : -amount, before = distancePulledDownSinceLowered, full = pullDistanceRequiredForFullOpen;
        pullDistance += change;
        float pulled = before + change;
        distancePulledDownSinceLowered = allowPullingPastLimits ? Math.Clamp(pulled, 0f, full) : Math.Clamp(pulled, -Overpull, full + Overpull);
        // Only Run places the links, so a limited rope stands still at its ends while the hand
        // pulls on. With 2 as the full distance, a change of 0.1 at 1.95 gives 2.05 and goes to
        // ReachTop.
        if (allowPullingPastLimits || (pulled > 0f && pulled < full)) Run(change);
        else if (pulled <= 0f) ReachBottom(before, change);
        else ReachTop(before, change);
    }

    private void Run(float change)
    {
        accumulatedDistForSFX += MathF.Abs(change);
        if (accumulatedDistForSFX >= pullDistancePerSFX)
        {
            accumulatedDistForSFX = 0f;
            if (pullClips.Length > 0) this.PlayHere(MathUtils.Random(pullClips));
        }
        // The remainder keeps its sign: at a spacing of 0.1, which must not be 0, 0.25 becomes
        // 0.05 and -0.13 becomes -0.03.
        pullDistance %= distancePerPullableSegment; // all links look alike
        PlaceLinks();
        OnPulledDistanceChanged(this, change);

        float share = distancePulledDownSinceLowered / pullDistanceRequiredForFullOpen;
        // From 0.99 on it counts as full. Run reports that only if it has not been reported
        // before, as the flag is not cleared; after that it sends nothing until the share is below
        // 0.99 again.
        if (share < NearlyFull) Report(share);
        else if (!hasBeenFullyPulledDown) ReportFull();
    }

    private void ReachBottom(float before, float change)
    {
        // Only the step that arrives at the end is reported; those further beyond, with before at
        // 0 or less, are silent.
        if (before > 0f)
        {
            OnPulledDistanceChanged(this, change);
            Report(0f);
        }
        if (distancePulledDownSinceLowered <= -Overpull) ForceHandsOff();
    }

    private void ReachTop(float before, float change)
    {
        if (before < pullDistanceRequiredForFullOpen)
        {
            OnPulledDistanceChanged(this, change);
            ReportFull();
        }
        // The clamp in Pull stops exactly at this value, so a pull of any strength beyond it also
        // meets the test.
        if (distancePulledDownSinceLowered >= pullDistanceRequiredForFullOpen + Overpull) ForceHandsOff();
    }

    private void ForceHandsOff()
    {
        LetGo(pullableControlSliderForwards, applyReleaseForces: true);
        LetGo(pullableControlSliderBackwards, applyReleaseForces: true);
    }

    private void ReportFull()
    {
        hasBeenFullyPulledDown = true;
        Report(1f);
        if (myWorldItem) myWorldItem.Report(WorldEvents.USED);
    }

    private void Report(float amount)
    {
        if (myWorldItem && WorldEventsManager.Instance)
            WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(myWorldItem.Data, WorldEvents.USED_PARTIALLY, amount);
    }

    // ---- links ----
    private void SpawnLinks()
    {
        spawnedLinks = new Transform[numberOfPullableSegments];
        // Empty without the mirrored loop, so PlaceLinks asks for the same flag before it indexes.
        spawnedLinksOther = new Transform[duplicateParabolaOnOtherEnd ? numberOfPullableSegments : 0];
        foreach (var links in (Transform[][])[spawnedLinks, spawnedLinksOther])
            for (int i = 0; i < links.Length; i++) links[i] = pullableSegmentPrefab.Copy(pullableOffsetTransform).Transform;
    }

    private void PlaceLinks()
    {
        for (int i = 0; i < spawnedLinks.Length; i++)
        {
            var (place, turn) = PoseAt(pullDistance + (i * distancePerPullableSegment));
            spawnedLinks[i].SetLocalPose(place, turn);
            // Negating the place mirrors it in height as well as across.
            if (duplicateParabolaOnOtherEnd) spawnedLinksOther[i].SetLocalPose(-place, turn);
        }
        if (pullableSegmentHackDown) pullableSegmentHackDown.LocalPosition = new(0f, pullDistance, pullableSegmentHackDown.LocalPosition.z);
        if (pullableSegmentHackUp) pullableSegmentHackUp.LocalPosition = new(0f, -pullDistance, pullableSegmentHackUp.LocalPosition.z);
    }

    /// <summary>So far along the loop: down one side, round the bend, up the other.</summary>
    private (Vector3 Position, Quaternion Rotation) PoseAt(float distance)
    {
        // With a height of 3, the start at 3.42 and a radius of 0.11, the bottom lies at 0.42 and
        // the bend is about 0.346 long. A distance of 3.5 is 0.5 past the first side and so beyond
        // the bend: the link is on its way up, at about 0.574.
        float pastSide = distance - parabolaHeight, bend = MathF.PI * parabolaRadius, bottom = parabolaOffsetHeight - parabolaHeight;
        if (pastSide <= 0f) return (new(0f, parabolaOffsetHeight - distance, -parabolaRadius), Quaternion.Identity);
        if (pastSide > bend) return (new(0f, bottom + pastSide - bend, parabolaRadius), Quaternion.Euler(180f, 0f, 0f));

        // The angle runs from -180 to 0 degrees: it begins at z of -radius, is lowest at -90, one
        // radius below the bottom, and ends at z of +radius, so the bend meets both sides without
        // a gap.
        var (sin, cos) = MathF.SinCos((pastSide / parabolaRadius) - MathF.PI);
        return (new(0f, bottom + (parabolaRadius * sin), parabolaRadius * cos), Quaternion.Euler(-pastSide / bend * 180f, 0f, 0f));
    }
}

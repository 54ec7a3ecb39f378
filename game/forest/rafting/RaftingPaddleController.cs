/*
 * Lets a paddle be held at two grips, or at its centre by players with one hand. OnCreated puts a
 * control point on each grip; grabbing one takes it off the shaft and joins it on with a body of
 * its own, letting go makes it part of the shaft again, and in between OnFrame slides the grips to
 * match the distance of the hands. Index 0 is the side with negative x and index 1 the one with
 * positive x, in grips, controlPoints and controlPointJoints alike. Two events tell the owner when
 * the paddle is fully taken and fully let go, in either hand mode.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A paddle with a grip for each hand. A grip in a hand is a body of its own, joined to the shaft, along which it slides as the hands part.</summary>
[PropertyItemSettings(SaveAndLoad = false, VisibleInBrainEditor = false)]
public class RaftingPaddleController : PropertyItem, ILaidOutAnew
{
    private const float SlideWorthAJoint = 0.004f, SecondsOfPulse = 0.1f, FirmForTrackedHands = 10000f;

    // Metres between the hands: how far the grips follow them, and from where on the hands come off.
    [Authored] private float minGripSeparation = 0.4f, maxGripSeparation = 0.9f, autoReleaseSeparationDistance = 1f;
    [Authored] private float delayBeforeAutoRelease = 2f;
    [Authored] private float goodHitHapticStrength = 200f, badHitHapticStrength = 800f;

    /// <summary>Where it is held on the shaft: left, right.</summary>
    [Authored] private Transform[] grips = [];
    [Authored] private HighlightModel[] gripHighlightModels = [];
    [Authored] private PickupableItem controlPointPrefab;

    /// <summary>For players with one hand.</summary>
    [Authored] private SceneObject centerGrip;
    [Authored] private float defaultBreakForceMultplier = 10f;

    private readonly PickupableItem[] controlPoints = new PickupableItem[2];
    private readonly Joint[] controlPointJoints = new Joint[2];
    private float origGripX, separationTimer;

    public event Action<RaftingPaddleController> OnBothControlPointsGrabbed;
    public event Action<RaftingPaddleController> OnBothControlPointsReleased;

    public AttachItem AttachItem => WorldItem.GetPropertyItem<AttachItem>();
    public bool IsHeldWithAtLeastOneHand => IsOneHanded ? GrabbableItem.IsCurrInHand : controlPoints[0].IsCurrInHand || controlPoints[1].IsCurrInHand;
    /// <summary>
    /// With one-handed play the single hand counts as both, so callers need not ask for the mode.
    /// </summary>
    public bool IsHeldWithBothHands => IsOneHanded ? GrabbableItem.IsCurrInHand : controlPoints[0].IsCurrInHand && controlPoints[1].IsCurrInHand;

    private static bool IsOneHanded => OneHandManager.Instance.IsOneHandMode;

    protected override void OnCreated()
    {
        base.OnCreated();
        // Read before any grip slides. ResetControlPoint uses this one distance for both sides, so
        // at rest the grips lie evenly about the middle.
        origGripX = MathF.Abs(grips[0].LocalPosition.x);
        for (int i = 0; i < 2; i++)
        {
            var point = controlPoints[i] = SpawnUtils.SpawnFromTemplate(controlPointPrefab, parent: grips[i]);
            point.HighlightModel.AddChild(gripHighlightModels[i]);
            point.SetBreakForceMultiplier(defaultBreakForceMultplier);
            ResetControlPoint(i);
        }
        // A loop of its own, because each grip is given the other point, and both exist only once
        // the first loop is through.
        for (int i = 0; i < 2; i++) controlPoints[i].Get<RaftingPaddleGrip>().Partner = controlPoints[1 - i];
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += Paddle_OnGrabbed;
        GrabbableItem.OnReleased += Paddle_OnReleased;
        foreach (var point in controlPoints)
        {
            point.OnGrabbedWasNotSwappedBetweenHands += ControlPoint_OnGrabbed;
            point.OnReleasedWasNotSwappedBetweenHands += ControlPoint_OnReleased;
        }
        OneHandManager.Instance.OnAvailableHandsChanged += ApplyHandMode;
        // The mode may have changed while nobody here was listening, so it is applied once by
        // hand; the same goes for hand tracking below.
        ApplyHandMode(IsOneHanded);
        if (!Rig) return;

        Rig.OnHandTrackingUseChanged += ApplyHandTracking;
        ApplyHandTracking(Rig.IsUsingHandTracking);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= Paddle_OnGrabbed;
        GrabbableItem.OnReleased -= Paddle_OnReleased;
        foreach (var point in controlPoints)
        {
            point.OnGrabbedWasNotSwappedBetweenHands -= ControlPoint_OnGrabbed;
            point.OnReleasedWasNotSwappedBetweenHands -= ControlPoint_OnReleased;
        }
        OneHandManager.Instance?.OnAvailableHandsChanged -= ApplyHandMode;
        if (Rig) Rig.OnHandTrackingUseChanged -= ApplyHandTracking;
        // The release handlers are already unsubscribed, so LeaveHand can't reach
        // ControlPoint_OnReleased. The point is therefore put back here, and
        // OnBothControlPointsReleased isn't raised for it.
        for (int i = 0; i < 2; i++)
        {
            if (!controlPoints[i] || !controlPoints[i].IsCurrInHand) continue;

            controlPoints[i].LeaveHand(); // or it would go along without the paddle
            ResetControlPoint(i);
        }
    }

    protected override void OnFrame()
    {
        if (!IsOneHanded && IsHeldWithAtLeastOneHand) FollowHands();
    }

    /// <summary>
    /// Reaches the two grips only; the paddle's own grabbable, which one-handed play uses, is left
    /// as it is.
    /// </summary>
    public void SetGrabbability(bool canBeGrabbed)
    {
        foreach (var point in controlPoints) point.Enabled = canBeGrabbed;
    }

    public void ForceReleaseFromHands()
    {
        GrabbableItem.LeaveHand();
        foreach (var point in controlPoints) point.LeaveHand();
    }

    /// <summary>The paddle has met something: a target, which it should, or a rock.</summary>
    public void EnteredPaddleTrigger(RaftingTargetController target)
    {
        // A target that is already broken is passed over, so touching it again neither hits it nor
        // pulses.
        if (!PickupableItem.Rigidbody || !target || target.IsBroken) return;

        // Looked up before Hit: if the hit brings the last strike, the paddle is taken out of the
        // hands, and FindHandNearest passes over empty ones.
        var hand = FindHandNearest(target.Transform.Position);
        bool isGood = !target.IsObstacle;
        target.Hit(isGood);
        if (hand) hand.HapticsController.BeginBasicHaptic(isGood ? goodHitHapticStrength : badHitHapticStrength, SecondsOfPulse);
    }

    /// <summary>
    /// Considers hands that hold anything at all, not just this paddle, and gives null when both
    /// are empty.
    /// </summary>
    private static InteractionHandController FindHandNearest(Vector3 place)
    {
        InteractionHandController nearest = null;
        foreach (var hand in Rig.Hands)
        {
            var candidate = hand.InteractionHandController;
            if (candidate.CurrGrabbedItem != null
                && (!nearest || Vector3.Distance(candidate.Transform.Position, place) <= Vector3.Distance(nearest.Transform.Position, place)))
            {
                nearest = candidate;
            }
        }
        return nearest;
    }

    // ---- grips ----

    private void ControlPoint_OnGrabbed(GrabbableItem point, InteractionHandController hand)
    {
        AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        LeadToGrip(); // what comes off its holder is a thing of its own
        DeployControlPoint(Array.IndexOf(controlPoints, point));
        // Raised again each time a second hand comes back, also in the middle of a ride, so
        // listeners have to bear repeats.
        if (IsHeldWithBothHands) OnBothControlPointsGrabbed?.Invoke(this);
    }

    private void ControlPoint_OnReleased(GrabbableItem point, InteractionHandController hand)
    {
        ResetControlPoint(Array.IndexOf(controlPoints, point));
        if (!IsHeldWithAtLeastOneHand) OnBothControlPointsReleased?.Invoke(this);
    }

    private void Paddle_OnGrabbed(GrabbableItem paddle, InteractionHandController hand) => OnBothControlPointsGrabbed?.Invoke(this);
    private void Paddle_OnReleased(GrabbableItem paddle, InteractionHandController hand) => OnBothControlPointsReleased?.Invoke(this);

    /// <summary>The hand has it: from now on it draws the shaft along, which can swing, but not roll.</summary>
    private void DeployControlPoint(int index)
    {
        var point = controlPoints[index];
        // Beside the shaft instead of below it, so that the point moves with the hand and pulls
        // the shaft through the joint alone.
        point.Transform.SetParent(Transform.Parent);
        point.PhysicsItem.RestoreRigidbody();
        var joint = controlPointJoints[index] = point.Add<Joint>();
        joint.AutoConnectedAnchor = false;
        joint.ConnectedBody = PickupableItem.Rigidbody;
        // The anchor is measured in the space of the shaft's body, so the grips have to sit
        // directly under it.
        joint.ConnectedAnchor = grips[index].LocalPosition;
        joint.XMotion = joint.YMotion = joint.ZMotion = joint.AngularXMotion = JointMotion.Locked;
    }

    /// <summary>Part of the shaft again.</summary>
    private void ResetControlPoint(int index)
    {
        // Undoes DeployControlPoint from the back: the joint goes at once, before the body that it
        // is tied to is removed below.
        if (controlPointJoints[index]) DestroyNow(controlPointJoints[index]);
        var (grip, point) = (grips[index], controlPoints[index]);
        // The sign of x keeps each grip on its own side: with origGripX 0.3, a grip that slid to
        // -0.45 returns to -0.3.
        grip.LocalPosition = new(grip.LocalPosition.x >= 0f ? origGripX : -origGripX, 0f, 0f);
        point.Transform.SetParent(grip, keepWorldPose: false);
        point.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        point.PhysicsItem.RemoveRigidbody();
    }

    private void FollowHands()
    {
        float apart = Vector3.Distance(controlPoints[0].Transform.Position, controlPoints[1].Transform.Position);
        // The time has to pass without a break: one frame below the limit sets it back to zero.
        // Tracked hands never run it up.
        separationTimer = apart >= autoReleaseSeparationDistance && !Rig.IsUsingHandTracking ? separationTimer + Time.Delta : 0f;
        if (separationTimer >= delayBeforeAutoRelease)
        {
            separationTimer = 0f;
            ForceReleaseFromHands();
            return;
        }
        // Each grip takes half of the distance: hands 0.7 apart put the grips at -0.35 and 0.35,
        // and with the default limits 1.2 counts as 0.9, so 0.45.
        float aside = Math.Clamp(apart, minGripSeparation, maxGripSeparation) * 0.5f;
        // Grip 1 stands for both, as they mirror each other. Changes under 4 mm a side, 8 mm
        // between the hands, are ignored so that the joints aren't disturbed for nothing.
        if (MathF.Abs(grips[1].LocalPosition.x - aside) < SlideWorthAJoint) return;

        for (int i = 0; i < 2; i++)
        {
            grips[i].LocalPosition = new(i == 0 ? -aside : aside, 0f, 0f);
            // The anchor was copied when the joint was made, so it has to be moved along with the
            // grip. A free grip has no joint.
            if (controlPointJoints[i]) controlPointJoints[i].ConnectedAnchor = grips[i].LocalPosition;
        }
    }

    // ---- hands ----

    private void ApplyHandMode(bool isOneHanded)
    {
        // The hands let go of what the new mode switches off. A released point becomes a child of
        // its grip again, so hiding the grips below hides the points too.
        if (isOneHanded)
            foreach (var point in controlPoints) point.LeaveHand();
        else GrabbableItem.LeaveHand();
        LeadToGrip();
        centerGrip.SetActive(isOneHanded);
        foreach (var grip in grips) grip.SceneObject.SetActive(!isOneHanded);
    }

    /// <summary>Wherever a hand closes on the shaft.</summary>
    private void LeadToGrip() => GrabbableItem.SetRedirectGrabbable(IsOneHanded ? null : controlPoints[1]);

    private void ApplyHandTracking(bool isTracking)
    {
        foreach (var point in controlPoints)
        {
            // A far higher multiplier than the default of 10, so that a tracked hand doesn't lose
            // its grip as easily.
            point.SetBreakForceMultiplier(isTracking ? FirmForTrackedHands : defaultBreakForceMultplier);
            point.SetBreakTorqueMultiplier(isTracking ? FirmForTrackedHands : 1f);
        }
    }
}

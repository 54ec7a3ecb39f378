/*
 * Lets a hand drag a body along chosen axes, inside a box measured under the body's parent. Grab
 * notes which point of the body the hand took, OnFrame moves the body until that point is under
 * the hand again, and OnLateFrame then clamps it, ticks, and drops a hand that is too far off.
 * That order counts, since the distances are measured on the clamped body. Release can refuse,
 * which is how the thing holds on to a hand whose trigger is up.
 */
namespace QuillfenVR;

/// <summary>A thing that the hand drags along some of its own axes, within a box. It can hold on to the hand until that goes too far away.</summary>
public class PositionalGrabbableController : PickupableItem
{
    public enum ReleaseGrabTypes { StickToLastPosition, ReactivatePhysics }

    [Authored] private bool releaseOnTriggerUp = true;
    /// <summary>
    /// The second value counts only on a Rift or Quest without hand tracking; otherwise
    /// releaseOnTriggerUp decides.
    /// </summary>
    [Authored] private bool overrideReleaseOnTriggerUpForOculus, releaseOnTriggerUpOculus = true;
    [Authored] private bool kinematicWhenHeld = true;

    // Metres that the hand may be above the body; and beside it, or below.
    [Authored] private float breakDistUp = 0.5f, breakDistSide = 0.1f, handTrackingBreakDistSide = 0.15f;
    /// <summary>
    /// The drag reads these as the body's own axes, the box as the parent's, so the two match only
    /// while the body isn't turned against its parent.
    /// </summary>
    [Authored] private bool xAxisMoveEnabled, yAxisMoveEnabled, zAxisMoveEnabled;

    /// <summary>Under the parent.</summary>
    [Authored] private bool usePositionConstraints = true;
    [Authored] private Vector3 minimumLocalPositions, maximumLocalPositions;
    [Authored] private ReleaseGrabTypes releaseGrabType;

    [Authored] private bool useHapticsWhileDragging;

    /// <summary>Metres from tick to tick.</summary>
    [Authored] private float hapticsActivateSensitivity = 0.01f;
    [Authored] private int hapticsRateMicroSec = 650;
    [Authored] private float hapticsLengthSeconds = 0.02f;

    /// <summary>Pulls only while nobody holds it.</summary>
    [Authored] private SpringJoint optionalSpringJoint;
    [Authored] private Body body;

    private HapticInfoObject hapticObject;
    private Vector3 originalLocalPosition, grabOriginLocal, lastBodyPosition;
    private float originalSpringAmount;

    public Vector3 MinLocalPosition => minimumLocalPositions;
    public Vector3 MaxLocalPosition => maximumLocalPositions;

    protected override void OnCreated()
    {
        base.OnCreated();
        hapticObject = new HapticInfoObject(hapticsRateMicroSec, hapticsLengthSeconds);
        hapticObject.DeactiveHaptic();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        originalLocalPosition = body.Transform.LocalPosition;
        if (optionalSpringJoint != null) originalSpringAmount = optionalSpringJoint.Spring;
    }

    public override bool Grab(InteractionHandController hand, bool swappedBetweenHands)
    {
        if (!base.Grab(hand, swappedBetweenHands)) return false;
        if (CurrInteractableHand != hand) return true; // let go again at once

        // Reached only while this hand still holds it, so a grab that ended at once leaves spring
        // and body alone.
        if (optionalSpringJoint != null) optionalSpringJoint.Spring = 0f;
        body.IsKinematic = kinematicWhenHeld;
        // Kept in the body's space, so it doesn't jump to the hand. Taken at x 0.10 with the hand
        // now at x 0.15, it moves by 0.05, and the hand is at 0.10 again.
        grabOriginLocal = body.Transform.ToLocalPoint(hand.GetGrabPointPos());
        lastBodyPosition = body.Position;
        return true;
    }

    public override bool Release(InteractionHandController hand, Vector3 velocity, Vector3 angularVelocity, bool swappedBetweenHands, bool forced)
    {
        // False means that it stays in the hand. A swap or a forced release gets through
        // regardless.
        if (!ReleasesOnTriggerUp && !swappedBetweenHands && !forced) return false;

        if (hapticObject.IsRunning && hand != null) hand.HapticsController.RemoveHaptic(hapticObject);
        // Read before the base class ends the hold; without a hand it is zero.
        var handVelocity = hand == null ? default : hand.GrabbedItemCurrVelocity;
        base.Release(hand, velocity, angularVelocity, swappedBetweenHands, forced);
        // StickToLastPosition ends here, with the kinematic flag and the spring as Grab set them.
        if (releaseGrabType != ReleaseGrabTypes.ReactivatePhysics) return true;

        body.IsKinematic = false;
        body.Velocity += handVelocity;
        if (optionalSpringJoint != null) optionalSpringJoint.Spring = originalSpringAmount;
        return true;
    }

    private bool ReleasesOnTriggerUp
    {
        get
        {
            bool isOculus = FenPlatformManager.GetCurrentHardware() is HardwareType.Rift or HardwareType.Quest;
            bool usesHands = Rig && Rig.IsUsingHandTracking;
            return isOculus && overrideReleaseOnTriggerUpForOculus && !usesHands ? releaseOnTriggerUpOculus : releaseOnTriggerUp;
        }
    }

    protected override void OnFrame()
    {
        if (!IsCurrInHand) return;

        // As far as the hand is from where it holds, along the axes that are free.
        var own = body.Transform;
        var way = own.ToLocalPoint(CurrInteractableHand.GetGrabPointPos()) - grabOriginLocal;
        own.Position = own.ToWorldPoint(new Vector3(xAxisMoveEnabled ? way.x : 0f, yAxisMoveEnabled ? way.y : 0f, zAxisMoveEnabled ? way.z : 0f));
    }

    protected override void OnLateFrame()
    {
        // Also while nobody holds it, so that spring and physics can't carry it out of the box
        // either.
        if (usePositionConstraints) KeepInside();
        if (!IsCurrInHand) return;

        // Measured from the last tick, not the last frame, so slow drags tick too: at 0.004 a
        // frame and a limit of 0.01, the third frame ticks.
        if (useHapticsWhileDragging && Vector3.Distance(body.Position, lastBodyPosition) >= hapticsActivateSensitivity) Tick();
        if (IsHandTooFar()) CurrInteractableHand.ManuallyReleaseJoint();
    }

    private void KeepInside()
    {
        var place = body.Transform.LocalPosition;
        var inside = new Vector3(Inside(xAxisMoveEnabled, 0), Inside(yAxisMoveEnabled, 1), Inside(zAxisMoveEnabled, 2));
        if (inside != place) body.Transform.LocalPosition = inside;

        // An axis that isn't free goes back to where it was at the start. Math.Clamp throws if a
        // minimum is above its maximum.
        float Inside(bool isFree, int axis) =>
            isFree ? Math.Clamp(place[axis], minimumLocalPositions[axis], maximumLocalPositions[axis]) : originalLocalPosition[axis];
    }

    private void Tick()
    {
        lastBodyPosition = body.Position;
        CurrInteractableHand.HapticsController.Play(hapticObject);
    }

    private bool IsHandTooFar()
    {
        // Along the world's axes and from the body's origin, not from the grip, so the limits must
        // leave room for the distance between the two.
        var way = CurrInteractableHand.Transform.Position - body.Position;
        float side = CurrInteractableHand.HandController.IsUsingHandTracking() ? handTrackingBreakDistSide : breakDistSide;
        // With the defaults, a hand 0.3 above the body keeps it, and one 0.3 below or beside it
        // loses it.
        return MathF.Abs(way.x) >= side || MathF.Abs(way.z) >= side || way.y <= -side || way.y >= breakDistUp;
    }
}

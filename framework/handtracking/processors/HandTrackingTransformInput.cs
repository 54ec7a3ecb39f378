/*
 * Takes the tracked wrist pose each frame, shifts it to the palm, steadies it and moves the rig's
 * hand there, unless sight is too poor. Calm keeps the steadied pose from frame to frame; Move
 * filters, blends and applies it. While the other hand hides this one, it stays near the last
 * place that Move gave it.
 */
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>Moves the rig's hand with the player's: calmly, and with care while it is hardly seen or hidden by the other hand.</summary>
public class HandTrackingTransformInput : HandTrackingProcessor
{
    private const float DEADZONE_RADIUS = 0.0005f, DEADZONE_ANGLE = 1f;
    private const float BlurUntilMoved = 0.125f, BlurUntilMovedWithItem = 0.075f;
    private const float HiddenReach = 0.02f;

    /// <summary>The way from the wrist to where the rig's hand has its middle.</summary>
    [Authored] private Vector3 palm = new(0f, 0f, 0.07f);
    [Authored] private bool smoothUsingDeadzone = true;

    /// <summary>How far a hardly seen hand goes on its way in each frame.</summary>
    [Authored] private float lowTrackingInfluence = 0.5f;
    [Authored] private float handOcclusionDistance = 0.12f, wristOcclusionDistance = 0.12f;

    private readonly HandTrackingFilter filter = new();
    private HandBonePose calm = HandBonePose.Default;
    private Vector3 lastSeenAt;
    private bool movedLastFrame;

    public override int ExecutionOrder => 1;

    private InteractionHandController Interaction => hand.HandController.InteractionHandController;

    public override void UpdateProcessor()
    {
        if (!hand.IsTracking)
        {
            movedLastFrame = false;
            // Only the first call after See counts, so the place kept is that of the frame in
            // which sight was lost.
            hand.Place.Lose(hand.Transform.Position);
            return;
        }
        hand.Place.See();
        var root = Hands.GetPose(hand.Side, ProcessingStage.Final).RootPose;
        Calm(new HandBonePose(root.Position + (root.Rotation * palm), root.Rotation));
        // Set before the checks below, so this pose goes on following the player while the rig's
        // hand is held still.
        hand.Place.Pose = calm;
        var held = Interaction.CurrGrabbedItem;
        if (!hand.IsHighQualityHandTracking && !MayMoveUnsharp(held))
        {
            movedLastFrame = false;
            return;
        }
        if (IsHandOccluded()) hand.Transform.Position = Vector3.MoveTowards(lastSeenAt, calm.Position, HiddenReach);
        else Move(held);
        // After a loss or a blur the first move can be a jump, so the break force starts afresh,
        // once.
        if (!movedLastFrame) Interaction.ResetBreakForce();
        movedLastFrame = true;
    }

    /// <summary>Small tremors are none.</summary>
    private void Calm(HandBonePose seen)
    {
        // A position of exactly zero counts as no pose yet: the seen one is taken whole.
        if (!smoothUsingDeadzone || calm.Position == Vector3.Zero)
        {
            calm = seen;
            return;
        }
        // Stops half a millimetre short: seen 2 mm away, the pose moves 1.5 mm; seen 0.4 mm away,
        // it stays.
        calm.Position = Vector3.MoveTowards(calm.Position, seen.Position, MathF.Max(0f, Vector3.Distance(calm.Position, seen.Position) - DEADZONE_RADIUS));
        calm.Rotation = Quaternion.RotateTowards(calm.Rotation, seen.Rotation, MathF.Max(0f, Quaternion.Angle(calm.Rotation, seen.Rotation) - DEADZONE_ANGLE));
    }

    private bool MayMoveUnsharp(GrabbableItem held) => held == null
        ? hand.GetLowQualityTrackingSustainedTime() > BlurUntilMoved
        : !held.HighQualityHandTrackingUpdateOnly && hand.GetLowQualityTrackingSustainedTime() > BlurUntilMovedWithItem;

    private void Move(GrabbableItem held)
    {
        // Fed even when the result goes unused, so that an item which wants the filter finds
        // recent samples in it.
        var filtered = filter.Add(calm, held == null ? null : held.HandTrackingFilterCustomValues);
        var to = held != null && held.UseHandTrackingFilter ? filtered : calm;
        if (!hand.IsHighQualityHandTracking) to = new HandBonePose(hand.Transform.Position, hand.Transform.Rotation).LerpTowards(to, lowTrackingInfluence);
        hand.Transform.SetPose(to.Position, to.Rotation);
        // Set only here: hidden frames leave it alone, so the hand cannot creep on by 2 cm in each
        // of them.
        lastSeenAt = to.Position;
    }

    /// <summary>Behind the other hand, cameras guess.</summary>
    private bool IsHandOccluded()
    {
        var other = hand.HandController.OtherHand;
        if (other == null
            || other.HandTrackingController is not { IsTracking: true } seen
            || (hand.IsHighQualityHandTracking && seen.IsHighQualityHandTracking))
        {
            return false;
        }

        var (own, there) = (Interaction.Transform.Position, other.InteractionHandController.Transform.Position);
        var eyes = Rig.CameraTransform.Position;
        bool isClose = Vector3.Distance(own, there) < handOcclusionDistance || Vector3.Distance(own, seen.Transform.Position) < wristOcclusionDistance;
        // Of two close hands only the farther one is hidden; at equal distance neither is.
        return isClose && Vector3.Distance(own, eyes) > Vector3.Distance(there, eyes);
    }
}

namespace QuillfenVR;

/// <summary>The hand as physics knows it: a body that follows the tracked hand, pushes items, and carries what is held.</summary>
public class HandFollower : Component
{
    [Authored] private TrackedRigidbodyMover rbMover;
    [Authored] private Transform offset;
    [Authored] private HandImpactHapticController impactHapticController;
    [Authored] private SceneObject handColliderGO;
    [Authored] private Collider[] allHandColliders = [];
    [Authored] private Collider wristBlockerCollider;
    [Authored] private FingerColliders fingerColliders;
    [Authored] private PhysicsItem followerPhysicsItem;
    [Authored] private BodyPartItem bodyPartItem;

    /// <summary>Where a watch is worn. The second one only makes the watch for work.</summary>
    [Authored] private AttachPoint watchAttachPoint, watchDLCAttachPoint;

    private Quaternion origWatchAttachPointLocalRot;

    public Transform Offset => offset;
    public PhysicsItem PhysicsItem => followerPhysicsItem;
    public AttachPoint WatchAttachPoint => watchAttachPoint;
    public AttachPoint WatchDLCAttachPoint => watchDLCAttachPoint;

    protected override void OnCreated() => origWatchAttachPointLocalRot = watchAttachPoint.Transform.LocalRotation;

    /// <summary>Called by the hand, once, right after it has made its follower.</summary>
    public void Setup(InteractionHandController hand)
    {
        bodyPartItem.SetAsHandFollower(hand.HandController);
        if (impactHapticController != null) impactHapticController.SetHapticsController(hand.HapticsController);
        hand.SetAllHandColliders(handColliderGO, allHandColliders);
        if (fingerColliders != null && hand.HandController.GetBelow<FingerAnimator>() is { } fingers)
            fingers.OverrideFingerCollidersViaHandFollower(fingerColliders, followerPhysicsItem);
        if (hand.HandController.CurrentHandForm is { } form) form._OverridePhysicsItem(followerPhysicsItem);
        rbMover.SetTrackedTransform(hand.FollowerAlignTransform);
        hand.HandController.OnHandednessChange += ApplyHandedness;
        ApplyHandedness(hand.HandController.Handedness);
    }

    /// <summary>The template is a left hand: the right one is its mirror image.</summary>
    private void ApplyHandedness(Handedness handedness)
    {
        bool isRight = handedness == Handedness.Right;
        SceneObject.Name = "HandFollower" + HandednessUtils.GetStringNameOfHand(handedness);
        Transform.LocalScale = new Vector3(isRight ? -1f : 1f, 1f, 1f);
        foreach (var collider in allHandColliders) collider.Transform.SetXScaleFlipped(isRight);
        if (wristBlockerCollider != null) wristBlockerCollider.Transform.SetXScaleFlipped(isRight);
        followerPhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        // A watch is read from the other side of this arm.
        var worn = isRight ? origWatchAttachPointLocalRot * Quaternion.Euler(0f, 0f, 180f) : origWatchAttachPointLocalRot;
        watchAttachPoint.Transform.LocalRotation = watchDLCAttachPoint.Transform.LocalRotation = worn;
    }
}

namespace QuillfenVR;

/// <summary>A door or lid that comes towards a hand, for players who can't walk up to it.</summary>
public class HingeRespondToNearbyHand : Component
{
    private const float Closely = 0.01f;

    [Authored] private BodyPartItemCollectionZone handDetector;
    [Authored] private GrabbableHinge hingeToControl;

    /// <summary>0 to 1; wider open it stays as it is.</summary>
    [Authored] private float desiredNormalizedAngleWhenNear = 0.5f;

    /// <summary>How often it could come in a second.</summary>
    [Authored] private float hingeAdjustSpeed = 1f;
    [Authored] private bool requireLookingAtHinge;

    /// <summary>Degrees between the look and the handle.</summary>
    [Authored] private float maximumLookAngleBeforeIgnoring = 180f;

    /// <summary>Nothing pushes it meanwhile.</summary>
    [Authored] private bool makeHingeKinematicWhileSuspended;

    private bool isBeingSuspended, atLeastOneHandIsNear;

    // A hand that shuts the door means it.
    private bool wasHeldSinceHandCame;

    private static bool IsOfUse => !FenPlatformManager.IsRoomScale
        && (FenPlatformManager.Runtime.TrackingSystem.Length == 0 || FenPlatformManager.CurrentHardware == HardwareType.Rift || FenPlatformManager.IsAndroidMobile());

    private bool IsSeen
    {
        get
        {
            var head = Rig.Head.Transform;
            return Vector3.Angle(head.Forward, hingeToControl.Grabbable.Transform.Position - head.Position) <= maximumLookAngleBeforeIgnoring;
        }
    }

    protected override void OnEnabled()
    {
        handDetector.OnHandEntered += HandEntered;
        handDetector.OnHandExited += HandExited;
    }

    protected override void OnStarted()
    {
        if (!IsOfUse) Enabled = false;
    }

    protected override void OnDisabled()
    {
        handDetector.OnHandEntered -= HandEntered;
        handDetector.OnHandExited -= HandExited;
        atLeastOneHandIsNear = wasHeldSinceHandCame = false;
        Suspend(false);
    }

    private void HandEntered(BodyPartItem hand) => atLeastOneHandIsNear = true;

    private void HandExited(BodyPartItem hand)
    {
        atLeastOneHandIsNear = handDetector.DetectedHandControllers.Count > 0;
        wasHeldSinceHandCame &= atLeastOneHandIsNear;
    }

    protected override void OnFrame()
    {
        wasHeldSinceHandCame |= hingeToControl.Grabbable.IsCurrInHand;
        bool opens = atLeastOneHandIsNear
            && !wasHeldSinceHandCame
            && hingeToControl.NormalizedAxisValue < desiredNormalizedAngleWhenNear - Closely
            && (!requireLookingAtHinge || IsSeen);
        // In one go: a shut door that only stirs falls shut again.
        if (opens && !isBeingSuspended)
            hingeToControl.TweenToNormalizedAxisValue(desiredNormalizedAngleWhenNear, 1f / hingeAdjustSpeed, easeCurve: CommonCurves.Ease);
        Suspend(opens);
    }

    private void Suspend(bool isSuspended)
    {
        if (isSuspended == isBeingSuspended) return;

        isBeingSuspended = isSuspended;
        if (makeHingeKinematicWhileSuspended && hingeToControl.Grabbable.Rigidbody.Alive is { } body) body.IsKinematic = isSuspended;
    }
}

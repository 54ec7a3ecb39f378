using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Draws a ring down with its lever, and flings it up when that slips out of the hand at the bottom, is let go before, or is led back.</summary>
public class LaunchRingOnLeverPulled : Component
{
    private const float LeastPull = 0.05f, PulledOnPurpose = 0.3f;

    [Authored] private AttachPoint attachPoint;
    [Authored] private GrabbableHinge lever;

    /// <summary>Where the ring is when the lever is all the way down.</summary>
    [Authored] private Transform attachPointLowPosition;

    // Metres a second; and how much of chance is in it.
    [Authored] private FloatRange releaseForceRange = new(20f, 40f);
    [Authored] private float randomForceAmount = 2f, randomRotationForceAmount = 5f;
    [Authored] private SoundClip cantLaunchRingSFX;

    /// <summary>Rings pass through them.</summary>
    [Authored] private Collider[] problemColliders = [];

    private Vector3 startingAttachPointPosition;
    private float deepest, pull; // since the last ring; and for the one that flies

    protected override void OnCreated() => startingAttachPointPosition = attachPoint.Transform.Position;

    protected override void OnEnabled()
    {
        attachPoint.OnRefillStarted += RefillStarted;
        lever.Grabbable.OnGrabbedUpdate += Pulled;
        lever.Grabbable.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnRefillStarted -= RefillStarted;
        lever.Grabbable.OnGrabbedUpdate -= Pulled;
        lever.Grabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
        if (attachPoint) attachPoint.Transform.Position = startingAttachPointPosition;
        deepest = 0f; // its hand has been torn off
    }

    private void RefillStarted(AttachPoint point, Attachment ring)
    {
        if (ring.ChildItem.TryGet(out DolphinRing dolphinRing)) dolphinRing.SetLauncher(this);
        foreach (var own in problemColliders)
            foreach (var its in ring.ChildItem.PhysicsItem.AllColliders) PhysicsSafe.IgnoreCollision(own, its);
    }

    private void Pulled(GrabbableItem grip, InteractionHandController hand)
    {
        float value = lever.NormalizedAxisValue;
        attachPoint.Transform.Position = Vector3.Lerp(startingAttachPointPosition, attachPointLowPosition.Position, value);
        deepest = MathF.Max(deepest, value);
        if (lever.IsUpperSoftLocked) hand.TryRelease(applyReleaseForces: false, forced: true);
        else if (value < LeastPull && deepest > PulledOnPurpose) Fling(deepest);
    }

    private void Released(GrabbableItem grip, InteractionHandController hand)
    {
        if (lever.NormalizedAxisValue >= LeastPull) Fling(lever.NormalizedAxisValue);
        deepest = 0f;
    }

    private void Fling(float from)
    {
        (pull, deepest) = (from, 0f);
        if (attachPoint.FirstAttachedItem is { PhysicsItem: { } ring } && attachPoint.HasChildren)
        {
            attachPoint.ForceDetachChildren(playEffects: true);
            if (ring.HasRigidbody) Launch(ring);
            else ring.OnRigidbodyAdded += LaunchOnce;
        }
        else AudioManager.Instance.Play(cantLaunchRingSFX, Transform, 0.9f, 0.7f);
        attachPoint.Transform.Position = startingAttachPointPosition;
    }

    private void LaunchOnce(PhysicsItem ring)
    {
        ring.OnRigidbodyAdded -= LaunchOnce;
        Launch(ring);
    }

    private void Launch(PhysicsItem ring)
    {
        var body = ring.PrimaryRigidbody;
        body.AddForce((Vector3.Up * releaseForceRange.Lerp(Maths.Clamp01(pull))) + (SharedRandom.InsideSphere * randomForceAmount), ForceKind.VelocityChange);
        body.AddTorque(SharedRandom.InsideSphere * randomRotationForceAmount, ForceKind.VelocityChange);
    }
}

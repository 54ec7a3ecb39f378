namespace QuillfenVR;

// How fast a thing leaves a bare hand, and a little help to hit.
public partial class HandTrackingController
{
    private const float LostThrow = 8.5f, FastestThrow = 11f, OutOfHand = 0.15f;
    private const float AssistThresholdAngle = 30f, AssistMaxDistance = 10f, AssistMaxSpeedChangePercent = 0.2f;

    /// <summary>For developers: how fast and where to each thing was thrown, for some seconds.</summary>
    public static bool DrawDebug_ThrowingVelocity { get; set; }

    /// <summary>0 throws as straight as the player does.</summary>
    public static float AimAssistModifier { get; set; } = 1f;

    public Vector3 CalculateReleaseVelocity(float throwForceMultiplier, bool clearSamples)
    {
        var held = handController.InteractionHandController.CurrGrabbedItem;
        var velocity = lastReleaseType == ReleaseTypes.LowQualityDrop ? Vector3.Zero
            : Velocity.HasBrokenOff && !(IsTracking && Tracking.ValidPose.IsSo) ? ThrowOutOfSight(held)
            : Velocity.GetHandVelocity();
        if (clearSamples) Velocity.Clear();
        if (throwForceMultiplier > 0f) velocity *= throwForceMultiplier;
        if (held == null) return Vector3.Zero;

        var thrown = ApplyAimAssist(held.PhysicsItem, Vector3.ClampLength(velocity, FastestThrow));
        if (DrawDebug_ThrowingVelocity) DebugGraphics.DrawLine(held.Transform.Position, held.Transform.Position + (thrown * 0.1f), duration: 3f);
        return thrown;
    }

    /// <summary>A hand that vanished in the middle of a throw threw away from the shoulder.</summary>
    private Vector3 ThrowOutOfSight(GrabbableItem held)
    {
        if (IsPalmFacingPlayer || IsPalmUp) return Vector3.Zero;

        var way = (Transform.Position - GetShoulderPosition(0.9f)).Normalized;
        if (held != null && held.Rigidbody != null && way != Vector3.Zero) held.Rigidbody.Position = handController.InteractionHandController.Transform.Position + (way * OutOfHand);
        return way * LostThrow;
    }

    /// <summary>Bends a throw towards the target that it would miss by the least.</summary>
    public static Vector3 ApplyAimAssist(PhysicsItem item, Vector3 thrown)
    {
        if (item == null) return Vector3.Zero;

        float speed = thrown.Length, least = AssistThresholdAngle;
        var (origin, best) = (item.Transform.Position, thrown);
        ThrowTarget target = null;
        foreach (var candidate in ThrowTarget.Targets)
        {
            var way = candidate.Transform.Position - origin;
            if (speed == 0f || way.Length > AssistMaxDistance || Vector3.Dot(thrown, way) < 0f) continue;

            var shot = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(origin, candidate.Transform.Position, 0f, IGlides.GravityOn(item), speed, out _);
            float miss = Vector3.Angle(thrown, shot);
            if ((shot.Length - speed) / speed > AssistMaxSpeedChangePercent || miss > least) continue;

            (least, best, target) = (miss, shot, candidate);
        }
        return target == null ? thrown : Vector3.Lerp(thrown, best, target.CalculateAssistFactor(1f - (least / AssistThresholdAngle)) * AimAssistModifier);
    }
}

/*
 * Turns the recent motion of a hand into the velocity of the item it lets go.
 * CalculateReleaseVelocity picks a source by the recorded release reason and by how well the hand
 * is seen, then scales, limits and passes it to ApplyAimAssist. That method blends the throw
 * towards the target whose computed shot lies closest in angle. The drawing helpers only show
 * these steps and don't change the result.
 */
using System.Globalization;

namespace QuillfenVR;

// How fast a thing leaves a bare hand, and a little help to hit.
public partial class HandTrackingController
{
    private const float LostThrow = 8.5f, FastestThrow = 11f, OutOfHand = 0.15f;
    private const float AssistThresholdAngle = 30f, AssistMaxDistance = 10f, AssistMaxSpeedChangePercent = 0.2f;

    private const float SecondsToShow = 10f, ShownAhead = 1.5f, BetweenPoints = 0.05f;

    private static readonly Color Seen = Color.Red with { a = 0.25f }, Straight = Color.White with { a = 0.5f }, Considered = Color.Green with { a = 0.5f };
    private static readonly Color TooFar = Color.Red, Behind = new(0f, 1f, 1f), TooUnlike = new(1f, 0.92f, 0.016f);

    /// <summary>For developers: how fast the hand was, where each thing was thrown, and which targets drew it, for some seconds.</summary>
    public static bool DrawDebug_ThrowingVelocity { get; set; }

    /// <summary>0 throws as straight as the player does.</summary>
    public static float AimAssistModifier { get; set; } = 1f;

    public Vector3 CalculateReleaseVelocity(float throwForceMultiplier, bool clearSamples)
    {
        var held = handController.InteractionHandController.CurrGrabbedItem;
        // A low quality drop falls without speed. A guessed throw is used only if one of the two
        // newest samples is zero and the hand isn't well seen now.
        var velocity = lastReleaseType == ReleaseTypes.LowQualityDrop ? Vector3.Zero
            : Velocity.HasBrokenOff && !(IsTracking && Tracking.ValidPose.IsSo) ? ThrowOutOfSight(held)
            : Velocity.GetHandVelocity();
        // Has to come before the clearing, as it draws the samples.
        if (DrawDebug_ThrowingVelocity) DrawSamples();
        if (clearSamples) Velocity.Clear();
        if (throwForceMultiplier > 0f) velocity *= throwForceMultiplier;
        if (held == null) return Vector3.Zero;

        // The limit comes after the multiplier: 8 times 1.5 is cut from 12 to 11.
        velocity = Vector3.ClampLength(velocity, FastestThrow);
        var thrown = ApplyAimAssist(held.PhysicsItem, velocity);
        DrawWay(held.Transform.Position, velocity, Straight);
        DrawWay(held.Transform.Position, thrown, Color.Red);
        return thrown;
    }

    private void DrawSamples()
    {
        foreach (var (place, velocity) in Velocity.Samples)
        {
            DrawMark(place, Seen, 0.02f);
            DebugGraphics.DrawLabel(place, velocity.Length.ToString("0.00", CultureInfo.InvariantCulture), duration: SecondsToShow);
        }
    }

    private static void DrawWay(Vector3 from, Vector3 velocity, Color color)
    {
        if (!DrawDebug_ThrowingVelocity) return;

        DebugGraphics.SetColor(color);
        DebugGraphics.DrawTrajectory(from, velocity, BetweenPoints, ShownAhead, 0.004f, SecondsToShow);
    }

    private static void DrawMark(Vector3 place, Color color, float size)
    {
        if (!DrawDebug_ThrowingVelocity) return;

        DebugGraphics.SetColor(color);
        DebugGraphics.DrawPoint(place, size, SecondsToShow);
    }

    /// <summary>A hand that vanished in the middle of a throw threw away from the shoulder.</summary>
    private Vector3 ThrowOutOfSight(GrabbableItem held)
    {
        // A palm turned up or to the face suggests no throw, so the item just drops.
        if (IsPalmFacingPlayer || IsPalmUp) return Vector3.Zero;

        var way = (Transform.Position - GetShoulderPosition(0.9f)).Normalized;
        if (held != null
            && held.Rigidbody != null
            && way != Vector3.Zero)
        {
            // Also moves the item 0.15 out from the hand along the throw, so this has an effect
            // beyond its result.
            held.Rigidbody.Position = handController.InteractionHandController.Transform.Position + (way * OutOfHand);
        }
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
            bool isFar = way.Length > AssistMaxDistance;
            // The zero speed test also keeps the division by speed below from failing.
            if (speed == 0f || isFar || Vector3.Dot(thrown, way) < 0f)
            {
                DrawMark(candidate.Transform.Position, isFar ? TooFar : Behind, 0.1f);
                continue;
            }

            var shot = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(origin, candidate.Transform.Position, 0f, IGlides.GravityOn(item), speed, out _);
            float miss = Vector3.Angle(thrown, shot);
            // Only shots that need more speed are refused: at speed 10, one above 12 is skipped, a
            // slower one stays.
            bool isUnlike = (shot.Length - speed) / speed > AssistMaxSpeedChangePercent;
            DrawMark(candidate.Transform.Position, isUnlike ? TooUnlike : Color.Green, 0.1f);
            if (!isUnlike) DrawWay(origin, shot, Considered);
            // The first target may miss by exactly 30 degrees; on a later tie the earlier one is
            // kept.
            if (isUnlike || miss > least || (miss == least && target != null)) continue;

            (least, best, target) = (miss, shot, candidate);
        }
        if (target != null) DrawMark(target.Transform.Position, Color.White, 0.2f);
        // A miss of 15 degrees hands 0.5 to the target's factor, a perfect throw 1. The modifier
        // then scales the blend, and at 0 the throw stays as it was.
        return target == null ? thrown : Vector3.Lerp(thrown, best, target.CalculateAssistFactor(1f - (least / AssistThresholdAngle)) * AimAssistModifier);
    }
}

/*
 * Decides from finger closure, tracking quality and hand motion whether a bare hand takes or drops
 * an item. ShouldGrab compares the current openness with one remembered from earlier calls, so it
 * needs repeated calls, and ResetGrabCheck makes it start over. ShouldRelease uses the same
 * openness while the hand is seen well enough, and otherwise looks for a throwing motion. The
 * reason it records for a release is read later when the throw velocity is worked out.
 */
using QuillfenVR.HandTracking;

namespace QuillfenVR;

// Without a button, the fingers say when to take something and when to let go.
public partial class HandTrackingController
{
    public enum ReleaseTypes { None, Normal, ForcedDistanceFromBody, LowQualityDrop }

    private const float NoCheck = -1f;
    private const float PauseAfterRelease = 0.15f, PauseWhenHardlySeen = 1f;
    private const float QuickClose = 0.2f, OverGrab = 0.3f, OpenMargin = 0.02f;
    private const float SlowHandSquared = 3f, ThrowSquared = 10f;

    private bool performedOverGrab;
    private float lastGrabCheckPercentage = NoCheck;
    private ReleaseTypes lastReleaseType;

    public void ResetGrabCheck() => lastGrabCheckPercentage = NoCheck;
    /// <summary>
    /// A remembered LowQualityDrop makes CalculateReleaseVelocity return zero until this runs or
    /// another release is recorded.
    /// </summary>
    public void ClearGrabType() => lastReleaseType = ReleaseTypes.None;

    /// <summary>The hand closes around an item that it could take. One that is closed already has to open first.</summary>
    public bool ShouldGrab(GrabbableItem item)
    {
        if (item == null || (item.HandTrackingGrabFocusRequired && !DoesHaveHandTrackingFocusForGrab()) || !IsReadyToGrab()) return false;

        float open = Grab.GrabPercentage, needed = item.GetPercentageGrabRequired(), before = lastGrabCheckPercentage;
        if (open < needed && before != NoCheck)
        {
            // Either the hand was open beyond the need at the last stored check, or it closed by
            // more than 0.2 since. With 0.8 needed and 0.7 stored, 0.6 does nothing and 0.45
            // grabs.
            if (before > needed || before - open > QuickClose)
            {
                performedOverGrab = false;
                return true;
            }
            // The stored value stays at the widest opening, so a slow squeeze adds up over several
            // calls.
            if (open <= before) return false;
        }
        lastGrabCheckPercentage = open;
        return false;
    }

    private bool IsReadyToGrab()
    {
        float free = Time.Now - handController.InteractionHandController.TimeOfLastReleaseSuccess;
        return (free > PauseAfterRelease && Tracking.ValidPose.IsSo) || (free > PauseWhenHardlySeen && Tracking.Tracking.Seconds > 0.01f);
    }

    /// <summary>The player looks at the hand, more or less.</summary>
    public bool DoesHaveHandTrackingFocusForGrab() =>
        Vector3.Dot((handController.InteractionHandController.Transform.Position - Eyes.Position).Normalized, Eyes.Forward) > 0.7f;

    /// <summary>The hand opens. Where that can't be seen, a throw counts too.</summary>
    public bool ShouldRelease(GrabbableItem item)
    {
        if (item == null) return false;

        bool valid = Tracking.ValidPose.IsSo;
        float speedSquared = Velocity.GetHandVelocity().LengthSquared;
        // Zero speed is excluded because GetHandVelocity also gives zero when it has no usable
        // samples.
        bool isSlowBlur = Tracking.LowQuality.Seconds > 0.1f && Tracking.Tracking.Seconds > 0.5f && speedSquared is > 0f and < SlowHandSquared;
        if (!valid && !isSlowBlur) return ShouldReleaseDueToHandDistanceFromBody(item) && Release(ReleaseTypes.ForcedDistanceFromBody);

        float open = Grab.GrabPercentage, needed = item.GetPercentageGrabRequired();
        float margin = needed > 0.88f ? 0.11f : needed > 0.81f ? 0.08f : 0.05f;

        // Who has squeezed a thing lets go of it a little sooner.
        if (open > needed + OpenMargin - (performedOverGrab ? margin : 0f))
        {
            if (!valid) Log.Warning($"Low Quality Drop - what was the handVelocitySqrMag:{speedSquared}", this);
            return Release(valid ? ReleaseTypes.Normal : ReleaseTypes.LowQualityDrop);
        }

        performedOverGrab |= valid && open < needed - OverGrab;
        return false;
    }

    private bool Release(ReleaseTypes type)
    {
        lastReleaseType = type;
        return true;
    }

    public bool ShouldReleaseDueToHandDistanceFromBody(GrabbableItem item)
    {
        bool isDisk = item.SupportFlyingDiscStyleReleases;
        // Palms turned up or to the face rule out a throw, except for discs.
        if (item is not PickupableItem || !IsTracking || (!isDisk && (IsPalmFacingPlayer || IsPalmUp))) return false;

        var fromEyes = Transform.Position - Eyes.Position;
        var velocity = Velocity.GetHandVelocity();
        // Far from the shoulder, in view, moving forward faster than about 3.2 a second, and not
        // just after the grab.
        return Vector3.Distance(Transform.Position, GetShoulderPosition(1f)) > 0.3f
            && Vector3.Dot(fromEyes.Normalized, Eyes.Forward) > 0.7f
            && velocity.LengthSquared > ThrowSquared && Vector3.Dot(velocity.Normalized, Eyes.Forward) > 0.4f
            && Time.Now - handController.InteractionHandController.TimeOfLastGrabSuccess > 0.4f
            && (isDisk || fromEyes.y > -0.2f);
    }

    /// <summary>
    /// 0 gives a point below the eyes, 1 the full shoulder; both tilt with the head.
    /// </summary>
    public Vector3 GetShoulderPosition(float percentageToEndOfShoulder) =>
        Eyes.Position + (Eyes.Right * ((Side == HandSide.Right ? 0.1905f : -0.1905f) * percentageToEndOfShoulder)) - (Eyes.Up * 0.127f);
}

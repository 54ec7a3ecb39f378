using QuillfenVR;

// Where the camera looks, and how wide.
public partial class PlayerFollowMonitor
{
    public enum FollowModes { DontFollow, LateralFollow, EyeLevelMatch }

    [Authored] private FollowModes followMode;

    /// <summary>Widens the view until both hands are in it.</summary>
    [Authored] private bool autoAdjustFOV = true;

    /// <summary>Metres to each side that it follows; and up to which it doesn't care.</summary>
    [Authored] private float lateralMovementRange = 1f, minimumLateralAmount = 0.1f;
    [Authored] private float eyeVerticalOffset;
    [Authored] private float stationaryFOV = 60f;
    [Authored] private Transform stationaryTargetTransform;

    /// <summary>Seconds, and the share of a wider view that it keeps back in each of its frames.</summary>
    [Authored] private float cameraSmoothing = 0.8f;

    /// <summary>Metres that the head has to move to count.</summary>
    [Authored] private float movementDetectionThreshold = 0.1f;

    // Degrees.
    [Authored] private float handAngleBuffer = 3f, minHorizontalFOV = 30f, maxVerticalFOV = 90f;

    private Vector3 stationaryTarget, detectedPosition, targetPosition, targetChangeVelocity;
    private float targetFOV = 60f;

    private void Follow()
    {
        var eye = monitorCamera.Transform;
        if (followMode == FollowModes.LateralFollow) FollowToTheSide(eye);
        else if (followMode == FollowModes.EyeLevelMatch) eye.Position = MathUtils.SetY(eye.Position, Rig.CameraTransform.Position.y + eyeVerticalOffset);
        else
        {
            if (stationaryTargetTransform != null) eye.LookAt(stationaryTarget);
            monitorCamera.FieldOfView = stationaryFOV;
        }
    }

    private void FollowToTheSide(Transform eye)
    {
        var head = Rig.CameraTransform.Position;
        if (Vector3.Distance(head, detectedPosition) > movementDetectionThreshold) detectedPosition = head;
        float middle = eye.Position.x, x = Math.Clamp(detectedPosition.x, middle - lateralMovementRange, middle + lateralMovementRange);
        detectedPosition.x = MathF.Abs(x - middle) <= minimumLateralAmount ? middle : x;

        targetPosition = hasRenderedFirstFrame
            ? Vector3.SmoothDamp(targetPosition, detectedPosition, ref targetChangeVelocity, cameraSmoothing)
            : detectedPosition;
        targetPosition.y = eye.Position.y; // it only turns
        eye.LookAt(targetPosition);
        if (autoAdjustFOV) FitHands(eye.Position);
    }

    private void FitHands(Vector3 eye)
    {
        float wanted = MathF.Max(minHorizontalFOV, Framing.ViewOfHands(eye, targetPosition, (float)width / height, handAngleBuffer));
        targetFOV += (MathF.Min(maxVerticalFOV, wanted) - targetFOV) * Maths.Clamp01(1f - cameraSmoothing);
        monitorCamera.FieldOfView = targetFOV;
    }
}

/*
 * Gives a transform one of two authored sets of local position, Euler angles and scale; it stays
 * as it was until SetHandedness is called.
 */
using QuillfenVR;

/// <summary>Sits elsewhere for left hands than for right ones.</summary>
public class HandednessTransform : Component
{
    [Authored] private Transform handednessFlipTransform;

    // As seen from its parent.
    [Authored] private Vector3 leftHandedPosition, leftHandedRotation, leftHandedScale = Vector3.One;
    /// <summary>
    /// The initialiser applies to the scale alone, so an unset side doesn't shrink to nothing.
    /// </summary>
    [Authored] private Vector3 rightHandedPosition, rightHandedRotation, rightHandedScale = Vector3.One;

    public void SetHandedness(Handedness side)
    {
        // Handedness.Unknown gets the right-handed pose, as only Left is tested.
        bool isLeft = side == Handedness.Left;
        handednessFlipTransform.SetLocalPose(isLeft ? leftHandedPosition : rightHandedPosition, Quaternion.Euler(isLeft ? leftHandedRotation : rightHandedRotation));
        handednessFlipTransform.LocalScale = isLeft ? leftHandedScale : rightHandedScale;
    }
}

using QuillfenVR;

/// <summary>Moves the camera behind a mirror up and down with the slider that says how tall the player is.</summary>
public class BathroomMirrorHeightAdjuster : Component
{
    [Authored] private UniqueObjectData avatarHeightSliderObject;
    [Authored] private Transform cameraTransformToAdjust;

    // From its own place, at the slider's two ends.
    [Authored] private Vector3 offsetAtUpperLock, offsetAtLowerLock;

    private Vector3 originalCameraLocalPosition;
    private GrabbableSlider heightSlider;

    protected override void OnCreated() => originalCameraLocalPosition = cameraTransformToAdjust.LocalPosition;

    protected override void OnEnabled()
    {
        heightSlider = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<GrabbableSlider>(avatarHeightSliderObject);
        if (heightSlider == null)
        {
            Log.Error("Couldn't find avatar height slider to adjust mirror camera with", this);
            return;
        }
        heightSlider.OnAxisValueChanged += HeightSlider_OnAxisValueChanged;
        HeightSlider_OnAxisValueChanged(heightSlider);
    }

    protected override void OnDisabled() => heightSlider?.OnAxisValueChanged -= HeightSlider_OnAxisValueChanged;

    private void HeightSlider_OnAxisValueChanged(LimitedIndirectGrabbableController control) =>
        cameraTransformToAdjust.LocalPosition =
            originalCameraLocalPosition + Vector3.Lerp(offsetAtLowerLock, offsetAtUpperLock, Maths.Clamp01(control.NormalizedAxisValue));
}

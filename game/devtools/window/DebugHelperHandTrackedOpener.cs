/*
 * Tests the hands each frame and adds up how long the pose has lasted. ReadyToOpen turns true once
 * that time reaches the delay and stays so until the pose breaks; DebugHelper reads it and does
 * the debouncing.
 */
using QuillfenVR;
using QuillfenVR.HandTracking;

namespace QuillfenVRTools.DebugHelper;

/// <summary>Watches for a fist with the little finger up. A ring at that finger fills until it has been held long enough.</summary>
public class DebugHelperHandTrackedOpener : Component
{
    private const float _nonPinkyMinCurl = 0.9f, _pinkyMaxCurl = 0.3f, TowardsEyes = 0.02f;

    [Authored] private float _openDelay = 0.8f;
    [Authored] private SceneObject _meterCanvas;
    [Authored] private PanelImage _radialFillImage;

    private float _poseMaintainedTime;

    public bool ReadyToOpen { get; private set; }

    public bool HandPoseInOpenPosition(HandController hand)
    {
        // A missing hand, or one that isn't tracked as a bare hand, doesn't count as posing.
        if (hand == null || hand.HandTrackingController.Alive is not { } bare || !bare.IsUsingHand) return false;

        float[] curl = bare.Grab.FingerCurlPercentage;
        return curl[(int)HandFinger.Index] >= _nonPinkyMinCurl && curl[(int)HandFinger.Thumb] >= _nonPinkyMinCurl
            && curl[(int)HandFinger.Middle] >= _nonPinkyMinCurl
            && curl[(int)HandFinger.Ring] >= _nonPinkyMinCurl
            && curl[(int)HandFinger.Pinky] <= _pinkyMaxCurl;
    }

    protected override void OnFrame()
    {
        // Hand 1 wins if both pose. The time belongs to neither, so it runs on if the other hand
        // takes over without a gap; a single frame without the pose sets it back to 0.
        var posing = HandPoseInOpenPosition(Rig.Hands[1]) ? Rig.Hands[1] : HandPoseInOpenPosition(Rig.Hands[0]) ? Rig.Hands[0] : null;
        _poseMaintainedTime = posing == null ? 0f : _poseMaintainedTime + Time.RealDelta;
        _meterCanvas.SetActive(posing != null);
        if (posing != null) ShowMeter(posing);
        ReadyToOpen = _poseMaintainedTime >= _openDelay;
    }

    private void ShowMeter(HandController hand)
    {
        var (meter, eyes) = (_meterCanvas.Transform, Rig.HMDCamera.Transform.Position);
        var tip = HandTracking.GetFingerTipPose(hand.HandTrackingController.Side, HandFinger.Pinky, ProcessingStage.Final, HandCoordinateSpace.World).Position;
        meter.Position = tip + ((eyes - tip).Normalized * TowardsEyes);
        meter.Rotation = Quaternion.LookRotation(meter.Position - eyes, Vector3.Up);
        // After 0.4 of 0.8 seconds the ring is half as wide as its panel; the clamp holds it at
        // full width from then on.
        _radialFillImage.Size = Vector2.One * (Maths.Clamp01(_poseMaintainedTime / _openDelay) * _radialFillImage.Panel.Size.x);
    }
}

/*
 * Ties the switches and the slider of a page to static debug values, and starts and ends
 * recordings of the hands. Most handlers just pass their value on, but RecordHands keeps state:
 * each call first saves and removes the running recorders and takes down the capture, then sets up
 * new ones if it is switched on. Destroying the component ends a recording in the same way as the
 * switch.
 */
using QuillfenVR;
using QuillfenVR.HandTracking;

namespace QuillfenVRTools;

/// <summary>Switches of a page about hands.</summary>
public class DebugHelperHandTracking : Component
{
    [Authored] private Toggle rawPose, finalPose, bones, throws, curls, hoverZones, record;
    [Authored] private Slider throwForce;

    private readonly List<HandTrackingDebugger> recorders = [];
    private DebugCaptureHandTrackingPlatform capture;

    protected override void OnCreated()
    {
        rawPose.OnChanged += ShowHandRawPose;
        finalPose.OnChanged += ShowHandFinalPose;
        bones.OnChanged += ShowGrabberDebugGraphicsForHandCollision;
        throws.OnChanged += ShowGrabberDebugGraphicsForThrowVeclocity;
        curls.OnChanged += ShowFingerCurls;
        record.OnChanged += RecordHands;
        hoverZones.OnChanged += DrawHoverZoneColliders;
        throwForce.OnChanged += SetThrowForceMultiplier;
    }

    public void ShowHandRawPose(bool isShown) => HandTrackingPlatform.DrawDebug_RawPose = isShown;
    public void ShowHandFinalPose(bool isShown) => HandTrackingPlatform.DrawDebug_FinalPose = isShown;
    public void ShowGrabberDebugGraphicsForHandCollision(bool isShown) => HandTrackingSkeleton.DrawDebugGraphics_Physics = isShown;
    public void ShowGrabberDebugGraphicsForThrowVeclocity(bool isShown) => HandTrackingController.DrawDebug_ThrowingVelocity = isShown;
    public void ShowFingerCurls(bool isShown) => HandTrackingGrabInput.DrawDebugCurledness = isShown;
    public void SetThrowForceMultiplier(float multiplier) => InteractionHandController.ThrowForceMultiplierOverride = multiplier;
    public void DrawHoverZoneColliders(bool isShown) => FloorItemHoverHandZone.DrawDebugGraphics = isShown;

    /// <summary>
    /// Without this, the capture would stay in place as the platform override after the page is
    /// gone.
    /// </summary>
    protected override void OnDestroyed() => RecordHands(false);

    /// <summary>Switched off, or when the game goes to the background, the last seconds are in a file for each hand.
    /// Switched off, they are also in one that the game can play again as if the player did the same.</summary>
    public void RecordHands(bool isOn)
    {
        // This runs for switching on as well, so two such calls in a row save the first recording
        // and begin a second, instead of putting two recorders on each hand.
        foreach (var recorder in recorders)
        {
            // A recorder that was destroyed in the meantime, say along with its hand, is passed
            // over.
            if (!recorder) continue;

            recorder.SaveDeviceSnapshots();
            Destroy(recorder);
        }
        recorders.Clear();
        CaptureBothHands(isOn);
        if (!isOn) return;

        foreach (var hand in Rig.Hands) recorders.Add(hand.HandTrackingController.SceneObject.Add<HandTrackingDebugger>());
    }

    private void CaptureBothHands(bool isOn)
    {
        if (HandTracking.Instance.Alive is not { } tracking) return;

        if (capture is not null)
        {
            capture.Enabled = false;
            // The override has to go before Platform is read, here and below, so that both reads
            // find the platform beneath it and not the old capture.
            tracking.ClearPlatformOverride();
            HandTracking.Platform.Enabled = true;
        }
        // Stays null when switched off, or when the platform is of another type; in that case the
        // recorders of the single hands still run.
        capture = isOn && HandTracking.Platform is HandTrackingPlatform source ? new(source) { Enabled = true } : null;
        if (capture is not null) tracking.OverridePlatform(capture);
    }
}

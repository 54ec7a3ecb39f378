using QuillfenVR;
using QuillfenVR.HandTracking;

namespace QuillfenVRTools;

/// <summary>Switches of a page about hands.</summary>
public class DebugHelperHandTracking : Component
{
    [Authored] private Toggle rawPose, finalPose, bones, throws, hoverZones;
    [Authored] private Slider throwForce;

    protected override void OnCreated()
    {
        rawPose.OnChanged += ShowHandRawPose;
        finalPose.OnChanged += ShowHandFinalPose;
        bones.OnChanged += ShowGrabberDebugGraphicsForHandCollision;
        throws.OnChanged += ShowGrabberDebugGraphicsForThrowVeclocity;
        hoverZones.OnChanged += DrawHoverZoneColliders;
        throwForce.OnChanged += SetThrowForceMultiplier;
    }

    public void ShowHandRawPose(bool isShown) => HandTrackingPlatform.DrawDebug_RawPose = isShown;
    public void ShowHandFinalPose(bool isShown) => HandTrackingPlatform.DrawDebug_FinalPose = isShown;
    public void ShowGrabberDebugGraphicsForHandCollision(bool isShown) => HandTrackingSkeleton.DrawDebugGraphics_Physics = isShown;
    public void ShowGrabberDebugGraphicsForThrowVeclocity(bool isShown) => HandTrackingController.DrawDebug_ThrowingVelocity = isShown;
    public void SetThrowForceMultiplier(float multiplier) => InteractionHandController.ThrowForceMultiplierOverride = multiplier;
    public void DrawHoverZoneColliders(bool isShown) => FloorItemHoverHandZone.DrawDebugGraphics = isShown;
}

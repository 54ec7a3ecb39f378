/*
 * Decides on release whether the slingshot floats or falls. While it is held, each grabbed update
 * records whether the hand is slow enough; the release handler reads that flag, freezes the body
 * and lights the rings. Attaching, a new grab or the end of one-hand mode puts the rings out, and
 * the acorn spawner is then updated to match.
 */
using QuillfenVR;

// With one hand free, a slingshot that is let go of gently stays in the air, so that this hand can load and pull it.
public partial class SlingshotController
{
    [Authored] private ParticleSystem[] hoverPFX = [];
    [Authored] private float VelocityCutoffForHovering = 2f; // m/s

    private bool isVelocityBelowPlacingCutoff, areHoverRingsActive;

    private static bool IsForOneHand => OneHandManager.Instance.IsOneHandMode || Rig.IsUsingHandTracking;

    public void SetHoverRingState(bool isOn)
    {
        areHoverRingsActive = isOn;
        foreach (var ring in hoverPFX) ring.IsEmissionOn = isOn;
    }

    /// <summary>
    /// With the cutoff of 2 m/s, a hand at 1.5 sets the flag and one at exactly 2 does not. The
    /// last update before letting go decides.
    /// </summary>
    private void Pickupable_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand) =>
        isVelocityBelowPlacingCutoff = hand.GetHandVelocity().Length < VelocityCutoffForHovering;

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (IsForOneHand)
        {
            if (!isVelocityBelowPlacingCutoff) StopHovering();
            else if (!attachItem.HasParent)
            {
                thisPickupable.Rigidbody.IsKinematic = true;
                SetHoverRingState(true);
            }
        }
        UpdateAcornGrabberState();
    }

    private void StopHovering()
    {
        SetHoverRingState(false);
        // While attached, only the rings go out: the kinematic state is left as the attachment has
        // it.
        if (!attachItem.HasParent && thisPickupable.Rigidbody != null) thisPickupable.Rigidbody.IsKinematic = false;
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        SetHoverRingState(false);
        UpdateAcornGrabberState();
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => UpdateAcornGrabberState();

    private void OneHandManager_OnOneHandModeChanged(bool isOneHandMode)
    {
        if (!isOneHandMode && areHoverRingsActive) StopHovering();
        UpdateAcornGrabberState();
    }

    private void MasterHMDAndInputController_OnHandTrackingUseChanged(bool isUsingHandTracking) => OneHandManager_OnOneHandModeChanged(isUsingHandTracking);
}

/*
 * Replaces an object's separate renderers with combined ones when its parts rest in a known
 * combination. Lock events, enabling, starting and teleports lead to UpdateArt, which has each
 * CombinedArtState test its parts and switch its own renderers, and shows the separate ones only
 * if no state fits. The field isInZones, set on enabling and by teleports, chooses between full
 * and low detail. A CombinedArtState pairs a slider and a hinge position with their renderers, and
 * relies on LockWatch to test and set them.
 */
using QuillfenVR.Teleportation;
using static QuillfenVR.LimitedIndirectGrabbableController;

namespace QuillfenVR;

/// <summary>Has a mesh in one piece for each way in which an object's moving parts can rest, and shows the one that fits.</summary>
public class MultiStateArtCombiner : Component
{
    /// <summary>Drawn while no state fits.</summary>
    [Authored] private Renderer[] uncombinedRenderers = [];
    [Authored] private CombinedArtState[] combinedStates = [];

    /// <summary>Where details are near enough to be seen.</summary>
    [Authored] private TeleportZoneData[] optionalMonitoredZones = [];

    private readonly LockWatch locks;
    private bool isInZones;

    /// <summary>
    /// Both events get the same full pass, since leaving one end and reaching another can each
    /// change which state fits.
    /// </summary>
    public MultiStateArtCombiner() => locks = new(UpdateArt, UpdateArt);

    protected override void OnEnabled()
    {
        foreach (var state in combinedStates)
        {
            locks.Add(state.Slider);
            locks.Add(state.Hinge);
        }
        if (TeleportManager.Instance)
        {
            TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
            // With no zones listed this is false, so states that have low detail renderers use
            // them.
            isInZones = Array.IndexOf(optionalMonitoredZones, TeleportManager.Instance.CurrentZoneData) >= 0;
        }
        UpdateArt();
    }

    protected override void OnStarted() => UpdateArt();

    protected override void OnDisabled()
    {
        locks.Clear();
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    private void UpdateArt()
    {
        bool isCombined = false;
        // The call must run for each state even after one has fitted, because it also switches off
        // the renderers of those that do not. A short-circuiting || would leave old ones on.
        foreach (var state in combinedStates) isCombined |= state.UpdateArtAndGetActiveStatus(useLowDetail: state.HasLODs && !isInZones);
        foreach (var renderer in uncombinedRenderers) renderer.Enabled = !isCombined;
    }

    private void TeleportManager_OnTeleport(TeleportZone target, TeleportZone previous)
    {
        // Without zones, a teleport changes neither the detail nor the parts.
        if (optionalMonitoredZones.Length == 0) return;

        isInZones = target != null && Array.IndexOf(optionalMonitoredZones, target.TeleportZoneData) >= 0;
        if (isInZones)
        {
            UpdateArt();
            return;
        }
        foreach (var state in combinedStates)
        {
            // The parts are locked first, so that UpdateArt judges them where they end up. It is
            // called here because leaving the zones changes the detail even when no part moves and
            // no lock event comes; it is skipped if this state already shows its low detail.
            state.SetToLeftZonePosition();
            if (state.HasLODs && !state.HasLODsEnabled) UpdateArt();
        }
    }
}

/// <summary>One way in which the parts can rest, and what it looks like.</summary>
public class CombinedArtState
{
    [Authored] private GrabbableSlider slider;
    [Authored] private LockingPosition sliderLockingPosition;
    [Authored] private GrabbableHinge hinge;
    [Authored] private LockingPosition hingeLockingPosition;

    /// <summary>Where the parts go once the player has left.</summary>
    [Authored] private LockingPosition lockPositionWhenLeftZone;
    [Authored] private Renderer[] associatedRenderers = [], associatedLowDetailRenderers = [];

    public GrabbableSlider Slider => slider;
    public GrabbableHinge Hinge => hinge;
    public bool HasLODs => associatedLowDetailRenderers.Length > 0;
    /// <summary>
    /// The first renderer speaks for all, because SetRendererState switches the whole array alike.
    /// </summary>
    public bool HasLODsEnabled => HasLODs && associatedLowDetailRenderers[0].Enabled;
    /// <summary>
    /// A missing slider or hinge counts as fitting, so a state may depend on just one of them.
    /// </summary>
    public bool ShouldBeActive => LockWatch.IsAt(slider, sliderLockingPosition) && LockWatch.IsAt(hinge, hingeLockingPosition);

    /// <summary>
    /// At most one of the two sets is on, and an inactive state has both off. A renderer in both
    /// arrays ends as the full detail one says.
    /// </summary>
    public void SetRendererState(bool isActive, bool useLowDetail)
    {
        foreach (var renderer in associatedLowDetailRenderers) renderer.Enabled = isActive && useLowDetail;
        foreach (var renderer in associatedRenderers) renderer.Enabled = isActive && !useLowDetail;
    }

    public bool UpdateArtAndGetActiveStatus(bool useLowDetail)
    {
        bool isActive = ShouldBeActive;
        SetRendererState(isActive, useLowDetail);
        return isActive;
    }

    /// <summary>
    /// One position serves both parts, so slider and hinge go to the same end.
    /// </summary>
    public void SetToLeftZonePosition()
    {
        LockWatch.LockAt(slider, lockPositionWhenLeftZone);
        LockWatch.LockAt(hinge, lockPositionWhenLeftZone);
    }

    public void ForceOff() => SetRendererState(isActive: false, useLowDetail: false);
}

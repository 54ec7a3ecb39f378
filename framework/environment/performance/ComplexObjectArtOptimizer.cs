/*
 * Swaps an object between a resting set of renderers and objects and a set of separate parts.
 * Button events, hinge and slider events passed on by LockWatch, and teleports all end in Apply,
 * which switches both sets and keeps the choice in currentlyOptimized. A part that leaves its rest
 * brings the separate parts at once, while one that comes to rest only makes RefreshState look at
 * zone and parts again. OnEnabled subscribes to everything and OnDisabled must undo the same.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Draws an object of many moving parts in one piece while all of them rest, or while the player stands elsewhere.</summary>
public class ComplexObjectArtOptimizer : Component
{
    /// <summary>Where the parts are seen one by one. None for everywhere.</summary>
    [Authored] private TeleportZoneData[] optionalMonitoredZones = [];
    [Authored] private PushableButton[] buttons = [];
    [Authored] private GrabbableHinge[] hinges = [];
    [Authored] private GrabbableSlider[] sliders = [];
    [Authored] private Renderer[] renderersOnWhileResting = [], renderersOffWhileResting = [];
    [Authored] private SceneObject[] objectsOnWhileResting = [], objectsOffWhileResting = [];

    // When the player has gone: as they were at first.
    [Authored] private bool forceHingesBackToDefaultWhenNotInZone, forceSlidersBackToDefaultWhenNotInZone;

    private readonly LockWatch locks;
    private bool currentlyOptimized;

    /// <summary>
    /// Built here because a field initializer cannot use this. One unlocked part is enough to end
    /// the rest, but one locked part does not prove that the others rest too.
    /// </summary>
    public ComplexObjectArtOptimizer() => locks = new(() => RefreshState(force: false), () => Apply(false, force: false));

    protected override void OnEnabled()
    {
        foreach (var button in buttons)
        {
            button.OnButtonLeftRestingPosition += Button_OnButtonLeftRestingPosition;
            button.OnButtonReturnedToRestingPosition += Button_OnButtonReturnedToRestingPosition;
        }
        foreach (var hinge in hinges) locks.Add(hinge);
        foreach (var slider in sliders) locks.Add(slider);
        TeleportManager.Instance?.OnTeleport += TeleportManager_OnTeleport;
        // Forced, because currentlyOptimized may not match what the renderers show yet. Without
        // it, a first result of false would equal the field's default and leave them as authored.
        RefreshState(force: true);
    }

    protected override void OnDisabled()
    {
        foreach (var button in buttons)
        {
            button.OnButtonLeftRestingPosition -= Button_OnButtonLeftRestingPosition;
            button.OnButtonReturnedToRestingPosition -= Button_OnButtonReturnedToRestingPosition;
        }
        locks.Clear();
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    public void RefreshState(bool force) =>
        Apply(IsOutOfZone(TeleportManager.Instance?.CurrentZoneData) || AreAllPartsAtRest(), force);

    /// <summary>
    /// With no zones listed, nowhere counts as outside. With some listed, a null zone, as when
    /// there is no TeleportManager, counts as outside like one that is not in the list.
    /// </summary>
    private bool IsOutOfZone(TeleportZoneData zone) => optionalMonitoredZones.Length > 0 && Array.IndexOf(optionalMonitoredZones, zone) < 0;

    /// <summary>
    /// A hinge or slider whose InitialLock is neither Upper nor Lower counts as resting wherever it
    /// is, and an empty array holds nothing back.
    /// </summary>
    private bool AreAllPartsAtRest() => Array.TrueForAll(buttons, static b => b.IsAtRestingPosition)
        && Array.TrueForAll(hinges, static h => LockWatch.IsAt(h, h.InitialLock)) && Array.TrueForAll(sliders, static s => LockWatch.IsAt(s, s.InitialLock));

    private void Apply(bool isOptimized, bool force)
    {
        if (isOptimized == currentlyOptimized && !force) return;

        currentlyOptimized = isOptimized;
        // The order matters for what stands in both an on and an off list: the off list runs later
        // and wins.
        foreach (var renderer in renderersOnWhileResting) renderer.Enabled = isOptimized;
        foreach (var thing in objectsOnWhileResting) thing.SetActive(isOptimized);
        foreach (var renderer in renderersOffWhileResting) renderer.Enabled = !isOptimized;
        foreach (var thing in objectsOffWhileResting) thing.SetActive(!isOptimized);
    }

    private void Button_OnButtonLeftRestingPosition(PushableButton button) => Apply(false, force: false);
    private void Button_OnButtonReturnedToRestingPosition(PushableButton button) => RefreshState(force: false);

    private void TeleportManager_OnTeleport(TeleportZone target, TeleportZone previous)
    {
        RefreshState(force: false);
        // Arriving in a monitored zone leaves the parts alone. A null target goes on to the reset,
        // and so does an empty list, for which IndexOf gives -1.
        if (target != null && Array.IndexOf(optionalMonitoredZones, target.TeleportZoneData) >= 0) return;

        if (forceHingesBackToDefaultWhenNotInZone)
            foreach (var hinge in hinges) LockWatch.LockAt(hinge, hinge.InitialLock);
        if (forceSlidersBackToDefaultWhenNotInZone)
            foreach (var slider in sliders) LockWatch.LockAt(slider, slider.InitialLock);
    }
}

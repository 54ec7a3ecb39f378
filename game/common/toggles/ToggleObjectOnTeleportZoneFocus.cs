/*
 * Shows a preview, made of particles, renderers and objects, while one of the given teleport zones
 * has focus. OnCreated finds the zones, which OnEnabled then subscribes to, so it has to run
 * first. Focus events end in Toggle, directly or, for a loss with a delay, through a routine that
 * the next focus event cancels.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Shows what awaits the player, while they point at the way there.</summary>
public class ToggleObjectOnTeleportZoneFocus : Component
{
    [Authored] private TeleportZoneData[] zones = [];
    [Authored] private ParticleSystem[] particlesToPlayWhileFocused = [];
    [Authored] private List<Renderer> renderersEnabledOnFocus = [], renderersDisabledOnFocus = [];
    [Authored] private List<SceneObject> objectsActivatedOnFocus = [], objectsDeactivatedOnFocus = [];

    /// <summary>Seconds until all is as before.</summary>
    [Authored] private float focusLossRevertDelay;

    /// <summary>Who stands here keeps seeing it.</summary>
    [Authored] private TeleportZoneData skipRevertZone;

    private TeleportZone[] teleportZones = [];
    private Routine delayedRevertRoutine;

    /// <summary>
    /// Resolved once into a fixed array, so OnDisabled unsubscribes from the same zones that
    /// OnEnabled subscribed to. Zones not found are dropped.
    /// </summary>
    protected override void OnCreated() =>
        teleportZones = [.. zones.Select(static z => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportZone>(z)).Where(static z => z)];

    protected override void OnEnabled()
    {
        foreach (var zone in teleportZones)
        {
            zone.OnFocusStarted += FocusStarted;
            zone.OnFocusStopped += FocusStopped;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var zone in teleportZones)
        {
            zone.OnFocusStarted -= FocusStarted;
            zone.OnFocusStopped -= FocusStopped;
        }
        // Stopping a pending revert would leave the preview on, so it is carried out now. The
        // manager is checked because Toggle may read its current zone.
        if (delayedRevertRoutine is { IsRunning: true } && TeleportManager.Instance) Toggle(false);
        StopRevertRoutine();
    }

    protected override void OnStarted() => Toggle(false);

    private void FocusStarted(TeleportZone zone, bool linkIsEnabled)
    {
        StopRevertRoutine();
        Toggle(true);
    }

    private void FocusStopped(TeleportZone zone, bool linkIsEnabled)
    {
        // Keeps one wait at a time. With a delay of 2, a loss at second 10 and another at 11
        // revert at 13, not 12.
        StopRevertRoutine();
        if (focusLossRevertDelay > 0f) delayedRevertRoutine = Start(RevertWait());
        else Toggle(false);
    }

    private IEnumerator RevertWait()
    {
        yield return Wait.Seconds(focusLossRevertDelay);
        Toggle(false);
    }

    public void StopRevertRoutine() => Stop(delayedRevertRoutine);

    public void Toggle(bool enabled)
    {
        // Holds back only the switching off; without a skipRevertZone the manager isn't asked.
        if (!enabled && skipRevertZone && TeleportManager.Instance.CurrentZoneData == skipRevertZone) return;

        foreach (var particles in particlesToPlayWhileFocused)
        {
            if (enabled) particles.Play();
            else particles.Stop();
        }
        renderersEnabledOnFocus.SetEnabled(enabled, this);
        renderersDisabledOnFocus.SetEnabled(!enabled, this);
        objectsActivatedOnFocus.SetActive(enabled, this);
        objectsDeactivatedOnFocus.SetActive(!enabled, this);
    }
}

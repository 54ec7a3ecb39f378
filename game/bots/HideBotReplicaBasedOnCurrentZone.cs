/*
 * Compares the player's zone with a list of monitored zones and forces the bot's replica hidden
 * while it is among them. Enabling applies the answer for the current zone at once; after that
 * each teleport is checked, and the replica is touched only when the answer changes.
 */
using QuillfenVR.Teleportation;

/// <summary>Hides a bot's far copy while the player stands where it can't be seen anyway.</summary>
public class HideBotReplicaBasedOnCurrentZone : Component
{
    [Authored] private TeleportZoneData[] teleportZonesToMonitor = [];

    private Bot bot;

    public bool IsInZone { get; private set; }

    /// <summary>To be set before it first wakes.</summary>
    public void SetZones(TeleportZoneData[] zones) => teleportZonesToMonitor = zones;

    protected override void OnCreated() => bot = Get<Bot>();

    protected override void OnEnabled()
    {
        // Applied without comparing to IsInZone: teleports made while this was disabled went
        // unheard, so the flag may be out of date.
        Hide(Array.IndexOf(teleportZonesToMonitor, TeleportManager.Instance.CurrentZoneData) >= 0);
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= PlayerTeleported;

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        bool isInZone = Array.IndexOf(teleportZonesToMonitor, to.TeleportZoneData) >= 0;
        if (isInZone != IsInZone) Hide(isInZone);
    }

    private void Hide(bool hides)
    {
        IsInZone = hides;
        if (bot != null) bot.ForceHideReplica(hides);
        else Log.Error("Tried to change enabled state of a BotReplica, but no Bot component was found.", this);
    }
}

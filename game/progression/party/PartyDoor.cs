using QuillfenVR.Teleportation;

/// <summary>A door that is in on the surprise: during a party it opens in another way, and wears its banner only once the player has seen the party.</summary>
public class PartyDoor : Component
{
    [Authored] private TeleportEnvironmentConnection teleportAnimationController;
    [Authored] private AnimationClip partyDoorTeleportAnimClip, partyPostSurpriseAnimClip, regularDoorTeleportAnimClip;

    /// <summary>The surprise is over for who arrives here.</summary>
    [Authored] private TeleportZoneData zoneToEndPartyBehavior;
    [Authored] private SceneObject bannerAboveDoor;

    private bool isInPartyMode;

    protected override void OnEnabled()
    {
        PartyManager.Instance.OnChangedActive += OnChangedActive;
        TeleportManager.Instance.OnJustBeforeTeleport += Teleports; // on arrival this place may be asleep
        OnChangedActive(PartyManager.Instance.IsPartyActive);
    }

    protected override void OnDisabled()
    {
        PartyManager.Instance?.OnChangedActive -= OnChangedActive;
        TeleportManager.Instance?.OnJustBeforeTeleport -= Teleports;
    }

    private void OnChangedActive(bool isActive)
    {
        if (isActive == isInPartyMode) return;

        isInPartyMode = isActive;
        Wear(isActive ? partyDoorTeleportAnimClip : regularDoorTeleportAnimClip, hasBanner: false);
    }

    private void Teleports(TeleportZone to, TeleportZone from)
    {
        if (isInPartyMode && to != null && to.TeleportZoneData == zoneToEndPartyBehavior) Wear(partyPostSurpriseAnimClip, hasBanner: true);
    }

    private void Wear(AnimationClip opening, bool hasBanner)
    {
        teleportAnimationController.GazeBeginLinkActiveClip = opening;
        bannerAboveDoor.SetActive(hasBanner);
    }
}

using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A door that is in on the surprise: during a party it opens in another way, and wears its banner only once the player has seen the party.</summary>
public class PartyDoor : Component
{
    [Authored] private TeleportEnvironmentConnection teleportAnimationController;
    [Authored] private ClipPlayer doorAnimation;
    [Authored] private AnimationClip partyDoorTeleportAnimClip;

    // From the side of zone A, and from that of zone B.
    [Authored] private AnimationClip partyPostSurpriseOpenInDoorTeleportAnimClip, partyPostSurpriseOpenOutDoorTeleportAnimClip;
    [Authored] private AnimationClip regularDoorTeleportAnimClip, regularDoorTeleportAnimBClip;

    /// <summary>The surprise is over for who arrives here.</summary>
    [Authored] private TeleportZoneData zoneToEndPartyBehavior;
    [Authored] private SceneObject bannerAboveDoor;

    private bool isInPartyMode;

    /// <summary>Nobody has seen the door yet: it is there also for a guest who comes after the party.</summary>
    private bool awaitsGuest;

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
        if (!isActive)
        {
            OpenWith(regularDoorTeleportAnimClip, regularDoorTeleportAnimBClip);
            return;
        }
        awaitsGuest = true;
        teleportAnimationController.GazeBeginLinkActiveClip = partyDoorTeleportAnimClip;
        bannerAboveDoor.SetActive(false);
    }

    private void Teleports(TeleportZone to, TeleportZone from)
    {
        if (awaitsGuest && to != null && to.TeleportZoneData == zoneToEndPartyBehavior) EndSurprise();
    }

    private void EndSurprise()
    {
        awaitsGuest = false;
        OpenWith(partyPostSurpriseOpenInDoorTeleportAnimClip, partyPostSurpriseOpenOutDoorTeleportAnimClip);
        bannerAboveDoor.SetActive(true);
    }

    private void OpenWith(AnimationClip seenFromA, AnimationClip seenFromB)
    {
        doorAnimation.SetToNormalizedTimeAndSample(seenFromB, 0f); // shut, whatever it was doing
        (teleportAnimationController.GazeBeginLinkActiveClip, teleportAnimationController.GazeBeginLinkActiveBClip) = (seenFromA, seenFromB);
    }
}

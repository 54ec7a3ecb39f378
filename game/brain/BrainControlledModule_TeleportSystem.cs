/*
 * Passes a brain's orders about teleporting on to TeleportManager and answers where the player is.
 * Orders complete their effect as soon as they are given, whatever the manager still has to do.
 * Waits for a zone compare the current zone first and otherwise register a callback that judges
 * each later teleport by its destination. A second module sends the player on by teleport or, in a
 * coroutine, fades the screen out and starts a change of scene group.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Lets brains move the player, open and close ways, and ask where the player is.</summary>
[BrainModuleSettings(PreviewPrefix = "Teleport")]
public class BrainControlledModule_TeleportSystem : BrainControlledModule
{
    /// <summary>Begins the way there; the brain doesn't wait for its end.</summary>
    public void ForceTeleportPlayerTo(BrainEffectInstance requestingEffect, TeleportZoneData location) => Teleport(requestingEffect, location, instant: false);
    public void ForceTeleportPlayerToSilently(BrainEffectInstance requestingEffect, TeleportZoneData location) =>
        Teleport(requestingEffect, location, instant: true);

    private void Teleport(BrainEffectInstance effect, TeleportZoneData location, bool instant)
    {
        // Cancelling comes first, since in the other order it would hit the teleport that has just
        // been asked for.
        TeleportManager.Instance.CancelTeleport();
        TeleportManager.Instance.Teleport(location, instant);
        Complete(effect);
    }

    public void SetLinkEnabledState(BrainEffectInstance requestingEffect, TeleportZoneData zoneA, TeleportZoneData zoneB, bool enabledState)
    {
        TeleportManager.Instance.SetEnabledStateOfLink(zoneA, zoneB, enabledState);
        Complete(requestingEffect);
    }

    public void SetAllLinksForZoneEnabledState(BrainEffectInstance requestingEffect, TeleportZoneData zone, bool enabledState)
    {
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(zone, enabledState);
        Complete(requestingEffect);
    }

    public void SetTeleportingEnabledState(BrainEffectInstance requestingEffect, bool isTeleportingEnabled)
    {
        TeleportManager.Instance.SetPlayerTeleportingAllowed(isTeleportingEnabled);
        Complete(requestingEffect);
    }

    public void SetTeleportEnvironmentConnectionState(BrainEffectInstance requestingEffect, UniqueObjectData teleportEnvironmentConnection, bool isScriptEnabled)
    {
        var connection = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportEnvironmentConnection>(teleportEnvironmentConnection);
        // A connection that isn't found is passed over, and the brain goes on.
        if (connection != null) connection.Enabled = isScriptEnabled;
        Complete(requestingEffect);
    }

    public void WaitUntilPlayerIsInZone(BrainEffectInstance requestingEffect, TeleportZoneData zone) => WaitForZone(requestingEffect, zone, mustBeIn: true);
    public void WaitUntilPlayerIsNotInZone(BrainEffectInstance requestingEffect, TeleportZoneData zone) => WaitForZone(requestingEffect, zone, mustBeIn: false);

    private void WaitForZone(BrainEffectInstance effect, TeleportZoneData zone, bool mustBeIn)
    {
        // This reads as (current == zone) == mustBeIn. For a player who stands in the zone,
        // mustBeIn true gives true and completes at once, while mustBeIn false gives false and
        // waits.
        if (TeleportManager.Instance.CurrentZoneData == zone == mustBeIn) Complete(effect);
        else RegisterCallback(new BrainCallback_CurrentTeleportZone(effect, AutoUnregisterCallbackAndComplete, zone, mustBeIn));
    }

    [BrainEffectOutcomes("true", "false")]
    public void IfPlayerIsInZone(BrainEffectInstance requestingEffect, TeleportZoneData zone) =>
        Complete(requestingEffect, TeleportManager.Instance.CurrentZoneData == zone ? "true" : "false");

    [BrainEffectSettings(Comment = "WARNING: This effect permanently alters the structure of a Teleport Network. Only use if you are 100% certain this is what you want to do. "
        + "Normally, disabling and enabling links is all that you should need.")]
    public void PermanentlyDestroyLinkBetweenZones(BrainEffectInstance requestingEffect, TeleportZoneData zoneA, TeleportZoneData zoneB)
    {
        TeleportManager.Instance.PermanentlyDestroyLinkBetweenZones(zoneA, zoneB);
        Complete(requestingEffect);
    }
}

/// <summary>Waits until the player arrives in a zone, or in any other.</summary>
public class BrainCallback_CurrentTeleportZone : BrainCallback
{
    public BrainCallback_CurrentTeleportZone(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, TeleportZoneData zone, bool mustBeIn)
        : base(effect, complete)
    {
        // Held in a local so that adding and removing the handler address the same manager.
        var teleports = TeleportManager.Instance;
        // The destination decides, by the same double comparison as in WaitForZone: with mustBeIn
        // false, a teleport to any other zone finishes the wait, and one to the zone itself
        // doesn't.
        Listen<TeleportManager.TeleportHandler>((to, _) => FinishIf(to.TeleportZoneData == zone == mustBeIn), h => teleports.OnTeleport += h, h => teleports.OnTeleport -= h);
    }
}

/// <summary>Lets the island's brain send the player on.</summary>
[BrainModuleSettings(PreviewPrefix = "TideIslandIsland")]
public class BrainControlledModule_TideIslandIsland : BrainControlledModule
{
    public void ForceTeleportTo(BrainEffectInstance requestingEffect, TeleportZoneData location)
    {
        // As with the other module's teleports, an earlier one is cancelled before the new one is
        // asked for, and the effect doesn't wait for the arrival.
        TeleportManager.Instance.CancelTeleport();
        TeleportManager.Instance.Teleport(location, instant: false);
        Complete(requestingEffect);
    }

    /// <summary>Completes in the dark, before the new place is there.</summary>
    public void ForceSceneSwitchTo(BrainEffectInstance requestingEffect, string SceneGroupName, TeleportZoneData location) =>
        Start(SwitchScene(requestingEffect, SceneGroupName, location));

    private IEnumerator SwitchScene(BrainEffectInstance effect, string group, TeleportZoneData zone)
    {
        var fader = Rig.ScreenFader;
        // What FadeOut returns serves twice: the coroutine waits on it below, and the fader needs
        // it at the end to know which cover to lift.
        var cover = fader.FadeOut(2f);
        try
        {
            yield return cover;
            // Reached only after the wait for the fade, and before the transition is asked for, so
            // whatever the brain does next can't rely on the new scenes.
            Complete(effect);
            MultiSceneController.Instance.DoSceneGroupTransition(group, fadeInDuration: 1f, optionalLinkedZoneData: zone);
        }
        finally
        {
            // The finally block lifts the cover after the transition call returns, and also if
            // something throws or the enumerator is disposed during the fade; without it the
            // screen could stay dark. The fader is tested because it may be gone by then.
            if (fader) fader.Uncover(cover, fader.DefaultFadeInTime);
        }
    }
}

/*
 * Listens to the cartridge slot for as long as the object lives. Each attached item that is a
 * GameCartridge adds its ID to a saved set, which is then held against the authored list, so the
 * games may be spread over several sessions.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Remembers which games the player has put into a console. All of them are an achievement.</summary>
public class ConsoleGameAchievementTracker : PropertyItem
{
    [SaveAndLoad] private HashSet<VirodidevContentID> gamesPlayed = [];

    [Authored] private AttachPoint cartridgeAttachPoint;
    [Authored] private VirodidevContentID[] allIDs = [];

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        cartridgeAttachPoint.OnChildAttached += CartridgeAttached;
    }

    protected override void OnDestroyed()
    {
        if (cartridgeAttachPoint is not null) cartridgeAttachPoint.OnChildAttached -= CartridgeAttached;
        base.OnDestroyed();
    }

    private void CartridgeAttached(AttachPoint slot, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem.GetPropertyItem<GameCartridge>() is not { } cartridge) return;

        gamesPlayed.Add(cartridge.GameID);
        StateChanged();
        AnalyticsManager.CustomEvent("Game_Cart", "Item_Name", cartridge.GameID.ToString());
        // Asked after each cartridge, repeats included. IDs that are not in allIDs may be in the
        // set, but do not count towards the goal.
        if (allIDs.All(gamesPlayed.Contains)) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.IsThisRealGaming);
    }
}

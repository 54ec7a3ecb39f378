using QuillfenVR;
using QuillfenVR.Saving;
using static QuillfenVR.AchievementManager;

/// <summary>Counts the hosts that the player greets while there is a party, in all games. Greeting one twice counts twice.</summary>
public class PartyBotAchievementTracker : AchievementTracker<PartyBotAchievementTracker>
{
    [Authored] private int numNecessaryGreetings = 30;
    [SaveAndLoad] private int botsSpokenTo;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        WorldEventsManager.Instance.OnEventOccurred += EventOccurred;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        WorldEventsManager.Instance?.OnEventOccurred -= EventOccurred;
    }

    private void EventOccurred(string occurred)
    {
        if (!occurred.StartsWith(WorldEvents.BOT_GAZED_AT, StringComparison.Ordinal) || PartyManager.Instance is not { IsPartyActive: true }) return;

        botsSpokenTo++;
        StateChanged();
        if (botsSpokenTo == numNecessaryGreetings) CompleteAchievement(TidewickAchievement.MandatorySocialization);
    }
}

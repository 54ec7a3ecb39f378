/*
 * Holds the resort's party state and passes each change on. SetPartyActive stores it, opens or
 * closes the listed teleport links, raises OnChangedActive, reports to the world item, and then
 * adds or removes the music handlers at the static voice events. EndParty takes the same path with
 * false, after the exit burrito or on destruction. Lowered music is one request on the music
 * manager's lens, and isMusicLowered tells whether it is in there.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Knows whether the resort celebrates. Meanwhile the music makes way for what hosts say.</summary>
public class PartyManager : SingletonBehaviour<PartyManager>
{
    private const float MusicBesideBots = 0.3f;

    [Authored] private WorldItem myWorldItem;

    /// <summary>Ways that are closed meanwhile.</summary>
    [Authored] private TeleportZoneDataPair[] lockedZonesDuringParty = [];

    private LensRequest<float> musicVolumeWhilePlayingHandle;
    private bool isMusicLowered;

    public event Action<bool> OnChangedActive = delegate { };

    public bool IsPartyActive { get; private set; }

    protected override void OnCreated()
    {
        base.OnCreated();
        musicVolumeWhilePlayingHandle = new(this, MusicBesideBots);
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut += EndParty;
    }

    protected override void OnDestroyed()
    {
        // Comes first, so that the static voice events keep no handler of a destroyed manager.
        EndParty();
        ExitBurrito.OnExitBurritoFullyConsumedPostFadeOut -= EndParty;
        base.OnDestroyed();
    }

    private void EndParty() => SetPartyActive(false);

    public void SetPartyActive(bool active)
    {
        // A repeated call ends here, so the voice events never get the same handler twice.
        if (active == IsPartyActive) return;

        // Set before the event is raised: a listener that reads IsPartyActive sees the new value.
        IsPartyActive = active;
        SetWays(areOpen: !active);
        OnChangedActive(active);
        myWorldItem.Report(active ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        if (active)
        {
            AnalyticsManager.CustomEvent(AnalyticsEvents.PARTY_THROWN, AnalyticsEvents.PARTY_THROWN);
            BotVoiceController.OnGlobalSomethingBeganSpeaking += LowerMusic;
            BotVoiceController.OnGlobalAllBotsDoneSpeaking += RaiseMusic;
        }
        else
        {
            BotVoiceController.OnGlobalSomethingBeganSpeaking -= LowerMusic;
            BotVoiceController.OnGlobalAllBotsDoneSpeaking -= RaiseMusic;
            // The handlers are gone by now, so a party that ends in mid-sentence has to give the
            // volume back here.
            RaiseMusic();
        }
    }

    /// <summary>Those of another place are open when that is built again.</summary>
    private void SetWays(bool areOpen)
    {
        if (TeleportManager.Instance.Alive is not { } teleports) return;

        foreach (var way in lockedZonesDuringParty)
            if (teleports.IsLinkKnown(way)) teleports.SetEnabledStateOfLink(way, areOpen);
    }

    private void LowerMusic()
    {
        // Speech can begin again before all are done; only the first start adds the request.
        if (isMusicLowered) return;

        isMusicLowered = true;
        MusicManager.Instance.volumeModifierLens.AddRequest(musicVolumeWhilePlayingHandle);
    }

    private void RaiseMusic()
    {
        if (!isMusicLowered) return;

        isMusicLowered = false;
        MusicManager.Instance?.volumeModifierLens.RemoveRequest(musicVolumeWhilePlayingHandle);
    }
}

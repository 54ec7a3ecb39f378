/*
 * Stands in for a stowed radio with a speaker of its own. A radio hands over its station, times
 * and volumes through one of the two Play methods, and StopPlayback returns the point at which it
 * can go on. In between, a teleport restarts the programme if it is the local one. Enabled radios
 * also register here, so that AnyRadiosPlaying can answer for them, and each change that may alter
 * the answer raises StateChanged.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Plays on for the radio in a backpack that is put away. Which other radios there are, it knows too.</summary>
public class RadioBackpackController : RadioSpeaker
{
    private readonly List<RadioControllerV2> radios = [];
    private RadioControllerV2 runningRadio;
    private bool isLocal;

    public bool IsRadioAudioSourcePlaying => Programme.IsPlaying;

    /// <summary>
    /// The running radio is asked separately, because a disabled one has left the list. An item
    /// without this controller gives false.
    /// </summary>
    public static bool AnyRadiosPlaying(WorldItem item) => item.GetPropertyItem<RadioBackpackController>() is { } all
        && (all.radios.Exists(static r => RadioControllerV2.IsRadioPlaying(r.WorldItem)) || (all.runningRadio && RadioControllerV2.IsRadioPlaying(all.runningRadio.WorldItem)));

    public void ForceStateChanged() => StateChanged();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnTeleport += Teleported;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= Teleported;
    }

    // ---- radios ----
    public void RegisterRadio(RadioControllerV2 radio)
    {
        radios.Add(radio);
        StateChanged();
    }

    public void DeregisterRadio(RadioControllerV2 radio)
    {
        radios.Remove(radio);
        StateChanged();
    }

    /// <param name="radio">The one that the player has to do with; none if it is gone.</param>
    public void AssignRunningRadio(RadioControllerV2 radio)
    {
        // Compares references, whatever equality the type defines, so a radio that is just being
        // destroyed still counts as itself and is unsubscribed from.
        if (!ReferenceEquals(radio, runningRadio))
        {
            if (runningRadio is not null) runningRadio.OnPropertyStateChanged -= RunningRadioChanged;
            isLocal = false;
            runningRadio = radio;
            if (radio is not null) radio.OnPropertyStateChanged += RunningRadioChanged;
        }
        StateChanged();
    }

    /// <summary>It was destroyed, maybe in the backpack.</summary>
    public void Forget(RadioControllerV2 radio)
    {
        // The end of any other radio must not silence the one that plays.
        if (!ReferenceEquals(radio, runningRadio)) return;

        StopPlayback();
        AssignRunningRadio(null);
    }

    private void RunningRadioChanged(PropertyItem radio) => StateChanged();

    // ---- playing ----
    public void PlayCurrentChannel(RadioControllerV2 radio, RadioChannelData station, float staticStartTime, float radioVolume, float staticVolume)
    {
        AssignRunningRadio(radio);
        isLocal = false;
        TakeOver(staticStartTime, radioVolume, staticVolume);
        string scene = TeleportManager.Instance.CurrentZone.Alive is { } zone ? zone.GetSceneController().SceneName : null;
        // Without a zone the scene is null, and a station bound to one scene isn't received. The
        // clip of the static then runs as the programme.
        Broadcast(PlayLive(station.IsStationAvailableHere(scene) ? station.StationAudioClip : Static.Clip));
    }

    /// <param name="clip">What was heard last; none for what belongs here.</param>
    public void PlayLocalLocalRadio(RadioControllerV2 radio, SoundClip clip, float radioStartTime, float staticStartTime, float radioVolume, float staticVolume)
    {
        AssignRunningRadio(radio);
        // Has to follow AssignRunningRadio, which clears it when the radio changes.
        isLocal = true;
        TakeOver(staticStartTime, radioVolume, staticVolume);
        var entry = radio.GetLocalLocalRadio.GetLocalRadioData(Here);
        // PlayLocal starts the handed clip only if it is the introduction; otherwise the zone's
        // own clip begins, at radioStartTime.
        Broadcast(PlayLocal(radio, entry, clip ?? entry.stationClip, radioStartTime));
    }

    /// <summary>The radio is there again, and can go on from here.</summary>
    public (float RadioTime, float StaticTime, bool IsRadioPlaying, SoundClip LastPlayedClip) StopPlayback()
    {
        // Otherwise the next teleport would start the local programme again.
        isLocal = false;
        // Read before EndBroadcast, which sets the clip to null.
        var last = (Programme.Time, Static.Time, Programme.IsPlaying, Programme.Clip);
        EndBroadcast();
        Static.Stop();
        StateChanged();
        return last;
    }

    private void TakeOver(float staticStartTime, float radioVolume, float staticVolume)
    {
        (Programme.VolumeScale, Static.VolumeScale) = (radioVolume, staticVolume);
        Hiss(staticStartTime);
        StateChanged();
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        // No clip means the zone's own, from its beginning; the volume scales pass through
        // unchanged.
        if (isLocal) PlayLocalLocalRadio(runningRadio, null, 0f, 0f, Programme.VolumeScale, Static.VolumeScale);
    }
}

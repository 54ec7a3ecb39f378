using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using LocalRadio = LocalLocalRadioData.LocalRadio;

/// <summary>What is heard of a radio: its programme, and the static beside that.</summary>
public abstract class RadioSpeaker : PropertyItem, ICaptionTrigger
{
    /// <summary>The second one hisses, with the clip that it has.</summary>
    [Authored] private AudioSourceHelper radioAudioSourceHelper, staticAudioSourceHelper;

    private Routine programme;

    public CaptionEvents Captions { get; } = new();

    protected AudioSourceHelper Programme => radioAudioSourceHelper;
    protected AudioSourceHelper Static => staticAudioSourceHelper;

    /// <summary>True while a clip is still being made, too.</summary>
    protected bool IsOnAir => Programme.IsPlaying || programme is { IsDone: false };
    protected static TeleportZoneData Here => TeleportManager.Instance?.CurrentZoneData;

    public void RaiseCaptionTriggerEnabled() => Captions.Enable(this);
    public void RaiseCaptionTriggerDisabled() => Captions.Disable(this);

    protected void Broadcast(IEnumerator next)
    {
        Stop(programme);
        programme = Start(next);
    }

    protected void EndBroadcast()
    {
        Stop(programme);
        EndSpeech();
        Programme.Stop();
        Programme.Clip = null; // nothing goes on from here
    }

    protected void Hiss(float from)
    {
        Static.Loop = true;
        Static.Play();
        Static.Time = from;
    }

    /// <summary>Joins a station where it is by now.</summary>
    protected IEnumerator PlayLive(SoundClip clip)
    {
        EndSpeech();
        for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

        Programme.Loop = true;
        Begin(clip, Time.Now % clip.Length);
    }

    /// <summary>The programme of a zone. An introduction that has begun is heard to its end, wherever the guest goes meanwhile.</summary>
    /// <param name="radio">Remembers what was heard.</param>
    /// <param name="first">The introduction, or what else comes before the zone's own clip.</param>
    protected IEnumerator PlayLocal(RadioControllerV2 radio, LocalRadio entry, SoundClip first, float startTime)
    {
        var (intro, clip) = (radio.GetLocalLocalRadio.IntroClip, entry.stationClip);

        // One sound of the trail goes on from stop to stop, and isn't repeated.
        if (clip == radio.HikingHomeSound && Programme.Clip == clip) yield break;

        Programme.Loop = false;
        if (!IsPlayingClip(intro))
        {
            EndSpeech();
            for (first.Load(); first.State == SoundClipState.Loading;) yield return null;
            if (first == intro) Begin(intro, startTime);
        }
        if (IsPlayingClip(intro))
        {
            radio.IsIntroCurrentlyPlaying = true;
            try
            {
                while (IsPlayingClip(intro)) yield return null;
            }
            finally
            {
                radio.IsIntroCurrentlyPlaying = false;
            }
            Captions.End(this, Programme);
            startTime = 0f;
        }
        radio.WasIntroPlayed = true;

        for (clip.Load(); clip.State == SoundClipState.Loading;) yield return null;

        // In one zone the music of the place is on the air.
        if (entry.zoneData != null && entry.zoneData == radio.ElevatorTeleportZone)
        {
            Programme.Loop = true;
            if (MusicManager.Instance && MusicManager.Instance.IsPlaying)
                startTime = MathF.Min(clip.Length, MusicManager.Instance.GetCurrentTimeFromPlayingSource());
        }
        Begin(clip, startTime);
    }

    private bool IsPlayingClip(SoundClip clip) => Programme.IsPlaying && Programme.Clip == clip;

    private void EndSpeech()
    {
        if (Programme.IsPlaying) Captions.End(this, Programme);
    }

    private void Begin(SoundClip clip, float time)
    {
        Programme.Play(clip);
        Programme.Time = time;
        Captions.Begin(this, Programme);
    }
}

/*
 * Plays the two sides of a song on a pair of speakers and counts its beats from frame time, not
 * from the audio position. FadeInPartyMusic starts the sound, the UpdateBeats routine and a
 * delayed alignment. UpdateBeats raises OnBeatChange for every beat and the named events at fixed
 * ones, and hides demoSceneObject when it ends. PartyShutDown ends the count and swaps the song
 * for a closing clip. The alignment needs two speakers, and the disc needs a clip for each
 * speaker.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Plays a party's song on two speakers, and calls out on the beats that the show waits for.</summary>
public class DEMO_PartyMusicPlayer : Component
{
    private const float BeatsPerMinute = 135f;
    /// <summary>
    /// Beats counted from the song's start. At 135 a minute there are 2.25 a second, so beat 8
    /// falls at about 3.6 seconds and beat 91 at about 40.4.
    /// </summary>
    private const int BeatDrop = 8, PartyStarted = 12, PartyMidMarker = 44, PartyBigEnding = 91;

    /// <summary>Left, then right.</summary>
    [Authored] private AudioSourceHelper[] speakerAudioSources = [];

    /// <summary>Holds the song's left and right side.</summary>
    [Authored] private SimpleCDData partyMusicCDData;
    [Authored] private SceneObject demoSceneObject;
    [Authored] private SoundClip partyDropClip;

    /// <summary>No other music while this player is there.</summary>
    [Authored] private bool isMusicDisabled;

    private int currentBeat;
    private Routine song;

    public event Action<DEMO_PartyMusicPlayer> OnSongBegan = delegate { };
    public event Action<DEMO_PartyMusicPlayer> OnBeatDrop = delegate { };
    public event Action<DEMO_PartyMusicPlayer> OnPartyStarted = delegate { };
    public event Action<DEMO_PartyMusicPlayer> OnPartyMidMarker = delegate { };
    public event Action<DEMO_PartyMusicPlayer> OnPartyBigEnding = delegate { };
    public event Action<int> OnBeatChange = delegate { };

    protected override void OnCreated()
    {
        if (!isMusicDisabled) return;

        MusicManager.Instance.StopOrFadeOut(0f);
        DisableMasterMusic();
    }

    public void FadeInPartyMusic(float fadeInTime)
    {
        Stop(song); // or its end would be the end of this one
        demoSceneObject.SetActive(true);
        for (int i = 0; i < speakerAudioSources.Length; i++)
        {
            speakerAudioSources[i].Play(partyMusicCDData.Clips[i]);
            // A speaker may still be at the level LowerPartyMusic left, so without a fade the
            // volume is set back to 1.
            if (fadeInTime > 0f) speakerAudioSources[i].ApplyVolumeCurve(CommonCurves.Acceleration, fadeInTime);
            else speakerAudioSources[i].VolumeScale = 1f;
        }
        song = Start(UpdateBeats());
        OnSongBegan(this);
        Start(AlignAudioSourcesASync(1f));
    }

    public void PartyShutDown()
    {
        Stop(song);
        foreach (var speaker in speakerAudioSources) speaker.Play(partyDropClip);
        Start(AlignAudioSourcesASync(0.1f));
    }

    public void LowerPartyMusic(float fadeTime, float volumeTarget)
    {
        // Starts at the left speaker's present volume and is used for both, so the right one takes
        // over the left's level.
        var fade = Curve.Ease(0f, speakerAudioSources[0].VolumeScale, 1f, volumeTarget);
        foreach (var speaker in speakerAudioSources) speaker.ApplyVolumeCurve(fade, fadeTime);
    }

    public void TestButtonParty()
    {
        const float fadeTime = 5f;
        FadeInPartyMusic(fadeTime);
        MusicManager.Instance.StopOrFadeOut(fadeTime);
        TimeManager.Invoke(DisableMasterMusic, fadeTime);
    }

    public void DisableMasterMusic() => MusicManager.Instance.IsMasterMusicEnabled = false;

    /// <summary>The show is over with its song, or when all have left.</summary>
    private IEnumerator UpdateBeats()
    {
        float length = partyMusicCDData.Clips[0].Length;
        currentBeat = 0;
        try
        {
            for (float elapsed = Time.Delta; elapsed < length; elapsed += Time.Delta)
            {
                // At 4 seconds, 4 * 2.25 gives beat 9; if currentBeat is 7, the loop raises 8 and
                // 9 in turn, so the drop on 8 isn't lost.
                for (int beat = (int)(elapsed * BeatsPerMinute / 60f); currentBeat < beat;) // a long frame passes several
                {
                    OnBeatChange(++currentBeat);
                    TriggerMusicRelatedEvents();
                }
                yield return Wait.EndOfFrame;
            }
        }
        finally
        {
            // Runs at the song's end, and also when the iterator is disposed early or a handler
            // throws; by then the object may be gone.
            if (demoSceneObject) demoSceneObject.SetActive(false);
        }
    }

    private void TriggerMusicRelatedEvents()
    {
        switch (currentBeat)
        {
            case BeatDrop: OnBeatDrop(this); break;
            case PartyStarted: OnPartyStarted(this); break;
            case PartyMidMarker: OnPartyMidMarker(this); break;
            case PartyBigEnding: OnPartyBigEnding(this); break;
        }
    }

    /// <summary>Brings both sides into step, once they surely play.</summary>
    private IEnumerator AlignAudioSourcesASync(float delay)
    {
        yield return Wait.Seconds(delay);

        speakerAudioSources[1].EngineAudioSource.TimeInSamples = speakerAudioSources[0].EngineAudioSource.TimeInSamples;
    }
}

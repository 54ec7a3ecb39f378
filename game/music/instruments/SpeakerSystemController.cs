/*
 * Plays the parts of a song together, one on each loudspeaker, in a single routine that the caller
 * can wait for. The first loudspeaker decides when the song is over. A looping song goes on until
 * StopSongPlayback or the next start.
 */
using System.Collections;
using QuillfenVR.Audio;

/// <summary>Several loudspeakers that play one song, a part each.</summary>
public class SpeakerSystemController : Component
{
    [Authored] private AudioSourceHelper[] speakerAudioSource = [];

    /// <summary>Other music is silent meanwhile.</summary>
    [Authored] private SceneObject[] activeWhilePlaying = [];

    private Routine playing;

    /// <returns>Runs as long as the song.</returns>
    public Routine StartSongPlayback(SoundClip[] audioClip, bool loop)
    {
        // The old song must end first, as both would use the same loudspeakers.
        StopSongPlayback();
        return playing = Start(Play(audioClip, loop));
    }

    public void StopSongPlayback() => Stop(playing);

    private IEnumerator Play(SoundClip[] parts, bool loop)
    {
        activeWhilePlaying.SetActive(true);
        try
        {
            // Part i goes to loudspeaker i, so there must be at least as many loudspeakers as
            // parts.
            for (int i = 0; i < parts.Length; i++)
            {
                speakerAudioSource[i].Loop = loop;
                speakerAudioSource[i].Play(parts[i]);
            }
            while (speakerAudioSource[0].IsPlaying) yield return null;
        }
        finally
        {
            activeWhilePlaying.SetActive(false);
            foreach (var speaker in speakerAudioSource)
                if (speaker) speaker.Stop();
        }
    }
}

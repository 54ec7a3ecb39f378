namespace QuillfenVR.Audio;

/// <summary>Sounds that take turns: one of three or more never plays twice in a row.</summary>
public class AudioClipsArray
{
    public SoundClip[] audioClips = [];

    private int lastAudioClipIndex = -1;

    /// <summary>None when there are no clips.</summary>
    public SoundClip GetRandomAudioClip() => Draw(audioClips, ref lastAudioClipIndex);

    /// <param name="last">The place of the clip drawn before; -1 at first.</param>
    internal static SoundClip Draw(SoundClip[] clips, ref int last)
    {
        if (clips.Length == 0) return null;

        if (last < 0 || clips.Length < 3) last = SharedRandom.Range(0, clips.Length);
        else
        {
            int next = SharedRandom.Range(0, clips.Length - 1);
            last = next >= last ? next + 1 : next;
        }
        return clips[last];
    }
}

/*
 * Holds, for each silenced channel, the volume it had before and the set of those who asked. It
 * goes by caller, not by call: who asks twice needs to withdraw only once.
 */
using QuillfenVR.Audio;

/// <summary>Keeps a channel of the mixer silent while anybody wants that. The last one gives it its volume back.</summary>
public static class ChannelMute
{
    public const string Music = "MusicVolume", Voices = "VOVolume";
    private const float Silence = -80f;

    private static readonly PerWorld<Dictionary<string, (float Volume, HashSet<object> By)>> muted = new(static () => []);

    public static void Set(object by, string channel, bool isMuted)
    {
        if (AudioManager.Instance is not { MixerSettings.SpatializerMixer: { } mixer }) return;

        bool isKnown = muted.Value.TryGetValue(channel, out var now);
        if (!isMuted)
        {
            // Somebody who never asked changes nothing by withdrawing.
            if (!isKnown || !now.By.Remove(by) || now.By.Count > 0) return;

            mixer.Set(channel, now.Volume);
            muted.Value.Remove(channel);
        }
        else if (isKnown) now.By.Add(by);
        else if (mixer.TryGet(channel, out float volume))
        {
            // Only the first request reads the volume; a later one would read the silence and keep
            // that instead.
            muted.Value[channel] = (volume, [by]);
            mixer.Set(channel, Silence);
        }
    }
}

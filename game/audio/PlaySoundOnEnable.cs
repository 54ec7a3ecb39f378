/*
 * Plays one sound each time it is enabled, unless zones are listed and the player's current one is
 * not among them. Either a random clip goes to the audio manager, or the authored source is
 * started.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Is heard as soon as it is there, in some places only if so wished.</summary>
public class PlaySoundOnEnable : Component
{
    public enum SoundTypeOnEnable { AudioSourceHelper, RandomClip }

    [Authored] private SoundTypeOnEnable soundTypeOnEnable;
    [Authored] private bool randomizePitch;
    [Authored] private MinMaxRangedFloat pitchRange = new(0.8f, 1.1f);
    [Authored] private bool randomizeVolume;
    [Authored] private MinMaxRangedFloat volumeRange = new(0.5f, 1f);
    [Authored] private AudioSourceHelper quillfenAudioSource;
    [Authored] private SoundClip[] soundClips = [];
    [Authored] private Transform optionalTransform;

    /// <summary>Where the player must stand; empty is anywhere.</summary>
    [Authored] private List<TeleportZoneData> zoneDatas = [];

    protected override void OnEnabled()
    {
        // The zone is looked at only now: a player who comes into it later hears nothing until the
        // next enabling.
        if (zoneDatas.Count > 0 && !zoneDatas.Contains(TeleportManager.Instance.CurrentZoneData)) return;

        float pitch = randomizePitch ? pitchRange.GetRandomInRange() : 1f, volume = randomizeVolume ? volumeRange.GetRandomInRange() : 1f;
        if (soundTypeOnEnable == SoundTypeOnEnable.RandomClip)
        {
            AudioManager.Instance.Play(MathUtils.Random(soundClips), optionalTransform != null ? optionalTransform : Transform, volume, pitch);
            return;
        }
        // Only a drawn value is written, so that the source otherwise keeps the pitch and volume
        // it was set up with.
        if (randomizePitch) quillfenAudioSource.Pitch = pitch;
        if (randomizeVolume) quillfenAudioSource.Volume = volume;
        quillfenAudioSource.Play();
    }
}

namespace QuillfenVR.Audio;

public static class PlaysHere
{
    /// <summary>Plays a sound at the component's own place, where it stays if the component moves on.</summary>
    public static void PlayHere(this Component place, SoundClip clip, float volume = 1f, float pitch = 1f) =>
        AudioManager.Instance?.Play(clip, place.Transform.Position, volume, pitch);
}

using QuillfenVR.SceneManagement;

namespace QuillfenVR.Audio;

public static class PlaysHere
{
    /// <summary>Plays a sound at the component's own place, where it stays if the component moves on. Silent while that place opens.</summary>
    public static void PlayHere(this Component place, SoundClip clip, float volume = 1f, float pitch = 1f)
    {
        if (!ScenePlace.IsOpeningAround(place.Transform)) AudioManager.Instance?.Play(clip, place.Transform.Position, volume, pitch);
    }
}

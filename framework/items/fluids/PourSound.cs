using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>The sound of pouring: goes on as long as somebody keeps asking for it.</summary>
/// <param name="place">Where it is heard.</param>
/// <param name="clip">A loop; silent without one.</param>
/// <param name="own">Plays it; without one, any free source does.</param>
/// <param name="volume">Of a free source.</param>
internal sealed class PourSound(Transform place, SoundClip clip, AudioSourceHelper own = null, float volume = 0.25f)
{
    private const float Delay = 0.2f, FadeTime = 0.1f;

    private AudioSourceHelper playing;
    private float lastAsked;

    public void Play()
    {
        if (clip == null) return;

        lastAsked = Time.Now;
        if (playing == null) Begin();
        if (playing != null) playing.VolumeScale = ScenePlace.IsOpeningAround(place) ? 0f : 1f; // what is full as a place opens was so before
    }

    private void Begin()
    {
        if (own != null)
        {
            own.Loop = true;
            own.Play(clip);
            own.StopVolumeCurve(); // it may still be fading out
            playing = own;
        }
        else playing = AudioManager.Instance?.PlayLooping(clip, place, volume);

        // Streams side by side must not sound like one.
        if (playing != null) playing.Time = SharedRandom.Range(0f, clip.Length);
    }

    /// <summary>Of the sound that plays.</summary>
    public void SetPitch(float factor)
    {
        if (playing != null) playing.PitchScale = factor;
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        if (playing != null && Time.Now - lastAsked > Delay) Stop();
    }

    public void Stop()
    {
        if (playing != null) playing.FadeOutAndStop(FadeTime);
        playing = null;
    }
}

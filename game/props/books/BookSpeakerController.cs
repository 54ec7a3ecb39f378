/*
 * Each openness update from the book starts, scales or stops a recording, along with its particles
 * and captions. The clip has to be in place before the first start, and disabling the speaker
 * silences it.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Talks while the book is open, the louder the wider.</summary>
public class BookSpeakerController : Component, ICaptionTrigger
{
    /// <summary>
    /// The gap between the two limits keeps a book held near one of them from stuttering: at 0.3 a
    /// silent book stays silent and a talking one goes on. Volume is openness times three, so 0.2
    /// gives 0.6 and a third or more gives 1.
    /// </summary>
    private const float Opened = 0.5f, Closed = 0.05f, FullVoice = 3f;

    [Authored] private BookContentController bookContent;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private ParticleSystem audioPfx;
    [Authored] private SoundClip clip;

    public CaptionEvents Captions { get; } = new();
    public BookContentController BookContent => bookContent;

    public void Init(SoundClip recording) => clip = recording;

    protected override void OnEnabled() => bookContent.OnOpenUpdate += Content_OnOpenUpdate;

    protected override void OnDisabled()
    {
        bookContent.OnOpenUpdate -= Content_OnOpenUpdate;
        Hush();
    }

    private void Content_OnOpenUpdate(BookContentController page, float openness)
    {
        if (!audioSource.IsPlaying)
        {
            if (openness <= Opened) return;

            // Starts silent; the next update sets the real volume.
            audioSource.VolumeScale = 0f;
            audioSource.Play(clip);
            audioPfx.Play();
            Captions.Begin(this, audioSource);
        }
        else if (openness < Closed) Hush();
        else audioSource.VolumeScale = Maths.Clamp01(openness * FullVoice);
    }

    private void Hush()
    {
        audioSource.Stop();
        audioPfx.Stop();
        Captions.End(this, audioSource);
    }
}

public class BookSpeakerPrefabIniter : ComponentTemplateIniter<BookController>
{
    [Authored] private SoundClip clip;

    protected override void Init(BookController book) => book.GetBelow<BookSpeakerController>(includeInactive: true).Init(clip);
}

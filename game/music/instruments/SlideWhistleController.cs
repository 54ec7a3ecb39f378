/*
 * Plays a short attack and a sustained whistle while a mouth blows near enough, with the slide
 * setting the pitch. The slide's event changes the pitch whether or not anything sounds, so a new
 * whistle starts at the right height. Blow updates start the whistle, keep it going or stop it by
 * distance, and isCurrentlyWhisteling keeps both start and stop from being repeated.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Whistles as high as its slide is pushed in.</summary>
public class SlideWhistleController : BlowableItem, IPlayedAtLips
{
    private const float FadeTime = 0.1f;

    [Authored] private GrabbableSlider handleSlider;
    [Authored] private AudioSourceHelper whistleAudioSource, startSoundAudioSource;
    [Authored] private SoundClip[] startWhistleSound = [];
    [Authored] private BlowableItem blowableItem;

    /// <summary>Looks at the lips.</summary>
    [Authored] private Transform blowCenterTransform;
    [Authored] private float blowDistance = 0.2f;

    /// <summary>How high it sounds with the slide out, and with the slide in.</summary>
    [Authored] private MinMaxRangedFloat pitchMinMax = new(0.5f, 2f);

    private LiveMusic music;
    /// <summary>
    /// False as soon as the fade begins, so a breath during the fade starts a new whistle with its
    /// attack.
    /// </summary>
    private bool isCurrentlyWhisteling;

    Transform IPlayedAtLips.Mouthpiece => blowCenterTransform;
    void IPlayedAtLips.MoveSlide(float share) => handleSlider.SetNormalizedAxisValue(share);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        music = Get<LiveMusic>();
        handleSlider.OnAxisValueChanged += SlideMoved;
        blowableItem.OnBlowUpdate += BlowUpdate;
        blowableItem.OnBlowEnd += BlowEnd;
        // Sets the pitch for where the slide is now, since no event comes until it moves.
        SlideMoved(handleSlider);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        handleSlider.OnAxisValueChanged -= SlideMoved;
        blowableItem.OnBlowUpdate -= BlowUpdate;
        blowableItem.OnBlowEnd -= BlowEnd;
        // The end of the blow is no longer heard, so a whistle still sounding is stopped here.
        StopWhistling();
    }

    /// <summary>
    /// The pitch falls as the slide's value grows: with 0.5 to 2, a value of 0 gives 2, 0.5 gives
    /// 1.25 and 1 gives 0.5.
    /// </summary>
    private void SlideMoved(LimitedIndirectGrabbableController slide) =>
        whistleAudioSource.PitchScale = Maths.Lerp(pitchMinMax.maxValue, pitchMinMax.minValue, slide.NormalizedAxisValue);

    private void BlowEnd(BlowableItem item, Transform mouth) => StopWhistling();

    private void BlowUpdate(BlowableItem item, Transform mouth)
    {
        if (Vector3.Distance(mouth.Position, blowCenterTransform.Position) > blowDistance) StopWhistling();
        else if (isCurrentlyWhisteling) music.Sound();
        else StartWhistling();
    }

    private void StartWhistling()
    {
        isCurrentlyWhisteling = true;
        var attack = MathUtils.Random(startWhistleSound);
        startSoundAudioSource.Play(attack);
        // A whistle that is still fading out rises from the volume it has, instead of dropping to
        // silence first.
        if (!whistleAudioSource.IsPlaying) whistleAudioSource.VolumeScale = 0f;
        whistleAudioSource.Play();
        // The whistle reaches full volume just as the attack ends, so one passes into the other.
        whistleAudioSource.ApplyVolumeFadeToValue(1f, attack.Length);
        music.PlayNote();
    }

    private void StopWhistling()
    {
        if (!isCurrentlyWhisteling) return;

        isCurrentlyWhisteling = false;
        // Disabling leads here too, when the sources may already be gone.
        if (startSoundAudioSource) startSoundAudioSource.Stop();
        if (whistleAudioSource) whistleAudioSource.FadeOutAndStop(FadeTime);
    }
}

using QuillfenVR;

/// <summary>Sounds whenever its slide is pushed out, by the other hand or by the trigger.</summary>
public class TromboneColorCodedSlider : ColorCodedBrass
{
    private const float SlideSpeed = 9f; // ways a second, by trigger

    [Authored] private GrabbableSlider slide;

    // Shares of its way: where it sounds, and where it has to be before it does so again.
    [Authored] private float normalizedSliderActivate = 0.5f, normalizedSliderReset = 0.4f;
    [Authored] private float mouthTriggerRadius = 0.3f;

    /// <summary>The farther out, the louder.</summary>
    [Authored] private bool useSliderForVolume = true;
    [Authored] private float minimumVolume = 0.2f;

    private bool sliderActivated;

    protected override void Squeezed(float trigger)
    {
        if (!slide.IsHeld) slide.SetNormalizedAxisValue(Maths.MoveTowards(slide.NormalizedAxisValue, trigger, SlideSpeed * Time.Delta));
        float way = slide.NormalizedAxisValue;
        if (useSliderForVolume) AudioSourceHelper.VolumeScale = Maths.Clamp01(way + minimumVolume);
        if (way <= normalizedSliderReset) sliderActivated = false;
        if (sliderActivated || way < normalizedSliderActivate) return;
        if (Vector3.Distance(Rig.Head.Mouth.Position, MouthPiece.Position) >= mouthTriggerRadius) return;

        sliderActivated = true;
        Play();
    }
}

/*
 * Ties the position of one slider to the volume of one looping layer. Setup gives it the clip, the
 * colour and perhaps a starting level, and has to come before Play, which starts nothing without a
 * clip. While enabled, each change of the slider goes straight to the audio source, and DJRecorder
 * reads the same value through Level.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A slider for the loudness of one layer of a song.</summary>
public class DJSliderController : Component
{
    private const float Moved = 0.05f; // of its way

    [Authored] private MeshRenderer colorChangeRenderer;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private GrabbableSlider slider;

    /// <summary>Is on while there is something to send.</summary>
    [Authored] private SendAudioEffect sendEffect;

    private float levelWhenTaken;

    /// <summary>How loud its layer is, from 0 to 1.</summary>
    public float Level => slider.NormalizedAxisValue;

    protected override void OnEnabled()
    {
        slider.OnAxisValueChanged += Slider_OnAxisValueChanged;
        slider.Grabbable.OnGrabbed += NoteLevel;
        slider.Grabbable.OnReleased += ReportMove;
    }

    protected override void OnDisabled()
    {
        slider.OnAxisValueChanged -= Slider_OnAxisValueChanged;
        slider.Grabbable.OnGrabbed -= NoteLevel;
        slider.Grabbable.OnReleased -= ReportMove;
        Stop();
    }

    /// <param name="startingValue">Below 0 the slider stays where it is.</param>
    public void Setup(DJSongData.DJSongLayer data, float startingValue)
    {
        audioSource.Clip = data.audioClip;
        colorChangeRenderer.Tint = data.color;
        if (startingValue >= 0f) slider.SetNormalizedAxisValue(startingValue);
    }

    public void Play()
    {
        audioSource.Loop = true;
        audioSource.VolumeScale = slider.NormalizedAxisValue;
        // Without a clip the sender stays off too, since there would be nothing to send.
        if (audioSource.Clip == null) return;

        sendEffect.Enabled = true;
        audioSource.Play();
    }

    public void Stop()
    {
        audioSource.Stop();
        sendEffect.Enabled = false;
    }

    /// <summary>
    /// Kept for ReportMove, which compares only the two ends of a grab.
    /// </summary>
    private void NoteLevel(GrabbableItem knob, InteractionHandController hand) => levelWhenTaken = Level;

    private void ReportMove(GrabbableItem knob, InteractionHandController hand)
    {
        // From 0.5 to 0.53 is not reported, from 0.5 to 0.4 is. A slider moved far and brought
        // back before release counts as not moved.
        if (MathF.Abs(Level - levelWhenTaken) > Moved) knob.WorldItem.Report(WorldEvents.USED);
    }

    private void Slider_OnAxisValueChanged(LimitedIndirectGrabbableController moved) => audioSource.VolumeScale = slider.NormalizedAxisValue;
}

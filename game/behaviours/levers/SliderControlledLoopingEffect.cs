/*
 * Drives a looping effect by how fast a held slider moves. A grab starts the loop at 0, later
 * updates queue the slider's speed and set the effect from the average of the latest ones, and
 * releasing or disabling stops it. The queue, the last value and the first-frame flag link one
 * update to the next.
 */
using QuillfenVR;

/// <summary>Plays an effect while a slider is held, the stronger the faster it goes: a slide whistle, a rasp.</summary>
public class SliderControlledLoopingEffect : Component
{
    [Authored] private StandaloneLoopingEffect loopingEffect;
    [Authored] private GrabbableSlider slider;

    /// <summary>The speed of the full effect; at 1 the whole way takes a second.</summary>
    [Authored] private float maxSliderAxisValuePerSecond = 1f;
    [Authored] private int numFramesForAverageSpeed = 5;

    private readonly Queue<float> speeds = [];
    private float lastAxisValue;
    private bool isFirstGrabFrame = true;

    protected override void OnEnabled()
    {
        slider.Grabbable.OnGrabbed += Slider_OnGrabbed;
        slider.Grabbable.OnGrabbedUpdate += Slider_OnGrabbedUpdate;
        slider.Grabbable.OnReleased += Slider_OnReleased;
    }

    protected override void OnDisabled()
    {
        slider.Grabbable.OnGrabbed -= Slider_OnGrabbed;
        slider.Grabbable.OnGrabbedUpdate -= Slider_OnGrabbedUpdate;
        slider.Grabbable.OnReleased -= Slider_OnReleased;
        loopingEffect.Stop();
    }

    private void Slider_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        speeds.Clear();
        isFirstGrabFrame = true;
        loopingEffect.Play();
        loopingEffect.SetMainValue(0f);
    }

    private void Slider_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        // The first update has no earlier value from this grab to compare with, and a delta of
        // zero can't be divided by; both still store the value below for the next update.
        if (!isFirstGrabFrame && Time.Delta > 0f)
        {
            // Going from 0.50 to 0.48 in 0.01 seconds counts as 2; the sign is dropped, so both
            // directions sound alike.
            speeds.Enqueue(MathF.Abs(lastAxisValue - slider.NormalizedAxisValue) / Time.Delta);
            if (speeds.Count > numFramesForAverageSpeed) speeds.Dequeue();
            // With a maximum of 2, an average of 0.5 gives 0.25, and 2 or more gives 1.
            loopingEffect.SetMainValue(maxSliderAxisValuePerSecond > 0f ? Maths.Clamp01(Average() / maxSliderAxisValuePerSecond) : 0f);
        }
        isFirstGrabFrame = false;
        lastAxisValue = slider.NormalizedAxisValue;
    }

    private float Average()
    {
        float sum = 0f;
        foreach (float speed in speeds) sum += speed;
        return sum / speeds.Count;
    }

    private void Slider_OnReleased(GrabbableItem item, InteractionHandController hand) => loopingEffect.Stop();
}

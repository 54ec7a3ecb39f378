/*
 * Switches a jet's bubbles and sound together; each start draws a new pitch and a new place in the
 * clip.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>One jet of a hot tub.</summary>
public class HotTubJetController : Component
{
    private const float LatestStart = 0.75f, PitchSpread = 0.1f;

    [Authored] private ParticleSystem bubblesPfx, bubblesPfx_LowPerf;
    [Authored] private AudioSourceHelper audioSource;

    public bool IsOn { get; private set; }
    public ParticleSystem BubblesPfx => FenPlatformManager.IsPerformanceLevelBelowStandard ? bubblesPfx_LowPerf : bubblesPfx;

    /// <summary>No two jets sound alike.</summary>
    public void SetOn(bool on)
    {
        IsOn = on;
        if (!on)
        {
            BubblesPfx.Stop();
            audioSource.Stop();
            return;
        }
        BubblesPfx.Play();
        audioSource.PitchScale = SharedRandom.Range(1f - PitchSpread, 1f + PitchSpread);
        audioSource.Play();
        // Starts at most three quarters into the clip: with 8 seconds of sound, somewhere from 0
        // to 6.
        audioSource.Time = SharedRandom.Range(0f, LatestStart) * audioSource.Clip.Length;
    }
}

using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Pull its string, and it bursts into confetti. The string winds itself up again, and there is more where that came from.</summary>
public class PartyPopperController : Component, IWorksByTrigger
{
    // Of the string's way, a second: drawn by the trigger, and going back.
    private const float DrawPace = 4f, RewindPace = 2f;

    [Authored] private GrabbableItem HandleGrabber, GrabItem;
    [Authored] private GrabbableSlider Slider;

    /// <summary>The share of the string's way at which it pops.</summary>
    [Authored] private float PullDist = 0.15f;
    [Authored] private ParticleSystem Particle;
    [Authored] private AudioSourceHelper Source;
    [Authored] private SoundClip PopClip;

    private bool hasPopped;

    protected override void OnFrame()
    {
        float pull = Slider.NormalizedAxisValue;
        bool isTriggered = GrabItem.IsCurrInHand && GrabItem.CurrInteractableHand.IsSqueezedButton();
        if (!isTriggered && !HandleGrabber.IsCurrInHand)
        {
            hasPopped = false;
            if (pull > 0f) Slider.SetNormalizedAxisValue(MathF.Max(pull - (RewindPace * Time.Delta), 0f));
        }
        else if (!hasPopped && pull > PullDist) Pop();
        else if (isTriggered && !hasPopped) Slider.SetNormalizedAxisValue(MathF.Min(pull + (DrawPace * Time.Delta), 1f));
    }

    private void Pop()
    {
        hasPopped = true;
        HandleGrabber.LeaveHand(applyReleaseForces: true);
        if (GrabItem.IsCurrInHand) GrabItem.CurrInteractableHand.HapticsController.BeginBasicHaptic(500f, 0.1f);
        Particle.Play();
        Source.Play(PopClip);
        GrabItem.WorldItem.Report(WorldEvents.USED);
    }
}

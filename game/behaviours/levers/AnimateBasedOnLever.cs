/*
 * Scrubs a clip to follow a lever's normalized value, and plays separate clips when the lever is
 * activated or deactivated. The base class does the work in the physics step; the hinge and slider
 * classes supply the lever and the clip, and connect their own events to the shared handlers.
 * normalizedTime is the clip's position, which chases Target and is what Sample shows.
 */
using QuillfenVR;

/// <summary>A clip that goes as far as a lever does, and others that play when it is thrown and when it comes back.</summary>
public abstract class AnimateBasedOnLever : Component
{
    [Authored] private ClipPlayer myAnimation;

    // Each may be missing.
    [Authored] private AnimationClip playWhenActivated, playWhenReset;
    [Authored] private bool flipScrubDirection;

    /// <summary>The clip follows at once; otherwise it takes up to a second.</summary>
    [Authored] private bool directScrub;

    private float normalizedTime;
    private bool wasScrubbing;

    public event Action OnBeginAnimating = delegate { };
    public event Action OnStopAnimating = delegate { };

    public ClipPlayer Animation => myAnimation;

    protected abstract LimitedIndirectGrabbableController Lever { get; }
    protected abstract AnimationClip ScrubbedClip { get; }
    /// <summary>
    /// Flipped, a lever at 0.25 asks for 0.75 of the clip.
    /// </summary>
    private float Target => flipScrubDirection ? 1f - Lever.NormalizedAxisValue : Lever.NormalizedAxisValue;

    protected override void OnEnabled() => Sample();

    /// <summary>
    /// Sets the position without sampling, so it belongs before the base OnEnabled, which does
    /// sample.
    /// </summary>
    protected void JumpToLever() => normalizedTime = Target;

    protected override void OnPhysicsStep()
    {
        float target = Target;
        // Compared before the move, so the step that reaches the target still counts as scrubbing,
        // and the stop is reported one step later. From 0 to 1 in steps of 0.02, that is about 50
        // moving steps and then the stop.
        bool scrubs = normalizedTime != target;
        if (scrubs) normalizedTime = directScrub ? target : Maths.MoveTowards(normalizedTime, target, Time.Delta);
        if (scrubs && !wasScrubbing) OnBeginAnimating();
        if (!scrubs && wasScrubbing) OnStopAnimating();
        // Once more as it stops: the last pose is the lever's.
        if (wasScrubbing) Sample();
        // Must come last: the lines above tell a start from a stop by the previous step's value.
        wasScrubbing = scrubs;
    }

    private void Sample() => myAnimation.SetToNormalizedTimeAndSample(ScrubbedClip, normalizedTime);

    protected void Lever_OnActivated(LimitedIndirectGrabbableController lever) => Play(playWhenActivated);
    protected void Lever_OnDeactivated(LimitedIndirectGrabbableController lever) => Play(playWhenReset);

    private void Play(AnimationClip clip)
    {
        if (clip == null) return;

        // Scrubbing isn't redirected by this, since Sample names its clip on each call.
        myAnimation.Clip = clip;
        myAnimation.Play();
    }
}

/// <inheritdoc/>
public class AnimateBasedOnHinge : AnimateBasedOnLever
{
    [Authored] private GrabbableHinge hinge;
    [Authored] private AnimationClip scrubWithHinge;

    protected override LimitedIndirectGrabbableController Lever => hinge;
    protected override AnimationClip ScrubbedClip => scrubWithHinge;

    protected override void OnEnabled()
    {
        // Samples the position as it stands, which is 0 at first; a hinge that stands elsewhere is
        // caught up with in the physics steps.
        base.OnEnabled();
        hinge.OnHingeActivated += Lever_OnActivated;
        hinge.OnHingeDeactivated += Lever_OnDeactivated;
    }

    protected override void OnDisabled()
    {
        hinge.OnHingeActivated -= Lever_OnActivated;
        hinge.OnHingeDeactivated -= Lever_OnDeactivated;
    }
}

/// <summary>Follows a drawer or a pull handle, and starts where that stands.</summary>
public class AnimateBasedOnSlider : AnimateBasedOnLever
{
    [Authored] private GrabbableSlider slider;
    [Authored] private AnimationClip scrubWithSlider;

    protected override LimitedIndirectGrabbableController Lever => slider;
    protected override AnimationClip ScrubbedClip => scrubWithSlider;

    protected override void OnEnabled()
    {
        // The clip starts at the slider's place, so a slider at 0.6 shows 0.6 at once and no
        // animating is reported for getting there.
        JumpToLever();
        base.OnEnabled();
        slider.OnSliderActivated += Lever_OnActivated;
        slider.OnSliderDeactivated += Lever_OnDeactivated;
    }

    protected override void OnDisabled()
    {
        slider.OnSliderActivated -= Lever_OnActivated;
        slider.OnSliderDeactivated -= Lever_OnDeactivated;
    }
}

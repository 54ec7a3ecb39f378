/*
 * Turns the movement of a hinge or slider into a speed and feeds it to the loop of
 * MovingSoundController. Both classes divide the change of the normalized axis by the frame time,
 * smooth it with Follow and pass it to Sound. They differ in what starts and stops the loop: the
 * first wakes on an axis event and sleeps after a second without one, the second sounds from grab
 * to release.
 */
namespace QuillfenVR.Audio;

/// <summary>Lets a hinge or slider sound while it moves, by hand or by itself.</summary>
public class HingeOrSliderSoundController : MovingSoundController
{
    private const float _SLEEPTIMER = 1f, FadeTime = 0.1f;

    /// <summary>None takes the one on this object.</summary>
    [Authored] private LimitedIndirectGrabbableController grabbableController;

    /// <summary>Makes a slow thing sound fast: full speed is the whole way in a second.</summary>
    [Authored] private float scaler = 1f;
    [Authored] private float VELOCITY_SMOOTHING = 0.1f;
    [Authored] private float volumeClippingSize = 0.05f;

    /// <summary>
    /// A counter at _SLEEPTIMER means asleep, so it starts that way and nothing sounds before the
    /// axis first moves.
    /// </summary>
    private float lastNormalizeAxis, velocityInfluence, sleepCounter = _SLEEPTIMER;

    protected override void OnEnabled()
    {
        if (grabbableController == null) grabbableController = Get<LimitedIndirectGrabbableController>();
        if (grabbableController == null) Log.Warning($"No Grabbable Hinge or Slider set on Sound Controller {Name}", this);
        else grabbableController.OnAxisValueChanged += OnAxisValueChanged;
    }

    protected override void OnDisabled()
    {
        if (grabbableController != null) grabbableController.OnAxisValueChanged -= OnAxisValueChanged;
        sleepCounter = _SLEEPTIMER;
        StopLoop(FadeTime);
    }

    protected override void OnFrame()
    {
        // Only the controller's event wakes this, so without a controller the lines below aren't
        // reached. A frame of no length would mean dividing by zero.
        if (sleepCounter >= _SLEEPTIMER || Time.Delta == 0f) return;

        float axis = grabbableController.NormalizedAxisValue;
        // An axis going from 0.40 to 0.42 in 0.02 s has speed 1. From rest, with the default
        // settings and a usual step, a tenth of the way would be 0.1, but the limit allows only
        // 0.05.
        velocityInfluence = Follow(velocityInfluence, MathF.Abs(axis - lastNormalizeAxis) / Time.Delta * scaler, VELOCITY_SMOOTHING, volumeClippingSize);
        lastNormalizeAxis = axis;
        // StartLoop begins at volume 0, and Sound raises it from the next frame on. If no source
        // could be lent, IsSounding stays false and the next frame tries again.
        if (IsSounding) Sound(velocityInfluence);
        else if (velocityInfluence > 0f) StartLoop();

        sleepCounter += Time.Delta;
        if (sleepCounter >= _SLEEPTIMER) StopLoop(FadeTime);
    }

    private void OnAxisValueChanged(LimitedIndirectGrabbableController moved)
    {
        // On waking, the axis is taken as it stands; otherwise all it did while asleep would count
        // as travelled in one frame. While awake, OnFrame keeps these values.
        if (sleepCounter >= _SLEEPTIMER) (lastNormalizeAxis, velocityInfluence) = (moved.NormalizedAxisValue, 0f);
        sleepCounter = 0f;
    }
}

/// <summary>Lets a slider sound that a hand drives by a hinge, as a window by its crank.</summary>
public class HingeControlledSliderSoundController : MovingSoundController
{
    private const float FadeTime = 0.2f;

    [Authored] private GrabbableHinge grabbableHinge;
    [Authored] private GrabbableSlider grabbableSlider;
    [Authored] private float scaler = 1f;
    [Authored] private float VELOCITY_SMOOTHING = 0.2f;
    [Authored] private float volumeClippingSize = 0.05f;

    private GrabbableItem grabbableItem;
    private float lastNormalizeAxis, velocityInfluence;

    protected override void OnEnabled()
    {
        // Kept in a field so that OnDisabled detaches from the very item that was attached to
        // here.
        grabbableItem = grabbableHinge.Grabbable;
        lastNormalizeAxis = grabbableSlider.NormalizedAxisValue;
        grabbableItem.OnGrabbed += OnGrabbed;
        grabbableItem.OnGrabbedUpdate += OnGrabbedUpdate;
        grabbableItem.OnReleased += OnReleased;
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= OnGrabbed;
        grabbableItem.OnGrabbedUpdate -= OnGrabbedUpdate;
        grabbableItem.OnReleased -= OnReleased;
        StopLoop(FadeTime); // nobody would hear of the release
    }

    private void OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        velocityInfluence = 0f;
        StartLoop(anywhere: true);
    }

    private void OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (Time.Delta == 0f) return;

        float axis = grabbableSlider.NormalizedAxisValue;
        // The speed is that of the slider; the hinge only tells when it is held. At full speed and
        // usual steps, the defaults add 0.05 a step up to 0.75, then ever less.
        velocityInfluence = Follow(velocityInfluence, MathF.Abs(axis - lastNormalizeAxis) / Time.Delta * scaler, VELOCITY_SMOOTHING, volumeClippingSize);
        lastNormalizeAxis = axis;
        Sound(velocityInfluence);
    }

    private void OnReleased(GrabbableItem item, InteractionHandController hand) => StopLoop(FadeTime);
}

using System.Collections;
using QuillfenVR;

/// <summary>A bar that is drawn across the sand table, wipes what it passes, and goes back by itself.</summary>
public class SandBoxClearBarController : Component
{
    private readonly Vector3 minScaleVector = new(0f, 1f, 1f), maxScaleVector = Vector3.One;

    [Authored] private GrabbableSlider slider;

    /// <summary>Grows as long as the bar has been drawn out.</summary>
    [Authored] private Transform scalingTransform;

    // Seconds for the whole way back, and for a sweep there and back by itself.
    [Authored] private float returnSpeed = 1f, fullClearTime = 2f;

    private Routine moving;

    public event Action<SandBoxClearBarController, int> OnClearSnapIndexSelected = delegate { };

    protected override void OnStarted() => SetNormalizedValue(0f, setSlider: true);

    protected override void OnEnabled()
    {
        slider.OnSnapIndexSelected += PassOn;
        slider.Grabbable.OnGrabbedLateUpdate += Follow;
        slider.Grabbable.OnReleasedWasNotSwappedBetweenHands += Released;
        SetNormalizedValue(0f, setSlider: true);
    }

    protected override void OnDisabled()
    {
        slider.OnSnapIndexSelected -= PassOn;
        slider.Grabbable.OnGrabbedLateUpdate -= Follow;
        slider.Grabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
        SetNormalizedValue(0f, setSlider: true);
    }

    private void PassOn(GrabbableSlider from, int snapIndex) => OnClearSnapIndexSelected(this, snapIndex);
    private void Follow(GrabbableItem item, InteractionHandController hand) => SetNormalizedValue(0f, setSlider: false);

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (IsActive) Move(Return(returnSpeed));
        else SetNormalizedValue(0f, setSlider: true);
    }

    /// <summary>Shows the bar as long as it has been drawn out so far; then the slider may go on.</summary>
    public void SetNormalizedValue(float value, bool setSlider)
    {
        scalingTransform.LocalScale = Vector3.Lerp(minScaleVector, maxScaleVector, slider.NormalizedAxisValue);
        if (setSlider) slider.SetNormalizedAxisValue(value);
    }

    /// <summary>Wipes the whole table, also out of the guest's hand.</summary>
    public Routine FullClear()
    {
        if (slider.Grabbable.CurrInteractableHand.Alive is { } hand) hand.TryRelease(applyReleaseForces: true, forced: true); // and it begins to go back
        return Move(Sweep());
    }

    private Routine Move(IEnumerator way)
    {
        Stop(moving);
        return moving = Start(way);
    }

    private IEnumerator Sweep()
    {
        float half = fullClearTime * 0.5f;
        slider.Grabbable.Enabled = false;
        try
        {
            for (float value = slider.NormalizedAxisValue; value < 1f;)
            {
                value = Maths.Clamp01(value + (Time.Delta / half));
                SetNormalizedValue(value, setSlider: true);
                yield return null;
            }
            yield return Return(half);
        }
        finally
        {
            if (slider) slider.Grabbable.Enabled = true;
        }
    }

    private IEnumerator Return(float seconds)
    {
        for (float value = slider.NormalizedAxisValue; value > 0f && !slider.Grabbable.IsCurrInHand;)
        {
            value = Maths.Clamp01(value - (Time.Delta / seconds));
            SetNormalizedValue(value, setSlider: true);
            yield return null;
        }
        SetNormalizedValue(0f, setSlider: false);
    }
}

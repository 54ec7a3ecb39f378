using QuillfenVR;

/// <summary>Tells how far it is dragged, and springs back to its middle: whoever listens keeps the value.</summary>
public class UI_2DSlider : Component
{
    private const float Middle = 0.5f;

    [Authored] private GrabbableSlider slider;

    /// <summary>What the whole way counts.</summary>
    [Authored] private float valueMultiplier = 1f;
    [Authored] private Text label;

    private float lastValue = Middle;

    /// <summary>With the way since the last time.</summary>
    public event Action<float> OnValueChanged;
    public event Action<UI_2DSlider> OnSliderReleased;

    public Text Label => label;

    protected override void OnEnabled()
    {
        slider.Grabbable.OnGrabbed += Grabbed;
        slider.Grabbable.OnReleasedWasNotSwappedBetweenHands += Released; // after the slider, which may have locked itself at an end
        slider.OnAxisValueChanged += Moved;
    }

    protected override void OnDisabled()
    {
        slider.Grabbable.OnGrabbed -= Grabbed;
        slider.Grabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
        slider.OnAxisValueChanged -= Moved;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => lastValue = slider.NormalizedAxisValue;

    private void Moved(LimitedIndirectGrabbableController moved)
    {
        float newValue = slider.NormalizedAxisValue, way = newValue - lastValue;
        lastValue = newValue;
        OnValueChanged?.Invoke(way * valueMultiplier);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        lastValue = Middle;
        slider.SetNormalizedAxisValue(Middle, suppressEvents: true, suppressSounds: true);
        item.Rigidbody.MoveTo(slider.Transform.Position, slider.Transform.Rotation); // or the hand's last pull would still move it
        OnSliderReleased?.Invoke(this);
    }
}

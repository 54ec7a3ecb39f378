using QuillfenVR;

/// <summary>A button for hands that grab: each grab is one press, and the hand is free again at once.</summary>
public class UI_2DButton : Component
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private Text label;

    public event Action<UI_2DButton> OnButtonGrabbed;

    public Text Label => label;

    protected override void OnEnabled() => grabbable.OnGrabbed += Press;
    protected override void OnDisabled() => grabbable.OnGrabbed -= Press;

    public void SetLabel(string text) => label.Value = text;
    public void SetEnableSelectedMode(bool isSelected) => label.Color = isSelected ? Color.Red : Color.White;

    private void Press(GrabbableItem item, InteractionHandController hand)
    {
        OnButtonGrabbed?.Invoke(this);
        hand.TryRelease(applyReleaseForces: false, forced: true);
    }
}

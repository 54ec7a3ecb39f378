using QuillfenVR;

/// <summary>Lifts the player a little, or lowers them.</summary>
public class FloorAdjustButton : Component
{
    private const float Step = 0.025f;

    [Authored] private PushableButton adjustButton;
    [Authored] private bool increaseHeight;

    protected override void OnEnabled() => adjustButton.OnButtonPushed += OnButtonPushed;
    protected override void OnDisabled() => adjustButton.OnButtonPushed -= OnButtonPushed;

    /// <summary>The backpack goes along, or the next push would miss the button.</summary>
    private void OnButtonPushed(PushableButton button)
    {
        var rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        var before = rig.Origin.Position;
        rig.Get<FloorHeight>().Change(increaseHeight ? Step : -Step);
        GetAbove<BackpackController>().Transform.Position += rig.Origin.Position - before;
    }
}

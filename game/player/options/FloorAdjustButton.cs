using QuillfenVR;

/// <summary>Lifts the player a little, or lowers them.</summary>
public class FloorAdjustButton : Component
{
    private const float Step = 0.025f;

    [Authored] private PushableButton adjustButton;
    [Authored] private bool increaseHeight;

    private bool isPushed;

    protected override void OnEnabled()
    {
        adjustButton.OnButtonPushed += OnButtonPushed;
        adjustButton.OnButtonReturnedToRestingPosition += OnButtonLetGo;
    }

    protected override void OnDisabled()
    {
        adjustButton.OnButtonPushed -= OnButtonPushed;
        adjustButton.OnButtonReturnedToRestingPosition -= OnButtonLetGo;
    }

    private void OnButtonPushed(PushableButton button) => isPushed = true;

    /// <summary>Moves the floor once the button is let go: a hand on it would push it again as all
    /// moves. The backpack goes along, or the next push would miss.</summary>
    private void OnButtonLetGo(PushableButton button)
    {
        if (!isPushed) return;

        isPushed = false;
        var before = Rig.Origin.Position;
        Rig.Get<FloorHeight>().Change(increaseHeight ? Step : -Step);
        GetAbove<BackpackController>().Transform.Position += Rig.Origin.Position - before;
    }
}

using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A button that sets a place back to how it was.</summary>
public class ResetSceneButton : Component
{
    [Authored] private PushableButton button;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnButtonPushed;

    private void Button_OnButtonPushed(PushableButton pushed) => MultiSceneController.Instance.ReloadSceneGroup();
}

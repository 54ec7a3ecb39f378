/*
 * Answers a push with a new material and a report that the item was activated, then holds the
 * button still.
 */
using QuillfenVR;

/// <summary>Takes whoever pushes its button at their word.</summary>
public class CaptchaController : Component
{
    [Authored] private PushableButton button;
    [Authored] private Renderer buttonRenderer;
    [Authored] private Material correctMaterial;
    [Authored] private WorldItem worldItem;

    protected override void OnEnabled() => button.OnButtonPushed += Pushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Pushed;

    /// <summary>It stays down.</summary>
    private void Pushed(PushableButton pushed)
    {
        buttonRenderer.SharedMaterial = correctMaterial;
        worldItem.Report(WorldEvents.ACTIVATED);
        // Forces and joints no longer move a kinematic body, so nothing pushes the button back up.
        if (pushed.TryGet(out Body body)) body.IsKinematic = true;
    }
}

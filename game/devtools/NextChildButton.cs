/*
 * Looks up the first child that is switched on and switches on the one after it, reading the
 * children anew at each push.
 */
using QuillfenVR;

/// <summary>Each push brings the next of a thing's children.</summary>
public class NextChildButton : Component
{
    [Authored] private PushableButton button;
    [Authored] private SceneObject container;

    protected override void OnEnabled() => button.OnButtonPushed += ShowNext;
    protected override void OnDisabled() => button.OnButtonPushed -= ShowNext;

    private void ShowNext(PushableButton pushed)
    {
        var children = container.Transform.Children;
        int shown = 0;
        while (shown < children.Length && !children[shown].SceneObject.ActiveSelf) shown++;
        // The remainder leads from the last child to the first: of three, (2 + 1) % 3 is 0. The
        // check on the length avoids a remainder by zero.
        if (children.Length > 0) children[(shown + 1) % children.Length].SceneObject.SetActive(true);
    }
}

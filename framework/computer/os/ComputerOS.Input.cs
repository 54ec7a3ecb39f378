using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>Brings keys and pointer to all running programs, whether they can be seen or not.</summary>
public partial class ComputerOS
{
    public bool IsCursorVisible => cursorController != null && cursorController.SceneObject.ActiveSelf;

    /// <summary>Has the primary view drawn anew. Call it after changing what a program shows, other than from a click or a key.</summary>
    public void SetContextDirty()
    {
        if (uiInput != null) uiInput.SetContextDirty();
    }

    public void SetCursorVisible(bool visible)
    {
        if (cursorController == null || graphicsDevice == null || visible == IsCursorVisible) return;

        var root = graphicsDevice.PrimaryViewContext.Container;
        cursorController.SceneObject.SetActive(visible);
        if (visible)
        {
            if (mouseDevice != null) PointAt(mouseDevice.NormalizedPosition);
            root.AddChildElement(cursorController.Container);
        }
        else root.RemoveChildElement(cursorController.Container, null);
    }

    /// <summary>Plays a program's sound, if there is one and something to play it on. Layer 0 is for the interface.</summary>
    public void PlaySound(SoundClip clip, int layer = 0)
    {
        if (clip != null && soundDevice != null) soundDevice.PlaySound(layer, clip, volume: 1f, pitch: 1f, pan: 0f, looping: false);
    }

    // Programs may start and stop others from inside these calls, so each goes through the list as it stands then.
    private void KeyDown(int key)
    {
        for (int i = runningPrograms.Count - 1; i >= 0; i--)
            if (i < runningPrograms.Count) runningPrograms[i].OnKeyDown(key);
        SetContextDirty();
    }

    private void KeyUp(int key)
    {
        for (int i = runningPrograms.Count - 1; i >= 0; i--)
            if (i < runningPrograms.Count) runningPrograms[i].OnKeyUp(key);
        SetContextDirty();
    }

    private void MouseMoved(Vector2 position)
    {
        if (cursorController != null) PointAt(position);
        for (int i = 0; i < runningPrograms.Count; i++) runningPrograms[i].OnMousePositionChanged(position);
    }

    private void PointAt(Vector2 position)
    {
        cursorController.SetNormalizedPosition(position);
        if (uiInput != null) uiInput.NormalizedPointerPosition = position;
    }

    private void MouseButtonDown(int button)
    {
        if (cursorController != null) cursorController.SetPressed(true);
        if (uiInput != null) uiInput.PressPointerButton(button);
        for (int i = runningPrograms.Count - 1; i >= 0; i--)
            if (i < runningPrograms.Count) runningPrograms[i].OnMouseButtonDown(button);
    }

    private void MouseButtonUp(int button)
    {
        if (cursorController != null) cursorController.SetPressed(false);
        if (uiInput != null) uiInput.ReleasePointerButton(button);
        for (int i = runningPrograms.Count - 1; i >= 0; i--)
            if (i < runningPrograms.Count) runningPrograms[i].OnMouseButtonUp(button);
    }

    private void PointerEntered(UIStandardInput input, UIElement element) => SetCursorType(ComputerCursorType.Hover);
    private void PointerLeft(UIStandardInput input, UIElement element) => SetCursorType(ComputerCursorType.Default);

    private void SetCursorType(ComputerCursorType type)
    {
        if (cursorController != null) cursorController.SetType(type);
    }
}

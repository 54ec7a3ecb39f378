/*
 * Turns drags along x into the manager's hue, and puts the thumb where the manager's hue is.
 * SetDragPoint raises no OnDrag, so the two don't chase each other.
 */
namespace QuillfenVR;

/// <summary>A strip of all hues.</summary>
public class ColorHuePicker : ColorListener
{
    [Authored] private Draggable draggable;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        draggable.OnDrag += Drag;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        draggable.OnDrag -= Drag;
    }

    private void Drag(Draggable control, Vector2 value) => colorManager.SetHue(value.x);
    public override void SetColor(HSBColor color) => draggable.SetDragPoint(new(color.h, 0f));
}

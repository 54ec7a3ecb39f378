using System.Collections;
using QuillfenVR;

namespace Experimental;

/// <summary>Makes a value of how far something has been slid or turned, and writes it down.</summary>
public abstract class AxisReader : Component
{
    [Authored] private Text label;
    [Authored] private string labelPrefix = "";

    public GrabbableItem Grabbable => Control.Grabbable;

    protected abstract LimitedIndirectGrabbableController Control { get; }

    protected override void OnEnabled()
    {
        Control.OnAxisValueChanged += Moved;
        Start(ReadOnceSettled());
    }

    protected override void OnDisabled() => Control.OnAxisValueChanged -= Moved;

    /// <summary>What begins at a detent or an end gets there in its first frames.</summary>
    private IEnumerator ReadOnceSettled()
    {
        yield return null;
        yield return null;
        UpdateValue();
    }

    private void Moved(LimitedIndirectGrabbableController control) => UpdateValue();

    protected abstract void UpdateValue();

    protected void Write(string value)
    {
        if (label != null) label.Value = labelPrefix + value;
    }
}

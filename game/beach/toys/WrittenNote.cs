using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Paper that keeps its words.</summary>
public class WrittenNote : PropertyItem
{
    [Authored] private Text text;

    [SaveAndLoad]
    public string Words
    {
        get => text.Value;
        set
        {
            text.Value = value;
            StateChanged();
        }
    }
}

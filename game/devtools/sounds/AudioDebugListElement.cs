/// <summary>A source's name in the list; to grab it is to choose it.</summary>
public class AudioDebugListElement : UI_2DButton
{
    /// <summary>Its place on the page, from 0.</summary>
    public int Index { get; private set; }

    public void InitializeParamPoint(int slot) => Index = slot;
    public void SetObjectText(string text) => SetLabel(text);
}

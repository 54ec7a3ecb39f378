namespace Tidewick.Engine;

public sealed class Keyboard : ControlSet<Key>
{
    private string typing = "";

    /// <summary>Text typed in this frame, repeated keys included; \b stands for the backspace key, \n for return.</summary>
    public string Typed { get; private set; } = "";

    /// <summary>Set while a text field has the focus: only then are characters composed from keys, as some languages need.</summary>
    public bool IsTyping { get; set; }

    public bool Shift => this[Key.LeftShift].IsDown || this[Key.RightShift].IsDown;
    public bool Control => this[Key.LeftControl].IsDown || this[Key.RightControl].IsDown;
    public bool Alt => this[Key.LeftAlt].IsDown || this[Key.RightAlt].IsDown;

    public void Type(string text) => typing += text;

    internal override void BeginFrame(float seconds)
    {
        base.BeginFrame(seconds);
        (Typed, typing) = (typing, "");
    }
}

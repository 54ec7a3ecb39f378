/*
 * Shows one message on a label, with its stack trace below while expanded. A click changes nothing
 * here: it raises ExpandRequested, and the listening page answers through SetExpanded. Both
 * setters rebuild the whole text from the stored fields, so they may be called in either order.
 */
namespace QuillfenVRTools.DebugHelper;

/// <summary>One logged message. Click it to see where it came from.</summary>
public class DebugHelperConsoleLineItem : Component
{
    public static readonly IReadOnlyDictionary<string, string> ColorNameToHex = new Dictionary<string, string>
    {
        ["aqua"] = "#00ffffff", ["black"] = "#000000ff", ["blue"] = "#0000ffff", ["brown"] = "#a52a2aff", ["cyan"] = "#00ffffff", ["darkblue"] = "#0000a0ff",
        ["fuchsia"] = "#ff00ffff", ["green"] = "#008000ff", ["grey"] = "#808080ff", ["lightblue"] = "#add8e6ff", ["lime"] = "#00ff00ff", ["magenta"] = "#ff00ffff",
        ["maroon"] = "#800000ff", ["navy"] = "#000080ff", ["olive"] = "#808000ff", ["orange"] = "#ffa500ff", ["purple"] = "#800080ff", ["red"] = "#ff0000ff",
        ["silver"] = "#c0c0c0ff", ["teal"] = "#008080ff", ["white"] = "#ffffffff", ["yellow"] = "#ffff00ff",
    };

    [Authored] private Label _text;
    [Authored] private Button _expandButton;

    private DebugConsoleListener.LogMessage _message;
    private bool _expanded;

    public event Action<DebugHelperConsoleLineItem> ExpandRequested;

    public Button ExpandButton => _expandButton;
    public DebugConsoleListener.LogMessage Message => _message;

    protected override void OnCreated() => _expandButton.OnClicked += _ => RequestExpand();

    public void RequestExpand() => ExpandRequested?.Invoke(this);

    public void SetMessage(DebugConsoleListener.LogMessage message)
    {
        _message = message;
        RefreshText();
    }

    public void SetExpanded(bool isExpanded)
    {
        _expanded = isExpanded;
        RefreshText();
    }

    /// <summary>
    /// Empties the label directly, since RefreshText would still write a time of 0000.00 for a
    /// default message.
    /// </summary>
    public void Clear() => (_expanded, _message, _text.Text) = (false, default, "");

    public void RefreshText() => _text.Text = ConvertColorsToHex(_message.ToString()) + (_expanded ? $"\n{_message.stackTrace}" : "");

    public static string ConvertColorsToHex(string text)
    {
        // Only a whole opening tag with a listed name is replaced: color=red becomes
        // color=#ff0000ff, while the bare word red and tags that already hold a hex value stay as
        // they are.
        foreach (var (name, hex) in ColorNameToHex) text = text.Replace($"<color={name}>", $"<color={hex}>");
        return text;
    }
}

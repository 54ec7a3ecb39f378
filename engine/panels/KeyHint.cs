namespace Tidewick.Engine;

/// <summary>Pictures of the keys and buttons that do something: those of the pad while the player uses it, and else those of mouse and keys.</summary>
/// <remarks>A control has a sprite of its own in Panels, named <c>MouseLeft</c> for <c>Mouse/Left</c>, or else its name on a key.</remarks>
public sealed class KeyHint : Element
{
    private const float Height = 30f, Side = 9f, Gap = 5f, Lip = 4f;

    private static readonly Dictionary<string, string> Short = new()
    {
        ["LeftShift"] = "Shift", ["LeftControl"] = "Ctrl", ["LeftAlt"] = "Alt", ["Escape"] = "Esc", ["Return"] = "Enter",
        ["LeftTrigger"] = "LT", ["RightTrigger"] = "RT", ["LeftBumper"] = "LB", ["RightBumper"] = "RB",
        ["LeftStick"] = "L stick", ["RightStick"] = "R stick", ["LeftStickPress"] = "push L", ["RightStickPress"] = "push R",
    };

    // Set in the template, where no action is given.
    [Authored] private string[] controls = [];

    private readonly PanelText writing = new();
    private readonly List<(string Name, Sprite? Picture)> keys = [];
    private InputAction? action;
    private bool isForPad;

    /// <summary>The hint follows what this is bound to.</summary>
    public InputAction? Action
    {
        get => action;
        set
        {
            action = value;
            Collect();
        }
    }

    protected internal override void OnCreated() => Collect();

    internal override bool Advance(float seconds)
    {
        bool hasChanged = isForPad != Input.Pad.IsInUse;
        if (hasChanged) Collect();
        return base.Advance(seconds) | hasChanged;
    }

    internal override Vector2 MeasureContent(float width)
    {
        float sum = 0;
        foreach (var key in keys) sum += WidthOf(key) + Gap;
        return new(MathF.Max(sum - Gap, 0), Height);
    }

    internal override void Draw(PanelPainter painter)
    {
        float x = Place.x;
        foreach (var key in keys)
        {
            var cap = new Rect(x, Place.Center.y - (Height / 2), WidthOf(key), Height);
            if (key.Picture != null) painter.Picture(cap, key.Picture!, Color.White);
            else
            {
                painter.Box(cap, Look.key, Look.faint);
                writing.Draw(painter, new Rect(cap.x, cap.y + Lip, cap.width, cap.height - Lip), key.Name, Look, Look.textSize * 0.8f, Look.ink, TextAlign.Center, wraps: false);
            }
            x += cap.width + Gap;
        }
        DrawParts(painter);
    }

    private float WidthOf((string Name, Sprite? Picture) key) => key.Picture != null
        ? Height * key.Picture!.Size.x / key.Picture.Size.y
        : MathF.Max(writing.Measure(key.Name, Look, Look.textSize * 0.8f, 0).x + (Side * 2), Height);

    private void Collect()
    {
        isForPad = Input.Pad.IsInUse;
        keys.Clear();
        var all = action != null ? action.Bindings : controls;
        bool isOnlyElsewhere = !all.Any(IsAtHand);
        foreach (string control in all)
        {
            if (control.Split('/') is not [var device, var name] || !(isOnlyElsewhere || IsAtHand(control))) continue;

            keys.Add((Short.GetValueOrDefault(name, name.Replace("Digit", "")), Assets.Load<Sprite>($"Panels/{device}{name}")));
        }
        Refresh();

        bool IsAtHand(string control) => control.StartsWith("Pad/", StringComparison.Ordinal) == isForPad;
    }
}

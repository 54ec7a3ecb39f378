/*
 * Edits one line of text at a caret. A press takes the focus, which one field holds at a time
 * through the static Focused, and from then on OnFrame turns keys into caret moves and edits.
 * Edits go through Value, which limits the length, keeps the caret inside the text and raises
 * OnChanged. Draw lays out the text, and both the caret's place and the next press are worked out
 * from that layout.
 */
namespace Tidewick.Engine;

/// <summary>A line to write in. A click puts the caret there; Return or a click elsewhere ends the writing.</summary>
public sealed class TextField : Pressable
{
    private const float Side = 12f, Height = 38f, StartWidth = 220f;

    // Set in the template.
    [Authored] private string value = "";
    [Authored] private string hint = "";
    [Authored] private int mostCharacters = 280;

    private readonly PanelText writing = new();
    /// <summary>
    /// An index into value, from 0 to its length: the caret stands before the character there.
    /// </summary>
    private int caret;
    private float caretX;
    private double shownSince;

    /// <summary>The one that is being written in.</summary>
    public static TextField? Focused { get; private set; }

    /// <summary>The text has changed, by a key or by code.</summary>
    public event Action<string>? OnChanged;

    /// <summary>Return was pressed.</summary>
    public event Action<string>? OnEntered;

    public string Value
    {
        get => value;
        set
        {
            string next = value ?? "";
            if (next.Length > mostCharacters) next = next[..mostCharacters];
            if (this.value == next) return;

            this.value = next;
            // A shorter text may leave the caret beyond its end. This comes before OnChanged, so
            // that listeners meet a field that is in order.
            caret = Math.Min(caret, next.Length);
            Refresh();
            OnChanged?.Invoke(next);
        }
    }

    /// <summary>Shown while there is no text.</summary>
    public string Hint { get => hint; set => Change(ref hint, value ?? ""); }
    public int MostCharacters { get => mostCharacters; set => mostCharacters = value; }

    public void Focus()
    {
        // The other field must leave first: Leave does nothing once Focused has changed, and it
        // clears IsTyping, which is set again below.
        if (Focused is { } other && other != this) other.Leave();
        Focused = this;
        Input.Keys.IsTyping = true;
        caret = value.Length;
        Refresh();
    }

    /// <summary>Ends the writing.</summary>
    public void Leave()
    {
        // A field without the focus must not end the writing in another, for instance when it is
        // disabled.
        if (Focused != this) return;

        Focused = null;
        Input.Keys.IsTyping = false;
        Refresh();
    }

    protected internal override void OnDisabled()
    {
        Leave();
        base.OnDisabled();
    }

    protected internal override void OnFrame()
    {
        if (Focused != this) return;

        var keys = Input.Keys;
        if (keys[Key.Left].WentDown) MoveCaret(Before(caret));
        if (keys[Key.Right].WentDown) MoveCaret(After(caret));
        if (keys[Key.Home].WentDown) MoveCaret(0);
        if (keys[Key.End].WentDown) MoveCaret(value.Length);
        if (keys[Key.Delete].WentDown && caret < value.Length) Value = value.Remove(caret, After(caret) - caret);
        foreach (char typed in keys.Typed)
        {
            if (typed == '\n')
            {
                // The focus is given up before the event, so a listener may focus this field or
                // another and keep it so. Characters after the Return in the same frame are
                // dropped.
                Leave();
                OnEntered?.Invoke(value);
                return;
            }
            Type(typed);
        }
        if (keys[Key.Escape].WentDown) Leave();
    }

    internal override void Press(Vector2 at)
    {
        Focus();
        int nearest = value.Length;
        // The end of the text is the first candidate, then the left edge of each letter. With
        // edges at 0, 10 and 20 and a width of 30, a click 12 into the text is nearest to 10, so
        // the caret goes before the second letter. In an empty field the layout holds the hint,
        // whose letters must not count.
        float least = MathF.Abs(at.x - (Place.x + Side + writing.Layout.Bounds.width));
        foreach (ref readonly var letter in writing.Layout.Letters)
        {
            float distance = MathF.Abs(at.x - (Place.x + Side + letter.place.x));
            if (value.Length > 0 && distance < least) (nearest, least) = (letter.character, distance);
        }
        MoveCaret(nearest);
    }

    /// <summary>
    /// The caret blinks by the clock, so a focused field counts as moving even when nothing is
    /// eased. The single | lets the base advance in either case.
    /// </summary>
    internal override bool Advance(float seconds) => base.Advance(seconds) | Focused == this;

    internal override Vector2 MeasureContent(float width) => new(StartWidth, Height);

    internal override void Draw(PanelPainter painter)
    {
        bool isFocused = Focused == this;
        painter.Box(Place, Look.well, Warm(isFocused ? Color.Lerp(Look.faint, Look.paper, 0.5f) : Look.faint));
        var inner = new Rect(Place.x + Side, Place.y, Place.width - (Side * 2), Place.height);
        painter.EnterFrame(new Rect(Place.x + 4, Place.y, Place.width - 8, Place.height));
        var ink = Look.ink;
        ink.a = value.Length > 0 ? Opacity : 0.45f * Opacity;
        // This must come before the caret is placed, as it fills the layout that is read below.
        // Tags are not read, so what was typed shows as it is.
        writing.Draw(painter, inner, value.Length > 0 ? value : hint, Look, 0, ink, readsTags: false, wraps: false);
        if (isFocused)
        {
            // The end of the text, unless a letter at or after the caret is found below.
            caretX = value.Length == 0 ? 0 : writing.Layout.Bounds.width;
            if (value.Length > 0)
            {
                foreach (ref readonly var letter in writing.Layout.Letters)
                {
                    if (letter.character < caret) continue;

                    caretX = letter.place.x;
                    break;
                }
            }
            double phase = World.Current.Clock.RealNow - shownSince;
            // Visible for the first 0.55 of each second since shownSince, which typing and caret
            // moves reset so that the caret shows at once.
            if (phase % 1.0 < 0.55) painter.Box(new Rect(inner.x + caretX - 1, Place.Center.y - 11, 2.5f, 22), Look.well, Look.accent);
        }
        painter.LeaveFrame();
        DrawParts(painter);
    }

    private void Type(char typed)
    {
        if (typed == '\b')
        {
            if (caret == 0) return;

            int from = Before(caret), count = caret - from;
            // Moved before the text changes, so that OnChanged listeners see the caret where it
            // belongs.
            caret = from;
            Value = value.Remove(from, count);
            return;
        }
        if (char.IsControl(typed) || value.Length >= mostCharacters) return;

        int at = caret++;
        Value = value.Insert(at, typed.ToString());
        shownSince = World.Current.Clock.RealNow;
    }

    private void MoveCaret(int to)
    {
        caret = to;
        shownSince = World.Current.Clock.RealNow;
        Refresh();
    }

    // Some characters take two places in the text.
    private int Before(int at) => at > 1 && char.IsLowSurrogate(value[at - 1]) ? at - 2 : Math.Max(at - 1, 0);
    /// <summary>
    /// For a letter followed by a surrogate pair, the length is 3: After(1) gives 3 and Before(3)
    /// gives 1, so the caret never steps between the halves. At the end it stays.
    /// </summary>
    private int After(int at) => at < value.Length - 1 && char.IsHighSurrogate(value[at]) ? at + 2 : Math.Min(at + 1, value.Length);
}

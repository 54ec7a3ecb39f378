namespace Tidewick.Engine;

/// <summary>A knob on a rail that picks a number.</summary>
public sealed class Slider : Pressable
{
    private const float Knob = 26f, Rail = 10f, RailLength = 200f;

    // Set in the template.
    [Authored] private float min;
    [Authored] private float max = 1f;
    [Authored] private float value;
    [Authored] private bool isWhole;

    /// <summary>The value has changed, by a pointer or by code. One that was cut to the range and so stayed the same tells nothing.</summary>
    public event Action<float>? OnChanged;

    public float Min { get => min; set => SetRange(value, max); }
    public float Max { get => max; set => SetRange(min, value); }

    /// <summary>The value goes by whole numbers.</summary>
    public bool IsWhole { get => isWhole; set => Change(ref isWhole, value); }

    public float Value
    {
        get => value;
        set
        {
            float next = MathF.Max(MathF.Min(isWhole ? MathF.Round(value) : value, max), min);
            if (this.value == next || float.IsNaN(next)) return;

            this.value = next;
            Refresh();
            OnChanged?.Invoke(next);
        }
    }

    public void SetRange(float from, float to)
    {
        (min, max) = (from, to);
        Refresh();
        Value = value;
    }

    internal override void Press(Vector2 at) => Drag(at);

    internal override void Drag(Vector2 at)
    {
        if (IsUsable) Value = min + ((max - min) * Maths.InverseLerp(Place.x + (Knob / 2), Place.x + Place.width - (Knob / 2), at.x));
    }

    internal override Vector2 MeasureContent(float width) => new(RailLength, Knob);

    internal override void Draw(PanelPainter painter)
    {
        float middle = Place.Center.y, x = Maths.Lerp(Place.x + (Knob / 2), Place.x + Place.width - (Knob / 2), Maths.InverseLerp(min, max, value));
        painter.Box(new Rect(Place.x, middle - (Rail / 2), Place.width, Rail), Look.well, Warm(Look.faint));
        painter.Box(new Rect(Place.x, middle - (Rail / 2), MathF.Max(x - Place.x, Rail), Rail), Look.well, Warm(Look.accent));
        float side = Knob + (Warmth * 3f) - (Push * 2f);
        painter.Box(new Rect(x - (side / 2), middle - (side / 2), side, side), Look.knob, Warm(Look.paper));
        DrawParts(painter);
    }
}

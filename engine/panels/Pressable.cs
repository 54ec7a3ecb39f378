namespace Tidewick.Engine;

/// <summary>A piece of a panel that answers to pointers.</summary>
public abstract class Pressable : Element
{
    /// <summary>How quickly it answers to the eye, per second.</summary>
    private const float Quickness = 14f;

    [Authored] private bool isUsable = true;

    /// <summary>One that can't be used is faint, and lets pointers do nothing.</summary>
    public bool IsUsable { get => isUsable; set => Change(ref isUsable, value); }

    /// <summary>How many pointers are on it, and how many hold it down.</summary>
    internal int PointersOver { get; set; }
    internal int PointersHolding { get; set; }

    public bool IsPointedAt => PointersOver > 0;
    public bool IsPushed => PointersHolding > 0;

    /// <summary>The two, eased: 0 to 1.</summary>
    private protected float Warmth { get; private set; }
    private protected float Push { get; private set; }
    private protected float Opacity => isUsable ? 1f : 0.45f;

    private protected virtual bool TakesPointers => true;

    internal virtual void Press(Vector2 at) { }
    internal virtual void Drag(Vector2 at) { }

    /// <param name="isInside">The pointer is still on it.</param>
    internal virtual void Release(bool isInside) { }

    internal override Pressable? Find(Vector2 at) => base.Find(at) ?? (TakesPointers && Place.Contains(at) ? this : null);

    internal override bool Advance(float seconds)
    {
        float warm = isUsable && PointersOver > 0 ? 1 : 0, push = isUsable && PointersHolding > 0 ? 1 : 0;
        bool isMoving = warm != Warmth || push != Push;
        Warmth = Ease(Warmth, warm, seconds);
        Push = Ease(Push, push, seconds);
        return base.Advance(seconds) | isMoving;
    }

    private protected static float Ease(float from, float to, float seconds)
    {
        float next = from + ((to - from) * (1f - MathF.Exp(-Quickness * seconds)));
        return MathF.Abs(to - next) < 0.005f ? to : next;
    }

    /// <summary>A colour a little lighter under a pointer.</summary>
    private protected Color Warm(Color color)
    {
        var warm = Color.Lerp(color, Color.White, Warmth * 0.16f);
        warm.a = color.a * Opacity;
        return warm;
    }
}

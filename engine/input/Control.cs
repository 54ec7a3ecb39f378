namespace Tidewick.Engine;

/// <summary>A key, button, trigger or stick axis as it stands in this frame. An axis runs from -1 to 1, all else from 0 to 1.</summary>
public readonly record struct Control(float Value, float Before)
{
    /// <summary>A trigger or stick counts as pressed from here on.</summary>
    public const float PressedFrom = 0.5f;

    public bool IsDown => IsPressed(Value);

    /// <summary>Pressed in this frame.</summary>
    public bool WentDown => IsPressed(Value) && !IsPressed(Before);

    /// <summary>Let go in this frame.</summary>
    public bool WentUp => !IsPressed(Value) && IsPressed(Before);

    internal static bool IsPressed(float value) => MathF.Abs(value) >= PressedFrom;
}

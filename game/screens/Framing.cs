/// <summary>How wide a view has to be to hold the player's hands.</summary>
public static class Framing
{
    /// <summary>Degrees from top to bottom.</summary>
    /// <param name="target">The middle of the view.</param>
    /// <param name="aspect">Width over height.</param>
    /// <param name="buffer">Degrees left free beyond the hands.</param>
    public static float ViewOfHands(Vector3 eye, Vector3 target, float aspect, float buffer)
    {
        float across = CalculateLargestAngle(target, eye, new(1f, 0f, 1f)), up = CalculateLargestAngle(target, eye, new(0f, 1f, 1f));
        return MathF.Max(HorizontalFOVToVertical((across + buffer) * 2f, aspect), (up + buffer) * 2f);
    }

    private static float CalculateLargestAngle(Vector3 target, Vector3 eye, Vector3 scale)
    {
        float largest = 0f;
        foreach (var hand in Rig.Hands)
            largest = MathF.Max(largest, Vector3.Angle(Vector3.Scale(target - eye, scale), Vector3.Scale(hand.Transform.Position - eye, scale)));
        return largest;
    }

    private static float HorizontalFOVToVertical(float degrees, float aspect) =>
        2f * MathF.Atan(MathF.Tan(MathF.Min(degrees, 179f) * 0.5f * Maths.ToRadians) / aspect) * Maths.ToDegrees;
}

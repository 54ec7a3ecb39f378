namespace Tidewick.Engine;

/// <summary>Number chores of game code. Angles are in degrees.</summary>
public static class Maths
{
    public const float ToRadians = MathF.PI / 180f;
    public const float ToDegrees = 180f / MathF.PI;

    /// <summary>x, but at least 0 and at most 1; 0 for what is no number.</summary>
    public static float Clamp01(float x) => x > 0f ? MathF.Min(x, 1f) : 0f;

    /// <summary>From a (t = 0) to b (t = 1); t is clamped.</summary>
    public static float Lerp(float a, float b, float t) => a + ((b - a) * Clamp01(t));
    public static float LerpUnclamped(float a, float b, float t) => a + ((b - a) * t);

    /// <summary>Where x lies between a (0) and b (1), clamped; 0 when a equals b.</summary>
    public static float InverseLerp(float a, float b, float x) => a == b ? 0f : Clamp01((x - a) / (b - a));

    /// <summary>Goes towards the target by at most <paramref name="most"/>, never past it.</summary>
    public static float MoveTowards(float from, float target, float most) =>
        MathF.Abs(target - from) <= most ? target : from + (target > from ? most : -most);

    /// <summary>From a to b with a soft start and end; t is clamped.</summary>
    public static float SmoothStep(float a, float b, float t)
    {
        t = Clamp01(t);
        return a + ((b - a) * t * t * (3f - (2f * t)));
    }

    /// <summary>x wrapped into 0 up to length, also below zero.</summary>
    public static float Repeat(float x, float length)
    {
        float rest = x - (MathF.Floor(x / length) * length);
        return rest > 0f && rest < length ? rest : 0f; // rounding can reach the end
    }

    /// <summary>x walking from 0 to length and back.</summary>
    public static float PingPong(float x, float length) => length - MathF.Abs(Repeat(x, length * 2f) - length);

    /// <summary>The shortest way from one angle to another, -180 to 180.</summary>
    public static float DeltaAngle(float from, float to)
    {
        float way = Repeat(to - from, 360f);
        return way > 180f ? way - 360f : way;
    }

    /// <summary>Between two angles the short way round; t is clamped.</summary>
    public static float LerpAngle(float a, float b, float t) => a + (DeltaAngle(a, b) * Clamp01(t));

    public static float MoveTowardsAngle(float from, float target, float most)
    {
        float way = DeltaAngle(from, target);
        return MathF.Abs(way) <= most ? target : from + MathF.CopySign(most, way);
    }

    /// <summary>Follows a target like a critically damped spring, which never swings. The caller keeps the velocity between calls.</summary>
    /// <param name="smoothTime">About the seconds it lags behind.</param>
    /// <param name="seconds">The time that has passed; that of the frame when left out.</param>
    public static float SmoothDamp(
        float from, float target, ref float velocity, float smoothTime, float topSpeed = float.PositiveInfinity, float? seconds = null)
    {
        var speed = new Vector3(velocity, 0, 0);
        float next = Vector3.SmoothDamp(new(from, 0, 0), new(target, 0, 0), ref speed, smoothTime, topSpeed, seconds).x;
        velocity = speed.x;
        return next;
    }

    public static float SmoothDampAngle(
        float from, float target, ref float velocity, float smoothTime, float topSpeed = float.PositiveInfinity, float? seconds = null) =>
        SmoothDamp(from, from + DeltaAngle(from, target), ref velocity, smoothTime, topSpeed, seconds);

    /// <summary>Smooth noise over a plane, 0 to 1 around a mean of 0.5, which it takes at all whole coordinates.</summary>
    public static float Noise(float x, float y)
    {
        float left = MathF.Floor(x), low = MathF.Floor(y);
        int column = (int)left, row = (int)low;
        float u = x - left, v = y - low;
        float bottom = LerpUnclamped(Slope(column, row, u, v), Slope(column + 1, row, u - 1f, v), Fade(u));
        float top = LerpUnclamped(Slope(column, row + 1, u, v - 1f), Slope(column + 1, row + 1, u - 1f, v - 1f), Fade(u));
        return Clamp01(0.5f + (LerpUnclamped(bottom, top, Fade(v)) * 0.7f));

        static float Fade(float t) => t * t * t * ((t * ((t * 6f) - 15f)) + 10f);

        // Each grid point tilts its surroundings in one of eight directions.
        static float Slope(int column, int row, float x, float y)
        {
            uint mix = ((uint)column * 0x9E3779B1u) ^ ((uint)row * 0x85EBCA77u);
            mix = (mix ^ (mix >> 15)) * 0x2C1B3C6Du;
            mix ^= mix >> 13;
            float along = (mix & 1) == 0 ? x : -x, across = (mix & 2) == 0 ? y : -y;
            return (mix & 4) == 0 ? along + (across * 0.5f) : (along * 0.5f) + across;
        }
    }
}

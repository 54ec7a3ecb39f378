namespace Tidewick.Engine;

/// <summary>Where the shared generator stands. Keep it, and give it back later.</summary>
public readonly record struct RandomState(uint A, uint B, uint C, uint D);

/// <summary>The generator behind every draw of the game. Main thread only.</summary>
public static class SharedRandom
{
    private static uint a, b, c, d;

    static SharedRandom() => Seed(Environment.TickCount);

    /// <summary>Read it before reseeding and write it back after, so that a borrowed sequence disturbs nobody.</summary>
    public static RandomState State
    {
        get => new(a, b, c, d);
        set => (a, b, c, d) = (value.A, value.B, value.C, value.D);
    }

    /// <summary>0 to 1, both included.</summary>
    public static float Value => (Next() >> 8) / 16777215f;

    /// <summary>The same seed gives the same draws.</summary>
    public static void Seed(int seed)
    {
        uint mix = (uint)seed;
        (a, b, c, d) = (Mix(), Mix(), Mix(), Mix());

        // Never all zero: from there the generator would not move.
        uint Mix()
        {
            mix += 0x9E3779B9u;
            uint x = (mix ^ (mix >> 16)) * 0x85EBCA6Bu;
            x = (x ^ (x >> 13)) * 0xC2B2AE35u;
            return x ^ (x >> 16);
        }
    }

    /// <summary>Both ends included.</summary>
    public static float Range(float min, float max) => (float)(min + (((double)max - min) * Value));

    /// <summary>The upper end excluded; the lower one when the range is empty.</summary>
    public static int Range(int min, int max) => max <= min ? min : (int)(min + (long)(((ulong)Next() * (ulong)((long)max - min)) >> 32));

    /// <summary>Evenly spread in a sphere of radius 1.</summary>
    public static Vector3 InsideSphere => OnSphere * MathF.Cbrt(Value);

    /// <summary>Evenly spread on a sphere of radius 1.</summary>
    public static Vector3 OnSphere
    {
        get
        {
            float y = Range(-1f, 1f), radius = MathF.Sqrt(1f - (y * y));
            var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
            return new(radius * cos, y, radius * sin);
        }
    }

    /// <summary>Evenly spread in a circle of radius 1.</summary>
    public static Vector2 InsideCircle
    {
        get
        {
            float radius = MathF.Sqrt(Value);
            var (sin, cos) = MathF.SinCos(Value * MathF.Tau);
            return new(radius * cos, radius * sin);
        }
    }

    /// <summary>Any rotation, all as likely.</summary>
    public static Quaternion Rotation
    {
        get
        {
            float share = Value;
            var (sinA, cosA) = MathF.SinCos(Value * MathF.Tau);
            var (sinB, cosB) = MathF.SinCos(Value * MathF.Tau);
            float p = MathF.Sqrt(1f - share), q = MathF.Sqrt(share);
            return new(p * sinA, p * cosA, q * sinB, q * cosB);
        }
    }

    private static uint Next()
    {
        uint t = a ^ (a << 11);
        (a, b, c) = (b, c, d);
        return d = d ^ (d >> 19) ^ t ^ (t >> 8);
    }
}

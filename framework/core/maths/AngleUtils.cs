/*
 * Wraps single angles, and vectors part by part; at half a turn the result keeps the sign of the
 * input.
 */
namespace QuillfenVR;

/// <summary>Brings degrees into -180 to 180 by whole turns. Both ends stay as they are.</summary>
public static class AngleUtils
{
    public static float NormalizedAngle(float degrees)
    {
        if (float.IsInfinity(degrees)) return 0f;

        float rest = MathF.IEEERemainder(degrees, 360f);
        // The remainder rounds a tie to the even quotient, so 540 gives -180; CopySign makes it
        // 180.
        return MathF.Abs(rest) == 180f ? MathF.CopySign(180f, degrees) : rest;
    }

    public static int NormalizedAngle(int degrees)
    {
        int rest = degrees % 360;
        // % keeps the sign of the input: 270 becomes -90, and -270 becomes 90.
        return rest > 180 ? rest - 360 : rest < -180 ? rest + 360 : rest;
    }

    public static Vector2 NormalizedAngles(Vector2 degrees) => new(NormalizedAngle(degrees.x), NormalizedAngle(degrees.y));

    public static Vector3 NormalizedAngles(Vector3 degrees) =>
        new(NormalizedAngle(degrees.x), NormalizedAngle(degrees.y), NormalizedAngle(degrees.z));
}

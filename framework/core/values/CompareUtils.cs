/*
 * Applies a chosen comparison to two floats or two ints through one generic method; equality is
 * exact, and an undefined kind gives false.
 */
namespace QuillfenVR;

/// <summary>How a designer wants two numbers compared.</summary>
public enum CompareType { Equal, NotEqual, GreaterThan, LessThan, GreaterThanOrEqualTo, LessThanOrEqualTo }

public static class CompareUtils
{
    /// <summary>
    /// The explicit type argument selects the generic method; without it this overload would call
    /// itself without end.
    /// </summary>
    public static bool Compare(float a, float b, CompareType kind) => Compare<float>(a, b, kind);
    public static bool Compare(int a, int b, CompareType kind) => Compare<int>(a, b, kind);

    private static bool Compare<T>(T a, T b, CompareType kind) where T : System.Numerics.INumber<T> => kind switch
    {
        CompareType.Equal => a == b,
        CompareType.NotEqual => a != b,
        CompareType.GreaterThan => a > b,
        CompareType.LessThan => a < b,
        CompareType.GreaterThanOrEqualTo => a >= b,
        CompareType.LessThanOrEqualTo => a <= b,
        _ => false,
    };
}

/*
 * Sets, clears and tests bits by shifting 1 by the bit number; the enumeration overloads turn each
 * member into its number first. A mask passed in is not changed, so callers must keep the result.
 */
namespace QuillfenVR;

/// <summary>Masks of 32 bits from bit numbers, or from the members of an enumeration that stand for them.</summary>
public static class BitmaskBuilder
{
    public static int BuildIncluding(params ReadOnlySpan<int> bits) => AddTo(0, bits);
    public static int BuildExcluding(params ReadOnlySpan<int> bits) => RemoveFrom(IncludingAll(), bits);
    /// <summary>
    /// -1 has all 32 bits set, so BuildExcluding(0, 3) gives ~9, which is -10.
    /// </summary>
    public static int IncludingAll() => -1;

    public static int AddTo(int initial, params ReadOnlySpan<int> bits)
    {
        // Bits run from 0 to 31; C# uses only the low five bits of the shift count, so 32 would
        // set bit 0.
        foreach (int bit in bits) initial |= 1 << bit;
        return initial;
    }

    public static int RemoveFrom(int initial, params ReadOnlySpan<int> bits)
    {
        foreach (int bit in bits) initial &= ~(1 << bit);
        return initial;
    }

    /// <summary>
    /// Not &gt; 0, because bit 31 makes the result negative.
    /// </summary>
    public static bool Contains(int mask, int bit) => (mask & (1 << bit)) != 0;

    public static int BuildIncluding<T>(params ReadOnlySpan<T> bits) where T : struct, Enum => AddTo(0, bits);
    public static int BuildExcluding<T>(params ReadOnlySpan<T> bits) where T : struct, Enum => RemoveFrom(IncludingAll(), bits);

    public static int AddTo<T>(int initial, params ReadOnlySpan<T> bits) where T : struct, Enum
    {
        foreach (var bit in bits) initial |= 1 << Number(bit);
        return initial;
    }

    public static int RemoveFrom<T>(int initial, params ReadOnlySpan<T> bits) where T : struct, Enum
    {
        foreach (var bit in bits) initial &= ~(1 << Number(bit));
        return initial;
    }

    public static bool Contains<T>(int mask, T bit) where T : struct, Enum => Contains(mask, Number(bit));

    /// <summary>
    /// A member's value is a bit number, not a flag: 4 gives the mask 16.
    /// </summary>
    private static int Number<T>(T bit) where T : struct, Enum => ((IConvertible)bit).ToInt32(null);
}

namespace Tidewick.Engine.Mixing;

/// <summary>The latest moments of a sound, to be heard once more a little later.</summary>
/// <param name="length">Frames: a power of two, above the longest delay.</param>
internal sealed class DelayLine(int length)
{
    private readonly float[] past = new float[length * 2];
    private int at;

    public void Keep(float left, float right)
    {
        at = (at + 1) & (length - 1);
        (past[at * 2], past[(at * 2) + 1]) = (left, right);
    }

    /// <param name="delay">Frames, and parts of one.</param>
    public (float Left, float Right) Read(float delay)
    {
        int whole = (int)delay;
        float part = delay - whole;
        int a = ((at - whole) & (length - 1)) * 2, b = ((at - whole - 1) & (length - 1)) * 2;
        return (past[a] + ((past[b] - past[a]) * part), past[a + 1] + ((past[b + 1] - past[a + 1]) * part));
    }
}

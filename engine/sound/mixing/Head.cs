namespace Tidewick.Engine.Mixing;

/// <summary>How one ear hears something that has a place: how loud, how late, how clear.</summary>
/// <param name="Delay">In samples.</param>
/// <param name="Clarity">1 lets everything through; less is the shadow of the head.</param>
internal readonly record struct Ear(float Gain, float Delay, float Clarity)
{
    public const int LongestDelay = 32;

    /// <param name="towards">1 when the sound comes straight at this ear, -1 when the head stands between.</param>
    /// <param name="ahead">1 in front, -1 behind.</param>
    /// <param name="isPlain">By loudness only.</param>
    public static Ear Hear(float towards, float ahead, float gain, bool isPlain)
    {
        // Wherever a sound goes, both ears together get the same power; the far one is 9 dB softer at most.
        float loudness = gain * MathF.Sqrt(1 + (0.78f * towards));
        if (isPlain) return new(loudness, 0, 1);

        float away = MathF.Max(0, -towards), behind = MathF.Max(0, -ahead);
        return new(loudness, away * (LongestDelay - 1), 1 - (0.72f * away) - (0.3f * behind * (1 - away)));
    }
}

/// <summary>The ways of one source's sound to both ears, which bend smoothly when source or head move.</summary>
internal sealed class Head
{
    private readonly float[] past = new float[Ear.LongestDelay + SoundWorld.BlockLength], from = new float[SoundWorld.BlockLength];
    private readonly float[] left = new float[SoundWorld.BlockLength], right = new float[SoundWorld.BlockLength];
    private Ear leftNow, rightNow;
    private float leftDulled, rightDulled;

    /// <summary>Goes there without the way between.</summary>
    public void Jump(Ear toLeft, Ear toRight) => (leftNow, rightNow) = (toLeft, toRight);

    public void Hear(ReadOnlySpan<float> sound, Ear toLeft, Ear toRight, Channel output)
    {
        past.AsSpan(SoundWorld.BlockLength).CopyTo(past);
        sound.CopyTo(past.AsSpan(Ear.LongestDelay));
        if (leftNow.Gain + toLeft.Gain + rightNow.Gain + toRight.Gain > 0)
        {
            Delay(leftNow.Delay, toLeft.Delay, left);
            Delay(rightNow.Delay, toRight.Delay, right);
            if (leftNow.Clarity + toLeft.Clarity + rightNow.Clarity + toRight.Clarity < 4) Dull(toLeft.Clarity, toRight.Clarity);
            else (leftDulled, rightDulled) = (left[^1], right[^1]);
            Blocks.Add(left, output.Left, leftNow.Gain, toLeft.Gain);
            Blocks.Add(right, output.Right, rightNow.Gain, toRight.Gain);
        }
        Jump(toLeft, toRight);
    }

    private void Delay(float now, float then, Span<float> into)
    {
        Delayed(now, now == then ? into : from);
        if (now == then) return;

        Delayed(then, into);
        Blocks.Blend(from, into, into);
    }

    private void Delayed(float delay, Span<float> into)
    {
        int whole = (int)delay, at = Ear.LongestDelay - whole;
        Blocks.Between(past.AsSpan(at, into.Length), past.AsSpan(at - 1, into.Length), delay - whole, into);
    }

    /// <summary>Both ears at once: each sample waits for the one before it, and two rows of them wait no longer than one.</summary>
    private void Dull(float leftTo, float rightTo)
    {
        float clearLeft = leftNow.Clarity, clearRight = rightNow.Clarity;
        float moreLeft = (leftTo - clearLeft) / left.Length, moreRight = (rightTo - clearRight) / left.Length;
        // Not in the fields meanwhile: the way to the memory and back would take longer than the sum.
        var (dulledLeft, dulledRight) = (leftDulled, rightDulled);
        for (int i = 0; i < left.Length; i++, clearLeft += moreLeft, clearRight += moreRight)
        {
            left[i] = dulledLeft = (left[i] * clearLeft) + (dulledLeft * (1 - clearLeft));
            right[i] = dulledRight = (right[i] * clearRight) + (dulledRight * (1 - clearRight));
        }
        (leftDulled, rightDulled) = (dulledLeft, dulledRight);
    }
}

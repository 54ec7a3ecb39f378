namespace Tidewick.Engine.Mixing;

/// <summary>What a room adds to sounds. Levels are in hundredths of a decibel, as authors of rooms write them; times in seconds.</summary>
internal enum ReverbValue
{
    /// <summary>How loud is all that doesn't come from the room.</summary>
    Dry,

    /// <summary>How loud is all that the room adds, and its highs and its lows.</summary>
    Room, RoomHigh, RoomLow,

    /// <summary>Seconds until the room is 60 dB softer, and what part of that the highs take.</summary>
    Decay, DecayHigh,

    /// <summary>The first echoes, and after how long they come.</summary>
    Reflections, ReflectionsDelay,

    /// <summary>The tail, and how long after the first echoes it comes.</summary>
    Tail, TailDelay,

    /// <summary>Percent: how soon single echoes melt together.</summary>
    Diffusion,

    /// <summary>Hz where highs begin and lows end.</summary>
    HighFrom, LowTo,

    /// <summary>Percent: how many echoes the tail is made of.</summary>
    Density,
}

/// <summary>A room: some first echoes, then eight delay lines that feed each other until all has died away.</summary>
internal sealed class Reverb
{
    private const int Lines = 8, Past = 32768;
    private static readonly int[] Lengths = [1187, 1433, 1601, 1867, 2053, 2251, 2399, 2677];
    private static readonly int[] Smears = [347, 113, 271];
    private static readonly (float Seconds, float Gain, int Side)[] Echoes =
        [(0, 0.8f, 0), (0.0043f, 0.7f, 1), (0.0098f, 0.55f, 1), (0.0147f, 0.5f, 0), (0.0211f, 0.4f, 0), (0.0269f, 0.36f, 1)];

    private readonly float[] past = new float[Past];
    private readonly float[][] lines = [.. Lengths.Select(n => new float[n])], smears = [.. Smears.Select(n => new float[n])];
    private readonly float[] keep = new float[Lines], dull = new float[Lines], dulled = new float[Lines];
    private readonly LowSplit[] low = new LowSplit[2], high = new LowSplit[2];
    private float decay, decayHigh, highFrom;
    private int at, quietBlocks;
    private bool isRinging;

    /// <summary>Adds the room's answer to what sources sent to it.</summary>
    public void Run(ReadOnlySpan<float> mono, Span<float> left, Span<float> right, ReadOnlySpan<float> values)
    {
        float room = Level(ReverbValue.Room, values);
        bool isFed = mono.ContainsAnyExcept(0f);
        if (room == 0 || !(isFed || isRinging))
        {
            if (isRinging) Silence();
            return;
        }
        isRinging = true;
        Tune(values);
        float first = room * Level(ReverbValue.Reflections, values), tail = room * 0.35f * Level(ReverbValue.Tail, values);
        float highs = Level(ReverbValue.RoomHigh, values), lows = Level(ReverbValue.RoomLow, values);
        float highSplit = LowSplit.Tune(values[(int)ReverbValue.HighFrom]), lowSplit = LowSplit.Tune(values[(int)ReverbValue.LowTo]);
        int echo = Samples(values[(int)ReverbValue.ReflectionsDelay]), late = echo + Samples(values[(int)ReverbValue.TailDelay]);
        float smear = 0.7f * Math.Clamp(values[(int)ReverbValue.Diffusion] / 100, 0, 1);
        int heardLines = Math.Clamp((int)MathF.Ceiling(Lines * values[(int)ReverbValue.Density] / 100), 2, Lines);
        tail *= MathF.Sqrt(Lines / (float)heardLines);

        float loudest = 0;
        Span<float> heard = stackalloc float[2];
        for (int i = 0; i < mono.Length; i++, at++)
        {
            past[at & (Past - 1)] = mono[i];
            heard.Clear();
            foreach (var (seconds, gain, side) in Echoes) heard[side] += first * gain * past[(at - echo - Samples(seconds)) & (Past - 1)];
            AddTail(Smear(past[(at - late) & (Past - 1)], smear), tail, heardLines, heard);
            for (int side = 0; side < 2; side++)
            {
                float under = high[side].Next(heard[side], highSplit), whole = under + ((heard[side] - under) * highs);
                float deep = low[side].Next(whole, lowSplit);
                whole += deep * (lows - 1);
                (side == 0 ? left : right)[i] += whole;
                loudest = MathF.Max(loudest, MathF.Abs(whole));
            }
        }
        // Numbers that die away for ever are slow to work with: once nobody hears the room, it is empty.
        quietBlocks = isFed || loudest > 1e-5f ? 0 : quietBlocks + 1;
        if (quietBlocks > Past / SoundWorld.BlockLength) Silence();
    }

    private void AddTail(float input, float gain, int heardLines, Span<float> heard)
    {
        float sum = 0;
        for (int k = 0; k < Lines; k++)
        {
            dulled[k] = (lines[k][at % Lengths[k]] * (1 - dull[k])) + (dulled[k] * dull[k]);
            sum += dulled[k] * keep[k];
            if (k < heardLines) heard[k & 1] += gain * dulled[k];
        }
        // Each line gets back its own sound less a quarter of them all: nothing is lost, everything is mixed.
        for (int k = 0; k < Lines; k++) lines[k][at % Lengths[k]] = input + (dulled[k] * keep[k]) - (sum * 2 / Lines);
    }

    /// <summary>Spreads a click over some milliseconds without colouring it.</summary>
    private float Smear(float x, float amount)
    {
        for (int k = 0; k < smears.Length; k++)
        {
            ref float kept = ref smears[k][at % Smears[k]];
            float back = kept;
            kept = x + (back * amount);
            x = back - (kept * amount);
        }
        return x;
    }

    /// <summary>How much each line keeps a round, and how dull it gets, for the wanted decay of lows and highs.</summary>
    private void Tune(ReadOnlySpan<float> values)
    {
        var now = (values[(int)ReverbValue.Decay], values[(int)ReverbValue.DecayHigh], values[(int)ReverbValue.HighFrom]);
        if (now == (decay, decayHigh, highFrom)) return;

        (decay, decayHigh, highFrom) = now;
        float seconds = MathF.Max(0.1f, decay), cos = MathF.Cos(MathF.Tau * Math.Clamp(highFrom, 1000, 20000) / SoundWorld.Rate);
        for (int k = 0; k < Lines; k++)
        {
            float round = Lengths[k] / (float)SoundWorld.Rate;
            keep[k] = MathF.Pow(10, -3 * round / seconds);
            float highs = MathF.Pow(10, -3 * round / (seconds * Math.Clamp(decayHigh, 0.1f, 1))) / keep[k];
            float r = highs * highs, a = 1 - (r * cos), b = 1 - r;
            dull[k] = b < 1e-4f ? 0 : (a - MathF.Sqrt(MathF.Max(0, (a * a) - (b * b)))) / b;
        }
    }

    /// <summary>A room that comes back must not answer to what was said in it long ago.</summary>
    private void Silence()
    {
        isRinging = false;
        Array.Clear(past);
        Array.Clear(dulled);
        Array.Clear(low);
        Array.Clear(high);
        foreach (var line in lines) Array.Clear(line);
        foreach (var smear in smears) Array.Clear(smear);
    }

    private static float Level(ReverbValue which, ReadOnlySpan<float> values) => Decibels.ToGain(values[(int)which] / 100);
    private static int Samples(float seconds) => (int)(Math.Clamp(seconds, 0, 0.3f) * SoundWorld.Rate);

    /// <summary>Parts lows from highs, gently.</summary>
    private struct LowSplit
    {
        private float low;

        public static float Tune(float hz) => 1 - MathF.Exp(-MathF.Tau * Math.Clamp(hz, 20, 20000) / SoundWorld.Rate);
        public float Next(float x, float tuned) => low += tuned * (x - low);
    }
}

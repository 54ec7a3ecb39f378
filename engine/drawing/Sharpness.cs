namespace Tidewick.Engine;

/// <summary>How many pixels a lean picture has, as a part of the window's along each side: fewer while frames take too long.</summary>
internal sealed class Sharpness
{
    private const int Frames = 30;
    private const float Least = 0.6f, Step = 0.1f, SlowFrame = 1 / 28f, FastFrame = 1 / 45f;

    private const float FewestLines = 400f;

    private float seconds;
    private int count;

    public float Now { get; private set; } = 1f;

    /// <summary>For a window of that height: in a small one, what is written could soon not be read.</summary>
    public float In(int height) => MathF.Max(Now, MathF.Min(FewestLines / height, 1f));

    /// <summary>Takes note of one frame's length.</summary>
    public void Watch(float frameSeconds)
    {
        // A hitch, as when something is loaded, says little about drawing.
        seconds += MathF.Min(frameSeconds, 0.15f);
        if (++count < Frames) return;

        float usual = seconds / count;
        if (usual > SlowFrame) Now = MathF.Max(Now - Step, Least);
        else if (usual < FastFrame) Now = MathF.Min(Now + Step, 1f);
        (seconds, count) = (0, 0);
    }
}

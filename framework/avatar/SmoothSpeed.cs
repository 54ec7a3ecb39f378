namespace QuillfenVR;

/// <summary>How fast something has moved in its last frames: the mean, in metres a second.</summary>
internal sealed class SmoothSpeed(Transform thing, int frames)
{
    private readonly Queue<(Vector3 Move, float Seconds)> steps = new(frames + 1);
    private Vector3 last = thing.Position;

    /// <summary>Once a frame.</summary>
    public Vector3 Measure()
    {
        steps.Enqueue((thing.Position - last, Time.Delta));
        last = thing.Position;
        if (steps.Count > frames) steps.Dequeue();
        var (way, seconds) = (Vector3.Zero, 0f);
        foreach (var step in steps) (way, seconds) = (way + step.Move, seconds + step.Seconds);
        return way / seconds;
    }
}

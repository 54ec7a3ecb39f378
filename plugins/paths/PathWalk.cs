namespace Corvane.Paths;

/// <summary>Goes along a path and stops every so many metres.</summary>
internal sealed class PathWalk
{
    private const float ShortestStride = 0.01f, SmallestStep = 0.0001f;

    /// <summary>Where it stopped: the first time at the start, the last time at the end.</summary>
    public List<float> Alphas { get; } = [];

    /// <summary>Metres gone until each stop.</summary>
    public List<float> Distances { get; } = [];

    /// <param name="path">The way.</param>
    /// <param name="stride">Metres between two stops.</param>
    /// <param name="step">How closely it looks, as a part of the path.</param>
    /// <param name="until">The part of the path that counts.</param>
    public void Go(PathBase path, float stride, float step, float until)
    {
        (stride, step) = (MathF.Max(stride, ShortestStride), MathF.Max(step, SmallestStep));
        Alphas.Clear();
        Distances.Clear();
        Stop(0f, 0f);

        float alpha = 0f, walked = 0f, left = stride;
        var place = path.GetPoint(0f);
        while (alpha < until)
        {
            float nextAlpha = MathF.Min(alpha + step, until);
            var next = path.GetPoint(nextAlpha);
            float way = Vector3.Distance(place, next);
            if (way < left)
            {
                (alpha, place, walked, left) = (nextAlpha, next, walked + way, left - way);
                continue;
            }
            float share = left / way;
            (alpha, place, walked) = (Maths.Lerp(alpha, nextAlpha, share), Vector3.Lerp(place, next, share), walked + left);
            left = stride;
            Stop(alpha, walked);
        }
        Stop(until, walked);
    }

    private void Stop(float alpha, float walked)
    {
        Alphas.Add(alpha);
        Distances.Add(walked);
    }

    /// <summary>Another stop on the way. Its distance lies between its neighbours'.</summary>
    public void Insert(float alpha)
    {
        int after = Alphas.FindIndex(a => a > alpha);
        if (after <= 0) return;

        float share = (alpha - Alphas[after - 1]) / (Alphas[after] - Alphas[after - 1]);
        Distances.Insert(after, Maths.Lerp(Distances[after - 1], Distances[after], share));
        Alphas.Insert(after, alpha);
    }
}

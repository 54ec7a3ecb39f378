namespace QuillfenVR;

/// <summary>Where to look for room beside a place: in rings around it, the nearest first.</summary>
public static class Rings
{
    public const int Sides = 16;
    private const int Count = 10;

    /// <summary>The ways there, all level if the first one is.</summary>
    /// <param name="first">The side on which each ring begins.</param>
    /// <param name="nearest">Metres to the first ring.</param>
    /// <param name="apart">Metres between them.</param>
    /// <param name="toBothSides">In turn, and so not far from the first side, instead of all the way round.</param>
    public static IEnumerable<Vector3> Around(Vector3 first, float nearest, float apart, bool toBothSides = false)
    {
        for (int i = 0; i < Sides * Count; i++)
        {
            int side = i % Sides;
            if (toBothSides) side = side % 2 == 0 ? -side / 2 : (side + 1) / 2;
            yield return Quaternion.Euler(0f, 360f * side / Sides, 0f) * first * (nearest + (i / Sides * apart));
        }
    }
}

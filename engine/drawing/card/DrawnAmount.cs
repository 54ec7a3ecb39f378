namespace Tidewick.Engine;

/// <summary>How much the graphics card was asked to draw.</summary>
internal readonly record struct DrawnAmount(int Draws, long Triangles)
{
    public static DrawnAmount operator +(DrawnAmount a, DrawnAmount b) => new(a.Draws + b.Draws, a.Triangles + b.Triangles);
    public static DrawnAmount operator -(DrawnAmount a, DrawnAmount b) => new(a.Draws - b.Draws, a.Triangles - b.Triangles);

    /// <summary>The greater of each.</summary>
    public static DrawnAmount Greater(DrawnAmount a, DrawnAmount b) => new(Math.Max(a.Draws, b.Draws), Math.Max(a.Triangles, b.Triangles));
}

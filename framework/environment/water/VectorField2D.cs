using QuillfenVR;

/// <summary>Directions on a plane, cell by cell, that repeat beyond its edges.</summary>
public class VectorField2D : Asset
{
    [Authored] private int width, height;

    /// <summary>Row by row.</summary>
    [Authored] private Vector2[] vectors = [];

    public int Width => width;
    public int Height => height;
    public Vector2[] Vectors => vectors;

    public Vector2 GetElement2D(int x, int y) => BilinearInterpolation.GetElement2D(x, y, vectors, width, height);

    /// <param name="point">0 to 1 across the field.</param>
    /// <param name="interpolate">Blends the four cells around, instead of taking the nearest lower one.</param>
    public Vector2 GetVector(Vector2 point, bool interpolate) =>
        interpolate ? BilinearInterpolation.GetVector2(vectors, width, height, point) : GetElement2D((int)(point.x * width), (int)(point.y * height));
}

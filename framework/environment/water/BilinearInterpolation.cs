namespace QuillfenVR;

/// <summary>Reads between the cells of a grid that repeats beyond its edges. Points run from 0 to 1 across it.</summary>
public static class BilinearInterpolation
{
    /// <summary>Left of the first column lies a mirror image, without the column itself.</summary>
    public static T GetElement2D<T>(int x, int y, T[] data, int width, int height) => data[Math.Abs(x % width) + (width * Math.Abs(y % height))];

    /// <summary>How far a point is on its way to the next column and row; also gives the cell that it has left.</summary>
    public static Vector2 CalculateT(Vector2 point, Vector2Int dimensions, out Vector2Int topLeft)
    {
        var place = new Vector2(point.x * dimensions.x, point.y * dimensions.y);
        topLeft = new Vector2Int((int)place.x, (int)place.y);
        return new Vector2(place.x - topLeft.x, place.y - topLeft.y);
    }

    /// <summary>Blended, with length 1.</summary>
    public static Vector2 GetVector2(Vector2[] field, int width, int height, Vector2 point)
    {
        var t = CalculateT(point, new(width, height), out var cell);
        return Blerp(At(0, 0), At(1, 0), At(0, 1), At(1, 1), t).Normalized;

        Vector2 At(int right, int down) => GetElement2D(cell.x + right, cell.y + down, field, width, height);
    }

    /// <inheritdoc cref="GetVector2"/>
    public static Vector3 GetVector3(Vector3[] field, int width, int height, Vector2 point)
    {
        var t = CalculateT(point, new(width, height), out var cell);
        return Vector3.LerpUnclamped(Vector3.LerpUnclamped(At(0, 0), At(1, 0), t.x), Vector3.LerpUnclamped(At(0, 1), At(1, 1), t.x), t.y).Normalized;

        Vector3 At(int right, int down) => GetElement2D(cell.x + right, cell.y + down, field, width, height);
    }

    public static Color GetColor(Color[] colors, int width, int height, Vector2 point)
    {
        var t = CalculateT(point, new(width, height), out var cell);
        return Color.LerpUnclamped(Color.LerpUnclamped(At(0, 0), At(1, 0), t.x), Color.LerpUnclamped(At(0, 1), At(1, 1), t.x), t.y);

        Color At(int right, int down) => GetElement2D(cell.x + right, cell.y + down, colors, width, height);
    }

    public static Vector2 Blerp(Vector2 c00, Vector2 c10, Vector2 c01, Vector2 c11, Vector2 t) => Lerp(Lerp(c00, c10, t.x), Lerp(c01, c11, t.x), t.y);
    public static Vector2 Lerp(Vector2 a, Vector2 b, float t) => a + ((b - a) * t);
}

namespace Tidewick.Engine;

/// <summary>Three points of a surface, and where stripes find the triangle: around and along the shape, 0 to 1.</summary>
internal readonly record struct Face(int A, int B, int C, float Around, float Along);

/// <summary>How much a strand of a melted skin has to say at a point, and where along the strand that is.</summary>
internal readonly record struct StrandShare(int Strand, float Along, float Share);

/// <summary>Points and triangles, not yet painted or put in place, seen from outside when their corners run clockwise.</summary>
internal sealed class BareShape
{
    public readonly List<Vector3> Points = [];

    /// <summary>0 to 1 for each point: low to high, or start to end. Two colours blend along it, and bones share it.</summary>
    public readonly List<float> Grades = [];
    public readonly List<Face> Faces = [];

    /// <summary>One for each point when the shape knows them better than its triangles; else empty.</summary>
    public readonly List<Vector3> Normals = [];

    /// <summary>The lines the shape was grown around, for bones to lie on. Empty: straight up the middle.</summary>
    public readonly List<Vector3[]> Strands = [];

    /// <summary>For each point of a melted skin; else empty, and the grade tells the place along the only strand.</summary>
    public readonly List<StrandShare[]> Shares = [];

    public Vector3 Low => Points.Aggregate(Vector3.Min);
    public Vector3 High => Points.Aggregate(Vector3.Max);

    public int Add(Vector3 point, float grade)
    {
        Points.Add(point);
        Grades.Add(grade);
        return Points.Count - 1;
    }

    public void AddQuad(int a, int b, int c, int d, float around = 0, float along = 0)
    {
        Faces.Add(new(a, b, c, around, along));
        Faces.Add(new(a, c, d, around, along));
    }

    /// <summary>Joins equal rings of points, first to last, into a sleeve.</summary>
    /// <param name="places">Where along the shape each ring is, 0 to 1; evenly unless told.</param>
    public void AddSleeve(List<int[]> rings, bool isLoop = false, float[]? places = null)
    {
        int rows = isLoop ? rings.Count : rings.Count - 1, sides = rings[0].Length;
        for (int row = 0; row < rows; row++)
        {
            var (lower, upper) = (rings[row], rings[(row + 1) % rings.Count]);
            float along = places is null ? (row + 0.5f) / rows : (places[row] + places[row + 1]) / 2;
            for (int side = 0; side < sides; side++)
            {
                int next = (side + 1) % sides;
                AddQuad(lower[side], upper[side], upper[next], lower[next], (side + 0.5f) / sides, along);
            }
        }
    }

    /// <summary>Bends along x or z so that the ends curl upwards, or along y so that the top leans towards x.</summary>
    public void Bend(int axis, float degrees)
    {
        if (degrees == 0) return;

        int lift = axis == 1 ? 0 : 1;
        float low = Low[axis], size = High[axis] - low;
        float radius = size / (degrees * Maths.ToRadians), origin = axis == 1 ? low : low + (size / 2);
        for (int i = 0; i < Points.Count; i++)
        {
            var p = Points[i];
            var (sin, cos) = MathF.SinCos((p[axis] - origin) / radius);
            float reach = radius - p[lift];
            p[axis] = origin + (reach * sin);
            p[lift] = radius - (reach * cos);
            Points[i] = p;
        }
    }
}

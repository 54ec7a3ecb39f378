namespace Tidewick.Engine;

/// <summary>Boxes, balls, turned things and slabs.</summary>
internal static class SolidShapes
{
    /// <summary>A box standing on y = 0 with rounded edges. Cuts add rings along its longest side, for bending.</summary>
    public static BareShape Box(Vector3 size, float round, int cuts)
    {
        var surface = new BareShape();
        var half = size / 2;
        float bevel = MathF.Min(round, half.Smallest);
        var inner = half - new Vector3(bevel, bevel, bevel);
        for (int face = 0; face < 6; face++)
        {
            int axis = face / 2, u = (axis + 1) % 3, v = (axis + 2) % 3, first = surface.Points.Count;
            float[] across = Steps(u), up = Steps(v);
            foreach (float a in across)
            {
                foreach (float b in up)
                {
                    var point = new Vector3();
                    point[axis] = face % 2 == 0 ? -half[axis] : half[axis];
                    point[u] = a;
                    point[v] = b;
                    var core = Vector3.Min(Vector3.Max(point, -inner), inner);
                    if ((point - core).LengthSquared > 0) point = core + ((point - core).Normalized * bevel);
                    surface.Add(point + new Vector3(0, half.y, 0), (point.y / size.y) + 0.5f);
                }
            }
            for (int a = first, b = a + up.Length; b < surface.Points.Count; a++, b++)
            {
                if ((b - first + 1) % up.Length == 0) continue;

                if (face % 2 == 0) surface.AddQuad(a, a + 1, b + 1, b);
                else surface.AddQuad(a, b, b + 1, a + 1);
            }
        }
        return surface;

        float[] Steps(int axis)
        {
            var steps = new List<float> { -half[axis], -inner[axis] };
            bool isLongest = size[axis] >= size.Largest;
            for (int i = 1; isLongest && i <= cuts; i++) steps.Add(inner[axis] * ((2f * i / (cuts + 1)) - 1));
            if (inner[axis] > 1e-5f) steps.Add(inner[axis]);
            steps.Add(half[axis]);
            return [.. steps];
        }
    }

    public static BareShape Ball(Vector3 radius, int sides)
    {
        int rows = Math.Max(3, sides / 2);
        var profile = new List<Vector2>();
        for (int i = 0; i <= rows; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.PI * i / rows);
            profile.Add(new(sin, -cos));
        }
        var ball = Turned(profile, sides);
        for (int i = 0; i < ball.Points.Count; i++) ball.Points[i] = Vector3.Scale(ball.Points[i], radius);
        return ball;
    }

    /// <summary>A profile of (distance from the axis, height), upwards on the outside, turned around y. Lobes make petals or ribs.</summary>
    /// <param name="stripes">So many have to fit along the profile, whose length gets a ring wherever one ends.</param>
    public static BareShape Turned(List<Vector2> profile, int sides, float lobes = 0, float depth = 0, float stripes = 0)
    {
        float[]? places = stripes > 0 ? Outline.CutEvenly(profile, stripes) : null;
        float low = profile.Min(p => p.y), height = MathF.Max(1e-5f, profile.Max(p => p.y) - low);
        var surface = new BareShape();
        var rings = new List<int[]>();
        foreach (var p in profile)
        {
            int[] ring = new int[sides];
            for (int i = 0; i < sides; i++)
            {
                float angle = i * MathF.Tau / sides, radius = p.x * (1 + (depth * MathF.Cos(angle * lobes)));
                ring[i] = surface.Add(new(radius * MathF.Cos(angle), p.y, radius * MathF.Sin(angle)), (p.y - low) / height);
            }
            rings.Add(ring);
        }
        surface.AddSleeve(rings, places: places);
        return surface;
    }

    /// <summary>A flat outline of (x, z) points, made thick, with softened rims: as far as its corners leave room for them.</summary>
    public static BareShape Slab(List<Vector2> outline, float height, float round)
    {
        if (Outline.Area(outline) < 0) outline.Reverse();
        var inset = Outline.Inset(outline, round);
        var lid = Outline.Triangulate(inset);
        // In a tight corner a wide rim crosses itself, and the lid would have a hole.
        for (int tries = 0; tries < 5 && !Outline.AreFilling(inset, lid); tries++)
        {
            round /= 2;
            inset = Outline.Inset(outline, round);
            lid = Outline.Triangulate(inset);
        }
        var surface = new BareShape();
        List<int[]> rings = [Ring(inset, 0), Ring(outline, round), Ring(outline, height - round), Ring(inset, height)];
        surface.AddSleeve(rings);
        foreach (var (a, b, c) in lid)
        {
            surface.Faces.Add(new(rings[3][a], rings[3][c], rings[3][b], 0, 1));
            surface.Faces.Add(new(rings[0][a], rings[0][b], rings[0][c], 0, 0));
        }
        return surface;

        int[] Ring(List<Vector2> line, float y) => [.. line.Select(p => surface.Add(new(p.x, y, p.y), y / height))];
    }
}

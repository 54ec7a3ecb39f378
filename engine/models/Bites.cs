namespace Tidewick.Engine;

/// <summary>Takes round bites out of a solid shape: what is left of its skin, and what shows where it was cut.</summary>
internal sealed class Bites
{
    private const float FinestEdge = 0.22f; // of a bite's radius
    private const int CutSides = 28, Halvings = 12;

    private readonly BareShape solid;
    private readonly Ball[] balls;

    // Its triangles with the box around each.
    private readonly (Vector3 A, Vector3 B, Vector3 C, Vector3 Low, Vector3 High)[] shadows;

    private Bites(BareShape solid, Ball[] balls)
    {
        (this.solid, this.balls) = (solid, balls);
        shadows = [.. solid.Faces.Select(f =>
        {
            Vector3 a = Flat(solid.Points[f.A]), b = Flat(solid.Points[f.B]), c = Flat(solid.Points[f.C]);
            return (a, b, c, Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        })];
    }

    public readonly record struct Ball(Vector3 At, float Radius)
    {
        public float Depth(Vector3 p) => Radius - (p - At).Length;
    }

    /// <returns>Null for the cut when no bite reaches the shape.</returns>
    public static (BareShape Skin, BareShape? Cut) Take(BareShape solid, Ball[] balls)
    {
        balls = [.. balls.Where(b => (Vector3.Min(Vector3.Max(b.At, solid.Low), solid.High) - b.At).Length < b.Radius)];
        if (balls.Length == 0) return (solid, null);

        var bites = new Bites(solid, balls);
        var skin = Clip(bites.Refined(), p => balls.All(b => b.Depth(p) < 0));
        var cut = new BareShape();
        foreach (var ball in balls) bites.AddCut(cut, ball);
        return (skin, cut);
    }

    /// <summary>The shape with short edges near the bites, so that they come out round. An edge is halved or not whatever triangle it belongs to.</summary>
    private BareShape Refined()
    {
        var shape = Copy(solid);
        for (bool isDone = false; !isDone;)
        {
            isDone = true;
            var halves = new Dictionary<(int, int), int>();
            Face[] faces = [.. shape.Faces];
            shape.Faces.Clear();
            foreach (var face in faces)
            {
                int[] corners = [face.A, face.B, face.C];
                int[] middles = [Halve(face.A, face.B), Halve(face.B, face.C), Halve(face.C, face.A)];
                // Counted from an edge that is halved and follows one that is not, there are few cases.
                int first = Math.Max(0, Enumerable.Range(0, 3).FirstOrDefault(i => middles[i] >= 0 && middles[(i + 2) % 3] < 0, -1));
                int a = corners[first], b = corners[(first + 1) % 3], c = corners[(first + 2) % 3];
                int ab = middles[first], bc = middles[(first + 1) % 3], ca = middles[(first + 2) % 3];
                if (ab < 0) Add(a, b, c);
                else if (bc < 0)
                {
                    Add(a, ab, c);
                    Add(ab, b, c);
                }
                else
                {
                    Add(ab, b, bc);
                    Add(ab, bc, ca < 0 ? c : ca);
                    Add(a, ab, ca < 0 ? c : ca);
                    if (ca >= 0) Add(ca, bc, c);
                }
                void Add(int p, int q, int r) => shape.Faces.Add(face with { A = p, B = q, C = r });
            }

            int Halve(int p, int q)
            {
                var (a, b) = (shape.Points[p], shape.Points[q]);
                var middle = (a + b) / 2;
                float length = (a - b).Length;
                if (!balls.Any(ball => length > ball.Radius * FinestEdge && MathF.Abs(ball.Depth(middle)) < length)) return -1;

                isDone = false;
                var edge = p < q ? (p, q) : (q, p);
                return halves.TryGetValue(edge, out int known) ? known : halves[edge] = Between(shape, edge.Item1, edge.Item2, 0.5f);
            }
        }
        return shape;
    }

    /// <summary>The part of a ball that lies in the solid and in no other ball, seen from within the ball.</summary>
    private void AddCut(BareShape cut, Ball ball)
    {
        var round = SolidShapes.Ball(Vector3.One * ball.Radius, CutSides);
        for (int i = 0; i < round.Points.Count; i++) round.Points[i] += ball.At;
        var part = Clip(round, p => IsInSolid(p) && balls.All(b => b == ball || b.Depth(p) < 0));
        int first = cut.Points.Count;
        for (int i = 0; i < part.Points.Count; i++) cut.Add(ball.At + ((part.Points[i] - ball.At).Normalized * ball.Radius), part.Grades[i]);
        foreach (var face in part.Faces) cut.Faces.Add(face with { A = first + face.A, B = first + face.C, C = first + face.B });
    }

    /// <summary>Counts how often a nearly upright line from the point leaves the skin, less how often it enters.</summary>
    private bool IsInSolid(Vector3 p)
    {
        int leaves = 0;
        var point = Flat(p);
        foreach (var (a, b, c, low, high) in shadows)
        {
            if (point.x < low.x || point.x > high.x || point.z < low.z || point.z > high.z || p.y > high.y) continue;

            float ab = Side(a, b, point), bc = Side(b, c, point), ca = Side(c, a, point);
            if ((ab < 0 || bc < 0 || ca < 0) && (ab > 0 || bc > 0 || ca > 0)) continue;

            float area = ab + bc + ca;
            if (area != 0 && ((a.y * bc) + (b.y * ca) + (c.y * ab)) / area > p.y) leaves += MathF.Sign(area);
        }
        return leaves != 0;

        static float Side(Vector3 from, Vector3 to, Vector3 at) => ((to.x - from.x) * (at.z - from.z)) - ((to.z - from.z) * (at.x - from.x));
    }

    /// <summary>Along lines that lean a little, so that they don't run through edges, which are upright more often than not.</summary>
    private static Vector3 Flat(Vector3 p) => new(p.x - (0.0131f * p.y), p.y, p.z - (0.0173f * p.y));

    /// <summary>What of a shape lies where it may; triangles on the border are cut.</summary>
    private static BareShape Clip(BareShape shape, Func<Vector3, bool> keeps)
    {
        var clipped = Copy(shape);
        clipped.Faces.Clear();
        bool[] isKept = [.. shape.Points.Select(keeps)];
        var borders = new Dictionary<(int, int), int>();
        foreach (var face in shape.Faces)
        {
            int[] corners = [face.A, face.B, face.C];
            var rest = new List<int>(4);
            for (int i = 0; i < 3; i++)
            {
                int from = corners[i], to = corners[(i + 1) % 3];
                if (isKept[from]) rest.Add(from);
                if (isKept[from] != isKept[to]) rest.Add(isKept[from] ? Border(from, to) : Border(to, from));
            }
            for (int i = 2; i < rest.Count; i++) clipped.Faces.Add(face with { A = rest[0], B = rest[i - 1], C = rest[i] });
        }
        return clipped;

        int Border(int kept, int lost)
        {
            if (borders.TryGetValue((kept, lost), out int known)) return known;

            float low = 0, high = 1;
            for (int i = 0; i < Halvings; i++)
            {
                float middle = (low + high) / 2;
                if (keeps(Vector3.Lerp(shape.Points[kept], shape.Points[lost], middle))) low = middle;
                else high = middle;
            }
            return borders[(kept, lost)] = Between(clipped, kept, lost, low);
        }
    }

    private static int Between(BareShape shape, int a, int b, float share)
    {
        if (shape.Normals.Count > 0) shape.Normals.Add(Vector3.Lerp(shape.Normals[a], shape.Normals[b], share).Normalized);
        if (shape.Shares.Count > 0) shape.Shares.Add(shape.Shares[share < 0.5f ? a : b]);
        return shape.Add(Vector3.Lerp(shape.Points[a], shape.Points[b], share), Maths.Lerp(shape.Grades[a], shape.Grades[b], share));
    }

    private static BareShape Copy(BareShape shape)
    {
        var copy = new BareShape();
        copy.Points.AddRange(shape.Points);
        copy.Grades.AddRange(shape.Grades);
        copy.Faces.AddRange(shape.Faces);
        copy.Normals.AddRange(shape.Normals);
        copy.Strands.AddRange(shape.Strands);
        copy.Shares.AddRange(shape.Shares);
        return copy;
    }
}

using System.Collections;
using System.Runtime.CompilerServices;
using QuillfenVR.SceneManagement;

/// <summary>The land of the whole island: fine around the place that shows it, coarse far away. The water stands at the height of its object.</summary>
/// <remarks>What is inside stands on the ground: its height counts from there. Metres east and north of its object.</remarks>
public class Island : Component
{
    private const float Reach = 320f;
    private const float Beach = 7f, Deepest = -8f;
    private const int Pieces = 3; // each way

    // As light, since land is blended.
    private static readonly Vector3 WetSand = new(0.6f, 0.42f, 0.24f), Sand = new(0.9f, 0.7f, 0.42f), Rock = new(0.62f, 0.36f, 0.2f);
    private static readonly Vector3 Meadow = new(0.27f, 0.5f, 0.12f), Sunny = new(0.45f, 0.62f, 0.15f), Wood = new(0.07f, 0.25f, 0.11f), Dry = new(0.31f, 0.45f, 0.13f);

    /// <summary>The line between land and water, all around; its corners are rounded.</summary>
    [Authored] private Vector2[] coast = [];
    [Authored] private Rise[] hills = [];

    /// <summary>Level ground, for places to stand on.</summary>
    [Authored] private Rise[] floors = [];

    /// <summary>Where the ground is dark with trees.</summary>
    [Authored] private Rise[] woods = [];

    /// <summary>Paths and rivers, painted on the ground.</summary>
    [Authored] private Way[] ways = [];

    /// <summary>How many lines the land is made of, each way, and how far the middle ones would reach: half a metre apart, the outermost 12.</summary>
    [Authored] private int lines = 161;
    [Authored] private float fine = 42f;

    /// <summary>Metres around the place within which things can lie on the ground; 0 for none.</summary>
    [Authored] private float walked;

    /// <summary>The middle of that ground, where it isn't the place itself.</summary>
    [Authored] private Vector2? walkedAround;

    /// <summary>Metres around the place that has ground of its own; 0 for none.</summary>
    [Authored] private float cleared;

    /// <summary>The pieces of what things lie on.</summary>
    private readonly MeshCollider[] ground = new MeshCollider[Pieces * Pieces];
    private Shoreline shore;
    private Vector3[] wayColors;
    private Vector3 viewer;

    protected override void OnCreated()
    {
        shore = new(Round(Round(coast)));
        wayColors = [.. ways.Select(static w => w.Color.Linear).Select(static c => new Vector3(c.r, c.g, c.b))];
        viewer = Transform.ToLocalPoint(Vector3.Zero);
        Get<MeshRenderer>().Mesh = KeptMeshes.Get(this, () => Paint(Shape((0, lines - 1), (0, lines - 1))));
        Settle(Transform);
    }

    protected override void OnEnabled()
    {
        if (walked <= 0f) return;

        if (walkedAround is null) MultiSceneController.Prepare(LayGround());
        else Start(LayGround()); // little happens there, and it has time
    }

    protected override void OnDisabled()
    {
        foreach (var piece in ground)
            if (piece != null) piece.Enabled = false;
    }

    /// <summary>Things lie on the very land that one sees. It comes piece by piece: the solver takes a while for so many triangles.</summary>
    private IEnumerator LayGround()
    {
        var middle = walkedAround ?? new(viewer.x, viewer.z);
        for (int i = 0; i < ground.Length; i++)
        {
            if (ground[i] == null)
            {
                ground[i] = SceneObject.Add<MeshCollider>();
                ground[i].IsGround = true;
                ground[i].Mesh = Shape(Piece(i % Pieces, middle.x - viewer.x), Piece(i / Pieces, middle.y - viewer.z));
            }
            ground[i].Enabled = true;
            yield return null;
        }
    }

    /// <summary>The first and last line of a piece of the ground that is walked, one way.</summary>
    private (int First, int Last) Piece(int number, float middle)
    {
        int first = LineBefore(middle - walked), last = LineBefore(middle + walked) + 1;
        return (first + ((last - first) * number / Pieces), first + ((last - first) * (number + 1) / Pieces));
    }

    /// <summary>Where a line of the land lies, from the viewer: the farther out, the wider the fields.</summary>
    private float Line(int i)
    {
        float t = (i * 2f / (lines - 1)) - 1f;
        return (fine * t) + (Reach * t * t * t);
    }

    private int LineBefore(float place)
    {
        int before = 0, after = lines - 1;
        while (after - before > 1)
        {
            int middle = (before + after) / 2;
            if (Line(middle) <= place) before = middle;
            else after = middle;
        }
        return before;
    }

    /// <summary>Puts all that is inside on the ground, or on the water. Groups stand at the origin, and are looked into.</summary>
    private void Settle(Transform group)
    {
        foreach (var child in group.Children)
        {
            var at = child.LocalPosition;
            if (at == Vector3.Zero)
            {
                Settle(child);
                continue;
            }
            child.LocalPosition = new Vector3(at.x, at.y + MathF.Max(0f, DrawnHeightAt(at.x, at.z)), at.z);
            if (child.SceneObject.Get<LiesOnSlope>() is null) continue;

            const float reach = 0.8f;
            var facing = Facing(
                reach,
                DrawnHeightAt(at.x + reach, at.z) - DrawnHeightAt(at.x - reach, at.z),
                DrawnHeightAt(at.x, at.z + reach) - DrawnHeightAt(at.x, at.z - reach));
            child.LocalRotation = Quaternion.FromTo(Vector3.Up, facing) * child.LocalRotation;
        }
    }

    /// <summary>The height of the land as one sees it: on its wide fields far from the viewer, things would else hover or sink.</summary>
    private float DrawnHeightAt(float x, float z)
    {
        var (west, east, right) = FieldAt(x - viewer.x);
        var (south, north, up) = FieldAt(z - viewer.z);
        // Each field is two triangles, which meet from its south-west to its north-east.
        float first = HeightAt(viewer.x + west, viewer.z + south), last = HeightAt(viewer.x + east, viewer.z + north);
        bool isNorthern = up > right;
        float corner = isNorthern ? HeightAt(viewer.x + west, viewer.z + north) : HeightAt(viewer.x + east, viewer.z + south);
        return first + ((corner - first) * MathF.Max(up, right)) + ((last - corner) * MathF.Min(up, right));
    }

    /// <summary>The two lines between which a place lies, and its share of the way from the first to the second.</summary>
    private (float From, float To, float Share) FieldAt(float place)
    {
        int before = LineBefore(place);
        var (from, to) = (Line(before), Line(before + 1));
        return (from, to, Math.Clamp((place - from) / (to - from), 0f, 1f));
    }

    /// <summary>Metres above the water, below zero where there is some.</summary>
    public float HeightAt(float x, float z)
    {
        var at = new Vector2(x, z);
        float inland = shore.Inland(at);
        float ground = inland < 0f ? MathF.Max(Deepest, inland * (0.2f - (0.01f * inland)))
            : MathF.Min((inland * 0.12f) + (MathF.Max(0f, inland - Beach) * 0.1f), 2.6f + (0.4f * MathF.Sin(x * 0.11f)) - (0.4f * MathF.Sin(z * 0.09f)));
        float dry = Maths.SmoothStep(0f, 1f, inland / 14f);
        foreach (var hill in hills)
        {
            float near = hill.Nearness(at);
            ground += hill.Height * near * near * (3f - (2f * near)) * dry;
        }
        foreach (var floor in floors) ground = Maths.Lerp(ground, floor.Height, Maths.SmoothStep(0f, 1f, floor.Nearness(at) * floor.Edge));
        foreach (var way in ways)
            if (way.Bed > 0f && way.Bed < ground)
                ground = Maths.Lerp(ground, way.Bed, Maths.SmoothStep(0f, 1f, (way.Width + 0.3f - way.DistanceTo(at)) / 0.9f));
        return ground;
    }

    /// <summary>Which way the ground looks: its height is 1 where it is level, and 0 at a wall.
    /// From the ground itself: seen from afar, a slope is as rocky as it is there, however coarse its mesh.</summary>
    public Vector3 FacingAt(float x, float z)
    {
        const float reach = 1.5f; // the bank of a river is no rock yet
        return Facing(reach, HeightAt(x + reach, z) - HeightAt(x - reach, z), HeightAt(x, z + reach) - HeightAt(x, z - reach));
    }

    private static Vector3 Facing(float reach, float east, float north) => new Vector3(-east, 2f * reach, -north).Normalized;

    /// <summary>Where something so wide stands without a gap below it.</summary>
    public float FootingAt(float x, float z, float radius) =>
        MathF.Min(MathF.Min(DrawnHeightAt(x - radius, z), DrawnHeightAt(x + radius, z)), MathF.Min(DrawnHeightAt(x, z - radius), DrawnHeightAt(x, z + radius)));

    /// <summary>Whether a path or a river runs so near.</summary>
    public bool IsOnWay(float x, float z, float margin) => ways.Any(w => w.DistanceTo(new(x, z)) < w.Width + margin);

    /// <summary>Whether a river runs so near.</summary>
    public bool IsByWater(float x, float z, float margin) => ways.Any(w => w.Bed > 0f && w.DistanceTo(new(x, z)) < w.Width + margin);

    private static float SquaredGap(Vector2 at, Vector2 from, Vector2 to)
    {
        var (way, there) = (to - from, at - from);
        var gap = there - (way * Math.Clamp(Vector2.Dot(there, way) / Vector2.Dot(way, way), 0f, 1f));
        return Vector2.Dot(gap, gap);
    }

    /// <summary>Cuts all corners of a closed line.</summary>
    private static Vector2[] Round(Vector2[] line)
    {
        var round = new Vector2[line.Length * 2];
        for (int i = 0; i < line.Length; i++)
        {
            var (from, to) = (line[i], line[(i + 1) % line.Length]);
            (round[2 * i], round[(2 * i) + 1]) = (Vector2.Lerp(from, to, 0.25f), Vector2.Lerp(from, to, 0.75f));
        }
        return round;
    }

    /// <summary>The land between some lines.</summary>
    private Mesh Shape((int First, int Last) columns, (int First, int Last) rows)
    {
        int width = columns.Last - columns.First + 1;
        var corners = new Vector3[width * (rows.Last - rows.First + 1)];
        Parallel.For(0, corners.Length, i =>
        {
            float x = viewer.x + Line(columns.First + (i % width)), z = viewer.z + Line(rows.First + (i / width));
            float near = cleared > 0f ? 1f - (Vector2.Distance(new(x, z), new(viewer.x, viewer.z)) / cleared) : 0f;
            corners[i] = new Vector3(x, Maths.Lerp(HeightAt(x, z), Deepest, near * 4f), z);
        });

        // Nobody sees the bottom of the deep sea.
        var quads = new List<int>();
        for (int i = width; i < corners.Length; i++)
        {
            if (i % width == 0) continue;

            var (a, b, c, d) = (i - width - 1, i - 1, i, i - width);
            if (corners[a].y > Deepest || corners[b].y > Deepest || corners[c].y > Deepest || corners[d].y > Deepest) quads.AddRange([a, b, c, d]);
        }
        var land = new Mesh("Island") { Positions = corners };
        land.SetQuads(quads.ToArray());
        return land;
    }

    private Mesh Paint(Mesh land)
    {
        land.ComputeNormals();
        var colors = new Color[land.VertexCount];
        var finishes = new Finish[land.VertexCount];
        Vector3[] corners = [.. land.Positions];
        Parallel.For(0, colors.Length, i =>
        {
            colors[i] = ColorAt(corners[i]);
            finishes[i] = new Finish(corners[i].y < 0.2f ? 0.35f : 0.02f);
        });
        land.Colors = colors;
        land.Finishes = finishes;
        return land;
    }

    /// <summary>How the ground is painted, for what lies on it and goes over into it.</summary>
    public Color ColorAt(float x, float z) => ColorAt(new(x, HeightAt(x, z), z));

    private Color ColorAt(Vector3 corner)
    {
        var (x, height, z) = corner;
        float patches = 0.5f + (0.25f * (MathF.Sin((0.07f * x) + (2f * MathF.Sin(0.05f * z))) + MathF.Sin((0.09f * z) - (1.5f * MathF.Sin(0.04f * x)))));
        var green = Vector3.Lerp(Meadow, Sunny, patches);
        foreach (var wood in woods) green = Vector3.Lerp(green, Wood, Maths.SmoothStep(0f, 1f, wood.Nearness(new Vector2(x, z)) * 2.5f) * 0.75f);
        var paint = Vector3.Lerp(Vector3.Lerp(WetSand, Sand, (height - 0.02f) / 0.3f), green, Maths.SmoothStep(0f, 1f, (height - 1.1f) / 0.4f));
        // Grass dries on a slope, and doesn't hold on a cliff.
        float level = FacingAt(x, z).y;
        paint = Vector3.Lerp(paint, Dry, Maths.SmoothStep(0f, 1f, (0.78f - level) / 0.15f));
        paint = Vector3.Lerp(paint, Rock, Maths.SmoothStep(0f, 1f, (0.52f - level) / 0.1f));
        // Far away a narrow way is wider than it is, or it would fall through the mesh; and fainter, since it covers more.
        var at = new Vector2(x, z);
        float least = 0.025f * Vector2.Distance(at, new Vector2(viewer.x, viewer.z));
        for (int w = 0; w < ways.Length && height > 0f; w++)
        {
            float width = MathF.Max(ways[w].Width, least);
            paint = Vector3.Lerp(paint, wayColors[w], 0.85f * MathF.Sqrt(ways[w].Width / width) * Maths.SmoothStep(0f, 1f, width + 0.6f - ways[w].DistanceTo(at)));
        }
        return new Color(paint.x, paint.y, paint.z).Gamma;
    }

    /// <summary>A round piece of land.</summary>
    public class Rise
    {
        [Authored] private Vector2 at;
        [Authored] private float reach = 10f, height;

        /// <summary>1 slopes from the middle on; more is steeper, and leaves more of it level.</summary>
        [Authored] private float edge = 3f;

        public float Height => height;
        public float Edge => edge;

        /// <summary>1 in its middle, 0 from its edge on.</summary>
        public float Nearness(Vector2 point) => MathF.Max(0f, 1f - (Vector2.Distance(at, point) / reach));
    }

    /// <summary>A line on the ground.</summary>
    public class Way
    {
        [Authored] private Vector2[] along = [];
        [Authored] private float width = 1f;

        /// <summary>Height of the ground in its middle, where it is dug; 0 where it is only painted.</summary>
        [Authored] private float bed;
        [Authored] private Color color = new(0.95f, 0.84f, 0.62f);

        /// <summary>Metres to each side.</summary>
        public float Width => width;
        public float Bed => bed;
        public Color Color => color;

        // Compiled when first called, and not ahead: only then does the vectors' arithmetic melt into it.
        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public float DistanceTo(Vector2 point)
        {
            float least = float.MaxValue;
            for (int i = 1; i < along.Length; i++) least = MathF.Min(least, SquaredGap(point, along[i - 1], along[i]));
            return MathF.Sqrt(least);
        }
    }
}

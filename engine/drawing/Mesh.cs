using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>How a surface takes the light at one corner: 0 to 1 each.</summary>
public struct Finish(float gloss, float glow = 0, float thin = 0)
{
    /// <summary>0 is cloth or sand, 1 is glazed.</summary>
    public float gloss = gloss;

    /// <summary>Shines by itself.</summary>
    public float glow = glow;

    /// <summary>The sun comes through from behind, as in cloth and leaves.</summary>
    public float thin = thin;

    /// <summary>What a mesh has that says nothing of it.</summary>
    public static Finish Plain => new(0.25f);
}

/// <summary>Up to four bones that pull on a corner, by their places in the skeleton. The weights sum up to 1.</summary>
public struct BoneWeight
{
    public int bone0, bone1, bone2, bone3;
    public float weight0, weight1, weight2, weight3;
}

/// <summary>Offsets that move a mesh towards another shape, one for each corner.</summary>
public sealed class BlendShape(string name, Vector3[] positions, Vector3[]? normals = null)
{
    public string Name { get; } = name;
    public Vector3[] Positions { get; } = positions;
    public Vector3[]? Normals { get; } = normals;
}

/// <summary>Triangles, and all that their corners carry. A triangle's front is where its corners run clockwise.</summary>
/// <remarks>
/// Everything lies in plain arrays, also with no window open; the card gets its copy at the first draw, and what can be read
/// again needs its arrays no more once its place is left.
/// Streams are copied in when they are set, so the caller may reuse its arrays: new corners in every frame make no garbage.
/// </remarks>
public sealed class Mesh : Asset
{
    /// <summary>Those whose corners were read, and can be once more.</summary>
    private static readonly ConditionalWeakTable<Mesh, Streams> ReadOnes = [];

    private readonly Lock readGate = new();
    private readonly Func<Mesh?>? read;
    private volatile Streams? streams; // null until somebody asks
    private Lazy<Bounds?>? keptBounds;
    private int versionAsRead = -1, knownParts;
    private Bounds bounds;
    private Footprint? foot;
    private bool areBoundsFixed, areBoundsStale = true;

    public Mesh(string name = "") => (Name, streams) = (name, new());

    /// <summary>One that is made when somebody first asks for its corners.</summary>
    /// <param name="bounds">The box around them, where it can be known before.</param>
    public Mesh(string name, Func<Mesh?> read, Lazy<Bounds?>? bounds = null) => (Name, this.read, keptBounds) = (name, read, bounds);

    private Streams All => streams ?? Read();

    private List<Vector3> positions => All.Positions;
    private List<Vector3> normals => All.Normals;
    private List<Color> colors => All.Colors;
    private List<Finish> finishes => All.Finishes;
    private List<Vector2> uv => All.Uv;
    private List<Vector2> uv2 => All.Uv2;
    private List<BoneWeight> boneWeights => All.BoneWeights;
    private List<SubMesh> subMeshes => All.SubMeshes;

    public int VertexCount => positions.Count;

    public ReadOnlySpan<Vector3> Positions
    {
        get => CollectionsMarshal.AsSpan(positions);
        set
        {
            Fill(positions, value);
            ShapeVersion++;
            areBoundsStale = true;
        }
    }

    public ReadOnlySpan<Vector3> Normals
    {
        get => CollectionsMarshal.AsSpan(normals);
        set
        {
            Fill(normals, value);
            ShapeVersion++;
        }
    }

    /// <summary>Colour as painted. Alpha is the baked shade of solid things (1 = open to the sky), the opacity of others.</summary>
    public ReadOnlySpan<Color> Colors
    {
        get => CollectionsMarshal.AsSpan(colors);
        set
        {
            Fill(colors, value);
            SurfaceVersion++;
        }
    }

    public ReadOnlySpan<Finish> Finishes
    {
        get => CollectionsMarshal.AsSpan(finishes);
        set
        {
            Fill(finishes, value);
            SurfaceVersion++;
        }
    }

    /// <summary>Place on the texture; (0, 0) is its lower left corner.</summary>
    public ReadOnlySpan<Vector2> Uv
    {
        get => CollectionsMarshal.AsSpan(uv);
        set
        {
            Fill(uv, value);
            SurfaceVersion++;
        }
    }

    /// <summary>Two more numbers for shaders that want them.</summary>
    public ReadOnlySpan<Vector2> Uv2
    {
        get => CollectionsMarshal.AsSpan(uv2);
        set
        {
            Fill(uv2, value);
            SurfaceVersion++;
        }
    }

    public ReadOnlySpan<BoneWeight> BoneWeights
    {
        get => CollectionsMarshal.AsSpan(boneWeights);
        set => Fill(boneWeights, value);
    }

    /// <summary>Names and rest poses of the bones, for a mesh that comes with a skeleton.</summary>
    public Bone[] Bones
    {
        get => All.Bones;
        private set => All.Bones = value;
    }

    /// <summary>Gives the mesh a skeleton, and the bind poses that go with it.</summary>
    public void SetBones(Bone[] bones)
    {
        Bones = bones;
        BindPoses = [.. bones.Select(b => Matrix4x4.PositionRotationScale(b.Position, b.Rotation, Vector3.One).Inverse)];
    }

    /// <summary>For each bone, the map from the mesh to the bone at rest.</summary>
    public Matrix4x4[] BindPoses
    {
        get => All.BindPoses;
        set => All.BindPoses = value;
    }

    public List<BlendShape> BlendShapes => All.BlendShapes;

    /// <summary>Each part can wear a material of its own. Fewer parts drop the last ones' triangles.</summary>
    public int SubMeshCount
    {
        get => streams is null && knownParts > 0 ? knownParts : subMeshes.Count;
        set
        {
            while (subMeshes.Count < value) subMeshes.Add(new());
            while (subMeshes.Count > Math.Max(value, 1)) subMeshes.RemoveAt(subMeshes.Count - 1);
            IndexVersion++;
        }
    }

    /// <summary>The box around all corners, in the mesh's own space. Fixed once it is set.</summary>
    public Bounds Bounds
    {
        get
        {
            if (areBoundsStale && !areBoundsFixed) bounds = keptBounds?.Value ?? Bounds.Around(Positions);
            areBoundsStale = false;
            return bounds;
        }
        set
        {
            bounds = value;
            areBoundsFixed = true;
        }
    }

    /// <summary>What it stands on. Worked out once: things that change shape keep their foot.</summary>
    internal Footprint Foot => foot ??= Footprint.Of(this);

    /// <summary>Small and flat, and seldom changed: neighbours in the drawing order can share a draw with it.</summary>
    internal bool CanBeJoined { get; set; }

    // What has changed since the card's copy was made: corners' places, their looks, or the triangles.
    internal int ShapeVersion { get; private set; }
    internal int SurfaceVersion { get; private set; }
    internal int IndexVersion { get; private set; }
    private int Version => ShapeVersion + SurfaceVersion + IndexVersion;

    /// <summary>The copy on the graphics card.</summary>
    internal CardMesh? CardCopy { get; set; }

    /// <summary>Whether a ray meets a triangle, from whichever side; all in the mesh's own space.</summary>
    public bool IsMetBy(Ray ray, out float distance)
    {
        distance = float.PositiveInfinity;
        if (!Bounds.Intersects(ray, out _)) return false;

        var corners = Positions;
        for (int part = 0; part < subMeshes.Count; part++)
        {
            var triangles = Triangles(part);
            for (int i = 0; i + 2 < triangles.Length; i += 3)
            {
                var (a, b, c) = (corners[triangles[i]], corners[triangles[i + 1]], corners[triangles[i + 2]]);
                var (ab, ac, fromA) = (b - a, c - a, ray.origin - a);
                var across = Vector3.Cross(ray.direction, ac);
                float turned = Vector3.Dot(ab, across);
                if (turned == 0f) continue;

                var along = Vector3.Cross(fromA, ab);
                float u = Vector3.Dot(fromA, across) / turned, v = Vector3.Dot(ray.direction, along) / turned, t = Vector3.Dot(ac, along) / turned;
                if (u >= 0f && v >= 0f && u + v <= 1f && t > 0f) distance = MathF.Min(distance, t);
            }
        }
        return distance < float.PositiveInfinity;
    }

    /// <summary>Three numbers of corners for each triangle.</summary>
    public ReadOnlySpan<int> Triangles(int subMesh = 0) => CollectionsMarshal.AsSpan(subMeshes[subMesh].Indices);

    public void SetTriangles(ReadOnlySpan<int> corners, int subMesh = 0)
    {
        if (subMesh >= SubMeshCount) SubMeshCount = subMesh + 1;
        Fill(subMeshes[subMesh].Indices, corners);
        IndexVersion++;
    }

    /// <summary>Takes four numbers of corners for each quad, and splits it in two triangles.</summary>
    public void SetQuads(ReadOnlySpan<int> corners, int subMesh = 0)
    {
        if (subMesh >= SubMeshCount) SubMeshCount = subMesh + 1;
        var indices = subMeshes[subMesh].Indices;
        indices.Clear();
        for (int i = 0; i + 3 < corners.Length; i += 4)
        {
            indices.Add(corners[i]);
            indices.Add(corners[i + 1]);
            indices.Add(corners[i + 2]);
            indices.Add(corners[i]);
            indices.Add(corners[i + 2]);
            indices.Add(corners[i + 3]);
        }
        IndexVersion++;
    }

    /// <summary>Gives back bounds that were fixed: they follow the corners again.</summary>
    public void ComputeBounds()
    {
        areBoundsFixed = false;
        areBoundsStale = true;
    }

    /// <summary>Normals from the triangles, smooth where they share a corner.</summary>
    public void ComputeNormals()
    {
        CollectionsMarshal.SetCount(normals, positions.Count);
        var sums = CollectionsMarshal.AsSpan(normals);
        sums.Clear();
        foreach (var part in subMeshes)
        {
            var indices = part.Indices;
            for (int i = 0; i + 2 < indices.Count; i += 3)
            {
                int a = indices[i], b = indices[i + 1], c = indices[i + 2];
                // Its length is twice the triangle's area, so that large ones count for more.
                var normal = Vector3.Cross(positions[b] - positions[a], positions[c] - positions[a]);
                sums[a] += normal;
                sums[b] += normal;
                sums[c] += normal;
            }
        }
        foreach (ref var normal in sums) normal = normal.Normalized;
        ShapeVersion++;
    }

    /// <summary>Drops corners and triangles; fixed bounds stay.</summary>
    public void Clear()
    {
        positions.Clear();
        normals.Clear();
        colors.Clear();
        finishes.Clear();
        uv.Clear();
        uv2.Clear();
        boneWeights.Clear();
        Bones = [];
        BindPoses = [];
        BlendShapes.Clear();
        foreach (var part in subMeshes) part.Indices.Clear();
        SubMeshCount = 1;
        areBoundsStale = true;
        ShapeVersion++;
        SurfaceVersion++;
    }

    public Mesh Copy()
    {
        var copy = new Mesh(Name);
        copy.Append(this, Matrix4x4.Identity, keepParts: true);
        copy.Bones = Bones;
        copy.BindPoses = [.. BindPoses];
        copy.BlendShapes.AddRange(BlendShapes);
        if (areBoundsFixed) copy.Bounds = bounds;
        return copy;
    }

    /// <summary>One with corners of its own to move, on the very surface of this one.</summary>
    internal Mesh CopyToMove() =>
        new(Name) { streams = new() { Colors = colors, Finishes = finishes, Uv = uv, Uv2 = uv2, SubMeshes = subMeshes }, Positions = Positions, Normals = Normals };

    /// <summary>Adds another mesh's corners and triangles, moved by a matrix: to the first part, or part by part.</summary>
    /// <remarks>A mesh that lacks a stream which the other has gets neutral values for it.</remarks>
    public void Append(Mesh other, in Matrix4x4 place, bool keepParts = false)
    {
        var points = other.positions;
        int first = positions.Count, count = points.Count;
        bool isMirrored = place.Determinant < 0;
        CollectionsMarshal.SetCount(positions, first + count);
        var placed = CollectionsMarshal.AsSpan(positions)[first..];
        for (int i = 0; i < count; i++) placed[i] = place.Point(points[i]);

        Join(normals, other.normals, Vector3.Up);
        if (place != Matrix4x4.Identity)
        {
            // Uneven scales tilt a surface the other way than its points.
            var turn = (Matrix4x4)System.Numerics.Matrix4x4.Transpose(place.Inverse);
            foreach (ref var normal in CollectionsMarshal.AsSpan(normals)[Math.Min(first, normals.Count)..]) normal = turn.Vector(normal).Normalized;
        }
        Join(colors, other.colors, Color.White);
        Join(finishes, other.finishes, Finish.Plain);
        Join(uv, other.uv, default);
        Join(uv2, other.uv2, default);
        Join(boneWeights, other.boneWeights, default);

        for (int part = 0; part < other.SubMeshCount; part++)
        {
            int into = keepParts ? part : 0;
            if (into >= SubMeshCount) SubMeshCount = into + 1;
            var from = CollectionsMarshal.AsSpan(other.subMeshes[part].Indices);
            from = from[..(from.Length / 3 * 3)];
            var indices = subMeshes[into].Indices;
            int start = indices.Count;
            CollectionsMarshal.SetCount(indices, start + from.Length);
            var to = CollectionsMarshal.AsSpan(indices)[start..];
            for (int i = 0; i < to.Length; i += 3)
            {
                to[i] = first + from[i];
                to[i + 1] = first + from[isMirrored ? i + 2 : i + 1];
                to[i + 2] = first + from[isMirrored ? i + 1 : i + 2];
            }
        }
        areBoundsStale = true;
        ShapeVersion++;
        SurfaceVersion++;
        IndexVersion++;

        void Join<T>(List<T> mine, List<T> others, T neutral)
        {
            if (mine.Count == 0 && others.Count == 0) return;

            while (mine.Count < first) mine.Add(neutral);
            mine.AddRange(others);
            while (mine.Count < first + count) mine.Add(neutral);
        }
    }

    /// <summary>A level ground of square fields.</summary>
    /// <param name="lines">How many run each way.</param>
    /// <param name="place">Where a line lies, for -1 to 1 from the first to the last.</param>
    public static Mesh Grid(string name, int lines, Func<float, float> place)
    {
        var corners = new Vector3[lines * lines];
        var quads = new List<int>();
        for (int i = 0; i < corners.Length; i++)
        {
            int column = i % lines, row = i / lines;
            corners[i] = new Vector3(Place(column), 0f, Place(row));
            if (column > 0 && row > 0) quads.AddRange([i - lines - 1, i - 1, i, i - lines]);
        }
        var grid = new Mesh(name) { Positions = corners };
        grid.SetQuads(quads.ToArray());
        return grid;

        float Place(int line) => place((line * 2f / (lines - 1)) - 1f);
    }

    protected internal override void OnDestroyed() => CardCopy?.Dispose();

    /// <summary>Nobody has to wait for its box.</summary>
    public bool IsMade => streams is not null || !areBoundsStale || keptBounds?.Value is not null;

    /// <summary>Has it read on another thread: somebody will look at it, and the card hasn't all that this takes.</summary>
    public void ReadSoon()
    {
        if (streams is null && (CardCopy is null || foot is null)) ThreadPool.UnsafeQueueUserWorkItem(static m => m.Ready(), this, preferLocal: false);
    }

    /// <summary>Reads what was put off until now.</summary>
    internal void Ready() => _ = All;

    /// <summary>Gives back the memory of all corners that can be read again. Whoever asks for them has that done.</summary>
    /// <remarks>For the way to another place: what is seen next comes with it, and is read while that is still dark.</remarks>
    public static void ForgetCorners()
    {
        foreach (var (mesh, corners) in ReadOnes)
        {
            // Changed ones are nowhere else, and bones bend theirs in each frame.
            if (mesh.Version != mesh.versionAsRead || corners.Bones.Length > 0 || corners.BlendShapes.Count > 0) continue;

            lock (mesh.readGate)
            {
                _ = mesh.Bounds; // needs them once
                (mesh.knownParts, mesh.streams) = (corners.SubMeshes.Count, null);
                ReadOnes.Remove(mesh);
            }
        }
    }

    private Streams Read()
    {
        lock (readGate)
        {
            if (streams is { } known) return known;

            var corners = read!()?.All ?? new();
            if (versionAsRead < 0)
            {
                (keptBounds, areBoundsStale) = (null, true);
                (ShapeVersion, SurfaceVersion, IndexVersion) = (ShapeVersion + 1, SurfaceVersion + 1, IndexVersion + 1);
                versionAsRead = Version;
            }
            streams = corners;
            ReadOnes.AddOrUpdate(this, corners);
            return corners;
        }
    }

    /// <summary>Room for so many corners, to be written in place.</summary>
    /// <param name="isFlat">They also have places on a texture, and ways from the middle of their picture.</param>
    internal NewCorners MakeCorners(int count, bool isFlat = false)
    {
        (ShapeVersion, SurfaceVersion, areBoundsStale) = (ShapeVersion + 1, SurfaceVersion + 1, true);
        return new NewCorners
        {
            Positions = Room(positions), Normals = Room(normals), Colors = Room(colors), Finishes = Room(finishes),
            Uv = isFlat ? Room(uv) : default, Uv2 = isFlat ? Room(uv2) : default,
        };

        Span<T> Room<T>(List<T> stream)
        {
            CollectionsMarshal.SetCount(stream, count);
            return CollectionsMarshal.AsSpan(stream);
        }
    }

    private static void Fill<T>(List<T> stream, ReadOnlySpan<T> values)
    {
        CollectionsMarshal.SetCount(stream, values.Length);
        values.CopyTo(CollectionsMarshal.AsSpan(stream));
    }

    internal ref struct NewCorners
    {
        public Span<Vector3> Positions, Normals;
        public Span<Color> Colors;
        public Span<Finish> Finishes;
        public Span<Vector2> Uv, Uv2;
    }

    private sealed class Streams
    {
        public readonly List<Vector3> Positions = [], Normals = [];
        public List<Color> Colors { get; init; } = [];
        public List<Finish> Finishes { get; init; } = [];
        public List<Vector2> Uv { get; init; } = [];
        public List<Vector2> Uv2 { get; init; } = [];
        public readonly List<BoneWeight> BoneWeights = [];
        public List<SubMesh> SubMeshes { get; init; } = [new()];
        public readonly List<BlendShape> BlendShapes = [];
        public Bone[] Bones = [];
        public Matrix4x4[] BindPoses = [];
    }

    private sealed class SubMesh
    {
        public readonly List<int> Indices = [];
    }
}

/*
 * Builds meshes from model texts and checks their volume, faults, disk cache and bones. Build goes
 * through a new ModelLibrary each time but the same cache folder, so two builds in one test act
 * like two starts of the program. Errors logged meanwhile reach the shared list through Hear.
 * xUnit makes a new instance for each case, so the constructor and Dispose frame every case with
 * its own folder and its own list.
 */
namespace Tidewick.Tests;

public sealed class ModelTests : IDisposable
{
    private readonly string cache = Directory.CreateTempSubdirectory("models").FullName;
    private readonly List<string> errors = [];

    /// <summary>
    /// Log's event is static and would hold this instance beyond its test, so Dispose has to take
    /// the same handler off again.
    /// </summary>
    public ModelTests() => Log.OnMessage += Hear;

    public void Dispose()
    {
        Log.OnMessage -= Hear;
        Directory.Delete(cache, recursive: true);
    }

    /// <summary>Faces turned inside out are invisible: each shape must enclose its volume, however it is placed.</summary>
    [Theory]
    [InlineData("box: [1 1 1] round: .1", 0.97)]
    [InlineData("ball: [.5 .5 .5] sides: 40", 0.51)]
    [InlineData("turn: [[0 0] [.5 0] [.5 1] [0 1]] sides: 40", 0.78)]
    [InlineData("tube: [[0 0 0] [0 0 1]] r: .5 cap: 0 sides: 40", 0.78)]
    [InlineData("tube: [[1 0 0] [0 1 0] [-1 0 0] [0 -1 0]] r: .2 loop: true steps: 8 up: [0 0 1] sides: 20", 0.78)]
    [InlineData("slab: [[0 0] [1 0] [1 1] [0 1]] high: 1 round: 0", 1.0)]
    [InlineData("slab: [[0 1] [1 1] [1 0] [0 0]] high: 1 round: 0", 1.0)]
    // a star, whose corners are tighter than its rim
    [InlineData("slab: [[0 0 .01] [.5 .3 .01] [1 0 .01] [.7 .5 .01] [1 1 .01] [.5 .7 .01] [0 1 .01] [.3 .5 .01]] high: 1 round: .05", 0.4)]
    [InlineData("melt: [[[0 0 0 .5]]] soft: .01 cell: .05", 0.52)]
    [InlineData("box: [1 1 1] round: 0 size: [-1 1 1] rot: [20 30 40]", 1.0)]
    [InlineData("box: [1 1 1] round: 0 at: [2 0 0] mirror: true", 2.0)]
    [InlineData("box: [1 1 1] round: 0 ring: 360 n: 3", 3.0)]
    [InlineData("box: [1 1 1] round: 0 bites: [[.5 1 .5 .6]]", 0.887)]
    [InlineData("ball: [.5 .5 .5] sides: 40 size: [-2 2 2] bites: [[1 0 0 .8] [1 0 .2 .8]]", 3.47)]
    public void ShapesFaceOutwards(string text, float volume)
    {
        // The expected volumes follow from the shapes: a ball of radius 0.5 has 4/3 π 0.125 =
        // 0.524, and its 40 flat sides cut that to about 0.51; the ring of tube has 2π² · 1 · 0.2²
        // = 0.79, a little less with 20 sides.
        var mesh = Build("thing", $"thing: {{ {text} }}");
        var (points, normals, corners) = (mesh.Positions.ToArray(), mesh.Normals.ToArray(), mesh.Triangles().ToArray());
        float found = 0;
        foreach (int[] face in corners.Chunk(3))
        {
            var (a, b, c) = (points[face[0]], points[face[1]], points[face[2]]);
            // Signed volume of the pyramid from the origin to this face. Over a closed skin the
            // parts outside cancel, wherever the shape stands; a face turned inside out takes away
            // instead of adding.
            found += Vector3.Dot(a, Vector3.Cross(b, c)) / 6;
            // The volume says nothing about shading, so each corner's normal must also lean to the
            // side its face is wound towards. A face without area gives 0 and fails too.
            Assert.All(face, corner => Assert.True(Vector3.Dot(normals[corner], Vector3.Cross(b - a, c - a)) > 0));
        }
        Assert.Equal(volume, found, 0.02);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("box: [1 1 1] colour: coral", "'colour' means nothing in a model")]
    [InlineData("box: [1 1]", "'[1 1]' needs at least 3 numbers")]
    [InlineData("box: [1 1 1] color: kooral", "'kooral' is neither a colour of the palette nor #RRGGBB")]
    [InlineData("tube: [[0 0 0]] r: 1", "a tube needs at least two points")]
    [InlineData("melt: [[[0 0 0 1]]] cell: .0001", "cell is too small for a skin of this size")]
    [InlineData("box: [1 1 1] shapes: { open: { cuts: 3 } }", "shape 'open' has other points than the part: it may move them, not add any")]
    [InlineData("use: mug", "'mug' would be inside itself")]
    [InlineData("use: lid", "there is no model 'lid'")]
    public void AFaultNamesItsPlaceAndCostsOnlyItsPart(string part, string fault)
    {
        // The line breaks matter: the faulty part stands on the third line, which the message has
        // to name. The part before it is sound.
        var mesh = Build("mug", $"mug: {{\n  good: {{ ball: [1 1 1] }}\n  body: {{ {part} }}\n}}");
        Assert.Equal([$"test.models:3: mug/body: {fault}"], errors);
        // The ball of radius 1 is 2 high, so the sound part is still there.
        Assert.Equal(2, mesh.Bounds.Size.y, 0.01);
    }

    /// <summary>A second start takes the mesh from the disk, unless something it is made of has changed or the file is damaged or can't be read.</summary>
    [Fact]
    public void TheCacheNeverShowsSomethingElse()
    {
        // Covers what a file must bring back: another model used inside, bones and a blend shape.
        const string Text = "mug: { lid: { use: lid } arm: { tube: [[0 0 0] [0 1 0]] r: .1 bone: [low high] shapes: { thick: { r: .2 } } } } lid: { box: [1 1 1] }";
        var built = Build("mug", Text);
        // Only the model asked for gets a file, although mug contains lid.
        string file = Assert.Single(Directory.GetFiles(cache));

        AssertSame(built, Build("mug", Text));

        byte[] bytes = File.ReadAllBytes(file);
        // Flipping one bit keeps the length of the file, so only a check of its contents can
        // notice.
        bytes[^100] ^= 1;
        File.WriteAllBytes(file, bytes);
        AssertSame(built, Build("mug", Text));
        // Now the file ends too early. The slice itself would throw if the whole were shorter than
        // 1000 bytes.
        File.WriteAllBytes(file, bytes[..1000]);
        AssertSame(built, Build("mug", Text));
        // FileShare.None makes other attempts to open the file fail. ReadBounds must then answer
        // null, and loading must build the mesh from its text instead of throwing.
        using (new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)) // another program's, for now
        {
            Assert.Null(MeshFile.ReadBounds(file));
            AssertSame(built, Build("mug", Text));
        }

        // Only the text of lid changes, not that of mug itself, yet the mesh of mug must become 3
        // wide.
        var other = Build("mug", Text.Replace("box: [1", "box: [3"));
        Assert.Equal(3, other.Bounds.Size.x, 0.001);
        // The outdated file doesn't stay beside the new one. Neither the damage nor the lock
        // counted as an error.
        Assert.Single(Directory.GetFiles(cache));
        Assert.Empty(errors);
    }

    /// <summary>Many threads read models, and each would keep what it takes beyond the mesh.</summary>
    [Fact]
    public void ReadingAMeshTakesNoMemoryButItsOwn()
    {
        string file = Path.Combine(cache, "sea.mesh");
        var sea = new Mesh("sea");
        sea.MakeCorners(50000);
        MeshFile.Write(file, sea);
        // The first read may cost no more than 1000 bytes above the second. A large buffer kept
        // for the thread would be paid for by the first one only and so show up here.
        Assert.Equal(Read(), Read(), 1000d);

        double Read()
        {
            // Counts what this thread has allocated so far; a garbage collection in between
            // doesn't lower it.
            long before = GC.GetAllocatedBytesForCurrentThread();
            Assert.Equal(50000, MeshFile.Read(file, "sea")!.VertexCount);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    [Fact]
    public void BonesLieAlongTheirPartAndMirror()
    {
        // The limb runs from x = 1 to 3 and two bones share it, so the second starts at 2.
        // Mirroring adds the same pair at negative x, with left turned into right in the names.
        var mesh = Build("crab", "crab: { leftleg: { tube: [[1 0 0] [2 0 0] [3 0 0]] r: .1 steps: 8 bone: [leftthigh leftshin] mirror: true } }");

        Assert.Equal(["", "leftthigh", "leftshin", "rightthigh", "rightshin"], mesh.Bones.Select(b => b.Name));
        // Parents are indexes into the same list, -1 for none: each shin hangs on its own thigh,
        // and both thighs on the nameless root at 0.
        Assert.Equal([-1, 0, 1, 0, 3], mesh.Bones.Select(b => b.Parent));
        Assert.Equal(new Vector3(2, 0, 0), mesh.Bones[2].Position);
        Assert.Equal(new Vector3(-2, 0, 0), mesh.Bones[4].Position);
        Assert.True(mesh.Bones[2].Rotation * Vector3.Forward == Vector3.Right);

        for (int i = 0; i < mesh.VertexCount; i++)
        {
            // Halfway down the limb both bones pull alike; elsewhere only its own does.
            float x = mesh.Positions[i].x;
            var pull = mesh.BoneWeights[i];
            // Bones 0 to 2 are the root and the left side, so a vertex at negative x must name 3
            // or 4 first.
            Assert.Equal(x > 0, pull.bone0 <= 2);
            Assert.Equal(1, pull.weight0 + pull.weight1, 0.001);
            // The pull passes from one bone to the other around the joint at 2: even at the joint
            // itself, and wholly one bone's from 0.4 away.
            if (MathF.Abs(MathF.Abs(x) - 2) < 0.01f) Assert.Equal(0.5f, pull.weight0, 0.02);
            if (MathF.Abs(MathF.Abs(x) - 2) > 0.4f) Assert.Equal(1, pull.weight0, 0.001);
        }
    }

    private Mesh Build(string model, string texts)
    {
        var mesh = Library(texts).Load("Models/" + model)!;
        mesh.Ready();
        return mesh;
    }

    /// <summary>
    /// Each top-level entry becomes a content file of its own under "Models/", the prefix that
    /// Build asks for. They all claim to come from test.models, the name that the expected faults
    /// begin with.
    /// </summary>
    private ModelLibrary Library(string text) =>
        new(Sheet.Parse(text).Entries.Select(e => new ContentFile("Models/" + e.Key, "test.models", e.Value)),
            Palette.Read(new ContentFile("palette", "palette", Sheet.Parse("cream: #FFF1D6"))), new KeptMeshes(cache));

    /// <summary>
    /// Positions, triangles, bones and weights must match exactly; normals and colours may lose a
    /// little on their way through the file. Of a blend shape only the name and the last position
    /// are compared.
    /// </summary>
    private static void AssertSame(Mesh expected, Mesh actual)
    {
        Assert.Equal(expected.Positions.ToArray(), actual.Positions.ToArray());
        Assert.Equal(expected.Triangles().ToArray(), actual.Triangles().ToArray());
        Assert.Equal(expected.Bones, actual.Bones);
        Assert.Equal(expected.BoneWeights.ToArray(), actual.BoneWeights.ToArray());
        Assert.Equal(expected.BlendShapes.Select(s => (s.Name, s.Positions[^1])), actual.BlendShapes.Select(s => (s.Name, s.Positions[^1])));
        for (int i = 0; i < expected.VertexCount; i++)
        {
            Assert.True(Vector3.Distance(expected.Normals[i], actual.Normals[i]) < 1e-4f);
            Assert.Equal(expected.Colors[i].g, actual.Colors[i].g, 0.01);
            Assert.Equal(expected.Colors[i].a, actual.Colors[i].a, 0.01);
        }
    }

    private void Hear(LogLevel level, string message, string stack, object about)
    {
        // Lesser messages are dropped, so a warning doesn't break the tests that expect no errors.
        if (level == LogLevel.Error) errors.Add(message);
    }
}

namespace Corvane.Paths;

/// <summary>A mesh that is built while the game runs, or as it starts.</summary>
public interface ICustomMesh
{
    event Action<Component> OnMeshChanged;
}

/// <summary>A round tube, closed at both ends. Those who derive from it say where its rings are.</summary>
public abstract class TubeMesh : Component, ICustomMesh
{
    /// <summary>Sides of a ring.</summary>
    [Authored] protected int subdivisions = 10;
    [Authored] private bool variableWidth;

    /// <summary>A factor for the radius, from 0 at the start to 1 at the end.</summary>
    [Authored] private Curve widthCurve = new();
    [Authored] private bool colorVerts;
    [Authored] private Gradient colorGradient = new();

    private readonly List<Vector3> verts = [], normals = [];
    private readonly List<Vector2> uvs = [];
    private readonly List<Color> colors = [];
    private readonly List<int> indices = [];
    private Mesh mesh;

    public event Action<Component> OnMeshChanged = delegate { };

    public abstract void BuildMesh();

    protected override void OnCreated() => BuildMesh();
    protected override void OnDestroyed() => Destroy(mesh);

    /// <summary>Starts anew, with the middle of the cap.</summary>
    protected void Begin(Vector3 place, Vector3 outwards)
    {
        verts.Clear();
        normals.Clear();
        uvs.Clear();
        colors.Clear();
        indices.Clear();
        Add(place, outwards, default, 0f);
    }

    private void Add(Vector3 place, Vector3 outwards, Vector2 uv, float share)
    {
        verts.Add(Transform.ToLocalPoint(place));
        normals.Add(Transform.ToLocalVector(outwards).Normalized);
        uvs.Add(uv);
        if (colorVerts) colors.Add(colorGradient.Evaluate(share));
    }

    /// <param name="center">In the world, as the directions.</param>
    /// <param name="first">From the center to the ring's first corner.</param>
    /// <param name="quarter">To the one a quarter round.</param>
    /// <param name="radius">Before the width curve.</param>
    /// <param name="share">Of the tube's length, up to here.</param>
    /// <param name="v">Of the texture.</param>
    protected void AddRing(Vector3 center, Vector3 first, Vector3 quarter, float radius, float share, float v)
    {
        if (variableWidth) radius *= widthCurve.Evaluate(share);
        int start = verts.Count, before = start - subdivisions - 1;
        for (int i = 0; i <= subdivisions; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / subdivisions);
            var outwards = (first * cos) + (quarter * sin);
            Add(center + (outwards * radius), outwards, new((float)i / subdivisions, v), share);
            if (i == 0) continue;

            int corner = start + i;
            if (before < 0) indices.AddRange([0, corner, corner - 1]);
            else indices.AddRange([corner, corner - 1, before + i - 1, before + i, corner, before + i - 1]);
        }
    }

    /// <summary>Closes the last ring and shows the tube.</summary>
    protected void End(Vector3 place, Vector3 outwards, float v)
    {
        int cap = verts.Count;
        Add(place, outwards, new(1f, v), 1f);
        for (int i = cap - subdivisions; i < cap; i++) indices.AddRange([i - 1, i, cap]);

        mesh ??= new Mesh(Name);
        mesh.Clear();
        mesh.Positions = Span(verts);
        mesh.Normals = Span(normals);
        mesh.Uv = Span(uvs);
        mesh.Colors = Span(colors);
        mesh.SetTriangles(Span(indices));
        Get<MeshRenderer>().Mesh = mesh;
        OnMeshChanged(this);

        static ReadOnlySpan<T> Span<T>(List<T> list) => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(list);
    }
}

/*
 * Sweeps an arc along the spline and gives the result to a renderer and a collider. PathWalk
 * chooses the stops, then BuildMesh fills the shared lists with walls, lips and the two end faces,
 * and Show makes the mesh of them. Walls must come first, since AddWalls finds the section before
 * by counting back from the list's end. A Section works in the world; Add brings its places and
 * normals into the object's space.
 */
namespace Corvane.Paths;

/// <summary>A trough along a spline, open above, down which things slide.</summary>
public class SlideMesh : Component, ICustomMesh
{
    /// <summary>The radius of its outside, and how much of that is wall.</summary>
    [Authored] private float radius = 0.1f, thickness = 0.1f;

    /// <summary>Corners of its arc.</summary>
    [Authored] private int subdivisions = 10;

    /// <summary>Metres between two sections.</summary>
    [Authored] private float spacing = 0.7f;

    /// <summary>The part of a full circle that there is: .5 is half a pipe.</summary>
    [Authored] private float arcAmount = 0.5f;
    [Authored] private float alphaIter = 0.01f;
    [Authored] private SplinePath spline;

    private readonly PathWalk walk = new();
    private readonly List<Vector3> verts = [], normals = [];
    private readonly List<int> indices = [];
    private Mesh mesh;

    public event Action<Component> OnMeshChanged = delegate { };

    public float Radius => radius;

    protected override void OnCreated() => BuildMesh();
    protected override void OnDestroyed() => Destroy(mesh);

    public void BuildMesh()
    {
        if (!spline) spline = Get<SplinePath>();
        var renderer = Get<MeshRenderer>();
        if (!spline || !renderer)
        {
            Log.Error("A slide mesh needs a spline and a MeshRenderer", this);
            return;
        }
        walk.Go(spline, spacing, alphaIter, until: 1f);
        var stops = walk.Alphas;
        // With a spacing of 0.7, stops at 0, 0.7, 1.4 and 1.5 metres become 0, 0.7 and 1.5.
        // Distances keeps its entry, so the two lists no longer match by index.
        if (stops.Count > 2) stops.RemoveAt(stops.Count - 2); // or the last section could be next to nothing

        verts.Clear();
        normals.Clear();
        indices.Clear();
        foreach (float stop in stops) AddWalls(new Section(this, stop));
        // Lips get vertices of their own, as their normals point up, not out. The count here tells
        // AddLips which section is the first.
        int lips = verts.Count;
        foreach (float stop in stops)
            if (arcAmount < 1f) AddLips(new Section(this, stop), isFirst: verts.Count == lips);
        AddFace(new Section(this, stops[0]), isFront: true);
        AddFace(new Section(this, stops[^1]), isFront: false);
        Show(renderer);
    }

    private void Show(MeshRenderer renderer)
    {
        // One mesh is kept and refilled by each build; listeners hear of it last, when renderer
        // and collider have it.
        mesh ??= new Mesh(Name);
        mesh.Clear();
        mesh.Positions = [.. verts];
        mesh.Normals = [.. normals];
        mesh.SetTriangles([.. indices]);
        renderer.Mesh = mesh;
        (Get<MeshCollider>() ?? Add<MeshCollider>()).Mesh = mesh;
        OnMeshChanged(this);
    }

    /// <summary>Outside and inside of a section, joined to the one before it.</summary>
    private void AddWalls(Section at)
    {
        // Each section adds 2 * subdivisions vertices, outer ones even, inner ones odd. With 10
        // corners the second starts at 20 and joins on to 0; for the first, before is -20 and
        // there is nothing to join.
        int start = verts.Count, before = start - (2 * subdivisions);
        for (int i = 0; i < subdivisions; i++)
        {
            Add(at.Outer(i), at.Out(i));
            Add(at.Inner(i), -at.Out(i));
        }
        if (before < 0) return;

        for (int i = 0; i < 2 * (subdivisions - 1); i += 2)
        {
            AddQuad(before + i, start + i, start + i + 2, before + i + 2);
            // Taken the other way round, so that the inside faces into the trough.
            AddQuad(before + i + 3, start + i + 3, start + i + 1, before + i + 1);
        }
    }

    /// <summary>The flat edges on both sides.</summary>
    private void AddLips(Section at, bool isFirst)
    {
        int start = verts.Count, before = start - 4;
        foreach (int side in (ReadOnlySpan<int>)[0, subdivisions - 1])
        {
            Add(at.Outer(side), at.Up);
            Add(at.Inner(side), at.Up);
        }
        if (isFirst) return;

        AddQuad(before + 1, start + 1, start, before);
        // Outer and inner have swapped sides here, so the order turns, too, and both lips face the
        // same way.
        AddQuad(before + 2, start + 2, start + 3, before + 3);
    }

    private void AddFace(Section at, bool isFront)
    {
        int start = verts.Count;
        for (int i = 0; i < subdivisions; i++)
        {
            Add(at.Outer(i), isFront ? -at.Forward : at.Forward);
            Add(at.Inner(i), isFront ? -at.Forward : at.Forward);
        }
        for (int i = start; i < verts.Count - 2; i += 2)
        {
            if (isFront) AddQuad(i, i + 2, i + 3, i + 1);
            else AddQuad(i + 1, i + 3, i + 2, i);
        }
    }

    private void Add(Vector3 place, Vector3 normal)
    {
        verts.Add(Transform.ToLocalPoint(place));
        normals.Add(Transform.ToLocalVector(normal).Normalized);
    }

    /// <summary>
    /// Two triangles that share the edge from a to c; the corners' order decides which side they
    /// face.
    /// </summary>
    private void AddQuad(int a, int b, int c, int d) => indices.AddRange([a, c, b, a, d, c]);

    /// <summary>Across the trough, in the world. Its corners run from one lip by the bottom to the other.</summary>
    private readonly struct Section
    {
        private readonly SlideMesh slide;
        private readonly Vector3 center, side;

        public Section(SlideMesh slide, float alpha)
        {
            this.slide = slide;
            center = slide.spline.GetPoint(alpha);
            Forward = slide.spline.GetDirection(alpha);
            side = Vector3.Cross(slide.Transform.Up, Forward).Normalized;
            Up = Vector3.Cross(Forward, side).Normalized;
        }

        public Vector3 Forward { get; }
        public Vector3 Up { get; }

        public Vector3 Out(int corner)
        {
            // The angle spreads evenly about straight down. With half a pipe and 10 corners,
            // corner 0 is at -90 degrees, which gives -side, and corner 9 at 90, which gives side.
            // It takes two corners or more: one alone would divide by zero.
            var (sin, cos) = MathF.SinCos((((float)corner / (slide.subdivisions - 1)) - 0.5f) * slide.arcAmount * MathF.Tau);
            return (side * sin) - (Up * cos);
        }

        public Vector3 Outer(int corner) => center + (Out(corner) * slide.radius);
        /// <summary>
        /// A wall thicker than the radius stops at the center instead of coming out beyond it.
        /// </summary>
        public Vector3 Inner(int corner) => center + (Out(corner) * MathF.Max(slide.radius - slide.thickness, 0f));
    }
}

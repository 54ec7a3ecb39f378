using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Shows the particles of the system beside it: as pictures that face the viewer, or as small meshes.</summary>
/// <remarks>In content files the names of its pictures will do: <c>ParticleRenderer: puff</c>,
/// <c>ParticleRenderer: { looks: [confetti star] stretch: .1 }</c>.</remarks>
public sealed class ParticleRenderer : FlatRenderer
{
    // Set in the template. Of several looks each particle keeps one.
    [Authored] private Sprite[] looks = [];
    [Authored] private Mesh[] meshes = [];
    [Authored] private Curve? grow;
    [Authored] private Curve? fade;
    [Authored] private Gradient? tint;
    [Authored] private float stretch;
    [Authored] private float glow;
    [Authored] private bool isLit;
    [Authored] private bool joins;

    private ParticleSystem? system;
    private StrandMesh? strand;
    private readonly List<StrandBead> beads = [];
    private int shownVersion = -1;
    private Bounds bounds;

    public Sprite[] Looks { get => looks; set => looks = value; }

    /// <summary>Drawn instead of pictures, if there are any.</summary>
    public Mesh[] Meshes { get => meshes; set => meshes = value; }

    /// <summary>Multiplies the size over a particle's life.</summary>
    public Curve? Grow { get => grow; set => grow = value; }

    /// <summary>Multiplies the opacity over a particle's life.</summary>
    public Curve? Fade { get => fade; set => fade = value; }

    /// <summary>Multiplies the colour over a particle's life.</summary>
    public Gradient? Tint { get => tint; set => tint = value; }

    /// <summary>Draws quick particles out along their way: by so many seconds of it.</summary>
    public float Stretch { get => stretch; set => stretch = value; }

    /// <summary>0 covers what lies behind, 1 adds light to it.</summary>
    public float Glow { get => glow; set => glow = value; }

    /// <summary>Gets dark with the sky, as drops do. Sparks, stars and hearts shine by themselves.</summary>
    public bool IsLit { get => isLit; set => isLit = value; }

    protected internal override Bounds LocalBounds
    {
        get
        {
            Refresh();
            return bounds.Transformed(Transform.ToWorld.Inverse);
        }
    }

    protected internal override void OnCreated() => system = Get<ParticleSystem>();

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        if (system == null || system.Count == 0) return;

        if (meshes.Length > 0)
        {
            EmitMeshes(system, list, replacement ?? MaterialOf(0));
            return;
        }
        Refresh();
        if (joins)
        {
            list.Add(strand!.Mesh, 0, replacement ?? MaterialOf(0), Matrix4x4.Identity, Values, SortingOrder);
            return;
        }
        Show(list, replacement, looks.Length > 0 ? looks[0].Texture : null, Matrix4x4.Identity);
    }

    /// <summary>Follows the particles, once for all cameras that see them.</summary>
    private void Refresh()
    {
        if (system == null || shownVersion == system.Version) return;

        shownVersion = system.Version;
        if (joins)
        {
            RefreshStrand(system!);
            return;
        }
        looks = Sprite.Gather(looks);
        var particles = system.Particles;
        var corners = Flat.MakeFacing(particles.Length);
        int first = 0;
        var place = system.StaysInWorld ? Matrix4x4.Identity : Transform.ToWorld;
        float scale = Scale;
        var (min, max) = (Vector3.One * float.MaxValue, Vector3.One * float.MinValue);
        foreach (ref readonly var p in particles)
        {
            float age = Age(in p), size = p.size * scale * (grow?.Evaluate(age) ?? 1f), length = size;
            var corner = new FlatCorner { position = place.Point(p.position), color = Paint(in p, age), kind = new Finish(0, isLit ? 1 : 0, glow) };
            if (stretch > 0)
            {
                var way = place.Vector(p.velocity);
                corner.axis = way.Normalized;
                length += way.Length * stretch;
            }
            var look = looks.Length > 0 ? looks[(int)(p.nature * looks.Length)] : null;
            if (look != null && !ReferenceEquals(look.Texture, looks[0].Texture)) look = looks[0]; // a texture of its own can't be drawn along
            float width = look == null ? size : size * look!.Area.width / look.Area.height;
            var (sin, cos) = stretch > 0 ? (0f, 1f) : MathF.SinCos(p.turn * Maths.ToRadians);
            Show(in corners, first, in corner, look == null ? new Rect(0, 0, 1, 1) : look!.Uv, new Vector2(cos, sin) * (width * 0.5f), new Vector2(-sin, cos) * (length * 0.5f));
            first += 4;
            var reach = Vector3.One * (length * 0.71f);
            (min, max) = (Vector3.Min(min, corner.position - reach), Vector3.Max(max, corner.position + reach));
        }
        Flat.Mesh.Bounds = bounds = particles.Length > 0 ? Bounds.FromMinMax(min, max) : new Bounds(Transform.Position, Vector3.Zero);
    }

    /// <param name="middle">What its corners have in common.</param>
    /// <param name="picture">Its place on the texture.</param>
    /// <param name="right">Half the way across.</param>
    /// <param name="up">Half the way up.</param>
    private static void Show(in Mesh.NewCorners corners, int first, in FlatCorner middle, Rect picture, Vector2 right, Vector2 up)
    {
        corners.Positions.Slice(first, 4).Fill(middle.position);
        corners.Normals.Slice(first, 4).Fill(middle.axis);
        corners.Colors.Slice(first, 4).Fill(middle.color);
        corners.Finishes.Slice(first, 4).Fill(middle.kind);
        float x = picture.x, y = picture.y, farX = x + picture.width, farY = y + picture.height;
        ReadOnlySpan<Vector2> places = [new(x, y), new(x, farY), new(farX, farY), new(farX, y)], ways = [-right - up, up - right, right + up, right - up];
        places.CopyTo(corners.Uv[first..]);
        ways.CopyTo(corners.Uv2[first..]);
    }

    private void RefreshStrand(ParticleSystem from)
    {
        var place = from.StaysInWorld ? Matrix4x4.Identity : Transform.ToWorld;
        float scale = Scale;
        beads.Clear();
        foreach (ref readonly var p in from.Particles)
            beads.Add(new StrandBead(place.Point(p.position), p.size * scale * (grow?.Evaluate(Age(in p)) ?? 1f), Paint(in p, Age(in p))));
        if (from.IsFlowing && beads.Count > 0) beads.Add(beads[^1] with { At = Transform.Position });

        bounds = new Bounds(beads.Count > 0 ? beads[0].At : Transform.Position, Vector3.Zero);
        foreach (var bead in beads) bounds.Encapsulate(new Bounds(bead.At, Vector3.One * bead.Size));
        strand ??= new StrandMesh();
        strand.Clear();
        strand.Add(CollectionsMarshal.AsSpan(beads));
        strand.Finish(bounds);
    }

    private void EmitMeshes(ParticleSystem from, DrawList list, Material? material)
    {
        var place = from.StaysInWorld ? Matrix4x4.Identity : Transform.ToWorld;
        float scale = from.StaysInWorld ? Scale : 1f;
        foreach (ref readonly var p in from.Particles)
        {
            // Each tumbles about an axis of its own.
            var axis = new Vector3(MathF.Sin(p.nature * 91f), MathF.Sin(p.nature * 57f), MathF.Cos(p.nature * 73f));
            float size = p.size * scale * (grow?.Evaluate(Age(in p)) ?? 1f);
            var pose = Matrix4x4.PositionRotationScale(p.position, Quaternion.AngleAxis(p.turn, axis), Vector3.One * size);
            list.Add(meshes[(int)(p.nature * meshes.Length)], 0, material, place * pose, Values, SortingOrder, Paint(in p, Age(in p)));
        }
    }

    private Color Paint(in Particle p, float age)
    {
        var color = p.color;
        if (tint is not null) color *= tint.Evaluate(age);
        if (fade is not null) color.a *= fade.Evaluate(age);
        return color;
    }

    /// <summary>How large the object is, for sizes that have no direction.</summary>
    private float Scale => MathF.Cbrt(MathF.Abs(Transform.ToWorld.Determinant));

    private static float Age(in Particle p) => p.life > 0 ? 1f - (p.remaining / p.life) : 1f;
}

namespace Tidewick.Engine;

/// <summary>Water up to the horizon, at the height of its object.</summary>
/// <remarks>It grows deeper away from the object, and is shallow, with foam, where the ground of <c>shores</c> comes near its surface.</remarks>
public sealed class Sea : Renderer
{
    private const float HalfSize = 1500f;

    // Dense around its middle, so that waves can lift it where they are seen.
    private static readonly Mesh Surface = Mesh.Grid("Sea", lines: 49, static t => (t * 40f) + (MathF.Pow(t, 7) * (HalfSize - 40f)));

    // Set in the scene.
    /// <summary>Metres of water at the object.</summary>
    [Authored] private float depth = 1f;

    /// <summary>How much deeper it is for each metre away from the object.</summary>
    [Authored] private float slope = 0.1f;

    /// <summary>What shapes the shoreline: beaches, rocks. They must reach below the water.</summary>
    [Authored] private Renderer[] shores = [];

    private readonly Material water = new(Shader.Find("Sea")!);
    private RenderTarget? map;

    public Renderer[] Shores
    {
        get => shores;
        set
        {
            shores = value;
            MapShores();
        }
    }

    protected internal override Bounds LocalBounds => Surface.Bounds;

    protected internal override void Emit(DrawList list, Material? replacement = null, int subMesh = -1)
    {
        var position = Transform.Position;
        water.SetVector("_SeaDepth", new Vector4(depth, slope, position.x, position.z));
        list.Add(Surface, 0, replacement ?? water, Transform.ToWorld, Values, SortingOrder);
    }

    protected internal override void OnCreated() => Shadows = ShadowMode.Off;
    protected internal override void OnStarted() => MapShores();
    protected internal override void OnDestroyed() => Destroy(map);

    /// <summary>Measures the height of the shores from above. Call it when one of them has moved.</summary>
    public void MapShores()
    {
        if (shores.Length == 0) return;

        const int side = 1024;
        var area = shores[0].Bounds;
        foreach (var shore in shores) area.Encapsulate(shore.Bounds);
        var (center, half) = (area.center, area.extents);
        map ??= new RenderTarget(side, side, format: TextureFormat.RgbaFloat);

        // An eye high above that looks straight down, its top to the north.
        var down = Matrix4x4.PositionRotationScale(new Vector3(center.x, area.Max.y + 1f, center.z), Quaternion.Euler(90, 0, 0), Vector3.One).Inverse;
        var measure = new Material(Shader.Find("Height")!);
        measure.SetFloat("_Level", Transform.Position.y);
        var commands = new CommandList("Shores");
        commands.SetTarget(map);
        commands.SetView(down, Projections.Orthographic(-half.x, half.x, -half.z, half.z, 0, area.Size.y + 2f));
        commands.ClearTarget(depth: true, color: true, new Color(-1000, 0, 0, 0));
        foreach (var shore in shores) commands.Draw(shore, measure);
        commands.Run();

        water.SetTexture("_ShoreMap", map);
        water.SetVector("_ShoreArea", new Vector4(area.Min.x, area.Min.z, 0.5f / half.x, 0.5f / half.z));
        water.SetKeyword("SHORE", true);
    }
}

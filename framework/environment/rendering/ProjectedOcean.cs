namespace QuillfenVR.Environment;

/// <summary>The open sea as one grid, laid anew for each camera over just the water that it sees: what is near gets most of it.</summary>
/// <remarks>It lies level at its object's height, whatever the object's turn and scale, and has no end.
/// Nobody floats on it; for that there is <see cref="PatchOcean"/>.</remarks>
public class ProjectedOcean : Renderer
{
    private const float Everywhere = 3000f;

    private static readonly PropertyName HeightTex = "_HeightTex", NormalsTex = "_NormalsTex",
        DepthTintTex = "_DepthTintTex", HasDepthTint = "DEPTH_TINT", FoamColor = "_FoamColor";

    /// <summary>The corners of what a camera sees, in pairs that an edge joins.</summary>
    private static readonly int[] Edges = [0, 4, 1, 5, 2, 6, 3, 7, 0, 2, 1, 3, 4, 6, 5, 7, 0, 1, 2, 3, 4, 5, 6, 7];

    /// <summary>How far the waves' slopes are smoothed, in parts of the grid.</summary>
    [Authored] private float normalsBlur = 1f;
    [Authored] private int planeVertexCountX = 10, planeVertexCountY = 10;

    // How far the waves reach below and above the object.
    [Authored] private float displacementMin = -0.2f, displacementMax = 0.2f;

    /// <summary>The only camera that sees it; without one, all do.</summary>
    [Authored] private Camera targetCamera;

    /// <summary>The grid is laid out as if seen from above the camera, with a look at the water so far ahead.</summary>
    [Authored] private float projectorLookDistance = 500f;

    /// <summary>The water's colour from the shore to 20 metres down.</summary>
    [Authored] private Gradient depthTint;

    private readonly Vector4[] corners = new Vector4[4];
    private readonly List<Vector3> frustumIntersectPoints = new(24);
    private ProjectedOceanTextureRenderer textureRenderer;
    private Texture depthTintTexture;
    private Mesh planeMesh;
    private bool isInView, hadDepthTexture;

    public ProjectedOceanTextureRenderer TextureRenderer => textureRenderer;

    /// <summary>Up to 1: then the waves are three times as high, and have white caps.</summary>
    public float Storm { get; set; }
    public Camera TargetCamera { get => targetCamera; set => targetCamera = value; }

    // It is wherever someone looks.
    protected override Bounds LocalBounds => new(Vector3.Zero, Vector3.One * Everywhere);

    protected override void OnCreated()
    {
        Shadows = ShadowMode.Off;
        textureRenderer = Add<ProjectedOceanTextureRenderer>();
        planeMesh = CreatePlaneMesh();
        if (depthTint is null || SharedMaterial == null) return;

        depthTintTexture = depthTint.ToTexture();
        Material.SetTexture(DepthTintTex, depthTintTexture);
        Material.SetKeyword(HasDepthTint, true);
    }

    protected override void OnDestroyed()
    {
        Destroy(planeMesh);
        Destroy(depthTintTexture);
    }

    protected override void OnBeforeCull(Camera camera)
    {
        isInView = IsActive && SharedMaterial != null && (targetCamera == null || targetCamera == camera) && (camera.Layers & (1 << SceneObject.Layer)) != 0
            && FindCorners(camera, corners);
        if (!isInView) return;

        textureRenderer.RefreshTextures(planeVertexCountX, planeVertexCountY);
        float strength = 1f + (2f * Storm);
        textureRenderer.Render(corners, new Vector3(displacementMin * strength, displacementMax * strength, Transform.Position.y), normalsBlur);
        Material.SetColor(FoamColor, new Color(1f, 1f, 1f, Storm));
        Material.SetTexture(HeightTex, textureRenderer.HeightTexture);
        Material.SetTexture(NormalsTex, textureRenderer.NormalsTexture);
        // How deep it is shows in what lies behind it.
        (hadDepthTexture, camera.HasDepthTexture) = (camera.HasDepthTexture, true);
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (isInView) camera.HasDepthTexture = hadDepthTexture;
        isInView = false;
    }

    protected override void Emit(DrawList list, Material replacement = null, int subMesh = -1)
    {
        if (isInView) list.Add(planeMesh, 0, replacement != null ? replacement : SharedMaterial, Matrix4x4.Identity);
    }

    /// <summary>Where the grid's corners lie: x and z still to be divided by w, as a view demands, and y 0 at the water.</summary>
    /// <returns>False when the camera sees no water.</returns>
    public bool FindCorners(Camera camera, Span<Vector4> found)
    {
        var toWater = Matrix4x4.PositionRotationScale(Vector3.Up * Transform.Position.y, Quaternion.Identity, Vector3.One);
        FindFrustumIntersectPoints((camera.Projection * camera.WorldToCamera * toWater).Inverse);
        if (frustumIntersectPoints.Count == 0) return false;

        var projector = FindProjector(camera);
        var toWorld = projector.Inverse;
        var (least, most) = (Vector2.One * float.MaxValue, Vector2.One * float.MinValue);
        foreach (var point in frustumIntersectPoints)
        {
            var seen = Divide(projector * new Vector4(point.x, 0f, point.z, 1f));
            least = new Vector2(MathF.Min(least.x, seen.x), MathF.Min(least.y, seen.y));
            most = new Vector2(MathF.Max(most.x, seen.x), MathF.Max(most.y, seen.y));
        }
        for (int i = 0; i < 4; i++)
        {
            float x = i % 2 == 0 ? least.x : most.x, y = i < 2 ? least.y : most.y;
            Vector4 near = toWorld * new Vector4(x, y, -1f, 1f), far = toWorld * new Vector4(x, y, 1f, 1f);
            found[i] = near + ((far - near) * (-near.y / (far.y - near.y)));
        }
        return true;
    }

    private static Vector3 Divide(Vector4 point) => new(point.x / point.w, point.y / point.w, point.z / point.w);

    /// <summary>From what is seen above the camera to there, with the water at height 0.</summary>
    private Matrix4x4 FindProjector(Camera camera)
    {
        var eye = camera.Transform.Position - (Vector3.Up * Transform.Position.y);
        var aim = eye + (camera.Transform.Forward * projectorLookDistance);
        aim.y = MathF.Min(aim.y, 0f);
        eye.y = MathF.Max(2f * eye.y, 2f);
        return Projections.Perspective(60f, 1f, 0.1f, Everywhere) * Matrix4x4.PositionRotationScale(eye, Quaternion.LookRotation(aim - eye), Vector3.One).Inverse;
    }

    /// <summary>Where the edges of a view pass through the lowest and the highest waves.</summary>
    private void FindFrustumIntersectPoints(in Matrix4x4 clipToWorld)
    {
        Span<Vector3> ends = stackalloc Vector3[8];
        for (int i = 0; i < 8; i++) ends[i] = Divide(clipToWorld * new Vector4(i % 2 == 0 ? -1f : 1f, i / 2 % 2 == 0 ? -1f : 1f, i < 4 ? -1f : 1f, 1f));
        frustumIntersectPoints.Clear();
        foreach (float height in (ReadOnlySpan<float>)[displacementMin, displacementMax])
        {
            for (int i = 0; i < Edges.Length; i += 2)
            {
                Vector3 from = ends[Edges[i]], way = ends[Edges[i + 1]] - from;
                float along = (height - from.y) / way.y;
                if (along is > 0f and < 1f) frustumIntersectPoints.Add(from + (way * along));
            }
        }
    }

    /// <summary>Its corners say where they stand in the grid; the shader moves them to the water.</summary>
    private Mesh CreatePlaneMesh()
    {
        var places = new Vector3[planeVertexCountX * planeVertexCountY];
        var quads = new List<int>();
        for (int i = 0; i < places.Length; i++)
        {
            int column = i % planeVertexCountX, row = i / planeVertexCountX;
            places[i] = new Vector3(column / (planeVertexCountX - 1f), row / (planeVertexCountY - 1f), 0f);
            if (column > 0 && row > 0) quads.AddRange([i - planeVertexCountX - 1, i - 1, i, i - planeVertexCountX]);
        }
        var plane = new Mesh("ProjectedOcean") { Positions = places };
        plane.SetQuads(quads.ToArray());
        return plane;
    }
}

namespace QuillfenVR.Environment;

/// <summary>The open sea: patches of waves around its object, and calm water from there to the horizon. Who floats asks here how high it stands.</summary>
/// <remarks>
/// A patch is one unit of the object's own space, so its scale says how large they are. Map space runs from 0 to 1 across all of them.
/// Patches are laid out anew only when the viewer's place changes, with a teleport.
/// </remarks>
public class PatchOcean : Component
{
    private const int MapUnits = 2, UnderwaterQueue = 3010, UsualQueue = 3002;
    private const float HorizonDistance = 1500f;

    private static readonly PropertyName WaterParams = "_WaterParams", WorldToMapspace = "_WorldToMapspace", SeaDepth = "_SeaDepth";
    private static readonly PropertyName ColorName = "_Color", FoamParams = "_FoamParams", FoamColor = "_FoamColor", CrestsArea = "_MainTex_ST", CrestsParams = "_CrestsParams";
    private static readonly PropertyName UnderwaterWall = "_UnderwaterWallDistance", SdfTexture = "_SDFTex", SdfFoamRange = "_SDFFoamRange", SdfVolume = "_SDFBakerVolume";
    private static readonly PropertyName FoamTexture = "_FoamTexture", OceanWallOffset = "_MSOceanWallOffset", RipplesVolume = "_RipplesVolume";
    private static readonly PropertyName HasShore = "SHORE", HasFoamTexture = "FOAM_TEXTURE", HasRipples = "SDF_RIPPLES", LowPerformance = "LOW_PERFORMANCE_MODE_ON";

    [Authored] private Material material;

    /// <summary>Around here patches have most corners.</summary>
    [Authored] private Vector3 lodViewerWorldspacePosition;

    /// <summary>How many patches there are from the middle to each side.</summary>
    [Authored] private int gridQuadrantSize = 4;

    // Cells along a patch's side, far away and at the viewer.
    [Authored] private int lowSubdivision = 8, highSubdivision = 8;

    /// <summary>Metres of water at the object, and how much deeper it is for each metre away.</summary>
    [Authored] private float depth = 1f, slope = 0.02f;

    /// <summary>The colour where it is deep. Its alpha says how much it counts against the sea's own blue.</summary>
    [Authored] private Color color;

    /// <summary>From below, the water ends in a wall so far from the viewer; 1 is at the last patches.</summary>
    [Authored] private float underwaterWallDistance = 1f;

    // The small ripples: how dense they are, and how they wander.
    [Authored] private Vector2 crestsUVScale = Vector2.One, crestsUVOffset;
    [Authored] private float crestsDistortion = 0.28f, crestsDistortionSpeed = 0.049f;

    /// <summary>How many waves there are, as an angle across map space.</summary>
    [Authored] private float displacementUVScale = 123.42f;

    /// <summary>The water rises by up to half of it; 0 is a flat sea.</summary>
    [Authored] private float displacementMaxHeight = 0.15f;
    [Authored] private bool flippedRenderQueueForUnderWaterCamera, useLowPerformance;

    // White caps in strong wind: between which heights they begin and are whole, 0 to 1; how dense and how fast they are.
    [Authored] private Color foamColor;
    [Authored] private float foamMin, foamMax, foamScale, foamScrollSpeed;

    /// <summary>Their pattern. Without one, chance breaks them up.</summary>
    [Authored] private Texture foamTexture;

    /// <summary>Metres of water over the ground where the foam along a shore ends, and where its outer line lies.</summary>
    [Authored] private float sdfFoamStart = 0.05f, sdfFoamEnd = 0.17f;

    /// <summary>The ground near its surface: it shapes the shoreline.</summary>
    [Authored] private SDFSliceAsset sdfSlice;

    /// <summary>Ground around which rings of ripples run, as far as it is near the viewer.</summary>
    [Authored] private SDFSliceAsset ripplesSDFSlice;

    private Material instancedMaterial, instancedSDFRipplesMaterial;
    private PatchGroup[] patchGroups = [];
    private Matrix4x4 worldToMapspace;

    // ---- what others set; most of it shows with the next refresh ----

    public Color Color { get => color; set => color = value; }
    public float UnderwaterWallDistance { get => underwaterWallDistance; set => underwaterWallDistance = value; }
    public Vector2 CrestsUVScale { get => crestsUVScale; set => crestsUVScale = value; }
    public Vector2 CrestsUVOffset { get => crestsUVOffset; set => crestsUVOffset = value; }
    public float CrestsDistortion { get => crestsDistortion; set => crestsDistortion = value; }
    public float CrestsDistortionSpeed { get => crestsDistortionSpeed; set => crestsDistortionSpeed = value; }
    public float DisplacementUVScale { get => displacementUVScale; set => displacementUVScale = value; }

    /// <summary>Counts at once for those who ask for heights.</summary>
    public float DisplacementMaxHeight { get => displacementMaxHeight; set => displacementMaxHeight = value; }
    public bool FlippedRenderQueueForUnderWaterCamera { get => flippedRenderQueueForUnderWaterCamera; set => flippedRenderQueueForUnderWaterCamera = value; }

    public Vector3 LODViewerWorldspacePosition
    {
        get => lodViewerWorldspacePosition;
        set
        {
            lodViewerWorldspacePosition = value;
            Rebuild();
        }
    }

    public int GridQuadrantSize { get => gridQuadrantSize; set => Rebuild(ref gridQuadrantSize, value); }
    public int LowSubdivision { get => lowSubdivision; set => Rebuild(ref lowSubdivision, value); }
    public int HighSubdivision { get => highSubdivision; set => Rebuild(ref highSubdivision, value); }

    public bool UseLowPerformance
    {
        get => useLowPerformance;
        set
        {
            if (useLowPerformance == value) return;

            useLowPerformance = value;
            UpdateOceanMaterial();
        }
    }

    public Material Material
    {
        get => material;
        set
        {
            material = value;
            CreateMaterialInstance();
            UpdateOceanMaterial();
        }
    }

    // ---- heights ----

    public float SampleWorldspaceOceanHeight(Vector3 position) => Transform.Position.y + SampleLocalspaceOceanHeight(position);

    /// <summary>How far the water stands over the ocean's own height at a place in the world.</summary>
    public float SampleLocalspaceOceanHeight(Vector3 position)
    {
        if (displacementMaxHeight == 0f) return 0f;

        if (worldToMapspace[3, 3] == 0f)
        {
            Log.Error($"WorldToMapspace matrix on PatchOcean was not valid, recalculating ({SceneObject.Scene.Name}'s ocean)", SceneObject);
            worldToMapspace = CalculateWorldToMapspace();
        }
        // The shader moves the waves by the same rule.
        var place = worldToMapspace.Point(position);
        float moved = Time.Now / 20f * 36.5f;
        float wave = (MathF.Sin((place.x * displacementUVScale) + moved) + MathF.Cos((place.z * displacementUVScale) + moved)) / 2f;
        return displacementMaxHeight * ((wave * 0.5f) + 0.5f) * 0.5f;
    }

    /// <summary>Tells the shaders of water and of what lies in it.</summary>
    public static void SetGlobalWaterParams(float surfaceHeight, float waveHeight, float displacementScale) =>
        Shader.Globals.SetVector(WaterParams, new Vector4(surfaceHeight, waveHeight * 0.5f, displacementScale, 0f));

    // ---- patches by number: quadrant, row and column ----

    public int CalculatePatchIdentifier(int quadrant, int x, int z) => x + (gridQuadrantSize * (z + (quadrant * gridQuadrantSize)));

    public (int Quadrant, int X, int Z) DecomposePatchIdentifier(int identifier) =>
        (identifier / (gridQuadrantSize * gridQuadrantSize), identifier % gridQuadrantSize, identifier / gridQuadrantSize % gridQuadrantSize);

    /// <summary>The patch's corner in the ocean's own space.</summary>
    public Vector3 CalculatePatchLocalPosition(int quadrant, int x, int z) =>
        new(x - (quadrant % 2 == 0 ? gridQuadrantSize : 0), 0f, z - (quadrant < 2 ? gridQuadrantSize : 0));

    public Vector3 CalculatePatchLocalPosition(int identifier)
    {
        var (quadrant, x, z) = DecomposePatchIdentifier(identifier);
        return CalculatePatchLocalPosition(quadrant, x, z);
    }

    /// <summary>The largest power of two that isn't above it, at least 1.</summary>
    public static int GetBy2(int n) => n <= 1 ? 1 : 1 << (int)MathF.Log2(n);

    // ---- life ----

    protected override void OnCreated()
    {
        CreateMaterialInstance();
        Add<OceanSurface>().Ocean = this;
        UpdateOceanMaterial();
    }

    protected override void OnEnabled() => UpdateOceanMaterial();
    protected override void OnDisabled() => SetGlobalWaterParams(0f, 0f, 0f);

    protected override void OnDestroyed()
    {
        Destroy(instancedMaterial);
        Destroy(instancedSDFRipplesMaterial);
        ForgetPatches();
    }

    protected override void OnBeforeCull(Camera camera)
    {
        // Under water, the surface lies behind what floats before the viewer.
        bool isBelow = camera.Transform.Position.y < Transform.Position.y;
        if (instancedMaterial == null) return;

        instancedMaterial.RenderQueue = instancedSDFRipplesMaterial.RenderQueue = isBelow != flippedRenderQueueForUnderWaterCamera
            ? UnderwaterQueue
            : UsualQueue;
    }

    /// <summary>Shows all settings, and the place to which the ocean was moved.</summary>
    public void UpdateOceanMaterial()
    {
        if (instancedMaterial == null) return;

        if (patchGroups.Length == 0) CreatePatchGroups();
        ShowSurface();

        var water = instancedMaterial;
        water.SetKeyword(LowPerformance, useLowPerformance || FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile);
        water.SetVector(SeaDepth, new Vector4(depth, slope, Transform.Position.x, Transform.Position.z));
        water.SetColor(ColorName, color.Linear);
        water.SetVector(FoamParams, new Vector4(foamMin, foamMax, foamScale, foamScrollSpeed));
        water.SetColor(FoamColor, foamColor.Linear);
        water.SetTexture(FoamTexture, foamTexture);
        water.SetKeyword(HasFoamTexture, foamTexture != null);
        water.SetVector(CrestsArea, new Vector4(crestsUVScale.x * 20f, crestsUVScale.y * 20f, crestsUVOffset.x, crestsUVOffset.y));
        water.SetVector(CrestsParams, new Vector4(crestsDistortion, crestsDistortionSpeed, 0f, 0f));
        var viewer = worldToMapspace.Point(lodViewerWorldspacePosition);
        water.SetVector(OceanWallOffset, new Vector4(-viewer.x, -viewer.z, 0f, 0f));
        water.SetFloat(UnderwaterWall, underwaterWallDistance);
        water.SetKeyword(HasShore, sdfSlice is { Texture: not null });
        if (sdfSlice is { Texture: not null } shore)
        {
            water.SetTexture(SdfTexture, shore.Texture);
            water.SetVector(SdfFoamRange, new Vector4(sdfFoamStart, sdfFoamEnd, 0f, 0f));
            water.SetVector(SdfVolume, AreaOf(shore));
        }
        instancedSDFRipplesMaterial.CopyFrom(water);
        instancedSDFRipplesMaterial.SetKeyword(HasRipples, ripplesSDFSlice is { Texture: not null });
        if (ripplesSDFSlice is { Texture: not null } ground)
        {
            instancedSDFRipplesMaterial.MainTexture = ground.Texture;
            instancedSDFRipplesMaterial.SetVector(RipplesVolume, AreaOf(ground));
        }
        foreach (var group in patchGroups) group.Place(this);
    }

    /// <summary>Tells the shaders where it lies and how it moves.</summary>
    internal void ShowSurface()
    {
        worldToMapspace = CalculateWorldToMapspace();
        Shader.Globals.SetMatrix(WorldToMapspace, worldToMapspace);
        SetGlobalWaterParams(Transform.Position.y, displacementMaxHeight, displacementUVScale);
    }

    internal void Emit(DrawList list, Material replacement)
    {
        // Patches don't cover each other: those of one mesh are drawn in one go.
        int order = -patchGroups.Length;
        foreach (var group in patchGroups)
        {
            order++;
            var material = replacement != null ? replacement : group.IsNear ? instancedSDFRipplesMaterial : instancedMaterial;
            foreach (ref readonly var place in group.ObjectToWorldMatrices.AsSpan()) list.Add(group.Mesh, 0, material, place, sortingOrder: order);
        }
    }

    private static Vector4 AreaOf(SDFSliceAsset slice) => new(slice.Position.x, slice.Position.z, slice.Size.x, slice.Size.y);

    private Matrix4x4 CalculateWorldToMapspace()
    {
        float size = 1f / (MapUnits * gridQuadrantSize);
        return Matrix4x4.PositionRotationScale(new Vector3(0.5f, 0f, 0.5f), Quaternion.Identity, new Vector3(size, 1f, size)) * Transform.ToWorld.Inverse;
    }

    private void CreateMaterialInstance()
    {
        Destroy(instancedMaterial);
        Destroy(instancedSDFRipplesMaterial);
        (instancedMaterial, instancedSDFRipplesMaterial) = material == null ? (null, null) : (new Material(material), new Material(material));
    }

    private void Rebuild(ref int setting, int value)
    {
        if (setting == value) return;

        setting = value;
        Rebuild();
    }

    private void Rebuild()
    {
        ForgetPatches();
        UpdateOceanMaterial();
    }

    private void ForgetPatches()
    {
        foreach (var group in patchGroups) Destroy(group.Mesh);
        patchGroups = [];
    }

    private void CreatePatchGroups()
    {
        var viewer = Transform.ToLocalPoint(
            new Vector3(
                lodViewerWorldspacePosition.x, MathF.Max(lodViewerWorldspacePosition.y, Transform.Position.y), lodViewerWorldspacePosition.z));
        float reach = gridQuadrantSize * MathF.Sqrt(2f);
        var groups = new Dictionary<(int Cells, bool IsNear), List<int>>();
        for (int patch = 0; patch < 4 * gridQuadrantSize * gridQuadrantSize; patch++)
        {
            var way = CalculatePatchLocalPosition(patch) + new Vector3(0.5f, 0f, 0.5f) - viewer;
            float distance = way.Length / reach;
            // Beyond its reach one cell is enough; without any, the sea would have a hole.
            int cells = distance >= 1f ? 1 : GetBy2((int)Maths.Lerp(highSubdivision, lowSubdivision, MathF.Pow(distance, 0.15f)));
            var group = (cells, new Vector2(way.x, way.z).Length <= 1f);
            if (!groups.TryGetValue(group, out var members)) groups[group] = members = [];
            members.Add(patch);
        }
        patchGroups =
        [
            .. groups.Select(static g => new PatchGroup(Mesh.Grid("Patch", g.Key.Cells + 1, static t => (t + 1f) / 2f), [.. g.Value], g.Key.IsNear)),
            new PatchGroup(MakeHorizon(), [], isNear: false),
        ];
    }

    /// <summary>A frame of calm water around the patches.</summary>
    private Mesh MakeHorizon()
    {
        float near = gridQuadrantSize, far = HorizonDistance / Transform.WorldScale.x;
        float[] lines = [-far, -near * 5f, -near, near, near * 5f, far];
        var corners = new Vector3[36];
        var quads = new List<int>();
        for (int i = 0; i < 36; i++)
        {
            int column = i % 6, row = i / 6;
            corners[i] = new Vector3(lines[column], 0f, lines[row]);
            if (column > 0 && row > 0 && (column != 3 || row != 3)) quads.AddRange([i - 7, i - 1, i, i - 6]);
        }
        var horizon = new Mesh("Horizon") { Positions = corners };
        horizon.SetQuads(quads.ToArray());
        return horizon;
    }

    /// <summary>Patches with equally many cells. One without patches stands at the ocean itself.</summary>
    private sealed class PatchGroup(Mesh mesh, int[] identifiers, bool isNear)
    {
        /// <summary>At the viewer's feet, where ripples are seen.</summary>
        public readonly bool IsNear = isNear;
        public readonly Mesh Mesh = mesh;
        public readonly Matrix4x4[] ObjectToWorldMatrices = new Matrix4x4[Math.Max(identifiers.Length, 1)];

        public void Place(PatchOcean ocean)
        {
            ObjectToWorldMatrices[0] = ocean.Transform.ToWorld;
            for (int i = 0; i < identifiers.Length; i++)
                ObjectToWorldMatrices[i] = ocean.Transform.ToWorld
                    * Matrix4x4.PositionRotationScale(ocean.CalculatePatchLocalPosition(identifiers[i]), Quaternion.Identity, Vector3.One);
        }
    }
}

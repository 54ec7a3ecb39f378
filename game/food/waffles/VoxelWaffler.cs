using System.Collections;
using QuillfenVR;

/// <summary>One shape of a waffle: its cells, its skin with the picture on it, and its colliders.</summary>
[Needs(typeof(MeshRenderer))]
public class VoxelWaffler : Component
{
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private int xSize = 12, ySize = 12;

    /// <summary>Metres.</summary>
    [Authored] private float cellSize = 0.015f;
    [Authored] private float insetMod = 0.3f;

    /// <summary>Lets hands take the waffle a little beyond its edge.</summary>
    [Authored] private InteractableColliderPointer triggerColliderPrefab;
    [Authored] private Color waffleOuterColor = new(1f, 0.92156863f, 0.015686275f), waffleInnerColor = new(1f, 0f, 0f);

    private static Task warmUp;

    private bool[,] cellDatas;
    private Vector3 centerOffset;
    private bool hasMaterialOverride;
    private Transform colliderRoot;
    private readonly List<Collider> allColliders = [];
    private Mesh waffleMesh;
    private Material waffleMaterial;
    private Texture texture;

    public MeshRenderer MeshRenderer => meshRenderer;

    protected override void OnCreated() => UpdateCenterOffset();

    protected override void OnDestroyed()
    {
        if (waffleMesh is not null) DestroyNow(waffleMesh);
        if (waffleMaterial is not null && !hasMaterialOverride) DestroyNow(waffleMaterial);
    }

    /// <summary>Bakes a first shape aside, so that nobody waits for it at the iron.</summary>
    public static void PreInitializeAsyncTaskSetup() =>
        warmUp ??= Task.Run(static () => WaffleShape.Bake(new bool[,] { { true, true }, { true, false } }, 1f, 0f, Color.White, Color.White));

    public void SetSize(int columns, int rows, float metres)
    {
        (xSize, ySize, cellSize) = (columns, rows, metres);
        UpdateCenterOffset();
        if (meshRenderer.Mesh == null) meshRenderer.Mesh = waffleMesh ??= new Mesh("Waffle"); // a hand may be on it before it is baked
    }

    public void UpdateCenterOffset() => centerOffset = 0.5f * cellSize * new Vector3(xSize, ySize, 0f);

    /// <summary>From the lowest left corner of its cells to its middle.</summary>
    public Vector3 GetCenterOffset() => centerOffset;

    public bool[,] GetCellDatas() => cellDatas;
    public bool GetCellState(int x, int y) => cellDatas[x, y];
    public void SetCellDatas(bool[,] cells) => cellDatas = cells;
    public List<Collider> GetColliders() => allColliders;

    /// <summary>Row after row, the lowest first.</summary>
    public void SetCellDatas(bool[] flat)
    {
        cellDatas = new bool[xSize, ySize];
        for (int i = 0; i < Math.Min(flat.Length, cellDatas.Length); i++) cellDatas[i % xSize, i / xSize] = flat[i];
    }

    /// <summary>The picture of both sides. It stays its giver's.</summary>
    public void SetTexture(Texture picture)
    {
        texture = picture;
        if (waffleMaterial is not null) waffleMaterial.MainTexture = picture;
    }

    /// <summary>A material that others wear, too. It gets this shape's picture.</summary>
    public void SetMaterialOverride(Material material)
    {
        if (waffleMaterial is not null && !hasMaterialOverride) DestroyNow(waffleMaterial);
        (waffleMaterial, hasMaterialOverride) = (material, true);
    }

    /// <summary>The cells that the picture covers.</summary>
    public bool[,] GetCellDatasFromTex()
    {
        if (texture != null) cellDatas = WaffleShape.CellsOf(texture.Bytes, texture.Width, texture.Height, xSize, ySize);
        return cellDatas;
    }

    /// <summary>Far more than it takes, and the same on every machine, so that the same run ends the same.</summary>
    private const float SecondsToBake = 0.1f;

    /// <summary>Bakes the shape; a bitten one has lost its upper half, and stays hidden. It takes some frames, or none.</summary>
    public IEnumerator Voxelize(bool makeBiteMesh, bool instant)
    {
        if (cellDatas is null || cellDatas.Length != xSize * ySize) GetCellDatasFromTex();
        if (makeBiteMesh) RemoveUpperHalf();
        var (cells, size, inset, outer, inner) = (cellDatas, cellSize, insetMod, waffleOuterColor, waffleInnerColor);
        WaffleShape.Skin skin;
        if (instant) skin = WaffleShape.Bake(cells, size, inset, outer, inner);
        else
        {
            var baking = Task.Run(() => WaffleShape.Bake(cells, size, inset, outer, inner));
            yield return Wait.Seconds(SecondsToBake);
            skin = baking.GetAwaiter().GetResult();
        }
        if (this == null) yield break;

        cellDatas = skin.Solid;
        Show(skin);
        if (!instant) yield return null;

        BuildColliders();
        SceneObject.SetActive(!makeBiteMesh);
    }

    /// <summary>Whole blocks only: half a pocket would leak syrup.</summary>
    private void RemoveUpperHalf()
    {
        int half = ySize / 2, highest = half % 2 == 0 ? half - 1 : half;
        for (int x = 0; x < xSize; x++)
            for (int y = highest + 1; y < ySize; y++) cellDatas[x, y] = false;
    }

    private void Show(WaffleShape.Skin skin)
    {
        waffleMesh ??= new Mesh("Waffle");
        waffleMesh.Clear();
        waffleMesh.Positions = skin.Positions;
        waffleMesh.Colors = skin.Colors;
        waffleMesh.Uv = skin.Uv;
        waffleMesh.SetQuads(skin.Quads);
        waffleMesh.ComputeNormals();
        WearMaterial();
    }

    private void WearMaterial()
    {
        waffleMaterial ??= new Material(meshRenderer.SharedMaterial);
        waffleMaterial.MainTexture = texture;
        (meshRenderer.Mesh, meshRenderer.SharedMaterial) = (waffleMesh, waffleMaterial);
    }

    /// <summary>A box for each run of cells in a row, a little larger than the run; a full waffle is one box.</summary>
    private void BuildColliders()
    {
        if (colliderRoot is not null) DestroyNow(colliderRoot.SceneObject);
        allColliders.Clear();
        colliderRoot = new SceneObject("ColliderRoot", Transform) { Layer = SceneObject.Layer }.Transform;
        if (!cellDatas.Cast<bool>().Contains(false))
        {
            AddCollider(0, xSize, 0, ySize);
            return;
        }
        for (int y = 0; y < ySize; y++)
        {
            for (int x = 0, run; x < xSize; x += run + 1)
            {
                for (run = 0; x + run < xSize && cellDatas[x + run, y]; run++) { }
                if (run > 0) AddCollider(x, run, y, 1);
            }
        }
    }

    private void AddCollider(int x, int columns, int y, int rows)
    {
        var box = new SceneObject("Collider", colliderRoot) { Layer = SceneObject.Layer }.Add<BoxCollider>();
        box.Center = (cellSize * new Vector3(x + (columns * 0.5f), y + (rows * 0.5f), 0.75f)) - centerOffset;
        box.Size = cellSize * new Vector3(columns + 1, rows + 1, 1.5f);
        allColliders.Add(box);
        AddGrip(box);
    }

    private void AddGrip(BoxCollider box)
    {
        var grip = triggerColliderPrefab.Copy(colliderRoot);
        grip.SetGrabbableItem(GetAbove<GrabbableItem>(includeInactive: true));
        var reach = grip.Get<BoxCollider>();
        (reach.Center, reach.Size) = (box.Center, box.Size + (0.5f * cellSize * Vector3.One));
    }

    /// <summary>Without baking anew. Give it a picture of its own.</summary>
    public void CopyFrom(VoxelWaffler source)
    {
        SetSize(source.xSize, source.ySize, source.cellSize);
        if (source.hasMaterialOverride) SetMaterialOverride(source.waffleMaterial);
        cellDatas = (bool[,])source.cellDatas.Clone();
        if (waffleMesh is not null) DestroyNow(waffleMesh);
        waffleMesh = source.waffleMesh.Copy();
        WearMaterial();
        BuildColliders();
        SceneObject.SetActive(source.SceneObject.ActiveSelf);
    }
}

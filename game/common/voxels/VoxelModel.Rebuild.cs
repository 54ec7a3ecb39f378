/*
 * Builds one bevelled mesh from the filled cells and gives cells the colliders, liquid triggers
 * and attach points that their surroundings call for. Rebuild walks the grid, hands dirty cells to
 * RebuildCell and joins the vertex lists kept in the filled ones, so an untouched cell costs no
 * more than a copy. RebuildCell adds the faces first, because the collider depends on whether
 * there are any. What a cell no longer needs goes back to a pool. OnCreated must come first, as it
 * makes the mesh and pools, then Reset, which makes the cells.
 */
using System.Runtime.InteropServices;
using QuillfenVR;

// What the player sees and touches of the grid. Only cells that have changed are made anew.
public partial class VoxelModel
{
    private const int DefaultPoolSize = 64;
    private const float AttachTriggerRadius = 0.025f, ColliderContactOffset = 0.001f;

    [Authored] private VoxelCellCollider cellColliderPrefab;
    [Authored] private VoxelLiquidTrigger liquidTriggerPrefab;
    [Authored] private MeshRenderer meshFilter;

    /// <summary>Lets things be put on all faces: the item on which they hang, and how.</summary>
    [Authored] private bool addAttachPoints = true;
    [Authored] private AttachItem attachItem;
    [Authored] private AttachRelationData allowedRelationData;

    private readonly List<Vector3> rebuildVertices = [], rebuildNormals = [];
    private readonly List<Color> rebuildColors = [];
    /// <summary>
    /// Holds 0, 1, 2 and so on. Rebuild doesn't clear it, but lengthens it when needed and uses as
    /// much of its start as there are vertices.
    /// </summary>
    private readonly List<int> rebuildCorners = [];
    private readonly List<AttachPoint> attachPoints = [], attachPointPool = [];
    private CellElementPool<VoxelCellCollider> cellColliderPool;
    private CellElementPool<VoxelLiquidTrigger> liquidTriggerPool;
    private Transform attachPointPoolRoot;
    private Mesh mesh;
    private int nextGeneratedAttachPointIndex;

    /// <summary>Liquid has come down on a cube: what, and the cube's middle in this object's space.</summary>
    public event Action<ParticleImpactZone.ParticleImpactParams, Vector3> OnLiquidHit = delegate { };

    /// <summary>Holds the colliders of all cubes.</summary>
    public Transform ColliderRoot { get; private set; }
    public Transform AttachPointRoot { get; private set; }
    public AttachRelationData AllowedRelationData => allowedRelationData;

    protected override void OnCreated()
    {
        ColliderRoot = new SceneObject("ColliderRoot", Transform).Transform;
        AttachPointRoot = new SceneObject("AttachPointRoot", Transform).Transform;
        attachPointPoolRoot = new SceneObject("AttachPointPoolRoot", Transform).Transform;
        InitializeModularMeshData();
        // The middle lies at minus pivot times size: with a height of 0.8 and a pivot.y of -0.5 it
        // is 0.4 up, and the grid's floor is level with this object. The bevel is added on both
        // sides.
        mesh = new Mesh("VoxelModel") { Bounds = new Bounds(-Vector3.Scale(pivot, GetSize()), GetSize() + (2f * bevelSize * Vector3.One)) };
        meshFilter.Mesh = mesh;
        cellColliderPool = new(cellColliderPrefab, ColliderRoot, DefaultPoolSize);
        liquidTriggerPool = new(liquidTriggerPrefab, ColliderRoot, DefaultPoolSize, trigger => trigger.OnLiquidHit += LiquidTrigger_OnLiquidHit);
    }

    protected override void OnDestroyed() => Destroy(mesh);

    private void LiquidTrigger_OnLiquidHit(ParticleImpactZone.ParticleImpactParams impact, Vector3 cellLocalPosition) => OnLiquidHit(impact, cellLocalPosition);

    /// <summary>Brings all edits to light.</summary>
    public void Rebuild()
    {
        rebuildVertices.Clear();
        rebuildNormals.Clear();
        rebuildColors.Clear();
        var offset = CalculateModelOffset();
        for (int x = 0; x < resolutionX; x++)
            for (int y = 0; y < resolutionY; y++)
                for (int z = 0; z < resolutionZ; z++)
                {
                    var cell = cells[x, y, z];
                    if (cell.IsDirty) RebuildCell(cell, x, y, z, offset + (cellSize * new Vector3(x, y, z)));
                    if (!cell.IsFilled) continue;

                    rebuildVertices.AddRange(cell.Vertices);
                    rebuildNormals.AddRange(cell.Normals);
                    for (int i = 0; i < cell.Vertices.Count; i++) rebuildColors.Add(cell.Color);
                }
        while (rebuildCorners.Count < rebuildVertices.Count) rebuildCorners.Add(rebuildCorners.Count);
        mesh.Clear();
        mesh.Positions = CollectionsMarshal.AsSpan(rebuildVertices);
        mesh.Normals = CollectionsMarshal.AsSpan(rebuildNormals);
        mesh.Colors = CollectionsMarshal.AsSpan(rebuildColors);
        // No vertex is shared, so each four in a row make one quad. If the last rebuild had 400
        // vertices and this one has 240, just the first 240 corners are taken.
        mesh.SetQuads(CollectionsMarshal.AsSpan(rebuildCorners)[..rebuildVertices.Count]);
    }

    private void RebuildCell(CellData cell, int x, int y, int z, Vector3 origin)
    {
        cell.IsDirty = false;
        cell.Vertices.Clear();
        cell.Normals.Clear();
        // An empty cell at the bottom bares the ground, which then takes things and liquid as a
        // cube's top does.
        bool isFloor = !cell.IsFilled && y == 0;
        for (int face = 0; face < 6; face++)
        {
            var normal = faceNormals[face];
            bool isShown = cell.IsFilled && !IsNeighbourFilled(x, y, z, normal);
            if (isShown) AddFace(cell, face, x, y, z, origin);
            if (!addAttachPoints) continue;

            // For the top, half of (0, 1, 0) + (1, 1, 1) is (0.5, 1, 0.5): the middle of that
            // face, counted in cells from the cube's lowest corner.
            if (isShown) PlaceAttachPoint(cell, face, origin + (0.5f * cellSize * (normal + Vector3.One)));
            else if (isFloor && face == Top) PlaceAttachPoint(cell, face, origin + (0.5f * cellSize * new Vector3(1f, 0f, 1f)));
            else RemoveAttachPoint(cell, face);
        }
        PlaceCollider(cell, origin);
        bool isOpenAbove = cell.IsFilled && (y == resolutionY - 1 || !cells[x, y + 1, z].IsFilled);
        PlaceLiquidTrigger(cell, isOpenAbove || isFloor, origin + (cellSize * new Vector3(0.5f, cell.IsFilled ? 1f : 0f, 0.5f)), GetCellLocalPosition(x, y, z));
    }

    /// <summary>
    /// Only the signs count, so a slanted way such as (0.7, 0.7, 0) leads to the cell at x + 1, y +
    /// 1, which lies across an edge. Beyond the grid, IsCellFilled goes by the exposed sides.
    /// </summary>
    private bool IsNeighbourFilled(int x, int y, int z, Vector3 way) => IsCellFilled(x + MathF.Sign(way.x), y + MathF.Sign(way.y), z + MathF.Sign(way.z));

    /// <summary>
    /// Adds four vertices for the face itself and four for each slope that no neighbour hides, so
    /// 20 at most. Vertices and normals must grow in step, since Rebuild joins both lists as they
    /// are.
    /// </summary>
    private void AddFace(CellData cell, int face, int x, int y, int z, Vector3 origin)
    {
        for (int i = 0; i < 4; i++) cell.Vertices.Add(origin + faceBevelSquareVertices[face, i]);
        for (int i = 0; i < 4; i++) cell.Normals.Add(faceNormals[face]);
        for (int edge = 0; edge < 4; edge++)
        {
            var across = faceBevelNormals[face, edge];
            if (IsNeighbourFilled(x, y, z, across)) continue; // it covers the slope

            int next = (edge + 1) % 4;
            cell.Vertices.Add(origin + faceMainSquareVertices[face, edge]);
            cell.Vertices.Add(origin + faceMainSquareVertices[face, next]);
            cell.Vertices.Add(origin + faceBevelSquareVertices[face, next]);
            cell.Vertices.Add(origin + faceBevelSquareVertices[face, edge]);
            for (int i = 0; i < 4; i++) cell.Normals.Add(across);
        }
    }

    private void PlaceCollider(CellData cell, Vector3 origin)
    {
        bool isShown = cell.Vertices.Count > 0;
        // A cube with no face showing has no collider. If that is as before there is nothing to
        // do, because the cell's place stays the same.
        if (isShown == (cell.Collider is not null)) return;

        if (!isShown)
        {
            cellColliderPool.Release(cell.Collider);
            cell.Collider = null;
            return;
        }
        cell.Collider = cellColliderPool.Take();
        cell.Collider.Transform.LocalPosition = origin + (0.5f * cellSize * Vector3.One);
        (cell.Collider.Collider.Size, cell.Collider.Collider.ContactOffset) = (cellSize * Vector3.One, ColliderContactOffset);
    }

    private void PlaceLiquidTrigger(CellData cell, bool isOpen, Vector3 position, Vector3 middle)
    {
        if (isOpen)
        {
            if (cell.LiquidTrigger is null)
            {
                cell.LiquidTrigger = liquidTriggerPool.Take();
                cell.LiquidTrigger.SetCellLocalPos(middle);
                // A slab a tenth of a cell high. Raising its centre by half of that, 0.05 of a
                // cell, sets its underside on the surface.
                var box = cell.LiquidTrigger.BoxCollider;
                (box.Size, box.Center) = (cellSize * new Vector3(1f, 0.1f, 1f), cellSize * 0.05f * Vector3.Up);
            }
            // Also done for a trigger that was already there: when a bottom cube is carved away,
            // the surface drops from its top to the ground, one cellSize lower.
            cell.LiquidTrigger.Transform.LocalPosition = position;
        }
        else if (cell.LiquidTrigger is not null)
        {
            liquidTriggerPool.Release(cell.LiquidTrigger);
            cell.LiquidTrigger = null;
        }
    }

    // ---- where things can be put ----
    private void PlaceAttachPoint(CellData cell, int face, Vector3 position)
    {
        // A point that stays where it was keeps what hangs on it, as the distance is 0. In the
        // bottom layer the top point moves between ground and cube top, a whole cellSize, which is
        // over the limit of half a cell, so its children are destroyed.
        var point = cell.AttachPoints[face];
        if (point == null)
        {
            point = cell.AttachPoints[face] = FetchAttachPoint();
            point.Transform.SetParent(AttachPointRoot);
            point.Transform.LocalRotation = Quaternion.LookRotation(faceNormals[face], Vector3.Up);
            attachPoints.Add(point);
        }
        // A cube has grown out of the floor on which something stood, or has gone from under it.
        else if (Vector3.Distance(point.Transform.LocalPosition, position) > 0.5f * cellSize) point.DestroyChildren(playEffects: true);
        point.Transform.LocalPosition = position;
    }

    private AttachPoint FetchAttachPoint()
    {
        if (attachPointPool is not [.., var last])
        {
            var made = attachItem.CreateSphereAttachPoint(
                $"VoxelModelAttachPoint_{nextGeneratedAttachPointIndex++}", Vector3.Zero, Quaternion.Identity, AttachTriggerRadius, Vector3.Zero);
            made.AddAllowedRelation(allowedRelationData, AttachRelationRole.Parent);
            made._MarkAsProcedural();
            made.SerializeChildAttachments = false; // the next day this face may be somewhere else
            return made;
        }
        attachPointPool.RemoveAt(attachPointPool.Count - 1);
        last.SceneObject.SetActive(true);
        return last;
    }

    private void RemoveAttachPoint(CellData cell, int face)
    {
        if (cell.AttachPoints[face] is not { } point) return;

        cell.AttachPoints[face] = null;
        // Remove tells whether the point was still in use, so it can't get into the pool twice.
        if (point && attachPoints.Remove(point)) PutAside(point);
    }

    private void ClearAttachPoints()
    {
        // PutAside must leave attachPoints alone, because changing a list while walking through it
        // throws. The cells keep their references here, but Reset, which calls this, then replaces
        // them all.
        foreach (var point in attachPoints)
            if (point) PutAside(point);
        attachPoints.Clear();
    }

    private void PutAside(AttachPoint point)
    {
        // Emptied before it is pooled, or its things would turn up on the face that gets the point
        // next.
        point.DestroyChildren(playEffects: true);
        point.SceneObject.SetActive(false);
        point.Transform.SetParent(attachPointPoolRoot);
        attachPointPool.Add(point);
    }
}

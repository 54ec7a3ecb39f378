/*
 * Covers the occupied cells of a grid with box colliders, as few as simple merging gives.
 * SetCellOccupied is the way in: it covers a new cell with a box of its own, or takes a box away
 * and covers the rest around the hole. New boxes become merge candidates, and merge steps join
 * them with neighbours, at once or spread over time. The cells array names the box over each cell,
 * while a box's extent is read back from its own position and size, so the two must change
 * together. Boxes come from a pool and return to it; OnCreated must have run before cells are
 * used.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Gives a grid of cells its shape with few boxes: those that line up become one, and one that gets a hole falls into up to six.</summary>
public class VoxelMergedCollider : Component
{
    private const float SecondsPerNewCollider = 0.2f;

    [Authored] private Vector3Int resolution = new(4, 4, 4);
    [Authored] private float cellSize = 0.1f;

    /// <summary>Where the grid's axes lead in this object's space.</summary>
    [Authored] private Vector3 xAxis = Vector3.Right, yAxis = Vector3.Up, zAxis = Vector3.Forward;

    /// <summary>Idle boxes kept ready, so that many changes at once cost little.</summary>
    [Authored] private int colliderPoolSize = 24;
    [Authored] private bool fullyReplenishPoolOnEnable = true;

    /// <summary>Seconds between two merges; 0 merges everything at once.</summary>
    [Authored] private float mergeStepInterval;
    [Authored] private SurfaceMaterial colliderMaterial;

    private readonly Queue<BoxCollider> pooledColliders = new();
    private readonly HashSet<BoxCollider> deployedColliders = [];
    /// <summary>
    /// The box at the front is the one that grows. Leftovers survive OnDisabled, and OnEnabled
    /// takes them up again.
    /// </summary>
    private readonly List<BoxCollider> mergeCandidates = [];
    private BoxCollider[,,] cells;
    private Matrix4x4 gridToLocalSpaceMatrix = Matrix4x4.Identity, localToGridSpaceMatrix = Matrix4x4.Identity;
    private SceneObject pooledCollidersParent;
    private Routine replenishColliderPoolCoroutine, updateMergesCoroutine;

    /// <summary>
    /// A live view, not a copy: it changes as cells are set and boxes merge.
    /// </summary>
    public IReadOnlyCollection<BoxCollider> DeployedColliders => deployedColliders;

    protected override void OnCreated()
    {
        pooledCollidersParent = new SceneObject("_VoxelColliderPool", Transform); // of the same place, whatever is loaded just now
        // Boxes are not switched off one by one when they return; being below this inactive object
        // is what takes them out of play.
        pooledCollidersParent.SetActive(false);
        cells = new BoxCollider[resolution.x, resolution.y, resolution.z];
        // Each column is one grid axis, scaled to a cell. The axes must be independent and
        // cellSize not zero, or the matrix has no inverse for the way back.
        for (int row = 0; row < 3; row++)
        {
            gridToLocalSpaceMatrix[row, 0] = xAxis[row] * cellSize;
            gridToLocalSpaceMatrix[row, 1] = yAxis[row] * cellSize;
            gridToLocalSpaceMatrix[row, 2] = zAxis[row] * cellSize;
        }
        localToGridSpaceMatrix = gridToLocalSpaceMatrix.Inverse;
    }

    protected override void OnEnabled()
    {
        ReplenishColliderPool(fullyReplenishPoolOnEnable);
        UpdateMerges();
    }

    protected override void OnDisabled()
    {
        Stop(replenishColliderPoolCoroutine);
        Stop(updateMergesCoroutine);
    }

    protected override void OnDestroyed() => Destroy(pooledCollidersParent);

    // ---- cells ----
    public bool IsCellOccupied(int x, int y, int z) => GetColliderContainingCell(x, y, z) is not null;
    public bool IsCellOccupied(Vector3Int coords) => IsCellOccupied(coords.x, coords.y, coords.z);
    public BoxCollider GetColliderContainingCell(Vector3Int coords) => GetColliderContainingCell(coords.x, coords.y, coords.z);

    /// <summary>The box that covers a cell; null for a free one, and outside the grid.</summary>
    public BoxCollider GetColliderContainingCell(int x, int y, int z) => IsInside(x, y, z) ? cells[x, y, z] : null;

    /// <summary>
    /// The cast turns a negative index into a huge number, so one comparison checks both ends: -1
    /// becomes 4294967295 and fails.
    /// </summary>
    private bool IsInside(int x, int y, int z) => (uint)x < resolution.x && (uint)y < resolution.y && (uint)z < resolution.z;

    public void SetCellOccupied(int x, int y, int z, bool occupied) => SetCellOccupied(new(x, y, z), occupied);

    public void SetCellOccupied(Vector3Int coords, bool occupied)
    {
        if (!IsInside(coords.x, coords.y, coords.z) || IsCellOccupied(coords) == occupied) return;

        if (occupied) Cover(coords, Vector3Int.One);
        else
        {
            // The box must be fetched before its cell is cleared, as the cell is the way to find
            // it. The box's other cells still point to it until SplitCollider covers them anew.
            var box = GetColliderContainingCell(coords);
            cells[coords.x, coords.y, coords.z] = null;
            ReturnColliderToPool(box);
            SplitCollider(box, coords);
        }
        UpdateMerges();
    }

    private void Cover(Vector3Int min, Vector3Int size)
    {
        // A hole at the face of a box leaves nothing on that side, so empty slabs are expected
        // here.
        if (size.x <= 0 || size.y <= 0 || size.z <= 0) return;

        var box = FetchColliderFromPool(min, size);
        TransferCells(min, size, box);
        mergeCandidates.Add(box);
    }

    private void TransferCells(Vector3Int min, Vector3Int size, BoxCollider to)
    {
        for (int x = min.x; x < min.x + size.x; x++)
            for (int y = min.y; y < min.y + size.y; y++)
                for (int z = min.z; z < min.z + size.z; z++) cells[x, y, z] = to;
    }

    /// <summary>Covers what is left of a box around a hole: slabs across x, then y, then z.</summary>
    private void SplitCollider(BoxCollider box, Vector3Int hole)
    {
        // All bounds are read before the first Cover. The box is already in the pool, and Cover
        // may fetch that very one and give it a new place and size. A 3x3x3 box from 0,0,0 with
        // its hole at 1,1,1 leaves slabs of 9, 9, 3, 3, 1 and 1 cells, which is 26; with the hole
        // at 0,0,0 only three remain, of 18, 6 and 2.
        Vector3Int min = GetColliderGridSpaceMin(box), size = GetColliderGridSpaceSize(box), max = min + size;
        Cover(min, new(hole.x - min.x, size.y, size.z));
        Cover(new(hole.x + 1, min.y, min.z), new(max.x - hole.x - 1, size.y, size.z));
        Cover(new(hole.x, min.y, min.z), new(1, hole.y - min.y, size.z));
        Cover(new(hole.x, hole.y + 1, min.z), new(1, max.y - hole.y - 1, size.z));
        Cover(new(hole.x, hole.y, min.z), new(1, 1, hole.z - min.z));
        Cover(new(hole.x, hole.y, hole.z + 1), new(1, 1, max.z - hole.z - 1));
    }

    // ---- grid and space ----
    public Vector3 GridToLocalSpace(Vector3 grid) => gridToLocalSpaceMatrix.Vector(grid);
    /// <summary>
    /// Rounding absorbs float errors, so that 2.9999 reads as 3. It gives the nearest grid corner,
    /// not the cell around a point: with cells of 0.1, an x of 0.17 on the default axis gives 2,
    /// though it lies in cell 1.
    /// </summary>
    public Vector3Int LocalToGridSpace(Vector3 pos) => Vector3Int.Round(localToGridSpaceMatrix.Vector(pos));
    public Vector3Int GetColliderGridSpaceMin(BoxCollider col) => LocalToGridSpace(col.Transform.LocalPosition);
    public Vector3Int GetColliderGridSpaceSize(BoxCollider col) => LocalToGridSpace(col.Size);
    public Vector3Int GetColliderGridSpaceMax(BoxCollider col) => GetColliderGridSpaceMin(col) + GetColliderGridSpaceSize(col);

    private void Place(BoxCollider box, Vector3Int min, Vector3Int size)
    {
        box.Transform.LocalPosition = GridToLocalSpace(min);
        box.Size = GridToLocalSpace(size);
        // The centre is moved by half the size so that the object's position marks the lowest
        // corner, which GetColliderGridSpaceMin relies on. From x = 1 and two cells long, with
        // cells of 0.1: position 0.1, size 0.2, centre 0.1.
        box.Center = box.Size * 0.5f;
    }

    // ---- merging ----

    /// <summary>Looks at all boxes again, for those that could be one.</summary>
    public void ForceFullMergeCheck()
    {
        Stop(updateMergesCoroutine);
        mergeCandidates.Clear();
        // Copied, because merging removes boxes from the deployed set.
        mergeCandidates.AddRange(deployedColliders);
        UpdateMerges();
    }

    private void UpdateMerges()
    {
        if (mergeCandidates.Count == 0) return;

        // The loop ends because each step either drops a candidate or leaves one box fewer. With
        // an interval, an inactive object starts nothing, and its candidates wait for OnEnabled.
        if (mergeStepInterval == 0f)
        {
            while (mergeCandidates.Count > 0) MergeStep();
        }
        else if (IsActive) StartOnce(ref updateMergesCoroutine, UpdateMergesAsync());
    }

    private IEnumerator UpdateMergesAsync()
    {
        var mergeStepWait = Wait.Seconds(mergeStepInterval);
        while (mergeCandidates.Count > 0)
        {
            yield return mergeStepWait;
            // Checked again because cells may have changed during the wait and taken the last
            // candidate away.
            if (mergeCandidates.Count > 0) MergeStep();
        }
    }

    /// <summary>The first box grows by one neighbour, or is done.</summary>
    private void MergeStep()
    {
        if (!TryMergeColliderWithNeighbors(mergeCandidates[0])) mergeCandidates.RemoveAt(0);
    }

    private bool TryMergeColliderWithNeighbors(BoxCollider box)
    {
        // Tries z, then y, then x, and starts over at z after each success, as the grown box stays
        // first in the list.
        for (int axis = 2; axis >= 0; axis--)
            if (TryMerge(box, axis, -1) || TryMerge(box, axis, 1)) return true;
        return false;
    }

    private bool TryMerge(BoxCollider box, int axis, int way)
    {
        Vector3Int min = GetColliderGridSpaceMin(box), size = GetColliderGridSpaceSize(box);
        var beside = min;
        // Steps to the cell just before the box or just past its end. A box at 0 with length 2
        // looks at -1 or 2; outside the grid there is no box, so the merge fails there.
        Of(ref beside, axis) += way < 0 ? -1 : Of(ref size, axis);
        if (GetColliderContainingCell(beside) is not { } other) return false;

        Vector3Int otherMin = GetColliderGridSpaceMin(other), otherSize = GetColliderGridSpaceSize(other);
        // Both boxes must agree in start and length on the other two axes, or their union would
        // not be a box. The merge axis needs no check: boxes don't overlap, so the neighbour
        // begins right where this one ends.
        for (int side = 0; side < 3; side++)
            if (side != axis && (Of(ref min, side) != Of(ref otherMin, side) || Of(ref size, side) != Of(ref otherSize, side))) return false;

        TransferCells(otherMin, otherSize, box);
        ReturnColliderToPool(other);
        // Growing backwards moves the start to the neighbour's; growing forwards only adds length.
        if (way < 0) min = otherMin;
        Of(ref size, axis) += Of(ref otherSize, axis);
        Place(box, min, size);
        return true;
    }

    /// <summary>
    /// Returns a reference, so that one piece of code can read and change any axis of a vector.
    /// </summary>
    private static ref int Of(ref Vector3Int v, int axis)
    {
        if (axis == 0) return ref v.x;
        if (axis == 1) return ref v.y;
        return ref v.z;
    }

    // ---- pool ----
    private BoxCollider FetchColliderFromPool(Vector3Int min, Vector3Int size)
    {
        // An empty pool doesn't stop a change: the missing box is made on the spot, and the refill
        // then goes on in the background.
        if (pooledColliders.Count == 0) AddSingleColliderToPool();
        var box = pooledColliders.Dequeue();
        deployedColliders.Add(box);

        // Switched off meanwhile, so that the physics sees one change.
        box.SceneObject.SetActive(false);
        box.Transform.SetParent(Transform, keepWorldPose: false);
        box.Transform.LocalRotation = Quaternion.Identity;
        box.Transform.LocalScale = Vector3.One;
        Place(box, min, size);
        box.SceneObject.SetActive(true);
        ReplenishColliderPool(immediate: false);
        return box;
    }

    /// <summary>It keeps its place and size until it is needed again.</summary>
    private void ReturnColliderToPool(BoxCollider box)
    {
        box.Transform.SetParent(pooledCollidersParent.Transform, keepWorldPose: false);
        deployedColliders.Remove(box);
        // A pooled box must not stay a candidate, or a later step would grow a box that covers
        // nothing.
        mergeCandidates.Remove(box);
        pooledColliders.Enqueue(box);
    }

    private void AddSingleColliderToPool()
    {
        var box = new SceneObject("VoxelCollider", pooledCollidersParent.Transform) { Layer = SceneObject.Layer }.Add<BoxCollider>();
        if (colliderMaterial) box.Material = colliderMaterial;
        pooledColliders.Enqueue(box);
    }

    /// <summary>
    /// The pool size is a floor for refilling, not a limit: returned boxes are kept beyond it.
    /// Filling over time needs an active object and runs only once at a time.
    /// </summary>
    private void ReplenishColliderPool(bool immediate)
    {
        if (immediate)
        {
            while (pooledColliders.Count < colliderPoolSize) AddSingleColliderToPool();
        }
        else if (IsActive && pooledColliders.Count < colliderPoolSize && replenishColliderPoolCoroutine is not { IsRunning: true })
            replenishColliderPoolCoroutine = Start(ReplenishColliderPoolAsync());
    }

    private IEnumerator ReplenishColliderPoolAsync()
    {
        var colliderPoolReplenishWait = Wait.Seconds(SecondsPerNewCollider);
        // Counts anew after each wait, so boxes returned meanwhile shorten the refill.
        while (pooledColliders.Count < colliderPoolSize)
        {
            AddSingleColliderToPool();
            yield return colliderPoolReplenishWait;
        }
    }
}

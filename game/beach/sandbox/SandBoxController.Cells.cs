/*
 * Keeps the table in step with the cubes and decorations that come and go. CubeAttached and
 * CubeDetached mirror each other: they keep the list of filled cells, the merged collider, the
 * free faces and the neighbouring cells that are awake. Above the ground, an empty cell stays
 * awake only next to a cube. A removal casts doubt on the neighbours above the ground, which the
 * collapse pass then settles. The lists kept here are also what the castle is saved from.
 */
using QuillfenVR;

// A cube opens the places around it for others, and takes the decorations' places on the faces that it covers.
public partial class SandBoxController
{
    [Authored] private int numberOfAttachedCubesToReceiveHint = 5;

    // In the order in which they were filled.
    private readonly List<SandCubeCellController> allOccupiedSandCubeCells = [];
    private readonly List<TableDecoCellController> allOccupiedTableDecoCells = [];
    private int cubesPlaced;
    private bool hasGivenHint, isLoadingCastle;

    public int NumAttachedCubes => allOccupiedSandCubeCells.Count;

    /// <summary>A loaded game puts cubes also where nobody could build so far.</summary>
    private void WakeCellOf(AttachItem table, Attachment attachment) => attachment.ParentPoint.Transform.Parent.SceneObject.SetActive(true);

    private void CubeAttached(SandCubeCellController cell, SandCubeController cube)
    {
        // True while a saved game is putting the table back; its cubes count neither as placed
        // nor, above the ground, as surely supported.
        bool isRestored = worldItem.GetPropertyItem<AttachItem>() is { IsBeingRestored: true };
        allOccupiedSandCubeCells.Add(cell);
        if (useVoxelMergedCollider)
        {
            // The merged collider now stands for this cell, so the cube's own goes off;
            // CubeDetached swaps them back.
            voxelMergedCollider.SetCellOccupied(cell.Coords, true);
            cube.SetColliderState(false);
        }
        if (cell.Coords.z == 0)
        {
            // On the lowest layer the table covers the underside, and the cube takes the place of
            // a table decoration.
            cube.SetDecoAttachPointAvailable(Vector3.Down, false);
            DecoCellAt(cell).SceneObject.SetActive(false);
        }
        else if (isRestored) DoubtGroundOf(cell); // it may have been falling when the game was saved
        else (cell.IsGrounded, cell.CollapseCheckTime) = (true, 0f);

        foreach (var side in Sides)
        {
            if (!IsInGrid(cell.Coords + side)) continue;

            var neighbor = CellAt(cell.Coords + side);
            // Ground cells are left as they are: DecoAttached puts one to sleep while a decoration
            // stands there, and waking it would let a cube in.
            if (neighbor.Coords.z > 0) neighbor.SceneObject.SetActive(true);
            if (!neighbor.AttachedSandCube) continue;

            // Two cubes that touch lose a face each. The neighbour sees the same border from the
            // other side, hence the minus.
            cube.SetDecoAttachPointAvailable(WayTo(side), false);
            neighbor.AttachedSandCube.SetDecoAttachPointAvailable(-WayTo(side), false);
        }
        // A castle that came as a whole says nothing of what the guest knows.
        if (isLoadingCastle || isRestored) return;
        // Counts placements, not cubes standing: taking one off doesn't lower it here. With a
        // limit of 5, the fifth placement sends the report, and hasGivenHint keeps it from being
        // sent again.
        if (++cubesPlaced < numberOfAttachedCubesToReceiveHint || hasGivenHint) return;

        hasGivenHint = true;
        worldItem.Report(WorldEvents.USED_PARTIALLY);
    }

    /// <summary>
    /// The cube may already be destroyed, so only its own part is guarded; the cell is tidied
    /// either way.
    /// </summary>
    private void CubeDetached(SandCubeCellController cell, SandCubeController cube)
    {
        allOccupiedSandCubeCells.Remove(cell);
        if (useVoxelMergedCollider)
        {
            voxelMergedCollider.SetCellOccupied(cell.Coords, false);
            if (cube) cube.SetColliderState(true);
        }
        if (cell.Coords.z > 0) (cell.IsGrounded, cell.CollapseCheckTime) = (false, 0f);
        if (cube) cube.SetAllDecoAttachPointsAvailable(true);
        // During a forced clearing the neighbours are left alone, so no cell is put to sleep and
        // no collapse begins from here.
        if (!isForceClearing) OpenAround(cell);
    }

    private void OpenAround(SandCubeCellController cell)
    {
        if (cell.Coords.z == 0) DecoCellAt(cell).SceneObject.SetActive(true);
        if (!IsAgainstGroundOrCube(cell)) cell.SceneObject.SetActive(false);
        foreach (var side in Sides)
        {
            if (!IsInGrid(cell.Coords + side)) continue;

            var neighbor = CellAt(cell.Coords + side);
            if (neighbor.AttachedSandCube)
            {
                // The face is free again. If the middle of three stacked cubes goes, the lower one
                // gets its top back, and the upper one is also doubted.
                neighbor.AttachedSandCube.SetDecoAttachPointAvailable(-WayTo(side), true);
                if (neighbor.Coords.z > 0) DoubtGroundOf(neighbor);
            }
            else if (!IsAgainstGroundOrCube(neighbor)) neighbor.SceneObject.SetActive(false);
        }
    }

    /// <summary>
    /// Tells whether an empty cell may stay awake to take a cube: it needs the table beneath it or
    /// a cube on one of its sides.
    /// </summary>
    private bool IsAgainstGroundOrCube(SandCubeCellController cell)
    {
        if (cell.Coords.z == 0) return true;

        foreach (var side in Sides)
            if (IsInGrid(cell.Coords + side) && CellAt(cell.Coords + side).IsOccupied) return true;
        return false;
    }

    private void DecoAttached(TableDecoCellController cell, WorldItem deco)
    {
        allOccupiedTableDecoCells.Add(cell);
        // A decoration and a cube can't share a square, so the cube's cell sleeps until
        // DecoDetached wakes it.
        CellAt(cell.Coords).SceneObject.SetActive(false);
    }

    private void DecoDetached(TableDecoCellController cell, WorldItem deco)
    {
        allOccupiedTableDecoCells.Remove(cell);
        if (!isForceClearing) CellAt(cell.Coords).SceneObject.SetActive(true);
    }

    /// <summary>
    /// Decorations have one layer only, so the cell's height is dropped: [2, 3, 0] and [2, 3, 1]
    /// lead to the same place.
    /// </summary>
    private TableDecoCellController DecoCellAt(SandCubeCellController cell) => tableDecoCells[cell.Coords.x, cell.Coords.y];

    /// <summary>Towards a neighbour, in the world.</summary>
    private Vector3 WayTo(Vector3Int side) => gridRoot.ToWorldDirection(new(side.y, side.z, side.x));
}

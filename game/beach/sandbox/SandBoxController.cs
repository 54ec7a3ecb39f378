using QuillfenVR;

/// <summary>A table on which cubes of sand become a castle. Here: its grid of cells.</summary>
/// <remarks>
/// Beside it: Cells (what goes on when a cube comes or leaves), Collapse (what has lost its ground), Castle (castles as records),
/// Puzzles (the board and its judgement), Controls (what else one can move at the table).
/// </remarks>
[TestButton("Judge castle", nameof(JudgeSandcastle)), TestButton("Solve puzzle", nameof(TestSolvePuzzle))]
public partial class SandBoxController : Component
{
    public const int NUM_ROWS = 7, NUM_COLUMNS = 9, NUM_LAYERS = 10;

    /// <summary>Rows and columns at each end; built on like the others, but no view counts them.</summary>
    public const int PADDING_ROWS = 1, PADDING_COLUMNS = 2;

    private static readonly Vector3Int[] Sides = [new(1, 0, 0), new(-1, 0, 0), new(0, 1, 0), new(0, -1, 0), new(0, 0, 1), new(0, 0, -1)];

    [Authored] private WorldItem worldItem;
    [Authored] private SandCubeCellController sandCubeCellPrefab;
    [Authored] private TableDecoCellController tableDecoCellPrefab;

    /// <summary>Something as large as a cube.</summary>
    [Authored] private Renderer sandCubeReferenceMesh;
    [Authored] private Transform gridRoot;
    [Authored] private VoxelMergedCollider voxelMergedCollider;

    /// <summary>Few large colliders in place of one for each cube. Hands then can't take a cube back.</summary>
    [Authored] private bool useVoxelMergedCollider;

    private readonly SandCubeCellController[,,] sandCubeCells = new SandCubeCellController[NUM_ROWS, NUM_COLUMNS, NUM_LAYERS];
    private readonly TableDecoCellController[,] tableDecoCells = new TableDecoCellController[NUM_ROWS, NUM_COLUMNS];
    private bool isForceClearing;

    public SandCubeCellController GetSandCubeCell(int row, int column, int layer) => sandCubeCells[row, column, layer];

    protected override void OnCreated()
    {
        // Asleep until all cells know their places.
        gridRoot.SceneObject.SetActive(false);
        var cubeSize = 2f * sandCubeReferenceMesh.Bounds.extents;
        for (int row = 0; row < NUM_ROWS; row++)
            for (int column = 0; column < NUM_COLUMNS; column++)
            {
                for (int layer = 0; layer < NUM_LAYERS; layer++) AddCubeCell(new(row, column, layer), cubeSize);
                AddDecoCell(new(row, column, 0));
            }
        ClearGrid();
        gridRoot.SceneObject.SetActive(true);
        if (voxelMergedCollider != null && !useVoxelMergedCollider) voxelMergedCollider.SceneObject.SetActive(false);
        if (worldItem.GetPropertyItem<AttachItem>() is not { } table) return;

        table.OnChildAttached += WakeCellOf;
        table.OnPropertyStateChanged += _ => isDirty = true; // whatever stands on it, and whatever is done to that
    }

    private void AddCubeCell(Vector3Int coords, Vector3 cubeSize)
    {
        var cell = Spawn(sandCubeCellPrefab, "SandCubeCell", coords);
        cell.Transform.LocalPosition = Vector3.Scale(new(coords.y, coords.z, coords.x), new(cubeSize.x, cubeSize.z, cubeSize.y));
        cell.SetCoords(coords, "SandCubeAttachPoint");
        cell.IsGrounded = coords.z == 0;
        cell.OnSandCubeAttached += CubeAttached;
        cell.OnSandCubeDetached += CubeDetached;
        sandCubeCells[coords.x, coords.y, coords.z] = cell;
    }

    private void AddDecoCell(Vector3Int coords)
    {
        var cell = Spawn(tableDecoCellPrefab, "TableDecoCell", coords);
        cell.Transform.LocalPosition = CellAt(coords).Transform.LocalPosition;
        cell.SetCoords(coords, "TableDecoAttachPoint");
        cell.OnTableDecoAttached += DecoAttached;
        cell.OnTableDecoDetached += DecoDetached;
        tableDecoCells[coords.x, coords.y] = cell;
    }

    private T Spawn<T>(T template, string name, Vector3Int coords) where T : Component
    {
        var cell = SpawnUtils.SpawnFromTemplate(template, gridRoot.Position, gridRoot.Rotation, gridRoot);
        cell.SceneObject.Name = $"{name} [{coords.x}, {coords.y}, {coords.z}]";
        return cell;
    }

    /// <summary>An empty table: one can begin anywhere on it, and nowhere above.</summary>
    private void ClearGrid()
    {
        isForceClearing = true;
        foreach (var cell in tableDecoCells)
        {
            cell.Clear(playEffects: false);
            cell.SceneObject.SetActive(true);
        }
        foreach (var cell in sandCubeCells)
        {
            cell.Clear(playEffects: false);
            cell.SceneObject.SetActive(cell.Coords.z == 0);
        }
        isForceClearing = false;
    }

    private SandCubeCellController CellAt(Vector3Int coords) => sandCubeCells[coords.x, coords.y, coords.z];

    private static bool IsInGrid(Vector3Int coords) => (uint)coords.x < NUM_ROWS && (uint)coords.y < NUM_COLUMNS && (uint)coords.z < NUM_LAYERS;
}

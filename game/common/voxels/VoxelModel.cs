using QuillfenVR;

/// <summary>A grid of cubes, each filled or empty and of its own colour, to be carved, grown and decorated. It shows them as one bevelled mesh.</summary>
/// <remarks>It starts without a grid: first comes <see cref="Reset"/>, then edits, then <see cref="Rebuild"/>, which brings them to light.</remarks>
public partial class VoxelModel : Component
{
    [Authored] private int resolutionX = 12, resolutionY = 16, resolutionZ = 12;

    /// <summary>The side of a cell, in this object's space.</summary>
    [Authored] private float cellSize = 0.05f;

    /// <summary>How much of a cube its two bevels take.</summary>
    [Authored] private float bevelRatio = 0.1f;

    /// <summary>Whether what lies beyond that side counts as empty.</summary>
    [Authored] private bool isLeftExposed = true, isRightExposed = true, isBottomExposed = true, isTopExposed = true, isBackExposed = true, isFrontExposed = true;

    /// <summary>Where this object stands in the grid, from its middle, in shares of its size.</summary>
    [Authored] private Vector3 pivot;
    [Authored] private Color defaultColor = new(0f, 0f, 1f);

    private readonly Queue<(int X, int Y, int Z)> toVisit = new();
    private CellData[,,] cells;

    /// <summary>What is known of one cube.</summary>
    public class CellData
    {
        public bool IsFilled, IsDirty;

        /// <summary>What the last <see cref="CheckGroundedState"/> found.</summary>
        public bool IsGrounded;

        /// <summary>One for each face, in the order of <see cref="FaceNormals"/>; null where nothing can be put.</summary>
        public AttachPoint[] AttachPoints = new AttachPoint[6];
        public List<Vector3> Vertices = [], Normals = [];
        public VoxelCellCollider Collider;
        public VoxelLiquidTrigger LiquidTrigger;
        public Color Color = new(0f, 0f, 1f);

        public CellData Clone() => new()
        {
            IsFilled = IsFilled, IsDirty = true, IsGrounded = IsGrounded, Collider = Collider, LiquidTrigger = LiquidTrigger, Color = Color,
            Vertices = [.. Vertices], Normals = [.. Normals],
        };
    }

    public int ResolutionX => resolutionX;
    public int ResolutionY => resolutionY;
    public int ResolutionZ => resolutionZ;
    public float CellSize => cellSize;
    public Vector3 Pivot => pivot;

    /// <summary>Counts for the next <see cref="Reset"/>.</summary>
    public void SetResolution(int x, int y, int z) => (resolutionX, resolutionY, resolutionZ) = (x, y, z);

    /// <summary>A new block, full to its sides. Whatever hung on the old one is gone.</summary>
    public void Reset()
    {
        cellColliderPool.Clear();
        liquidTriggerPool.Clear();
        ClearAttachPoints();
        cells = new CellData[resolutionX, resolutionY, resolutionZ];
        for (int x = 0; x < resolutionX; x++)
            for (int y = 0; y < resolutionY; y++)
                for (int z = 0; z < resolutionZ; z++) cells[x, y, z] = new() { IsFilled = true, IsDirty = true, Color = defaultColor };
    }

    // ---- where things lie, in this object's space ----
    public Vector3 GetSize() => cellSize * new Vector3(resolutionX, resolutionY, resolutionZ);

    /// <summary>The grid's lowest corner.</summary>
    public Vector3 CalculateModelOffset() => Vector3.Scale((Vector3.One * -0.5f) - pivot, GetSize());

    /// <summary>The middle of a cell, also of one that would lie outside.</summary>
    public Vector3 GetCellLocalPosition(int x, int y, int z) => CalculateModelOffset() + (cellSize * new Vector3(x + 0.5f, y + 0.5f, z + 0.5f));

    /// <summary>The cell at a place in the world, or the one at the border that is nearest to it.</summary>
    public void GetCellCoordsAtPosition(Vector3 worldPosition, out int x, out int y, out int z)
    {
        var at = (Transform.ToLocalPoint(worldPosition) - CalculateModelOffset()) / cellSize;
        x = Math.Clamp((int)at.x, 0, resolutionX - 1);
        y = Math.Clamp((int)at.y, 0, resolutionY - 1);
        z = Math.Clamp((int)at.z, 0, resolutionZ - 1);
    }

    // ---- cells ----
    public CellData GetCellData(int x, int y, int z) => cells[x, y, z];

    /// <summary>What lies outside is empty on exposed sides.</summary>
    public bool IsCellFilled(int x, int y, int z)
    {
        if (IsInside(x, y, z)) return cells[x, y, z].IsFilled;

        return (x < 0 && !isLeftExposed) || (x >= resolutionX && !isRightExposed)
            || (y < 0 && !isBottomExposed) || (y >= resolutionY && !isTopExposed)
            || (z < 0 && !isBackExposed) || (z >= resolutionZ && !isFrontExposed);
    }

    private bool IsInside(int x, int y, int z) => x >= 0 && y >= 0 && z >= 0 && x < resolutionX && y < resolutionY && z < resolutionZ;

    public void SetCellFilled(int x, int y, int z, bool isFilled)
    {
        var cell = cells[x, y, z];
        if (cell.IsFilled == isFilled) return;

        (cell.IsFilled, cell.IsDirty) = (isFilled, true);
        // Those that share a face or an edge with it look different now.
        for (int dx = -1; dx <= 1; dx++)
            for (int dy = -1; dy <= 1; dy++)
                for (int dz = -1; dz <= 1; dz++)
                    if (dx * dy * dz == 0
                        && IsInside(x + dx, y + dy, z + dz)
                        && cells[x + dx, y + dy, z + dz] is { IsFilled: true } neighbour)
                    {
                        neighbour.IsDirty = true;
                    }
    }

    public void SetCellColor(int x, int y, int z, Color color) => (cells[x, y, z].Color, cells[x, y, z].IsDirty) = (color, true);

    public void SetColor(Color color)
    {
        foreach (var cell in cells) (cell.Color, cell.IsDirty) = (color, true);
    }

    /// <param name="colors">Column by column, each from back to front: z runs first, then y, then x.</param>
    public void SetColors(List<Color> colors)
    {
        int i = 0;
        foreach (var cell in cells) (cell.Color, cell.IsDirty) = (colors[i++], true);
    }

    public int NumFilled()
    {
        int count = 0;
        if (cells is not null)
            foreach (var cell in cells)
                if (cell.IsFilled) count++;
        return count;
    }

    public bool AnyFilled() => NumFilled() > 0;

    /// <summary>Finds out which cubes hold together with one on the ground, face to face. False when there is none on the ground.</summary>
    public bool CheckGroundedState()
    {
        foreach (var cell in cells) cell.IsGrounded = false;
        bool isStanding = false;
        for (int x = 0; x < resolutionX; x++)
            for (int z = 0; z < resolutionZ; z++) isStanding |= Ground(x, 0, z);
        while (toVisit.TryDequeue(out var at))
            foreach (var normal in FaceNormals) Ground(at.X + (int)normal.x, at.Y + (int)normal.y, at.Z + (int)normal.z);
        return isStanding;
    }

    private bool Ground(int x, int y, int z)
    {
        if (!IsInside(x, y, z) || cells[x, y, z] is not { IsFilled: true, IsGrounded: false } cell) return false;

        cell.IsGrounded = true;
        toVisit.Enqueue((x, y, z));
        return true;
    }
}

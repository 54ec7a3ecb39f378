using QuillfenVR;

/// <summary>How a board is laid out: a winding path over a grid, another one for each game.</summary>
public partial class GetToTheEnd
{
    private const float BoardCellYOffset = 0.001f;

    /// <summary>A path that got stuck so often has to do with the cells that it has.</summary>
    private const int MostAttempts = 200;

    private static readonly (int X, int Y)[] BoardDirections = [(0, 1), (1, 0), (-1, 0), (0, -1)];

    [Authored] private BoardCell boardCellPrefab;

    /// <summary>Its cell 0, 0 lies at its middle; rows lead along its forward axis.</summary>
    [Authored] private Transform playSurface;
    [Authored] private float cellSize = 0.07f; // metres from one to the next

    // The first cell that can be used, and how many.
    [Authored] private Vector2 gridStart = new(-4f, -3f), gridSize = new(9f, 7f);
    [Authored] private int maxBoardCells = 25;

    // Random bounds, the upper one excluded: after how many cells the path turns, which of its cells send back, and how far.
    [Authored] private Vector2 directionChangeCellRange = new(3f, 6f);
    [Authored] private int spacePenaltyChance = 7, spacePenaltyMax = 6;

    private readonly List<BoardCell> boardCells = [];

    /// <summary>The cells in the order of the path.</summary>
    public IReadOnlyList<BoardCell> BoardCells => boardCells;

    private void BuildBoard()
    {
        if (boardCells.Count == 0)
            for (int i = 0; i < maxBoardCells; i++) boardCells.Add(boardCellPrefab.Copy(Vector3.Zero, playSurface.Rotation, boardCellsParent));
        boardCells.ForEach(static c => c.SceneObject.SetActive(true));

        var start = ((int)gridStart.x + SharedRandom.Range(0, (int)gridSize.x), (int)gridStart.y + SharedRandom.Range(0, (int)gridSize.y));
        for (int attempt = 1; !TryLayPath(start, out int length); attempt++)
            if (attempt >= MostAttempts && length > 2)
            {
                EndAt(length - 1);
                return;
            }
    }

    /// <summary>False when the path shut itself in before all cells were laid.</summary>
    private bool TryLayPath((int X, int Y) at, out int length)
    {
        boardCells.ForEach(static c => c.MakeClear());
        boardCells[0].MakeStartCell(at, CenterOf(at));
        length = 1;
        var way = MathUtils.Random(BoardDirections);
        while (length < maxBoardCells)
        {
            var next = (at.X + way.X, at.Y + way.Y);
            if (!IsUsable(next, length))
            {
                var (here, laid) = (at, length);
                var open = Array.FindAll(BoardDirections, d => IsUsable((here.X + d.X, here.Y + d.Y), laid));
                if (open.Length == 0) return false;

                way = MathUtils.Random(open);
                continue;
            }
            Lay(length++, next);
            at = next;
            if (length % SharedRandom.Range((int)directionChangeCellRange.x, (int)directionChangeCellRange.y) == 0) way = MathUtils.Random(BoardDirections);
        }
        return true;
    }

    private void Lay(int index, (int X, int Y) cell)
    {
        var position = CenterOf(cell);
        if (index == maxBoardCells - 1) boardCells[index].MakeEndCell(cell, position);
        else if (index % SharedRandom.Range(1, spacePenaltyChance) == 0 && boardCells[index - 1].Type != BoardCell.CellType.MoveBack)
            boardCells[index].MakeMovePenaltyCell(cell, position, SharedRandom.Range(1, spacePenaltyMax));
        else boardCells[index].MakeNormalCell(cell, position);
    }

    private void EndAt(int last)
    {
        boardCells[last].MakeEndCell(boardCells[last].CellPosition, boardCells[last].Position);
        for (int i = last + 1; i < boardCells.Count; i++) boardCells[i].SceneObject.SetActive(false);
    }

    private bool IsUsable((int X, int Y) cell, int length)
    {
        if (cell.X < gridStart.x || cell.Y < gridStart.y || cell.X >= gridStart.x + gridSize.x || cell.Y >= gridStart.y + gridSize.y) return false;

        for (int i = 0; i < length; i++)
            if (boardCells[i].CellPosition == cell) return false;
        return true;
    }

    private Vector3 CenterOf((int X, int Y) cell) => playSurface.ToWorldPoint(new Vector3(cell.X * cellSize, BoardCellYOffset, cell.Y * cellSize));
}

/// <summary>One cell of a <see cref="GetToTheEnd"/> board.</summary>
public class BoardCell : Component
{
    private const string StartLabel = "S", EndLabel = "E";

    /// <summary>
    /// None is first and so the default: a cell that nobody has configured counts as no part of the
    /// board.
    /// </summary>
    public enum CellType { None, Start, Normal, MoveBack, End }

    [Authored] private MeshRenderer surfaceRenderer;
    [Authored] private Material targetCell, normalCell, penaltyCell;
    [Authored] private Text cellLabel;

    /// <summary>None while it is no part of the board.</summary>
    public CellType Type { get; private set; }
    /// <summary>
    /// Tells something only while Type isn't None; before the first set-up it reads (0, 0).
    /// </summary>
    public (int X, int Y) CellPosition { get; private set; }

    /// <summary>Cells that whoever lands here goes back.</summary>
    public int SpacePenalty { get; private set; }
    public Vector3 Position => Transform.Position;

    public void MakeStartCell((int X, int Y) cell, Vector3 position) => Configure(CellType.Start, cell, position);
    public void MakeNormalCell((int X, int Y) cell, Vector3 position) => Configure(CellType.Normal, cell, position);
    public void MakeEndCell((int X, int Y) cell, Vector3 position) => Configure(CellType.End, cell, position);
    public void MakeMovePenaltyCell((int X, int Y) cell, Vector3 position, int penalty) => Configure(CellType.MoveBack, cell, position, penalty);
    /// <summary>
    /// Only the type changes. Material, label, penalty and place stay as they were until the next
    /// set-up.
    /// </summary>
    public void MakeClear() => Type = CellType.None;

    /// <summary>
    /// Sets everything anew, so a cell can change its role. The penalty falls back to 0 unless one
    /// is given, and an old one doesn't linger.
    /// </summary>
    private void Configure(CellType type, (int X, int Y) cell, Vector3 position, int penalty = 0)
    {
        (Type, CellPosition, SpacePenalty) = (type, cell, penalty);
        surfaceRenderer.SharedMaterial = type switch
        {
            CellType.Start or CellType.End => targetCell,
            CellType.MoveBack => penaltyCell,
            _ => normalCell,
        };
        // The penalty is kept positive and shown negative: 3 reads "-3". A normal cell gets "0",
        // which is never seen because its label is switched off below.
        cellLabel.Value = type switch
        {
            CellType.Start => StartLabel,
            CellType.End => EndLabel,
            _ => $"{-penalty}",
        };
        cellLabel.SceneObject.SetActive(type is not CellType.Normal);
        Transform.Position = position;
    }
}

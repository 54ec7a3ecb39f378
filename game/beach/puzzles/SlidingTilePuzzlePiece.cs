/// <summary>A tile of a sliding puzzle, and the sides at which its path goes on.</summary>
public class SlidingTilePuzzlePiece : Component
{
    /// <summary>Its cell; row 0 is at the top. The ends of the path lie beside the board.</summary>
    [Authored] private int x, y;
    [Authored] private bool connectsUp, connectsDown, connectsLeft, connectsRight;

    public int X => x;
    public int Y => y;
    public bool ConnectsUp => connectsUp;
    public bool ConnectsDown => connectsDown;
    public bool ConnectsLeft => connectsLeft;
    public bool ConnectsRight => connectsRight;

    public void SetCoords(int x, int y) => (this.x, this.y) = (x, y);

    /// <summary>Whether the path goes on from here into a tile that lies next to this one.</summary>
    public bool LeadsTo(SlidingTilePuzzlePiece other) => (other.x - x, other.y - y) switch
    {
        (-1, 0) => connectsLeft && other.connectsRight,
        (1, 0) => connectsRight && other.connectsLeft,
        (0, -1) => connectsUp && other.connectsDown,
        (0, 1) => connectsDown && other.connectsUp,
        _ => false,
    };
}

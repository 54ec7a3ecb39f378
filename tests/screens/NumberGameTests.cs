/*
 * Checks the sliding and merging rules of a four-by-four number board, and when that board has no
 * move left. The constructor copies one grid out of the assets, and the tests put tiles straight
 * into it instead of playing. A slide is followed by UpdateGridPositions before the tiles are read
 * back.
 */
namespace Tidewick.Tests.Screens;

/// <summary>The game in which equal numbers grow together.</summary>
public sealed class NumberGameTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VozaRGrid grid;

    public NumberGameTests() => grid = Assets.Load<VozaRGrid>("Screens/GridBoard").Copy();

    public void Dispose() => world.Dispose();

    /// <summary>
    /// A tile made by a merge does not merge again in the same push: 2 2 4 gives 4 4, not 8. Of
    /// three equal tiles the two farthest from the wall merge, so 2 2 2 gives 4 2.
    /// </summary>
    [Theory] // a row, and the same after a push to the right
    [InlineData("2 2 4 _", "_ _ 4 4")]
    [InlineData("4 2 2 _", "_ _ 4 4")]
    [InlineData("2 2 2 2", "_ _ 4 4")]
    [InlineData("2 2 2 _", "_ _ 4 2")]
    [InlineData("2 _ 2 2", "_ _ 4 2")]
    [InlineData("2 _ _ 2", "_ _ _ 4")]
    [InlineData("_ _ 4 2", "_ _ 4 2")]
    public void EqualTilesMerge(string before, string after)
    {
        // The same row is tried in four directions, lying in row 1 or standing in column 1. For a
        // push towards index 0 it is laid out mirrored, cell i at 3 - i, and read back the same
        // way, so one expected text serves all four.
        foreach (var (move, isColumn, isReversed) in new[] { (new Vector2Int(1, 0), false, false), (new(-1, 0), false, true), (new(0, 1), true, true), (new(0, -1), true, false) })
        {
            grid.ResetGrid();
            string[] cells = before.Split(' ');
            for (int i = 0; i < 4; i++)
            {
                int place = isReversed ? 3 - i : i;
                if (cells[i] != "_") grid.InsertTileWithValue(isColumn ? place : 1, isColumn ? 1 : place, int.Parse(cells[i]));
            }
            // Slide tells whether anything moved, so only the row that is already packed, _ _ 4 2,
            // must give false.
            Assert.Equal(before != after, grid.Slide(move));
            grid.UpdateGridPositions();
            Assert.Equal(
                after,
                string.Join(
                    ' ',
                    Enumerable.Range(0, 4)
                        .Select(i => isReversed ? 3 - i : i)
                        .Select(i => (isColumn ? grid.Tiles[i, 1] : grid.Tiles[1, i])?.Value.ToString() ?? "_")));
            Assert.Equal(after.Count(char.IsDigit), grid.ActiveTiles.Count);
        }
    }

    [Fact]
    public void AFullBoardIsOverWhenNothingMerges()
    {
        // Lays 2 and 4 like a chessboard: i = 0 gives 2, i = 1 gives 4, and i = 4, which starts
        // the next row, gives 2 << (5 % 2) = 4. No neighbours are equal.
        for (int i = 0; i < 16; i++) grid.InsertTileWithValue(i / 4, i % 4, 2 << ((i + (i / 4)) % 2));
        Assert.False(grid.AreCellsAvailable || grid.MovesAvailable());
        // Now the corner equals its neighbours to the side and below, so a merge is possible
        // though the board is still full.
        grid.Tiles[0, 0].Value = 4;
        Assert.True(grid.MovesAvailable());

        grid.InsertTileWithValue(0, 0, 2);
        world.ExpectError("Cell occupied");
        grid.InsertTileWithValue(4, 0, 2);
        world.ExpectError("Out of range");
    }
}

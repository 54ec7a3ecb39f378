/*
 * Checks the falling-block game from single shapes up to a finished castle. The first two tests
 * lay shapes on a bare grid in a world of their own and compare cells or the success of a move.
 * The last one plays in an Arcade: it starts the game, fills most of a row by hand, drops a line
 * into the gap, and then loads an older save to see how the best times fare.
 */
using QuillfenVR.Saving;

namespace Tidewick.Tests.Screens;

/// <summary>Shapes that fall on sandcastles.</summary>
public class CastleTests
{
    private const string NoTime = "BEST TIME:\n<size=8>N/A";

    /// <summary>
    /// Blocks are compared in order as well as in place. The line turns about its middle, 2,5, and
    /// its third turn repeats the first; the bent shape stays within the same four cells and is
    /// back at its start after four turns.
    /// </summary>
    [Theory]
    [InlineData("Line", "1,5 2,5 3,5", "1,5 2,5 3,5|2,6 2,5 2,4|3,5 2,5 1,5|2,6 2,5 2,4")]
    [InlineData("Bent", "2,4 2,5 3,5", "2,4 2,5 3,5|3,4 2,5 3,5|3,4 2,4 3,5|3,4 2,4 2,5|2,4 2,5 3,5")]
    public void ShapesTurnRoundAndRound(string shape, string first, string turns)
    {
        using var world = new TestWorld();
        var grid = world.Make<DezizoDuzezuv_Grid>();
        var falling = Assets.Load<DezizoDuzezuv_Shape>($"ScreenGames/{shape}").Copy();
        Assert.True(falling.Init(grid, new Vector2Int(2, 5)));
        Assert.Equal(first, Cells());
        // The first entry is the starting position, already compared, so it is skipped.
        foreach (string turn in turns.Split('|').Skip(1))
        {
            Assert.True(falling.Rotate(grid));
            Assert.Equal(turn, Cells());
        }

        string Cells() => string.Join(' ', falling.Blocks.Select(static b => $"{b.GridPos.x},{b.GridPos.y}"));
    }

    [Fact]
    public void WhatIsInTheWayHoldsAShape()
    {
        using var world = new TestWorld();
        var grid = world.Make<DezizoDuzezuv_Grid>();
        grid.SetSize(5, 6);
        var line = Lay(2, 5);
        Assert.False(line.Rotate(grid)); // there is nothing above the top row
        // The first line already holds these cells, so a second one cannot start there.
        Assert.False(Assets.Load<DezizoDuzezuv_Shape>("ScreenGames/Line").Copy().Init(grid, new Vector2Int(2, 5)));
        // Two rows down there is room: the line turns upright in column 2, rows 2 to 4. The next
        // move takes it to column 0, where a step left or a turn would need column -1.
        Assert.True(line.Move(grid, new Vector2Int(0, -2)) && line.Rotate(grid));
        Assert.True(line.Move(grid, new Vector2Int(-2, 0)));
        Assert.False(line.Move(grid, new Vector2Int(-1, 0)));
        Assert.False(line.Rotate(grid)); // the wall
        Lay(1, 0);
        // The new line lies in row 0, columns 0 to 2. The upright one ends at row 2 above it, so
        // only row 1 is free.
        Assert.Equal(1, line.GetFreeFall(grid));

        DezizoDuzezuv_Shape Lay(int x, int y)
        {
            var shape = Assets.Load<DezizoDuzezuv_Shape>("ScreenGames/Line").Copy();
            Assert.True(shape.Init(grid, new Vector2Int(x, y)));
            return shape;
        }
    }

    [Fact]
    public void WhoeverFillsTheCastlesRowsHasWonAndKeepsTheTime()
    {
        using var arcade = new Arcade(VirodidevContentID.GameDezizoDuzezuv);
        var best = arcade.Find<Engine.Text>("Best");
        Assert.Equal(NoTime, best.Value);
        arcade.Push(0f, 1f);
        arcade.Until(() => arcade.All<DezizoDuzezuv_Level>().Length > 0);
        arcade.Until(() =>
        {
            // Seeded at each check, so that the draw for the first shape comes soon after a known
            // seed. The rest of the test needs a line, which is asserted next.
            SharedRandom.Seed(2); // whatever else draws meanwhile
            return arcade.All<DezizoDuzezuv_Shape>().Length > 0;
        });
        Assert.IsType<DezizoDuzezuv_LineShape>(arcade.All<DezizoDuzezuv_Shape>()[0]);

        // All but the middle, which is open to the ground.
        var level = arcade.All<DezizoDuzezuv_Level>()[0];
        foreach (int x in (int[])[1, 2, 4, 5])
            Assets.Load<DezizoDuzezuv_Block>("ScreenGames/ShapeBlock").Copy(level.Transform).SetGridPos(arcade.Find<DezizoDuzezuv_Grid>(), new Vector2Int(x, 1));
        arcade.World.Run(0.7f);
        // The gap at x = 3 is one cell wide, so a line of three fits only upright; hence the push
        // up before the push down.
        arcade.Push(0f, 1f);
        arcade.Push(0f, -1f);
        arcade.Until(() => arcade.Find<Engine.Text>("Big").Value == "COMPLETE");
        Assert.Equal("CASTLE BLOCKS REMAINING:\n<size=8>0", arcade.Find<Engine.Text>("Blocks").Value);
        arcade.Until(() => arcade.Find<Transform>("Menu").SceneObject.ActiveSelf);

        Assert.NotEqual(NoTime, best.Value);

        // A saved game of the days when there was a single level.
        var game = arcade.Find<DezizoDuzezuv_Manager>();
        var saved = new PropertyItemState(game, game.GetType());
        // The save holds one time only. It must load as the first level's best, and the next
        // level, reached by the push to the right, must show that it has none.
        saved.Fields.Single(static f => f.Key == "bestTimes").SetValue(new[] { 12.3f });
        saved.LoadStateOntoItem(game.WorldItem);
        Assert.Equal("BEST TIME:\n<size=8>12.3", best.Value);
        arcade.World.Run(0.6f); // the curtain
        arcade.Push(1f, 0f);
        arcade.Until(() => best.Value == NoTime);
    }
}

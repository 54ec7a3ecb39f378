/*
 * Throws a die at the snail race and checks the board, the snail's moves and where the die comes
 * to rest. The first throw that settles lays out the board, and later ones move the snail, so
 * tests that need cells must throw or start a game first. Die is looked up at each use because the
 * cup can replace it, and a reference kept from before may be to a destroyed one.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Toys;

/// <summary>The snail race over a board that is laid out anew for each game.</summary>
public sealed class DiceTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly GetToTheEnd game;

    public DiceTests()
    {
        Resort.Open("GamesGarden");
        world.GoTo("GamesGarden/AtTheDice");
        game = Find<GetToTheEnd>();
    }

    public void Dispose() => world.Dispose();

    private Die Die => Find<Die>();

    private void Throw()
    {
        var old = Die;
        world.Take(old);
        world.HoldButton(false);
        if (!old) // it lay behind the cup: that gave a new one, which stays in the hand until the next click
        {
            world.HoldButton(true);
            world.HoldButton(false);
        }
        world.Run(0.3f);
        // Waits at most 400 steps for the die to lie still. The two steps after that let the game
        // take note of it.
        for (int i = 0; i < 400 && !Die.IsResting; i++) world.Step();
        Assert.True(Die.IsResting);
        world.Step(2);
    }

    [Fact]
    public void TheFirstThrowLaysOutTheBoardAndTheNextOneMovesTheSnail()
    {
        Assert.Null(game.PlayerCell);
        Throw();
        Assert.Equal(BoardCell.CellType.Start, game.PlayerCell.Type);

        Throw();
        int thrown = Die.GetUpFace();
        // The snail needs 0.7 seconds a cell. After a 3 this looks at 2.0 seconds, when it is
        // already on the third cell but hasn't been sent back yet.
        world.Run(seconds: 0.7f * thrown - 0.1f);
        Assert.Same(game.BoardCells[thrown], game.PlayerCell);

        // Where it sends the snail back, there is no further penalty.
        int back = game.PlayerCell.Type == BoardCell.CellType.MoveBack ? game.PlayerCell.SpacePenalty : 0;
        world.Run(seconds: 0.2f + (0.7f * back));
        // It can't be sent back beyond the start: a 2 with a penalty of 3 ends on cell 0.
        Assert.Same(game.BoardCells[Math.Max(0, thrown - back)], game.PlayerCell);

        // The cup gives a new one.
        var old = Die;
        world.Click(game.GetBelow<GrabbableItem>().Transform.ToWorldPoint(Vector3.Up * 0.09f)); // at its rim, over a die that lies before it
        Assert.True(Die.Held);
        Assert.NotSame(old, Die);
    }

    /// <summary>What hangs on something has no body of its own.</summary>
    [Fact]
    public void ADieInThePocketWaits()
    {
        world.Take(Die);
        world.HoldButton(false);
        world.Step(2);
        // Without its body the die can't come to rest, so no game may begin. Once the body is
        // restored, the die settles and the board is laid out.
        Die.Get<PhysicsItem>().RemoveRigidbody();
        world.Run(seconds: 2);
        Assert.Null(game.PlayerCell);

        Die.Get<PhysicsItem>().RestoreRigidbody();
        world.Run(seconds: 4);
        Assert.NotNull(game.PlayerCell);
    }

    [Fact]
    public void ItStaysOnTheTableHoweverItFalls()
    {
        for (int seed = 0; seed < 12; seed++)
        {
            // Each round has a seed of its own, so a throw that goes wrong can be repeated.
            SharedRandom.Seed(seed);
            Throw();
            Assert.InRange(Die.Transform.Position.y - game.Transform.Position.y, 0f, 0.1f);
        }
    }

    [Theory] // pixels a frame
    [InlineData(0, 30)]
    [InlineData(0, 90)]
    [InlineData(60, 60)]
    [InlineData(-90, 20)]
    public void AHardFlickKeepsItOnTheTable(float x, float y)
    {
        world.Take(Die);
        world.PointAt(game.Transform.Position, 30);
        world.PushMouse(new(x, y), frames: 6);
        world.HoldButton(false);
        world.Run(3f);
        Assert.InRange(Die.Transform.Position.y - game.Transform.Position.y, 0f, 0.1f);
    }

    [Fact]
    public void EveryBoardIsAPath()
    {
        Throw();
        for (int i = 0; i < 60; i++)
        {
            game.StartGame();
            var cells = game.BoardCells;
            Assert.Equal(25, cells.Count);
            // No place is used twice, so the path never crosses itself.
            Assert.Equal(25, cells.Select(static c => c.CellPosition).Distinct().Count());
            Assert.Equal((BoardCell.CellType.Start, BoardCell.CellType.End), (cells[0].Type, cells[^1].Type));
            foreach (var (from, to) in cells.Zip(cells.Skip(1)))
            {
                // The distances in X and Y add up to 1 only for cells that share a side; a
                // diagonal step would give 2.
                Assert.Equal(1, Math.Abs(from.CellPosition.X - to.CellPosition.X) + Math.Abs(from.CellPosition.Y - to.CellPosition.Y));
                Assert.False(from.Type == BoardCell.CellType.MoveBack && to.Type == BoardCell.CellType.MoveBack);
            }
        }
    }

    /// <summary>
    /// Six rows bring up each face once, with opposite ones adding up to seven. The last is tilted
    /// halfway from 3 towards 1 and must still count as 3.
    /// </summary>
    [Theory]
    [InlineData(0f, 0f, 0f, 3)]
    [InlineData(0f, 0f, 90f, 5)]
    [InlineData(0f, 0f, -90f, 2)]
    [InlineData(-90f, 0f, 0f, 1)]
    [InlineData(90f, 40f, 0f, 6)]
    [InlineData(180f, 0f, 0f, 4)]
    [InlineData(-45f, 0f, 0f, 3)]
    public void TheFaceOnTopCounts(float x, float y, float z, int face)
    {
        Die.Transform.Rotation = Quaternion.Euler(x, y, z);
        Assert.Equal(face, Die.GetUpFace());
    }
}

/*
 * Works the repair machine with the mouse and follows a broken chip through it: inserted in the
 * slot, it brings up a sliding puzzle of eight tiles that shuffles itself, and solving that
 * repairs the chip. The constructor goes to the workshop and caches the machine, its slot and the
 * tiles, while the status text and the gap are read afresh at each use. The tests compare the
 * machine's text, the puzzle and the chip's state after each stage.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Beach;

/// <summary>With the mouse at the machine that mends chips.</summary>
public sealed class RepairMachineTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly JanitorRepairMachineController machine;
    private readonly SlidingTilePuzzlePiece[] tiles;
    private readonly AttachPoint slot;

    public RepairMachineTests()
    {
        Resort.Open("DiveSite");
        world.GoTo("Boatyard/AtTheWorkshop");
        machine = Find<JanitorRepairMachineController>("RepairMachine");
        slot = machine.Transform.Find("Slot").Get<AttachPoint>();
        tiles = [.. Enumerable.Range(1, 8).Select(i => machine.Transform.Find($"Puzzle/T{i}").Get<SlidingTilePuzzlePiece>())];
    }

    public void Dispose() => world.Dispose();

    private string Status => machine.Transform.Find("Status").Get<Engine.Text>().Value;
    private bool IsPuzzleShown => machine.Transform.Find("Puzzle").SceneObject.ActiveInHierarchy;

    /// <summary>
    /// Counts through the nine cells row by row, so 5 becomes (2, 1), and takes the one where no
    /// tile is. Single throws unless exactly one cell is free.
    /// </summary>
    private (int X, int Y) Gap => Enumerable.Range(0, 9).Select(static k => (k % 3, k / 3)).Single(c => !tiles.Any(t => (t.X, t.Y) == c));

    [Fact]
    public void WhoComesBackFindsTheTilesShuffled()
    {
        var chip = Find<AttachItem>("DittyChip");
        chip.ForceAttachTo(slot, playEffects: true, mute: false);
        world.Step(12); // in the middle of it
        // Switching off cuts the shuffle short, so the machine has to bring the puzzle into a
        // playable state when it is switched on again.
        machine.SceneObject.SetActive(false);
        world.Step(10);
        machine.SceneObject.SetActive(true);
        world.Run(seconds: 1);
        var puzzle = machine.Transform.Find("Puzzle").Get<SlidingTilePuzzleController>();
        Assert.Equal((true, false, false), (IsPuzzleShown, puzzle.IsShuffling, puzzle.IsSolved()));
        Assert.Equal("ROUTE POWER >", Status);
    }

    [Fact]
    public void TheJanitorHasMoreToMend()
    {
        var chooser = Find<JanitorDeskController>("JanitorDesk").GetBelow<ToolChooser>();
        Assert.Null(chooser.SelectedContents);
        Complete("ChipMended");
        // Switched off and on after the goal is completed, so that the chooser looks again at what
        // is due; before that nothing was selected.
        chooser.Transform.Parent.SceneObject.SetActive(false);
        world.Step(5);
        chooser.Transform.Parent.SceneObject.SetActive(true);
        world.Run(seconds: 5);
        Assert.Equal("ChipRack", chooser.SelectedContents?.Name);
        var chip = Find<RepairableItem>("GlowChip");
        world.Take(chip);
        world.PutOn(slot.Transform.Position + (Vector3.Up * 0.05f));
        Assert.Equal(chip.WorldItem, slot.FirstAttachedItem?.WorldItem);
    }

    /// <summary>
    /// Takes hold at one point and lets go at another, then leaves 30 steps for the dropped thing
    /// to settle or snap in.
    /// </summary>
    private void Drag(Vector3 from, Vector3 to)
    {
        world.PointAt(from, 60);
        world.HoldButton(true);
        world.PointAt(to, 60);
        world.HoldButton(false);
        world.Step(30);
    }

    [Fact]
    public void WhoRoutesThePowerHasAWholeChip()
    {
        Assert.Equal(RepairableItem.States.Repaired, Find<RepairableItem>("TideChip").CurrentState);
        var chip = Find<RepairableItem>("DittyChip");
        var puzzle = machine.Transform.Find("Puzzle").Get<SlidingTilePuzzleController>();
        var gaps = new List<(int X, int Y)>();
        // Subscribed before the chip goes in, so that the list holds the gap's place after each
        // change of the shuffle.
        puzzle.OnOrderWasModified += () => gaps.Add(Gap);
        Assert.False(IsPuzzleShown);

        Drag(chip.Transform.Position + (Vector3.Up * 0.07f), slot.Transform.Position + (Vector3.Up * 0.05f));
        Assert.Equal("ROUTE POWER >", Status);
        world.Run(seconds: 1);
        Assert.True(IsPuzzleShown);
        Assert.False(puzzle.IsShuffling);
        Assert.False(puzzle.IsSolved());

        // Back on the way on which it was shuffled; the first move by hand.
        for (int i = gaps.Count - 2; !puzzle.IsSolved(); i--)
        {
            Assert.Equal(RepairableItem.States.Broken, chip.CurrentState);
            // The last entry is where the gap is now, so the one before it is where it must
            // return. Moving the gap from (2, 0) to (1, 0) gives Move(-1, 0): the difference is
            // the gap's way, and the tile goes the opposite one.
            var (from, to) = (gaps[i], Gap);
            if (i == gaps.Count - 2) Drag(Cell(from), Cell(to));
            else puzzle.Move(from.X - to.X, from.Y - to.Y);
            world.Step(5);
            Assert.Equal(from, Gap);
        }
        Assert.Equal(RepairableItem.States.Repaired, chip.CurrentState);
        Assert.Equal("ITEM FIXED", Status);
        Assert.True(machine.Transform.Find("Puzzle/Plug/Light").IsActive, "The power has come to the bulb");

        Drag(chip.Transform.Position + (Vector3.Up * 0.07f), slot.Transform.Position + new Vector3(-0.3f, 0.2f, 0.1f));
        Assert.Equal("INSERT CHIP\nV", Status);
        Assert.False(IsPuzzleShown);

        // The chip is whole by now, so putting it back must bring a message and no puzzle.
        chip.Get<AttachItem>().ForceAttachTo(slot, playEffects: true, mute: false);
        Assert.Equal("ITEM NOT BROKEN", Status);
        Assert.False(IsPuzzleShown);

        Vector3 Cell((int X, int Y) at) => puzzle.Transform.ToWorldPoint(puzzle.GetLocalPositionOfTile(at.X, at.Y));
    }
}

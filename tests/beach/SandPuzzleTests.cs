/*
 * Checks how castles are judged against the pictures of a series of puzzles. Judge clears the
 * table, loads a castle and has it scored by its front, side and top views; a castle that is right
 * in all three moves the table on to the next puzzle. The other tests have the castle judged by
 * pulling the cord or by reporting the event of a push.
 */
using QuillfenVR;

namespace Tidewick.Tests.Beach;

/// <summary>Castles after pictures.</summary>
public sealed class SandPuzzleTests : IDisposable
{
    private readonly TestWorld world = new();

    public SandPuzzleTests()
    {
        Resort.Open("Beach/AtTheSandTable");
        world.Step(30);
        Clear();
    }

    public void Dispose() => world.Dispose();

    private SandBoxController Table => Find<SandBoxController>();
    private static SandcastleSerializable Castle(string name) => Assets.Load<SandcastleData>($"Beach/{name}Castle").CastleSerializable;

    private void Clear()
    {
        // Clearing the ground layer is enough, as the cubes above crumble without it.
        for (int row = 0; row < SandBoxController.NUM_ROWS; row++)
            for (int column = 0; column < SandBoxController.NUM_COLUMNS; column++) Table.GetSandCubeCell(row, column, 0).Clear(playEffects: false);
        world.Run(seconds: 2);
        Assert.Equal(0, Table.NumAttachedCubes);
    }

    /// <summary>
    /// Clears first so that cubes of the previous castle don't count in the views. A right castle
    /// advances the puzzle index, so calling this twice with the same one doesn't give the same
    /// result.
    /// </summary>
    private SandCastlePuzzleScore Judge(SandcastleSerializable castle)
    {
        Clear();
        Table.LoadCastleFromSerializable(castle);
        return Table.JudgeSandcastle();
    }

    [Fact]
    public void EachCastleIsRightAfterItsOwnPictureAndLeadsToTheNext()
    {
        string[] castles = ["Lookout", "GardenGate", "Staircase", "TwinTowers", "CornerFort", "CrabBridge", "Lighthouse", "Parasol"];
        for (int i = 0; i < castles.Length; i++)
        {
            Assert.Equal(i, Table.CurrentPuzzleIndex);
            // Shows the following castle too early, with the last one wrapping round to the first;
            // a wrong castle must leave the index where it is.
            Assert.False(Judge(Castle(castles[(i + 1) % castles.Length])).AllCorrect);
            Assert.Equal(i, Table.CurrentPuzzleIndex);
            Assert.True(Judge(Castle(castles[i])).AllCorrect, castles[i]);
            // Sets end with the third and the sixth castle.
            Assert.Equal(i is 2 or 5, Table.JustFinishedSet);
        }
        // All the puzzles are done, so there is no score to give until the finale is chosen.
        Assert.Null(Table.JudgeSandcastle());
        int cubes = Table.NumAttachedCubes;
        Table.SwitchToFinale();
        Assert.Equal(cubes, Table.NumAttachedCubes); // the castle that was just built stays as it is
        Assert.True(Judge(Castle("OttosPalace")).AllCorrect);
        world.Run(seconds: 1);
    }

    /// <summary>The first castle is a block, a turret and a roof in the middle of the table.</summary>
    [Theory]
    [InlineData("3 4 0 SandBlock, 3 4 1 SandTurret, 3 4 2 SandRoof, 0 4 0 SandBlock, 3 1 0 SandGate", "front side top")] // the padding counts for nothing
    [InlineData("2 4 0 SandBlock, 2 4 1 SandTurret, 2 4 2 SandRoof", "front")]
    [InlineData("3 5 0 SandBlock, 3 5 1 SandTurret, 3 5 2 SandRoof", "side")]
    [InlineData("3 4 0 SandBlock, 3 4 1 SandTurret, 3 4 2 SandTurret", "top")]
    [InlineData("3 4 0 SandBlock, 3 4 1 SandTurret, 3 4 2 SandRoof, 3 3 0 SandBlock", "side")]
    [InlineData("3 4 0 SandBlock", "")]
    public void AViewIsWrongWhereItDiffers(string cubes, string right)
    {
        // "3 4 0 SandBlock" is read as row 3, column 4, layer 0 and the kind of cube. Moved to row
        // 2, the castle looks the same only from the front; moved to column 5, only from the side.
        var score = Judge(new()
        {
            SandCubes = [.. cubes.Split(", ").Select(static c => c.Split(' ')).Select(static c => new SandCubeSerializable
            {
                coordinates = new(int.Parse(c[0]), int.Parse(c[1]), int.Parse(c[2])),
                sandCubeDataName = c[3],
                color = Color.Red, // which this puzzle doesn't ask for
            })],
        });
        (string Name, bool IsRight)[] views = [("front", score.frontCorrect), ("side", score.sideCorrect), ("top", score.topCorrect)];
        // The names of the right views are joined in the order front, side, top, and give an empty
        // string if none is right.
        Assert.Equal(right, string.Join(' ', views.Where(static v => v.IsRight).Select(static v => v.Name)));
    }

    [Fact]
    public void TheCordHasTheCastleJudged()
    {
        Table.LoadCastleFromSerializable(Castle("Lookout"));
        Play("0: { mouse: { aim: Cord in: 40 } } 80: { mouse: { left: down } } 100: { mouse: { push: [0 -160] in: 40 } } 160: { mouse: { left: up } }");
        world.Step(260);
        Assert.Equal(1, Table.CurrentPuzzleIndex);
        Assert.True(IsDone("LookoutBuilt"));
        // The front picture is hidden after a success, and must be back once the second pull has
        // judged the castle wrong.
        Assert.False(Table.GetBelow<SandBoxInstructionController>().Transform.Find("Front").SceneObject.ActiveSelf);

        // The same castle isn't the next one.
        Play("0: { mouse: { aim: Cord in: 40 } } 80: { mouse: { left: down } } 100: { mouse: { push: [0 -160] in: 40 } } 160: { mouse: { left: up } }");
        world.Step(200);
        Assert.Equal(1, Table.CurrentPuzzleIndex);
        Assert.True(Table.GetBelow<SandBoxInstructionController>().Transform.Find("Front").SceneObject.ActiveSelf);
    }

    [Fact]
    public void TheCordWorksAgainWhileDuneStillSpeaks()
    {
        // This castle is wrong for the first puzzle. It is judged twice in quick succession, and
        // the right one straight after must still count.
        Table.LoadCastleFromSerializable(Castle("CrabBridge"));
        Pull();
        Pull();
        Clear();
        Table.LoadCastleFromSerializable(Castle("Lookout"));
        Pull();
        Assert.Equal(1, Table.CurrentPuzzleIndex);

        void Pull()
        {
            Table.Get<WorldItem>().Report(WorldEvents.BUTTON_PUSHED);
            world.Run(seconds: 1);
        }
    }
}

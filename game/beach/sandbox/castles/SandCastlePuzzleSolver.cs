/*
 * Turns a castle into three views and judges them against those of a puzzle. Both
 * StoreCastleToPuzzleData methods, one for live cells and one for a saved castle, hand Record a
 * way to look up a cube by its coordinates. Record sends LookAlong down each line of sight, which
 * keeps the faces that can be seen, nearest first. CheckCastleAgainstPuzzleData records the live
 * cells into a scratch puzzle and lets Matches compare it line by line with the wanted one, whose
 * views must have been recorded before.
 */
using QuillfenVR;

/// <summary>Looks at a castle from the front, from the right and from above, and compares what it sees with a puzzle.</summary>
public class SandCastlePuzzleSolver : Component
{
    public const int ROWS_INDEX = 0, COLUMNS_INDEX = 1, LAYERS_INDEX = 2;

    /// <summary>
    /// The ends are exclusive: rows 1 to 5 and columns 2 to 6 are looked at, a field of five by
    /// five.
    /// </summary>
    private const int FirstRow = SandBoxController.PADDING_ROWS, EndRow = SandBoxController.NUM_ROWS - SandBoxController.PADDING_ROWS;
    private const int FirstColumn = SandBoxController.PADDING_COLUMNS, EndColumn = SandBoxController.NUM_COLUMNS - SandBoxController.PADDING_COLUMNS;
    /// <summary>
    /// Held against a sum of squares without a root, so a single channel may be off by just under
    /// 0.00001.
    /// </summary>
    private const float SameColor = 1e-10f;

    /// <summary>
    /// Overwritten by each check, so nothing read from it outlasts the next one.
    /// </summary>
    private readonly SandCastlePuzzleData tempPuzzleDataForComparison = new();

    /// <summary>What there is to see of a cube: its kind's faces, and how it is turned in the grid.</summary>
    private readonly record struct SeenCube(SandCubeDecoLayout Layout, Quaternion Turn, Color Color);

    /// <summary>
    /// Null stands for an empty cell, and the line of sight goes on through it.
    /// </summary>
    private delegate SeenCube? Look(Vector3Int coords);

    public SandCastlePuzzleScore CheckCastleAgainstPuzzleData(SandCubeCellController[,,] cells, SandCastlePuzzleData data)
    {
        var live = tempPuzzleDataForComparison;
        live.Clear();
        StoreCastleToPuzzleData(cells, live);
        var score = new SandCastlePuzzleScore
        {
            frontCorrect = IsRight("Front", live.FrontSide, data.FrontSide),
            sideCorrect = IsRight("Side", live.RightSide, data.RightSide),
            topCorrect = IsRight("Top", live.TopSide, data.TopSide),
        };
        score.numberCorrect = (score.frontCorrect ? 1 : 0) + (score.sideCorrect ? 1 : 0) + (score.topCorrect ? 1 : 0);
        return score;

        bool IsRight(string name, SandCastleSide seen, SandCastleSide wanted)
        {
            // Lines in the padding were never recorded and hold null, so they are skipped. A line
            // inside the field without cubes holds an empty array instead and is still compared.
            // The same index means the same line in both puzzles, because Record lays out both.
            for (int i = 0; i < seen.cubeArrays.Length; i++)
                if (seen.cubeArrays[i] is { cubeSideDatas: { } line } && !Matches(line, wanted.cubeArrays[i].cubeSideDatas, data.CheckColor)) return false;
            Log.Info($"{name} is correct!");
            return true;
        }
    }

    // ---- recording ----
    public void StoreCastleToPuzzleData(SandCubeCellController[,,] cells, SandCastlePuzzleData puzzleData)
    {
        // Takes out this component's own rotation, so a table turned in the room gives the same
        // views.
        var toGrid = Transform.Rotation.Inverse;
        Record(puzzleData, coords => cells[coords.x, coords.y, coords.z].AttachedSandCube.Alive is { } cube
            ? new(cube.Layout, toGrid * cube.Transform.Rotation, cube.Colorable.CurrentColor) : null);
    }

    /// <summary>Stores the views of a castle that nobody has built here.</summary>
    public static void StoreCastleToPuzzleData(SandcastleSerializable castle, WorldItemPrefabRelations kinds, SandCastlePuzzleData puzzleData)
    {
        // Two records with the same coordinates would make ToDictionary throw.
        var cubes = castle.SandCubes.ToDictionary(static c => c.coordinates, c =>
        {
            var kind = kinds.GetPrefab(c.sandCubeDataName).Get<SandCubePrefabIniter>();
            // An alpha of zero means that the record carries no colour of its own, and the kind's
            // default is taken.
            var color = c.color.a > 0f ? c.color : kind.GetTemplate().Get<ColorableItem>().DefaultColor;
            return new SeenCube(kind.DecoLayout, Quaternion.Euler(c.attachLocationEulerAngles).Inverse, color);
        });
        Record(puzzleData, coords => cubes.TryGetValue(coords, out var cube) ? cube : null);
        // Counts the cubes in the padding and the hidden ones too. The recording of live cells
        // leaves this number alone.
        puzzleData.ExpectedNumBlocks = cubes.Count;
    }

    private static void Record(SandCastlePuzzleData puzzleData, Look look)
    {
        // Flat arrays over the whole grid, padding included: 90, 70 and 63 entries. In the front
        // view, layer 2 and column 4 lie at 2 * 9 + 4 = 22.
        var front = new SandCubeSideDataArrayContainer[SandBoxController.NUM_LAYERS * SandBoxController.NUM_COLUMNS];
        var right = new SandCubeSideDataArrayContainer[SandBoxController.NUM_LAYERS * SandBoxController.NUM_ROWS];
        var top = new SandCubeSideDataArrayContainer[SandBoxController.NUM_COLUMNS * SandBoxController.NUM_ROWS];
        for (int layer = 0; layer < SandBoxController.NUM_LAYERS; layer++)
        {
            // Coordinates are row, column, layer, but directions are in space, where columns run
            // along x, layers along y and rows along z. The front view therefore starts at row 1
            // and goes deeper along z, with the viewer at Back.
            for (int column = FirstColumn; column < EndColumn; column++)
                front[(layer * SandBoxController.NUM_COLUMNS) + column] = LookAlong(new(FirstRow, column, layer), new(1, 0, 0), EndRow - FirstRow, Vector3.Back, look);
            for (int row = FirstRow; row < EndRow; row++)
                right[(layer * SandBoxController.NUM_ROWS) + row] = LookAlong(new(row, EndColumn - 1, layer), new(0, -1, 0), EndColumn - FirstColumn, Vector3.Right, look);
        }
        // From layer 9 down to the table. Layers have no padding, so all ten count.
        for (int column = FirstColumn; column < EndColumn; column++)
            for (int row = FirstRow; row < EndRow; row++)
                top[(column * SandBoxController.NUM_ROWS) + row] = LookAlong(
                    new(row, column, SandBoxController.NUM_LAYERS - 1), new(0, 0, -1), SandBoxController.NUM_LAYERS, Vector3.Up, look);
        puzzleData.SetFrontSideData(new() { cubeArrays = front });
        puzzleData.SetRightSideData(new() { cubeArrays = right });
        puzzleData.SetTopSideData(new() { cubeArrays = top });
    }

    /// <summary>The faces that add something to what stands before them.</summary>
    /// <param name="towardsViewer">In the grid.</param>
    private static SandCubeSideDataArrayContainer LookAlong(Vector3Int coords, Vector3Int step, int count, Vector3 towardsViewer, Look look)
    {
        var seen = new List<SandCubeSideDataInstance>();
        // Needs a side of its own, since it gathers what the faces so far have covered. Once it
        // has no holes, deeper cubes can't be seen and the walk ends.
        var covered = new SandCubeSideDataInstance { sideData = new() };
        for (int i = 0; i < count && !covered.sideData.HasNoHoles; i++, coords += step)
        {
            if (look(coords) is not { } cube) continue;

            if (SandCubeController.GetClosestSideData(cube.Layout, cube.Turn, towardsViewer, out bool isSide) is not { } sideData)
            {
                Log.Error("side data was null somehow...");
                continue;
            }
            var face = new SandCubeSideDataInstance { sideData = sideData, rotation = RotationOf(cube.Turn, isSide), color = cube.Color };
            // A cube wholly hidden by nearer ones leaves no trace, so it can't make a view wrong.
            if (!covered.DoesAddedSideFillAdditionalSpace(face)) continue;

            seen.Add(face);
            // Only after the test above; filled in earlier, the face would seem to add nothing.
            covered.sideData.FillAnyHolesCoveredBy(face);
        }
        return new([.. seen]);
    }

    /// <summary>By where the cube's own top has gone.</summary>
    private static SandCubeSideRotation RotationOf(Quaternion turn, bool isSide)
    {
        // Components of a quarter turn are near 0, 1 or -1, so the limit of 0.5 forgives small
        // errors: a top at (0.99, 0.02, 0) is Clockwise. What fits none of the tests is Normal.
        var top = turn * (isSide ? Vector3.Up : Vector3.Down);
        if (top.y < -0.5f) return SandCubeSideRotation.UpsideDown;
        if (top.x > 0.5f) return SandCubeSideRotation.Clockwise;
        return top.x < -0.5f ? SandCubeSideRotation.CounterClockwise : SandCubeSideRotation.Normal;
    }

    // ---- comparing ----

    /// <summary>Whether two lines look the same. What lies deeper counts only where nothing covers it.</summary>
    private static bool Matches(SandCubeSideDataInstance[] seen, SandCubeSideDataInstance[] wanted, bool checkColor)
    {
        // Nothing matches only nothing.
        if (seen.Length == 0 || wanted.Length == 0) return seen.Length == wanted.Length;
        // Also keeps the loop below within seen, which it reads by the index of wanted.
        if (seen.Length < wanted.Length)
        {
            Log.Info("Your castle didn't use as many pieces as the puzzle solution. "
                + "It's possible that one of your pieces should count as two layers but that is not implemented yet, so your answer is incorrect.");
            return false;
        }
        // Regions that no face so far has covered. They narrow from pair to pair, so order
        // matters.
        bool[] open = [.. Enumerable.Repeat(true, SandCubeSide.Regions)];
        for (int i = 0; i < wanted.Length; i++)
        {
            if (checkColor && Difference(seen[i].color, wanted[i].color) >= SameColor) return false;
            // Compared before this face closes its own regions, or it would be judged only where
            // it isn't.
            if (!seen[i].AreasMatch(wanted[i], open)) return false;

            var (first, second) = (seen[i].Primary, seen[i].Secondary);
            // A region stays open only if neither the primary nor the secondary part of the built
            // face fills it.
            for (int region = 0; region < open.Length; region++) open[region] &= !first[region] && !second[region];
        }
        // With equal counts each face has had its partner. With no region open, extra faces lie
        // out of sight.
        if (seen.Length == wanted.Length || !Array.Exists(open, static isOpen => isOpen)) return true;

        foreach (var extra in seen.AsSpan(wanted.Length))
        {
            // An extra face has no partner and is held against null in the open regions. Its
            // colour isn't looked at.
            if (extra.AreasMatch(null, open)) continue;

            Log.Info("an extra piece you used is blocking space that should be empty");
            return false;
        }
        Log.Info("your solution uses more pieces than the actual solution, but none of them block the required open space");
        return true;
    }

    private static float Difference(Color a, Color b) =>
        ((a.r - b.r) * (a.r - b.r)) + ((a.g - b.g) * (a.g - b.g)) + ((a.b - b.b) * (a.b - b.b)) + ((a.a - b.a) * (a.a - b.a));
}

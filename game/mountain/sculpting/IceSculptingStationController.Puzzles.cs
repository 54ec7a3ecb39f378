/*
 * Takes the guest through puzzleDatas in order and judges the sculpture against two pictures,
 * front and right. BeginWhereLeftOff skips puzzles whose goals are completed; after that
 * JudgeIceSculpture moves on through NextPuzzle when a judgement is correct, and otherwise marks
 * the wrong cells. Judging counts the filled cells behind each cell of a picture and compares the
 * counts with the solution. Advance moves puzzleDataIndex and currentLevel together, and
 * PlaySuccessVO has to come after the judgement, as it speaks of the puzzle before the index.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

// One puzzle after the other, judged when the lever is pulled.
public partial class IceSculptingStationController
{
    /// <summary>So many cubes more than asked for look like art.</summary>
    private const int LargeWork = 16, SmallWork = 10;

    /// <summary>Cells around the ice in which new cubes can grow; above it there is twice as much room.</summary>
    [Authored] private int edgeSize = 1;
    [Authored] private GrabbableSlider judgementPull;

    /// <summary>Who judges.</summary>
    [Authored] private UniqueObjectData botData;
    [Authored] private PicrossSolutionData[] puzzleDatas = [];
    [Authored] private string[] levels = [];

    /// <summary>For each level the place of its first puzzle.</summary>
    [Authored] private int[] puzzleStartingLevel = [];
    [Authored] private Text puzzleNameText, difficultyName;
    [Authored] private SpriteRenderer frontSpriteRenderer, rightSpriteRenderer, baseSpriteRenderer;

    /// <summary>Shown when all is done.</summary>
    [Authored] private Sprite completeSprite;

    // Frames around the two pictures, after a wrong sculpture.
    [Authored] private SpriteRenderer frontBorder, sideBorder;
    [Authored] private Sprite correct, incorrect;
    [Authored] private float timeToShowBorder = 4f;
    [Authored] private SoundClip failureSound;

    /// <summary>Lies over what is still wrong in the pictures, from the first judgement on.</summary>
    [Authored] private SpriteRenderer wrongCell;

    /// <summary>How far it is from one cell of a picture to the next, in metres.</summary>
    [Authored] private float pictureCell = 0.07875f;

    private SpriteRenderer[] frontMarks, sideMarks;

    private int puzzleDataIndex, currentLevel;
    private Routine showCorrectnessRoutine;

    /// <summary>
    /// At the end the index equals the length, so CurrentPuzzleData may be read only while this is
    /// false.
    /// </summary>
    private bool IsComplete => puzzleDataIndex >= puzzleDatas.Length;
    public PicrossSolutionData CurrentPuzzleData => puzzleDatas[puzzleDataIndex];

    /// <summary>
    /// With a resolution of 10 each way and edgeSize 1 the range is 8 wide: x and z run from 1 to
    /// 8, but y from 0 to 7, since there is no edge below and both layers of it lie above.
    /// </summary>
    private int Columns => sculptureModel.ResolutionX - (2 * edgeSize);
    private int Depth => sculptureModel.ResolutionZ - (2 * edgeSize);
    private int Rows => sculptureModel.ResolutionY - (2 * edgeSize);

    /// <summary>
    /// Stops at the first puzzle whose goal is not completed, or that has none; later ones are not
    /// looked at.
    /// </summary>
    private void BeginWhereLeftOff()
    {
        (puzzleDataIndex, currentLevel) = (0, 0);
        while (!IsComplete && CurrentPuzzleData.CompletionGoal is { } goal && GoalManager.Instance.IsGoalCompleted(goal)) Advance();
        if (IsComplete) FillModel();
        else SetPuzzleData(playEffects: false);
        ShowProgress();
    }

    private void Advance()
    {
        puzzleDataIndex++;
        // The starts must rise: with 0, 5 and 12, the step from index 4 to 5 lifts currentLevel
        // from 0 to 1.
        if (currentLevel + 1 < levels.Length && puzzleDataIndex == puzzleStartingLevel[currentLevel + 1]) currentLevel++;
    }

    private void NextPuzzle()
    {
        Advance();
        if (IsComplete) HideMarks();
        else SetPuzzleData(playEffects: true);
        ShowProgress();
    }

    private void SetPuzzleData(bool playEffects)
    {
        Reset(playEffects);
        FillModel();
        puzzleNameText.Value = CurrentPuzzleData.PuzzleName;
        (frontSpriteRenderer.Sprite, rightSpriteRenderer.Sprite) = (CurrentPuzzleData.FrontSprite, CurrentPuzzleData.RightSprite);
    }

    private void ShowProgress()
    {
        if (IsComplete)
        {
            difficultyName.Value = "COMPLETE!";
            baseSpriteRenderer.Sprite = completeSprite;
            (frontSpriteRenderer.Sprite, rightSpriteRenderer.Sprite, puzzleNameText.Value) = (null, null, "");
            return;
        }
        // With starts 0, 5 and 12, index 6 in level 1 shows 2/7, from 6 - 5 + 1 and 12 - 5. The
        // last level ends where puzzleDatas ends.
        int first = puzzleStartingLevel[currentLevel], next = currentLevel + 1 < levels.Length ? puzzleStartingLevel[currentLevel + 1] : puzzleDatas.Length;
        difficultyName.Value = $"{levels[currentLevel]}\n{puzzleDataIndex - first + 1}/{next - first}";
    }

    // ---- the range in which it counts ----
    private bool IsInSolveRange(int x, int y, int z) => x >= edgeSize && x < edgeSize + Columns && z >= edgeSize && z < edgeSize + Depth && y < Rows;

    private void ClearEdges()
    {
        for (int x = 0; x < sculptureModel.ResolutionX; x++)
            for (int y = 0; y < sculptureModel.ResolutionY; y++)
                for (int z = 0; z < sculptureModel.ResolutionZ; z++)
                    if (!IsInSolveRange(x, y, z)) sculptureModel.SetCellFilled(x, y, z, false);
    }

    // ---- judging ----
    private void JudgementPull_OnLowerLocked(GrabbableSlider lever, bool isInitial)
    {
        worldItem.Report(WorldEvents.BUTTON_PUSHED);
        if (!isInitial) Start(LetGoOfRope());
    }

    private IEnumerator LetGoOfRope()
    {
        try
        {
            yield return Wait.Seconds(SecondsToTurnBack);
        }
        finally
        {
            // In a finally block, so that the lever goes back also when the wait is cut short.
            if (judgementPull) judgementPull.TweenToNormalizedAxisValue(1f, SecondsToTurnBack);
        }
    }

    [BrainEffectOutcomes("AllCorrect", "FrontWrong", "SideWrong", "CreativeSmall", "CreativeLarge", "AllWrong", "CubesOutsideRange", "AllFinished")]
    public void JudgeIceSculpture(BrainEffectInstance effect)
    {
        HideCorrectness();
        if (IsComplete)
        {
            Complete(effect, "AllFinished");
            return;
        }
        var judgement = Judge(CurrentPuzzleData);
        if (judgement.IsCorrect)
        {
            // Must come before NextPuzzle, after which CurrentPuzzleData is another puzzle or out
            // of range.
            if (CurrentPuzzleData.CompletionGoal is { } goal) GoalManager.Instance.CompleteGoal(goal);
            NextPuzzle();
        }
        else
        {
            frontMarks ??= CreateMarks(frontSpriteRenderer.Transform);
            sideMarks ??= CreateMarks(rightSpriteRenderer.Transform);
            Mark(judgement);
        }
        // The first match wins, so a cube outside the range hides a correct front or side. If
        // neither picture is right and nothing lies outside, 16 or more extra cubes give
        // CreativeLarge, 10 to 15 CreativeSmall, and fewer AllWrong.
        string outcome = judgement switch
        {
            { IsCorrect: true } => "AllCorrect",
            { cubesOutsideSolveRange: true } => "CubesOutsideRange",
            { frontCorrect: true } => "SideWrong",
            { sideCorrect: true } => "FrontWrong",
            { numCubesRelativeToSolution: >= LargeWork } => "CreativeLarge",
            { numCubesRelativeToSolution: >= SmallWork } => "CreativeSmall",
            _ => "AllWrong",
        };
        if (outcome is "SideWrong" or "FrontWrong" or "AllWrong") showCorrectnessRoutine = Start(ShowCorrectness(judgement));
        Complete(effect, outcome);
    }

    /// <summary>Whoever turned the table, and carved on from there, isn't asked which side was the front.</summary>
    private PicrossJudgementData Judge(PicrossSolutionData wanted)
    {
        var best = Judge(wanted, quarterTurns: 0);
        // Only strictly fewer Wrongs replace the best, so on a tie the smaller turn stays.
        for (int turns = 1; turns < 4; turns++)
            if (Judge(wanted, turns) is var other && other.Wrongs < best.Wrongs) best = other;
        return best;
    }

    private PicrossJudgementData Judge(PicrossSolutionData wanted, int quarterTurns)
    {
        int[] front = new int[Columns * Rows], side = new int[Depth * Rows];
        bool isOutside = false;
        for (int x = 0; x < sculptureModel.ResolutionX; x++)
            for (int y = 0; y < sculptureModel.ResolutionY; y++)
                for (int z = 0; z < sculptureModel.ResolutionZ; z++)
                {
                    if (!sculptureModel.GetCellData(x, y, z).IsFilled) continue;

                    if (!IsInSolveRange(x, y, z))
                    {
                        // Such a cube sets the flag and is left out of both pictures' counts.
                        isOutside = true;
                        continue;
                    }
                    var (column, row) = (x - edgeSize, z - edgeSize);
                    // One turn maps (column, row) to (row, Columns - 1 - column): with 8 columns,
                    // (1, 2) goes to (2, 6), (6, 5), (5, 1) and back. Column and row change
                    // places, so the base must be square, with Columns equal to Depth.
                    for (int i = 0; i < quarterTurns; i++) (column, row) = (row, Columns - 1 - column);
                    // With 8 columns, column 3 at height 2 is place 19; cubes one behind another
                    // add to the same place.
                    front[(Columns * y) + column]++;
                    side[(Depth * y) + row]++;
                }
        // Equal counts are asked for, not just equal outlines. FrontSide adds up to the number of
        // cubes wanted, so 30 filled against a sum of 18 is 12 too many. Both solution arrays need
        // a count for every cell of their picture, as Mark reads one result per mark.
        return new([.. front.Zip(wanted.FrontSide, static (found, asked) => found != asked)], [.. side.Zip(wanted.RightSide, static (found, asked) => found != asked)],
            isOutside, sculptureModel.NumFilled() - wanted.FrontSide.Sum());
    }

    private SpriteRenderer[] CreateMarks(Transform picture)
    {
        var marks = new SpriteRenderer[Columns * Rows];
        for (int i = 0; i < marks.Length; i++)
        {
            marks[i] = wrongCell.Copy();
            marks[i].Transform.SetParent(picture, keepWorldPose: false);
            // Undoes the numbering used in Judge: with 8 columns and 8 rows, i = 19 is column 3,
            // row 2, and lies (-0.5, -1.5) times pictureCell from the picture's centre.
            marks[i].Transform.LocalPosition = new(pictureCell * ((i % Columns) - ((Columns - 1) / 2f)), pictureCell * ((i / Columns) - ((Rows - 1) / 2f)), -0.002f);
        }
        return marks;
    }

    private void Mark(PicrossJudgementData judgement)
    {
        for (int i = 0; i < frontMarks.Length; i++) (frontMarks[i].Enabled, sideMarks[i].Enabled) = (judgement.wrongInFront[i], judgement.wrongAtSide[i]);
    }

    private void HideMarks()
    {
        if (frontMarks is null) return;

        foreach (var mark in frontMarks) Destroy(mark.SceneObject);
        foreach (var mark in sideMarks) Destroy(mark.SceneObject);
        // Null tells TryRebuildModel not to judge again or touch the destroyed marks.
        frontMarks = sideMarks = null;
    }

    private IEnumerator ShowCorrectness(PicrossJudgementData judgement)
    {
        (frontBorder.Sprite, sideBorder.Sprite) = (judgement.frontCorrect ? correct : incorrect, judgement.sideCorrect ? correct : incorrect);
        (frontBorder.Enabled, sideBorder.Enabled) = (true, true);
        AudioManager.Instance.Play(failureSound, frontBorder.Transform.Position);
        yield return Wait.Seconds(timeToShowBorder);

        HideCorrectness();
    }

    /// <summary>
    /// Also called before each judgement, so that the timer of an earlier one can't hide the new
    /// frames.
    /// </summary>
    private void HideCorrectness()
    {
        (frontBorder.Enabled, sideBorder.Enabled) = (false, false);
        Stop(showCorrectnessRoutine);
    }

    /// <summary>The judge has a word for the sculpture that was just finished; none where a new level begins.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlaySuccessVO(BrainEffectInstance effect)
    {
        // The index has already moved on: with starts 0, 5 and 12, index 6 praises puzzle 5, while
        // index 5 gives Finished without a word. The start at 0 also keeps the lookup below from
        // reaching -1.
        if (puzzleStartingLevel.Contains(puzzleDataIndex))
        {
            Complete(effect, "Finished");
            return;
        }
        var judge = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botData);
        if (judge != null && puzzleDatas[puzzleDataIndex - 1].SuccessVO is { } praise)
        {
            judge.PlayBotAction(effect, praise);
            return;
        }
        Log.Info("There's no SuccessVO for this puzzle!", this);
        Complete(effect, "Skipped");
    }
}

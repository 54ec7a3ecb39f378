using System.Collections;
using AddressableHandler;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

// A ladder of castles to build after pictures: whoever pulls the cord has the castle judged, and goes on to the next.
public partial class SandBoxController
{
    private const float SecondsToNextPuzzle = 0.15f;

    /// <summary>Stands there when the guest first comes.</summary>
    [Authored] private SandcastleData loadCastleOnStart;

    // Set in the template.
    [Authored] private SandCastlePuzzleSolver puzzleSolver;
    [Authored] private SandCastlePuzzleData[] puzzleDatas = [], finalePuzzleDatas = [];
    [Authored] private SandBoxInstructionController instructionController;
    [Authored] private GrabbableSlider judgePullCord;

    // Of each level: its name, its colour, and its first puzzle.
    [Authored] private string[] levels = [];
    [Authored] private Color[] levelColors = [];
    [Authored] private int[] puzzleStartingLevel = [];

    /// <summary>Show how large a field the puzzle needs.</summary>
    [Authored] private Renderer[] meshesToSwap = [];
    [Authored] private AddressableLoader_Material material3x3Loader, material5x5Loader;

    // Over the three views on the board, once the castle has been judged.
    [Authored] private SpriteRenderer topBorder, sideBorder, frontBorder;
    [Authored] private Sprite successSprite, failSprite;
    [Authored] private float timeToShowBorders = 4f;
    [Authored] private SoundClip failureSound;

    private int currentPuzzleIndex, currentLevel;
    private Routine showCorrectnessRoutine, yieldToMaterialLoadRoutine;

    public int CurrentPuzzleIndex => currentPuzzleIndex;

    /// <summary>The last puzzle of a level has just been solved.</summary>
    public bool JustFinishedSet => puzzleStartingLevel.Contains(currentPuzzleIndex);

    /// <summary>None once all are solved.</summary>
    public SandCastlePuzzleData CurrentPuzzle => PuzzleAt(currentPuzzleIndex);
    public SandCastlePuzzleData LastPuzzle => PuzzleAt(currentPuzzleIndex - 1);

    private SandCastlePuzzleData PuzzleAt(int index) => MathUtils.IsIndexInRange(puzzleDatas, index) ? puzzleDatas[index] : null;

    protected override void OnStarted()
    {
        if (loadCastleOnStart != null) MultiSceneController.Prepare(BuildFirstCastle());
        Reset();
    }

    /// <summary>In a frame of its own: it has many blocks.</summary>
    private IEnumerator BuildFirstCastle()
    {
        yield return null;
        // What a guest has built stays: a saved game says what stands here.
        if (!worldItem.Get<AttachItem>().IsRestored) LoadCastleFromSerializable(loadCastleOnStart.CastleSerializable);
    }

    /// <summary>Goes on after the last puzzle that was solved.</summary>
    public void Reset()
    {
        if (puzzleDatas.Length == 0) return;

        currentPuzzleIndex = Array.FindLastIndex(puzzleDatas, static p => p.Subgoal.IsComplete) + 1;
        currentLevel = Math.Max(0, Array.FindLastIndex(puzzleStartingLevel, start => start <= currentPuzzleIndex));
        RefreshLevel();
        if (CurrentPuzzle is { } puzzle) instructionController.DisplayInstructions(puzzle);
    }

    public void SwitchToFinale()
    {
        puzzleDatas = finalePuzzleDatas;
        Reset();
    }

    private void RefreshLevel()
    {
        ShowField(CurrentPuzzle is { Check3x3: true });
        if (CurrentPuzzle == null)
        {
            HideBorders();
            instructionController.ToComplete();
            return;
        }
        // The finale is one level, whatever the ladder before it was like.
        int start = Math.Min(puzzleStartingLevel[currentLevel], puzzleDatas.Length);
        int end = currentLevel + 1 < puzzleStartingLevel.Length ? Math.Min(puzzleStartingLevel[currentLevel + 1], puzzleDatas.Length) : puzzleDatas.Length;
        instructionController.UpdateLevel(levels[currentLevel], $"{currentPuzzleIndex - start + 1}/{end - start}", levelColors[currentLevel]);
    }

    private void ShowField(bool isSmall)
    {
        Stop(yieldToMaterialLoadRoutine);
        if (meshesToSwap.Length > 0 && IsActive) yieldToMaterialLoadRoutine = Start(WearMaterial(isSmall));
    }

    private IEnumerator WearMaterial(bool isSmall)
    {
        while (material3x3Loader.Handle is not { IsDone: true } || material5x5Loader.Handle is not { IsDone: true }) yield return null;

        foreach (var mesh in meshesToSwap) mesh.SharedMaterial = (isSmall ? material3x3Loader : material5x5Loader).Handle.Result;
    }

    // ---- judging ----
    private void CordPulled(GrabbableSlider cord, bool isInitial)
    {
        if (!isInitial) worldItem.Report(WorldEvents.BUTTON_PUSHED);
    }

    /// <summary>None when there is nothing left to build.</summary>
    public SandCastlePuzzleScore JudgeSandcastle()
    {
        HideBorders();
        if (CurrentPuzzle is not { } puzzle) return null;

        if (!puzzle.IsRecorded) SandCastlePuzzleSolver.StoreCastleToPuzzleData(puzzle.Solution.CastleSerializable, sandCubeRelations, puzzle);
        var score = puzzleSolver.CheckCastleAgainstPuzzleData(sandCubeCells, puzzle);
        if (score.AllCorrect) Succeed(puzzle);
        else
        {
            worldItem.Report(WorldEvents.DEACTIVATED);
            showCorrectnessRoutine = Start(ShowCorrectness(score));
        }
        return score;
    }

    public void TestSolvePuzzle()
    {
        if (CurrentPuzzle is { } puzzle) Succeed(puzzle);
    }

    private void Succeed(SandCastlePuzzleData puzzle)
    {
        worldItem.Report(WorldEvents.ACTIVATED);
        GoalManager.Instance.CompleteGoal(puzzle.Subgoal);
        TimeManager.Invoke(CelebrateAtBoard, SecondsToNextPuzzle);
        currentPuzzleIndex++;
        if (CurrentPuzzle == null) RefreshLevel();
        else Start(ShowNextPuzzle());
    }

    /// <summary>Who has just pulled the cord looks at the castle: there stands how far they have come.</summary>
    private void CelebrateAtBoard()
    {
        DesktopPlayer.Show(instructionController.Transform.Position);
        if (TidewickWatchManager.Instance && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(TidewickWatchManager.Instance.GeneralProgressEffect, instructionController.Transform.Position);
    }

    private IEnumerator ShowNextPuzzle()
    {
        try
        {
            yield return Wait.Seconds(SecondsToNextPuzzle);
        }
        finally
        {
            if (instructionController && CurrentPuzzle is { } puzzle)
            {
                instructionController.DisplayInstructions(puzzle);
                if (currentLevel + 1 < puzzleStartingLevel.Length && puzzleStartingLevel[currentLevel + 1] == currentPuzzleIndex) currentLevel++;
                RefreshLevel();
            }
        }
    }

    private IEnumerator ShowCorrectness(SandCastlePuzzleScore score)
    {
        try
        {
            Show(topBorder, score.topCorrect);
            Show(sideBorder, score.sideCorrect);
            Show(frontBorder, score.frontCorrect);
            AudioManager.Instance.Play(failureSound, frontBorder.Transform.Position);
            yield return Wait.Seconds(timeToShowBorders);
        }
        finally
        {
            foreach (var border in (SpriteRenderer[])[topBorder, sideBorder, frontBorder])
                if (border) border.SceneObject.SetActive(false);
        }

        void Show(SpriteRenderer border, bool isRight)
        {
            border.Sprite = isRight ? successSprite : failSprite;
            border.SceneObject.SetActive(true);
        }
    }

    private void HideBorders() => Stop(showCorrectnessRoutine);
}

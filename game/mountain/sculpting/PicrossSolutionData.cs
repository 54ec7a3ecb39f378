using QuillfenVR;

/// <summary>A sculpture to carve: how it looks from two sides, and how many cubes lie behind each other there.</summary>
public class PicrossSolutionData : Asset
{
    [Authored] private string puzzleName = "";
    [Authored] private Sprite frontSprite, rightSprite;

    /// <summary>The goal that it completes, and what is said then; either may be left out.</summary>
    [Authored] private GoalData completionGoal;
    [Authored] private BotActionData successVO;

    /// <summary>Row by row, the lowest first.</summary>
    [Authored] public int[] FrontSide = new int[16], RightSide = new int[16];

    public string PuzzleName => puzzleName;
    public Sprite FrontSprite => frontSprite;
    public Sprite RightSprite => rightSprite;
    public GoalData CompletionGoal => completionGoal;
    public BotActionData SuccessVO => successVO;
}

/// <summary>What is right and wrong about a sculpture: in both pictures for each cell, and beside them.</summary>
public sealed record PicrossJudgementData(bool[] wrongInFront, bool[] wrongAtSide, bool cubesOutsideSolveRange, int numCubesRelativeToSolution)
{
    public bool frontCorrect => !wrongInFront.Contains(true);
    public bool sideCorrect => !wrongAtSide.Contains(true);
    public bool IsCorrect => frontCorrect && sideCorrect && !cubesOutsideSolveRange;
    public int Wrongs => wrongInFront.Count(static w => w) + wrongAtSide.Count(static w => w);
}

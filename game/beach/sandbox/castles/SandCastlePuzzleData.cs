using QuillfenVR;

/// <summary>A castle to build after three views of it.</summary>
public class SandCastlePuzzleData : Asset
{
    /// <summary>All three views in one picture, and its turn in degrees.</summary>
    [Authored] private Sprite combinedBlueprintSprite;
    [Authored] private float combinedSpriteRotation;

    /// <summary>Complete once the castle has been built.</summary>
    [Authored] private GoalData subgoal;
    [Authored] private BotActionData successVO;
    [Authored] private BotActionData[] hintVO = [];

    /// <summary>Shows a smaller field on the table.</summary>
    [Authored] private bool check3x3;
    [Authored] private bool checkColor;

    /// <summary>The castle itself. Its views are recorded from it when they are first needed.</summary>
    [Authored] private SandcastleData solution;
    [Authored] private SandCastleSide frontSide, rightSide, topSide;

    // A picture for each view, for boards that show them apart.
    [Authored] private string puzzleName = "";
    [Authored] private Sprite topSprite, rightSprite, frontSprite;

    public Sprite CombinedBlueprintSprite => combinedBlueprintSprite;
    public float CombinedSpriteRotation => combinedSpriteRotation;
    public GoalData Subgoal => subgoal;
    public BotActionData SuccessVO => successVO;
    public BotActionData[] HintVO => hintVO;
    public bool Check3x3 => check3x3;
    public bool CheckColor => checkColor;
    public SandcastleData Solution => solution;
    public SandCastleSide FrontSide => frontSide ??= new();
    public SandCastleSide RightSide => rightSide ??= new();
    public SandCastleSide TopSide => topSide ??= new();
    public string PuzzleName => puzzleName;
    public Sprite TopSprite => topSprite;
    public Sprite RightSprite => rightSprite;
    public Sprite FrontSprite => frontSprite;
    public int ExpectedNumBlocks { get; set; }
    public bool IsRecorded => FrontSide.cubeArrays.Length > 0;

    public void SetFrontSideData(SandCastleSide side) => frontSide = side;
    public void SetRightSideData(SandCastleSide side) => rightSide = side;
    public void SetTopSideData(SandCastleSide side) => topSide = side;
    public void Clear() => (FrontSide.cubeArrays, RightSide.cubeArrays, TopSide.cubeArrays) = ([], [], []);
}

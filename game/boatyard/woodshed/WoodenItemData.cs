/// <summary>What the log looks like once so much of the time was well spent.</summary>
public class WoodenItemStage
{
    /// <summary>An item that fits the lathe.</summary>
    [Authored] private SceneObject stagePrefab;
    [Authored] private int percentageToReachStage;

    public SceneObject Prefab => stagePrefab;
    public int Percentage => percentageToReachStage;
}

/// <summary>Something to turn on the lathe: what becomes of the log, and the speeds that it wants.</summary>
public class WoodenItemData : Asset
{
    [Authored] private WoodenItemStage[] stages = [];

    /// <summary>Seconds.</summary>
    [Authored] private float gameLength = 20f;

    /// <summary>Where the green zone is on the gauge, over the game: both from 0 to 1.</summary>
    [Authored] private Curve gameCurve = Curve.Constant(0.5f);

    public WoodenItemStage[] Stages => stages;
    public float GameLength => gameLength;
    public Curve GameCurve => gameCurve;
}

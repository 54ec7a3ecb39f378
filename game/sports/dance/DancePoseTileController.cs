/*
 * Draws one pose as three symbols, for the head and each hand, and colours them by judgement. The
 * station calls ResetState, SetPose and UpdateSymbols when a tile gets a new beat, and Evaluate
 * and UpdateSymbols while it is judged. Only UpdateSymbols and the helper it calls change the
 * symbols, so the other setters show nothing until it runs.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>A tile on the dance station's track: shows a pose, and how well the dancer struck it.</summary>
public class DancePoseTileController : Component
{
    private static readonly PropertyName Emission = "_EmissionColor";

    [Authored] private Renderer tileRenderer;
    [Authored] private Transform symbolsRoot;
    [Authored] private Renderer headSymbol, rightHandSymbol, leftHandSymbol;
    [Authored] private float poseSymbolSpacing = 0.25f;
    [Authored] private Curve flashCurve;
    [Authored] private Color flashColor;

    /// <summary>For a pose that isn't judged yet, is right, and is wrong.</summary>
    [Authored] private Material[] handSymbolMats = [], headFrontSymbolMats = [], headSideSymbolMats = [];

    private bool isEvaluated, isHeadCorrect, isRightHandCorrect, isLeftHandCorrect;
    private Vector3 origHeadSymbolScale, origHandSymbolScale;
    private Routine flashCoroutine;

    /// <summary>The beat for which it stands.</summary>
    public int TargetBeatIndex { get; private set; } = -1;

    /// <summary>None on a rest.</summary>
    public DancePose Pose { get; private set; }
    public bool IsCorrect => isHeadCorrect && isRightHandCorrect && isLeftHandCorrect;

    /// <summary>
    /// The scales are taken once, before the first mirroring, so that flips start from the same
    /// size and do not add up. The right hand's scale serves both hands.
    /// </summary>
    protected override void OnCreated()
    {
        (origHeadSymbolScale, origHandSymbolScale) = (headSymbol.Transform.LocalScale, rightHandSymbol.Transform.LocalScale);
        UpdateSymbols();
    }

    /// <summary>
    /// A flash may be cut off halfway, and its glow would otherwise still be there on return.
    /// </summary>
    protected override void OnDisabled() => tileRenderer.Material.SetColor(Emission, default);
    protected override void OnDestroyed() => Destroy(tileRenderer.Material);

    public void ResetState(int beatIndex)
    {
        TargetBeatIndex = beatIndex;
        isEvaluated = isHeadCorrect = isRightHandCorrect = isLeftHandCorrect = false;
    }

    /// <summary>
    /// A rest becomes null just as a missing pose does, so users of Pose have one case to check.
    /// </summary>
    public void SetPose(DancePose pose) => Pose = pose is { isEmpty: false } ? pose : null;
    public void Evaluate(bool head, bool right, bool left) => (isEvaluated, isHeadCorrect, isRightHandCorrect, isLeftHandCorrect) = (true, head, right, left);

    public void UpdateSymbols()
    {
        symbolsRoot.SceneObject.SetActive(Pose is not null);
        if (Pose is null) return;

        // Each material list needs three entries, in the order that Judgement counts: 0 not
        // judged, 1 right, 2 wrong.
        headSymbol.SharedMaterial = (Pose.HeadPose == DanceHeadPose.LookForward ? headFrontSymbolMats : headSideSymbolMats)[Judgement(isHeadCorrect)];
        if (Pose.HeadPose != DanceHeadPose.LookForward)
            headSymbol.Transform.LocalScale = Vector3.Scale(origHeadSymbolScale, new(Pose.HeadPose == DanceHeadPose.LookLeft ? -1f : 1f, 1f, 1f));
        SetHandPose(rightHandSymbol, Pose.RightHandPose, 1f, isRightHandCorrect);
        SetHandPose(leftHandSymbol, Pose.LeftHandPose, -1f, isLeftHandCorrect);
    }

    private int Judgement(bool isCorrect) => !isEvaluated ? 0 : isCorrect ? 1 : 2;

    private void SetHandPose(Renderer symbol, DanceHandPose pose, float side, bool isCorrect)
    {
        // Values for the right hand; side mirrors x and angle for the left. With a spacing of
        // 0.25, Raised puts the right symbol at (0.25, 0.25) and the left at (-0.25, 0.25).
        // Stretched and OutStretched differ in height because, as a pair, both symbols land on the
        // same side.
        var (x, y, angle, up) = pose switch
        {
            DanceHandPose.Raised => (1f, 1f, -30f, 1f),
            DanceHandPose.Lowered => (1f, -1f, 30f, -1f),
            DanceHandPose.BesideHead => (0.85f, 0f, 0f, 1f),
            DanceHandPose.AboveHead => (0.3075f, 0.85f, 90f, 1f),
            DanceHandPose.BelowHead => (0.3075f, -0.85f, -90f, -1f),
            DanceHandPose.Stretched => (1f, -0.65f, -90f, 1f),
            DanceHandPose.OutStretched => (-1f, 0.2f, -90f, -1f),
            _ => (0f, 0f, 0f, 1f),
        };
        symbol.Transform.SetLocalPose(new Vector3(x * side, y, 0f) * poseSymbolSpacing, Quaternion.Euler(0f, 0f, angle * side));
        symbol.Transform.LocalScale = Vector3.Scale(origHandSymbolScale, new(side, up, 1f));
        symbol.SharedMaterial = handSymbolMats[Judgement(isCorrect)];
    }

    public void Flash(float duration)
    {
        // Two flashes at once would both write the tile's colour.
        Stop(flashCoroutine);
        flashCoroutine = Start(FlashAsync(duration));
    }

    private IEnumerator FlashAsync(float duration)
    {
        // The glow stays at the curve's last value when the time is up.
        yield return Wait.Over(duration, way => tileRenderer.Material.SetColor(Emission, flashColor * flashCurve.Evaluate(way)));
    }
}

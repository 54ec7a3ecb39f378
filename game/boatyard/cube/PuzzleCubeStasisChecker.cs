/*
 * Checks the puzzle cube in the cradle against the solution chosen with the browse buttons, and
 * shows the outcome in words and lamp colours. A push of the main button tests the plates in the
 * first phase and what is on them in the second. The first success moves the cube on to its next
 * phase, the second swaps it for a finished copy. Taking that copy away refills the cradle after a
 * short wait. The chosen number and the lamps are saved, so changes to them are followed by
 * StateChanged.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>A cradle that tells how far a puzzle cube is from one of its solutions.</summary>
public class PuzzleCubeStasisChecker : PropertyItem
{
    private const float SecondsToTurn = 0.5f, SecondsToNextCube = 0.8f;

    // Set in the template.
    [Authored] private AttachPoint cradle;
    [Authored] private PushableButton button, forwardButton, backButton;
    [Authored] private MeshRenderer buttonMeshRenderer;
    [Authored] private Text textMesh;
    [Authored] private SpriteRenderer instructions;
    [Authored] private MeshRenderer[] lights = [];
    [Authored] private Color successColor = Color.Green, semiColor = Color.Yellow, failColor = Color.Red;

    /// <summary>Turns round from one phase to the next.</summary>
    [Authored] private Transform attachBoard;
    [Authored] private SceneObject replicaBaseObject;
    [Authored] private PuzzleCubeSolutionData[] puzzleCubeSolutionData = [];
    [Authored] private OneShotEffect poofEffect;
    [Authored] private Transform poofTransform;
    [Authored] private SoundClip successClip, failClip;
    [Authored] private GoalData solvedGoal;

    private Color defaultButtonColor, defaultLightColor;
    [SaveAndLoad] private int currentSolutionNumber;

    /// <summary>What the last check has found.</summary>
    [SaveAndLoad]
    private Color[] Lamps
    {
        // The button comes first, so light i is at i + 1; the setter relies on the same order and
        // needs an entry for each light.
        get => [buttonMeshRenderer.Tint, .. lights.Select(static l => l.Tint)];
        set
        {
            buttonMeshRenderer.Tint = value[0];
            for (int i = 0; i < lights.Length; i++) lights[i].Tint = value[i + 1];
        }
    }

    private PuzzleCubeSolutionData Solution => puzzleCubeSolutionData[currentSolutionNumber];

    /// <summary>
    /// Null for an empty cradle, and also for an item in it that has no PuzzleCube.
    /// </summary>
    private PuzzleCube Cube => cradle.FirstAttachedItem?.Get<PuzzleCube>();

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        (defaultButtonColor, defaultLightColor) = (buttonMeshRenderer.Tint, lights[0].Tint);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        cradle.OnChildAttached += Cradle_OnChildAttached;
        cradle.OnChildDetached += Cradle_OnChildDetached;
        button.OnButtonPushed += Check;
        forwardButton.OnButtonPushed += BrowseForward;
        backButton.OnButtonPushed += BrowseBack;
        Browse(0);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        cradle.OnChildAttached -= Cradle_OnChildAttached;
        cradle.OnChildDetached -= Cradle_OnChildDetached;
        button.OnButtonPushed -= Check;
        forwardButton.OnButtonPushed -= BrowseForward;
        backButton.OnButtonPushed -= BrowseBack;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The saved number may differ from the one shown on enabling, so name and picture are set
        // again.
        Browse(0);
    }

    private void BrowseForward(PushableButton pushed) => Browse(1);
    private void BrowseBack(PushableButton pushed) => Browse(-1);

    private void Browse(int step)
    {
        int count = puzzleCubeSolutionData.Length;
        // Adding count keeps the sum from going negative: with 5 solutions, a step back from 0
        // gives (0 - 1 + 5) % 5 = 4. There must be at least one solution, or this divides by zero.
        currentSolutionNumber = (currentSolutionNumber + step + count) % count;
        textMesh.Value = Solution.PuzzleName;
        instructions.Sprite = Solution.SolutionSprite;
        StateChanged();
    }

    /// <summary>
    /// Only a cube in its second phase gets the board at 0 degrees. One in its first phase, or an
    /// item that is no puzzle cube, gets 180.
    /// </summary>
    private void Cradle_OnChildAttached(AttachPoint point, Attachment attachment) => attachBoard.LocalRotation = BoardFor(Cube is not { Phase1: false });

    private static Quaternion BoardFor(bool isPhase1) => Quaternion.Euler(isPhase1 ? 180f : 0f, 0f, 0f);

    private void Cradle_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        Paint(defaultButtonColor, defaultLightColor);
        // An unfinished cube may be taken out and worked on, so only a finished one calls for
        // another.
        if (attachment.ChildItem.TryGet(out CompletedPuzzleCubeItem _)) Start(BringNextCube());
    }

    private IEnumerator BringNextCube()
    {
        bool isInTime = false;
        // The finally block also runs if the routine is disposed of during the wait. Then isInTime
        // is still false, and the refill comes at once and without sound.
        try
        {
            yield return Wait.Seconds(SecondsToNextCube);
            isInTime = true;
        }
        finally
        {
            // Something else may have been put in during the wait, and the cradle itself may be
            // gone.
            if (cradle && !cradle.HasChildren) cradle.ForceRefill(immediate: !isInTime, playAudio: isInTime);
        }
    }

    private void Check(PushableButton pushed)
    {
        // The phase is tested before the check, so just one check runs per push, and Fail reads
        // the counts that this one left in the cube.
        if (Cube is not { } cube) textMesh.Value = "No Cube!";
        else if (cube.Phase1 && cube.CheckFaces(Solution))
        {
            cube.GoToPhase2();
            Succeed("Next Phase!", isPhase1: false);
        }
        else if (!cube.Phase1 && cube.CheckParts(Solution))
        {
            Succeed("Cube Complete!", isPhase1: true);
            Finish(cube);
        }
        else Fail(cube);
    }

    /// <summary>
    /// Here isPhase1 is the phase the board turns to, not the one just solved: after a complete
    /// cube it is true, ready for a fresh one.
    /// </summary>
    private void Succeed(string words, bool isPhase1)
    {
        textMesh.Value = words;
        attachBoard.TurnLocalTo(BoardFor(isPhase1), SecondsToTurn);
        Paint(successColor, successColor);
        OneShotEffectManager.Instance.PlayEffect(poofEffect, poofTransform.Position, mute: true);
        AudioManager.Instance.Play(successClip, poofTransform.Position);
    }

    /// <summary>What remains is a copy, which nobody can take apart.</summary>
    private void Finish(PuzzleCube cube)
    {
        var copy = SpawnUtils.SpawnFromTemplate(replicaBaseObject, cube.Transform.Position, cube.Transform.Rotation, this.GetTransientSceneRoot());
        var finished = copy.Get<CompletedPuzzleCubeItem>();
        // The looks have to be taken while the cube still exists, and the cube has to go before
        // the copy is attached in its place.
        finished.TakeLooksOf(cube);
        finished.SetMySolution(Solution);
        DestroyNow(cube.SceneObject);
        copy.Get<AttachItem>().AttachPoints[0].ForceAttachTo(cradle, playEffects: false, mute: true);
        Paint(successColor, successColor); // the cube that left the cradle took the colours along
        GoalManager.Instance.CompleteGoal(solvedGoal);
    }

    /// <summary>
    /// CheckParts leaves Semi at 0, so in the second phase no light gets semiColor.
    /// </summary>
    private void Fail(PuzzleCube cube)
    {
        textMesh.Value = "Try Again!";
        buttonMeshRenderer.Tint = failColor;
        for (int i = 0; i < lights.Length; i++) lights[i].Tint = i <= cube.Correct ? successColor : i < cube.Correct + 1 + cube.Semi ? semiColor : failColor;
        StateChanged();
        AudioManager.Instance.Play(failClip, poofTransform.Position);
    }

    private void Paint(Color ofButton, Color ofLights)
    {
        buttonMeshRenderer.Tint = ofButton;
        foreach (var light in lights) light.Tint = ofLights;
        StateChanged();
    }
}

/*
 * Runs the story game from title to ending, turning pushes of the stick into answers for the brain
 * that tells the story. OnEnabled makes this the current manager and shows the title; a push right
 * leads through LeaveTitle and LeaveMenu to StartBrain. The brain's effects then call the Run
 * methods, which end in WaitForInput. Accept raises OnChoiceMade after a short delay, which
 * completes the waiting effect so that the story can go on. After an ending, Accept cleans up and
 * returns to the title.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A story to read and to decide. A brain tells it; this shows what it says, and hands it what the player wants.</summary>
public partial class DuzodeDivoru_Manager : PropertyItem, IManualUpdate
{
    /// <summary>How far the stick has to be pushed, and seconds until it counts again.</summary>
    private const float Pushed = 0.8f, InputPause = 0.5f;

    [Authored] private VirodidevContentController contentController;

    // The title.
    [Authored] private SceneObject menuRoot;
    [Authored] private SoundClip menuMusic, startClip;
    [Authored] private Transform startGameArrow;

    /// <summary>Its subgoals are the endings.</summary>
    [Authored] private GoalData allEndings;
    [Authored] private Text completionLabel;

    // The story.
    [Authored] private SceneObject gameRoot;
    [Authored] private SoundClip gameMusic, generalAcceptSound, scrollChoiceSound;

    /// <summary>Whose brain tells it.</summary>
    [Authored] private UniqueObjectData brainUOD;

    /// <summary>
    /// While the first two are both false the stick does nothing, as when text is still being
    /// revealed.
    /// </summary>
    private bool isWaitingToStart = true, isWaitingForInput, isEnding;
    private int currentChoice = -1;
    /// <summary>
    /// Null for a line or an ending. In a choice, null or empty entries are options that can't be
    /// chosen.
    /// </summary>
    private string[] currentOptions;
    private float timeOfLastInput;

    /// <summary>With the number of the option; -1 after a line without any.</summary>
    public event Action<int> OnChoiceMade;

    // ---- life ----
    protected override void OnEnabled()
    {
        base.OnEnabled();
        BrainControlledModule_DuzodeDivoru.Manager = this;
        StartNewGame();
        UpdateManager.RegisterManualUpdate(this);
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        base.OnDisabled();
        Cleanup();
        // Another instance may have taken the place in the meantime, and must not be removed by
        // this one.
        if (BrainControlledModule_DuzodeDivoru.Manager == this) BrainControlledModule_DuzodeDivoru.Manager = null;
    }

    private void StartNewGame()
    {
        (isWaitingToStart, isWaitingForInput, isEnding) = (true, false, false);
        (currentChoice, currentOptions) = (-1, null);
        menuRoot.SetActive(true);
        gameRoot.SetActive(false);
        // Counts direct subgoals without going deeper, to match the total beside it: two of five
        // endings give "2 / 5 Endings Complete".
        int seen = GoalManager.Instance.GetNumCompletedSubgoals(allEndings, recursive: false, onlyMemories: false);
        completionLabel.Value = $"{seen} / {allEndings.Subgoals.Length} Endings Complete";
        ResetSlider();
        contentController.PlayAudio(menuMusic, loop: true, 0);
        StopBrain();
    }

    private void Cleanup()
    {
        // Comes first, so that a pending LeaveMenu or delayed answer can't start the story or move
        // it on after it has been stopped.
        StopRoutines();
        ResetSlider();
        StopBrain();
        contentController.StopAudio(null, 0);
    }

    private IEnumerator LeaveMenu()
    {
        // Slightly longer than the half second the arrow spins, so the title stays until the spin
        // is over.
        yield return Wait.Seconds(0.65f);

        menuRoot.SetActive(false);
        gameRoot.SetActive(true);
        ShowOnly(null);
        contentController.PlayAudio(gameMusic, loop: true, 0);
        StartBrain();
    }

    // ---- the storyteller ----
    private BrainDataStatusController Story =>
        UniqueObjectManager.Instance && UniqueObjectManager.Instance.GetComponentByUniqueObjectData<BrainControlledObjectInstance>(brainUOD) is { } teller
            ? teller.CurrentRuntimeStatusController?.MainBrainStatus
            : null;

    private void StopBrain()
    {
        // There may be no story to stop, for instance when the object that carries the brain can't
        // be found.
        if (Story is not { } story) return;

        foreach (var node in story.NodeStatusControllers) node.CancelExecution();
    }

    private void StartBrain()
    {
        // Nodes still running from an earlier telling would go on beside the new one.
        StopBrain();
        if (Story is { } story) story.ExecuteNodeByID(story.Data.StartingNodeID);
    }

    // ---- the stick ----
    public void ManualUpdate()
    {
        // A stick held down counts again after each pause, so holding it up or down scrolls about
        // twice a second.
        if (Time.Now <= timeOfLastInput + InputPause) return;

        var stick = ConsoleGame.Stick;
        if (isWaitingToStart)
        {
            if (stick.x > Pushed) LeaveTitle();
        }
        else if (isWaitingForInput)
        {
            // Right accepts and takes precedence over scrolling. Scrolling needs at least two
            // options; up goes to the lower number.
            if (stick.x > Pushed) Accept();
            else if (currentOptions is { Length: > 1 } && MathF.Abs(stick.y) > Pushed) Scroll(stick.y > 0f ? -1 : 1);
        }
    }

    private void LeaveTitle()
    {
        (isWaitingToStart, timeOfLastInput) = (false, Time.Now);
        contentController.PlayAudio(startClip, loop: false, 2);
        ConsoleGame.Buzz();
        SpinArrow(startGameArrow);
        SliderOut();
        Start(LeaveMenu());
    }

    private void Accept()
    {
        (isWaitingForInput, timeOfLastInput) = (false, Time.Now);
        contentController.PlayAudio(generalAcceptSound, loop: false, 1);
        ConsoleGame.Buzz(0.1f, 150f);
        // The time set above also covers the title, so the push that closes an ending doesn't
        // start a new game at once.
        if (isEnding)
        {
            Cleanup();
            StartNewGame();
            return;
        }
        // Missing options tell a plain line from a choice, and so which arrow is on screen.
        SpinArrow(currentOptions is null ? textContinueArrow : choiceAcceptArrow);
        SliderOut();
        Start(DelayedFireCurrentChoice());
    }

    private IEnumerator DelayedFireCurrentChoice()
    {
        // Gives the arrow time to finish its spin before the next box comes. Input is off
        // meanwhile, so the choice can't change before it is reported.
        yield return Wait.Seconds(0.5f);
        OnChoiceMade?.Invoke(currentChoice);
    }

    /// <summary>To the next option that can be chosen, round and round.</summary>
    private void Scroll(int step)
    {
        timeOfLastInput = Time.Now;
        contentController.PlayAudio(scrollChoiceSound, loop: false, 1);
        ConsoleGame.Buzz(0.05f, 150f);
        SpinArrow(step < 0 ? choiceUpArrow : choiceDownArrow);
        // Adding the length keeps the index from going negative: of three options, up from 0 gives
        // (0 - 1 + 3) % 3 = 2. If 2 is empty it goes on to 1. The loop ends because a choice
        // starts on an option with text, so at worst it comes back to that one.
        do currentChoice = (currentChoice + step + currentOptions.Length) % currentOptions.Length;
        while (string.IsNullOrEmpty(currentOptions[currentChoice]));
        choiceLowerLabel.Value = currentOptions[currentChoice];
        choiceLabelMover.StopTweens();
        // Starts one unit off and glides to the middle: from below when going down the list, from
        // above when going up.
        choiceLabelMover.LocalPosition = new Vector3(0f, -step, 0f);
        choiceLabelMover.MoveLocalTo(Vector3.Zero, 0.2f).Ease(Easing.QuintOut);
    }

    /// <summary>
    /// Setting the time here makes a stick that is already pushed wait out the pause, so a new box
    /// isn't accepted the moment its text is complete.
    /// </summary>
    private void WaitForInput(int choice, string[] options)
    {
        (currentChoice, currentOptions) = (choice, options);
        (isWaitingForInput, timeOfLastInput) = (true, Time.Now);
    }
}

/*
 * Builds a text step by step from a tree of choices. StartEditing ties a BranchingTextController
 * to a text field, every choice adds what Step returns, and StopEditing ends it and raises
 * OnEditingEnded. Clicks and keys meet in MakeChoice, whose routine writes the choice, waits a
 * moment and lets GoOn show the next choices or finish. Repeat goes through the same Choose and
 * GoOn, but without sound or waiting. Initialize has to come first, because writing, sliding and
 * sound go through program.OS.
 */
using System.Collections;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Writes a text from what the player chooses, with the keys 0 and 1 or a click.</summary>
public class Widget_BranchingTextEntry : Component
{
    /// <summary>A choice, and the key that makes it.</summary>
    public class ChoiceBox
    {
        public UIButton button;
        public Text choiceText;
        public SpriteRenderer keyRenderer;
        public Sprite normalKeySprite, highlightedKeySprite;

        /// <summary>None empties the box.</summary>
        public void SetChoice(string text)
        {
            // Null hides the button and its key; an empty string would still show a box, only
            // without words.
            button.SceneObject.SetActive(text is not null);
            keyRenderer.SceneObject.SetActive(text is not null);
            choiceText.Value = text ?? "";
        }

        public void SetHighlighted(bool isHighlighted)
        {
            keyRenderer.Sprite = isHighlighted ? highlightedKeySprite : normalKeySprite;
            SpriteRendererOffscreenFix.Queue(keyRenderer);
        }
    }

    // Set in the template. Distances are in the screen's units.
    /// <summary>The panel with the choices comes and goes.</summary>
    [Authored] private bool slidingEnabled;
    [Authored] private float slideInDuration = 0.2f, slideOutDuration = 0.2f, slideDistance = 0.1f;
    [Authored] private string cursorText = "<b><color=red>_</color></b>";
    [Authored] private float choiceRefreshDelay = 0.1f, makeChoiceTimeout = 0.2f;
    [Authored] private bool autoCompleteSingleChoices;
    [Authored] private SoundClip makeChoiceClip;
    /// <summary>All of it, for programs that don't have it on their screen yet.</summary>
    [Authored] private UIContainer mainContainer;
    [Authored] private UIContainer slidingContainer;
    [Authored] private Text integratedTextField;
    [Authored] private ChoiceBox[] choiceBoxes = [];

    private readonly ClickHandlers clicks = new();
    private ComputerProgram program;
    private BranchingTextController branchingTextController;
    private Routine makeChoiceCoroutine, slideCoroutine;
    private Text textField;
    private string textFieldContent = "";
    /// <summary>
    /// Starts so low that the first choice passes the timeout test in MakeChoice.
    /// </summary>
    private float lastChoiceMadeTime = float.MinValue;

    /// <summary>All choices have been made, or somebody stopped it.</summary>
    public event Action<Widget_BranchingTextEntry> OnEditingEnded;

    public bool IsEditing { get; private set; }

    /// <summary>What was chosen so far, each choice by its key.</summary>
    public string Choices { get; private set; } = "";
    public Text IntegratedTextField => integratedTextField;

    public void Initialize(ComputerProgram owner, bool addMainContainer)
    {
        program = owner;
        if (addMainContainer) owner.MainUIContainer.AddChildElement(mainContainer);
        if (slidingEnabled) Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
    }

    protected override void OnCreated()
    {
        if (slidingEnabled) slidingContainer.SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < choiceBoxes.Length; i++)
        {
            // The lambda needs its own copy: all lambdas share the loop's i, which equals
            // choiceBoxes.Length when a click comes.
            int choice = i;
            clicks.Add(choiceBoxes[i].button, () => MakeChoice(choice));
        }
        // Still editing here means that the computer only slept, see OnDisabled. GoOn then shows
        // the choices again, or ends the text if the last choice fell just before the sleep.
        if (!IsEditing) return;

        Slide(isIn: true); // its place was asleep
        GoOn();
    }

    protected override void OnDisabled()
    {
        clicks.Clear();
        // While the computer sleeps, IsEditing stays true so that OnEnabled can resume. Otherwise
        // the text ends here, keeps its content and raises OnEditingEnded.
        if (program == null || !program.OS.IsAsleep) StopEditing(clear: false);
    }

    public void StartEditing(BranchingTextNode root, bool clear) => StartEditing(integratedTextField, root, clear);

    /// <summary>Nothing happens to a text without choices.</summary>
    public void StartEditing(Text field, BranchingTextNode root, bool clear)
    {
        // A second start is ignored and the running text goes on; StopEditing has to come before a
        // new one.
        if (IsEditing || field == null) return;

        textField = field;
        branchingTextController = new BranchingTextController(root) { AutoCompleteSingleChoices = autoCompleteSingleChoices };
        SetContent(clear ? "" : textField.Value);
        if (!branchingTextController.Start()) return;

        (IsEditing, Choices) = (true, "");
        ShowChoices();
        // The same text once more, because SetContent adds the cursor only while the controller is
        // in progress, and it was first called before Start.
        SetContent(textFieldContent);
        Slide(isIn: true);
    }

    public void StopEditing(bool clear)
    {
        if (!IsEditing) return;

        // Cleared first, so that a nested call returns at once. The controller stops before
        // SetContent so that the cursor goes away, and the event comes last, when a listener can
        // read Choices or start the next text.
        IsEditing = false;
        Stop(makeChoiceCoroutine);
        branchingTextController.Stop();
        SetContent(clear ? "" : textFieldContent);
        foreach (var box in choiceBoxes) box.SetChoice(null);
        Slide(isIn: false);
        OnEditingEnded?.Invoke(this);
    }

    public void ProcessKeyDown(int key)
    {
        if (ComputerKeys.DigitOf(key) is 0 or 1) MakeChoice(ComputerKeys.DigitOf(key));
    }

    /// <summary>Writes at once what was chosen on another day.</summary>
    public void Repeat(string choices)
    {
        if (!IsEditing) return;

        // One character for each choice: '1' - '0' gives 1, so "01" takes box 0 and then box 1.
        // GoOn follows once, after the last, so the steps between never reach the boxes.
        foreach (char choice in choices) Choose(choice - '0');
        GoOn();
    }

    private void Choose(int choice)
    {
        // The number is appended as its digit: "01" and choice 1 give "011". Repeat reads single
        // characters, so this holds for choices 0 to 9.
        Choices += choice;
        SetContent(textFieldContent + branchingTextController.Step(choice));
    }

    private void GoOn()
    {
        if (branchingTextController.IsInProgress) ShowChoices();
        else StopEditing(clear: false);
        program.OS.SetContextDirty();
    }

    private void MakeChoice(int choice)
    {
        // Nothing is taken while the last choice still waits for its refresh or the panel moves,
        // since the boxes may not show the current choices then.
        if (makeChoiceCoroutine is { IsRunning: true } || slideCoroutine is { IsRunning: true }) return;
        // With the default 0.2 seconds, a choice at 10.0 blocks one at 10.15, though the refresh
        // delay of 0.1 is over by then. A key without a choice behind it is ignored too.
        if (Time.Now - lastChoiceMadeTime <= makeChoiceTimeout || choice >= branchingTextController.NumCurrentChoices) return;

        lastChoiceMadeTime = Time.Now;
        makeChoiceCoroutine = Start(MakeChoiceAsync(choice));
    }

    private IEnumerator MakeChoiceAsync(int choice)
    {
        program.OS.PlaySound(makeChoiceClip);
        for (int i = 0; i < choiceBoxes.Length; i++) choiceBoxes[i].SetHighlighted(i == choice);
        Choose(choice);
        // The text is already written, but the old choices stay for this moment so that the
        // highlighted key can be seen.
        yield return Wait.Seconds(choiceRefreshDelay);

        GoOn();
    }

    private void ShowChoices()
    {
        string[] choices = branchingTextController.GetCurrentChoices();
        for (int i = 0; i < choiceBoxes.Length; i++)
        {
            choiceBoxes[i].SetHighlighted(false);
            choiceBoxes[i].SetChoice(i < choices.Length ? choices[i] : null);
        }
    }

    private void SetContent(string text)
    {
        // Kept without the cursor, so that the next piece is added to the text itself and not
        // behind the cursor's markup.
        textFieldContent = text;
        textField.Value = branchingTextController.IsInProgress ? text + cursorText : text;
        program.OS.SetContextDirty();
    }

    // ---- the panel with the choices ----
    private void Slide(bool isIn)
    {
        if (!slidingEnabled) return;

        Stop(slideCoroutine);
        // Sliding out, the panel stays visible until SlideAsync hides it. When this component is
        // inactive no routine starts, so the panel is hidden at once.
        slidingContainer.SceneObject.SetActive(isIn || IsActive);
        if (IsActive) slideCoroutine = Start(SlideAsync(isIn));
    }

    private IEnumerator SlideAsync(bool isIn)
    {
        yield return Wait.Over(isIn ? slideInDuration : slideOutDuration, progress =>
        {
            float way = isIn ? 1f - progress : progress;
            // Squared, so it slows down on the way in and speeds up on the way out. Halfway, 0.5 *
            // 0.5 * 0.1 puts it 0.025 below its place.
            slidingContainer.Transform.LocalPosition = new Vector3(0f, -slideDistance * way * way, 0f);
            program.OS.SetContextDirty();
        });
        slidingContainer.SceneObject.SetActive(isIn);
        program.OS.SetContextDirty();
    }
}

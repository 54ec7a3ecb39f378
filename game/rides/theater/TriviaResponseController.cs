/*
 * Holds the buttons and displays of a quiz stand and turns a push into the number of an answer.
 * The stand starts out locked; a caller fills the displays with ApplyTriviaQuestion, unlocks,
 * hears the push through OnAnswerGiven, and locks again. ToggleButtons changes the locks, the push
 * handlers and IsLocked together, and enabling the stand again puts it back to locked and blank.
 */
using QuillfenVR;

/// <summary>A stand with a slot for a quiz, and a button and a display for each answer.</summary>
public class TriviaResponseController : Component
{
    public class ButtonAndDisplay
    {
        [Authored] public PushableButton button;
        [Authored] public Text display;
    }

    [Authored] private AttachPoint cartridgeAttachPoint;

    /// <summary>Where cartridges wait.</summary>
    [Authored] private AttachPoint[] shelf = [];
    /// <summary>
    /// The order matters: entry 2 shows answers[2], and its button reports 2.
    /// </summary>
    [Authored] private ButtonAndDisplay[] buttonsAndDisplays = [];

    private bool hasStarted;

    /// <summary>With the number of the answer.</summary>
    public event Action<int> OnAnswerGiven = delegate { };

    public AttachPoint CartridgeAttachPoint => cartridgeAttachPoint;
    public ButtonAndDisplay[] ButtonsAndDisplays => buttonsAndDisplays;
    public bool IsLocked { get; private set; } = true;

    // The buttons are ready only once they have started, too.
    protected override void OnStarted()
    {
        hasStarted = true;
        HoldDown();
    }

    protected override void OnEnabled()
    {
        // The first enabling comes before OnStarted, which does it then; later ones lock the stand
        // anew.
        if (hasStarted) HoldDown();
    }

    protected override void OnDisabled()
    {
        foreach (var answer in buttonsAndDisplays) answer.button.OnButtonPushed -= Button_OnButtonPushed;
    }

    private void HoldDown()
    {
        // Doesn't go through LockAllButtons, which would refuse while IsLocked is still true, as
        // it is at first.
        foreach (var answer in buttonsAndDisplays) answer.button.LockLower();
        IsLocked = true;
        BlankTriviaAnswers();
    }

    /// <summary>The next guest chooses anew.</summary>
    public void PutCartridgeBack()
    {
        if (cartridgeAttachPoint.FirstAttachedItem is not { } cartridge) return;

        var free = Array.FindAll(shelf, static p => !p.HasChildren);
        // A free place that lists the cartridge's data among its prefabs wins, then the first free
        // one; with the shelf full the cartridge stays in the slot.
        if ((Array.Find(free, IsItsOwn) ?? free.FirstOrDefault()) is not { } place) return;

        cartridge.MoveTo(place);

        bool IsItsOwn(AttachPoint place) => place.ChildPrefabs.Exists(p => WorldItemData.GetWorldItemDataOfPrefab(p) == cartridge.WorldItem.Data);
    }

    public void LockAllButtons() => ToggleButtons(true);
    public void UnlockAllButtons() => ToggleButtons(false);

    public void ToggleButtons(bool locks)
    {
        // Keeps each handler subscribed once: unlocking twice would otherwise report each push
        // twice.
        if (locks == IsLocked)
        {
            Log.Error(locks ? "Tried to lock the buttons, but they're already locked!" : "Tried to unlock the buttons, but they're already unlocked!", this);
            return;
        }
        foreach (var answer in buttonsAndDisplays)
        {
            if (locks)
            {
                answer.button.OnButtonPushed -= Button_OnButtonPushed;
                answer.button.LockUpper();
            }
            else
            {
                // At first it is held below.
                answer.button.UnlockLower();
                answer.button.UnlockUpper();
                answer.button.OnButtonPushed += Button_OnButtonPushed;
            }
        }
        IsLocked = locks;
    }

    public void ApplyTriviaQuestion(string[] answers)
    {
        // Needs at least as many answers as there are displays; with 3 displays a fourth answer is
        // not shown.
        for (int i = 0; i < buttonsAndDisplays.Length; i++) buttonsAndDisplays[i].display.Value = answers[i];
    }

    public void BlankTriviaAnswers()
    {
        foreach (var answer in buttonsAndDisplays) answer.display.Value = "";
    }

    public void EraseTriviaAnswers() => BlankTriviaAnswers();

    private void Button_OnButtonPushed(PushableButton button)
    {
        int index = Array.FindIndex(buttonsAndDisplays, a => a.button == button);
        if (index >= 0) OnAnswerGiven(index);
        else Log.Error("Shouldn't ever get here, we couldn't find the button you pressed!", button.SceneObject);
    }
}

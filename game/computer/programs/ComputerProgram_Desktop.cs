/*
 * Shows a lock screen until the unlock goal is completed, and then the desktop, whose icons run
 * programs through the OS. OnEnabled picks the page anew each time. While locked, a key, a mouse
 * button or the completed goal leads to TryToUnlock, which starts either Unlock or Flash. Both
 * routines rely on isLocked to keep out of each other's way.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Starts the other programs by their icons. Before that, it is locked until a goal of the game is reached.</summary>
public class ComputerProgram_Desktop : ComputerProgram
{
    private const float ShowsUnlockedFor = 2f, FlashTime = 0.2f;
    private const int Flashes = 3;

    public class ProgramIconEntry
    {
        public UIButton Button;
        public string ProgramFileName;
        public string[] ProgramArguments = [];
    }

    [Authored] private UIContainer desktopContainer, lockScreenContainer;
    [Authored] private UIElement lockedMessage, unlockedMessage;
    [Authored] private ProgramIconEntry[] programIcons = [];

    /// <summary>Unlocks it; without one, nothing is locked.</summary>
    [Authored] private GoalData unlockGoal;
    [Authored] private SoundClip unlockSuccessClip, unlockFailClip;

    private readonly ClickHandlers clicks = new();
    private Routine unlocking, flashing;
    private bool isLocked = true;

    private bool IsGoalReached => unlockGoal == null || GoalManager.Instance.IsGoalCompleted(unlockGoal);

    public override void OnKeyDown(int key) => TryToUnlock();
    public override void OnMouseButtonDown(int button) => TryToUnlock();

    protected override void OnEnabled()
    {
        // Wired even while locked, when the desktop container is hidden. Each pass of foreach has
        // its own icon, so the lambda needs no copy.
        foreach (var icon in programIcons) clicks.Add(icon.Button, () => OS.RunProgram(icon.ProgramFileName, icon.ProgramArguments));
        isLocked = !IsGoalReached;
        if (!isLocked)
        {
            // If the goal was reached while this was off, the desktop opens without the unlocked
            // message or its sound.
            ShowDesktop();
            return;
        }
        Pages.Show(lockScreenContainer, lockScreenContainer, desktopContainer);
        Pages.Show(lockedMessage, lockedMessage, unlockedMessage);
        OS.SetCursorVisible(false);
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
    }

    protected override void OnDisabled()
    {
        // Also runs when nothing is subscribed, after Unlock or without a lock; removing an absent
        // handler does nothing.
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
        Stop(unlocking);
        Stop(flashing);
        clicks.Clear();
    }

    private void ShowDesktop()
    {
        Pages.Show(desktopContainer, lockScreenContainer, desktopContainer);
        OS.SetCursorVisible(true);
        OS.SetContextDirty();
    }

    private void GoalCompleted(GoalData goal)
    {
        // Other goals must not get through, or each one completed would play the fail sound and
        // flash the message.
        if (goal == unlockGoal) TryToUnlock();
    }

    private void TryToUnlock()
    {
        if (!isLocked) return;

        // A new key press starts the flashing over instead of adding a second routine that
        // switches the same message.
        Stop(flashing);
        if (IsGoalReached) unlocking = Start(Unlock());
        else flashing = Start(Flash());
    }

    private IEnumerator Unlock()
    {
        // Cleared before the wait, so that keys pressed while the message shows don't unlock
        // again. If the program is disabled meanwhile, the next OnEnabled finds the goal reached
        // and goes straight to the desktop.
        isLocked = false;
        GoalManager.Instance.OnGoalCompleted -= GoalCompleted;
        OS.PlaySound(unlockSuccessClip);
        Pages.Show(unlockedMessage, lockedMessage, unlockedMessage);
        yield return Wait.Seconds(ShowsUnlockedFor);
        ShowDesktop();
    }

    private IEnumerator Flash()
    {
        OS.PlaySound(unlockFailClip);
        try
        {
            // Three times 0.2 seconds off and 0.2 on, 1.2 seconds in all.
            for (int i = 0; i < Flashes; i++)
            {
                lockedMessage.SceneObject.SetActive(false);
                yield return Wait.Seconds(FlashTime);
                lockedMessage.SceneObject.SetActive(true);
                yield return Wait.Seconds(FlashTime);
            }
        }
        finally
        {
            // Stopped in a dark moment, the message would stay hidden on the lock screen. Once
            // unlocked it must stay off, and it may be gone already.
            if (lockedMessage && isLocked) lockedMessage.SceneObject.SetActive(true);
        }
    }
}

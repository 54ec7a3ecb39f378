/*
 * Holds the session together: it turns the two buttons, or the keyboard, into zeros and ones and
 * lets GameState decide what a key does. StartGame, called by the arcade module, begins a session;
 * OnFrame then runs the day, waits for the last orders, and runs the clock of the boss fight.
 * Every key typed in the day, right or wrong, goes into permanentInputRecord, which sets how long
 * the fight will be. ResetGame leads back to the title from any state.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>
/// A session goes through these in order. MainMenu ignores the keys, the next three type into the
/// orders, BossIntro and EndScreen use a key to go on, and BossFight checks it against the record.
/// </summary>
public enum StoJGameState { MainMenu, IntroDelay, Playing_Normal, LastRemainingEnemies, BossIntro, BossFight, EndScreen }

/// <summary>A day at the office. Orders drift by, and each wants its zeros and ones typed; in the evening the boss wants them all once more.</summary>
/// <remarks>Here: the two keys. Beside it: Day (orders and clock) and Boss.</remarks>
public partial class TypingOfTheJobController : Component
{
    private const int KeysShown = 6;

    [Authored] private ArcadeModule arcadeModule;
    [Authored] private PushableButton zeroButton, oneButton;

    /// <summary>Who stands there may also type on a keyboard of their own.</summary>
    [Authored] private TeleportZoneData typingZone;
    [Authored] private Text scoreText, inputRecord;
    [Authored] private SceneObject title;
    [Authored] private SoundClip[] keyboardPressSounds = [], keyboardReleaseSounds = [];
    [Authored] private Transform speakers;
    [Authored] private AudioSourceHelper music;
    [Authored] private SoundClip gameStart;

    /// <summary>All that was typed since the morning.</summary>
    private string permanentInputRecord = "";
    private int score;

    public StoJGameState GameState { get; private set; }

    private int Score
    {
        get => score;
        // Set the score through here and not through the field, or the module and the display keep
        // the old one.
        set
        {
            arcadeModule.CurrentScore = score = value;
            scoreText.Value = $"Score: {value}";
        }
    }

    protected override void OnEnabled()
    {
        zeroButton.OnButtonPushed += ButtonPushed;
        oneButton.OnButtonPushed += ButtonPushed;
        zeroButton.OnButtonReturnedToRestingPosition += ButtonReleased;
        oneButton.OnButtonReturnedToRestingPosition += ButtonReleased;
        arcadeModule.OnStartSession += StartGame;
        // Sets the state, the display and the boss's home position, which the rest relies on.
        ResetGame();
    }

    protected override void OnDisabled()
    {
        zeroButton.OnButtonPushed -= ButtonPushed;
        oneButton.OnButtonPushed -= ButtonPushed;
        zeroButton.OnButtonReturnedToRestingPosition -= ButtonReleased;
        oneButton.OnButtonReturnedToRestingPosition -= ButtonReleased;
        arcadeModule.OnStartSession -= StartGame;
        if (GameState != StoJGameState.MainMenu) arcadeModule.CompleteSession();
        music.Stop();
    }

    protected override void OnFrame()
    {
        TypeOnKeyboard();
        if (DesktopPlayer.HasPaused) return;

        // MainMenu, BossIntro and EndScreen have nothing to do in a frame; a key or the module
        // moves them on.
        if (GameState is StoJGameState.IntroDelay or StoJGameState.Playing_Normal) Work();
        else if (GameState == StoJGameState.LastRemainingEnemies && Array.TrueForAll(enemyCache, static e => !e.EnemyInUse)) MeetBoss();
        else if (GameState == StoJGameState.BossFight) AdvanceClock();
    }

    private void StartGame(ArcadeModule module)
    {
        ResetGame(); // the last one may still show its end
        // Must follow ResetGame, which sets MainMenu, shows the title, hides the log and blanks
        // the clock.
        GameState = StoJGameState.IntroDelay;
        title.SetActive(false);
        inputLogObject.SceneObject.SetActive(true);
        SetClock(Morning, 0f);
        Score = 0;
        Say(gameStart);
        music.Play();
    }

    private void ResetGame()
    {
        // Comes first: a line of the boss still being printed would go on writing its text and
        // move bossLineIndex after the reset.
        StopRoutines();
        GameState = StoJGameState.MainMenu;
        title.SetActive(true);
        inputLogObject.SceneObject.SetActive(false);
        // Blanks the text without setting Score, so the module keeps the last result until
        // StartGame sets it to 0.
        scoreText.Value = inputRecord.Value = permanentInputRecord = "";
        BeginDay();
        // BeginDay has just written 8:00, which shouldn't show beside the title.
        clockTime.Value = "";
        SendBossHome();
    }

    private void Say(SoundClip clip) => AudioManager.Instance.Play(clip, speakers);

    // ---- keys ----
    private void TypeOnKeyboard()
    {
        if (GameState == StoJGameState.MainMenu || TeleportManager.Instance.CurrentZoneData != typingZone) return;

        // Goes the same way as a push of the real button, with its sound and its rules for each
        // state. If both keys go down in one frame, the zero counts first.
        if (Input.Keys[Key.Digit0].WentDown || Input.Keys[Key.Keypad0].WentDown) ButtonPushed(zeroButton);
        if (Input.Keys[Key.Digit1].WentDown || Input.Keys[Key.Keypad1].WentDown) ButtonPushed(oneButton);
    }

    private void ButtonReleased(PushableButton button) => Click(keyboardReleaseSounds, button);
    private static void Click(SoundClip[] sounds, PushableButton button) => button.PlayHere(MathUtils.Random(sounds));

    private void ButtonPushed(PushableButton button)
    {
        // The click is heard in every state, even where the key does nothing.
        Click(keyboardPressSounds, button);
        char key = button == zeroButton ? '0' : '1';
        switch (GameState)
        {
            case StoJGameState.IntroDelay or StoJGameState.Playing_Normal or StoJGameState.LastRemainingEnemies:
                permanentInputRecord += key;
                // Shows the last six: after 01101001 that is 101001. The Max covers a record that
                // is still shorter.
                inputRecord.Value = permanentInputRecord[Math.Max(0, permanentInputRecord.Length - KeysShown)..];
                // One key goes to all orders on the screen, so it can bring several forward or
                // finish them together. Finishing one frees it during the loop, which leaves
                // enemyCache itself unchanged.
                foreach (var enemy in enemyCache)
                    if (enemy.EnemyInUse) enemy.SubmitKeypress(key);
                break;
            // While the boss talks, the guard fails and the press does nothing, so no line can be
            // skipped.
            case StoJGameState.BossIntro when !IsBossTalking:
                HearBoss();
                break;
            case StoJGameState.BossFight:
                Retype(key);
                break;
            case StoJGameState.EndScreen when !IsBossTalking:
                // Leads only to the title; a new session still has to come from the arcade module.
                ResetGame();
                break;
        }
    }
}

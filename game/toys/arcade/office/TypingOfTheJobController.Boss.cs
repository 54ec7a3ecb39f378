/*
 * Plays the evening, in which the player types the whole record of the day once more. MeetBoss
 * brings the boss in, and HearBoss prints one line for each key press until none is left and
 * BeginFight takes over. Retype then eats permanentInputRecord from the front, and EndFight comes
 * when it is empty or the clock reaches six. The routine that prints a line also holds back the
 * keys, through IsBossTalking.
 */
using System.Collections;

// Whoever typed least has the shortest evening.
public partial class TypingOfTheJobController
{
    /// <summary>
    /// LineAtTheDesk is an index, so the boss moves on with the third line.
    /// </summary>
    private const int MostForAKey = 6, LineAtTheDesk = 2;
    private const float SecondsForAWay = 0.6f;

    [Authored] private Transform bossBot, bossFirstPosition, bossSecondPosition;
    [Authored] private Text bossText;
    [Authored] private string[] bossLines = [];
    [Authored] private string bossLinePlayerFail, bossLinePlayerSuccess;
    [Authored] private float bossTextDelayPerLetter = 0.04f;

    /// <summary>One for each line, then for failure and success.</summary>
    [Authored] private SoundClip[] bossVO = [];
    [Authored] private SoundClip servoSound;

    /// <summary>Around the key that is next.</summary>
    [Authored] private SceneObject inputLogCharacterHighlight;

    /// <summary>Shows what was typed; before the boss it comes up.</summary>
    [Authored] private Transform inputLogObject;
    [Authored] private Vector3 inputLogMoveVector;
    [Authored] private SceneObject goOnHint;

    /// <summary>
    /// Empty until SendBossHome first runs, which notes where both stand in the scene. Later calls
    /// put them back there, and MoveInputLog needs the value to be set.
    /// </summary>
    private Vector3? bossHome, inputLogHome;
    private Routine bossTextRoutine;
    private int bossLineIndex;

    private bool IsBossTalking => bossTextRoutine is { IsRunning: true };

    private void SendBossHome()
    {
        // A movement still under way would carry them off again after they were put back.
        bossBot.StopTweens();
        inputLogObject.StopTweens();
        bossBot.LocalPosition = bossHome ??= bossBot.LocalPosition;
        inputLogObject.LocalPosition = inputLogHome ??= inputLogObject.LocalPosition;
        inputLogCharacterHighlight.SetActive(false);
        goOnHint.SetActive(false);
        bossText.Value = "";
        bossLineIndex = 0;
    }

    private void MeetBoss()
    {
        // OnFrame calls MeetBoss only in the state before, so this keeps it from running again in
        // the next frame.
        GameState = StoJGameState.BossIntro;
        bossBot.MoveLocalTo(bossFirstPosition.LocalPosition, SecondsForAWay);
        HearBoss();
    }

    /// <summary>The next line; after the last it gets serious.</summary>
    private void HearBoss()
    {
        if (bossLineIndex == bossLines.Length)
        {
            BeginFight();
            return;
        }
        if (bossLineIndex == LineAtTheDesk)
        {
            bossBot.MoveLocalTo(bossSecondPosition.LocalPosition, SecondsForAWay);
            MoveInputLog(isUp: true);
        }
        // The index moves on only when the line is printed to its end, so it still names this line
        // while the boss talks.
        bossTextRoutine = Start(PrintBossString(bossLines[bossLineIndex], bossVO[bossLineIndex]));
    }

    private IEnumerator PrintBossString(string line, SoundClip voice)
    {
        goOnHint.SetActive(false);
        Say(voice);
        line = Wording.Say(line);
        for (int i = 1; i <= line.Length; i++)
        {
            bossText.Value = line[..i];
            // The first line takes twice as long, 0.08 seconds a letter by default.
            yield return Wait.Seconds(bossLineIndex == 0 ? bossTextDelayPerLetter * 2f : bossTextDelayPerLetter);
        }
        bossLineIndex++;
        goOnHint.SetActive(true);
    }

    private void MoveInputLog(bool isUp)
    {
        Say(servoSound);
        // Both targets are reckoned from the home position, not from where the log is now, so a
        // move cut short adds no error.
        inputLogObject.MoveLocalTo(isUp ? inputLogHome.Value + inputLogMoveVector : inputLogHome.Value, SecondsForAWay);
    }

    private void BeginFight()
    {
        GameState = StoJGameState.BossFight;
        // In the day this was the bonus for orders in a row; here it is what the next right key is
        // worth.
        currentEnemyValue = 1;
        bossText.Value = "";
        goOnHint.SetActive(false);
        inputLogCharacterHighlight.SetActive(true);
        ShowNextKeys();
        music.Play();
        if (permanentInputRecord.Length == 0) EndFight(hasWon: true); // nothing done, nothing to do again
    }

    /// <summary>
    /// A range past the end of the string would throw, hence the Min for the last few keys.
    /// </summary>
    private void ShowNextKeys() => inputRecord.Value = permanentInputRecord[..Math.Min(KeysShown, permanentInputRecord.Length)];

    private void Retype(char key)
    {
        // The record is never empty here, since emptying it ends the fight. A wrong key takes
        // nothing off it and only sets the worth back to 1.
        if (key != permanentInputRecord[0])
        {
            Say(fail);
            currentEnemyValue = 1;
            return;
        }
        permanentInputRecord = permanentInputRecord[1..];
        ShowNextKeys();
        Say(success);
        // Right keys in a row bring 1, 2, 3, 4, 5, 6 and then 6 each, so eight of them make 33.
        Score += currentEnemyValue;
        currentEnemyValue = Math.Min(currentEnemyValue + 1, MostForAKey);
        if (permanentInputRecord.Length == 0) EndFight(hasWon: true);
    }

    private void EndFight(bool hasWon)
    {
        GameState = StoJGameState.EndScreen;
        // A lost fight shows 6:00 sharp, without the bit of a minute left over from the change of
        // hour.
        SetClock(ClockHour, hasWon ? clockMinute : 0f);
        inputLogCharacterHighlight.SetActive(false);
        MoveInputLog(isUp: false);
        music.Stop();
        if (hasWon) Say(taskComplete);
        arcadeModule.CompleteSession();
        // With three lines there are five clips: index 3 for failure and 4 for success.
        bossTextRoutine = Start(PrintBossString(hasWon ? bossLinePlayerSuccess : bossLinePlayerFail, bossVO[hasWon ? ^1 : ^2]));
    }
}

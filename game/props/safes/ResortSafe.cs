/*
 * Joins the safe's keys, display and door. Each press goes to ButtonPushed, which fills Password
 * up to three digits and after that Entry; a matching Entry calls Open. OnFrame watches the hinge
 * and locks the door once it is almost shut. Tell shows a message for a second, and ButtonPushed
 * ignores the keys meanwhile.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A safe with three keys. The first three presses choose its code.</summary>
public class ResortSafe : Component
{
    private const int Digits = 3;

    /// <summary>Shares of the door's way: nearer than this it shuts, and this far it springs open.</summary>
    private const float AlmostShut = 0.05f, Ajar = 0.1f;

    [Authored] private AudioSourceHelper Audio;
    [Authored] private SoundClip LockSound, UnlockSound, ConfirmSound, ErrorSound;
    [Authored] private Text Text;
    [Authored] private PushableButton Button1, Button2, Button3;

    /// <summary>Shut at its lower end.</summary>
    [Authored] private GrabbableHinge Hinge;

    /// <summary>
    /// A complete Password survives disabling; Entry is only ever the current attempt.
    /// </summary>
    private string Password = "", Entry = "";
    private Routine message;

    private bool PasswordSet => Password.Length == Digits;

    protected override void OnEnabled()
    {
        Button1.OnButtonPushed += PushButton1;
        Button2.OnButtonPushed += PushButton2;
        Button3.OnButtonPushed += PushButton3;
        Entry = "";
        if (!PasswordSet) Password = ""; // who left in the middle of it begins anew
        // The door is brought to its lower end first and then locked there, both without sound.
        Hinge.SetNormalizedAxisValue(0f, suppressSounds: true);
        Hinge.LockLower(suppressSounds: true);
        ShowPrompt();
    }

    protected override void OnDisabled()
    {
        Button1.OnButtonPushed -= PushButton1;
        Button2.OnButtonPushed -= PushButton2;
        Button3.OnButtonPushed -= PushButton3;
    }

    private void PushButton1(PushableButton button) => ButtonPushed("1");
    private void PushButton2(PushableButton button) => ButtonPushed("2");
    private void PushButton3(PushableButton button) => ButtonPushed("3");

    private void ButtonPushed(string digit)
    {
        if (message is { IsRunning: true }) return;

        if (!PasswordSet)
        {
            // After "1" and "12" the code is still open; the third digit, as in "123", makes
            // PasswordSet true.
            Password += digit;
            Show(Password, Color.White);
            if (PasswordSet) Tell("Pass Set", Color.White, ConfirmSound);
            return;
        }
        // With the code set, keys count only while the door is locked.
        if (!Hinge.IsLowerLocked) return;

        Entry += digit;
        Show(Entry, Color.White);
        if (Entry.Length < Digits) return;

        if (Entry == Password) Open();
        else Tell("Access Denied", Color.Red, ErrorSound);
        // Emptied after a right and a wrong code alike, so the next attempt starts at its first
        // digit.
        Entry = "";
    }

    private void Open()
    {
        Tell("Access Granted", Color.Green, UnlockSound);
        // Unlocked before it is moved. Ajar, 0.1, has to stay above AlmostShut, 0.05, or OnFrame
        // would lock the door again at once.
        Hinge.Unlock(applyForce: true);
        Hinge.SetNormalizedAxisValue(Ajar);
    }

    /// <summary>Whoever closes the door locks it. It may also stand open from the start, as it was saved.</summary>
    protected override void OnFrame()
    {
        Hinge.Grabbable.Enabled = !Hinge.IsLowerLocked;
        // An unlocked door at 0.04 gets locked, one at 0.1 stays open. A locked door returns here,
        // so the locking happens once and not in every frame.
        if (Hinge.NormalizedAxisValue >= AlmostShut || Hinge.IsLowerLocked) return;

        // The hand has to let go before the door is pulled to 0 and locked.
        Hinge.Grabbable.LeaveHand();
        Tell("Locking...", Color.Yellow, LockSound);
        Entry = "";
        Hinge.SetNormalizedAxisValue(0f);
        Hinge.LockLower();
    }

    private void Tell(string words, Color color, SoundClip sound)
    {
        Show(words, color);
        Audio.Play(sound);
        // Otherwise the earlier message's delay would put the prompt over the new words too soon.
        Stop(message);
        message = Start(Delay());
    }

    private IEnumerator Delay()
    {
        yield return Wait.Seconds(1f);

        ShowPrompt();
    }

    private void ShowPrompt() => Show(PasswordSet ? "Enter Code" : "Set Code", Color.White);
    private void Show(string words, Color color) => (Text.Value, Text.Color) = (words, color);
}

/*
 * Takes a clock through the modes Default, Sleep and Alarm. An item in the button zone, a grab at
 * the button and a squeeze of the holding hand can all reach PressButton, which goes from Default
 * to Sleep and from either other mode back to Default. SetMode is the one way into a mode: it
 * stops the running routines and starts those that the new mode needs. Nap leads on to Alarm and
 * Ring leads back to Default, so the clock comes to rest without a press as well.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A clock for naps of half a minute. After that it hops about until somebody hits its button, or the hand that holds it does.</summary>
public class AlarmClockController : Component, IWorksByTrigger
{
    public enum ClockModes { Default, Sleep, Alarm }

    private const int LettersInWindow = 14; // "0:30 Remaining" just fits
    private const float NapSeconds = 30f, AlarmSeconds = 15f, SecondsToFade = 0.25f, PressVolume = 0.65f;

    [Authored] private GrabbableItem pickupableItem;
    [Authored] private Text modeLabel, bodyLabel;
    [Authored] private PhysicsItemCollectionZone buttonZone;
    [Authored] private ClipPlayer buttonPressAnimation;
    [Authored] private GrabbableItem button;
    [Authored] private Material buttonMatGreen, buttonMatRed;
    [Authored] private SoundClip buttonPressSound, loopingSleepSound, loopingAlarmSound;
    [Authored] private float buttonCoolDownTime = 0.5f;
    [Authored] private AudioSourceHelper soundSource;

    /// <summary>Metres a second, each time it hops.</summary>
    [Authored] private Vector3 alarmForceAmount = Vector3.Up;
    [Authored] private float alarmForceInterval = 1f;

    /// <summary>Letters a second.</summary>
    [Authored] private float scrollTextSpeed = 1f;

    private ClockModes currentMode;
    /// <summary>
    /// Makes the time since the last press infinite, so the cooldown can't hold back the first one.
    /// </summary>
    private float lastButtonTime = float.NegativeInfinity;

    protected override void OnEnabled()
    {
        button.OnGrabbed += ButtonGrabbed;
        buttonZone.OnPropertyItemEntered += ButtonZone_ItemEnteredZone;
        SetMode(ClockModes.Default);
    }

    protected override void OnDisabled()
    {
        button.OnGrabbed -= ButtonGrabbed;
        buttonZone.OnPropertyItemEntered -= ButtonZone_ItemEnteredZone;
    }

    protected override void OnFrame()
    {
        if (pickupableItem.IsCurrInHand && pickupableItem.CurrInteractableHand.IsSqueezedButtonDown()) PressButton();
    }

    private void ButtonZone_ItemEnteredZone(PhysicsItem item)
    {
        // The clock's own body is left out, so that it can't press its own button.
        if (item != pickupableItem.PhysicsItem) PressButton();
    }

    private void ButtonGrabbed(GrabbableItem item, InteractionHandController hand) => hand.PressOrTake(PressButton, pickupableItem);

    private void PressButton()
    {
        if (buttonPressAnimation.IsPlaying || Time.Now - lastButtonTime < buttonCoolDownTime) return;

        lastButtonTime = Time.Now;
        this.PlayHere(buttonPressSound, PressVolume);
        buttonPressAnimation.Play();
        SetMode(currentMode == ClockModes.Default ? ClockModes.Sleep : ClockModes.Default);
    }

    private void SetMode(ClockModes mode)
    {
        currentMode = mode;
        button.Get<Renderer>().SharedMaterial = mode == ClockModes.Sleep ? buttonMatRed : buttonMatGreen;
        modeLabel.Value = mode == ClockModes.Sleep ? "Mode: Sleep" : "Mode: Awake";
        // Without this an old Nap or Scroll would go on writing to bodyLabel. Nap and Ring call
        // SetMode as their last step, so they lose nothing by being stopped here.
        StopRoutines();
        if (mode == ClockModes.Default) soundSource.FadeOutAndStop(SecondsToFade);
        else Sound(mode == ClockModes.Sleep ? loopingSleepSound : loopingAlarmSound);
        if (mode == ClockModes.Sleep) Start(Nap());
        else Start(Scroll(mode == ClockModes.Alarm ? "Sleep Canceled  " : "Good Day, Human!  "));
        if (mode == ClockModes.Alarm) Start(Ring());
    }

    private void Sound(SoundClip clip)
    {
        // The fade-out that Default begins may still be running when the next sound starts.
        soundSource.StopAllCurves();
        soundSource.Stop();
        soundSource.Loop = true;
        soundSource.Play(clip);
        soundSource.ApplyVolumeCurve(CommonCurves.Ease, SecondsToFade);
    }

    private IEnumerator Nap()
    {
        for (float end = Time.Now + NapSeconds; Time.Now < end;)
        {
            // Rounding up keeps 0:00 from showing while time is left: 29.2 seconds read 0:30 and
            // 0.4 read 0:01.
            string left = $"0:{MathF.Ceiling(end - Time.Now):00} Remaining";
            if (bodyLabel.Value != left) bodyLabel.Value = left;
            yield return null;
        }
        SetMode(ClockModes.Alarm);
    }

    private IEnumerator Ring()
    {
        for (float end = Time.Now + AlarmSeconds; Time.Now < end;)
        {
            // Asked anew before each hop, so a clock picked up during the alarm stays in the hand
            // and hops again once it is let go.
            if (!pickupableItem.IsCurrInHand && pickupableItem.Rigidbody is { IsKinematic: false } body)
                body.AddForce(alarmForceAmount, ForceKind.VelocityChange);
            yield return Wait.Seconds(alarmForceInterval);
        }
        SetMode(ClockModes.Default);
    }

    private IEnumerator Scroll(string written)
    {
        string text = Wording.Say(written);
        // "Good Day, Human!  " has 18 letters, so a wording of 18 shows 14 * 18 / 18 = 14 and one
        // of 9 shows 7. The string cut below is the text and one space, so the cap of Length + 1
        // keeps the range inside it.
        int letters = Math.Min(LettersInWindow * text.Length / written.Length, text.Length + 1); // where they say more, they are wider
        for (int first = 0; ; first = (first + 1) % text.Length)
        {
            // Moves the first letters to the end: "ABC" with first = 1 becomes "BC A" before it is
            // cut to the window.
            bodyLabel.Value = $"{text[first..]} {text[..first]}"[..letters];
            yield return Wait.Seconds(1f / scrollTextSpeed);
        }
    }
}

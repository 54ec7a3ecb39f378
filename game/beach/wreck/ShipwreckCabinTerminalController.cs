using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Plays the last words of a ship's log, and then opens what the captain hid.</summary>
public class ShipwreckCabinTerminalController : Component, ICaptionTrigger
{
    private const string CRASH_LOG = "CRASH LOG", COMPARTMENT_OPEN = "SECRET COMPARTMENT OPEN";

    [Authored] private PushableButton button;
    [Authored] private AudioSourceHelper speakerAudio;
    [Authored] private SoundClip crashLogClip;
    [Authored] private ClipPlayer secretCompartment;
    [Authored] private SoundClip compartmentOpenClip;
    [Authored] private ClipPlayer reelToReelAnim;
    [Authored] private Text consoleText;
    [Authored] private BaseTemplateSpawner artifactSpawner;
    [Authored] private GoalData goalToComplete;

    private bool secretCompartmentOpened;

    public CaptionEvents Captions { get; } = new();

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Button_OnButtonPushed;
        reelToReelAnim.Wrap = ClipWrap.Loop;
        consoleText.Value = secretCompartmentOpened ? COMPARTMENT_OPEN : CRASH_LOG;
        Captions.Enable(this);
    }

    /// <summary>Whoever leaves before the end hears it from the start another time.</summary>
    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnButtonPushed;
        TimeManager.CancelInvoke(OpenSecretCompartment);
        speakerAudio.Stop();
        reelToReelAnim.Stop();
        Captions.End(this, speakerAudio);
        Captions.Disable(this);
    }

    public void PlayCrashLog()
    {
        if (speakerAudio.IsPlaying) return;

        speakerAudio.Play(crashLogClip);
        Captions.Begin(this, speakerAudio);
        reelToReelAnim.Play();
        TimeManager.CancelInvoke(OpenSecretCompartment);
        TimeManager.Invoke(OpenSecretCompartment, crashLogClip.Length);
    }

    public void OpenSecretCompartment()
    {
        reelToReelAnim.Stop();
        Captions.End(this, speakerAudio);
        if (secretCompartmentOpened) return;

        secretCompartmentOpened = true;
        artifactSpawner.SpawnObject();
        AudioManager.Instance.Play(compartmentOpenClip, secretCompartment.Transform.Position);
        secretCompartment.Play();
        consoleText.Value = COMPARTMENT_OPEN;
        GoalManager.Instance.CompleteGoal(goalToComplete);
    }

    private void Button_OnButtonPushed(PushableButton pushed) => PlayCrashLog();
}

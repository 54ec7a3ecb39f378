/*
 * Plays a crash log at the push of a button, with captions and a turning tape reel, and opens a
 * secret compartment when the clip is over. PlayCrashLog schedules OpenSecretCompartment by the
 * length of the clip, and disabling the terminal cancels that call. One saved flag says whether
 * the compartment is open. ShowCompartment brings the text and the animation in line with it,
 * without sound or reward.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Plays the last words of a ship's log, and then opens what the captain hid.</summary>
public class ShipwreckCabinTerminalController : PropertyItem, ICaptionTrigger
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

    [SaveAndLoad] private bool secretCompartmentOpened;

    public CaptionEvents Captions { get; } = new();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        button.OnButtonPushed += Button_OnButtonPushed;
        reelToReelAnim.Wrap = ClipWrap.Loop;
        // Needed here and again after loading, since the saved flag may change once the terminal
        // is already enabled.
        ShowCompartment();
        Captions.Enable(this);
    }

    /// <summary>Whoever leaves before the end hears it from the start another time.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        button.OnButtonPushed -= Button_OnButtonPushed;
        // Otherwise the compartment would open, and the goal be completed, after the listener has
        // gone.
        TimeManager.CancelInvoke(OpenSecretCompartment);
        speakerAudio.Stop();
        reelToReelAnim.Stop();
        Captions.End(this, speakerAudio);
        Captions.Disable(this);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowCompartment();
    }

    private void ShowCompartment()
    {
        consoleText.Value = secretCompartmentOpened ? COMPARTMENT_OPEN : CRASH_LOG;
        secretCompartment.SetToNormalizedTimeAndSample(secretCompartmentOpened ? 1f : 0f);
    }

    public void PlayCrashLog()
    {
        // Pushing again during the log neither restarts it nor delays the opening.
        if (speakerAudio.IsPlaying) return;

        speakerAudio.Play(crashLogClip);
        Captions.Begin(this, speakerAudio);
        reelToReelAnim.Play();
        // The sound may end a little before the scheduled call comes. A push in between would
        // leave two calls waiting without this.
        TimeManager.CancelInvoke(OpenSecretCompartment);
        TimeManager.Invoke(OpenSecretCompartment, crashLogClip.Length);
    }

    public void OpenSecretCompartment()
    {
        reelToReelAnim.Stop();
        Captions.End(this, speakerAudio);
        // The log can be heard again later. The reel and the captions still have to end then, but
        // the artifact and the goal come only once.
        if (secretCompartmentOpened) return;

        secretCompartmentOpened = true;
        StateChanged();
        artifactSpawner.SpawnObject();
        AudioManager.Instance.Play(compartmentOpenClip, secretCompartment.Transform.Position);
        secretCompartment.Play();
        consoleText.Value = COMPARTMENT_OPEN;
        GoalManager.Instance.CompleteGoal(goalToComplete);
    }

    private void Button_OnButtonPushed(PushableButton pushed) => PlayCrashLog();
}

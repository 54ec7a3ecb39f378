/*
 * Plays the spoken lines of a gate, one at a time, and keeps them out of the way of bots.
 * PlayVoice picks a clip and starts Speak, which waits for silence or makes it, plays the clip
 * with captions and reports the end. The field voice is set as long as that routine lives, and
 * StopVoice clears it early. Separately, ListenToBots lowers the volume while bots talk, and
 * StopListeningToBots has to undo it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

// What a gate says. It lets hosts finish, unless it has good news.
public partial class WristbandScannerController : ICaptionTrigger
{
    private const float VolumeWhileBotsSpeak = 0.18f;

    // Set in the template. One of each is drawn.
    [Authored] private AudioSourceHelper audioHelper;
    [Authored] private SoundClip[] passClipVOs = [], failVOClips = [], noWristbandVO = [];
    [Authored] private SoundClip failClipVOIntro;

    /// <summary>
    /// Null means that no line is under way, so each way out of a line has to clear it.
    /// </summary>
    private Routine voice;
    private bool isCurrentVoiceFailure;
    private LensRequest<float> duck;

    public CaptionEvents Captions { get; } = new();

    /// <summary>A line goes on when the same is to be said again; good news cuts a refusal short.</summary>
    private void PlayVoice(bool isFailure, bool isHandOnly)
    {
        if (voice is not null)
        {
            // A line of the other kind is stopped, whichever of the two it is: a refusal also ends
            // good news that is still playing.
            if (isCurrentVoiceFailure == isFailure) return;

            StopVoice();
        }
        isCurrentVoiceFailure = isFailure;
        // Good news prefers the line of the unlock itself. A hand without a wristband has refusals
        // of its own; other refusals fall back to the intro clip when the list is empty.
        var clip = !isFailure ? scannerUnlock.OptionalAltPassVO ?? MathUtils.Random(passClipVOs)
            : isHandOnly ? MathUtils.Random(noWristbandVO)
            : failVOClips.Length > 0 ? MathUtils.Random(failVOClips)
            : failClipVOIntro;
        voice = Start(Speak(clip, isUrgent: !isFailure));
    }

    private IEnumerator Speak(SoundClip clip, bool isUrgent)
    {
        yield return null; // the routine has to be known before it can be over
        // Good news silences the bots, and has the wearer's band give way for the length of the
        // clip. This has to come before the check below, or the line could be dropped because of a
        // bot who was about to be cut off.
        if (isUrgent)
        {
            BotVoiceController.CancelAllCurrentVO();
            WristbandUser.Wearer?.Band.GiveWay(clip.Length);
        }
        // A refusal isn't put off when somebody speaks, but left out.
        if (!BotVoiceController.IsAnyoneSpeaking)
        {
            audioHelper.Play(clip);
            Captions.Begin(this, audioHelper);
            yield return Wait.Seconds(clip.Length);
            Captions.End(this, audioHelper);
        }
        // Reached even if nothing was played, so that the next line can start and those who wait
        // for the event hear of it.
        voice = null;
        Report(WorldEvents.WATCH_SCANNER_STOPPED_TALKING);
    }

    private void StopVoice()
    {
        Stop(voice);
        voice = null;
        if (!audioHelper.IsPlaying) return;

        audioHelper.Stop();
        // The stopped routine never gets to its own end of the captions, so they are closed here.
        Captions.End(this, audioHelper);
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from) => StopVoice();

    // ---- hosts speak ----

    private void ListenToBots()
    {
        BotVoiceController.OnGlobalSomethingBeganSpeaking += Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking += StopDucking;
        // Somebody may have begun before the gate listened, and that event won't come again.
        if (BotVoiceController.IsAnyoneSpeaking) Duck();
    }

    private void StopListeningToBots()
    {
        BotVoiceController.OnGlobalSomethingBeganSpeaking -= Duck;
        BotVoiceController.OnGlobalAllBotsDoneSpeaking -= StopDucking;
        // The event that would end the ducking no longer arrives, so the request is taken back by
        // hand.
        StopDucking();
    }

    private void Duck()
    {
        // The request is made once and kept, because StopDucking has to remove the very same one.
        // The volume is then refreshed for it to be heard.
        audioHelper.volumeScaleLens.AddRequest(duck ??= new LensRequest<float>(this, VolumeWhileBotsSpeak));
        audioHelper.UpdateImplementationVolume();
    }

    private void StopDucking()
    {
        // There is nothing to take back if no bot has spoken yet, or if the audio helper is
        // already gone.
        if (duck is null || !audioHelper) return;

        audioHelper.volumeScaleLens.RemoveRequest(duck);
        audioHelper.UpdateImplementationVolume();
    }
}

/// <summary>Puts a scanner up at a gate, and says what it asks for.</summary>
public class WristbandScannerPrefabIniter : ComponentTemplateIniter<WristbandScannerController>
{
    [Authored] private ScannerUnlock scannerUnlock;
    [Authored] private bool autoUnlockInFreeplayMode = true;
    [Authored] private WorldItemData worldItemData;
    [Authored] private SoundClip[] notEnoughMemoriesVO = [];
    [Authored] private bool forceGrabAllUngrabbedMemoriesOnUse = true;

    /// <summary>
    /// Hands the copy what is particular to this gate, so that gates with the same template can
    /// differ in their unlock, item and lines.
    /// </summary>
    protected override void Init(WristbandScannerController copy) =>
        copy.Setup(scannerUnlock, autoUnlockInFreeplayMode, forceGrabAllUngrabbedMemoriesOnUse, worldItemData, notEnoughMemoriesVO);
}

/*
 * Takes requests for speech and speaks their lines in one routine. PlayAudio wraps its input in
 * VOContainers, Request refuses or makes room by the first line's importance, and Play loads the
 * clips, waits out a recent change of scenes and goes through the list. Captions and face follow
 * the same list and index through CurrentLine. Speech ends in CompleteSpeech or in
 * CancelMyCurrentVO; both empty the list and take the bot's line out of the global one, by which
 * bots know of each other.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>A bot's voice: speaks lines one after the other, and settles who gives way to whom.</summary>
public partial class BotVoiceController : PropertyItem
{
    /// <summary>
    /// The two Override values cut off speech to make room; the two DontPlay values give up their
    /// own request instead.
    /// </summary>
    public enum VOImportance { OverrideAllSpeakers, OverrideOnlySelf, DontPlayIfAnyoneSpeaking, DontPlayIfSelfSpeaking }
    public enum VOType { Normal, Background }

    /// <summary>Seconds that a new place is left in peace before somebody speaks there.</summary>
    private const float SilenceAfterArrival = 0.6f;
    private const float NextFrame = 0.001f;

    // Set in the template.
    [Authored] private Bot bot;
    [Authored] private AudioSourceHelper voiceAudioSourceHelper;
    [Authored] private AudioSourceHelper normalPreset, backgroundPreset;

    /// <summary>
    /// Filled from the moment a request is accepted, thus also while its clips load; empty means
    /// that the bot has nothing to say.
    /// </summary>
    private readonly List<VOContainer> currentlyPlaying = [];
    private int currentlyPlayingIndex;
    private Routine playRoutine;

    public event Action<BotVoiceController, VOContainer> OnVOPlayComplete = delegate { };
    public event Action<BotVoiceController, VOContainer> OnVOPlayInterrupted = delegate { };

    /// <summary>Each line of a request.</summary>
    public event Action<VOContainer> OnBotVoiceBeganPlaying = delegate { };
    public event Action<BotVoiceController> OnVOLoadingComplete = delegate { };

    public AudioSourceHelper VoiceAudioSourcHelper => voiceAudioSourceHelper;
    public SoundSource GetTalkingAudioSource => voiceAudioSourceHelper.EngineAudioSource;

    /// <summary>True from the first word to the last, also in the pauses between lines.</summary>
    public bool IsVoicePlayingInProgress { get; private set; }
    public bool IsCurrentlyLoadingVOClip { get; private set; }

    /// <summary>
    /// Null when the list is empty. While a request is loading this is already its first line, so
    /// that a cancel can find it.
    /// </summary>
    private VOContainer CurrentLine => MathUtils.IsIndexInRange(currentlyPlaying, currentlyPlayingIndex) ? currentlyPlaying[currentlyPlayingIndex] : null;

    /// <summary>For conditions on items.</summary>
    public static bool IsVoicePlaying(WorldItem item) => item.GetPropertyItem<BotVoiceController>() is { IsVoicePlayingInProgress: true };

    protected override void OnDisabled()
    {
        base.OnDisabled();
        CancelMyCurrentVO();
        // CancelMyCurrentVO returns early when there is no line, and CompleteSpeech leaves
        // captions up, so those of a finished speech are removed here.
        RemoveCaptions();
    }

    // ---- requests: false when the bot keeps silent instead ----

    public bool PlayAudio(BotActionData info, VOImportance importance, VOType type)
    {
        if (info != null) return PlayAudio(new VOContainer(info, importance, type));

        Log.Warning("Tried to play null BotActionData.", this);
        return false;
    }

    public bool PlayAudio(List<BotActionData> infos, VOImportance importance, VOType type)
    {
        if (infos is { Count: > 0 }) return Request(infos.ConvertAll(i => new VOContainer(i, importance, type)));

        Log.Error("Tried to play BotActionData List, but the list was empty.", this);
        return false;
    }

    public bool PlayAudio(VOContainer line) => Request([line]);

    private bool Request(List<VOContainer> lines)
    {
        bool interruptsItself = false;
        // Only the first line's importance counts for the whole request.
        switch (lines[0].Importance)
        {
            case VOImportance.OverrideAllSpeakers:
                // Read before the cancel, which sets it to false.
                interruptsItself = IsVoicePlayingInProgress;
                CancelAllCurrentVO();
                break;
            case VOImportance.OverrideOnlySelf:
                interruptsItself = IsVoicePlayingInProgress;
                CancelMyCurrentVO();
                break;
            // A guard that fails leads to the default and a refusal. While only another bot
            // speaks, DontPlayIfSelfSpeaking goes ahead and DontPlayIfAnyoneSpeaking does not.
            case VOImportance.DontPlayIfAnyoneSpeaking when !IsAnyoneSpeaking:
            case VOImportance.DontPlayIfSelfSpeaking when !IsVoicePlayingInProgress:
                break;
            default:
                return false;
        }
        foreach (var line in lines)
            if (line.Clip == null) Log.Error($"Tried to play VOList, but a clip was missing from BotActionData {line} and will be skipped", this);
        // The other lines are still spoken: of three with one clip missing, two remain.
        lines.RemoveAll(static l => l.Clip == null);
        if (lines.Count == 0 || !IsActive) return false;

        // A request that has not begun to speak gives way; so does one that answers the interruption above.
        if (currentlyPlaying.Count > 0) CancelMyCurrentVO();
        currentlyPlaying.AddRange(lines);
        currentlyPlayingIndex = 0;
        // Set here and not in the routine, so that it is true as soon as PlayAudio returns.
        IsCurrentlyLoadingVOClip = true;
        playRoutine = Start(Play(interruptsItself));
        return true;
    }

    /// <summary>Whether the bot may answer a wave now.</summary>
    public bool DoesCurrentSpeechAllowWaving() =>
        !IsVoicePlayingInProgress || CurrentLine is { Info: { OverrideAllowWaving: true, AllowWavingDuringSpeech: true } };

    // ---- speaking ----

    private IEnumerator Play(bool interruptsItself)
    {
        yield return null; // never within the request, whose sender has yet to listen

        var first = currentlyPlaying[0];
        var interrupt = interruptsItself ? FindInterrupt() : null;
        // The first line's type chooses the preset for the whole request.
        var preset = first.Type == VOType.Background ? backgroundPreset : normalPreset;
        if (preset != null && voiceAudioSourceHelper.Preset != preset) voiceAudioSourceHelper.Preset = preset;

        // Everything is loaded before the first word, so no line has to wait for its clip in the
        // middle of the speech.
        yield return Load(interrupt);
        while (MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently(SilenceAfterArrival)) yield return null;

        // Until here the request counts as loading only: a cancel then touches neither face nor
        // look.
        IsVoicePlayingInProgress = true;
        lookWhenStartedPlaying = bot.Look;
        // Registered ahead of the interrupt, so the bot counts as speaking, and can be cancelled
        // by others, while that plays. The interrupt itself enters neither list.
        Register(first);
        if (interrupt != null)
        {
            BeginLine(new VOContainer(interrupt, first.Importance, first.Type));
            yield return Wait.Seconds(interrupt.VoClip.Length);
        }
        // Shown after the interrupt, for all lines of the request at once.
        ShowCaptions();
        for (int i = 0; i < currentlyPlaying.Count; i++)
        {
            // Set before BeginLine, whose listeners and keyframes look at CurrentLine.
            currentlyPlayingIndex = i;
            var line = currentlyPlaying[i];
            // The first line was registered before the interrupt; a second time would add the
            // cancel handler twice.
            if (i > 0) Register(line);
            BeginLine(line);
            if (!line.IsSimple) bot.PlayAnimationFromBotActionData(line.Info);
            yield return Wait.Seconds(line.GetLength());

            // The last line stays registered and current, because CompleteSpeech reads its
            // keyframes and signs it off.
            if (i == currentlyPlaying.Count - 1) break;

            line.OnWasRemotelyCancelled -= CancelMyCurrentVO;
            GlobalCurrentlyPlaying.Remove(line);
        }
        CompleteSpeech();
    }

    private BotActionData FindInterrupt()
    {
        if (!BotManager.Instance || bot.UniqueObject == null) return null;

        BotManager.Instance.GetRandomInterruptForBot(bot.UniqueObject.UniqueObjectData, out var interrupt);
        // Load and Play use the clip without a check, so an interrupt that has none counts as no
        // interrupt.
        return interrupt is { VoClip: not null } ? interrupt : null;
    }

    private IEnumerator Load(BotActionData interrupt)
    {
        // All clips start loading before the first wait, so they load side by side.
        foreach (var line in currentlyPlaying) line.Clip.Load();
        if (interrupt != null) interrupt.VoClip.Load();
        foreach (var line in currentlyPlaying)
            while (line.Clip.State == SoundClipState.Loading) yield return null;
        while (interrupt != null && interrupt.VoClip.State == SoundClipState.Loading) yield return null;

        // Listeners still find IsCurrentlyLoadingVOClip true.
        OnVOLoadingComplete(this);
        IsCurrentlyLoadingVOClip = false;
    }

    private void Register(VOContainer line)
    {
        // Lets Cancel on the line, as CancelAllCurrentVO calls it, silence this bot.
        line.OnWasRemotelyCancelled += CancelMyCurrentVO;
        AddToGlobalList(line);
    }

    private void BeginLine(VOContainer line)
    {
        voiceAudioSourceHelper.Play(line.Clip);
        if (!line.IsSimple) ScheduleKeyframes(line);
        OnBotVoiceBeganPlaying(line);
    }

    private void CompleteSpeech()
    {
        if (CurrentLine is not { } last) return;

        // Both need CurrentLine and so come before the list is cleared.
        CancelMyEmoteEvents();
        CancelMyLookAtEvents();
        last.OnWasRemotelyCancelled -= CancelMyCurrentVO;
        GlobalCurrentlyPlaying.Remove(last);
        currentlyPlaying.Clear();
        playRoutine = null;
        IsVoicePlayingInProgress = false;
        StopFollowingLanguage();
        StateChanged();
        // Told when the bot's own state is settled, so a listener may ask for the next speech
        // right here.
        OnVOPlayComplete(this, last);
        if (!IsAnyoneSpeaking) Global.Value.AllDone();
    }

    /// <summary>Falls silent at once.</summary>
    public void CancelMyCurrentVO()
    {
        Stop(playRoutine);
        playRoutine = null;
        IsCurrentlyLoadingVOClip = false;
        // With nothing queued there is nobody to tell, which makes a second cancel do nothing.
        if (CurrentLine is not { } line) return;

        bool wasSpeaking = IsVoicePlayingInProgress;
        IsVoicePlayingInProgress = false;
        // A request that was still loading has changed neither face nor look, and the stored look
        // would be from an earlier speech.
        if (wasSpeaking)
        {
            CancelMyEmoteEvents();
            CancelMyLookAtEvents();
            // The face ends as the line would have.
            if (line is { Info.EmoteKeyframes: [.., { Emote: not BotFaceEmote.CustomGraphic } last] }) OnEmoteKeyframeTriggered(last);
        }
        StopFollowingLanguage();
        RemoveCaptions();
        currentlyPlaying.Clear();
        line.OnWasRemotelyCancelled -= CancelMyCurrentVO;
        // Remove fails for a line that never got to speak or was forgotten by a global clear. When
        // two bots speak, the first to be cancelled leaves 1 in the list, and only the second
        // counts as last.
        bool wasLast = GlobalCurrentlyPlaying.Remove(line) && !IsAnyoneSpeaking;
        if (voiceAudioSourceHelper.IsPlaying) voiceAudioSourceHelper.Stop();
        StateChanged();

        // Last of all: who hears this may let the bot speak again.
        if (wasLast) Global.Value.AllDone();
        // Speech that was heard is reported at once. A line cut off before its first word is
        // reported 0.001 seconds later, outside the call that cancelled it, which may be the very
        // request that replaces it.
        if (wasSpeaking) OnVOPlayInterrupted(this, line);
        else TimeManager.Invoke(TellInterrupted, line, NextFrame);
    }

    /// <summary>
    /// Scheduled only by CancelMyCurrentVO with a VOContainer, so the cast holds.
    /// </summary>
    private void TellInterrupted(object line) => OnVOPlayInterrupted(this, (VOContainer)line);
}

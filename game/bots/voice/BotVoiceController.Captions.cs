using QuillfenVR.Audio;

// What the bot says, to read.
public partial class BotVoiceController
{
    // From the bot's middle to the mouth that a caption points at, and up to the caption itself.
    private static readonly Vector3 Lips = new(0f, 0f, 0.25f), AboveLips = new(0f, 0.28f, 0f);

    /// <summary>Metres within which a guest who went on is still spoken to, at the usual loudness.</summary>
    private const float WithinCall = Bot.BOT_LOOK_AT_PLAYER_MAX_DIST;

    private Caption[] captions = [];

    public float CaptionLoudnessScale { get; private set; } = 1f;

    /// <summary>For captions from now on.</summary>
    public void SetCaptionLoudnessScale(float scale) => CaptionLoudnessScale = scale;

    private void ShowCaptions()
    {
        RemoveCaptions();
        if (!CaptionManager.Instance) return;

        QueueCaptions();
        StopFollowingLanguage();
        CaptionManager.Instance.OnCaptionLanguageChanged += LanguageChanged;
    }

    private void QueueCaptions()
    {
        var clips = currentlyPlaying.ConvertAll(static l => l.Clip);
        if (clips.Count == 0) return;

        float played = voiceAudioSourceHelper.IsPlaying && clips.Contains(voiceAudioSourceHelper.Clip)
            ? CaptionTimingHelper.GetCurrentPlayTimeFromAudioClips(voiceAudioSourceHelper.Time, voiceAudioSourceHelper.Clip, clips) : 0f;
        var timings = clips.Count == 1
            ? CaptionTimingHelper.GetCaptionTimingDataForAudioClip(clips[0], played) : CaptionTimingHelper.GetCaptionTimingDataForAudioClips(clips, null, played);
        if (timings is not { Count: > 0 }) return;

        captions = CaptionManager.Instance.QueueSpeechCaptions(bot, [.. timings]);
        var icon = CaptionManager.Instance.GetCaptionSpriteFromSpeakerSource(bot.GetCurrentWorldItemData());
        foreach (var caption in captions)
        {
            (caption.Icon, caption.Parent, caption.LoudnessScale) = (icon, voiceAudioSourceHelper.Transform, CaptionLoudnessScale);
            (caption.WorldAnchorOffset, caption.LocalSourcePosition) = (AboveLips, Lips - voiceAudioSourceHelper.Transform.LocalPosition);
        }
    }

    private void RemoveCaptions()
    {
        if (captions.Length > 0) CaptionManager.Instance?.RemoveCaptions(captions);
        captions = [];
    }

    /// <summary>What was said to a guest who has gone on would only cover the view there.</summary>
    public void PlayerMoved(float distance)
    {
        if (distance > WithinCall * CaptionLoudnessScale) RemoveCaptions();
    }

    private void StopFollowingLanguage() => CaptionManager.Instance?.OnCaptionLanguageChanged -= LanguageChanged;

    /// <summary>The old captions are gone already; the new ones go on where the voice is.</summary>
    private void LanguageChanged(CaptionLibraryData library)
    {
        if (IsVoicePlayingInProgress && library != null) QueueCaptions();
    }
}

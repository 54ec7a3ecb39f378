/*
 * Moves the face along with the line being spoken. BeginLine calls ScheduleKeyframes, which sets
 * one timer for each emote and look keyframe; a timer that comes due raises an event with its
 * keyframe. When speech completes or is cut off, the two Cancel methods drop the pending timers
 * and settle the face and the look, which they read from CurrentLine. The mouth is not scheduled:
 * CalculateTalkingVolume works it out anew at each call.
 */
using QuillfenVR;

// What the face does while the bot speaks.
public partial class BotVoiceController
{
    /// <summary>
    /// A curve value of 100 opens the mouth to 70.
    /// </summary>
    private const float MouthScale = 0.7f;

    // For clips without a drawn mouth: a damped step towards the loudness of the present samples.
    private const float MouthSmoothTime = 0.02f, MouthStep = 1f / 90f, MouthLoudnessScale = 700f;

    /// <summary>
    /// Places in the keyframe lists whose timers are still running; the same numbers are needed to
    /// cancel those timers.
    /// </summary>
    private readonly List<int> pendingEmotes = [], pendingLooks = [];
    private readonly float[] spectrumSamples = new float[64];
    /// <summary>
    /// Taken in Play before the first line begins, so that no keyframe has changed it yet.
    /// </summary>
    private (Bot.LookAtTypes, float, Transform, Bot) lookWhenStartedPlaying;

    public event Action<BotAnimationEmoteKeyframe> OnEmoteKeyframeTriggered = delegate { };
    public event Action<BotAnimationLookAtKeyframe> OnLookAtKeyframeTriggered = delegate { };

    private void ScheduleKeyframes(VOContainer line)
    {
        float length = line.GetLength();
        for (int i = 0; i < line.Info.EmoteKeyframes.Count; i++)
        {
            // A keyframe after the end would come due when the line is over. In a line of 4
            // seconds one at 4.5 is left out, one at 4 is kept.
            if (line.Info.EmoteKeyframes[i].Time > length) continue;

            pendingEmotes.Add(i);
            TimeManager.Invoke(EmoteKeyframeDue, i, line.Info.EmoteKeyframes[i].Time);
        }
        for (int i = 0; i < line.Info.LookAtKeyframes.Count; i++)
        {
            if (line.Info.LookAtKeyframes[i].Time > length) continue;

            pendingLooks.Add(i);
            TimeManager.Invoke(LookAtKeyframeDue, i, line.Info.LookAtKeyframes[i].Time);
        }
    }

    private void EmoteKeyframeDue(int place)
    {
        // Remove fails for a place that was dropped in the meantime. The line and the range are
        // checked as well, since the current line is looked up only now.
        if (pendingEmotes.Remove(place) && CurrentLine is { Info: { } info } && MathUtils.IsIndexInRange(info.EmoteKeyframes, place))
            OnEmoteKeyframeTriggered(info.EmoteKeyframes[place]);
    }

    private void LookAtKeyframeDue(int place)
    {
        if (pendingLooks.Remove(place) && CurrentLine is { Info: { } info } && MathUtils.IsIndexInRange(info.LookAtKeyframes, place))
            OnLookAtKeyframeTriggered(info.LookAtKeyframes[place]);
    }

    /// <summary>Drops the changes of face that are still to come, and ends them as the line wants.</summary>
    public void CancelMyEmoteEvents()
    {
        foreach (int place in pendingEmotes) TimeManager.CancelInvoke(EmoteKeyframeDue, place);
        pendingEmotes.Clear();
        // Needs the line still in currentlyPlaying, so callers clear the list only afterwards. A
        // simple line, or one without emotes, leaves the face as it is.
        if (CurrentLine is not { Info: { EmoteKeyframes: [.., var last] } info }) return;

        OnEmoteKeyframeTriggered(info.EmoteWrapMode == BotActionData.EmoteWrapModes.ClampLastEmoteKeyframe ? last : new(BotFaceEmote.Idle, null, false));
    }

    /// <summary>Drops the looks that are still to come; the bot looks again as it did before.</summary>
    public void CancelMyLookAtEvents()
    {
        foreach (int place in pendingLooks) TimeManager.CancelInvoke(LookAtKeyframeDue, place);
        pendingLooks.Clear();
        // Without look keyframes the line has not turned the bot, and a look that was set by
        // others meanwhile stays.
        if (CurrentLine is { Info.LookAtKeyframes.Count: > 0 }) bot.Look = lookWhenStartedPlaying;
    }

    /// <summary>How wide the mouth is open now: 0 to about 70.</summary>
    public float CalculateTalkingVolume()
    {
        if (CurrentLine is not { } line || !voiceAudioSourceHelper.IsPlaying) return 0f;
        if (line.Info != null) return line.Info.MouthAnimationCurve is { } mouth ? mouth.Evaluate(GetTalkingAudioSource.Time) * MouthScale : 0f;

        var clip = GetTalkingAudioSource.Clip;
        int at = GetTalkingAudioSource.TimeInSamples;
        Log.Warning($"BotVoiceController fell back on old method of voice analysis: {clip.Name}", this);
        // A full window of 64 samples must be left: in a clip of 1000 samples the last place that
        // can be read is 936.
        if (at > clip.SampleCount - spectrumSamples.Length) return 0f;

        clip.Read(spectrumSamples, at);
        float sum = 0f, speed = 0f;
        foreach (float sample in spectrumSamples) sum += sample * sample;
        // The loudness is the root of the mean square, so samples of 0.1 and -0.1 give 0.1.
        // Position and speed start from 0 at each call, so nothing carries over from one to the
        // next.
        return Maths.SmoothDamp(0f, MathF.Sqrt(sum / spectrumSamples.Length), ref speed, MouthSmoothTime, float.PositiveInfinity, MouthStep) * MouthLoudnessScale;
    }
}

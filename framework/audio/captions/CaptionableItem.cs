/*
 * Listens to a caption trigger and keeps the captions in step with the audio sources it plays.
 * When a source begins, its clip is looked up in the selected library, the times are shifted by
 * what has already played, and the captions are queued with the manager and remembered under their
 * source. The same path runs again when a loop restarts, the language changes or a scene
 * transition ends. Stopping a source withdraws its captions by that record, and disabling the
 * component withdraws those of all recorded sources.
 */
using System.Collections;
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Audio;

/// <summary>Shows the words of what a caption trigger plays, at the thing that speaks.</summary>
public class CaptionableItem : Component
{
    public enum CaptionYAxisPosition { SpeakerPoint, BoundingBoxTop, BoundingBoxMiddle, BoundingBoxBottom }
    public enum CaptionZAxisPosition { SpeakerPoint, BoundingBoxFront, BoundingBoxMiddle, BoundingBoxBack }

    // Set in the template. The trigger is found by itself, here or above.
    [Authored] private Component captionTriggerBehaviour;
    [Authored] private CaptionType captionType;
    [Authored] private WorldItemData worldItemDataOverride;
    /// <summary>
    /// While this is true, Show ignores SpeakerObject, and with it any override: captions belong to
    /// the source if it is spatialized, otherwise to the rig's head.
    /// </summary>
    [Authored] private bool useAudioSourceAsSpeakerPoint = true;
    [Authored] private CaptionYAxisPosition verticalPositioning;
    [Authored] private CaptionZAxisPosition depthPositioning;
    /// <summary>
    /// Added in world space on top of the height from FindAnchor, so it applies even when both
    /// positions are SpeakerPoint.
    /// </summary>
    [Authored] private Vector3 additionalWorldAnchorOffset = new(0f, 0.05f, 0f);

    /// <summary>
    /// A key stays from the first queuing until RemoveCaptions. A null value means that no words
    /// were found or captions were off; the source is still remembered, so a change of language can
    /// give it captions.
    /// </summary>
    private readonly Dictionary<AudioSourceHelper, Caption[]> audioSourceHelperToCaptionsMap = [];
    /// <summary>
    /// The routine that watches each looping source. The value becomes null when the routine ends
    /// by itself; the key goes in RemoveCaptions.
    /// </summary>
    private readonly Dictionary<AudioSourceHelper, Routine> loopingAudioSourceHelpers = [];
    private Component speakerOverride;

    public Component SpeakerObject => speakerOverride != null ? speakerOverride : this;
    public void SetSpeakerOverride(Component customSpeaker) => speakerOverride = customSpeaker;

    protected override void OnEnabled()
    {
        // What is found is kept in the field, so OnDisabled unsubscribes from the same trigger.
        if (captionTriggerBehaviour == null) captionTriggerBehaviour = GetAbove<ICaptionTrigger>() as Component;
        if (Trigger is { } trigger)
        {
            trigger.OnCaptionTriggerDisabled += CaptionTrigger_OnCaptionTriggerDisabled;
            trigger.OnBeganPlayingCaptionedAudio += CaptionTrigger_OnBeganPlayingCaptionedAudio;
            trigger.OnStoppedPlayingCaptionedAudio += CaptionTrigger_OnStoppedPlayingCaptionedAudio;
        }
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded += Instance_OnSceneGroupTransitionEnded;
    }

    protected override void OnDisabled()
    {
        if (Trigger is { } trigger)
        {
            trigger.OnCaptionTriggerDisabled -= CaptionTrigger_OnCaptionTriggerDisabled;
            trigger.OnBeganPlayingCaptionedAudio -= CaptionTrigger_OnBeganPlayingCaptionedAudio;
            trigger.OnStoppedPlayingCaptionedAudio -= CaptionTrigger_OnStoppedPlayingCaptionedAudio;
        }
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= Instance_OnSceneGroupTransitionEnded;
        CaptionManager.Instance?.OnCaptionLanguageChanged -= Instance_OnCaptionLanguageChanged;
        RemoveAllCaptions();
    }

    private ICaptionTrigger Trigger
    {
        get
        {
            // Having no trigger at all passes silently; only a component of the wrong type is
            // reported. Both cases give null, and the callers then skip the subscriptions.
            if (captionTriggerBehaviour != null && captionTriggerBehaviour is not ICaptionTrigger)
                Log.Warning(
                    $"{captionTriggerBehaviour.GetType().Name} doesn't implement {nameof(ICaptionTrigger)}, which is necessary in order to display captions for {Name}",
                    this);
            return captionTriggerBehaviour as ICaptionTrigger;
        }
    }

    // ---- what happens ----
    private void CaptionTrigger_OnCaptionTriggerDisabled(Component trigger) => RemoveAllCaptions();
    private void CaptionTrigger_OnStoppedPlayingCaptionedAudio(Component trigger, AudioSourceHelper source) => RemoveCaptions(source);

    private void CaptionTrigger_OnBeganPlayingCaptionedAudio(Component trigger, AudioSourceHelper source)
    {
        var manager = CaptionManager.Instance;
        if (!manager) return;

        if (source != null && source.IsPlaying && captionType == CaptionType.Speech) QueueSpeechCaptions(source, TryGetWorldItemDataForCaptioning(trigger));
        if (source != null && source.Loop)
        {
            // An earlier watch has to end first, or two routines would queue the words of the same
            // source at each restart.
            Stop(loopingAudioSourceHelpers.GetValueOrDefault(source));
            loopingAudioSourceHelpers[source] = Start(WaitForLoop(trigger, source));
        }
        // Taking the handler off before adding it keeps a single subscription however many clips
        // begin; otherwise one change of language would queue the words several times.
        manager.OnCaptionLanguageChanged -= Instance_OnCaptionLanguageChanged;
        manager.OnCaptionLanguageChanged += Instance_OnCaptionLanguageChanged;
    }

    /// <summary>The manager has taken the old captions away: the rest goes on in the new language.</summary>
    protected virtual void Instance_OnCaptionLanguageChanged(CaptionLibraryData captionLibraryData)
    {
        // Runs over a copy of the keys, because QueueSpeechCaptions writes to the map.
        foreach (var source in audioSourceHelperToCaptionsMap.Keys.ToArray())
            if (source != null
                && source.IsPlaying
                && captionLibraryData != null
                && captionType == CaptionType.Speech)
            {
                QueueSpeechCaptions(source, CaptionedItem);
            }
    }

    private void Instance_OnSceneGroupTransitionEnded(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // The copy is needed here as well: each entry is taken out and, for a source that still
        // plays, put in again.
        foreach (var source in audioSourceHelperToCaptionsMap.Keys.ToArray())
        {
            if (source == null) continue;

            RemoveCaptions(source);
            if (source.IsPlaying) QueueSpeechCaptions(source, CaptionedItem);
        }
    }

    /// <summary>Shows the words anew each time a looping clip begins again.</summary>
    private IEnumerator WaitForLoop(Component trigger, AudioSourceHelper source)
    {
        float before = source.Time;
        while (source != null && source.IsPlaying && source.Loop)
        {
            // Time running backwards means a restart: 3.9 s in one frame and 0.1 s in the next
            // queues the words again.
            if (source.Time < before) QueueSpeechCaptions(source, TryGetWorldItemDataForCaptioning(trigger));
            before = source.Time;
            yield return null;
        }
        // Written only if the key is still there, so a source that RemoveCaptions has dropped
        // doesn't come back.
        if (loopingAudioSourceHelpers.ContainsKey(source)) loopingAudioSourceHelpers[source] = null;
    }

    // ---- captions ----
    private WorldItemData CaptionedItem => TryGetWorldItemDataForCaptioning(captionTriggerBehaviour != null ? captionTriggerBehaviour : this);

    /// <summary>Whose picture is shown.</summary>
    private WorldItemData TryGetWorldItemDataForCaptioning(Component captioningTrigger)
    {
        // The override wins, then the item linked to a property item, then the nearest WorldItem
        // found from the trigger. Without any of them the result is null.
        if (worldItemDataOverride != null) return worldItemDataOverride;

        var item = captioningTrigger is PropertyItem property && property.WorldItem != null ? property.WorldItem : captioningTrigger.GetAbove<WorldItem>();
        return item == null ? null : item.Data;
    }

    protected virtual void QueueSpeechCaptions(AudioSourceHelper audioSourceHelperToCaption, WorldItemData captionedWorldItemData)
    {
        var manager = CaptionManager.Instance;
        if (!manager || audioSourceHelperToCaption == null || audioSourceHelperToCaption.Clip == null) return;

        // Has to come before the entry is overwritten, since the map holds the only record by
        // which this component can withdraw them.
        if (audioSourceHelperToCaptionsMap.GetValueOrDefault(audioSourceHelperToCaption) is { } before) Withdraw(before); // it was cut off
        var library = manager.SelectedCaptionLibraryData;
        if (library == null || FindWords(library, audioSourceHelperToCaption.Clip) is not { Count: > 0 } timings)
        {
            audioSourceHelperToCaptionsMap[audioSourceHelperToCaption] = null;
            return;
        }
        audioSourceHelperToCaptionsMap[audioSourceHelperToCaption] = Show(
            [.. StillToCome(timings, audioSourceHelperToCaption)], audioSourceHelperToCaption, captionedWorldItemData);
    }

    /// <summary>Queues captions whose times count from now.</summary>
    protected virtual Caption[] Show(SpeechCaptionTimingData[] timings, AudioSourceHelper source, WorldItemData captionedItem)
    {
        var speaker = SpeakerObject;
        // Replaces the speaker chosen above, so SpeakerObject counts only when the setting is off.
        if (useAudioSourceAsSpeakerPoint) speaker = source.Spatialize ? source : Rig.Head;
        // Queuing only puts captions on the waiting list, even with a start time of 0. They are
        // announced in a later update of the queue, so the icon, parent and anchor set below are
        // in place by then.
        var captions = CaptionManager.Instance.QueueSpeechCaptions(speaker, timings);
        var (anchor, height) = FindAnchor(speaker);
        foreach (var caption in captions)
        {
            caption.Icon = FindIcon(source.Clip, captionedItem);
            caption.Parent = speaker.Transform;
            caption.LocalSourcePosition = anchor;
            caption.WorldAnchorOffset = new Vector3(0f, height, 0f) + additionalWorldAnchorOffset;
            caption.LoudnessScale = source.Volume;
        }
        return captions;
    }

    /// <summary>
    /// Subclasses can take the words from elsewhere; null and an empty list both count as no words.
    /// </summary>
    protected virtual List<SpeechCaptionTimingData> FindWords(CaptionLibraryData library, SoundClip clip) => library.CaptionsOf(clip);
    protected virtual Sprite FindIcon(SoundClip clip, WorldItemData speaker) => CaptionManager.Instance.GetCaptionSpriteFromSpeakerSource(speaker);

    /// <summary>What the source has not yet said, counted from now. Captions that would go before the manager's next look are left out.</summary>
    private static IEnumerable<SpeechCaptionTimingData> StillToCome(List<SpeechCaptionTimingData> timings, AudioSourceHelper source)
    {
        // Must equal FramesBetweenUpdates in CaptionQueue, or the estimate of the next look is
        // wrong.
        const int framesBetweenLooks = 5;
        // At frame 12 the remainder is 2, so the next look is 3 steps away, at frame 15. At frame
        // 15 itself a full 5 steps are counted.
        float played = source.Time, nextLook = Time.StepLength * (framesBetweenLooks - (Time.FrameCount % framesBetweenLooks));
        // With 2 s played, a caption from 1 to 4 s becomes 0 to 2, and one from 3 to 5 s becomes 1
        // to 3. The start is held at 0 because the queue refuses negative times. A source that
        // isn't playing gets its timings unshifted.
        return !source.IsPlaying ? timings : timings.Where(t => t.EndTime > played + nextLook)
            .Select(t => new SpeechCaptionTimingData(t.Text, MathF.Max(t.StartTime - played, 0f), t.EndTime - played));
    }

    /// <summary>The source in the speaker's space, and how far above it the caption is anchored, by the bounds of the item that speaks.</summary>
    private (Vector3 Source, float Height) FindAnchor(Component speaker)
    {
        // Without a bounding box to go by, or without a PhysicsItem to take it from, the anchor is
        // the speaker's own origin with no extra height.
        if (verticalPositioning == CaptionYAxisPosition.SpeakerPoint && depthPositioning == CaptionZAxisPosition.SpeakerPoint) return default;
        if (speaker.GetAbove<PhysicsItem>() is not { } item) return default;

        var bounds = item.LocalBounds;
        Vector3 middle = item.Transform.ToWorldPoint(bounds.center), at = speaker.Transform.Position;
        float depth = depthPositioning switch
        {
            CaptionZAxisPosition.BoundingBoxFront => DepthOf(bounds.center + bounds.extents),
            CaptionZAxisPosition.BoundingBoxMiddle => DepthOf(bounds.center),
            CaptionZAxisPosition.BoundingBoxBack => DepthOf(bounds.center - bounds.extents),
            _ => 0f,
        };
        // Measured in world space from the speaker: with the middle at 1.2, the speaker at 1.0 and
        // a half height of 0.3, top gives 0.5, middle 0.2 and bottom -0.1.
        float height = verticalPositioning switch
        {
            CaptionYAxisPosition.BoundingBoxTop => middle.y - at.y + bounds.extents.y,
            CaptionYAxisPosition.BoundingBoxMiddle => middle.y - at.y,
            CaptionYAxisPosition.BoundingBoxBottom => middle.y - at.y - bounds.extents.y,
            _ => 0f,
        };
        // Takes x from the item's middle but y and z from the speaker, then adds the depth along
        // the speaker's own z axis. Height is returned apart, because Show applies it as a world
        // offset and not in the speaker's space.
        return (speaker.Transform.ToLocalPoint(new(middle.x, at.y, at.z)) + new Vector3(0f, 0f, depth), height);

        float DepthOf(Vector3 inItem) => speaker.Transform.ToLocalPoint(item.Transform.ToWorldPoint(inItem)).z;
    }

    protected virtual void RemoveAllCaptions()
    {
        // Copies the keys, since RemoveCaptions takes each one out of the map.
        foreach (var source in audioSourceHelperToCaptionsMap.Keys.ToArray()) RemoveCaptions(source);
    }

    protected virtual void RemoveCaptions(AudioSourceHelper source)
    {
        // The watch is stopped together with the captions; left running, it would queue them again
        // at the next restart of the loop.
        if (loopingAudioSourceHelpers.Remove(source, out var watch)) Stop(watch);
        if (audioSourceHelperToCaptionsMap.Remove(source, out var captions) && captions is not null) Withdraw(captions);
    }

    /// <summary>From where <see cref="Show"/> has put them.</summary>
    protected virtual void Withdraw(Caption[] captions) => CaptionManager.Instance?.RemoveCaptions(captions);
}

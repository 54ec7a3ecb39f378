/*
 * Lets the brain make a bot speak, move and change its face, and reacts to what its voice reports.
 * An effect method either completes its effect itself or registers a callback that does so once
 * the voice has finished or broken off. ListenToVoice connects the voice's events to handlers,
 * which start and stop the talking face, carry out keyframes and refresh the attention state. Body
 * animations run through a proxy kept in currentPrimaryAnimation, which also tells other code that
 * the bot is moving. Faces asked for by the brain are kept in wantedFace until an emote keyframe
 * replaces them.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

// Speaks and moves.
public partial class Bot
{
    /// <summary>
    /// Metres from the player's head. A bot at exactly 5 still joins in, one at 5.1 doesn't.
    /// </summary>
    private const float ReachOfAllBotsAnimate = 5f;

    // Set in the template.
    [Authored] private AnimationClip[] defaultTalkingAnimations = [];
    /// <summary>
    /// Read only when isLowPerformance is set; otherwise the default talking animations play
    /// whatever this says.
    /// </summary>
    [Authored] private bool PLAY_DEFAULT_TALK_ANIMATION_ON_LOW_PERFORMANCE = true;

    /// <summary>Plays on the arms what the animations hold for them.</summary>
    [Authored] private ClipPlayer limbs;

    /// <summary>The face that the brain has asked for, unless a line has changed it since. Who comes back finds it so: the brain doesn't ask again.</summary>
    private Action wantedFace;

    // ---- speech ----

    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayBotAction(BrainEffectInstance effect, BotActionData action,
        BotVoiceController.VOImportance importance = BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType type = BotVoiceController.VOType.Normal)
    {
        // Each branch must complete the effect or register a callback that will, and never both,
        // or the effect would be left open or completed twice.
        if (action == null)
        {
            Log.Error($"Tried to play a null BotActionData: {effect}", this);
            Complete(effect);
        }
        else if (!SceneObject.ActiveInHierarchy)
        {
            if (action.EmoteKeyframes.Count > 0) wantedFace = null; // said or not, it would have ended that
            Complete(effect, "Skipped");
        }
        else if (action.VoClip != null)
        {
            // A refused line raises no events of its own, so a callback would have nothing to wait
            // for. Only an accepted line gets one, and its outcome then comes from the voice.
            if (voiceController.PlayAudio(action, importance, type))
                RegisterCallback(new BrainCallback_PlayBotAction(effect, AutoUnregisterCallbackAndComplete, voiceController, action));
            else Complete(effect, "Skipped");
        }
        else if (action.PhysicalAnimation != null)
        {
            Log.Warning("Playing animation from BotActionData without VO, for now the emote/lookAt keyframes won't fire", this);
            PlayAnimationThenReturnToIdle(action.PhysicalAnimation);
            // Without a voice there is no event to wait for, so the clip's length sets the moment:
            // a 2 second clip completes the effect after 2 seconds.
            CompleteAfter(effect, action.PhysicalAnimation.Length);
        }
        else
        {
            Log.Error($"Tried to play a BotActionData with no VO or animation specified - nothing will happen: {action.Name}", this);
            Complete(effect, "Skipped");
        }
    }

    /// <summary>One after the other, each time this runs.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayBotActionDataFromList(BrainEffectInstance effect, BotActionDataParameterList actions,
        BotVoiceController.VOImportance importance = BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType type = BotVoiceController.VOType.Normal) =>
        PlayBotAction(effect, actions.GetNextBotActionData(preShuffle: true), importance, type);

    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayBotActionBasedOnGoalState(BrainEffectInstance effect, GoalData goal, BotActionData whenCompleted, BotActionData whenNotCompleted,
        BotVoiceController.VOImportance importance = BotVoiceController.VOImportance.OverrideOnlySelf, BotVoiceController.VOType type = BotVoiceController.VOType.Normal)
    {
        // Either action may be left unset to keep the bot silent in that state. That is caught
        // here because PlayBotAction would log a null action as an error.
        var action = GoalManager.Instance.IsGoalCompleted(goal) ? whenCompleted : whenNotCompleted;
        if (action != null) PlayBotAction(effect, action, importance, type);
        else Complete(effect, "Skipped");
    }

    /// <summary>All of them in a row. Every other bot falls silent for it.</summary>
    [BrainEffectOutcomes("Finished", "Interrupted", "Skipped")]
    public void PlayBotActionDataList(BrainEffectInstance effect, BotActionDataParameterList actions)
    {
        // A copy, because GetNextBotActionData shuffles the same array in place. The callback
        // compares with the last entry when a line ends, so the order must stay as it was when
        // playing began.
        var lines = actions.Datas.ToList();
        if (PlayBotActionDataList(lines, BotVoiceController.VOImportance.OverrideAllSpeakers, BotVoiceController.VOType.Normal))
            RegisterCallback(new BrainCallback_PlayBotActionList(effect, AutoUnregisterCallbackAndComplete, voiceController, lines));
        else Complete(effect, "Skipped");
    }

    /// <summary>False when the bot keeps silent instead.</summary>
    public bool PlayBotActionDataList(List<BotActionData> actions, BotVoiceController.VOImportance importance, BotVoiceController.VOType type) =>
        voiceController.PlayAudio(actions, importance, type);

    public void StopVO(BrainEffectInstance effect)
    {
        voiceController.CancelMyCurrentVO();
        Complete(effect);
    }

    [BrainEffectOutcomes("true", "false")]
    public void IfBotCurrentlyTalking(BrainEffectInstance effect) => Complete(effect, voiceController.VoiceAudioSourcHelper.IsPlaying ? "true" : "false");

    [BrainEffectOutcomes("", "Finished", "Interrupted")]
    public void WaitForNoBotAction(BrainEffectInstance effect)
    {
        // A bot that is silent already has no line whose end could be reported, so the effect
        // completes now and without a named outcome.
        if (voiceController.VoiceAudioSourcHelper.IsPlaying)
            RegisterCallback(new BrainCallback_WaitForNoBotAction(effect, AutoUnregisterCallbackAndComplete, voiceController));
        else Complete(effect);
    }

    public void SetCaptionLoudnessScale(BrainEffectInstance effect, float scale)
    {
        voiceController.SetCaptionLoudnessScale(scale);
        Complete(effect);
    }

    /// <summary>Lets a radio or a loudspeaker say the same, in step with the bot.</summary>
    public void MirrorBotVoiceToAudioSource(BrainEffectInstance effect, UniqueObjectData audioSource, float volume = 1f, float pitch = 1f)
    {
        if (SceneObject.ActiveInHierarchy) Start(MirrorVoice(effect, audioSource, volume, pitch));
        else Complete(effect);
    }

    private IEnumerator MirrorVoice(BrainEffectInstance effect, UniqueObjectData audioSource, float volume, float pitch)
    {
        // Stays 0 unless the mirror really starts, so that giving up completes the effect without
        // delay.
        float seconds = 0f;
        try
        {
            while (voiceController.IsCurrentlyLoadingVOClip) yield return null;

            // Looked up only after loading is over, since until then the voice's source needn't
            // hold the clip that is about to be spoken.
            var mirror = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<AudioSourceHelper>(audioSource);
            var voice = voiceController.GetTalkingAudioSource;
            if (mirror == null || voice.Clip == null) yield break;

            (mirror.VolumeScale, mirror.PitchScale) = (volume, pitch);
            mirror.Play(voice.Clip);
            // Set after Play, so that the mirror joins where the voice is now. At 48,000 samples a
            // second, position 96,000 puts it two seconds in.
            mirror.EngineAudioSource.TimeInSamples = voice.TimeInSamples;
            seconds = voice.Clip.Length;
        }
        finally
        {
            // Being in the finally block, this also runs on yield break, so a missing mirror or
            // clip can't leave the effect open. After a successful start it waits for the clip's
            // full length.
            CompleteAfter(effect, seconds);
        }
    }

    public SoundSource GetTalkingAudioSource() => voiceController.GetTalkingAudioSource;

    // ---- body ----

    public void PlayAnimationThenReturnToIdle(AnimationClip clip)
    {
        // Comes before the checks, so the running animation is ended even where the new one can't
        // start.
        CancelPrimaryAnimationIfNeeded();
        if (!SceneObject.ActiveSelf || !BotManager.Instance) return;

        isDoingIdleAnimation = false;
        currentPrimaryAnimation = BotManager.Instance.FetchAnimationProxy(clip);
        // The end is reported by the proxy and not by limbs, so a bot without limbs still gets its
        // AnimationProxyCompleted.
        currentPrimaryAnimation.OnPlayCompleted += AnimationProxyCompleted;
        if (limbs == null) return;

        // CrossFade finds the clip by name, so the player must hold it first.
        limbs.AddClip(clip);
        limbs.CrossFade(clip.Name, ANIMATION_FADE_IN);
    }

    /// <summary>With a line that has no movement of its own, a bot moves as it does when it talks.</summary>
    public void PlayAnimationFromBotActionData(BotActionData action)
    {
        // A line's own animation replaces whatever is running. A default one starts only when
        // nothing is, so talking doesn't cut off a gesture that began earlier.
        if (action.PhysicalAnimation != null) PlayAnimationThenReturnToIdle(action.PhysicalAnimation);
        else if (currentPrimaryAnimation == null
            && defaultTalkingAnimations.Length > 0
            && (!isLowPerformance || PLAY_DEFAULT_TALK_ANIMATION_ON_LOW_PERFORMANCE))
        {
            PlayAnimationThenReturnToIdle(GetRandomTalkingAnimation());
        }
    }

    public AnimationClip GetRandomTalkingAnimation() => MathUtils.Random(defaultTalkingAnimations);

    // ---- what the voice tells ----

    private void ListenToVoice(bool listens)
    {
        if (voiceController == null) return;

        // Calls with true and false must alternate: a second true would make every handler run
        // twice for each event. Whatever is added here needs its counterpart below.
        if (listens)
        {
            voiceController.OnBotVoiceBeganPlaying += VoiceBeganTalking;
            voiceController.OnVOPlayComplete += VoiceStoppedTalking;
            voiceController.OnVOPlayInterrupted += VoiceWasInterrupted;
            voiceController.OnEmoteKeyframeTriggered += VO_EmoteKeyframeTriggered;
            voiceController.OnLookAtKeyframeTriggered += VO_LookAtKeyframeTriggered;
            return;
        }
        // Keyframes of the current line that are still to come are called off too, not just left
        // unheard.
        voiceController.CancelMyEmoteEvents();
        voiceController.CancelMyLookAtEvents();
        voiceController.OnBotVoiceBeganPlaying -= VoiceBeganTalking;
        voiceController.OnVOPlayComplete -= VoiceStoppedTalking;
        voiceController.OnVOPlayInterrupted -= VoiceWasInterrupted;
        voiceController.OnEmoteKeyframeTriggered -= VO_EmoteKeyframeTriggered;
        voiceController.OnLookAtKeyframeTriggered -= VO_LookAtKeyframeTriggered;
    }

    private void VoiceBeganTalking(VOContainer line)
    {
        // A line without a goal leaves the earlier one standing, so the request outlasts the line
        // that made it.
        if (line.Info?.SelfieGoal is { } asked) selfieGoal = asked;
        if (faceController != null) faceController.BeginTalking();
        UpdateAttentionStateBasedOnInteractionPossibility();
    }

    private void VoiceStoppedTalking(BotVoiceController voice, VOContainer line)
    {
        if (faceController != null) faceController.StopTalking();
        UpdateAttentionStateBasedOnInteractionPossibility();
    }

    private void VoiceWasInterrupted(BotVoiceController voice, VOContainer line)
    {
        // Stops the body only if it plays the animation of the broken line. A default talking
        // animation goes on, because such a line has no PhysicalAnimation to match it.
        if (currentPrimaryAnimation != null
            && line.Info != null
            && line.Info.PhysicalAnimation == currentPrimaryAnimation.CurrentClip)
        {
            CancelPrimaryAnimationIfNeeded();
        }
        UpdateAttentionStateBasedOnInteractionPossibility();
    }

    private void VO_EmoteKeyframeTriggered(BotAnimationEmoteKeyframe key)
    {
        // Cleared even when there is no face controller: the keyframe has overruled the brain's
        // face either way.
        wantedFace = null;
        if (faceController == null) return;

        if (key.Emote == BotFaceEmote.CustomGraphic) faceController.SetCustomGraphic(key.CustomGraphic, key.SuppressGlassesAnim);
        else faceController.SetEmote(key.Emote, force: true);
    }

    /// <summary>
    /// The LookAt methods are shared with the brain. A keyframe has no effect to complete, hence
    /// the null.
    /// </summary>
    private void VO_LookAtKeyframeTriggered(BotAnimationLookAtKeyframe key)
    {
        switch (key.LookAtType)
        {
            case LookAtTypes.Player: LookAtPlayer(null); break;
            // The switch takes the first case that fits, so a target that can't be found is caught
            // here, before LookAtObject is asked to follow it.
            case LookAtTypes.Object when UniqueObjectManager.Instance.GetObjectByUniqueObjectData(key.UniqueObjectData) == null: LookAtPlayer(null); break; // who has put it away
            case LookAtTypes.Object: LookAtObject(null, key.UniqueObjectData); break;
            case LookAtTypes.SpecificAngle: LookAtAngle(null, key.WorldAngle); break;
            case LookAtTypes.Default: LookAtDefault(null); break;
            default: Log.Warning($"LookAt mode not supported as an animation keyframe: {key.LookAtType}", this); break;
        }
    }

    // ---- face ----

    private void Show(Action face)
    {
        voiceController.CancelMyEmoteEvents(); // the line that is spoken has no say any more
        // The delegate holds on to the emote or textures it was made with, so running it again
        // shows the same face.
        wantedFace = face;
        face();
    }

    public void Emote(BrainEffectInstance effect, BotFaceEmote emote)
    {
        Show(() => faceController.SetEmote(emote, force: true));
        ForceUpdateReplica();
        Complete(effect);
    }

    public void EmoteCustomGraphic(BrainEffectInstance effect, Texture graphic, bool suppressGlassesAnim = false)
    {
        Show(() => faceController.SetCustomGraphic(graphic, suppressGlassesAnim));
        ForceUpdateReplica();
        Complete(effect);
    }

    public void EmoteCustomGraphicAnimated(BrainEffectInstance effect, Texture graphic1, Texture graphic2, Texture graphic3, float frameTime)
    {
        // Unset graphics are dropped and the order is kept: a first and a third graphic give an
        // animation of two frames.
        Texture[] frames = Array.FindAll([graphic1, graphic2, graphic3], static g => g != null);
        Show(() => faceController.SetCustomGraphic(frames, frameTime));
        Complete(effect);
    }

    // ---- all bots together ----

    public void AllBotsInSceneEmote(BrainEffectInstance effect, BotFaceEmote emote)
    {
        // Each bot gets null for the effect, so that the shared one is completed once, after the
        // loop, and not by every bot.
        foreach (var bot in BotsInScene)
            if (!bot.isReplica) bot.Emote(null, emote);
        Complete(effect);
    }

    public void AllBotsInSceneEmoteCustomGraphic(BrainEffectInstance effect, Texture graphic1, Texture graphic2, Texture graphic3, Texture graphic4)
    {
        // The draw is made anew for each bot, so their graphics can differ.
        foreach (var bot in BotsInScene)
            if (!bot.isReplica) bot.EmoteCustomGraphic(null, MathUtils.Random([graphic1, graphic2, graphic3, graphic4]));
        Complete(effect);
    }

    /// <summary>Those near the player, unless they move already.</summary>
    public void AllBotsInSceneAnimate(BrainEffectInstance effect, AnimationClip animation1, AnimationClip animation2, AnimationClip animation3, AnimationClip animation4)
    {
        foreach (var bot in BotsInScene)
        {
            if (bot.currentPrimaryAnimation != null || Vector3.Distance(bot.Transform.Position, playerHead.Position) > ReachOfAllBotsAnimate) continue;

            // An unset animation can be drawn as well; that bot then stays as it is.
            if (MathUtils.Random([animation1, animation2, animation3, animation4]) is { } clip) bot.PlayAnimationThenReturnToIdle(clip);
        }
        Complete(effect);
    }

    /// <summary>
    /// Empty when there is no manager, so the loops above do nothing and their effects still
    /// complete.
    /// </summary>
    private static IReadOnlyList<Bot> BotsInScene => BotManager.Instance ? BotManager.Instance.BotsInScene : [];
}

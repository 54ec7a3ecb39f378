/*
 * Turns the name of an animation into timed sounds. PlayFoleyForAnimation looks up the trigger for
 * that name and starts one routine for each of its events. Each routine waits until its frame is
 * due, finds the authored entry for its position and plays there, through AudioManager at a
 * transform or else on the entry's own source.
 */
using System.Collections;

namespace QuillfenVR.Audio;

/// <summary>Gives a figure's animations their sounds, each at its frame and its place. Animation events start it.</summary>
public class FoleyController : Component
{
    public class FoleyPositionList
    {
        public FoleyPosition foleyPosition;

        /// <summary>The sound goes with it. Without one, the source plays.</summary>
        public Transform transformPosition;
        public AudioSourceHelper audioSourceHelper;
    }

    [Authored] private float animationFrameRate = 90f;
    [Authored] private PlayspaceDependentFoley[] playSpaceDependentFoleyAnimation = [];
    [Authored] private PlayspaceDependentAnimator optionalPlaySpaceDependentAnimator;
    [Authored] private FoleyAnimationTrigger[] foleyAnimationArray = [];
    [Authored] private FoleyPositionList[] foleyPositionList = [];

    /// <summary>An animation that begins drops the sounds that are still to come of the one before.</summary>
    public void PlayFoleyForAnimation(string animationName)
    {
        StopRoutines();
        if (FindTrigger(animationName) is not { } trigger) return;

        foreach (var audioEvent in trigger.AudioEvents) Start(PlayEvent(audioEvent));
    }

    private FoleyAnimationTrigger FindTrigger(string animationName)
    {
        // With an animator set, a sized entry of this name wins over the plain array, even when it
        // has nothing for the current size: null then comes back and the animation stays silent.
        // Where entries share a name, the last in the array counts.
        if (optionalPlaySpaceDependentAnimator != null
            && Array.FindLast(playSpaceDependentFoleyAnimation, f => f.GetAnimationName() == animationName) is { } sized)
        {
            return sized.ForSize(optionalPlaySpaceDependentAnimator.PlayspaceSizeToUse);
        }

        return Array.FindLast(foleyAnimationArray, f => f.GetAnimationName() == animationName);
    }

    private IEnumerator PlayEvent(AudioEvent audioEvent)
    {
        // At 90 frames a second, frame 45 is due after 0.5 seconds; frame 0 has no wait.
        if (audioEvent.frameTrigger > 0) yield return Wait.Seconds(audioEvent.frameTrigger / animationFrameRate);

        if (Array.FindLast(foleyPositionList, p => p.foleyPosition == audioEvent.positionTrigger) is not { } position) yield break;

        if (position.transformPosition != null)
            AudioManager.Instance.Play(audioEvent.audioClipEvent, audioEvent.OptionalAudioPreset, position.transformPosition);
        else if (position.audioSourceHelper != null)
        {
            // A looping source would repeat the sound until stopped. The setting stays off
            // afterwards.
            position.audioSourceHelper.Loop = false;
            position.audioSourceHelper.Play(audioEvent.audioClipEvent);
        }
        else Log.Info($"Missing position on animation foley sound for object name:{Name}");
    }
}

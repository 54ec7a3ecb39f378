/*
 * Plays the animation and sound of a connection between two zones as it opens, closes, or is left
 * behind by a teleport. Open and Close pick the side, take over the progress of the interrupted
 * clip, and start the new clip through Play and the sound through PlaySound. CloseBehind decides
 * whether closing happens at once, after a delay, or by a silent jump to the end.
 */
using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR.Teleportation;

// How it opens and closes. What is missing for side B is taken from side A, and a missing clip is played backwards from its counterpart.
public partial class TeleportEnvironmentConnection
{
    private const float SoundCrossFade = 0.1f;

    [Authored] private ClipPlayer zoneAnimation;
    [Authored] private AnimationClip gazeBeganLinkActiveClip, gazeBeganLinkInactiveClip, gazeEndedClip;
    [Authored] private AnimationClip gazeBeganLinkActiveBClip, gazeBeganLinkInactiveBClip, gazeEndedBClip;

    /// <summary>A clip goes on from where another one was interrupted.</summary>
    [Authored] private bool preserveAnimationProgress = true;
    [Authored] private AnimationBehaviour animBehaviourAToB, animBehaviourBToA;

    /// <summary>Seconds from arrival until it closes.</summary>
    [Authored] private float additionalDelayTimeAfterTeleport;

    [Authored] private AudioSourceHelper openAudioSource, closeAudioSource;
    [Authored] private SoundClip gazeBeganSoundClip, gazeBeganInactiveSoundClip, gazeEndedSoundClip;
    [Authored] private SoundClip gazeBeganSoundBClip, gazeBeganInactiveSoundBClip, gazeEndedSoundBClip;

    private Routine delayAfterTeleportCoroutine;

    public AnimationClip GazeBeginLinkActiveClip { get => gazeBeganLinkActiveClip; set => gazeBeganLinkActiveClip = value; }
    public AnimationClip GazeBeginLinkActiveBClip { get => gazeBeganLinkActiveBClip; set => gazeBeganLinkActiveBClip = value; }

    private void Open(bool linkIsEnabled)
    {
        bool fromA = IsSeenFromA;
        if (zoneAnimation != null)
        {
            // Has to precede Play, because it reads the running clip and then stops it.
            float progress = TakeProgress();
            // The first Play that returns true ends the search. From side B its own clip is tried,
            // then its counterpart backwards, and only then side A's pair. An inactive link has no
            // counterpart to fall back on.
            if (linkIsEnabled)
                _ = (!fromA && Play(gazeBeganLinkActiveBClip, gazeEndedBClip, progress)) || Play(gazeBeganLinkActiveClip, gazeEndedClip, progress);
            else
                _ = (!fromA && Play(gazeBeganLinkInactiveBClip, null, progress)) || Play(gazeBeganLinkInactiveClip, null, progress);
        }
        var (own, other) = linkIsEnabled ? (gazeBeganSoundClip, gazeBeganSoundBClip) : (gazeBeganInactiveSoundClip, gazeBeganInactiveSoundBClip);
        PlaySound(openAudioSource, closeAudioSource, !fromA && other != null ? other : own);
    }

    private void Close(TeleportZone playerInZone, bool isSilent)
    {
        // The side comes from the zone passed in, so a delayed close still uses the side that the
        // player left. A zone other than zoneA counts as side B.
        bool fromA = playerInZone == zoneA;
        if (zoneAnimation != null)
        {
            float progress = TakeProgress();
            _ = (!fromA && Play(gazeEndedBClip, gazeBeganLinkActiveBClip, progress)) || Play(gazeEndedClip, gazeBeganLinkActiveClip, progress);
        }
        // A silent close passes no source, yet the opening sound is still faded out.
        PlaySound(isSilent ? null : closeAudioSource, openAudioSource, !fromA && gazeEndedSoundBClip != null ? gazeEndedSoundBClip : gazeEndedSoundClip);
    }

    private void CloseBehind(TeleportZone leftZone, AnimationBehaviour behaviour)
    {
        if (behaviour == AnimationBehaviour.SnapToGazeEndedState)
        {
            // Close must start the clip first, so that there is one to finish on the next line.
            Close(leftZone, isSilent: true);
            if (zoneAnimation != null) zoneAnimation.FinishCurrentPlayingClip();
        }
        else if (additionalDelayTimeAfterTeleport > 0f && SceneObject.ActiveInHierarchy) delayAfterTeleportCoroutine = Start(CloseLater(leftZone));
        else Close(leftZone, isSilent: false);
    }

    private IEnumerator CloseLater(TeleportZone leftZone)
    {
        yield return Wait.Seconds(additionalDelayTimeAfterTeleport);

        Close(leftZone, isSilent: false);
    }

    /// <summary>Plays a clip, or its counterpart backwards. False when there is neither.</summary>
    private bool Play(AnimationClip forwards, AnimationClip backwards, float progress)
    {
        // Progress counts along the wanted movement. At 0.3 the counterpart starts at 0.7 and runs
        // down, since its end is where this movement begins.
        if (forwards != null) zoneAnimation.PlayForwards(forwards, progress);
        else if (backwards != null) zoneAnimation.PlayBackwards(backwards, 1f - progress);
        return forwards != null || backwards != null;
    }

    /// <summary>Stops the clip under way, and tells how far its opposite has got by that.</summary>
    private float TakeProgress()
    {
        float progress = 0f;
        if (preserveAnimationProgress && zoneAnimation.Clip != null && zoneAnimation.IsPlaying)
        {
            var state = zoneAnimation[zoneAnimation.Clip.Name];
            // A clip running forwards at 0.3 gives its opposite 0.7; one running backwards at 0.7
            // gives 0.7 as it is. A held clip at 1.4 would give -0.4, which is clamped to 0.
            progress = Maths.Clamp01(state.Speed > 0f ? 1f - state.NormalizedTime : state.NormalizedTime); // a clip that holds its end counts on
        }
        zoneAnimation.Stop();
        return progress;
    }

    private static void PlaySound(AudioSourceHelper source, AudioSourceHelper opposite, SoundClip clip)
    {
        if (opposite != null && opposite.IsPlaying) opposite.FadeOutAndStop(SoundCrossFade);
        if (source == null) return;

        // Ends a fade that may still be running on this source from an earlier switch, before the
        // volume is reset; it could otherwise pull down the new sound. Without a clip the source
        // just stays silent.
        source.StopAllCurves();
        source.Stop();
        source.VolumeScale = 1f;
        if (clip != null) source.Play(clip);
    }

    /// <summary>Shows the closed pose, if it was about to open or close.</summary>
    public void ForceGazeEndedClipFinished()
    {
        if (zoneAnimation == null) return;

        foreach (var (closing, opening) in new[] { (gazeEndedClip, gazeBeganLinkActiveClip), (gazeEndedBClip, gazeBeganLinkActiveBClip) })
        {
            var clip = closing != null ? closing : opening;
            if (clip == null || zoneAnimation.Clip != clip) continue;

            // The closed pose is the end of a closing clip, or the start of an opening clip where
            // no closing one exists.
            zoneAnimation.SetToNormalizedTimeAndSample(clip, closing != null ? 1f : 0f);
            return;
        }
    }
}

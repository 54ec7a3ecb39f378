/*
 * Matches the notes struck on a set of shells against a song written as a string of digits. Each
 * hit goes through NoteHeard, which starts a caption, brings out the crab, adds the shell's digit
 * to currentSequence and looks only at how that string ends, so wrong notes before the song do no
 * harm. A finished song reports an event, completes a goal and plays an effect. Teleporting or
 * disabling forgets the notes heard so far.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Knows a song, and listens whether somebody plays it on its shells. A crab comes out for any music.</summary>
public class ShellNoteSequenceDetector : Component, ICaptionTrigger
{
    /// <summary>The song names its notes by their places here, from 0 to 9.</summary>
    [Authored] private MusicGameShellNote[] shellNotes = [];
    [Authored] private string desiredIndexSequence = "";

    /// <summary>Seconds after the last note.</summary>
    [Authored] private float crabVisibleDuration = 2.5f;
    [Authored] private GoalData completionGoal;
    [Authored] private WorldItemData activateWhenSongPlayed;
    [Authored] private ClipPlayer crabAnim;
    [Authored] private AnimationClip crabEmergeAnimClip, crabIdleAnimClip, crabHideAnimClip, crabHiddenAnimClip;
    [Authored] private Transform successPosition;
    [Authored] private OneShotEffect success1FX;

    /// <summary>Bounces while the player is on the right way.</summary>
    [Authored] private ClipPlayer hintBounceAnimation;

    private string currentSequence = "";
    private bool isWaitingToHideCrab, isCrabVisible;

    public CaptionEvents Captions { get; } = new();

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleported;
        foreach (var note in shellNotes) note.OnShellHit += NoteHeard;
        SetCrabVisible(false, instant: true);
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        if (isWaitingToHideCrab) TimeManager.CancelInvoke(HideCrab);
        // Tolerates a manager that no longer exists, so that the rest of the clean-up still runs.
        TeleportManager.Instance?.OnTeleport -= Teleported;
        foreach (var note in shellNotes) note.OnShellHit -= NoteHeard;
        currentSequence = "";
        Captions.Disable(this);
    }

    /// <summary>For clips that end a sound of their own.</summary>
    public void RaiseStoppedPlayingCaptionedAudio() => Captions.End(this, null);

    private void Teleported(TeleportZone to, TeleportZone from) => currentSequence = "";

    private void NoteHeard(MusicGameShellNote note, SoundClip clip, AudioSourceHelper source)
    {
        Captions.Begin(this, source);
        SetCrabVisible(true, instant: false);
        string played = Array.IndexOf(shellNotes, note).ToString(CultureInfo.InvariantCulture);
        currentSequence += played;

        // Finds the longest beginning of the song, short of the whole, with which the notes end.
        // With the song 0102, hearing 0101 gives 2, because its last 01 may start the song afresh;
        // then 0 and 2 complete it.
        int known = desiredIndexSequence.Length - 1;
        while (known > 0 && !currentSequence.EndsWith(desiredIndexSequence[..known], StringComparison.Ordinal)) known--;
        // Who only repeats the first note hasn't come any further.
        bool isFirstAgain = known == 1 && currentSequence.EndsWith(played + played, StringComparison.Ordinal);
        if (known > 0 && !isFirstAgain) hintBounceAnimation.Play();

        // Each note restarts the countdown; otherwise an earlier one would hide the crab while the
        // music goes on.
        if (isWaitingToHideCrab) TimeManager.CancelInvoke(HideCrab);
        TimeManager.Invoke(HideCrab, crabVisibleDuration);
        isWaitingToHideCrab = true;

        // Tested before the reset, as a finished song can leave known at 0: after 0102 no shorter
        // beginning fits. At 0 without success, nothing heard so far can become part of the song,
        // so it is dropped.
        if (currentSequence.EndsWith(desiredIndexSequence, StringComparison.Ordinal)) Succeed();
        else if (known == 0) currentSequence = "";
    }

    private void Succeed()
    {
        currentSequence = "";
        WorldEventsManager.Instance.EventOccurredSingleItem(activateWhenSongPlayed, WorldEvents.ACTIVATED);
        GoalManager.Instance.CompleteGoal(completionGoal);
        OneShotEffectManager.Instance.PlayEffect(success1FX, successPosition.Position, successPosition.Rotation);
        hintBounceAnimation.Play();
    }

    // ---- the crab ----
    private void HideCrab()
    {
        SetCrabVisible(false, instant: false);
        isWaitingToHideCrab = false;
    }

    private void SetCrabVisible(bool isVisible, bool instant)
    {
        var (rest, way) = isVisible ? (crabIdleAnimClip, crabEmergeAnimClip) : (crabHiddenAnimClip, crabHideAnimClip);
        // Instantly means straight into the resting clip. Otherwise the way there plays only on a
        // change, so that further notes don't make the crab emerge again.
        if (instant) crabAnim.Play(rest.Name);
        else if (isVisible != isCrabVisible)
        {
            crabAnim.CrossFade(way.Name, isVisible ? 0.1f : 0.2f);
            crabAnim.CrossFadeQueued(rest.Name, 0.2f);
        }
        isCrabVisible = isVisible;
    }
}

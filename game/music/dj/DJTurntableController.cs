/*
 * Plays the first clip of a disc, with the plate's hinge as the one measure of where in the clip
 * it is. NeedleDown starts the routine Play, which turns the hinge itself while nobody holds it
 * and otherwise follows the hand, taking direction and pitch from how far the hinge went in each
 * frame. One source plays the clip and the other a reversed copy, with one of them paused.
 * NeedleUp stops the routine, and its finally block leaves the clearing up to EndPlaying.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Plays the disc on its plate while the needle is down. Who holds the plate scratches:
/// the sound goes as fast as the hand, and backwards too.</summary>
public class DJTurntableController : Component
{
    private const float SecondsToLift = 0.4f;

    [Authored] private AttachPoint discAttachPoint;

    /// <summary>The needle's arm: at its upper end the needle is on the disc.</summary>
    [Authored] private GrabbableHinge needleHinge;

    /// <summary>One turn of it is the whole clip.</summary>
    [Authored] private GrabbableHinge discHinge;
    [Authored] private AudioSourceHelper audioSource, reverseAudioSource;

    // On while the needle is down: what sends the sound to the loudspeakers, and what the hand holds the disc by.
    [Authored] private SendAudioEffect[] sendEffects = [];
    [Authored] private SceneObject grip;

    /// <summary>Its song lifts the needle.</summary>
    [Authored] private DEMO_PartyMusicPlayer party;

    private PickupableItem currentDiscPickupable;
    private Routine playing;

    protected override void OnEnabled()
    {
        needleHinge.OnUpperLocked += NeedleDown;
        needleHinge.OnUpperUnlocked += NeedleUp;
        discAttachPoint.OnChildDetached += DiscTaken;
        if (party) party.OnSongBegan += PartyBegan;
        discHinge.Grabbable.Enabled = false; // nothing to scratch yet
        if (needleHinge.NormalizedAxisValue == 1f) NeedleDown(needleHinge, isInitial: true); // left playing
    }

    protected override void OnDisabled()
    {
        needleHinge.OnUpperLocked -= NeedleDown;
        needleHinge.OnUpperUnlocked -= NeedleUp;
        discAttachPoint.OnChildDetached -= DiscTaken;
        if (party is not null) party.OnSongBegan -= PartyBegan;
    }

    /// <summary>
    /// The next disc then starts from its beginning.
    /// </summary>
    private void DiscTaken(AttachPoint point, Attachment disc) => discHinge.SetNormalizedAxisValue(0f, suppressEvents: true, suppressSounds: true);

    private void NeedleDown(GrabbableHinge needle, bool isInitial)
    {
        // Without a disc, or with one that has no clips, lowering the needle does nothing.
        if (discAttachPoint.FirstAttachedItem is not { } disc || disc.Get<AudioCD>().CDData is not { Clips: [var clip, ..] }) return;

        currentDiscPickupable = disc.PickupableItem;
        // The old run has to clear up before the new one starts, or its EndPlaying would stop the
        // new sound.
        Stop(playing);
        playing = Start(Play(clip));
        needle.Get<WorldItem>().Report(WorldEvents.USED);
    }

    private void NeedleUp(GrabbableHinge needle) => Stop(playing);

    private void PartyBegan(DEMO_PartyMusicPlayer player)
    {
        // Only the arm is moved here; when it leaves its upper end, NeedleUp stops the sound.
        if (playing is { IsRunning: true }) needleHinge.TweenToNormalizedAxisValue(0f, SecondsToLift);
    }

    private IEnumerator Play(SoundClip clip)
    {
        // The disc can't be picked up while it plays; EndPlaying gives it back.
        currentDiscPickupable.Enabled = false;
        discHinge.Grabbable.Enabled = true;
        grip.SetActive(true);
        try
        {
            // Reverse reads the samples, so they have to be loaded before it is called.
            clip.Load();
            while (clip.State == SoundClipState.Loading) yield return null;

            foreach (var effect in sendEffects) effect.Enabled = true;
            Begin(audioSource, clip, isForward: true);
            Begin(reverseAudioSource, Reverse(clip), isForward: false);
            // Both sources are started here, so that Turn only has to set a time and swap the
            // pauses.
            reverseAudioSource.Paused = true;
            bool isForward = true;
            for (float last = discHinge.NormalizedAxisValue; ; last = discHinge.NormalizedAxisValue)
            {
                yield return null;

                // A frame without time would divide by zero in the pitch below.
                if (Time.Delta <= 0f) continue;
                if (!discHinge.IsHeld)
                    discHinge.SetNormalizedAxisValue(Maths.Repeat(last + (Time.Delta / clip.Length), 1f), suppressEvents: true, suppressSounds: true);
                // The shorter way round, from -0.5 to 0.5, so that passing the end of the turn is
                // no jump back. From 0.98 to 0.01 the sum is -0.47, repeated 0.53, less a half
                // 0.03. More than half a turn in one frame would count as the other direction.
                float way = Maths.Repeat(discHinge.NormalizedAxisValue - last + 0.5f, 1f) - 0.5f;
                // A hand that holds still keeps the direction and brings the pitch to 0. Left
                // alone, a 10 second clip goes 0.002 of a turn in 0.02 seconds, which gives pitch
                // 1.
                if (way != 0f && way > 0f != isForward) Turn(isForward = way > 0f);
                (isForward ? audioSource : reverseAudioSource).PitchScale = MathF.Abs(way) / Time.Delta * clip.Length;
            }
        }
        finally
        {
            EndPlaying();
        }
    }

    private void Begin(AudioSourceHelper source, SoundClip clip, bool isForward)
    {
        source.Loop = true;
        source.PitchScale = 1f;
        source.Play(clip);
        source.Time = TimeOnDisc(clip, isForward);
    }

    /// <summary>
    /// With the hinge at 0.3, a 10 second clip is at 3 seconds forwards and at 7 in the reversed
    /// copy. The remainder turns the very end into 0.
    /// </summary>
    private float TimeOnDisc(SoundClip clip, bool isForward) =>
        (isForward ? discHinge.NormalizedAxisValue : 1f - discHinge.NormalizedAxisValue) * clip.Length % clip.Length;

    private void Turn(bool isForward)
    {
        var (next, last) = isForward ? (audioSource, reverseAudioSource) : (reverseAudioSource, audioSource);
        last.Paused = true;
        // The paused source still stands where it was left, so it takes its place from the hinge
        // before it sounds.
        next.Time = TimeOnDisc(next.Clip, isForward);
        next.Paused = false;
    }

    private void EndPlaying()
    {
        if (discHinge)
        {
            // The hand lets go before the plate's grabbable is switched off.
            if (discHinge.IsHeld) discHinge.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
            discHinge.Grabbable.Enabled = false;
            grip.SetActive(false);
        }
        if (currentDiscPickupable) currentDiscPickupable.Enabled = true;
        foreach (var source in (AudioSourceHelper[])[audioSource, reverseAudioSource])
        {
            if (!source) continue;

            // Turn may have left either source paused, and Begin doesn't undo that for the next
            // disc.
            source.Paused = false;
            source.Stop();
            source.Clip = null; // else what it played would stay in memory
        }
        foreach (var effect in sendEffects)
            if (effect) effect.Enabled = false;
    }

    /// <summary>
    /// The copy is as long as the clip, so what lies at t in one lies at the length less t in the
    /// other.
    /// </summary>
    private static SoundClip Reverse(SoundClip clip)
    {
        var samples = new float[clip.SampleCount * clip.Channels];
        clip.Read(samples, 0);
        Array.Reverse(samples);
        return SoundClip.FromSamples($"{clip.Name} backwards", samples, clip.Channels, clip.Rate);
    }
}

/*
 * Turns the seated bots towards the performer and plays their reactions. Summon starts an endless
 * routine that follows the theater's ActivePerformance, and Dismiss ends it together with any
 * reaction. React runs beside it as a second routine: sound and shaking, a wait, then a fade. The
 * theater has to introduce itself through _SetTheater before Summon, since the first routine reads
 * it in every frame.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

public enum TheaterAudienceReactionType { Laughter, Applause, Confusion }

/// <summary>The public of the theater: looks at whoever performs, and says what it thinks of it.</summary>
public class TheaterAudienceController : Component
{
    private const float FadeSeconds = 2f;

    // Set in the scene.
    [Authored] private Reaction laughterReaction = new(), applauseReaction = new(), confusionReaction = new();
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private Transform[] botPivots = [];
    [Authored] private ClipPlayer[] botShakeAnims = [];

    private TheaterController theater;
    private Routine reacting, facing;

    /// <summary>Sounds that take turns, and how long it goes on.</summary>
    public class Reaction
    {
        [Authored] public SoundClip[] AudioClips = [];
        [Authored] public float Duration = 3f;

        private ElementSequence<SoundClip> audioClipSequence;

        /// <summary>
        /// The sequence is made on the first call and kept, so that later calls go on in it instead
        /// of beginning again.
        /// </summary>
        public SoundClip GetRandomAudioClip() => (audioClipSequence ??= new(AudioClips)).GetNext();
    }

    internal void _SetTheater(TheaterController owner) => theater = owner;

    protected override void OnDisabled() => Dismiss();

    /// <summary>
    /// Only the newest routine is remembered in facing, so each Summon needs its Dismiss before the
    /// next.
    /// </summary>
    public void Summon() => facing = Start(FacePerformer());

    public void Dismiss()
    {
        Stop(facing);
        StopReaction();
    }

    /// <summary>A new one cuts the last one short.</summary>
    public void React(TheaterAudienceReactionType reactionType)
    {
        StopReaction();
        reacting = Start(ReactWith(reactionType switch
        {
            TheaterAudienceReactionType.Laughter => laughterReaction,
            TheaterAudienceReactionType.Applause => applauseReaction,
            _ => confusionReaction,
        }));
    }

    public void StopReaction()
    {
        Stop(reacting);
        audioSource.Stop();
        // A stopped ReactWith never reaches its own SitStill, so the bots are put back here.
        SitStill();
    }

    private IEnumerator FacePerformer()
    {
        while (true)
        {
            // Between acts, or without a performer, the bots keep looking where they last did.
            // Taking the pivot's own height turns them without tilting them.
            if (theater.ActivePerformance is { PerformerTransform: { } performer })
                foreach (var pivot in botPivots) pivot.LookAt(MathUtils.SetY(performer.Position, pivot.Position.y));
            yield return null;
        }
    }

    private IEnumerator ReactWith(Reaction reaction)
    {
        // The fade that ends a reaction may have left the volume down.
        audioSource.VolumeScale = 1f;
        if (reaction.AudioClips.Length > 0) audioSource.Play(reaction.GetRandomAudioClip());
        for (int i = 0; i < botShakeAnims.Length && reaction != confusionReaction; i++)
        {
            // Everybody in their own time.
            botShakeAnims[i].Play();
            // Spreads the bots evenly over the clip: four of them start at 0, 0.25, 0.5 and 0.75.
            botShakeAnims[i][botShakeAnims[i].Clip.Name].NormalizedTime = (float)i / botShakeAnims.Length;
        }
        yield return Wait.Seconds(reaction.Duration);
        audioSource.FadeOutAndStop(CommonCurves.InverseEase, FadeSeconds);
        SitStill();
    }

    private void SitStill()
    {
        foreach (var shake in botShakeAnims)
        {
            // The first pose has to be sampled before the stop, or the bots would stay frozen in
            // the middle of a shake.
            shake.Rewind();
            shake.Sample();
            shake.Stop();
        }
    }
}

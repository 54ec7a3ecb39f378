/*
 * Lets a bird beat its wings and sing while other code moves it. SetAnimation turns a flight state
 * into a clip, and starts the song for take-off and flight or stops it for the rest. The song is
 * one routine, held in song, that plays chirpSequence through birdAudioSource; a knock cuts it off
 * with a cry from the same source. OnEnabled draws the sequence, and OnDisabled ends the sound.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A bird that others move: it beats its wings, and has a song of its own.</summary>
public class BirdController : Component
{
    [Authored] private Body birdRB;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip flyClip, landClip, landedIdleClip, takeOffClip;
    [Authored] private AudioSourceHelper birdAudioSource;
    [Authored] private SoundClip[] chirpSounds = [], hitChirpSound = [];

    // Chirps in its song.
    [Authored] private int minChirplength = 3, maxChirpLength = 6;
    [Authored] private MinMaxRangedFloat pitchRange = new(0.8f, 1.2f);

    /// <summary>Seconds between two songs.</summary>
    [Authored] private MinMaxRangedFloat chirpTimeGapRange = new(30f, 60f);
    [Authored] private float chirpVolume = 0.5f;

    private SoundClip[] chirpSequence = [];
    private Routine song;

    public Body BirdRB => birdRB;
    public ClipPlayer Anim => anim;
    public AnimationClip FlyClip => flyClip;
    public AnimationClip LandClip => landClip;
    public AnimationClip LandedIdleClip => landedIdleClip;
    public AnimationClip TakeOffClip => takeOffClip;

    protected override void OnCreated()
    {
        if (anim == null || anim.Clip == null) return;

        anim.Play();
        anim[anim.Clip.Name].NormalizedTime = SharedRandom.Value; // out of step with the others
    }

    // Who moves it wakes first, and may have let it fly and sing already.
    protected override void OnEnabled()
    {
        // A copy is shuffled, so the authored order stays. Take gives fewer when there are not
        // enough: with four sounds and a draw of six, the song has four.
        var all = chirpSounds.ToArray();
        MathUtils.Shuffle(all);
        chirpSequence = [.. all.Take(SharedRandom.Range(minChirplength, maxChirpLength + 1))];
    }

    protected override void OnDisabled() => StopChirping();

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.OtherBody != null) PlayChirpHit(); // not by what it sits on
    }

    /// <param name="transition">Seconds.</param>
    public void SetAnimation(BirdAIOnSpline.BirdState state, float transition = 0.5f)
    {
        // Any state that is not named here gets the landed idle clip.
        var clip = state switch
        {
            BirdAIOnSpline.BirdState.Flying => flyClip,
            BirdAIOnSpline.BirdState.TakeOff => takeOffClip,
            BirdAIOnSpline.BirdState.Landing => landClip,
            _ => landedIdleClip,
        };
        anim.CrossFade(clip.Name, transition);
        if (state is BirdAIOnSpline.BirdState.Flying or BirdAIOnSpline.BirdState.TakeOff) StartChirping(false);
        else StopChirping();
    }

    public void StartChirping(bool forceRestart)
    {
        // Without force a running song goes on, so a change from TakeOff to Flying does not start
        // its long wait anew.
        if (song is { IsRunning: true } && !forceRestart) return;

        Stop(song);
        song = Start(Sing());
    }

    public void StopChirping()
    {
        Stop(song);
        song = null;
        birdAudioSource.FadeOutAndStop(0.15f);
    }

    public void PlayChirpHit()
    {
        // The song does not come back by itself: it needs StartChirping, or SetAnimation with a
        // state in the air.
        StopChirping();
        birdAudioSource.VolumeScale = chirpVolume;
        birdAudioSource.Play(MathUtils.Random(hitChirpSound));
    }

    private IEnumerator Sing()
    {
        while (true)
        {
            // The wait comes first, so a bird starts with 30 to 60 seconds of silence by the
            // default range, and chirpSequence is not read before that.
            yield return Wait.Seconds(chirpTimeGapRange.GetRandomInRange());

            birdAudioSource.VolumeScale = chirpVolume;
            for (int repeats = SharedRandom.Range(1, 3); repeats > 0; repeats--)
            {
                foreach (var chirp in chirpSequence)
                {
                    Chirp(chirp);
                    while (birdAudioSource.IsPlaying) yield return null;

                    // A draw under 0.1 out of 0.99, about one in ten, adds a random chirp after
                    // this one.
                    if (SharedRandom.Range(0f, 0.99f) >= 0.1f) continue;

                    Chirp(MathUtils.Random(chirpSounds));
                    while (birdAudioSource.IsPlaying) yield return null;
                }
            }
        }
    }

    private void Chirp(SoundClip chirp)
    {
        birdAudioSource.PitchScale = pitchRange.GetRandomInRange();
        birdAudioSource.Play(chirp);
    }
}

/*
 * Plays the parts of a sequence on sources borrowed from the audio manager, with neighbours
 * overlapping. StartPart borrows a source, works out when the part fades and when the next begins,
 * and adds a state to partStates. OnFrame then has Shape follow the sequence's position, set the
 * volume, and call MoveToNextPart when the time comes. A part leaves the list through
 * Source_OnPlayFinished, which also gives its source back. IsPlaying tells whether the sequence
 * still advances, so it can be false while the last part fades.
 */
using System.Collections;

namespace QuillfenVR.Audio;

/// <summary>Plays a sequence. Each part begins early enough to be at its loudest when the one before starts to fade.</summary>
public class QuillfenAudioSequencer : Component
{
    private const int RandomCount = 30;

    /// <summary>A part that sounds.</summary>
    private sealed class PartRuntimeState(QuillfenAudioSequencePart part, AudioSourceHelper audioSource)
    {
        public readonly QuillfenAudioSequencePart Part = part;
        public readonly AudioSourceHelper AudioSource = audioSource;
        /// <summary>
        /// Counts on when a looping clip starts over, unlike the source's Time, so a release time
        /// stays valid across rounds.
        /// </summary>
        public float Elapsed => AudioSource.RealTime;

        // Seconds after its start; never for one that goes round.
        public float ReleaseTime = float.PositiveInfinity, NextPartStartTime = float.PositiveInfinity;
    }

    public readonly record struct PartDebugInfo(string PartName, bool HasAudioSource, float VolumeScale);

    [Authored] private QuillfenAudioSequence sequence;
    [Authored] private bool playOnEnable;

    private readonly List<PartRuntimeState> partStates = [];
    private readonly int[] randomInts = new int[RandomCount];
    /// <summary>
    /// The part started last, or null if that start failed. It may have left partStates already.
    /// </summary>
    private PartRuntimeState currentPartState;
    private int currentPartIndex, sequenceLoopCount;

    /// <summary>Chooses all presets, if there is one.</summary>
    public IAudioSequencerDelegate SequencerDelegate { get; set; }

    /// <summary>From the first part until none follows.</summary>
    public bool IsPlaying { get; private set; }
    public bool IsPaused { get; set; }

    protected override void OnEnabled()
    {
        if (playOnEnable) Start(PlayWhenReady());
    }

    // The sources are lent, and would go on without it.
    protected override void OnDisabled()
    {
        if (AudioManager.Instance) Stop(ignoreOutro: true, ignoreEnvelopes: true);
    }

    protected override void OnFrame()
    {
        // Backwards, so that a removal doesn't shift the parts still to come, and a part added on
        // the way waits for the next frame.
        for (int i = partStates.Count - 1; i >= 0; i--)
        {
            // One that ends takes its state along, and may be the last.
            if (i < partStates.Count) Shape(partStates[i]);
        }
    }

    public void Play()
    {
        if (IsPlaying || !IsActive) return;

        // Drawn once per run, so that the choice for a part in a given round stays the same
        // however often it is asked for.
        for (int i = 0; i < RandomCount; i++) randomInts[i] = SharedRandom.Range(0, int.MaxValue);
        sequenceLoopCount = 0;
        IsPlaying = true;
        StartPart(sequence.Part(QuillfenAudioSequence.IntroIndex) is null ? 0 : QuillfenAudioSequence.IntroIndex);
    }

    /// <summary>Sounds that are still being made would hold up the frame to tell their length.</summary>
    private IEnumerator PlayWhenReady()
    {
        SoundClip[] clips = [.. sequence.AllPresets.Select(static p => p.Clip)];
        foreach (var clip in clips) clip.Load();
        while (Array.Exists(clips, static c => c.State == SoundClipState.Loading)) yield return null;

        Play();
    }

    /// <summary>Lets the present part end in its own way, and the outro follow.</summary>
    /// <param name="ignoreEnvelopes">Together with the other: silence at once.</param>
    public void Stop(bool ignoreOutro, bool ignoreEnvelopes)
    {
        if (ignoreOutro && ignoreEnvelopes)
        {
            while (partStates.Count > 0) End(partStates[0]);
            IsPlaying = false;
            return;
        }
        ReleaseLoop();
        if (!ignoreOutro && sequence.Part(sequence.OutroIndex) is not null) StartPart(sequence.OutroIndex);
        else
        {
            IsPlaying = false;
            // The present part still plays to its end, but must not start another.
            if (currentPartState is not null) currentPartState.NextPartStartTime = float.PositiveInfinity;
        }
    }

    /// <summary>Leaves a part that goes round.</summary>
    public void MoveToNextPart()
    {
        ReleaseLoop();
        int next = sequence.NextIndex(currentPartIndex);
        // Going back, or staying on a single looping part, means a round is complete: with three
        // parts, 2 is followed by 0.
        if (next <= currentPartIndex) sequenceLoopCount++;
        StartPart(next);
    }

    /// <summary>Intro, parts, outro.</summary>
    public PartDebugInfo[] GetDebugInfo()
    {
        // Two more for intro and outro: with 3 parts, entry 0 is index -1 and entry 4 is index 3.
        var infos = new PartDebugInfo[sequence.Parts.Length + 2];
        for (int i = 0; i < infos.Length; i++)
        {
            var part = sequence.Part(i + QuillfenAudioSequence.IntroIndex);
            var state = part is null ? null : partStates.Find(s => s.Part == part);
            infos[i] = new(part?.partName ?? "", state is not null, state?.AudioSource.VolumeScale ?? 0f);
        }
        return infos;
    }

    private void StartPart(int index)
    {
        currentPartIndex = index;
        // Cleared first, so that a start that fails below leaves no earlier part as the present
        // one.
        currentPartState = null;
        if (sequence.Part(index) is not { } part)
        {
            IsPlaying = false;
            Log.Info("Sequence finished.");
            return;
        }
        var preset = PickPreset(part);
        var source = preset == null ? null : AudioManager.Instance.GetTemporaryAudioSource();
        if (source == null)
        {
            IsPlaying = false;
            return;
        }
        source.Transform.Position = Transform.Position;
        source.OnPlayFinished += Source_OnPlayFinished;
        source.Preset = preset;
        // Set before playing, or the first moment would be heard at full volume until Shape runs.
        source.VolumeScale = part.AttackDuration > 0f ? part.attack.Evaluate(0f) : 1f;
        var state = new PartRuntimeState(part, source);
        if (!source.Loop)
        {
            state.ReleaseTime = preset.Clip.Length - part.ReleaseDuration;
            // With a clip of 10 s, a release of 2 s and a next attack of 1.5 s, the fade begins at
            // 8 and the next part at 6.5, so its attack ends just as the fade starts.
            state.NextPartStartTime = state.ReleaseTime - (sequence.Part(sequence.NextIndex(index))?.AttackDuration ?? 0f);
        }
        partStates.Add(state);
        currentPartState = state;
        source.Play(preset.Clip);
    }

    private AudioSourceHelper PickPreset(QuillfenAudioSequencePart part)
    {
        if (SequencerDelegate is not null) return SequencerDelegate.OnWillPickPresetForNextPartInSequence(this, part);

        if (part.presets.Length == 0)
        {
            Log.Error($"No presets in {part.partName}", this);
            return null;
        }
        // A running number, cut to the number of presets below: in round 4 (from 0), Sequential
        // with 3 presets takes preset 1. Random looks up a draw by part and round; intro and outro
        // are not in Parts, so they use the place of part 0.
        int place = part.multiPresetBehaviour switch
        {
            QuillfenAudioSequencePart.MultiPresetBehaviour.Sequential => sequenceLoopCount,
            QuillfenAudioSequencePart.MultiPresetBehaviour.Random =>
                randomInts[(Math.Max(Array.IndexOf(sequence.Parts, part), 0) + (sequenceLoopCount * sequence.Parts.Length)) % RandomCount],
            _ => 0,
        };
        return part.presets[place % part.presets.Length];
    }

    /// <summary>Gives a part its volume for this frame, and starts the next one when its time has come.</summary>
    private void Shape(PartRuntimeState state)
    {
        var source = state.AudioSource;
        source.Transform.Position = Transform.Position;
        float elapsed = state.Elapsed, releasedFor = elapsed - state.ReleaseTime;
        // Once the release has run out the part is ended here. One without a release that doesn't
        // loop is left to finish by itself.
        if (releasedFor >= 0f)
        {
            if (releasedFor < state.Part.ReleaseDuration) source.VolumeScale = state.Part.release.Evaluate(releasedFor);
            else if (source.Loop || state.Part.ReleaseDuration > 0f) End(state);
        }
        else if (source.Time < state.Part.AttackDuration) source.VolumeScale = state.Part.attack.Evaluate(source.Time);

        if (elapsed < state.NextPartStartTime || !partStates.Contains(state)) return;

        // Cleared before moving on, so that this part starts its successor only once.
        state.NextPartStartTime = float.PositiveInfinity;
        MoveToNextPart();
    }

    private void ReleaseLoop()
    {
        // Makes the fade begin now. A part that doesn't loop keeps its planned times, and a null
        // or finished one is not in the list.
        if (partStates.Contains(currentPartState) && currentPartState.AudioSource.Loop) currentPartState.ReleaseTime = currentPartState.Elapsed;
    }

    private void End(PartRuntimeState state)
    {
        // A source that is paused or already silent is not playing, so its state is removed
        // directly instead of through the finish event.
        if (state.AudioSource.IsPlaying) state.AudioSource.Stop();
        else Source_OnPlayFinished(state.AudioSource, true);
    }

    private void Source_OnPlayFinished(AudioSourceHelper source, bool didComplete)
    {
        // Only the call that removes the state releases the source, so a second one for the same
        // source does nothing.
        if (partStates.RemoveAll(s => s.AudioSource == source) > 0) AudioManager.Instance.ReleaseTemporaryAudioSource(source);
    }
}

using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Semitones above A. A small letter is the flat of the capital one.</summary>
public enum MusicNote { A, b, B, C, d, D, e, E, F, g, G, a }

/// <summary>How much faster a recorded note must play to become another.</summary>
public static class MusicNoteCalculator
{
    private const float SemiTone = 1.05946f;

    public static float GetPitch(int semiTones) => MathF.Pow(SemiTone, semiTones);

    /// <summary>Upwards, 0 to 11.</summary>
    public static int GetSemiToneBetweenNotes(MusicNote noteA, MusicNote noteB) => ((int)noteB - (int)noteA + 12) % 12;
    public static float GetPitchForInterval(MusicNote noteA, MusicNote noteB) => GetPitch(GetSemiToneBetweenNotes(noteA, noteB));

    /// <param name="availableNotes">A letter for each, such as <c>ACDEG</c>.</param>
    public static float GetRandomAvailableNotePitch(string availableNotes, MusicNote sampleNote = MusicNote.A) =>
        GetPitchForInterval(sampleNote, Enum.Parse<MusicNote>(availableNotes[SharedRandom.Range(0, availableNotes.Length)].ToString()));
}

/// <summary>A note by its name, so many semitones above the recorded one.</summary>
public class NoteInfo
{
    public string label = "";
    public int semiToneRaise;
    public float lastHit;

    public float Pitch => MusicNoteCalculator.GetPitch(semiToneRaise);
}

/// <summary>Plays tunes from one recorded note.</summary>
public class PlayNoteInPitch : Component
{
    [Authored] private SoundClip noteSample;
    [Authored] private NoteInfo[] notes = [];

    public SoundClip NoteSample => noteSample;

    /// <summary>Tells the note's name.</summary>
    public event Action<string> onNotePlayed = delegate { };

    public void PlayNote(int slot, Transform target, float volume = 1f) => PlayNote(slot, target, default, volume);
    public void PlayNote(int slot, Vector3 position, float volume = 1f) => PlayNote(slot, null, position, volume);

    /// <param name="position">Counts without a transform to follow.</param>
    public void PlayNote(int slot, Transform target, Vector3 position, float volume)
    {
        if (target != null) AudioManager.Instance.Play(noteSample, target, volume, notes[slot].Pitch);
        else AudioManager.Instance.Play(noteSample, position, volume, notes[slot].Pitch);
        onNotePlayed(notes[slot].label);
    }

    /// <summary>0 for a name that no note has.</summary>
    public float GetPitchForNote(string name) => Array.Find(notes, n => n.label == name)?.Pitch ?? 0f;
    public float GetPitchForNote(int number) => notes[number].Pitch;
}

/// <summary>Plays any of its notes.</summary>
public class PlayClipRandomizedNotePitch : Component
{
    [Authored] private SoundClip noteSample;
    [Authored] private NoteInfo[] notes = [];

    public void PlayOnActivate() => AudioManager.Instance.Play(noteSample, Transform, 1f, MathUtils.Random(notes).Pitch);
}

namespace QuillfenVR.Audio;

/// <summary>Sounds that follow one another: an intro, parts, an outro.</summary>
public class QuillfenAudioSequence : Asset
{
    /// <summary>As a part's number: the intro. The outro comes after the last part.</summary>
    public const int IntroIndex = -1;

    [Authored] private QuillfenAudioSequencePart introPart;
    [Authored] private QuillfenAudioSequencePart[] parts = [];
    [Authored] private QuillfenAudioSequencePart outroPart;
    [Authored] private bool isLoopingSequence;

    public int OutroIndex => parts.Length;
    public QuillfenAudioSequencePart[] Parts => parts;
    public IEnumerable<AudioSourceHelper> AllPresets => new[] { introPart, outroPart }.Concat(parts).SelectMany(static p => p?.presets ?? []);
    public int NextIndex(int index) => isLoopingSequence && index + 1 == parts.Length ? 0 : index + 1;

    /// <summary>None beyond the ends, and for an intro or outro that is empty.</summary>
    public QuillfenAudioSequencePart Part(int index)
    {
        var part = index == IntroIndex ? introPart : index == OutroIndex ? outroPart : MathUtils.IsIndexInRange(parts, index) ? parts[index] : null;
        return part is null || (part.presets.Length == 0 && !MathUtils.IsIndexInRange(parts, index)) ? null : part;
    }
}

public class QuillfenAudioSequencePart
{
    public enum MultiPresetBehaviour { FirstClip, Sequential, Random }

    public string partName = "";

    /// <summary>Each brings its clip along.</summary>
    public AudioSourceHelper[] presets = [];

    // Volume over the first seconds, and over the last.
    public Curve attack = new(), release = new();
    public float loopDuration;
    public MultiPresetBehaviour multiPresetBehaviour;

    public float AttackDuration => DurationOf(attack);
    public float ReleaseDuration => DurationOf(release);

    private static float DurationOf(Curve curve) => curve.Count < 2 ? 0f : curve[^1].time;
}

/// <summary>Chooses what a sequencer plays next.</summary>
public interface IAudioSequencerDelegate
{
    AudioSourceHelper OnWillPickPresetForNextPartInSequence(QuillfenAudioSequencer sequencer, QuillfenAudioSequencePart part);
}

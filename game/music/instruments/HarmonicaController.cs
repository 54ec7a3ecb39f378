using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Six holes in a row: the one before the lips sounds.</summary>
public class HarmonicaController : BlownInstrument, IPlayedAtLips
{
    private const int Silent = -1;
    private const float HalfRow = 3f, FadeTime = 0.05f; // holes; seconds

    /// <summary>The middle of the row, which is its x; z points out of the holes.</summary>
    [Authored] private Transform blowCenterTransform;

    /// <summary>The width of a hole; how far above or below it the lips may be, and how far before it.</summary>
    [Authored] private Vector3 responseArea = new(0.02f, 0.05f, 0.15f);

    /// <summary>Two, so that one note fades while the next begins.</summary>
    [Authored] private AudioSourceHelper[] harmonicaAudioSources = [];
    [Authored] private MusicInstrumentComplexData harmonicaInstrumentData;

    /// <summary>Each is lit while its hole sounds.</summary>
    [Authored] private SceneObject[] holeObjects = [];
    [Authored] private Curve sizeAffectPitchCurve = new();
    [Authored] private ParticleSystem pfxBubbles;

    private PitchOfSize pitch;
    private Transform currentMouthTransform;
    private int currentlyPlayingNote = Silent, currentlyPlayingAudioSource;

    public event Action<HarmonicaController> OnPlayed = delegate { };

    protected override ParticleSystem Bubbles => pfxBubbles;
    Transform IPlayedAtLips.Mouthpiece => blowCenterTransform;
    float IPlayedAtLips.MostShift => HalfRow * responseArea.x * 0.98f;

    protected override void OnStarted() => pitch = new PitchOfSize(Get<PhysicsItem>(), sizeAffectPitchCurve);

    protected override void BlowEnd(BlowableItem item, Transform mouth)
    {
        if (mouth == null || mouth == currentMouthTransform) currentMouthTransform = null;
        base.BlowEnd(item, mouth);
    }

    protected override void BlowUpdate(BlowableItem item, Transform mouth)
    {
        if (currentMouthTransform == null) currentMouthTransform = mouth;
        if (mouth != currentMouthTransform) return;

        var lips = blowCenterTransform.ToLocalPoint(mouth.Position);
        if (lips.z <= 0f || lips.z >= responseArea.z || MathF.Abs(lips.y) >= responseArea.y || MathF.Abs(lips.x) >= HalfRow * responseArea.x)
        {
            FallSilent();
            return;
        }
        harmonicaAudioSources[currentlyPlayingAudioSource].PitchScale = pitch.Now;
        int hole = Math.Min((int)((lips.x / responseArea.x) + HalfRow), holeObjects.Length - 1);
        if (hole == currentlyPlayingNote) Music.Sound();
        else PlayHole(hole);
    }

    private void PlayHole(int hole)
    {
        FallSilent();
        currentlyPlayingNote = hole;
        currentlyPlayingAudioSource = 1 - currentlyPlayingAudioSource;
        var source = harmonicaAudioSources[currentlyPlayingAudioSource];
        source.StopAllCurves();
        (source.VolumeScale, source.PitchScale) = (1f, pitch.Now);
        source.Play(MathUtils.Random(harmonicaInstrumentData.Notes[hole].noteClips));
        holeObjects[hole].SetActive(true);
        pfxBubbles.Transform.Position = holeObjects[hole].Transform.Position;
        Music.PlayNote();
        OnPlayed(this);
    }

    protected override void FallSilent()
    {
        if (currentlyPlayingNote == Silent) return;

        foreach (var source in harmonicaAudioSources)
            if (source && source.IsPlaying) source.FadeOutAndStop(CommonCurves.InverseEase, FadeTime);
        holeObjects[currentlyPlayingNote].SetActive(false);
        currentlyPlayingNote = Silent;
    }
}

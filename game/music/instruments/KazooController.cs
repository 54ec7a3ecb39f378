using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Hums one note, which goes up and down with its far end.</summary>
public class KazooController : PropertyItem, IPlayedAtLips
{
    private const float FadeTime = 0.1f;

    /// <summary>Has its sound and its notes.</summary>
    [Authored] private PlayNoteInPitch kazooInfo;

    /// <summary>Looks at the lips.</summary>
    [Authored] private Transform mouthPiece;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private BlowableItem blowableItem;

    /// <summary>Between its own x and up: the steepest it is held, and the other way round.</summary>
    [Authored] private FloatRange angleRange = new(40f, 140f);
    [Authored] private float mouthTriggerRadius = 0.3f, timeForPitchShift = 0.3f;
    [Authored] private int noteAmount = 8;

    /// <summary>Whoever lies down plays as whoever stands.</summary>
    [Authored] private bool useHeadUp = true;
    [Authored] private ParticleSystem bubbleFX;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    private LiveMusic music;
    private int currentNote = -1;
    private bool isAudioPlaying;

    Transform IPlayedAtLips.Mouthpiece => mouthPiece;
    float IPlayedAtLips.MostTilt => (angleRange.max - angleRange.min) * 0.5f;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        music = Get<LiveMusic>();
        blowableItem.OnBlowBegin += BlowBegin;
        blowableItem.OnBlowUpdate += BlowUpdate;
        blowableItem.OnBlowEnd += BlowEnd;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        blowableItem.OnBlowBegin -= BlowBegin;
        blowableItem.OnBlowUpdate -= BlowUpdate;
        blowableItem.OnBlowEnd -= BlowEnd;
        BlowEnd(blowableItem, null);
    }

    private void BlowBegin(BlowableItem item, Transform mouth)
    {
        WorldEventsManager.Instance.EventOccurredSingleItem(WorldItem.Data, WorldEvents.USED);
        if (buoyancyBodyController.PercentageUnderwater > 0.9f) bubbleFX.Play();
    }

    private void BlowEnd(BlowableItem item, Transform mouth)
    {
        StopPlayback();
        bubbleFX.Stop();
    }

    private void BlowUpdate(BlowableItem item, Transform mouth)
    {
        if (Vector3.Distance(mouth.Position, mouthPiece.Position) >= mouthTriggerRadius)
        {
            StopPlayback();
            return;
        }
        bool begins = !isAudioPlaying;
        if (begins) StartPlayback();
        int note = GetCurrentNote();
        if (note != currentNote || begins) PlayNote(note, immediate: begins);
        else music.Sound();
    }

    private int GetCurrentNote()
    {
        var up = useHeadUp ? QuillfenVRStorage.Instance.MasterHMDAndInputController.Head.Transform.Up : Vector3.Up;
        return (int)((noteAmount - 0.01f) * (1f - angleRange.InverseLerp(Vector3.Angle(Transform.Right, up))));
    }

    private void PlayNote(int note, bool immediate)
    {
        currentNote = note;
        float pitch = kazooInfo.GetPitchForNote(note);
        bubbleFX.Size = (3f - (pitch * pitch)) / 30f;
        bubbleFX.Speed = pitch * pitch;
        if (immediate) audioSourceHelper.PitchScale = pitch;
        else audioSourceHelper.ApplyPitchFadeToValue(pitch, timeForPitchShift);
        music.PlayNote();
    }

    private void StartPlayback()
    {
        isAudioPlaying = true;
        audioSourceHelper.StopAllCurves();
        audioSourceHelper.Loop = true;
        audioSourceHelper.VolumeScale = 1f;
        audioSourceHelper.Play(kazooInfo.NoteSample);
    }

    private void StopPlayback()
    {
        if (!isAudioPlaying) return;

        isAudioPlaying = false;
        if (audioSourceHelper) audioSourceHelper.FadeOutAndStop(FadeTime);
    }
}

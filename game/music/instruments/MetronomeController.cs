using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Swings its needle, ticks, and counts beats for whoever plays along.</summary>
public class MetronomeController : Component
{
    private const int StepsPerBeat = 4;
    private const float Step = 0.125f;

    [Authored] private Transform needleTransform;
    [Authored] private float bpm = 120f;

    // Degrees, from the middle of a swing to its end.
    [Authored] private float minimum = -45f, maximum;
    [Authored] private SoundClip tickClip;
    [Authored] private Curve tickingCurve = CommonCurves.Arc;
    [Authored] private PushableButton startButton;

    /// <summary>Seconds into this beat.</summary>
    public float beatProgress;

    /// <summary>Grows with each quarter of a beat, for whoever waits for the next one.</summary>
    public float currentBeat;

    private int direction = 1, ticks;
    private float tickDuration;

    public bool MetronomeOn { get; private set; }

    protected override void OnCreated() => tickDuration = 60f / bpm;
    protected override void OnEnabled() => startButton.OnButtonPushed += StartPushed;

    protected override void OnDisabled()
    {
        startButton.OnButtonPushed -= StartPushed;
        MetronomeOn = false;
    }

    private void StartPushed(PushableButton button)
    {
        MetronomeOn = !MetronomeOn;
        if (!MetronomeOn) return; // it swings to its end

        beatProgress = currentBeat = ticks = 0;
        Tick();
    }

    private void Tick() => AudioManager.Instance.Play(tickClip, needleTransform.Position);

    protected override void OnFrame()
    {
        if (!MetronomeOn && beatProgress == 0f) return;

        beatProgress += Time.Delta;
        float swing = 1f - tickingCurve.Evaluate(beatProgress / tickDuration);
        var angles = needleTransform.LocalEulerAngles;
        needleTransform.LocalEulerAngles = new(direction * Maths.Lerp(minimum, maximum, swing), angles.y, angles.z);
        if (beatProgress >= tickDuration)
        {
            beatProgress = 0f;
            direction = -direction;
            ticks++;
            if (MetronomeOn) Tick();
        }
        currentBeat = Step * ((ticks * StepsPerBeat) + (int)(beatProgress / tickDuration * StepsPerBeat));
    }
}

namespace QuillfenVR;

/// <summary>Plays vibrations on a hand's controller or on the headset: each frame the strongest one that runs, never their sum.</summary>
public class HapticsController : Component
{
    private readonly List<HapticInfoObject> activeHaptics = [];
    private TrackedController trackedController;
    private MasterHMDAndInputController masterHMD;
    private bool _isHMD, isPaused;

    public void Init(TrackedController controller) => (trackedController, _isHMD) = (controller, false);
    public void InitHMD(MasterHMDAndInputController rig) => (masterHMD, _isHMD) = (rig, true);

    protected override void OnEnabled()
    {
        if (Rig is not { } rig) return;

        rig.OnPaused += Pause;
        rig.OnUnpaused += Unpause;
    }

    protected override void OnDisabled()
    {
        if (Rig is not { } rig) return;

        rig.OnPaused -= Pause;
        rig.OnUnpaused -= Unpause;
    }

    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance?.MasterHMDAndInputController.Alive;

    private void Pause(MasterHMDAndInputController rig) => isPaused = true;
    private void Unpause(MasterHMDAndInputController rig) => isPaused = false;
    public void SetIsPaused(bool paused) => isPaused = paused;

    /// <summary>From its beginning, also if it runs here already.</summary>
    public void Play(HapticInfoObject haptic)
    {
        haptic.Restart();
        if (!ContainsHaptic(haptic)) AddNewHaptic(haptic);
    }

    public HapticInfoObject AddNewHaptic(HapticInfoObject haptic)
    {
        activeHaptics.Add(haptic);
        return haptic;
    }

    public void RemoveHaptic(HapticInfoObject haptic) => activeHaptics.Remove(haptic);
    public bool ContainsHaptic(HapticInfoObject haptic) => activeHaptics.Contains(haptic);
    public HapticInfoObject BeginBasicHaptic(float pulseRateMicroSec, float length) => AddNewHaptic(new HapticInfoObject(pulseRateMicroSec, length));
    public HapticInfoObject BeginBasicHapticNoLength(float pulseRateMicroSec) => BeginBasicHaptic(pulseRateMicroSec, float.PositiveInfinity);

    /// <summary>For a hand's controller: its hand calls this once a frame.</summary>
    public void HapticsManualUpdate()
    {
        if (isPaused || _isHMD) return;

        var (pulse, _) = Strongest();
        if (trackedController == null) return;

        if (pulse > 0f) trackedController.TriggerHapticPulse(pulse);
        else trackedController.ClearHaptics();
    }

    /// <summary>For the headset: the rig that bound it calls this once a frame.</summary>
    public void HapticsHMDManualUpdate()
    {
        if (isPaused || !_isHMD) return;

        var (pulse, intensity) = Strongest();
        if (masterHMD == null) return;

        if (pulse > 0f) masterHMD.HMDHapticPulse(pulse, intensity);
        else masterHMD.ClearHaptics();
    }

    /// <summary>Lets all vibrations go on by a frame, and drops those that have ended.</summary>
    private (float Pulse, float Intensity) Strongest()
    {
        float pulse = 0f, intensity = 0f;
        for (int i = 0; i < activeHaptics.Count; i++)
        {
            var haptic = activeHaptics[i];
            if (haptic.IsRunning)
            {
                haptic.RunHapticsUpdate(Time.Delta);
                pulse = MathF.Max(pulse, haptic.GetCurrPulseRateMicroSec());
                intensity = MathF.Max(intensity, haptic.Intensity);
            }
            if (!haptic.IsRunning && !haptic.IsPermanent) activeHaptics.RemoveAt(i--);
        }
        return (pulse, intensity);
    }
}

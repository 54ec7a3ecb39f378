namespace QuillfenVR;

/// <summary>One vibration: how strong, how long. Its owner keeps it; a <see cref="HapticsController"/> plays it.</summary>
public class HapticInfoObject
{
    private const float StrongestPulse = 3999f;

    [Authored] private float pulseRateMicroSec;
    [Authored] private float length;
    [Authored] private bool doesHaveLength = true;
    [Authored] private float pulseRateMultipler = 1f, deltaTimeSpeedMultiplier = 1f;
    [Authored] private float _intensity;
    private readonly bool isAutoSetElapsedUsingDeltaTime = true;
    private float elapsed;

    public HapticInfoObject() { }

    public HapticInfoObject(float pulseRateMicroSec, float length, bool isAutoSetElapsedUsingDeltaTime = true)
    {
        (this.pulseRateMicroSec, this.length) = (pulseRateMicroSec, length);
        this.isAutoSetElapsedUsingDeltaTime = isAutoSetElapsedUsingDeltaTime;
    }

    /// <summary>For the headset, which knows frequency and intensity.</summary>
    public HapticInfoObject(float frequency, float intensity, float length) : this(frequency, length) => _intensity = intensity;

    /// <summary>Runs until it is stopped.</summary>
    public HapticInfoObject(float pulseRateMicroSec) : this(pulseRateMicroSec, float.PositiveInfinity) => doesHaveLength = false;

    public bool IsRunning { get; private set; } = true;

    /// <summary>Stays with its controller while stopped, to be started again.</summary>
    public bool IsPermanent { get; private set; }
    public float PulseRateMultiplier { get => pulseRateMultipler; set => pulseRateMultipler = value; }
    public float DeltaTimeSpeedMultiplier { get => deltaTimeSpeedMultiplier; set => deltaTimeSpeedMultiplier = value; }

    /// <summary>Strength, as the length of one pulse in microseconds.</summary>
    public float PulseRateMicroSec { get => pulseRateMicroSec; set => pulseRateMicroSec = value; }

    /// <summary>Seconds; infinite for one that only its owner ends.</summary>
    public float Length
    {
        get => length;
        set
        {
            length = value;
            doesHaveLength = !float.IsPositiveInfinity(value);
        }
    }

    public float Intensity { get => _intensity; set => _intensity = MathF.Min(value, 1f); }

    public void DeactiveHaptic() => IsRunning = false;

    public void Restart()
    {
        elapsed = 0f;
        IsRunning = true;
    }

    public void SetAsPermanent() => IsPermanent = true;
    public void SetElapsed(float seconds) => elapsed = seconds;
    public void SetElapsedAsPercentageOfLength(float fraction) => elapsed = length * fraction;
    public float GetCurrPulseRateMicroSec() => Math.Clamp(pulseRateMicroSec * pulseRateMultipler, 0f, StrongestPulse);

    public virtual void RunHapticsUpdate(float deltaTime)
    {
        if (!IsRunning) return;

        if (isAutoSetElapsedUsingDeltaTime) elapsed += deltaTimeSpeedMultiplier * deltaTime;
        if (doesHaveLength && elapsed > length) IsRunning = false;
    }
}

using QuillfenVR;

/// <summary>Slows the whole game down for a while, and keeps a clock of its own that ticks as fast as one likes.</summary>
public class SimulationTimeManager : SingletonBehaviour<SimulationTimeManager>
{
    public const float SLOMO_FACTOR = 0.45f;

    /// <summary>Simulated units in a second of the game.</summary>
    public const float REAL_TIME_TO_SIMULATED_TIME_CONVERSION_RATE = 144f;

    private LensRequest<float> slowmoRequest;
    private float realtimeBeforeSlomoCancel, queuedTimePassage;

    /// <summary>Comes with every wish, also with one that changes nothing.</summary>
    public event Action<bool> OnTimeIsSlowedWasSet = delegate { };

    /// <summary>At most once a frame.</summary>
    public event Action OnTimeChanged = delegate { };

    public bool IsTimeSlowed { get; private set; }
    public float SimulationTimeScale { get; private set; } = 1f;
    public float DeltaTime => Time.Delta * SimulationTimeScale;

    public void SetSimulationTimeScale(float scale) => SimulationTimeScale = scale;

    protected override void OnCreated()
    {
        base.OnCreated();
        slowmoRequest = new(this, SLOMO_FACTOR);
    }

    /// <summary>Slow motion must not outlive who would end it.</summary>
    protected override void OnDisabled()
    {
        if (IsTimeSlowed) SetTimeIsSlowed(false, 0f);
    }

    /// <param name="isSlow">A wish for more of it can make it longer, never shorter.</param>
    /// <param name="maxSecsSpentInSlomo">Real seconds until it ends by itself.</param>
    public void SetTimeIsSlowed(bool isSlow, float maxSecsSpentInSlomo)
    {
        if (isSlow) realtimeBeforeSlomoCancel = IsTimeSlowed ? MathF.Max(realtimeBeforeSlomoCancel, maxSecsSpentInSlomo) : maxSecsSpentInSlomo;
        if (isSlow != IsTimeSlowed) Switch(isSlow);
        OnTimeIsSlowedWasSet(IsTimeSlowed);
    }

    private void Switch(bool isSlow)
    {
        IsTimeSlowed = isSlow;
        if (isSlow) QuillfenVRStorage.Instance.TimeScaleLens.AddRequest(slowmoRequest);
        else QuillfenVRStorage.Instance?.TimeScaleLens.RemoveRequest(slowmoRequest);
    }

    protected override void OnFrame()
    {
        if (IsTimeSlowed && (realtimeBeforeSlomoCancel -= Time.RealDelta) <= 0f) SetTimeIsSlowed(false, 0f);

        queuedTimePassage += DeltaTime * REAL_TIME_TO_SIMULATED_TIME_CONVERSION_RATE;
        if (queuedTimePassage < 1f) return;

        queuedTimePassage %= 1f;
        OnTimeChanged();
    }
}

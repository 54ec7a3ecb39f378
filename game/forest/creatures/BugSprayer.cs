using System.Collections;
using QuillfenVR;

/// <summary>A can with a pump. For a while after each stroke, everybody smells it.</summary>
public class BugSprayer : PropertyItem
{
    [Authored] private GrabbableSlider pump;
    [Authored] private ParticleSystem sprayPFX;

    /// <summary>Seconds.</summary>
    [Authored] private float cooldown = 5f;

    private bool hasBeenSprayed;
    private Routine resetRoutine;

    public static bool HasBeenSprayed(WorldItem item) => item.GetPropertyItem<BugSprayer>() is { hasBeenSprayed: true };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pump.OnSliderDeactivated += Pump_OnSliderDeactivated;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        pump.OnSliderDeactivated -= Pump_OnSliderDeactivated;
    }

    private void Pump_OnSliderDeactivated(GrabbableSlider slider)
    {
        if (!sprayPFX.IsPlaying) sprayPFX.Play();
        Stop(resetRoutine);
        resetRoutine = Start(SmellForAWhile());
    }

    private IEnumerator SmellForAWhile()
    {
        Set(true);
        try
        {
            yield return Wait.Seconds(cooldown);
        }
        finally
        {
            Set(false);
        }

        void Set(bool value)
        {
            hasBeenSprayed = value;
            StateChanged();
        }
    }
}

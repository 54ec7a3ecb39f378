using System.Collections;
using QuillfenVR;

/// <summary>Somebody lights the lamps at dusk, and puts them out in the morning: whoever turns the dial in between has their way.</summary>
public class LeverByTimeOfDay : TimeOfDayListener
{
    [Authored] private LimitedIndirectGrabbableController lever;

    // From 0 to 1.
    [Authored] private float valueByDay, valueByNight = 1f;

    protected override void Apply(TimeOfDay timeOfDay) => Start(Turn(timeOfDay == TimeOfDay.Day ? valueByDay : valueByNight));

    /// <summary>Once it has found its own start.</summary>
    private IEnumerator Turn(float value)
    {
        yield return null;
        lever.SetNormalizedAxisValue(value, suppressSounds: true);
    }
}

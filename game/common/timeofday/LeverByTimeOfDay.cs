using System.Collections;
using QuillfenVR;

/// <summary>Somebody lights the lamps at dusk, and puts them out in the morning: whoever turns the dial in between has their way.</summary>
public class LeverByTimeOfDay : TimeOfDayListener
{
    [Authored] private LimitedIndirectGrabbableController lever;

    // From 0 to 1.
    [Authored] private float valueByDay, valueByNight = 1f;

    /// <summary>When it was turned last; from then on guests have their way with it. It is built as it is by day.</summary>
    private TimeOfDay turnedFor;

    protected override void Apply(TimeOfDay timeOfDay)
    {
        if (timeOfDay == turnedFor) return;

        turnedFor = timeOfDay;
        Start(Turn(timeOfDay == TimeOfDay.Day ? valueByDay : valueByNight));
    }

    /// <summary>Once it has found its own start.</summary>
    private IEnumerator Turn(float value)
    {
        yield return null;
        lever.SetNormalizedAxisValue(value, suppressSounds: true);
    }
}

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
        if (timeOfDay != turnedFor) Start(Turn(timeOfDay));
    }

    /// <summary>Once it has found its own start. If its place falls asleep at once, that is for when the guest comes.</summary>
    private IEnumerator Turn(TimeOfDay timeOfDay)
    {
        yield return null;
        turnedFor = timeOfDay;
        lever.SetNormalizedAxisValue(timeOfDay == TimeOfDay.Day ? valueByDay : valueByNight, suppressSounds: true);
    }
}

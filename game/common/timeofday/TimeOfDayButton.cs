/*
 * Each push asks the TimeOfDayManager for the other time: night if it is day, otherwise day. The
 * manager ignores the request while an earlier change is still running.
 */
using QuillfenVR;

/// <summary>Sleeps through to the evening, or to the next morning.</summary>
public class TimeOfDayButton : Component
{
    [Authored] private PushableButton button;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnButtonPushed;
    protected override void OnDisabled() => button.OnButtonPushed -= Button_OnButtonPushed;

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        var times = TimeOfDayManager.Instance;
        times.ChangeTimeOfDay(times.TimeOfDay == TimeOfDay.Day ? TimeOfDay.Night : TimeOfDay.Day);
    }
}

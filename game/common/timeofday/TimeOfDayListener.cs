/// <summary>Base of what differs by day and by night. It follows when its place is entered, and when the time changes there.</summary>
public abstract class TimeOfDayListener : Component
{
    protected override void OnEnabled()
    {
        TimeOfDayManager.Instance.OnTimeOfDayChanged += Apply;
        Apply();
    }

    protected override void OnDisabled() => TimeOfDayManager.Instance?.OnTimeOfDayChanged -= Apply;

    protected abstract void Apply(TimeOfDay timeOfDay);

    private void Apply() => Apply(TimeOfDayManager.Instance.TimeOfDay);
}

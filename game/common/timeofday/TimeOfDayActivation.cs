/// <summary>Objects that are there only by day, and others only by night.</summary>
public class TimeOfDayActivation : TimeOfDayListener
{
    [Authored] private List<SceneObject> dayObjects = [], nightObjects = [];

    protected override void Apply(TimeOfDay timeOfDay)
    {
        foreach (var thing in dayObjects) thing.SetActive(timeOfDay == TimeOfDay.Day);
        foreach (var thing in nightObjects) thing.SetActive(timeOfDay == TimeOfDay.Night);
    }
}

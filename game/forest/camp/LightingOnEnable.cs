/// <summary>Gives its place another light while it is on, and then that of the hour again.</summary>
public class LightingOnEnable : Component
{
    [Authored] private LightingPreset preset = new();

    private SceneTimeOfDayController place;

    protected override void OnEnabled()
    {
        place = TimeOfDayManager.Instance.ActiveSceneTimeOfDayController;
        if (place) place.ApplyLightingPreset(preset);
    }

    protected override void OnDisabled()
    {
        if (!place || !TimeOfDayManager.Instance) return;

        place.ApplyLightingPreset(TimeOfDayManager.Instance.TimeOfDay == TimeOfDay.Day ? place.DayLightingPreset : place.NightLightingPreset);
    }
}

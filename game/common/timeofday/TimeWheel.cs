using System.Collections;
using QuillfenVR;

/// <summary>A wheel that turns the day into the night before the player's eyes, and back.</summary>
public class TimeWheel : TimeOfDayListener
{
    private const float NightFrom = 0.7f;

    [Authored] private LimitedIndirectGrabbableController lever;
    [Authored] private SceneTimeOfDayController light;

    /// <summary>What the sky goes through from the wheel's upper end to the lower one: it turns like a clock, against its axis.</summary>
    [Authored] private LightingPreset[] hours = [];

    private bool isSettingTime;

    /// <summary>The time of day, from 0, noon, to 1, midnight.</summary>
    private float Hour => Maths.Clamp01(1f - lever.NormalizedAxisValue);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        lever.OnAxisValueChanged -= Lever_OnAxisValueChanged;
    }

    protected override void Apply(TimeOfDay timeOfDay)
    {
        if (!isSettingTime) Start(Follow());
    }

    /// <summary>Once the wheel stands as the saved game had it. What it says on its way there doesn't count.</summary>
    private IEnumerator Follow()
    {
        lever.OnAxisValueChanged -= Lever_OnAxisValueChanged;
        yield return null;
        yield return null;
        bool isNight = TimeOfDayManager.Instance.TimeOfDay == TimeOfDay.Night;
        if (Hour >= NightFrom != isNight) lever.SetNormalizedAxisValue(isNight ? 0f : 1f, suppressEvents: true, suppressSounds: true);
        Show();
        lever.OnAxisValueChanged += Lever_OnAxisValueChanged;
    }

    private void Lever_OnAxisValueChanged(LimitedIndirectGrabbableController lever)
    {
        if (lever.IsBeingRestored)
        {
            Start(Follow()); // somebody may have slept since it was turned
            return;
        }
        isSettingTime = true;
        var before = TimeOfDayManager.Instance.TimeOfDay;
        TimeOfDayManager.Instance.LetTimePass(Hour >= NightFrom ? TimeOfDay.Night : TimeOfDay.Day);
        isSettingTime = false;
        if (TimeOfDayManager.Instance.TimeOfDay != before) lever.Get<WorldItem>().Report(WorldEvents.USED);
        Show();
    }

    private void Show()
    {
        float hour = Hour * (hours.Length - 1);
        int before = Math.Min((int)hour, hours.Length - 2);
        light.ShowBetween(hours[before], hours[before + 1], hour - before);
    }
}

using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

public enum TimeOfDay { Day, Night }

/// <summary>Knows whether it is day or night in the whole resort, also in saved games.</summary>
public class TimeOfDayManager : SingletonPropertyItem<TimeOfDayManager>
{
    /// <summary>Seconds that the screen takes to go dark and come back.</summary>
    [Authored] private float blinkDuration = 0.5f;

    /// <summary>When a new game begins.</summary>
    [Authored] private TimeOfDay timeOfDay;

    private Routine changeTimeOfDayCoroutine;

    /// <summary>While something has a time of its own: what it will be again afterwards, and what is saved.</summary>
    private TimeOfDay? usual;

    /// <summary>Time for everybody to change. With a blink, it is dark before the player's eyes; no place is loaded anew, so all lies where it did.</summary>
    public event Action OnTimeOfDayChanged = delegate { };

    public TimeOfDay TimeOfDay => timeOfDay;

    /// <summary>The one of the place where the player is; null where there is none.</summary>
    public SceneTimeOfDayController ActiveSceneTimeOfDayController { get; private set; }

    [SaveAndLoad("timeOfDay")]
    public TimeOfDay _SavedTimeOfDay { get => usual ?? timeOfDay; set => (timeOfDay, usual) = (value, null); }

    public static bool IsDay(WorldItem worldItem) => Instance.TimeOfDay == TimeOfDay.Day;
    public static bool IsNight(WorldItem worldItem) => Instance.TimeOfDay == TimeOfDay.Night;

    /// <summary>Saves the game and blinks: when the player sees again, it is that time.</summary>
    public void ChangeTimeOfDay(TimeOfDay newTimeOfDay)
    {
        if (changeTimeOfDayCoroutine is { IsRunning: true })
            Log.Warning("Attempting to change time of day when a change is already in progress. Ignoring.", this);
        else changeTimeOfDayCoroutine = Start(ChangeTimeOfDayAsync(newTimeOfDay));
    }

    /// <summary>Changes the time without a blink, for a place that lets the player see the sun go down or up.</summary>
    /// <param name="isForNow">A saved game doesn't remember it.</param>
    public void LetTimePass(TimeOfDay newTimeOfDay, bool isForNow = false)
    {
        if (timeOfDay == newTimeOfDay) return;

        usual = isForNow ? usual ?? timeOfDay : null;
        timeOfDay = newTimeOfDay;
        StateChanged();
        OnTimeOfDayChanged();
    }

    public void _SetActiveSceneVariantController(SceneTimeOfDayController sceneTimeOfDayController) =>
        ActiveSceneTimeOfDayController = sceneTimeOfDayController;

    private IEnumerator ChangeTimeOfDayAsync(TimeOfDay newTimeOfDay)
    {
        (timeOfDay, usual) = (newTimeOfDay, null);
        StateChanged();
        SaveStateManager.Instance.SaveFullSaveState(allowAsync: true);
        var fader = Rig.ScreenFader;
        var cover = fader.FadeOut(blinkDuration * 0.5f);
        try
        {
            yield return Wait.Seconds(blinkDuration * 0.5f);

            OnTimeOfDayChanged();
        }
        finally
        {
            if (fader) fader.Uncover(cover, blinkDuration * 0.5f);
        }
        yield return Wait.Seconds(blinkDuration * 0.5f);
    }
}

public class BrainControlledModule_TimeOfDayManager : QuillfenVR.Brain.BrainControlledModule;

using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A bare table that gets all that a smoothie takes, once.</summary>
public class SmoothieTableController : PropertyItem
{
    [Authored] private BaseTemplateSpawner[] partSpawners = [];
    [Authored] private OneShotEffect poofEffect;
    [Authored] private WorldItem worldItem;

    /// <summary>Its name is what is reported for each part.</summary>
    [Authored] private WorldEventData unlockEvent;

    private bool isLaid;

    /// <summary>On an earlier day: the parts are saved, wherever the guest took them.</summary>
    [SaveAndLoad] public bool WasUnlocked { get; set; }

    public void UnlockSmootieComponents()
    {
        if (isLaid) return;

        isLaid = true;
        var there = WasUnlocked ? World.Current.Scenes.FindAll<WorldItem>().Select(static i => i.Data).ToList() : [];
        foreach (var spawner in partSpawners)
        {
            if (there.Remove(spawner.Template.Get<WorldItem>().Data)) continue;

            spawner.SpawnObject();
            if (poofEffect != null) OneShotEffectManager.Instance?.PlayEffect(poofEffect, spawner.Transform.Position);
            if (unlockEvent != null) worldItem.Report(unlockEvent.Name);
        }
        WasUnlocked = true;
        StateChanged();
    }
}

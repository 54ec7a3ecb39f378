using QuillfenVR;

/// <summary>A bare table that gets all that a smoothie takes, once.</summary>
public class SmoothieTableController : Component
{
    [Authored] private BaseTemplateSpawner[] partSpawners = [];
    [Authored] private OneShotEffect poofEffect;
    [Authored] private WorldItem worldItem;

    /// <summary>Its name is what is reported for each part.</summary>
    [Authored] private WorldEventData unlockEvent;

    private bool unlocked;

    public void UnlockSmootieComponents()
    {
        if (unlocked) return;

        unlocked = true;
        var there = World.Current.Scenes.FindAll<WorldItem>().Select(static i => i.Data).ToList();
        foreach (var spawner in partSpawners)
        {
            if (there.Remove(spawner.Template.Get<WorldItem>().Data)) continue; // a saved game has it, wherever the guest took it

            spawner.SpawnObject();
            if (poofEffect != null && OneShotEffectManager.Instance) OneShotEffectManager.Instance.PlayEffect(poofEffect, spawner.Transform.Position);
            if (unlockEvent != null) worldItem.Report(unlockEvent.Name);
        }
    }
}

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
        foreach (var spawner in partSpawners)
        {
            spawner.SpawnObject();
            if (poofEffect != null && OneShotEffectManager.Instance) OneShotEffectManager.Instance.PlayEffect(poofEffect, spawner.Transform.Position, Quaternion.Identity);
            if (unlockEvent != null) WorldEventsManager.Instance.EventOccurredSingleItem(worldItem.Data, unlockEvent.Name);
        }
    }
}

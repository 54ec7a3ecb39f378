using QuillfenVR;

/// <summary>A bare table that gets all that a smoothie takes, once.</summary>
public class SmoothieTableController : Component
{
    [Authored] private BaseTemplateSpawner[] partSpawners = [];
    [Authored] private OneShotEffect poofEffect;
    [Authored] private WorldItem worldItem;

    /// <summary>Its name is what is reported for each part.</summary>
    [Authored] private WorldEventData unlockEvent;

    private const float SamePlace = 0.1f;

    private bool unlocked;

    public void UnlockSmootieComponents()
    {
        if (unlocked) return;

        unlocked = true;
        foreach (var spawner in partSpawners)
        {
            if (IsTaken(spawner.Transform.Position)) continue; // a saved game has put it back there

            spawner.SpawnObject();
            if (poofEffect != null && OneShotEffectManager.Instance) OneShotEffectManager.Instance.PlayEffect(poofEffect, spawner.Transform.Position, Quaternion.Identity);
            if (unlockEvent != null) WorldEventsManager.Instance.EventOccurredSingleItem(worldItem.Data, unlockEvent.Name);
        }
    }

    private static bool IsTaken(Vector3 place) =>
        Array.Exists(World.Current.Scenes.FindAll<PickupableItem>(), i => Vector3.Distance(i.Transform.Position, place) < SamePlace);
}

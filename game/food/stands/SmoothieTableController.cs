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

    /// <summary>From a time when its parts had no mark: whatever is like them counts.</summary>
    [SaveAndLoad] public bool WasUnlocked { get; set; }

    public void UnlockSmootieComponents()
    {
        if (isLaid) return;

        isLaid = true;
        var there = World.Current.Scenes.FindAll<WorldItem>().Where(i => WasUnlocked || i.TryGet<SmoothiePart>(out _)).ToList();
        foreach (var spawner in partSpawners)
        {
            var part = there.Find(i => i.Data == spawner.Template.Get<WorldItem>().Data);
            if (!there.Remove(part)) part = Make(spawner);
            if (!part.TryGet<SmoothiePart>(out _)) part.SceneObject.Add<SmoothiePart>();
        }
        WasUnlocked = false;
        StateChanged();
    }

    private WorldItem Make(BaseTemplateSpawner spawner)
    {
        spawner.SpawnObject();
        if (poofEffect != null) OneShotEffectManager.Instance?.PlayEffect(poofEffect, spawner.Transform.Position);
        if (unlockEvent != null) worldItem.Report(unlockEvent.Name);
        return spawner.LastSpawnedObject.Get<WorldItem>();
    }
}

/// <summary>On what the table has given out, and saved with it wherever the guest takes it: other glasses are like its own.</summary>
public class SmoothiePart : PropertyItem;

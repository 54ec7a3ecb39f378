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

    /// <summary>On an earlier day, too.</summary>
    [SaveAndLoad] private bool WasLaid { get; set; }

    /// <summary>What nobody can carry off is there at once, and gets its saved state, too, with the glass that stands in it.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (!WasLaid) return;

        foreach (var spawner in partSpawners)
            if (spawner.Template.Get<PickupableItem>() is null && spawner.LastSpawnedObject == null) spawner.SpawnObject().Add<SmoothiePart>();
    }

    public void UnlockSmootieComponents()
    {
        if (isLaid) return;

        isLaid = true;
        var there = World.Current.Scenes.FindAll<WorldItem>().Where(i => WasUnlocked || i.TryGet<SmoothiePart>(out _)).ToList();
        // A new one comes where none stands.
        foreach (var spawner in partSpawners.OrderBy(s => FindPart(s) is { } part ? DistanceTo(s, part) : float.PositiveInfinity))
        {
            var part = FindPart(spawner);
            if (!there.Remove(part)) part = Make(spawner);
            if (!part.TryGet<SmoothiePart>(out _)) part.SceneObject.Add<SmoothiePart>();
        }
        (WasUnlocked, WasLaid) = (false, true);
        StateChanged();

        WorldItem FindPart(BaseTemplateSpawner spawner) =>
            there.Where(i => i.Data == spawner.Template.Get<WorldItem>().Data).MinBy(i => DistanceTo(spawner, i));

        static float DistanceTo(BaseTemplateSpawner spawner, WorldItem part) => Vector3.Distance(spawner.Transform.Position, part.Transform.Position);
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

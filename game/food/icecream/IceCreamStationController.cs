using QuillfenVR;

/// <summary>Tubs of ice cream. What is mixed into one is seen in every scoop that comes out of it.</summary>
public class IceCreamStationController : Component
{
    [Authored] private IceCreamDispenser[] dispensers = [];

    protected override void OnCreated()
    {
        foreach (var spawner in dispensers.Select(static d => d.iceCreamSpawner.SceneObject))
            if (spawner.ActiveSelf) Log.Info($"Coloring the ice cream on {spawner.Name} shouldn't work, since the spawner is active at scene load!", this);
    }

    /// <summary>The first scoops come only now, when somebody looks after them.</summary>
    protected override void OnEnabled()
    {
        foreach (var dispenser in dispensers)
        {
            dispenser.iceCreamSpawner.OnChildAttached += IceCreamSpawned;
            dispenser.iceCreamSpawner.SceneObject.SetActive(true);
        }
    }

    protected override void OnStarted()
    {
        foreach (var dispenser in dispensers) Mix(dispenser.iceCreamSpawner.AttachItem, dispenser.TargetRowColumn);
    }

    protected override void OnDisabled()
    {
        foreach (var dispenser in dispensers) dispenser.iceCreamSpawner.OnChildAttached -= IceCreamSpawned;
    }

    private void IceCreamSpawned(AttachPoint spawner, Attachment attachment) =>
        Mix(attachment.ChildItem, Array.Find(dispensers, d => d.iceCreamSpawner == spawner).TargetRowColumn);

    /// <summary>Somebody's own scoop, put back into another tub, stays what it was.</summary>
    private static void Mix(AttachItem ice, Vector2 tile)
    {
        if (ice.Get<TiledColorSetter>() is { } look && look.TargetRowColumn == Vector2.Zero) look.SetTargetRowColumn(tile);
    }
}

public class IceCreamDispenser
{
    [Authored] public AttachPoint iceCreamSpawner;

    /// <summary>Which tile of the ice cream's look.</summary>
    [Authored] public Vector2 TargetRowColumn;
}

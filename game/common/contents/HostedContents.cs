/*
 * Saving reads the mover's current load and describes each thing by its pose relative to its
 * parent. Loading runs the other way in two steps: the setter only keeps the descriptions, and
 * DeserializationCompleted makes the things from them and has HostedContentsMover.Join nest them
 * again.
 */
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>What lies in a thing that a host has is saved with that thing: the next day the host's hand may be elsewhere.</summary>
public class HostedContents : ChangesUnnoticed
{
    private PlaceMemory.LooseItem[] saved = [];

    [SaveAndLoad]
    public PlaceMemory.LooseItem[] Items
    {
        get => [.. (Get<HostedContentsMover>()?.Load ?? []).Select(static i => i.WorldItem).Where(static i => i.CanBeMade && Belongings.IsLasting(i)).Select(Describe)];
        set => saved = value;
    }

    /// <summary>
    /// False as well for what lies in a thing that a player's hand simply holds, because Load is
    /// empty then.
    /// </summary>
    public static bool Has(WorldItem item) =>
        item.Transform.Parent?.Get<HostedContentsMover>() is { } mover && mover.Load.Contains(item.Get<PhysicsItem>());

    private static PlaceMemory.LooseItem Describe(WorldItem item) => new()
    {
        Item = item.BuildWorldItemState(representsInstance: true),
        Name = item.Name,
        Position = item.Transform.LocalPosition,
        Rotation = item.Transform.LocalRotation,
    };

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        var load = saved.Select(Make).OfType<PhysicsItem>().ToArray();
        saved = [];
        // Join adds a mover to a thing that has none, so an empty load must not get there.
        if (load.Length > 0) HostedContentsMover.Join(load, Get<PhysicsItem>());
    }

    private PhysicsItem Make(PlaceMemory.LooseItem item)
    {
        var made = item.Item.InstantiateItemFromSerializedInfo(Transform.ToWorldPoint(item.Position), Transform.Rotation * item.Rotation, this.GetTransientSceneRoot());
        made?.Name = item.Name;
        return made?.Get<PhysicsItem>();
    }
}

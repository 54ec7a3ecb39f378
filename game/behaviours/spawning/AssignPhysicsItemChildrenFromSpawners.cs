using QuillfenVR;

/// <summary>Makes what spawners have put into an item a part of it, with all that should hang there.</summary>
[Order(Wake = OrderAttribute.Spawners + 1)]
public class AssignPhysicsItemChildrenFromSpawners : Component
{
    [Authored] private PhysicsItem parentPhysicsItem;
    [Authored] private SceneObjectTemplateSpawner[] spawners = [];

    protected override void OnCreated()
    {
        foreach (var spawner in spawners)
        {
            if (spawner.LastSpawnedObject == null || spawner.LastSpawnedObject.Get<PhysicsItem>() is not { } child) continue;

            parentPhysicsItem.RegisterPhysicsItemChild(child, suppressEvents: false);
            foreach (var point in child.AllBelow<AttachPoint>(includeInactive: true))
            {
                point.MinChildCount = 1;
                point.ForceRefill(immediate: true, playAudio: true);
            }
        }
    }
}

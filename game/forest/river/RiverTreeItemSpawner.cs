/*
 * Keeps itemZone stocked with random prefabs dropped at spawnLocation. One routine counts what
 * lies in the zone, drops one thing a second while that is too few, and then ends. Enabling starts
 * it, and so does anything that leaves the zone.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Drops something from a tree, one after another, until enough lies below.</summary>
public class RiverTreeItemSpawner : Component
{
    private const float SecondsBetweenDrops = 1f;

    [Authored] private BaseCollectionZone itemZone;
    [Authored] private int neededItemsInZone = 3;
    [Authored] private Transform spawnLocation;
    [Authored] private List<SceneObject> spawnPrefabs = [];
    [Authored] private OneShotEffect spawnEffect;

    private Routine checkingForContentsRoutine;

    protected override void OnEnabled()
    {
        checkingForContentsRoutine = Start(CheckForContentsAsync());
        itemZone.OnItemExitTrigger += ItemExited;
    }

    protected override void OnDisabled() => itemZone.OnItemExitTrigger -= ItemExited;

    private void ItemExited(PhysicsItem item, BaseCollectionZone zone) => StartOnce(ref checkingForContentsRoutine, CheckForContentsAsync());

    private IEnumerator CheckForContentsAsync()
    {
        // Coming back, what lies there is noticed a little later.
        yield return Wait.Seconds(SecondsBetweenDrops);
        // The count is read anew before each drop, and the second in between gives the last one
        // time to land in the zone; without it too many would fall. With 3 needed and 1 there, two
        // are dropped if both land in time.
        while (itemZone.ActivePhysicsItemsTriggerInfo.Count < neededItemsInZone)
        {
            var template = MathUtils.Random(spawnPrefabs);
            SpawnUtils.SpawnFromTemplate(template, spawnLocation.Position, SharedRandom.Rotation, this.GetTransientSceneRoot());
            OneShotEffectManager.Instance.PlayEffect(spawnEffect, spawnLocation.Position);
            yield return Wait.Seconds(SecondsBetweenDrops);
        }
    }
}

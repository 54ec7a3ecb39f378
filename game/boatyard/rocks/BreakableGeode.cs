using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Two halves, and between them something that glitters. A hand that held the stone holds that.</summary>
public class BreakableGeode : CrackingRock
{
    [Authored] private SceneObject geodeLootPrefab;

    protected override void Free()
    {
        if (geodeLootPrefab == null)
        {
            Destroy(SceneObject);
            return;
        }
        var loot = SpawnUtils.SpawnFromTemplate<WorldItem>(geodeLootPrefab, Transform.Position, SharedRandom.Rotation, this.GetTransientSceneRoot());
        loot.Transform.Position += WorldItem.PickupableItem.PhysicsItem.Middle - loot.PickupableItem.PhysicsItem.Middle; // at its foot, it would start in the table
        Escape.Replace(WorldItem, loot);
    }
}

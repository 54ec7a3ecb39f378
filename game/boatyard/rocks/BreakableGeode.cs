using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Two halves, and between them something that glitters. A hand that held the stone holds that.</summary>
public class BreakableGeode : CrackingRock
{
    [Authored] private SceneObject geodeLootPrefab;

    protected override void Free()
    {
        if (geodeLootPrefab == null) Destroy(SceneObject);
        else
            Escape.Replace(WorldItem, SpawnUtils.SpawnFromTemplate<WorldItem>(geodeLootPrefab, Transform.Position, SharedRandom.Rotation, this.GetTransientSceneRoot()));
    }
}

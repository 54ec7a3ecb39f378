using QuillfenVR;

/// <summary>Puts a block in its own place.</summary>
public class DezizoDuzezuv_BlockSpawner : Component
{
    [Authored] private DezizoDuzezuv_Block block;

    protected override void OnCreated()
    {
        SpawnUtils.SpawnFromTemplate(block, Transform.Position, Transform.Rotation, Transform.Parent);
        Destroy(SceneObject);
    }
}

using QuillfenVR;

/// <summary>Makes a block of ice that comes with something in it.</summary>
public class IceBlockWithItemPrefabIniter : ComponentTemplateIniter<IceBlockWithItem>
{
    [Authored] private SceneObject contentPrefab;

    /// <summary>Off, it stays frozen for good.</summary>
    [Authored] private bool isMeltable = true;

    protected override void Init(IceBlockWithItem block)
    {
        if (!isMeltable) EngineObject.Destroy(block.Get<MeltableItem>());
        block.SetItemWithinBlockPrefab(contentPrefab);
    }
}

using QuillfenVR;

/// <summary>Says in which shell a crab begins.</summary>
public class HermitCrabPrefabIniter : ComponentTemplateIniter<HermitCrabController>
{
    [Authored] private SceneObject shellPrefab;

    /// <summary>None leaves its kind as it is.</summary>
    [Authored] private WorldItemData crabWID;

    protected override void Init(HermitCrabController copy) => copy.Init(shellPrefab, crabWID);
}

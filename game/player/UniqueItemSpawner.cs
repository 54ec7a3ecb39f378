using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Puts a thing of which there is only one in its place, unless the player has brought it along.</summary>
/// <remarks>What lies in a scene itself is known before anybody could take it away again.</remarks>
public class UniqueItemSpawner : Component
{
    [Authored] private UniqueObject template;

    protected override void OnCreated()
    {
        if (!UniqueObjectManager.Instance.UniqueObjectExists(template.UniqueObjectData))
            SpawnUtils.SpawnFromTemplate(template, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
    }
}

using System.Collections;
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

    protected override void OnEnabled() => Start(TakeBack());

    /// <summary>What was let go in the air was to stay there for a moment. Who comes back finds it in its place.</summary>
    private IEnumerator TakeBack()
    {
        yield return null;
        yield return null; // a saved game knows where it hung

        if (UniqueObjectManager.Instance.Find(template.UniqueObjectData.UniqueName) is not { } thing
            || thing.Get<IHangsInAir>() is not { HangsInAir: true }
            || thing.Get<PickupableItem>() is not { Rigidbody: { } body }) yield break;

        thing.Transform.SetParent(this.GetTransientSceneRoot());
        body.SetPose(Transform.Position, Transform.Rotation);
        body.IsKinematic = false;
    }
}

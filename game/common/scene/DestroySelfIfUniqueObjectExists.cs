using QuillfenVR;

/// <summary>Makes way when the real one is here already.</summary>
public class DestroySelfIfUniqueObjectExists : Component
{
    [Authored] private UniqueObjectData targetObject;

    protected override void OnCreated()
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(targetObject)) Destroy(SceneObject);
    }
}

/*
 * Enters objects in UniqueObjectManager's table under an identity asset and takes them out when
 * they are destroyed. On creation a UniqueObject registers itself, unless it has a
 * BaseTemplateSpawner: then the spawned object, if there is one, gets the identity and is
 * registered. MultisceneUniqueObject asks the table first and either destroys its object or adds a
 * UniqueObject to it. The identity is the table's key, so it is swapped by unregistering,
 * assigning and registering again.
 */
namespace QuillfenVR;

/// <summary>Makes an object known under an identity that scenes, brains and saves refer to.</summary>
public class UniqueObject : Component
{
    [Authored] private UniqueObjectData uniqueObjectData;

    /// <summary>
    /// True once Register has run, even if there was no data or the manager refused a duplicate, so
    /// it does not prove that the table holds this object.
    /// </summary>
    private bool selfIsRegistered;
    private bool selfWasPassedToChild;

    public delegate void UniqueObjectDataSwapEventHandler(UniqueObject changed, UniqueObjectData oldData, UniqueObjectData newData);

    public event UniqueObjectDataSwapEventHandler OnUniqueObjectDataWasSwapped = delegate { };

    public UniqueObjectData UniqueObjectData => uniqueObjectData;

    public static bool IsUniqueObject(WorldItem item) => item.Get<UniqueObject>() != null;

    public void Register()
    {
        if (!selfIsRegistered && uniqueObjectData != null) UniqueObjectManager.Instance.RegisterObject(this);
        selfIsRegistered = true;
    }

    public void Unregister()
    {
        if (selfIsRegistered && !selfWasPassedToChild) UniqueObjectManager.Instance?.UnregisterObject(this);
        selfIsRegistered = false;
    }

    public void ManualChangeUniqueObjectData(UniqueObjectData data)
    {
        var old = uniqueObjectData;
        // Must come before the assignment: the manager finds the entry by the current data, and
        // the old key would otherwise stay behind.
        Unregister();
        uniqueObjectData = data;
        Register();
        OnUniqueObjectDataWasSwapped(this, old, data);
    }

    /// <summary>Sets the identity and leaves registering to others.</summary>
    public void TransferSettings(UniqueObjectData data) => uniqueObjectData = data;

    protected override void OnCreated()
    {
        if (selfIsRegistered || selfWasPassedToChild) return;

        if (!TryGet<BaseTemplateSpawner>(out var spawner))
        {
            if (uniqueObjectData != null) Register();
        }
        else if (spawner.LastSpawnedObject != null)
        {
            // A placeholder's identity belongs to what it stands for.
            selfWasPassedToChild = true;
            var heir = spawner.LastSpawnedObject.Add<UniqueObject>();
            // The data has to be there before Register, which with null data would only set the
            // flag and then ignore later calls.
            heir.TransferSettings(uniqueObjectData);
            heir.Register();
        }
    }

    protected override void OnDestroyed() => Unregister();
}

/// <summary>For an object that several scenes contain: the first to wake stays, the others go.</summary>
public class MultisceneUniqueObject : Component
{
    [Authored] private UniqueObjectData uniqueObjectData;

    public UniqueObjectData UniqueObjectData => uniqueObjectData;

    protected override void OnCreated()
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(uniqueObjectData)) Destroy(SceneObject);
        else Add<UniqueObject>().ManualChangeUniqueObjectData(uniqueObjectData);
    }
}

namespace QuillfenVR;

/// <summary>Finds unique objects by their identity, in whatever loaded scene they are.</summary>
public class UniqueObjectManager : SingletonBehaviour<UniqueObjectManager>
{
    private readonly Dictionary<UniqueObjectData, UniqueObject> uniqueObjects = [];
    private readonly Dictionary<UniqueObjectData, UniqueObjectData> redirectors = [];

    public event Action<UniqueObject> ObjectRegistered = delegate { };

    public IReadOnlyDictionary<UniqueObjectData, UniqueObject> UniqueObjects => uniqueObjects;
    public IReadOnlyDictionary<UniqueObjectData, UniqueObjectData> Redirectors => redirectors;

    public void RegisterObject(UniqueObject newcomer)
    {
        var data = newcomer.UniqueObjectData;
        if (data == null)
        {
            Log.Error($"Tried to register a UniqueObject with null for its Data: {newcomer.Name}", SceneObject);
            return;
        }
        if (uniqueObjects.TryGetValue(data, out var registered) && registered is { SceneObject.IsDoomed: false })
        {
            Log.Error($"Duplicate UniqueObjectData: Tried to register {newcomer.Name} which uses the {data.UniqueName} UOD, "
                + $"but that UOD was already registered by {registered.Name}", registered.SceneObject);
            return;
        }
        uniqueObjects[data] = newcomer;
        ObjectRegistered(newcomer);
    }

    public void UnregisterObject(UniqueObject leaving)
    {
        var data = leaving.UniqueObjectData;
        if (data == null) return;

        if (!uniqueObjects.TryGetValue(data, out var registered)) Log.Warning($"Tried to remove UniqueObject '{data}' but it was already removed.", leaving);
        // A refused duplicate must not take the entry of the first one along.
        else if (ReferenceEquals(registered, leaving)) uniqueObjects.Remove(data);
    }

    /// <summary>Lets one identity stand for another.</summary>
    public void RegisterRedirector(UniqueObjectData from, UniqueObjectData to) => redirectors[from] = to;
    public void UnregisterRedirector(UniqueObjectData from) => redirectors.Remove(from);

    /// <summary>Drops the entries of destroyed objects.</summary>
    public void RemoveExpiredEntries()
    {
        foreach (var (data, thing) in uniqueObjects)
            if (thing == null) uniqueObjects.Remove(data);
    }

    /// <summary>Whether there is an entry under this very identity, whomever it redirects to.</summary>
    public bool UniqueObjectExists(UniqueObjectData data) => data != null && uniqueObjects.ContainsKey(data);

    /// <summary>The only one of its kind, if it is somewhere already; what is saved knows just the name.</summary>
    public UniqueObject Find(string uniqueName) =>
        uniqueObjects.FirstOrDefault(u => u.Key.UniqueName == uniqueName && u.Value is { SceneObject.IsDoomed: false }).Value;

    public UniqueObject GetObjectByUniqueObjectData(UniqueObjectData data)
    {
        if (data != null && redirectors.TryGetValue(data, out var target)) data = target;
        if (data == null)
        {
            Log.Error("You requested a UniqueObject with a UniqueObjectData of null", this);
            return null;
        }
        if (uniqueObjects.TryGetValue(data, out var found)) return found;

        Log.Warning($"You requested a UniqueObject with a UniqueObjectData of {data.Name}, but it is not registered.", this);
        return null;
    }

    public T GetComponentByUniqueObjectData<T>(UniqueObjectData data) where T : class
    {
        var thing = GetObjectByUniqueObjectData(data);
        if (thing == null) return null;

        if (thing.TryGet<T>(out var found)) return found;

        Log.Error($"Couldn't find component with that uniqueobjectdata '{data}'", this);
        return null;
    }
}

/// <summary>A component of a unique object, looked up when needed and again when it was destroyed.</summary>
public class UniqueObjectRef<T>(UniqueObjectData data) where T : Component
{
    private T obj;

    public T Object => obj != null ? obj : obj = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<T>(data);
    public bool IsValid => Object != null;
}

using System.Text;
using QuillfenVR.Brain;

namespace QuillfenVR.Saving;

/// <summary>What is saved of one item: whose template it is, and the state of each saved behaviour.</summary>
[SaveAndLoadSupportedClass]
public class WorldItemState
{
    /// <summary>The template's name; for a persistent item its unique name.</summary>
    [SaveAndLoad] public string ID;
    [SaveAndLoad] public bool IsUnique;
    [SaveAndLoad] public string UniqueName;

    /// <summary>An item is to be made from this, as of one kept in a box; otherwise it speaks of an item that stands in a scene.</summary>
    [SaveAndLoad] public bool RepresentsItemInstance;
    [SaveAndLoad] public PropertyItemState[] PropertyItemStates;

    private readonly List<PropertyItemState> itemStates = [];
    private SceneObject cachedPrefab;
    private string cachedPrefabID;

    /// <summary>A photo, or a painting: there is no other one.</summary>
    public bool HasPicture => PropertyItemStates.SelectMany(static p => p.Properties.Concat(p.Fields)).Any(static e => e.Object is SaveableTexture);

    public void SetID(string name) => ID = SerializationHelper.GetFormattedWorldItemID(name);

    /// <summary>The name leads back to the template only where nobody knows better.</summary>
    private void SetID(WorldItem item, string name)
    {
        if (item.SceneObject.Template is { } template) ID = template;
        else SetID(name);
    }

    /// <summary>The item as it is now, with all that is on it or in it, for who keeps that while the item lives on: its own state changes with it.</summary>
    /// <param name="isAnother">What is made of this is one more; otherwise it takes the item's place.</param>
    public WorldItemState Copy(bool isAnother = true)
    {
        var copy = Under(ID);
        copy.PropertyItemStates = [.. PropertyItemStates.Where(s => !isAnother || s.IsCopied).Select(s => s.Copy(isAnother))];
        return copy;
    }

    /// <summary>The same state under a name that is kept to the letter.</summary>
    internal WorldItemState Under(string name) => new()
    {
        ID = name,
        IsUnique = IsUnique,
        UniqueName = UniqueName,
        RepresentsItemInstance = RepresentsItemInstance,
        PropertyItemStates = PropertyItemStates,
    };

    /// <param name="isAnew">Asks each behaviour, also those that claim to be as they were.</param>
    public void UpdateContents(WorldItem item, string name, bool representsInstance, bool isAnew = false)
    {
        SetID(item, name);
        IsUnique = item.TryGet<UniqueObject>(out var unique);
        UniqueName = IsUnique && unique.UniqueObjectData != null ? unique.UniqueObjectData.UniqueName : "";
        RepresentsItemInstance = representsInstance;
        itemStates.Clear();
        foreach (var behaviour in item.PropertyItems)
            if (SavedClassOf(behaviour.GetType()) is { } saved) itemStates.Add(isAnew ? new(behaviour, saved) : behaviour.BuildPropertyItemState(saved));
        PropertyItemStates = [.. itemStates];
    }

    /// <summary>The class under which a behaviour is saved: its own, or the nearest base that is not kept out of saving.</summary>
    private static Type SavedClassOf(Type type)
    {
        for (bool isOwn = true; type != null && type != typeof(PropertyItem) && !type.IsGenericType; type = type.BaseType, isOwn = false)
        {
            if (PropertyItemClassLookup.Find(type.FullName)?.SaveAndLoad ?? isOwn) return type;
        }
        return null;
    }

    /// <summary>The saved state of a behaviour of this class, or of one derived from it.</summary>
    public PropertyItemState GetPropertyItemStateByType(string className)
    {
        if (TypeRetrieval.GetType(className) is not { } wanted) return null;

        foreach (var state in PropertyItemStates)
            for (var type = TypeRetrieval.GetType(state.PropertyItemType); type != null && type != typeof(PropertyItem); type = type.BaseType)
                if (type == wanted) return state;
        return null;
    }

    public bool GetPropertyStateByKey(string className, string key) => GetPropertyItemStateByType(className)?.GetPropertyStateByKey(key) ?? false;
    public object GetPropertyStateValueByKey(string className, string key) => GetPropertyItemStateByType(className)?.GetPropertyStateValueByKey(key);

    public SceneObject GetPrefab()
    {
        string path = "";
        if (cachedPrefab == null || cachedPrefabID != ID)
        {
            path = SerializationHelper.GetResourcesPathOfAssetFromName(ID, typeof(WorldItem));
            (cachedPrefab, cachedPrefabID) = (Assets.Load<SceneObject>(path), ID);
        }
        if (cachedPrefab == null) Log.Error($"Couldn't load item prefab ({ID}) from resources: {path}");
        return cachedPrefab;
    }

    public WorldItem InstantiateItemFromSerializedInfo() => InstantiateItemFromSerializedInfo(Vector3.Zero, Quaternion.Identity);

    /// <summary>Makes the item that this state speaks of.</summary>
    public WorldItem InstantiateItemFromSerializedInfo(Vector3 position, Quaternion rotation, Transform parent = null, bool loadState = true)
    {
        var prefab = GetPrefab();
        if (prefab == null) return null;

        var copy = SpawnUtils.SpawnFromTemplate(prefab, position, rotation, parent);
        if (!copy.TryGet(out WorldItem item))
        {
            Log.Error($"Item prefab {ID} was loaded, but it doesn't have a WorldItem on it to setup.");
            return null;
        }
        if (loadState) ApplyStateToExistingWorldItem(item);
        if (copy.TryGet(out ChangeKinematicWhenGrabbed post)) post.BeAsLeftByHand();
        return item;
    }

    public void ApplyStateToExistingWorldItem(WorldItem item)
    {
        if (item.KeepsForWaking(this)) return;

        item.IsBeingRestored = true;
        try
        {
            foreach (var state in PropertyItemStates) state.LoadStateOntoItem(item);
        }
        finally
        {
            item.IsBeingRestored = false;
        }
        item.GetPropertyItem<ColorableItem>()?.KeepRestoredColor();
    }

    public override string ToString()
    {
        var text = new StringBuilder($"{{WorldItemState: '{ID}',\nIsUnique: {IsUnique},\nUniqueName: '{UniqueName}',\nRepresentsInstance: {RepresentsItemInstance},\nState: ");
        foreach (var state in PropertyItemStates) text.Append('\n').Append(state);
        return text.Append("\n}").ToString();
    }

    public string GetListOfDifferences(WorldItemState other)
    {
        var text = new StringBuilder("Differences between WorldItemStates:");
        if (ID != other.ID) text.Append($"\nThis ID is '{ID}' but the other is '{other.ID}'.");
        if (IsUnique != other.IsUnique) text.Append($"\nThis IsUnique is {IsUnique} but the other is {other.IsUnique}.");
        if (UniqueName != other.UniqueName) text.Append($"\nThis UniqueName is '{UniqueName}' but the other is '{other.UniqueName}'.");
        if (RepresentsItemInstance != other.RepresentsItemInstance)
            text.Append($"\nThis RepresentsItemInstance is {RepresentsItemInstance} but the other is {other.RepresentsItemInstance}.");
        foreach (var mine in PropertyItemStates)
        {
            var theirs = other.GetPropertyItemStateByType(mine.PropertyItemType);
            if (theirs == null) text.Append($"\nThis has a '{mine.PropertyItemType}' but the other does not.");
            else if (mine.GetListOfDifferences(theirs) is { Length: > 0 } differences) text.Append($"\n{mine.PropertyItemType}:{differences}");
        }
        foreach (var theirs in other.PropertyItemStates)
            if (GetPropertyItemStateByType(theirs.PropertyItemType) == null) text.Append($"\nOther has a '{theirs.PropertyItemType}' but this does not.");
        return text.ToString();
    }
}

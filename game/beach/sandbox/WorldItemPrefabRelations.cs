using QuillfenVR;

/// <summary>A kind of item, and what is copied to get one.</summary>
public class WorldItemPrefabRelation
{
    public WorldItemData data;
    public SceneObject prefab;
}

/// <summary>Leads from the names of kinds, as castles carry them, to templates.</summary>
public class WorldItemPrefabRelations : Asset
{
    [Authored] private WorldItemPrefabRelation[] relations = [];

    private Dictionary<string, SceneObject> templates;

    public WorldItemPrefabRelation[] Relations => relations;

    public SceneObject GetPrefab(string dataName)
    {
        if (string.IsNullOrEmpty(dataName)) return null;
        if ((templates ??= Index()).GetValueOrDefault(dataName) is { } template) return template;

        Log.Error($"Could not find WorldItemData {dataName} in WorldItemPrefabRelations {Name}");
        return null;
    }

    private Dictionary<string, SceneObject> Index()
    {
        var index = new Dictionary<string, SceneObject>(relations.Length);
        foreach (var relation in relations)
            if (!index.TryAdd(relation.data.Name, relation.prefab)) Log.Error($"Duplicate key found in {Name}: {relation.data.Name}");
        return index;
    }
}

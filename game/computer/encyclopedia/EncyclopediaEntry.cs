using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A kind of item in the encyclopedia. The player has to meet it first.</summary>
public class EncyclopediaEntry
{
    public WorldItemData worldItemData;

    /// <summary>The template of such an item, where it isn't called like the kind.</summary>
    public string prefabName = "";

    private Sprite portrait;

    public bool IsUnlocked => EncyclopediaManager.Instance.IsEntryUnlocked(worldItemData);

    /// <summary>A portrait of the item, taken when somebody first looks. One that has no shape yet is shown by its kind's icon.</summary>
    public Sprite Icon => portrait ??= ItemPortrait.Take(LoadPrefab()) ?? worldItemData.ItemIcon;

    public SceneObject LoadPrefab() =>
        Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName(prefabName.Length > 0 ? prefabName : worldItemData.ItemName, typeof(WorldItem)));
}

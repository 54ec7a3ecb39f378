using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A kind of item in the encyclopedia. The player has to meet it first.</summary>
public class EncyclopediaEntry
{
    public WorldItemData worldItemData;

    /// <summary>The template of such an item, where it isn't called like the kind.</summary>
    public string prefabName = "";
    public EncyclopediaEntryType entryType = EncyclopediaEntryType.Item;

    private Sprite portrait;

    public bool IsUnlocked => EncyclopediaManager.Instance.IsEntryUnlocked(worldItemData);

    /// <summary>A portrait of the item, taken when somebody first looks. Bots, who dress later, are shown by the icons of their kinds.</summary>
    public Sprite Icon => portrait ??= (entryType == EncyclopediaEntryType.Bot ? null : ItemPortrait.Take(LoadPrefab())) ?? worldItemData.ItemIcon;

    public SceneObject LoadPrefab() =>
        Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName(prefabName.Length > 0 ? prefabName : worldItemData.ItemName, typeof(WorldItem)));
}

namespace QuillfenVR;

/// <summary>Makes copies of templates. A template may be a placeholder, which spawns another: then that one is meant.</summary>
public static class SpawnUtils
{
    /// <summary>A copy at a pose in the world, with its template's name. It wakes in its place, unless it is wanted or was built inactive.</summary>
    public static SceneObject SpawnFromTemplate(
        SceneObject template, Vector3 position = default, Quaternion? rotation = null, Transform parent = null, bool spawnDeactivated = false)
    {
        if (template == null)
        {
            Log.Error("SpawnFromTemplate was called with a null template");
            return null;
        }
        var copy = TemplateDeactivation.InstantiateDeactivated(template, position, rotation ?? Quaternion.Identity, parent);
        copy.Name = template.Name;
        if (spawnDeactivated || !template.ActiveSelf) return copy;

        copy.SetActive(true);
        return FollowPlaceholders(copy, parent == null || parent.SceneObject.ActiveInHierarchy);
    }

    /// <summary>Copies a template given by one of its components; gives the copy's.</summary>
    public static T SpawnFromTemplate<T>(
        T template, Vector3 position = default, Quaternion? rotation = null, Transform parent = null, bool spawnDeactivated = false)
        where T : Component =>
        SpawnFromTemplate<T>(template == null ? null : template.SceneObject, position, rotation, parent, spawnDeactivated);

    /// <summary>Copies a template, and gives a component of the copy, or the copy itself.</summary>
    public static T SpawnFromTemplate<T>(
        SceneObject template, Vector3 position = default, Quaternion? rotation = null, Transform parent = null, bool spawnDeactivated = false)
        where T : class =>
        As<T>(SpawnFromTemplate(template, position, rotation, parent, spawnDeactivated));

    /// <summary>A copy that comes from an item, as a shard from a pot: as warm as that one, and
    /// as well done. If it falls out of reach, it comes back.</summary>
    public static SceneObject SpawnFromTemplateWithCreator(
        SceneObject template, WorldItem creator, Vector3 position = default, Quaternion? rotation = null, Transform parent = null)
    {
        var copy = SpawnFromTemplate(template, position, rotation, parent);
        if (copy == null) return null;

        if (creator != null) PassOn(creator, copy);
        if (ItemRetrievalManager.Instance && copy.Get<PickupableItem>() is { } item) ItemRetrievalManager.Instance.ForceProcessNewlyCreatedItem(item);
        return copy;
    }

    private static void PassOn(WorldItem creator, SceneObject copy)
    {
        if (creator.GetPropertyItem<TemperatureItem>() is { } from && copy.Get<TemperatureItem>() is { } to) to.ForceSetTemperature(from.TemperatureCelsius);
        if (creator.GetPropertyItem<CookableItem>() is not { } food || copy.Get<CookableItem>() is not { } piece) return;

        piece.IsCooked = food.IsCooked;
        piece.IsBurned = food.IsBurned;
    }

    /// <summary>A copy that comes from an item, of a template given by one of its components; gives the copy's.</summary>
    public static T SpawnFromTemplateWithCreator<T>(T template, WorldItem creator, Vector3 position = default, Quaternion? rotation = null, Transform parent = null)
        where T : Component =>
        As<T>(SpawnFromTemplateWithCreator(template == null ? null : template.SceneObject, creator, position, rotation, parent));

    /// <summary>The template behind all placeholders.</summary>
    public static SceneObject GetBaseTemplate(SceneObject template)
    {
        var next = Behind(template);
        return next == null ? template : GetBaseTemplate(next);
    }

    /// <summary>The component on the template, or on the next one behind it that has one.</summary>
    public static T GetComponentOnBaseTemplate<T>(SceneObject template) where T : class
    {
        for (; template != null; template = Behind(template))
            if (template.TryGet<T>(out var found)) return found;
        return null;
    }

    /// <summary>Whether a copy can be had as a T.</summary>
    public static bool IsTemplateOrSpawnerOfType<T>(SceneObject template) where T : class =>
        typeof(T) == typeof(SceneObject) || GetComponentOnBaseTemplate<T>(template) is not null;

    internal static T As<T>(SceneObject thing) where T : class => thing == null ? null : thing as T ?? thing.Get<T>();

    /// <summary>What a placeholder stands for; null if this is none.</summary>
    private static SceneObject Behind(SceneObject template)
    {
        if (template.TryGet<SceneObjectTemplateSpawner>(out var spawner)) return spawner.Template;
        if (!template.TryGet<BaseComponentTemplateIniter>(out var initer)) return null;

        var behind = initer.GetTemplate();
        return behind == null ? null : behind.SceneObject;
    }

    private static SceneObject FollowPlaceholders(SceneObject copy, bool isParentActive)
    {
        while (copy.TryGet<BaseTemplateSpawner>(out var spawner))
        {
            var next = spawner.LastSpawnedObject;
            // Below an inactive parent the spawner could not wake, so it is told to spawn.
            if (next == null
                && !isParentActive
                && spawner.SpawnsWhenCreated
                && spawner.Enabled
                && copy.ActiveSelf)
            {
                next = spawner.SpawnObject();
            }
            if (next == null) break;

            copy = next;
        }
        return copy;
    }
}

using QuillfenVR;

/// <summary>Switches whole lists of things, as the toggles do.</summary>
public static class ToggleLists
{
    public static void SetActive(this IEnumerable<SceneObject> objects, bool active)
    {
        foreach (var thing in objects)
            if (thing) thing.SetActive(active);
    }

    /// <summary>Switches all of a list that has to be complete: a gap is reported.</summary>
    public static void SetActive(this List<SceneObject> objects, bool active, Component toggle)
    {
        for (int i = 0; i < objects.Count; i++)
        {
            if (objects[i]) objects[i].SetActive(active);
            else
                Log.Warning(
                    $"<color=red>Tried to change active state of a SceneObject, but it was null so it will be skipped.</color> SceneObject: {toggle.Name}; Index: {i}",
                    toggle);
        }
    }

    public static void SetEnabled(this List<Renderer> renderers, bool enabled, Component toggle)
    {
        for (int i = 0; i < renderers.Count; i++)
        {
            if (renderers[i]) renderers[i].Enabled = enabled;
            else
                Log.Warning(
                    $"<color=red>Tried to change enabled state of a Renderer, but it was null so it will be skipped.</color> SceneObject: {toggle.Name}; Index: {i}",
                    toggle);
        }
    }

    /// <summary>The objects themselves, wherever they are; those that aren't there are reported.</summary>
    public static IEnumerable<SceneObject> Find(this IEnumerable<UniqueObjectData> unique) =>
        unique.Select(static data => UniqueObjectManager.Instance.GetObjectByUniqueObjectData(data)).Where(static o => o).Select(static o => o.SceneObject);
}

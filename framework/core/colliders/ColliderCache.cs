namespace QuillfenVR;

/// <summary>All colliders of an item, ready to be walked.</summary>
public class ColliderCache : Component
{
    [Authored] private List<Collider> colliders = [];

    public List<Collider> Colliders => colliders;

    public void RefreshList()
    {
        colliders.Clear();
        SceneObject.AllBelow(colliders, includeInactive: true);
    }

    /// <summary>Drops what was destroyed, adds and reports what is missing. Returns how many were.</summary>
    public int DoSlowRefresh()
    {
        colliders.RemoveAll(static c => c == null);
        int added = 0;
        foreach (var collider in AllBelow<Collider>(includeInactive: true))
        {
            if (colliders.Contains(collider)) continue;

            colliders.Add(collider);
            added++;
            Log.Info($"ColliderCache '{Name}' added '{collider.Name}'", collider.SceneObject);
        }
        return added;
    }
}

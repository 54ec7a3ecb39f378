/*
 * Caches the pointer of a collider under the collider's instance ID, so that a search need not be
 * repeated. A caller asks whether the ID is known, reads the answer if it is, and otherwise stores
 * its own result.
 */
namespace QuillfenVR;

/// <summary>Remembers which pointer a collider carries, also when it carries none, until a scene is unloaded.</summary>
public class QuickLookupManager : SingletonBehaviour<QuickLookupManager>
{
    private readonly Dictionary<int, InteractableColliderPointer> cachedColliderPointerReferences = [];

    public bool HasPointerKeyForColliderInstanceID(int id) => cachedColliderPointerReferences.ContainsKey(id);
    /// <summary>
    /// Throws for an ID that was never stored; null means the collider is known to have no pointer.
    /// </summary>
    public InteractableColliderPointer GetPointerFromColliderInstanceID(int id) => cachedColliderPointerReferences[id];

    public void SetPointerForColliderInstanceID(InteractableColliderPointer pointer, int colliderID)
    {
        if (cachedColliderPointerReferences.TryGetValue(colliderID, out var cached))
        {
            Log.Error($"Somehow a collider id ({colliderID}) was assigned a pointer twice", this);
            if (cached != pointer) Log.Error("..AND it was to a different pointer!", this);
        }
        // The newer pointer wins, even after the errors above.
        cachedColliderPointerReferences[colliderID] = pointer;
    }

    public void ClearQuickLookups() => cachedColliderPointerReferences.Clear();

    protected override void OnEnabled() => World.Current.Scenes.OnUnloaded += Clear;
    protected override void OnDisabled() => World.Current.Scenes.OnUnloaded -= Clear;

    /// <summary>
    /// Empties the entries of scenes still loaded too.
    /// </summary>
    private void Clear(Scene unloaded) => ClearQuickLookups();
}

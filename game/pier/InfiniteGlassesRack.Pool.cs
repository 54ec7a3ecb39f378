/*
 * Swaps the glasses on a face of the rack and keeps spare copies, so that a set can usually hang
 * without spawning. SetGlasses takes the old set down, hangs the new one from the pool and raises
 * a flag around each half; GlassesDetached and GlassesAttached, called back by the rack's attach
 * item, read those flags to tell the rack's own work from a guest's hand. KeepPoolFull runs beside
 * them and replaces what was taken. Hiding has its own state: the hidden details are remembered
 * until ShowHiddenGlasses brings them back.
 */
using System.Collections;
using QuillfenVR;

// The copies: one of each template hangs on the rack or waits in the dark. What a guest takes is replaced.
public partial class InfiniteGlassesRack
{
    /// <summary>
    /// From template to the copy that is used next, and from copy back to template. A copy that a
    /// guest takes leaves only the first, so it is still recognised when it is hung back.
    /// </summary>
    private readonly Dictionary<AttachItem, AttachItem> prefabToPooledInstance = [], pooledInstanceToPrefab = [];
    private readonly List<AttachItem> instancesToRemove = [];
    private readonly List<LODController> hiddenAttachPointLODs = [];
    private AttachPoint[] hiddenLODsAttachPoints;
    private bool wasAttachedInternally, wasDetachedInternally;

    private AttachItem Hanger => worldItem.Get<AttachItem>();

    // ---- what hangs there ----
    private void SetGlasses(AttachPoint[] points, int index)
    {
        // Hidden details belong to the glasses about to come down, so they are shown first;
        // otherwise a copy would go into the pool hidden and come back that way.
        bool wasHidden = hiddenLODsAttachPoints == points;
        if (wasHidden) ShowHiddenGlasses();

        wasDetachedInternally = true;
        foreach (var point in points) point.ForceDetachChildren(playEffects: false);
        wasDetachedInternally = false;

        var set = SetAt(index).glassesPrefabs;
        wasAttachedInternally = true;
        // The last set may be short: ten templates make sets of 4, 4 and 2, and then two of four
        // points stay empty.
        for (int i = 0; i < Math.Min(set.Length, points.Length); i++)
        {
            var glasses = FindCopy(set[i]) is { } copy ? copy : MakeCopy(set[i]);
            glasses.SceneObject.SetActive(true);
            glasses.ForceAttachTo(points[i], playEffects: false, mute: true);
        }
        wasAttachedInternally = false;
        ForgetDestroyedCopies();
        if (wasHidden) HideFarGlasses();
    }

    private void GlassesAttached(AttachItem rack, Attachment attachment)
    {
        var glasses = attachment.ChildItem;
        if (!pooledInstanceToPrefab.TryGetValue(glasses, out var prefab)) return;

        var pooled = FindCopy(prefab);
        // A pair that a guest hangs back becomes the pool's copy only while there is no other, as
        // when it returns before KeepPoolFull has made the next.
        if (!wasAttachedInternally && pooled != null) return;

        if (pooled != null && pooled != glasses && !pooled.SceneObject.ActiveSelf) Destroy(pooled.SceneObject);
        prefabToPooledInstance[prefab] = glasses;
    }

    private void GlassesDetached(AttachItem rack, Attachment attachment)
    {
        var glasses = attachment.ChildItem;
        bool isKnown = pooledInstanceToPrefab.TryGetValue(glasses, out var prefab);
        if (!wasDetachedInternally)
        {
            // Forgetting the copy here is what makes KeepPoolFull spawn another.
            if (isKnown) prefabToPooledInstance.Remove(prefab);
        }
        else if (!isKnown) Destroy(glasses.SceneObject);
        else
        {
            prefabToPooledInstance[prefab] = glasses;
            glasses.SceneObject.SetActive(false);
        }
    }

    // ---- copies ----
    private AttachItem FindCopy(AttachItem prefab) => prefabToPooledInstance.TryGetValue(prefab, out var copy) && copy ? copy : null;

    private AttachItem MakeCopy(AttachItem prefab)
    {
        var copy = SpawnUtils.SpawnFromTemplate<AttachItem>(prefab.SceneObject, Transform.Position, Transform.Rotation, Transform, spawnDeactivated: true);
        prefabToPooledInstance[prefab] = copy;
        pooledInstanceToPrefab[copy] = prefab;
        return copy;
    }

    /// <summary>At most one in a frame.</summary>
    private IEnumerator KeepPoolFull()
    {
        while (true)
        {
            foreach (var prefab in glassesPrefabs)
            {
                if (FindCopy(prefab) != null) continue;

                MakeCopy(prefab);
                yield return null;
            }
            // With a full pool nothing above yields, and without this the loop would never give
            // the frame back.
            yield return null;
        }
    }

    private void ForgetDestroyedCopies()
    {
        // A key cannot be a null reference, so this finds copies that were destroyed. They are
        // gathered first so that the map does not change while it is walked.
        foreach (var copy in pooledInstanceToPrefab.Keys)
            if (copy == null) instancesToRemove.Add(copy);
        foreach (var copy in instancesToRemove) pooledInstanceToPrefab.Remove(copy);
        instancesToRemove.Clear();
    }

    /// <summary>Those in the dark would stay there for ever.</summary>
    private void DropPool()
    {
        // Copies on the rack are active and stay. Once both maps are empty they are unknown, so
        // GlassesDetached destroys them when the rack next takes them down.
        foreach (var copy in prefabToPooledInstance.Values)
            if (copy && !copy.SceneObject.ActiveSelf) Destroy(copy.SceneObject);
        prefabToPooledInstance.Clear();
        pooledInstanceToPrefab.Clear();
    }

    // ---- what nobody sees ----

    /// <summary>The face that looks away from where the guest is now.</summary>
    private void HideFarGlasses()
    {
        var front = frontAttachPoints[0].Transform;
        var head = Rig.HMDCamera.Transform.Position;
        // Negative when the guest is behind the front face: 2 metres straight behind gives -2, and
        // the front is hidden. At exactly 0 it is the back.
        var points = Vector3.Dot(front.Forward, head - front.Position) < 0f ? frontAttachPoints : backAttachPoints;
        foreach (var point in points)
        {
            if (point.FirstAttachedItem is not { } glasses) continue;

            int before = hiddenAttachPointLODs.Count;
            hiddenAttachPointLODs.AddRange(glasses.AllBelow<LODController>());
            if (hiddenAttachPointLODs.Count == before) Log.Error($"Glasses {glasses.Name} does not have an LODController!", glasses);
        }
        foreach (var detail in hiddenAttachPointLODs) detail.SetHidden(true);
        if (hiddenAttachPointLODs.Count > 0) hiddenLODsAttachPoints = points;
    }

    private void ShowHiddenGlasses()
    {
        foreach (var detail in hiddenAttachPointLODs)
            if (detail) detail.SetHidden(false);
        hiddenAttachPointLODs.Clear();
        hiddenLODsAttachPoints = null;
    }
}

/*
 * Chooses how far-off and near versions of a source end up in the copy. Without copyLOD,
 * BeginDetail holds the source at its high level while CopyFrom copies its renderers, and
 * EndDetail lets go again. With copyLOD both levels are copied: KeepDetail sorts the copies into
 * two lists, and SwitchDetail gives them a controller of their own once all sources are done.
 */
namespace QuillfenVR;

// Things that are far away show less of themselves. Their copy is near, and shows all; or it has both levels, too.
public partial class Replica
{
    [Authored] private bool copyLOD;

    private readonly List<Renderer> highDetail = [], lowDetail = [], highCopies = [], lowCopies = [];
    private float distanceOverrideLOD = 4f;
    private LODController lodController;

    private LODController[] BeginDetail(Transform source)
    {
        // Without copyLOD, controllers that are overridden already are passed over, so that
        // EndDetail clears no override but those set here.
        var levels = Array.FindAll(source.AllBelow<LODController>(), l => copyLOD || !l.LevelOverridden);
        foreach (var level in levels)
        {
            if (!copyLOD)
            {
                level.OverrideLOD(useHigh: true);
                continue;
            }
            highDetail.AddRange(level.HighDetailRenderers);
            lowDetail.AddRange(level.LowDetailRenderers);
            if (level.OverrideDistance) distanceOverrideLOD = MathF.Max(distanceOverrideLOD, level.ToggleDistance);
        }
        return levels;
    }

    private void EndDetail(LODController[] levels)
    {
        if (copyLOD) return;

        foreach (var level in levels) level.ClearLODOverride();
    }

    /// <summary>
    /// IsWanted asks this so that the level switched off at the moment is copied too.
    /// </summary>
    private bool IsDetail(Renderer renderer) => highDetail.Contains(renderer) || lowDetail.Contains(renderer);

    private void KeepDetail(Renderer original, Renderer copy)
    {
        if (highDetail.Contains(original)) highCopies.Add(copy);
        if (lowDetail.Contains(original)) lowCopies.Add(copy);
    }

    private void SwitchDetail()
    {
        if (highCopies.Count + lowCopies.Count == 0) return;

        lodController = Add<LODController>();
        lodController.InitializeFromScript([.. highCopies], [.. lowCopies], distanceOverrideLOD);
    }

    private void ForgetDetail()
    {
        Destroy(lodController);
        lodController = null;
        foreach (var list in (List<Renderer>[])[highDetail, lowDetail, highCopies, lowCopies]) list.Clear();
    }
}

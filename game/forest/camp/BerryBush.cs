/*
 * Keeps the bush stocked: enabling it tops the berries up to the minimum, and from then on each
 * detached berry starts one refill at another free point.
 */
using QuillfenVR;

/// <summary>Always has a few berries: where one is picked, another grows elsewhere.</summary>
public class BerryBush : Component, IStocksItself
{
    [Authored] private List<AttachPoint> berrySpawnAttachPoints = [];
    [Authored] private int minNumBerries = 4;

    protected override void OnEnabled()
    {
        foreach (var point in berrySpawnAttachPoints) point.OnDetached += SpawnPoint_OnDetached;
        // With one berry hanging and a minimum of 4, this calls Grow three times; count rises even
        // if no point is free, so the loop still ends.
        for (int count = berrySpawnAttachPoints.Count(static p => p.HasChildren); count < minNumBerries; count++) Grow(except: null, immediate: true);
    }

    protected override void OnDisabled()
    {
        foreach (var point in berrySpawnAttachPoints) point.OnDetached -= SpawnPoint_OnDetached;
    }

    private void SpawnPoint_OnDetached(AttachPoint point, Attachment attachment) => Grow(except: point, immediate: false);

    private void Grow(AttachPoint except, bool immediate)
    {
        // Leaves out the point just picked and those still refilling; if none remain, nothing
        // grows.
        var free = berrySpawnAttachPoints.FindAll(p => p != except && p is { HasChildren: false, IsRefilling: false });
        if (free.Count > 0) MathUtils.Random(free).ForceRefill(immediate, playAudio: true);
    }
}

/*
 * Makes a stem bear a given flower by having its attach point refill itself from that one
 * template. The point is looked up once, below the stem if none was set, and Init does nothing
 * without it.
 */
using QuillfenVR;

/// <summary>A stem on which the next flower grows when one is picked.</summary>
public class FlowerStemController : Component
{
    [Authored] private AttachPoint flowerAttachPoint;

    protected override void OnCreated() => HasPoint();

    public AttachPoint GetFlowerAttachPoint() =>
        flowerAttachPoint != null ? flowerAttachPoint : flowerAttachPoint = GetBelow<AttachPoint>(includeInactive: true);

    public void Init(AttachItem flower)
    {
        if (!HasPoint()) return;

        var point = GetFlowerAttachPoint();
        // Emptied first, so that no flower but the given one can grow here.
        point.ChildPrefabs.Clear();
        point.ChildPrefabs.Add(flower.SceneObject);
        point.RefillIfEmpty(immediate: true, playAudio: true);
        if (point.MinChildCount == 0) point.MinChildCount = 1;
    }

    private bool HasPoint()
    {
        if (GetFlowerAttachPoint() != null) return true;

        Log.Warning("No attach point found for flower to attach to.", this);
        return false;
    }
}

/*
 * Turns each hit on the lava into a new stone or the growth of one already there. Cold items come
 * in through the trigger and water through the impact zone; both end in AddStoneAtPoint, which
 * decides by distance. Listeners hear only of new stones, not of growth.
 */
using QuillfenVR;

/// <summary>Hot as it is, it turns to stone where water or something cold lands.</summary>
public class LavaSurface : Component
{
    /// <summary>Metres; a hit nearer to a stone lets that one grow.</summary>
    public const float LAVA_STONE_MAX_RADIUS = 0.6f;

    [Authored] private LavaStone lavaStone;
    [Authored] private BoxCollider trigger;

    /// <summary>What is cold enough.</summary>
    [Authored] private List<WorldItemData> validItemDatas = [];
    [Authored] private ParticleImpactZone water;

    private readonly List<LavaStone> lavaStones = [];

    /// <summary>There is a new one.</summary>
    public event Action<LavaStone> OnLavaStoneAdded = delegate { };

    public IReadOnlyList<LavaStone> LavaStones => lavaStones;

    protected override void OnEnabled() => water.OnAnyParticleAppliedUpdate += WaterArrived;
    protected override void OnDisabled() => water.OnAnyParticleAppliedUpdate -= WaterArrived;

    protected override void OnTriggerEntered(Collider other)
    {
        if (other.GetAbove<WorldItem>() is { } item && validItemDatas.Contains(item.Data)) AddStoneAtPoint(trigger.ClosestPoint(other.Transform.Position));
    }

    private void WaterArrived(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams drops) => AddStoneAtPoint(drops.pos);

    public void AddStoneAtPoint(Vector3 hitPoint)
    {
        LavaStone nearest = null;
        // Starting at the limit makes the search find only stones whose centre is nearer than 0.6;
        // at exactly 0.6 a new one is made.
        float least = LAVA_STONE_MAX_RADIUS;
        foreach (var stone in lavaStones)
        {
            float distance = Vector3.Distance(stone.Transform.Position, hitPoint);
            if (distance < least) (nearest, least) = (stone, distance);
        }
        if (nearest != null)
        {
            // A stone at its full size still takes the hit, so nothing new appears beside it.
            nearest.TryAddToSize();
            return;
        }
        var added = lavaStone.Copy(hitPoint, Quaternion.Identity, Transform);
        // Listed before the event, so that listeners already find it in LavaStones.
        lavaStones.Add(added);
        OnLavaStoneAdded(added);
    }
}

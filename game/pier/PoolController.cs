/*
 * Reacts to bodies that enter or leave the water and to items that enter the collection zone. A
 * body with a world item is reported as a world event, and a bath bomb also adds a ripple: one
 * entry in two parallel arrays, of which the first bombHitNum are live. AddRipple starts
 * SpreadRipples unless it is running already, and that routine grows the ripples, drops finished
 * ones and sends the arrays to the shader until none is left. LimitItems works apart from this and
 * removes an item when too many are inside.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A swimming pool. It tells what is thrown in and fished out, spreads the colours of bath bombs, and is never too full for a slow machine.</summary>
public class PoolController : Component
{
    private const int MostRipples = 10;
    private static readonly PropertyName Hits = "_BombHits", Colors = "_BombColors", HitNum = "_BombHitNum";

    [Authored] private BuoyancyFluidArea fluidArea;

    // Only machines slower than this one count what floats in it.
    [Authored] private PickupableItemCollectionZone pickupableCollectionZone;
    [Authored] private PerformanceLevel itemLimitPerformanceThreshold;
    [Authored] private int itemCountLimit = 15, fishCountLimit = 5;

    /// <summary>The water's. Its shader draws the ripples.</summary>
    [Authored] private MeshRenderer poolRenderer;

    // Metres, and metres a second.
    [Authored] private float bombSpreadSpeed = 4f, maxBombSpread = 25f;

    // Of each ripple where it began, how far it has come (w), and its colour; the first ones live.
    private readonly Vector4[] bombHits = new Vector4[MostRipples], bombColors = new Vector4[MostRipples];
    private readonly PropertyBlock propertyBlock = new();
    private int bombHitNum;
    private Routine bombEffectsRoutine;

    public int BombHitNum => bombHitNum;

    // ---- life ----
    protected override void OnEnabled()
    {
        fluidArea.OnBodyEntered += BodyEntered;
        fluidArea.OnBodyExited += BodyExited;
        // An itemCountLimit of 0 or less switches off the fish limit too, since LimitItems is then
        // not subscribed.
        if (itemCountLimit > 0 && FenPlatformManager.GetPerformanceLevel() < itemLimitPerformanceThreshold)
            pickupableCollectionZone.OnPropertyItemEntered += LimitItems;
    }

    protected override void OnDisabled()
    {
        fluidArea.OnBodyEntered -= BodyEntered;
        fluidArea.OnBodyExited -= BodyExited;
        // Does nothing when LimitItems was not added.
        pickupableCollectionZone.OnPropertyItemEntered -= LimitItems;
    }

    // ---- what falls in ----
    private void BodyEntered(BuoyancyFluidArea area, BuoyancyBodyController body)
    {
        // While ten ripples live, another bomb gets none, which keeps AddRipple inside the arrays.
        // The bomb is still reported.
        if (bombHitNum < MostRipples && body.TryGet(out BathBombController bomb)) AddRipple(bomb);
        Report(body, WorldEvents.ADDED_TO, WorldEvents.MISC_ITEM_ADDED);
    }

    private void BodyExited(BuoyancyFluidArea area, BuoyancyBodyController body) => Report(body, WorldEvents.REMOVED_FROM, WorldEvents.MISC_ITEM_REMOVED);

    private void Report(BuoyancyBodyController body, string verb, string verbOfPool)
    {
        if (!WorldEventsManager.Instance || body.WorldItem == null) return;

        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(body.WorldItem.Data, fluidArea.WorldItem.Data, verb);
        fluidArea.WorldItem.Report(verbOfPool);
    }

    // ---- colours ----
    private void AddRipple(BathBombController bomb)
    {
        var (place, color) = (bomb.Transform.Position, bomb.ParticleColor);
        bombHits[bombHitNum] = new(place.x, place.y, place.z, 0f);
        // The count rises before the routine starts, because its loop ends at once on zero.
        bombColors[bombHitNum++] = new(color.r, color.g, color.b, color.a);
        bombEffectsRoutine ??= Start(SpreadRipples());
    }

    private IEnumerator SpreadRipples()
    {
        try
        {
            while (bombHitNum > 0)
            {
                for (int i = 0; i < bombHitNum; i++)
                {
                    // At 4 metres a second a ripple reaches 25 metres after 6.25 seconds. New ones
                    // are appended at 0 and all grow alike, so the first entry is the first to
                    // finish.
                    bombHits[i].w += Time.Delta * bombSpreadSpeed;
                    if (bombHits[i].w < maxBombSpread) continue;

                    RemoveRipple(i);
                    break;
                }
                ShowRipples();
                yield return null;
            }
        }
        finally
        {
            (bombHitNum, bombEffectsRoutine) = (0, null);
            // The count is 0 here, so the shader is told that no ripple is left, provided the
            // renderer still exists.
            if (poolRenderer) ShowRipples();
        }
    }

    private void RemoveRipple(int index)
    {
        bombHitNum--;
        // The count is already lowered: removing index 1 of 4 ripples leaves 3, and 3 - 1 = 2
        // entries move down. The old last entry stays in the array, beyond the count.
        Array.Copy(bombHits, index + 1, bombHits, index, bombHitNum - index);
        Array.Copy(bombColors, index + 1, bombColors, index, bombHitNum - index);
    }

    private void ShowRipples()
    {
        propertyBlock.SetVectorArray(Hits, bombHits);
        propertyBlock.SetVectorArray(Colors, bombColors);
        propertyBlock.SetInt(HitNum, bombHitNum);
        poolRenderer.SetPropertyBlock(propertyBlock);
    }

    // ---- limits ----
    private void LimitItems(PickupableItem entered)
    {
        var inside = pickupableCollectionZone.CollectionList;
        bool isFish = IsFish(entered);
        // For a fish the total comes first: with five things or fewer inside there cannot be more
        // than five fish, so counting them is spared. Anything else is measured against all that
        // floats, fish included.
        if (inside.Count <= (isFish ? fishCountLimit : itemCountLimit) || (isFish && inside.Count(IsFish) <= fishCountLimit)) return;

        // Like makes room for like: a fish costs a fish, another item costs another item, and it
        // is the first such in the list that goes.
        if (inside.Find(i => IsFish(i) == isFish) is { } oldest) ItemRetrievalManager.Instance.DestroyItemUsingCleanupEffects(oldest.WorldItem);
    }

    private static bool IsFish(PickupableItem item) => item.TryGet(out FishController _);
}

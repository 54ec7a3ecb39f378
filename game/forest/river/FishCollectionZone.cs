/*
 * Counts the fish in a zone, in total and by species, and keeps the result until somebody comes or
 * goes. Entering and leaving only mark the counts as stale; the next question about them walks the
 * collection once and answers from the stored numbers after that.
 */
using QuillfenVR;

/// <summary>Knows how many fish of which species are in it.</summary>
public class FishCollectionZone : GenericPropertyItemCollectionZone<FishController>
{
    /// <summary>
    /// Indexed by the enum's number, so the species must be numbered from 0 without gaps.
    /// </summary>
    private readonly int[] countBySpecies = new int[Enum.GetValues<FishController.FishSpecies>().Length];
    private int totalCount;
    private bool areCountsDirty = true;

    public int TotalCount
    {
        get
        {
            UpdateCounts();
            return totalCount;
        }
    }

    public int GetCountOfSpecies(FishController.FishSpecies species)
    {
        UpdateCounts();
        return countBySpecies[(int)species];
    }

    public void UpdateCounts()
    {
        if (!areCountsDirty) return;

        areCountsDirty = false;
        Array.Clear(countBySpecies);
        totalCount = 0;
        foreach (var fish in CollectionList)
        {
            if (fish == null) continue;

            countBySpecies[(int)fish.Species]++;
            totalCount++;
        }
    }

    protected override void PropertyItemEnteredEvents(FishController fish)
    {
        // Marked before the base call, so whatever that call sets off gets a new count if it asks
        // for one.
        areCountsDirty = true;
        base.PropertyItemEnteredEvents(fish);
    }

    protected override void PropertyItemExitedEvents(FishController fish)
    {
        areCountsDirty = true;
        base.PropertyItemExitedEvents(fish);
    }
}

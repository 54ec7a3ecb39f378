/// <summary>Shows what fish there are in a zone.</summary>
public abstract class FishZoneWatcher : Component
{
    [Authored] private FishCollectionZone fishZone;

    protected override void OnEnabled()
    {
        fishZone.OnPropertyItemEntered += FishCameOrWent;
        fishZone.OnPropertyItemExited += FishCameOrWent;
        // Fish may have come or gone while nobody listened here, so the display is brought up to
        // date at once.
        Show(fishZone);
    }

    protected override void OnDisabled()
    {
        fishZone.OnPropertyItemEntered -= FishCameOrWent;
        fishZone.OnPropertyItemExited -= FishCameOrWent;
    }

    private void FishCameOrWent(FishController fish) => Show(fishZone);

    /// <summary>
    /// Gets the zone again after each change, so it has to draw the whole state, not one
    /// difference.
    /// </summary>
    protected abstract void Show(FishCollectionZone fishZone);
}

using System.Collections;
using QuillfenVR;

/// <summary>Tells brains when somebody feels what the bear on it feels like, and when its posters are all torn down.</summary>
public class BearSignBoard : Component
{
    private const float SecondsUntilBrainListens = 0.5f;

    [Authored] private BaseCollectionZone[] collectionZones = [];
    [Authored] private WorldItemData handData;
    [Authored] private WorldItem worldItem;
    [Authored] private List<BreakableItem> posterBreakables = [];

    protected override void OnEnabled()
    {
        foreach (var zone in collectionZones) if (zone != null) zone.OnItemEnterTrigger += Zone_OnItemEnterTrigger;
        foreach (var poster in posterBreakables) if (poster != null) poster.OnBreak += Poster_OnBreak;
        Start(TellBrainThatBeginsAnew());
    }

    /// <summary>Whoever tore the last one down and left at once has had no thanks yet.</summary>
    private IEnumerator TellBrainThatBeginsAnew()
    {
        yield return Wait.Seconds(SecondsUntilBrainListens);
        if (posterBreakables.Count == 0) worldItem.Report(WorldEvents.DEACTIVATED);
    }

    protected override void OnDisabled()
    {
        foreach (var zone in collectionZones) if (zone != null) zone.OnItemEnterTrigger -= Zone_OnItemEnterTrigger;
        foreach (var poster in posterBreakables) if (poster != null) poster.OnBreak -= Poster_OnBreak;
    }

    // Only the first touch counts, whoever it was.
    private void Zone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        zone.OnItemEnterTrigger -= Zone_OnItemEnterTrigger;
        if (item.TryGet(out BodyPartItem part) && part.Kind == handData) worldItem.Report(WorldEvents.ACTIVATED);
    }

    private void Poster_OnBreak(BreakableItem poster)
    {
        poster.OnBreak -= Poster_OnBreak;
        posterBreakables.Remove(poster);
        if (posterBreakables.Count == 0) worldItem.Report(WorldEvents.DEACTIVATED);
    }
}

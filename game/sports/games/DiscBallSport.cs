/*
 * Launches discs to the guest and adds the points of the scoring area that a disc enters.
 * OnEnabled maps each area's trigger to its area, and Scored uses that map to find the points.
 * Begin launches two discs; after that, the exit events of validDiscArea launch another when fewer
 * than two are left on the guest's side.
 */
using QuillfenVR;

/// <summary>Disks come out of a launcher, and count for where they land.</summary>
public class DiscBallSport : SportController
{
    private const float BetweenDisks = 0.5f; // seconds
    private const int FewestDisks = 2;

    [Authored] private ScoringArea[] scoringAreas = [];
    [Authored] private BaseCollectionZone validDiscArea;
    [Authored] private WorldItemData DiscData;
    [Authored] private SceneObjectTemplateSpawner discTossSpawner;
    [Authored] private Transform discTossDirection;
    [Authored] private float tossForce = 3.5f; // m/s

    private readonly Dictionary<BaseCollectionZone, ScoringArea> scoringDictionary = [];

    /// <summary>Those on the guest's side.</summary>
    private readonly List<PhysicsItem> discList = [];

    protected override void OnEnabled()
    {
        discList.Clear();
        scoringDictionary.Clear();
        validDiscArea.OnItemEnterTrigger += DiscInZone;
        validDiscArea.OnItemExitTrigger += DiscNotInArea;
        foreach (var area in scoringAreas)
        {
            // Each area needs a trigger of its own: for a shared one the map keeps the last area,
            // and Scored would be attached twice.
            scoringDictionary[area.trigger] = area;
            area.trigger.OnItemEnterTrigger += Scored;
        }
    }

    protected override void OnDisabled()
    {
        validDiscArea.OnItemEnterTrigger -= DiscInZone;
        validDiscArea.OnItemExitTrigger -= DiscNotInArea;
        foreach (var area in scoringAreas) area.trigger.OnItemEnterTrigger -= Scored;
        TimeManager.CancelInvoke(SpawnDisc);
        RemoveBalls();
    }

    protected override void Begin()
    {
        SpawnDisc();
        TimeManager.Invoke(SpawnDisc, BetweenDisks);
    }

    /// <summary>
    /// The spawner makes the disc, but a separate transform gives the direction, so the two can be
    /// turned independently.
    /// </summary>
    private void SpawnDisc() => MakeBall(discTossSpawner).PrimaryRigidbody.Velocity = discTossDirection.Forward * tossForce;

    private void Scored(PhysicsItem item, BaseCollectionZone zone)
    {
        // An area worth 3 takes a score of 4 to 7.
        if (item.WorldItem.Data == DiscData) SetScore(Score + scoringDictionary[zone].numberOfPoints);
    }

    private void DiscInZone(PhysicsItem item, BaseCollectionZone zone)
    {
        if (GameRunning && item.WorldItem.Data == DiscData) discList.Add(item);
    }

    private void DiscNotInArea(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!GameRunning || item.WorldItem.Data != DiscData) return;

        // Counted after the removal: when one of two discs leaves, one is left and a new one is
        // launched.
        if (!discList.Remove(item)) Log.Error("Tried to remove a disc that was never added! Something went terribly wrong.", this);
        else if (discList.Count < FewestDisks) SpawnDisc();
    }

    protected override void CleanUp(bool isCancelled)
    {
        // Keeps the delayed second disc from coming out after a very short game.
        TimeManager.CancelInvoke(SpawnDisc);
        RemoveBallsLater();
    }
}

using QuillfenVR;

/// <summary>A long table to slide pucks over. What lies in its fields counts, as long as it lies there.</summary>
public class ShuffleTable : Component
{
    private const int PucksPerColor = 8;

    /// <summary>Who plays for fun may take pucks for ever; the first ones make room.</summary>
    private const int MostPucks = 24;
    private const float SecondsToComeBack = 0.2f;

    /// <summary>Pulled down, it clears the table, and comes back.</summary>
    [Authored] private GrabbableSlider resetSlider;

    /// <summary>Hands out one puck after the other.</summary>
    [Authored] private AttachPoint shufflePuckAttachPoint;
    [Authored] private ShufflePuckScoreZone[] scoreZones = [];
    [Authored] private WorldItemData redData, blueData;

    private readonly List<AttachItem> spawnedShufflePucks = [];
    private SceneObject[] puckTemplates;

    public int RedScore { get; private set; }
    public int BlueScore { get; private set; }
    public int RedRemaining { get; private set; } = PucksPerColor;
    public int BlueRemaining { get; private set; } = PucksPerColor;

    protected override void OnEnabled()
    {
        puckTemplates ??= [.. shufflePuckAttachPoint.ChildPrefabs];
        shufflePuckAttachPoint.OnChildDetached += AttachPoint_OnChildDetached;
        resetSlider.OnLowerLocked += Slider_OnLowerLocked;
    }

    protected override void OnDisabled()
    {
        shufflePuckAttachPoint.OnChildDetached -= AttachPoint_OnChildDetached;
        resetSlider.OnLowerLocked -= Slider_OnLowerLocked;
    }

    private void Slider_OnLowerLocked(GrabbableSlider slider, bool isInitial)
    {
        if (isInitial) return;

        Reset();
        slider.TweenToNormalizedAxisValue(1f, SecondsToComeBack); // ready for the next game
    }

    public void Reset()
    {
        foreach (var puck in spawnedShufflePucks)
            if (puck && puck != shufflePuckAttachPoint.FirstAttachedItem) Destroy(puck.SceneObject);
        spawnedShufflePucks.Clear();
        RedRemaining = BlueRemaining = PucksPerColor;
        if (puckTemplates is null) return; // nobody has been at this table yet

        shufflePuckAttachPoint.ChildPrefabs.AddRange(puckTemplates.Except(shufflePuckAttachPoint.ChildPrefabs)); // whose turn it is stays
        shufflePuckAttachPoint.RefillIfEmpty(immediate: true, playAudio: true);
    }

    private void AttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        var puck = attachment.ChildItem;
        if (puck.IsBeingDestroyed) return;

        bool isNew = !spawnedShufflePucks.Contains(puck); // else somebody had put it back
        if (isNew) spawnedShufflePucks.Add(puck);
        if (spawnedShufflePucks.Count > MostPucks)
        {
            if (spawnedShufflePucks[0]) Destroy(spawnedShufflePucks[0].SceneObject);
            spawnedShufflePucks.RemoveAt(0);
        }
        puck.Transform.SetParent(Transform);
        if (!ShuffleBoardManager.Play.Value.IsFree)
        {
            if (isNew && puck.WorldItem.Data == redData) RedRemaining--;
            else if (isNew && puck.WorldItem.Data == blueData) BlueRemaining--;
            point.ChildPrefabs.RemoveAll(p => (p.Get<WorldItem>().Data == redData ? RedRemaining : BlueRemaining) == 0);
        }
        if (point.ChildPrefabs.Count > 0) point.Refill(immediate: false, playAudio: true);
    }

    protected override void OnFrame()
    {
        RedScore = BlueScore = 0;
        foreach (var zone in scoreZones)
        {
            foreach (var item in zone.CollectionZone.CollectionList)
            {
                if (item.WorldItem.Data == redData) RedScore += zone.ZoneValue;
                else if (item.WorldItem.Data == blueData) BlueScore += zone.ZoneValue;
            }
        }
    }
}

/// <summary>A field of a <see cref="ShuffleTable"/>.</summary>
public class ShufflePuckScoreZone : Component
{
    [Authored] private int zoneValue = 1;
    [Authored] private PhysicsItemCollectionZone collectionZone;

    public int ZoneValue => zoneValue;
    public PhysicsItemCollectionZone CollectionZone => collectionZone;
}

/*
 * Holds the number of fish in a river at or above a minimum that depends on the hardware. Waking
 * fills the pools, spreads fish along the river once and starts a check that repeats itself and
 * adds one fish at most each time. The numbers come from the collection zones, not from a list
 * kept here, so what the zones don't cover isn't counted. Fish that enter the end zone are parked
 * in the pool of their species or destroyed, and sleeping clears the river and stops the checks.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using FishSpecies = FishController.FishSpecies;

/// <summary>Keeps a river stocked: new fish come in at its start, and those that reach its end come again.</summary>
public class FishControllerSpawner : Component
{
    private const float SecondsUntilFilled = 0.01f, SecondsUntilGone = 0.1f, FreeFrom = 0.5f;

    /// <summary>How many fish there are at least; the first counts for hardware that isn't in the list.</summary>
    [Authored]
    private List<HardwareFishSettings> hardwareFishSettings =
    [
        new(HardwareType.None, 11), new(HardwareType.Quest, 8), new(HardwareType.Pico4, 8),
        new(HardwareType.Moohan, 8), new(HardwareType.ViveXRElite, 8), new(HardwareType.PicoNeo3, 8),
    ];

    /// <summary>Seconds.</summary>
    [Authored] private float timeBetweenChecks = 3f;
    [Authored] private BoxCollider spawnZone;
    [Authored] private SplinePath splinePath;

    /// <summary>Its fish keep to the path wherever the current goes. Else only those of the weakest hardware do.</summary>
    [Authored] private bool followsPath;
    [Authored] private List<FishInfo> fishInfos = [];
    [Authored] private FlowSurface flowSurface;

    /// <summary>Together they cover the river, its end included.</summary>
    [Authored] private List<FishCollectionZone> fishInRiverZones = [];
    [Authored] private FishCollectionZone endOfRiverZone;
    [Authored] private OneShotEffect poof1FX;

    /// <summary>
    /// One pool for each species, made in OnCreated. Two entries of fishInfos with the same species
    /// would make Add throw.
    /// </summary>
    private readonly Dictionary<FishSpecies, RiverPool<FishController>> fishPools = [];
    private int minNumFish;
    /// <summary>
    /// The second is true while a check is pending, so enabling twice doesn't start two chains of
    /// checks.
    /// </summary>
    private bool spawningEnabled, spawnInvokeRegistered;

    private bool FollowsPath => followsPath || FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile;

    protected override void OnCreated()
    {
        // Hardware that isn't listed gets the first entry, so the list must not be empty.
        minNumFish = (hardwareFishSettings.Find(static s => s.Platform == FenPlatformManager.CurrentHardware) ?? hardwareFishSettings[0]).MinNumFish;
        var poolParent = new SceneObject("FishPool", Transform).Transform;
        foreach (var info in fishInfos) fishPools.Add(info.Fish.Species, new RiverPool<FishController>(info.Fish, poolParent));
    }

    protected override void OnEnabled()
    {
        RestockPools();
        // Comes a moment after waking; OnDisabled cancels it in case the place sleeps again before
        // that.
        TimeManager.Invoke(InstantlyFillRiver, SecondsUntilFilled);
        EnableSpawning(true);
        endOfRiverZone.OnPropertyItemEntered += FishEnteredEnd;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
    }

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(InstantlyFillRiver);
        EnableSpawning(false);
        foreach (var pool in fishPools.Values)
            foreach (var fish in pool.FindAfloat()) FishGotToEndOfRiver(fish); // also what is between its zones: nothing swims while nobody looks
        endOfRiverZone.OnPropertyItemEntered -= FishEnteredEnd;
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
    }

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        // Only an arrival in this spawner's own scene refills the pools.
        if (to != null && to.SceneObject.Scene == SceneObject.Scene) RestockPools();
    }

    public void RestockPools()
    {
        foreach (var info in fishInfos) fishPools[info.Fish.Species].Restock(info.PoolSize);
    }

    /// <summary>Off, it also takes away what swims about. What somebody holds stays.</summary>
    public void EnableSpawning(bool spawningOn)
    {
        spawningEnabled = spawningOn;
        if (spawningOn)
        {
            if (!IsActive || spawnInvokeRegistered) return; // asleep, it begins when it wakes

            TimeManager.Invoke(CheckIfNewSpawnNeeded, timeBetweenChecks);
            spawnInvokeRegistered = true;
            return;
        }
        // Goes through a copy of each zone's list, because taking a fish away can change the list
        // itself.
        foreach (var zone in fishInRiverZones)
            foreach (var fish in zone.CollectionList.ToArray())
            {
                if (fish == null || fish.GrabbableItem.IsCurrInHand) continue;

                if (IsActive) OneShotEffectManager.Instance.PlayEffect(poof1FX, fish.Transform.Position, fish.Transform.Rotation);
                FishGotToEndOfRiver(fish);
            }
        TimeManager.CancelInvoke(CheckIfNewSpawnNeeded);
        spawnInvokeRegistered = false;
    }

    // ---- how many there are ----
    public int GetTotalFishInRiver()
    {
        // The river's zones include the end, so its fish are taken off again. With 6 and 5 fish in
        // two zones and 2 of them at the end, the count is 9. A fish in two overlapping river
        // zones would count twice.
        int count = -endOfRiverZone.TotalCount;
        foreach (var zone in fishInRiverZones) count += zone.TotalCount;
        return count;
    }

    public int GetTotalFishInRiver(FishSpecies species)
    {
        int count = -endOfRiverZone.GetCountOfSpecies(species);
        foreach (var zone in fishInRiverZones) count += zone.GetCountOfSpecies(species);
        return count;
    }

    public void CheckIfNewSpawnNeeded()
    {
        // One fish a check: a river that is three short needs three checks, about 9 seconds at the
        // default interval.
        if (GetTotalFishInRiver() < minNumFish) SpawnRandomFishAtStartOfRiver(forceRandomSpecies: false);
        spawnInvokeRegistered = spawningEnabled;
        // Each check orders the next, so the chain ends here once spawning is off.
        if (spawningEnabled) TimeManager.Invoke(CheckIfNewSpawnNeeded, timeBetweenChecks);
    }

    /// <summary>Spreads fish over its whole length.</summary>
    public void InstantlyFillRiver()
    {
        // The zones are asked once, and the loop counts on by itself: with 4 fish and a minimum of
        // 11 it adds 7.
        for (int count = GetTotalFishInRiver(); count < minNumFish; count++)
        {
            if (SpawnRandomFishAtStartOfRiver(forceRandomSpecies: true) is not { } fish) return;

            float along = SharedRandom.Value;
            // The spawn call has already put the fish at the start and switched it on; this moves
            // it to a random point of the path.
            Place(fish, splinePath.GetOptimizedPath().GetPoint(along));
            // Matters where fish are on the path only because of the hardware: one placed at 0.7
            // is let go, one at 0.3 keeps to it.
            if (along > FreeFrom && !followsPath) fish.SetRiverSpline(null);
        }
    }

    // ---- where they come from, and where they go ----

    /// <param name="forceRandomSpecies">Otherwise one that is missing comes first.</param>
    public FishController SpawnRandomFishAtStartOfRiver(bool forceRandomSpecies)
    {
        var species = forceRandomSpecies ? null : FindMissingSpecies();
        species ??= DrawSpecies();
        if (species is null)
        {
            Log.Error("Couldn't determine a species of fish to spawn for some reason", this);
            return null;
        }
        var fish = fishPools[species.Value].Take();
        PlaceFishAtStartOfRiver(fish);
        return fish;
    }

    private FishSpecies? FindMissingSpecies()
    {
        // Runs from the last entry to the first, so when several species are missing the later one
        // in the list comes first.
        for (int i = fishInfos.Count - 1; i >= 0; i--)
            if (GetTotalFishInRiver(fishInfos[i].Fish.Species) == 0) return fishInfos[i].Fish.Species;
        return null;
    }

    private FishSpecies? DrawSpecies()
    {
        // A draw by weight. With weights 1, 2 and 1 and a random value of 0.5, left starts at 2,
        // falls to 1 after the first and to -1 after the second, which is chosen. Nothing is
        // chosen when the list is empty, or if rounding leaves a rest above zero.
        float left = SharedRandom.Value * fishInfos.Sum(static i => i.SpawnWeight);
        foreach (var info in fishInfos)
        {
            left -= info.SpawnWeight;
            if (left <= 0f) return info.Fish.Species;
        }
        return null;
    }

    public void PlaceFishAtStartOfRiver(FishController fish)
    {
        // A random point in a flattened sphere, stretched to half the box: a size of 4 by 2 gives
        // up to 2 and 1 from the centre, at its mid height. It is in the box's own space until
        // ToWorldPoint turns it.
        var place = Vector3.Scale(SharedRandom.InsideSphere with { y = 0f }, spawnZone.Size * 0.5f);
        fish.Transform.SetParent(this.GetTransientSceneRoot());
        // The fish is moved before it is switched on, so it doesn't wake where it lay in the pool.
        Place(fish, spawnZone.Transform.ToWorldPoint(spawnZone.Center + place));
        fish.SceneObject.SetActive(true);
        if (FollowsPath) fish.SetRiverSpline(splinePath);
    }

    private void Place(FishController fish, Vector3 place)
    {
        // Fish face downstream. Still water gives no direction to look in, so they get no turn at
        // all there.
        var flow = flowSurface.GetFlowVectorAtWorldPoint(place, interpolate: false);
        (fish.Transform.Position, fish.Transform.Rotation) = (place, flow == Vector3.Zero ? Quaternion.Identity : Quaternion.LookRotation(flow));
    }

    /// <summary>Where salmon come home, the others begin.</summary>
    private void FishEnteredEnd(FishController fish)
    {
        // With followsPath set, only fish on this very path are taken out; others may pass through
        // the end zone. Without it, whoever enters is taken.
        if (!followsPath || fish.RiverSpline == splinePath) FishGotToEndOfRiver(fish);
    }

    /// <summary>What nobody has fed comes again. The others go.</summary>
    public void FishGotToEndOfRiver(FishController fish)
    {
        // A species without a pool here skips the parking and is destroyed.
        if (fishPools.TryGetValue(fish.Species, out var pool))
        {
            if (!fish.HasModifiedAsResultOfEating && pool.Park(fish)) return;

            // The pool must let go of the fish before it is destroyed, or it would go on keeping
            // track of it.
            pool.GiveUp(fish);
        }
        // Switched off at once, since the destruction comes only a moment later.
        fish.SceneObject.SetActive(false);
        Destroy(fish.SceneObject, SecondsUntilGone);
    }

    /// <summary>A species that lives in the river.</summary>
    public class FishInfo
    {
        [Authored] private FishController fish;
        [Authored] private int poolSize = 3;
        /// <summary>
        /// Counts against the sum of all weights: 1 out of 4 is a chance of one in four.
        /// </summary>
        [Authored] private float spawnWeight = 1f;

        public FishController Fish => fish;
        public int PoolSize => poolSize;
        public float SpawnWeight => spawnWeight;
    }

    public class HardwareFishSettings(HardwareType platform, int minNumFish)
    {
        [Authored] private HardwareType platform = platform;
        [Authored] private int minNumFish = minNumFish;

        public HardwareFishSettings() : this(default, 0) { }

        public HardwareType Platform => platform;
        public int MinNumFish => minNumFish;
    }
}

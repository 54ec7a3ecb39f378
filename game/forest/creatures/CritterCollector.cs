/*
 * Gathers critters for a host: one that enters the zone, or is held out in a hand or net for a
 * second, is checked by kind and then taken, refused or set flying again. A taken one gets
 * critterHome as its home and completes its kind's goal, and that completed goal is what lets
 * OnEnabled bring the kind back later. Both ways in end in Zone_OnPropertyItemEntered, with
 * currentCritters as the shared record. A teleport spreads the idling ones over the home's points
 * and may swap them for low-detail art.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Keeps one critter of each wanted kind for a host. They fly round him, and are there again after a load.</summary>
public class CritterCollector : Component
{
    private const float spawnGroundOffset = 1.7f, Sight = 2.5f; // metres
    private const float SecondsToLook = 1f;

    /// <summary>A wanted kind.</summary>
    public class CritterInfo
    {
        [Authored] public SceneObject CritterPrefab;
        [Authored] public WorldItemData WorldItemData;
        [Authored] public GoalData GoalData;

        /// <summary>Stands in for it on weak headsets while the player is elsewhere.</summary>
        [Authored] public SceneObject LowDetailArt;
    }

    // Set in the template.
    [Authored] private CritterInfo[] validCritters = [];
    [Authored] private WorldItemData[] invalidCritters = [];
    [Authored] private LivingThingCollectionZone livingThingCollectionZone;
    [Authored] private CritterHome critterHome;

    /// <summary>Wider than her own reach: whoever holds out a critter, or a net, stands farther away.</summary>
    [Authored] private BaseCollectionZone netZone;
    [Authored] private ClipPlayer lowDetailAnimation;
    [Authored] private UniqueObjectData botData;

    /// <summary>
    /// Only ever added to, so it outlasts disabling and may hold critters that are gone; readers
    /// check for null.
    /// </summary>
    private readonly List<CritterController> currentCritters = [];
    private TeleportZone nearestZone;
    private LivingThingController shown; // in a net or a hand
    private float takenAt;
    private bool isUsingLowDetailArt = true;

    private WorldItemData Kind => GetAbove<WorldItem>().Data;

    protected override void OnEnabled()
    {
        if (UniqueObjectManager.Instance.GetObjectByUniqueObjectData(botData) is { } bot) Transform.SetParent(bot.Transform);
        // Needed before the loop, as BringBack takes its height from this zone. RefreshArt later
        // compares it with the player's zone.
        nearestZone = TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(Transform.Position);
        foreach (var wanted in validCritters)
        {
            // A completed goal stands for a critter taken earlier. FindCollected keeps a second
            // enabling from adding another copy of one that is still there.
            if (!GoalManager.Instance.IsGoalCompleted(wanted.GoalData))
            {
                if (wanted.LowDetailArt != null) wanted.LowDetailArt.SetActive(false);
                isUsingLowDetailArt = false;
            }
            else if (FindCollected(wanted.WorldItemData) == null) BringBack(wanted);
        }
        livingThingCollectionZone.OnPropertyItemEntered += Zone_OnPropertyItemEntered;
        RefreshArt(force: true);
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
    }

    protected override void OnDisabled()
    {
        livingThingCollectionZone.OnPropertyItemEntered -= Zone_OnPropertyItemEntered;
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    private void BringBack(CritterInfo wanted)
    {
        var point = critterHome.Points[0];
        // Only x and z come from the point: with a zone at height 0.3 the critter starts at 0.3 +
        // 1.7 = 2.0. Without a zone it starts at the point itself.
        var spot = nearestZone == null ? point.Position : MathUtils.SetY(point.Position, nearestZone.Position.y + spawnGroundOffset);
        currentCritters.Add(critterHome.Settle(wanted.CritterPrefab, spot, point.Rotation, CritterIdleMode.Pathing));
    }

    private CritterController FindCollected(WorldItemData kind) => currentCritters.Find(c => c != null && c.WorldItem.Data == kind);

    // ---- taking ----
    private void Zone_OnPropertyItemEntered(LivingThingController thing)
    {
        // Critters already taken idle round here, so an idling one is no newcomer.
        if (!thing.TryGet<CritterController>(out var critter) || critter.CurrentState == CritterState.Idling) return;

        var kind = critter.WorldItem.Data;
        if (Array.IndexOf(invalidCritters, kind) >= 0)
        {
            WorldEventsManager.Instance.EventOccurredSingleItem(Kind, WorldEvents.CLOSED);
            return;
        }
        // None of the kind yet: it is taken. Another of the kind is there: events are raised and
        // the guest keeps his. The same one again: it goes back to flying, unless a hand still
        // holds it.
        var collected = FindCollected(kind);
        if (collected == null) Take(critter);
        else if (collected != critter)
        {
            WorldEventsManager.Instance.EventOccurredItemAppliedToItem(kind, Kind, WorldEvents.ADDED_TO);
            WorldEventsManager.Instance.EventOccurredSingleItem(Kind, WorldEvents.BOT_RECEIVED_UNDESIRED_ITEM);
        }
        else if (!critter.PickupableItem.IsCurrInHand)
        {
            LetOutOfNet(critter);
            critter.ForceIdleState();
        }
    }

    /// <summary>What is shown to her stays with the guest for a moment, who wants to see it, too.</summary>
    protected override void OnFrame()
    {
        var held = FindShown();
        // Any change of what is held out restarts the wait: shown at 10 s, it is handled at 11 s.
        if (held != shown) (shown, takenAt) = (held, Time.Now + SecondsToLook);
        if (held == null || Time.Now < takenAt) return;

        // Infinity keeps the same critter from being handled again each frame, until something
        // else, or nothing, is held out.
        takenAt = float.PositiveInfinity;
        Zone_OnPropertyItemEntered(held);
    }

    private LivingThingController FindShown()
    {
        foreach (var near in netZone.ActivePhysicsItemsTriggerInfo)
        {
            if (!near.PhysicsItem.IsBeingHeld) continue;

            // What a net has caught can't be felt itself.
            var critter = near.PhysicsItem.TryGet(out BugNetController net)
                ? net.Caught?.Get<LivingThingController>()
                : near.PhysicsItem.Get<LivingThingController>();
            if (critter != null && Vector3.Distance(critter.Transform.Position, Transform.Position) < Sight) return critter;
        }
        return null;
    }

    private void Take(CritterController critter)
    {
        if (Array.Find(validCritters, c => c.WorldItemData == critter.WorldItem.Data) is not { } wanted) return;

        // Leaving the hand or the net can itself send the critter fleeing or flocking, so
        // ForceIdleState has to come after both. It also has to come after the home and the mode,
        // which State_Idling goes by.
        critter.PickupableItem.LeaveHand(applyReleaseForces: true);
        LetOutOfNet(critter);
        currentCritters.Add(critter);
        critter._AssignHome(critterHome);
        critter.SetCritterIdleMode(CritterIdleMode.Pathing);
        critter.ForceIdleState();
        GoalManager.Instance.CompleteGoal(wanted.GoalData);
    }

    private static void LetOutOfNet(CritterController critter)
    {
        if (critter.Get<AttachItem>() is { HasParent: true } caught) caught.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
    }

    // ---- looks ----
    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        RefreshArt(force: false);
        for (int i = 0; i < currentCritters.Count; i++)
        {
            if (currentCritters[i] == null || currentCritters[i].CurrentState != CritterState.Idling) continue;

            // Whole steps through the points: 8 points and 3 critters give a step of 2, so points
            // 0, 2 and 4. With more critters than points the step is 0 and all go to point 0.
            var point = critterHome.Points[i * (critterHome.Points.Count / currentCritters.Count) % critterHome.Points.Count];
            currentCritters[i].Transform.SetPose(point.Position, point.Rotation);
        }
    }

    private void RefreshArt(bool force)
    {
        bool isWanted = FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile && TeleportManager.Instance.CurrentZone != nearestZone;
        if (isWanted == isUsingLowDetailArt && !force) return;

        isUsingLowDetailArt = isWanted;
        bool isAnyThere = false;
        foreach (var wanted in validCritters)
        {
            var critter = FindCollected(wanted.WorldItemData);
            isAnyThere |= critter != null;
            // Only idling ones are hidden or shown; one in a hand or on the run keeps its looks.
            // Coming back relies on a hidden critter still reporting Idling.
            bool isAtHome = critter != null && critter.CurrentState == CritterState.Idling;
            if (isAtHome) critter.SceneObject.SetActive(!isWanted);
            if (wanted.LowDetailArt != null) wanted.LowDetailArt.SetActive(isAtHome && isWanted);
        }
        if (lowDetailAnimation == null) return;

        lowDetailAnimation.SceneObject.SetActive(isWanted && isAnyThere);
        if (isWanted && isAnyThere) lowDetailAnimation.Play();
    }
}

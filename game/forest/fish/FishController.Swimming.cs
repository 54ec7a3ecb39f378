/*
 * Steers a fish by coroutine states for river, ocean, tub, pool and deep sea. River and ocean take
 * their heading from the current, while the other three share Roam and differ in how they choose a
 * place. Each hands its target to CheckForNearbyEdibleItems, which may swap it for food, and then
 * to LookAndSwimToward, which applies forces for one physics step. A river fish with a path is
 * moved by FollowPath instead. The river and ocean routines end when the fish is held or loses its
 * rigidbody; Roam runs until it is stopped from outside.
 */
using System.Collections;
using Corvane.Paths;
using QuillfenVR;
using QuillfenVR.Teleportation;

// How a fish swims: towards a point, with the current, around in a tub, or along a path where steering would cost too much.
public partial class FishController
{
    /// <summary>
    /// River steering runs every second physics step, so a strength of 2 there gives on average the
    /// same swimming push as a strength of 1 at each step.
    /// </summary>
    private const float RiverStrength = 2f, RoamingShare = 0.7f, MostOffMiddle = 0.4f;
    private const int ThoughtsBetweenZoneChecks = 15, SplineIterations = 10;

    /// <summary>Metres a second squared for each metre to go, and at most; then the same for turning, for each degree.</summary>
    [Authored] private float baseSwimForce = 5f, maxSwimForce = 10f, turnForce = 8f, maxTurnForce = 10f;

    /// <summary>Seconds: let go, it needs a moment.</summary>
    [Authored] private float noTurnTimeAfterRelease = 1.5f;

    // Who is slower than that for so long is stuck, and backs off.
    [Authored] private float minSwimmingSpeed = 1f, swimmingStillBeforePushTime = 1f, swimmingPushOffWallForce = 3f;
    [Authored] private float stunAfterFaceBonkTime = 1f;

    // In tubs, pools and the deep sea it roams from place to place, and not into the player's arms.
    [Authored] private float minDistanceToChangeRoamPos = 0.3f;
    [Authored] private FloatRange tubTargetChangeTimeRange = new(2f, 4f);
    [Authored] private float tubSpeedModifier = 0.4f, tubTurnModifier = 0.6f;
    [Authored] private FloatRange deepSeaTargetChangeTimeRange = new(3f, 7f), fishSwimHeightRange = new(0.7f, 1.3f);
    [Authored] private float maxToRoamPosDotToPlayer = 0.9f;

    // River fish leap once on their way: at somebody's head, or at food that is held out to them.
    [Authored] private float minHeadDistToJump = 3f, jumpChance = 0.8f;
    [Authored] private FloatRange jumpForceRange = new(2f, 2.5f);
    [Authored] private float maxSeekFoodDistance = 3f, minDistEdibleInHandJump = 1.5f, eatFromHandChance = 0.2f;

    /// <summary>What part of a river's path it swims each second.</summary>
    [Authored] private float splineSpeed = 0.05f;

    private readonly List<HandController> hands = [];
    private Transform headTransform;
    /// <summary>
    /// For release and face bonk, negative infinity means that a fish that had neither isn't held
    /// back by the waits that follow them.
    /// </summary>
    private float lastReleaseTime = float.NegativeInfinity, lastSwimmingMoveTime = float.NegativeInfinity, lastFaceBonkTime = float.NegativeInfinity;
    private bool canAttemptJumpThisLoop;
    private int thoughtsUntilZoneCheck, frameWaitIndex;
    private SplinePath riverSpline;
    /// <summary>
    /// Progress along the path from 0 to 1, and signed metres to its side. Both are measured as
    /// State_SwimRiver starts, so the path has to be set before that.
    /// </summary>
    private float splineAlpha, splineOffset;

    /// <summary>None for one that swims as it likes.</summary>
    public SplinePath RiverSpline => riverSpline;

    /// <summary>Lets it follow a path instead of swimming; none sets it free.</summary>
    public void SetRiverSpline(SplinePath path)
    {
        if (riverSpline == path) return;

        riverSpline = path;
        // Kinematic while on a path, so that MoveTo alone places it and forces have no hold;
        // freed, it answers to forces again.
        if (PhysicsItem.HasRigidbody) Body.IsKinematic = path != null;
    }

    // ---- steering ----

    /// <summary>Turns and pushes through one physics step.</summary>
    public void LookAndSwimToward(Vector3 targetPos, float swimForceMultiplier, float turnForceMultiplier)
    {
        if (!PhysicsItem.HasRigidbody) return;

        float now = Time.Now;
        if (Body.Velocity.Length > minSwimmingSpeed) lastSwimmingMoveTime = now;
        // Counts whole waits spent below the minimum speed: with a wait of 1 second, 0.9 gives 0
        // and it swims on, 1.4 gives 1 and pushes it backwards, 2.3 gives 2 and pushes it at the
        // target. One moment above the minimum speed starts the count afresh.
        int pushes = (int)((now - lastSwimmingMoveTime) / swimmingStillBeforePushTime);
        if (pushes > 0)
        {
            float push = stateMachine.CurrentState == FishState.SwimDeepSea ? swimmingPushOffWallForce * 0.5f : swimmingPushOffWallForce;
            // Backwards; but there may be the wall.
            Body.AddForce((pushes % 2 == 1 ? -Transform.Forward : (targetPos - Transform.Position).Normalized) * push, ForceKind.Impulse);
            return;
        }
        // Only the turn to the target is dropped after a release; it still rights itself and still
        // swims ahead.
        if (now < lastReleaseTime + noTurnTimeAfterRelease) turnForceMultiplier = 0f;
        var turn = AnglesUpright() * turnForce;
        if (turnForceMultiplier > 0f) turn += AnglesTo(targetPos) * (turnForce * turnForceMultiplier);
        TurnWith(turn);

        if (swimForceMultiplier <= 0f || now <= lastFaceBonkTime + stunAfterFaceBonkTime) return;

        // Only as far as it faces the way: who looks into the ground would hold itself there.
        var way = targetPos - Transform.Position;
        // With the defaults, a target 1 metre away gives 5 and one from 2 metres on gives 10. The
        // multiplier comes after that cap, so a river fish can reach 20. At 60 degrees off the way
        // half is left, from 90 degrees on nothing.
        float force = MathF.Min(way.Length * baseSwimForce, maxSwimForce) * swimForceMultiplier * MathF.Max(0f, Vector3.Dot(way.Normalized, Transform.Forward));
        Body.AddForce(Transform.Forward * force, ForceKind.Acceleration);
    }

    private Vector3 AnglesTo(Vector3 place) => AnglesBetween(Transform.Forward, place - Transform.Position);
    private Vector3 AnglesUpright() => AnglesBetween(Transform.Up, Vector3.Up);

    /// <summary>Around the axis of the shortest turn: three angles one after the other would leave who dives steeply on its nose.</summary>
    private static Vector3 AnglesBetween(Vector3 from, Vector3 to)
    {
        // An angle of 270 degrees becomes -90, so the torque takes the short way round.
        Quaternion.FromTo(from, to).ToAngleAxis(out float degrees, out var axis);
        return axis * (degrees > 180f ? degrees - 360f : degrees);
    }

    /// <summary>
    /// Cuts the strength of the torque but keeps its axis; cutting each component by itself would
    /// tilt the turn.
    /// </summary>
    private void TurnWith(Vector3 torque) => Body.AddTorque(torque.Length > maxTurnForce ? torque.Normalized * maxTurnForce : torque, ForceKind.Acceleration);
    private void StopSpinning() => Body.AddTorque(Body.AngularVelocity * -turnForce, ForceKind.Acceleration);

    /// <summary>Where to swim: to food in the same water, or on to the target.</summary>
    public Vector3 CheckForNearbyEdibleItems(Vector3 targetPos)
    {
        if (currentWaterBodyEdibleZone == null || Time.Now <= lastReleaseTime + noTurnTimeAfterRelease) return targetPos;

        var ahead = Transform.Forward with { y = 0f };
        float least = float.MaxValue;
        foreach (var food in currentWaterBodyEdibleZone.CollectionList)
        {
            if (food == null) continue;

            var way = food.Transform.Position - Transform.Position;
            if (way.Length >= maxSeekFoodDistance || Vector3.Dot(way.Normalized, ahead) is var facing && facing >= least) continue;

            (least, targetPos) = (facing, food.Transform.Position);
        }
        return targetPos;
    }

    private bool CanSwim => PhysicsItem.HasRigidbody && !pickupable.IsCurrInHand;

    // ---- in a river ----
    private IEnumerator State_SwimRiver()
    {
        if (riverSpline != null && PhysicsItem.HasRigidbody) BeginAlongPath();
        // Time spent in other states must not count as being stuck, or it would begin with a push.
        lastSwimmingMoveTime = Time.Now;
        bool isPlayerHere = false;

        // Half of them think in the one step, half in the other.
        if (frameWaitIndex != Time.FrameCount % 2) yield return Wait.PhysicsStep;
        while (CanSwim)
        {
            if (riverSpline != null)
            {
                FollowPath();
                yield return Wait.PhysicsStep;
                continue;
            }
            if (!buoyancyBody.IsAnyPercentageUnderwater) StopSpinning();
            else if (SwimWithCurrent(ref isPlayerHere) is { } leap)
            {
                Jump(leap);
                yield break;
            }
            yield return Wait.PhysicsStep;
            // Two waits, as the thinking is shared out over odd and even steps; with one, the
            // delay at the start would spread nothing.
            yield return Wait.PhysicsStep;
        }
    }

    private void BeginAlongPath()
    {
        splineAlpha = GoSplineUtils.GetProgressAlongSpline(riverSpline.GetSpline(), Body.Position, SplineIterations);
        var (point, _, side) = PathAt(splineAlpha);
        // Its distance to the side is kept, so that it swims beside the line rather than jumping
        // onto it; its height is not kept and comes from the path.
        splineOffset = Vector3.Dot(side, Body.Position - point);
    }

    private (Vector3 Point, Vector3 Way, Vector3 Side) PathAt(float alpha)
    {
        var path = riverSpline.GetOptimizedPath();
        var way = (path.GetForward(alpha) with { y = 0f }).Normalized;
        return (path.GetPoint(alpha), way, Vector3.Cross(Vector3.Up, way).Normalized);
    }

    private void FollowPath()
    {
        // At 0.05 a second the whole path takes 20 seconds. Progress stops at 1, so the fish then
        // rests at the end of the path.
        splineAlpha = Maths.Clamp01(splineAlpha + (splineSpeed * Time.StepLength));
        var (point, way, side) = PathAt(splineAlpha);
        Body.MoveTo(point + (side * splineOffset), Quaternion.LookRotation(way));
    }

    /// <summary>Gives the leap for which it leaves the water.</summary>
    private JumpParams? SwimWithCurrent(ref bool isPlayerHere)
    {
        var place = Transform.Position;
        bool flows = buoyancyBody.ActiveFluidArea != null && buoyancyBody.ActiveFluidArea.FlowSurface != null;
        var heading = flows ? buoyancyBody.GetFlowVectorAtCurrentPosition(true).Normalized : Transform.Forward;
        // The height is replaced after the search for food, so food above or below draws it
        // sideways but doesn't make it dive or rise.
        LookAndSwimToward(CheckForNearbyEdibleItems(place + heading) with { y = place.y }, RiverStrength, RiverStrength);
        if (!canAttemptJumpThisLoop) return null;

        // Starts at 0, so the first thought checks at once; then 15 is counted down past 0, which
        // makes one check in 16 thoughts. The ref parameter keeps the answer in between.
        if (--thoughtsUntilZoneCheck < 0 && TeleportManager.Instance.Alive is { } ways)
        {
            thoughtsUntilZoneCheck = ThoughtsBetweenZoneChecks;
            isPlayerHere = ways.CurrentZone == ways.GetNearestZoneInRegisteredNetworks(place);
        }
        if (!isPlayerHere || !flows) return null;

        if (FindFoodInHand() is { } food)
        {
            canAttemptJumpThisLoop = false;
            return new JumpParams(food.Transform.Position, jumpForceRange.Random(), true);
        }
        if (Vector3.Distance(headTransform.Position, place) >= minHeadDistToJump) return null;

        // Spent even when the roll below fails: rolled again at each thought, a chance of 0.8
        // would soon be a certainty.
        canAttemptJumpThisLoop = false;
        return SharedRandom.Value < jumpChance ? new JumpParams((place + heading) with { y = headTransform.Position.y }, jumpForceRange.Random(), false) : null;
    }

    private WorldItem FindFoodInHand()
    {
        if (hands.Count == 2 && SharedRandom.Value > 0.5f) (hands[0], hands[1]) = (hands[1], hands[0]);
        foreach (var hand in hands)
        {
            if (hand.InteractionHandController.CurrGrabbedItem is not { } held
                || Vector3.Distance(held.Transform.Position, Transform.Position) >= minDistEdibleInHandJump)
            {
                continue;
            }

            // The roll is made at each thought for each hand that holds something near, so food
            // held out for longer is more likely to be taken.
            if (SharedRandom.Value >= eatFromHandChance || held.WorldItem.GetPropertyItem<EdibleItem>() is not { } food) continue;
            // Food that is already in the fish's own water is left to CheckForNearbyEdibleItems;
            // it needs no leap.
            if (currentWaterBodyEdibleZone == null || !currentWaterBodyEdibleZone.CollectionList.Contains(food)) return food.WorldItem;
        }
        return null;
    }

    // ---- in the sea ----
    private IEnumerator State_SwimOcean()
    {
        lastSwimmingMoveTime = Time.Now;
        while (CanSwim)
        {
            if (buoyancyBody.IsAnyPercentageUnderwater)
            {
                var place = Transform.Position;
                var heading = buoyancyBody.ActiveFluidArea.Alive is { } water && water.FlowSurface != null
                    ? water.FlowSurface.GetFlowVectorAtWorldPointWithoutForceMultiplier(place, interpolate: false) : Transform.Forward;
                LookAndSwimToward(CheckForNearbyEdibleItems(place + heading) with { y = place.y }, 1f, 1f);
            }
            else StopSpinning();
            yield return Wait.PhysicsStep;
        }
    }

    // ---- round and round ----
    private IEnumerator State_SwimTub() => Roam(FindPlaceInTub, tubTargetChangeTimeRange, avoidsPlayer: true, isLevel: true);
    private IEnumerator State_SwimPool() => Roam(FindPlaceInPool, tubTargetChangeTimeRange, avoidsPlayer: false, isLevel: false);
    private IEnumerator State_SwimDeepSea() => Roam(FindPlaceInDeepSea, deepSeaTargetChangeTimeRange, avoidsPlayer: true, isLevel: false);

    private IEnumerator Roam(Func<Vector3> findPlace, FloatRange patience, bool avoidsPlayer, bool isLevel)
    {
        while (true)
        {
            var target = findPlace();
            float left = patience.Random();
            do
            {
                left -= Time.StepLength;
                target = CheckForNearbyEdibleItems(target);
                LookAndSwimToward(target, tubSpeedModifier, tubTurnModifier);
                // Waits before the test, so each place costs at least one step. A place can count
                // as reached at once, and testing first could then loop without ever yielding.
                yield return Wait.PhysicsStep;
            }
            while (left > 0f && !HasReached(target, isLevel) && !(avoidsPlayer && LiesTowardsPlayer(target)));
        }
    }

    private bool HasReached(Vector3 target, bool isLevel) =>
        Vector3.Distance(isLevel ? target with { y = Transform.Position.y } : target, Transform.Position) < minDistanceToChangeRoamPos;

    /// <summary>
    /// Compares level directions, so heights don't matter; 0.9 means within about 26 degrees of the
    /// way to the player's head.
    /// </summary>
    private bool LiesTowardsPlayer(Vector3 target) => Vector3.Dot(LevelWayTo(target), LevelWayTo(headTransform.Position)) > maxToRoamPosDotToPlayer;
    private Vector3 LevelWayTo(Vector3 place) => ((place - Transform.Position) with { y = 0f }).Normalized;

    private Vector3 FindPlaceInTub()
    {
        var water = buoyancyBody.ActiveFluidArea;
        if (water == null) return Transform.Position;

        // Two thirds of the half height is a third of the whole: a fish 0.3 metres high aims 0.1
        // metres below the surface.
        float depth = PhysicsItem.LocalBounds.extents.y * 2f / 3f;
        return FindPlaceIn(water, isFlat: true) is { } place
            ? place with { y = water.SurfaceHeight - depth }
            : water.Transform.Position + (SharedRandom.InsideSphere with { y = 0f });
    }

    private Vector3 FindPlaceInPool()
    {
        var water = buoyancyBody.ActiveFluidArea;
        return water == null ? Transform.Position : FindPlaceIn(water, isFlat: true) ?? (water.Transform.Position + SharedRandom.InsideSphere);
    }

    /// <summary>None for a water that isn't a box.</summary>
    private static Vector3? FindPlaceIn(BuoyancyFluidArea water, bool isFlat)
    {
        if (water.Get<BoxCollider>() is not { } box) return null;

        var around = SharedRandom.InsideSphere;
        if (isFlat) around.y = 0f;
        // Never beyond a wall: it would push against that until the next thought.
        var (place, most) = (Vector3.Scale(around, box.Size * RoamingShare), box.Size * MostOffMiddle);
        // On a box of size 2, a random part of 0.8 gives 1.12, which is cut to 0.8 and leaves 0.2
        // to the wall. The sum is made in the box's own space, so it holds for a turned box too.
        return box.Transform.ToWorldPoint(box.Center + Vector3.Min(Vector3.Max(place, -most), most));
    }

    private Vector3 FindPlaceInDeepSea()
    {
        PhysicsItem.SetUseGravity(false);
        var zone = TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(Transform.Position);
        if (zone == null)
        {
            Log.Error("No Teleport Network found. Fish don't know where to roam, using player's teleportzone as backup", this);
            zone = TeleportManager.Instance.CurrentZone;
        }
        // Its own position counts as reached after one step, so it keeps asking until there is a
        // zone.
        if (zone == null) return Transform.Position;

        var bounds = zone.GetWorldSpaceBounds();
        // Extents are half sizes, so doubling them gives 0.7 of the full size as in FindPlaceIn,
        // but without the cut. The height comes from the zone's position, not from its bounds.
        return (bounds.center + Vector3.Scale(SharedRandom.InsideSphere, bounds.extents * (2f * RoamingShare))) with { y = zone.Position.y + fishSwimHeightRange.Random() };
    }
}

/*
 * Carries the bot within a moving object and sends it to positions, waypoints and paths. Nesting
 * sets a target and a wanted blend; AdvanceNestingBlend moves the current blend towards it, and
 * BlendIntoNest mixes the free pose with the nest's by that amount. Leaving a nest runs the same
 * blend back to zero. Trips go through the locomotion controller, while instant moves set
 * standingPosition directly. Verbs complete their effect even when the target can't be found, and
 * those that take time leave this to a delay or a locomotion callback.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

// Goes places, by itself or within something that moves.
public partial class Bot
{
    private const float UnNestSeconds = 0.1f;

    /// <summary>
    /// LeaveNest doesn't clear this, for a blend on its way out still mixes in the nest's pose.
    /// </summary>
    private Transform lastNestingTarget;
    private NestTypes currentNestType;
    /// <summary>
    /// Kept apart from currentNestType, which turns to None as soon as the bot leaves: the rotation
    /// has to blend out the way it blended in.
    /// </summary>
    private bool turnsWithNest;
    /// <summary>
    /// The blend runs from 0, free, to 1, fully nested. The time is in seconds for the whole run
    /// between them, and zero makes the blend jump.
    /// </summary>
    private float currentNestingBlend, targetNestingBlend, currentNestingBlendTime = 1f;

    public NestTypes CurrentNestingType => currentNestType;

    private bool UsesAnyNestingBlend => currentNestingBlend > 0f;
    /// <summary>
    /// An exact comparison will do, since the blend ends on its target value rather than close to
    /// it.
    /// </summary>
    private bool UsesFullNestingBlend => currentNestingBlend == 1f;
    private bool IsNestingBlendMoving => currentNestingBlend != targetNestingBlend;

    // ---- nesting ----

    /// <summary>Lets a thing carry the bot: as it is, or so that the bot may still turn (LockPositionOnly).</summary>
    public void NestWithinObject(BrainEffectInstance effect, UniqueObjectData target, float duration, NestTypes nestType)
    {
        // Shortly after a change of scene group the bot is put in place at once. Setting the
        // duration here also makes the effect complete without a delay; the overload checks again
        // for callers that come without an effect.
        if (MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently()) duration = 0f;
        var found = nestType == NestTypes.None ? null : UniqueObjectManager.Instance.GetObjectByUniqueObjectData(target);
        // A missing target leaves the bot as it is. None skips the lookup and goes on to the
        // overload, which logs it as an error.
        if (nestType == NestTypes.None || found != null) NestWithinObject(found == null ? null : found.Transform, duration, nestType);
        CompleteAfter(effect, found == null ? 0f : duration);
    }

    public void NestWithinObject(Transform target, float duration, NestTypes nestType)
    {
        // ParentToTarget is refused here too. Nothing has been changed by then, so a refused call
        // leaves an earlier nest intact.
        if (nestType is not (NestTypes.LockPositionAndRotation or NestTypes.LockPositionOnly))
        {
            Log.Error(
                nestType == NestTypes.None
                    ? "NestWithinObject was called with a nestType of None. Use UnNest() instead."
                    : $"Unsupported nest type: {nestType}",
                SceneObject);
            return;
        }
        // Gives up looking around while the nest decides the rotation. LeaveNest puts the default
        // back, but only if the mode is still LockForward.
        if (nestType == NestTypes.LockPositionAndRotation) lookAtMode = LookAtTypes.LockForward;
        locomotionController.CancelLocomotion();
        bool isSettling = MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently();
        (lastNestingTarget, currentNestType, targetNestingBlend, currentNestingBlendTime) = (target, nestType, 1f, isSettling ? 0f : duration);
        turnsWithNest = nestType == NestTypes.LockPositionAndRotation;
        UpdateIdleAnimationBasedOnState();
    }

    /// <summary>Back to where the bot hovered before.</summary>
    public void UnNest(BrainEffectInstance effect)
    {
        // Completes without waiting for the short blend. After LockPositionOnly the bot hovers
        // where the nest has brought it, because AdvanceNestingBlend kept moving standingPosition
        // along.
        LeaveNest(UnNestSeconds);
        Complete(effect);
    }

    /// <summary>
    /// With nothing added per metre, the duration is the same for any distance.
    /// </summary>
    public void UnNestToLocation(BrainEffectInstance effect, UniqueObjectData location, float duration) =>
        UnNestToLocationBasedOnDistance(effect, location, duration, 0f);

    public void UnNestToLocationBasedOnDistance(BrainEffectInstance effect, UniqueObjectData location, float baseDuration, float addedDurationPerMetre)
    {
        // If the location is missing, the effect completes and the bot stays in its nest.
        var found = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        if (found != null) UnNestToPositionBasedOnDistance(effect, found.Transform.Position, baseDuration, addedDurationPerMetre);
        else Complete(effect);
    }

    public void UnNestToLocationWithCurrentY(BrainEffectInstance effect, UniqueObjectData location, float duration)
    {
        var found = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(location);
        // Takes only x and z from the location; the height stays that of standingPosition.
        if (found != null) UnNestToPositionBasedOnDistance(effect, MathUtils.SetY(found.Transform.Position, standingPosition.y), duration, 0f);
        else Complete(effect);
    }

    public void UnNestToPositionBasedOnDistance(BrainEffectInstance effect, Vector3 position, float baseDuration, float addedDurationPerMetre)
    {
        // Has to be set together with leaving: as long as the type is LockPositionOnly,
        // AdvanceNestingBlend would overwrite it.
        standingPosition = position;
        // Measured from the body, so the hover height counts as well. A base of 0.5 s and 0.2 s
        // per metre over 3 m make 1.1 s.
        float duration = baseDuration + (addedDurationPerMetre * Vector3.Distance(Transform.Position, position));
        LeaveNest(duration);
        CompleteAfter(effect, duration);
    }

    /// <summary>
    /// The type changes at once while the blend is still running down, so CurrentNestingType reads
    /// None before the bot is quite out.
    /// </summary>
    private void LeaveNest(float duration)
    {
        (currentNestType, targetNestingBlend, currentNestingBlendTime) = (NestTypes.None, 0f, duration);
        if (lookAtMode == LookAtTypes.LockForward) LookAtDefault(null);
        LookAtUpdate(force: true);
        UpdateIdleAnimationBasedOnState();
    }

    private void AdvanceNestingBlend()
    {
        // Zero time is handled apart, as it would divide by zero. With 0.5 s and a frame of 0.02 s
        // each step is 0.04, so a full run takes 25 frames; from a blend of 0.4 the way back takes
        // only 0.2 s.
        currentNestingBlend = currentNestingBlendTime <= 0f
            ? targetNestingBlend
            : Maths.MoveTowards(currentNestingBlend, targetNestingBlend, Time.Delta / currentNestingBlendTime);
        // Below the body: who leaves the nest hovers above it again.
        if (currentNestType == NestTypes.LockPositionOnly) standingPosition = Transform.Position - (Vector3.Up * currentFloatHeightAboveStanding);
    }

    private Pose BlendIntoNest(Pose free, Pose nest)
    {
        // At a blend of zero the nest's pose isn't read.
        if (!UsesAnyNestingBlend) return free;

        // Two parabolas that meet at one half, for a soft start and end: 0.25 gives 0.125, 0.5
        // gives 0.5, 0.75 gives 0.875 and 1 gives 1.
        float b = currentNestingBlend, eased = b <= 0.5f ? 2f * b * b : (4f * b) - (2f * b * b) - 1f;
        return new Pose(Vector3.Lerp(free.Position, nest.Position, eased), turnsWithNest ? Quaternion.Slerp(free.Rotation, nest.Rotation, eased) : free.Rotation);
    }

    // ---- travelling ----

    public void MoveToPosition(BrainEffectInstance effect, UniqueObjectData position, bool instant = false, bool usePathFinding = true,
        BotLocomotion.PathLookTypes lookType = BotLocomotion.PathLookTypes.FaceMovementDirection, float speedMultiplier = 1f)
    {
        var target = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(position);
        if (target != null)
        {
            MoveToPositionInternal(effect, target.Transform.Position, instant, usePathFinding, lookType, speedMultiplier);
            return;
        }
        Log.Error($"Bot '{Name}' failed to move to position '{NameOf(position)}' because it couldn't be found.", SceneObject);
        Complete(effect);
    }

    /// <summary>
    /// Goes back to the place that OnCreated noted, whatever moves came since.
    /// </summary>
    public void MoveToOriginalPosition(BrainEffectInstance effect, bool instant = false, bool usePathFinding = true,
        BotLocomotion.PathLookTypes lookType = BotLocomotion.PathLookTypes.FaceMovementDirection, float speedMultiplier = 1f) =>
        MoveToPositionInternal(effect, rootPositionWhenAwoke, instant, usePathFinding, lookType, speedMultiplier);

    /// <param name="waypointIndex">Below zero it counts from the end.</param>
    public void MoveToWaypointOfPath(BrainEffectInstance effect, UniqueObjectData path, int waypointIndex, bool instant = false, bool usePathFinding = true,
        BotLocomotion.PathLookTypes lookType = BotLocomotion.PathLookTypes.FaceMovementDirection, float speedMultiplier = 1f)
    {
        var found = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<QuillfenVR.Path>(path);
        if (found == null)
        {
            Log.Error($"Bot '{Name}' failed to move to position from '{NameOf(path)}' because it couldn't be found.", SceneObject);
            Complete(effect);
            return;
        }
        var waypoints = found.WaypointPositions;
        // With four waypoints, -1 becomes 3, the last one. -5 becomes -1 and is still out of
        // range, so it ends in the error below, which prints the shifted number.
        if (waypointIndex < 0) waypointIndex += waypoints.Length;
        if (MathUtils.IsIndexInRange(waypoints, waypointIndex))
        {
            MoveToPositionInternal(effect, waypoints[waypointIndex], instant, usePathFinding, lookType, speedMultiplier);
            return;
        }
        Log.Error($"Invalid waypoint index: {waypointIndex} ('{NameOf(path)}' has {waypoints.Length} waypoints", SceneObject);
        Complete(effect);
    }

    public void MoveAlongPath(BrainEffectInstance effect, UniqueObjectData path, BotLocomotion.PathTypes movementType = BotLocomotion.PathTypes.ForwardsSlideIn,
        BotLocomotion.PathLookTypes lookType = BotLocomotion.PathLookTypes.FaceMovementDirection, float speedMultiplier = 1f)
    {
        var found = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<QuillfenVR.Path>(path);
        if (found == null)
        {
            Log.Error($"Bot '{Name}' failed to move along path '{NameOf(path)}' because it couldn't be found.", SceneObject);
            Complete(effect);
            return;
        }
        // The trip begins before the callback is registered, and the effect stays open: the
        // callback is given the method that unregisters it and completes the effect.
        locomotionController.MoveAlongPath(effect, found, movementType, lookType, speedMultiplier);
        RegisterCallback(new BrainCallback_BotLocomotion(effect, AutoUnregisterCallbackAndComplete, locomotionController));
    }

    /// <summary>
    /// Completes its own effect at once, so a brain can go on while the bot stands paused.
    /// </summary>
    public void SetMovementPauseState(BrainEffectInstance effect, bool paused)
    {
        locomotionController.SetPausedState(paused);
        Complete(effect);
    }

    public void StopMoving(BrainEffectInstance effect)
    {
        locomotionController.CancelLocomotion();
        Complete(effect);
    }

    public void SetUseLocalAvoidance(BrainEffectInstance effect, bool use)
    {
        localAvoidanceObstacle.Enabled = use;
        Complete(effect);
    }

    /// <summary>A sleeping bot is there at once.</summary>
    internal void MoveToPositionInternal(
        BrainEffectInstance effect, Vector3 position, bool instant, bool usePathFinding, BotLocomotion.PathLookTypes lookType, float speedMultiplier)
    {
        // Compared with standingPosition and not with the body, which hovers above it and may be
        // pushed aside. A bot close enough takes the instant way and completes without a trip.
        bool isThere = Vector3.Distance(position, standingPosition) <= BotLocomotion.MOVEMENT_EPSILON;
        if (!isThere && !instant && SceneObject.ActiveInHierarchy)
        {
            locomotionController.MoveToPosition(effect, position, usePathFinding, BotLocomotion.PathTypes.ForwardsSlideIn, lookType, speedMultiplier);
            RegisterCallback(new BrainCallback_BotLocomotion(effect, AutoUnregisterCallbackAndComplete, locomotionController));
            return;
        }
        locomotionController.GiveWay();
        lastPosition = standingPosition = position; // no hum of movement for a jump
        // Comes after the assignment, since it goes by the position the bot has now.
        locomotionController.RefreshNavAndSceneStateBasedOnCurrentPosition();
        Complete(effect);
    }

    /// <summary>
    /// Lets the error messages be built even when no data was given.
    /// </summary>
    private static string NameOf(UniqueObjectData data) => data == null ? "" : data.UniqueName;
}

/*
 * Turns and leans the bot towards what its look mode asks for. The verbs choose a mode and, where
 * needed, an angle or a thing; LookAtUpdate then has FindLookTarget turn these into a rotation, a
 * threshold and a thing to lean to. The result lands in two shared fields:
 * currentRotationFromLookAt, which holds yaw alone, and currentLeanAngle, which LeanTowards eases
 * separately. Nothing here moves the body: Sway combines both fields when the pose is worked out.
 * Travel that faces its direction overrides the chosen mode for as long as it lasts.
 */
using QuillfenVR;
using QuillfenVR.Brain;

// Turns and leans towards what the bot looks at.
public partial class Bot
{
    /// <summary>
    /// The speed is a share of the remaining turn per second: a step of 0.02 s closes 0.02 * 2.5 =
    /// 5% of it, so turns slow down towards their end. The time is the smoothing time of the lean,
    /// in seconds.
    /// </summary>
    public const float BOT_LOOK_AT_SPEED = 2.5f, BOT_LEAN_ADJUST_TIME = 0.65f;

    // Degrees off that are not worth a turn: from a thing, and from a direction.
    private const float ThingThreshold = 2.5f, DirectionThreshold = 1f;
    /// <summary>
    /// Degrees for the lean, metres for the height difference that still counts as level.
    /// </summary>
    private const float LargestLean = 70f, SameHeight = 0.1f;

    [Authored] private VisibilityEvents bodyVisibilityEvents;

    private LookAtTypes lookAtMode = LookAtTypes.Default;
    /// <summary>
    /// The yaw serves LookAtAngle, and also the default mode where no nav area is close, so an old
    /// angle can come back into use.
    /// </summary>
    private float desiredLookYawAngle, currentLeanAngle, leanVelocity;
    private Transform lookAtTransform;
    /// <summary>
    /// Set if the thing looked at is itself a bot; its GetPosition() is then faced instead of the
    /// transform's position.
    /// </summary>
    private Bot currentBotLookTarget;
    private Quaternion currentRotationFromLookAt = Quaternion.Identity;

    public LookAtTypes CurrentLookMode => lookAtMode;

    /// <summary>What the bot looks at: to be remembered, and set again.</summary>
    public (LookAtTypes Mode, float YawAngle, Transform Thing, Bot Host) Look
    {
        get => (lookAtMode, desiredLookYawAngle, lookAtTransform, currentBotLookTarget);
        set
        {
            (lookAtMode, desiredLookYawAngle, lookAtTransform, currentBotLookTarget) = value;
            // Runs after the fields are restored, because it picks between the two modes again
            // from the present nest type. It also clears the restored thing.
            if (lookAtMode is LookAtTypes.Default or LookAtTypes.LockForward) LookAtDefault(null); // it may have left its nest since
        }
    }

    /// <summary>Where nothing is drawn, nobody can tell, and bots behave as if they were watched.</summary>
    private bool IsBodyVisible => bodyVisibilityEvents == null || bodyVisibilityEvents.IsVisibleByAnyCamera || WorldDrawing.Current is null;

    /// <summary>What the eyes follow; none while the bot looks at nothing in particular.</summary>
    internal Vector3? EyeTarget => lookAtMode switch
    {
        LookAtTypes.Object => lookAtTransform != null ? lookAtTransform.Position : null,
        LookAtTypes.SpecificAngle or LookAtTypes.LockForward => null,
        _ => IsPlayerHeadNearby && playerHead != null ? playerHead.Position : null,
    };

    // ---- verbs ----

    public void LookAtPlayer(BrainEffectInstance effect)
    {
        lookAtMode = LookAtTypes.Player;
        Complete(effect);
    }

    /// <summary>Degrees about the world's y.</summary>
    public void LookAtAngle(BrainEffectInstance effect, float worldAngle)
    {
        (lookAtMode, desiredLookYawAngle) = (LookAtTypes.SpecificAngle, worldAngle);
        Complete(effect);
    }

    public void LookAtDefault(BrainEffectInstance effect)
    {
        lookAtTransform = null;
        // A nest that locks rotation also locks the look, so asking for the default there gives
        // LockForward.
        lookAtMode = currentNestType == NestTypes.LockPositionAndRotation ? LookAtTypes.LockForward : LookAtTypes.Default;
        Complete(effect);
    }

    public void LookAtObject(BrainEffectInstance effect, UniqueObjectData target)
    {
        // The mode changes even if the object is not found. With no transform FindLookTarget then
        // returns false, and the bot keeps its present turn and lean.
        lookAtMode = LookAtTypes.Object;
        var found = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(target);
        if (found != null) (lookAtTransform, currentBotLookTarget) = (found.Transform, found.Get<Bot>());
        else
        {
            Log.Error($"Can't look at object '{(target == null ? "" : target.UniqueName)}' because it doesn't exist!", this);
            lookAtTransform = null;
        }
        Complete(effect);
    }

    public void ForceLookAtUpdate(BrainEffectInstance effect, bool instant)
    {
        // Not instant means one ordinary step, which can still be skipped for an unseen body or a
        // small angle.
        LookAtUpdate(force: instant);
        Complete(effect);
    }

    /// <summary>
    /// Clears the bot target, or an earlier one would still be faced in place of this transform.
    /// </summary>
    public void LookAtTransform(Transform target) => (lookAtMode, lookAtTransform, currentBotLookTarget) = (LookAtTypes.Object, target, null);

    // ---- turning ----

    private void LookAtUpdate(bool force, float maxAutoRotateAngle = 180f)
    {
        // An unseen body saves itself the work. A replica carries on, as does a bot whose renderer
        // is missing or disabled, and a forced update ignores visibility.
        if (!force && !isReplica && bodyRenderer is { Enabled: true } && !IsBodyVisible) return;
        if (!FindLookTarget(out var target, out float threshold, out var leansTo)) return;

        float angle = Quaternion.Angle(currentRotationFromLookAt, target);
        bool isSnapping = locomotionController != null && locomotionController.IsCurrentlySnappingPerfectly;
        // A forced turn goes at once, but by no more than maxAutoRotateAngle: with the target 120
        // degrees off and a limit of 90, Slerp gets 90 / 120 = 0.75. The default of 180 never
        // limits, as two rotations are at most 180 degrees apart.
        if (force)
            ConstrainRotationToLocalUpAxisAndApply(angle <= maxAutoRotateAngle ? target : Quaternion.Slerp(currentRotationFromLookAt, target, maxAutoRotateAngle / angle));
        else if (isSnapping && IsFacingTravel) ConstrainRotationToLocalUpAxisAndApply(target);
        else if (angle >= threshold)
            ConstrainRotationToLocalUpAxisAndApply(Quaternion.Lerp(currentRotationFromLookAt, target, Time.StepLength * BOT_LOOK_AT_SPEED));
        // Runs even if the turn was too small to make, since the lean has its own, finer
        // threshold.
        LeanTowards(leansTo, threshold, snaps: force || (isSnapping && IsFacingTravel));
    }

    private bool IsFacingTravel => locomotionController is { IsLocomoting: true, CurrentPathLookType: BotLocomotion.PathLookTypes.FaceMovementDirection };

    /// <summary>False to stay as it is.</summary>
    private bool FindLookTarget(out Quaternion target, out float threshold, out Transform leansTo)
    {
        (target, threshold, leansTo) = (Quaternion.Identity, DirectionThreshold, null);
        // Comes before the modes, so walking wins over any of them. leansTo stays null, which
        // brings the bot back upright.
        if (IsFacingTravel)
        {
            // Any difference at all is worth a turn while travelling.
            threshold = float.Epsilon;
            var way = locomotionController.GetDesiredForwardBasedOnCurrentDestination();
            // A zero vector has no direction to look in, so the present rotation becomes the
            // target and the angle is 0.
            target = way == Vector3.Zero ? currentRotationFromLookAt : Quaternion.LookRotation(way);
            return true;
        }
        switch (lookAtMode)
        {
            case LookAtTypes.Object:
                return lookAtTransform != null
                    && TryFace(
                        currentBotLookTarget != null ? currentBotLookTarget.GetPosition() : lookAtTransform.Position,
                        lookAtTransform, ref target, ref threshold, ref leansTo);
            case LookAtTypes.SpecificAngle:
                target = Quaternion.Euler(0f, desiredLookYawAngle, 0f);
                return true;
            // Keeps the values set at the top: yaw 0, the direction threshold and nothing to lean
            // to.
            case LookAtTypes.LockForward:
                return true;
            case LookAtTypes.Player:
                return playerHead != null && TryFace(playerHead.Position, playerHead, ref target, ref threshold, ref leansTo);
        }
        // Modes without a case of their own, such as Default, end up here: an interaction comes
        // first, then the nav area's angle, then the last angle asked for.
        if (CurrentInteractionState is InteractionStates.OccupiedByInteraction or InteractionStates.CouldInteract)
        {
            threshold = ThingThreshold;
            if (playerHead != null) TryFace(playerHead.Position, playerHead, ref target, ref threshold, ref leansTo);
            return true;
        }
        var area = locomotionController == null ? null : locomotionController.CurrentClosestNavArea;
        target = Quaternion.Euler(0f, area == null ? desiredLookYawAngle : area.DefaultLookAngle, 0f);
        return true;
    }

    private bool TryFace(Vector3 place, Transform thing, ref Quaternion target, ref float threshold, ref Transform leansTo)
    {
        // Standing exactly on the place leaves no direction. The ref values then stay untouched,
        // and the Object and Player modes pass the false on.
        var way = place - GetPosition();
        if (way == Vector3.Zero) return false;

        (target, threshold, leansTo) = (Quaternion.LookRotation(way, Transform.Up), ThingThreshold, thing);
        return true;
    }

    /// <summary>Only the yaw counts: a bot stays upright.</summary>
    private void ConstrainRotationToLocalUpAxisAndApply(Quaternion rotation) =>
        currentRotationFromLookAt = Quaternion.Euler(0f, Maths.Repeat(rotation.EulerAngles.y, 360f), 0f);

    private void LeanTowards(Transform thing, float threshold, bool snaps)
    {
        // Zero unless the thing is clearly higher or lower, so a null thing straightens the bot.
        float lean = 0f;
        if (thing != null)
        {
            var way = thing.Position - GetPosition();
            // Measured from the floating height without the bob, so that swaying does not feed
            // back into the lean.
            float rise = thing.Position.y - standingPosition.y - currentFloatHeightAboveStanding;
            // A higher thing gives a negative angle: 1 m up at 1 m distance is Atan2(-1, 1) = -45
            // degrees. Straight above would be -90 and is cut to -70.
            if (MathF.Abs(rise) > SameHeight)
                lean = Math.Clamp(MathF.Atan2(-rise, new Vector2(way.x, way.z).Length) * Maths.ToDegrees, -LargestLean, LargestLean);
        }
        // The velocity is cleared as well, or the next smoothing would start with the old speed.
        // Otherwise a fifth of the threshold must be exceeded or met: 0.5 degrees for a thing, 0.2
        // for a direction.
        if (snaps) (currentLeanAngle, leanVelocity) = (lean, 0f);
        else if (Time.Delta > 0f && MathF.Abs(lean - currentLeanAngle) >= threshold / 5f)
            currentLeanAngle = Maths.SmoothDamp(currentLeanAngle, lean, ref leanVelocity, BOT_LEAN_ADJUST_TIME);
    }
}

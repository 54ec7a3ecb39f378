/*
 * Works out where the body hovers and puts it there. FloatHeightUpdate eases the height above
 * standingPosition; CalculateAndApplyPositionAndRotation adds look, lean and sway, lays running
 * animations on top, blends the result into the nest's pose and hands it to Apply. Until that
 * blend there are two poses, free and nest, which take the same animation offsets. Animations come
 * from BotManager's proxies and go back through Release, while the last primary pose is kept here
 * to fade out. The movement sound follows standingPosition alone, so bobbing is silent.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

// Where the body hovers: above its standing position at the player's height, swaying, or carried by what it nests in.
public partial class Bot
{
    /// <summary>Metres that a bot floats below the player's eyes.</summary>
    public const float PLAYER_HEAD_Y_OFFSET = -0.16f;
    /// <summary>
    /// Smoothing time in seconds, not the full length of the change.
    /// </summary>
    public const float BOT_HEIGHT_ADJUST_TIME = 1f;
    public const float ANIMATION_FADE_IN = 0.3f, ANIMATION_FADE_OUT = 0.15f, ANIMATION_CROSSFADE_OUT = 0.85f;

    // On weak hardware the body behind a far copy moves only by so many metres and degrees at a time.
    public const float REPLICA_MOVE_RB_THRESHOLD = 0.1f, REPLICA_ROTATE_RB_THRESHOLD = 7f;

    /// <summary>
    /// The idle motion fades in or out in 1 / 4 = 0.25 s; the bob is 5 mm up and down.
    /// </summary>
    private const float IdleFadePerSecond = 4f, BobHeight = 0.005f;

    // Set in the template: the hum of movement.
    [Authored] private AudioSourceHelper movementAudioSource;
    [Authored] private float minMovementPitch = 0.8f, maxMovementPitch = 1f;
    [Authored] private float secondsToFadeLoopIn = 1f, secondsToFadeLoopOut = 1f;

    /// <summary>Metres in a <see cref="Time.UsualStep"/>.</summary>
    [Authored] private float moveThresholdForSound = 0.001f;

    /// <summary>
    /// lastPosition is the standing position at the previous sound check, not the position of the
    /// body.
    /// </summary>
    private Vector3 standingPosition, rootPositionWhenAwoke, lastPosition;
    private bool isLoopingMovementSoundPlaying, pauseTransformUpdates, animationFrozen;

    private FloatHeightTypes floatMode = FloatHeightTypes.MatchPlayer;
    /// <summary>
    /// The height is what FloatHeightUpdate has eased to so far, in metres above standingPosition;
    /// the velocity is the state its smoothing needs between calls.
    /// </summary>
    private float floatSpecificHeight, currentFloatHeightAboveStanding, currentFloatVelocity;
    private bool isFirstFloatUpdate = true;

    private bool isDoingIdleAnimation = true;
    private float idleAnimationWeight, randomTimeOffset, randomTimeScale = 1f;

    private BotAnimationProxy currentPrimaryAnimation, currentSecondaryAnimation;
    /// <summary>
    /// The pose that the crossfade starts from, relative to the bot: followed while a primary
    /// animation plays and held while the last one fades.
    /// </summary>
    private Vector3 finalPrimaryPosition;
    private Quaternion finalPrimaryRotation = Quaternion.Identity;
    /// <summary>
    /// Minus infinity makes the time since then infinite, so nothing fades before a first animation
    /// has ended.
    /// </summary>
    private float timePrimaryFinished = float.NegativeInfinity;

    private Quaternion rotationWithoutAnimation = Quaternion.Identity, lastWorldRotationSet = Quaternion.Identity, lastReplicaPhysicsRotationSet = Quaternion.Identity;
    /// <summary>
    /// The first is the last pose worked out. The second is the last one written to a replica's
    /// body, which can lag behind.
    /// </summary>
    private Vector3 lastWorldPositionSet, lastReplicaPhysicsPositionSet;

    public Vector3 StandingPosition => standingPosition;
    public void SetStandingPosition(Vector3 position) => standingPosition = position;

    public FloatHeightTypes FloatMode => floatMode;
    public FloatHeightTypes CurrentFloatMode => floatMode;
    /// <summary>
    /// Changes the mode alone. Unlike FloatLockToPivot it leaves the current height as it is.
    /// </summary>
    public void SetFloatMode(FloatHeightTypes mode) => floatMode = mode;

    // ---- verbs ----

    public void FloatMatchPlayer(BrainEffectInstance effect)
    {
        floatMode = FloatHeightTypes.MatchPlayer;
        Complete(effect);
    }

    public void FloatAtHeight(BrainEffectInstance effect, float height)
    {
        (floatMode, floatSpecificHeight) = (FloatHeightTypes.SpecificHeight, height);
        Complete(effect);
    }

    /// <summary>
    /// Sets the height to 0 at once, because FloatHeightUpdate does nothing in this mode and would
    /// not bring it down.
    /// </summary>
    public void FloatLockToPivot(BrainEffectInstance effect)
    {
        (floatMode, currentFloatHeightAboveStanding) = (FloatHeightTypes.LockToPivot, 0f);
        Complete(effect);
    }

    public void SetAnimationFrozen(BrainEffectInstance effect, bool frozen)
    {
        // Asking for the present state again must not restart or stop the levitate effect, but the
        // effect instance is completed either way.
        if (frozen != animationFrozen)
        {
            animationFrozen = frozen;
            if (currentPrimaryAnimation != null) currentPrimaryAnimation.Animation.Enabled = !frozen;
            if (currentSecondaryAnimation != null) currentSecondaryAnimation.Animation.Enabled = !frozen;
            if (frozen && levitateController != null) levitateController.Stop(clear: false);
            else PlayLevitateEffect();
        }
        Complete(effect);
    }

    /// <summary>While paused, whatever the bot hangs on carries it.</summary>
    public void SetTransformUpdatesPaused(BrainEffectInstance effect, bool paused)
    {
        pauseTransformUpdates = paused;
        // Puts the bot at its parent's origin. CalculateAndApplyPositionAndRotation returns early
        // from now on, so nothing here moves it away again.
        if (paused) Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        Complete(effect);
    }

    // ---- height ----

    private void FloatHeightUpdate()
    {
        if (floatMode == FloatHeightTypes.LockToPivot) return;

        // A specific height is scaled by the outfit and is not held to the lens limits below.
        float target = floatSpecificHeight * Outfit.InverseScale;
        if (floatMode == FloatHeightTypes.MatchPlayer)
        {
            // With the floor at 0 and the player's eyes at 1.7 m, the target is 1.7 - 0.16 = 1.54
            // m. Without a player nearby the default height is used.
            target = IsPlayerHeadNearby && playerHead != null ? playerHead.Position.y - standingPosition.y + PLAYER_HEAD_Y_OFFSET : BOT_DEFAULT_LOCAL_Y;
            // With Min outermost, the upper limit wins should the two ever cross.
            if (BotManager.Instance) target = MathF.Min(MathF.Max(target, BotManager.Instance.MinLocalYLens), BotManager.Instance.MaxLocalYLens);
        }
        // The first height is taken as it is, so a new bot does not rise from 0. Later, gaps under
        // 1 cm per second of frame time are left alone: 0.2 mm in a frame of 0.02 s.
        if (isFirstFloatUpdate)
        {
            isFirstFloatUpdate = false;
            currentFloatHeightAboveStanding = target;
        }
        else if (Time.Delta > 0f && MathF.Abs(target - currentFloatHeightAboveStanding) >= 0.01f * Time.Delta)
            currentFloatHeightAboveStanding = Maths.SmoothDamp(currentFloatHeightAboveStanding, target, ref currentFloatVelocity, BOT_HEIGHT_ADJUST_TIME);
    }

    // ---- pose ----

    private void CalculateAndApplyPositionAndRotation()
    {
        if (pauseTransformUpdates) return;

        AdvanceNestingBlend();
        // Has to come before the free pose is built and before AddAnimations, as both use the
        // rotationWithoutAnimation that it sets.
        float bob = Sway();
        var free = new Pose(standingPosition + (Vector3.Up * (currentFloatHeightAboveStanding + bob)), rotationWithoutAnimation);
        // Without a nest to blend with, both poses start out the same.
        var nest = UsesAnyNestingBlend && lastNestingTarget != null ? new Pose(lastNestingTarget.Position, lastNestingTarget.Rotation) : free;
        AddAnimations(ref free, ref nest);
        // Making way changes the free pose alone and is left to real bodies near the player that
        // no nest holds by rotation.
        if (IsPlayerHeadNearby
            && !isReplica
            && currentNestType is NestTypes.None or NestTypes.LockPositionOnly
            && localAvoidanceObstacle is { IsActive: true })
        {
            GiveWay(ref free);
        }
        Apply(BlendIntoNest(free, nest));
    }

    /// <summary>Leans and sways, and gives the metres of the bob that goes with it.</summary>
    private float Sway()
    {
        idleAnimationWeight = Maths.MoveTowards(idleAnimationWeight, isDoingIdleAnimation ? 1f : 0f, IdleFadePerSecond * Time.Delta);
        // Each bot has its own scale and offset, which can keep several from swaying in step. The
        // roll reaches 1 degree to either side.
        float phase = Time.Now * randomTimeScale, roll = idleAnimationWeight * MathF.Sin(phase + randomTimeOffset);
        rotationWithoutAnimation = currentRotationFromLookAt * Quaternion.Euler(currentLeanAngle, 0f, roll);
        // The doubled phase gives two bobs for each sway from side to side. In a full nest the bot
        // does not bob, though it still rolls.
        return UsesFullNestingBlend ? 0f : idleAnimationWeight * BobHeight * MathF.Sin((2f * phase) + randomTimeOffset);
    }

    /// <summary>
    /// Sets only the goal; Sway fades towards it. It has to be called again whenever visibility,
    /// distance or nest type changes.
    /// </summary>
    public void UpdateIdleAnimationBasedOnState() =>
        isDoingIdleAnimation = IsBodyVisible && isNearForIdleAnimation && currentNestType != NestTypes.LockPositionAndRotation;

    private void AddAnimations(ref Pose free, ref Pose nest)
    {
        float sinceFinished = Time.Now - timePrimaryFinished;
        bool isFadingOut = sinceFinished <= ANIMATION_CROSSFADE_OUT;
        // The finished pose goes from full weight to none over 0.85 s, whether or not a new
        // primary animation is already fading in over it.
        if (isFadingOut)
            Add(finalPrimaryPosition, finalPrimaryRotation, 1f - CommonCurves.Ease.Evaluate(sinceFinished / ANIMATION_CROSSFADE_OUT), ref free, ref nest);
        if (currentPrimaryAnimation != null)
        {
            var moved = currentPrimaryAnimation.AnimatingTransform;
            float time = currentPrimaryAnimation.PlaybackTime;
            // While an old pose is still fading, it must not be overwritten by the new animation,
            // or the fade would jump.
            if (!isFadingOut) (finalPrimaryPosition, finalPrimaryRotation) = (moved.LocalPosition, moved.LocalRotation);
            // Only the start is faded here. The end is covered by the crossfade from the final
            // pose.
            Add(moved.LocalPosition, moved.LocalRotation, time <= ANIMATION_FADE_IN ? CommonCurves.Acceleration.Evaluate(time / ANIMATION_FADE_IN) : 1f, ref free, ref nest);
        }
        if (currentSecondaryAnimation != null)
        {
            var moved = currentSecondaryAnimation.AnimatingTransform;
            float time = currentSecondaryAnimation.PlaybackTime, left = currentSecondaryAnimation.Length - time;
            // The smaller of fade-in and fade-out counts. In a 2 s animation the weight is 0.15 /
            // 0.3 = 0.5 at 0.15 s, and 0.05 / 0.15 = 0.33 at 1.95 s.
            Add(moved.LocalPosition, moved.LocalRotation, Maths.Clamp01(MathF.Min(time / ANIMATION_FADE_IN, left / ANIMATION_FADE_OUT)), ref free, ref nest);
        }
    }

    private void Add(Vector3 position, Quaternion rotation, float weight, ref Pose free, ref Pose nest)
    {
        // Scales the offset and turns only part of the way from no rotation; at full weight both
        // stay as they are.
        if (weight < 1f) (position, rotation) = (position * weight, Quaternion.Slerp(Quaternion.Identity, rotation, weight));
        // Each pose is worked out only if the blend will use it. The nest's offset follows its
        // rotation so far, earlier animations included; the free one follows the rotation without
        // any.
        if (UsesAnyNestingBlend) nest = new Pose(nest.Position + (nest.Rotation * position), nest.Rotation * rotation);
        if (!UsesFullNestingBlend) free = new Pose(free.Position + (rotationWithoutAnimation * position), free.Rotation * rotation);
    }

    private void Apply(Pose pose)
    {
        (lastWorldPositionSet, lastWorldRotationSet) = (pose.Position, pose.Rotation);
        cullingGroup?.SetWorldPosition(pose.Position);
        // Only a replica on weak hardware, with an outfit that needs no physics sync, takes the
        // sparing way further down.
        if (!isReplica || !isLowPerformance || Outfit.RequiresPhysicsSync)
        {
            Body.MoveTo(pose.Position);
            Body.TurnTo(pose.Rotation);
            return;
        }
        if (!IsCurrentFrameActionable()) return;

        // Measured from the last pose written, not from the last frame, so slow drift adds up: at
        // 3 cm a time the body follows on the fourth, at 12 cm.
        if (Vector3.Distance(pose.Position, lastReplicaPhysicsPositionSet) >= REPLICA_MOVE_RB_THRESHOLD)
            Body.Position = lastReplicaPhysicsPositionSet = pose.Position;
        if (Quaternion.Angle(pose.Rotation, lastReplicaPhysicsRotationSet) >= REPLICA_ROTATE_RB_THRESHOLD)
            Body.Rotation = lastReplicaPhysicsRotationSet = pose.Rotation;
    }

    private readonly record struct Pose(Vector3 Position, Quaternion Rotation);

    // ---- animations that others start ----

    /// <summary>The last pose of the animation fades out by itself.</summary>
    private void CancelPrimaryAnimationIfNeeded()
    {
        if (currentPrimaryAnimation == null) return;

        // Starts the crossfade in AddAnimations, which fades the final pose from this moment.
        timePrimaryFinished = Time.Now;
        Release(ref currentPrimaryAnimation);
    }

    private void CancelSecondaryAnimationIfNeeded()
    {
        if (currentSecondaryAnimation != null) Release(ref currentSecondaryAnimation);
    }

    private void Release(ref BotAnimationProxy animation)
    {
        // The parameter is the field itself, so the proxy needs a copy before the field is
        // cleared. Clearing and unsubscribing come before Cancel, so that a completion raised by
        // it can't get back in here.
        var done = animation;
        animation = null;
        done.OnPlayCompleted -= AnimationProxyCompleted;
        done.Cancel();
        BotManager.Instance.ReleaseAnimationProxy(done);
    }

    private void AnimationProxyCompleted(BotAnimationProxy proxy, Vector3 lastPosition, Quaternion lastRotation)
    {
        // The exact last pose is stored before the cancel starts fading it. A proxy that is
        // neither of the two changes no animation.
        if (proxy == currentPrimaryAnimation)
        {
            (finalPrimaryPosition, finalPrimaryRotation) = (lastPosition, lastRotation);
            CancelPrimaryAnimationIfNeeded();
        }
        else if (proxy == currentSecondaryAnimation) CancelSecondaryAnimationIfNeeded();
        UpdateIdleAnimationBasedOnState();
    }

    // ---- sound ----

    private void UpdateMovementSound()
    {
        if (movementAudioSource == null) return;

        // The threshold grows with the step: at twice the usual step, 0.001 m becomes 0.002 m.
        // Just after a change of scene group, movement does not count.
        bool isMoving = Vector3.Distance(lastPosition, standingPosition) > moveThresholdForSound * (Time.StepLength / Time.UsualStep)
            && !(MultiSceneController.Instance && MultiSceneController.Instance.HasChangedSceneGroupRecently());
        lastPosition = standingPosition;
        // Only a start or a stop goes on, so the fades are not begun anew each time.
        if (isMoving == isLoopingMovementSoundPlaying) return;

        isLoopingMovementSoundPlaying = isMoving;
        if (!isMoving)
        {
            movementAudioSource.FadeOutAndStop(CommonCurves.InverseEase, secondsToFadeLoopOut);
            return;
        }
        // A sound that is still fading out keeps its pitch and merely swells again; a new pitch is
        // drawn only for a fresh start.
        if (!movementAudioSource.IsPlaying)
        {
            movementAudioSource.PitchScale = SharedRandom.Range(minMovementPitch, maxMovementPitch);
            movementAudioSource.Play();
        }
        movementAudioSource.ApplyVolumeFadeToValue(1f, secondsToFadeLoopIn);
    }
}

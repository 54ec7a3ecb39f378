/*
 * Casts a hook from a rod and fetches it back. isHookDeployed decides what the button does: charge
 * and launch while the hook sits on the rod, reel while it is out. UseUpdate measures the way to
 * the hook and chooses between bringing it home, a quick reel and a steady pull; OnPhysicsStep
 * applies that pull, and OnLateFrame stretches the beam. ReturnHook is the common way home, and
 * undoes what LaunchHook set up.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A rod with a hook on a beam of light: hold the button to charge a cast, let go to throw, hold again to reel in.</summary>
public class GrabberTool : Component, ICastsFar
{
    private const float NeedleReturn = 1f, LiftBoost = 8f;

    /// <summary>Seconds until what the hook holds on to gives way, also without a yank.</summary>
    private const float MostStrain = 1.2f;

    // Set in the template.
    [Authored] private GrabbableItem myGrabbableItem;
    [Authored] private float minCastChargeDuration = 0.1f, maxCastChargeDuration = 2f, maxCastSpeed = 5f;
    [Authored] private float maxCastChargeHapticsIntensity = 600f, reelHapticsIntensity = 300f;
    [Authored] private float reelForce = 2f, hookReelingDrag = 5f;

    /// <summary>So near, a hook comes home by itself, unless it has only just been thrown.</summary>
    [Authored] private float buoyReattachDistance = 0.2f, minHookDeploymentDuration = 0.5f;

    /// <summary>How fast the tip has to be pulled away to fetch the hook at once, and how fast it then comes.</summary>
    [Authored] private float quickReelYankSpeedThreshold = 3f, quickReelSpeed = 8f;
    [Authored] private AttachPoint hookAttachPoint;
    [Authored] private GrabbableHinge castPowerNeedle;
    [Authored] private Transform launchVectorTransform, reelBeamPivot;
    [Authored] private PointVelocityTracker tipVelocityTracker;
    [Authored] private TrajectoryTrailController castTrail;
    [Authored] private AudioSourceHelper stickAudioSourceHelper;
    [Authored] private SoundClip reelBeamSound, chargeSound;

    private HapticInfoObject castChargeHaptic, reelHaptic;
    private GrabberHookController hook;
    /// <summary>
    /// Kept from the launch, so that ReturnHook doesn't report as fished what hung on the hook
    /// before.
    /// </summary>
    private PickupableItem itemOnHookBeforeCast;
    private InteractionHandController holder;
    /// <summary>
    /// What the beam pulls: the hook's own body while it is free, or the body of what it is latched
    /// to. PullTheOther and PullTheHook switch between them.
    /// </summary>
    private Body latchedRb, hookRb;
    /// <summary>
    /// From the beam's pivot to the hook. UseUpdate sets it, and OnPhysicsStep pulls against it.
    /// </summary>
    private Vector3 toHook;
    private Routine chargeCastCoroutine, quickReelCoroutine;
    private float castChargeTime, hookLaunchTime, strain;
    private bool isHookDeployed;

    public bool IsChargingCast => chargeCastCoroutine is { IsRunning: true };
    public bool IsReeling { get; private set; }
    public bool IsCast => isHookDeployed;
    public PickupableItem Catch => !isHookDeployed && hook ? hook.AttachedItem : null;
    private bool IsQuickReeling => quickReelCoroutine is { IsRunning: true };

    protected override void OnCreated()
    {
        (castChargeHaptic, reelHaptic) = (new(maxCastChargeHapticsIntensity) { PulseRateMultiplier = 0f }, new(reelHapticsIntensity));
        castChargeHaptic.SetAsPermanent();
        reelHaptic.SetAsPermanent();
        castTrail.SceneObject.SetActive(false);
        reelBeamPivot.SceneObject.SetActive(false);
        tipVelocityTracker.Enabled = false;
    }

    protected override void OnStarted() => TakeHook();

    private void TakeHook()
    {
        // Needs a hook on the attach point already; with none there, the index fails.
        hook = hookAttachPoint.Attachments[0].ChildItem.Get<GrabberHookController>();
        hook.AttachItem.WorldItem.PickupableItem.Enabled = false;
    }

    protected override void OnEnabled()
    {
        myGrabbableItem.OnGrabbed += Grabbed;
        myGrabbableItem.OnGrabbedUpdate += GrabUpdate;
        myGrabbableItem.OnReleased += Released;
        TeleportManager.Instance.OnTeleport += TakeHookAlong;
        SaveStateManager.Instance?.OnPreprocessSave += KeepHook;
    }

    protected override void OnDisabled()
    {
        myGrabbableItem.OnGrabbed -= Grabbed;
        myGrabbableItem.OnGrabbedUpdate -= GrabUpdate;
        myGrabbableItem.OnReleased -= Released;
        TeleportManager.Instance?.OnTeleport -= TakeHookAlong;
        SaveStateManager.Instance?.OnPreprocessSave -= KeepHook;
    }

    protected override void OnDestroyed()
    {
        // A hook that is out doesn't hang on the rod, and would outlive it.
        if (hook) Destroy(hook.SceneObject);
    }

    /// <summary>A hook that was thrown away, or shredded, grows again.</summary>
    protected override void OnFrame()
    {
        if (hook) return;

        // Whatever still counts on the old hook ends first. The refill has to be immediate,
        // because TakeHook reads the new hook from the attach point right after it.
        quickReelCoroutine?.Stop();
        StopReeling();
        isHookDeployed = tipVelocityTracker.Enabled = false;
        hookAttachPoint.ForceRefill(immediate: true, playAudio: true);
        TakeHook();
    }

    // ---- the button ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand) => holder = hand;

    private void GrabUpdate(GrabbableItem item, InteractionHandController hand)
    {
        var controller = hand.HandController.TrackedController;
        if (controller.GetButtonDown(TrackedController.ControllerButton.InteractCustom)) StartUsing();
        if (controller.GetButtonUp(TrackedController.ControllerButton.InteractCustom)) StopUsing();
        else if (controller.GetButton(TrackedController.ControllerButton.InteractCustom)) UseUpdate();
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        // Letting go in the middle of a charge casts first, if it was long enough, and the hook
        // comes back further down in this same call. The item is dropped before that, so
        // ReturnHook has no catch to report.
        StopUsing();
        if (hook && hook.HasItem) hook.SetItem(null); // none yet on one that was made in this frame, on arrival
        if (isHookDeployed) ReturnHook();
    }

    // It would fall asleep with the place that its guest has left.
    private void TakeHookAlong(TeleportZone to, TeleportZone from)
    {
        if (isHookDeployed) ReturnHook();
    }

    // Each rod comes with its own: a second one would be left out there.
    private void KeepHook(ProposedSave save)
    {
        if (isHookDeployed) ReturnHook();
    }

    private void StartUsing()
    {
        if (isHookDeployed) StartReeling();
        else StartChargingCast();
    }

    private void StopUsing()
    {
        if (isHookDeployed) StopReeling();
        else StopChargingCast();
    }

    // ---- casting ----
    private float Charge => MathF.Min(castChargeTime / maxCastChargeDuration, 1f);

    /// <summary>How the hook flies off now: with the rod, or to what a pointer is on, and no farther.</summary>
    private Vector3 Cast
    {
        get
        {
            // The charge sets the top speed. Without a mark the hook leaves at just that speed,
            // along the launch transform.
            float speed = maxCastSpeed * Charge;
            if (holder.Guide?.Mark is not { } mark) return launchVectorTransform.Forward * speed;

            var from = launchVectorTransform.Position;
            if (Physics.Gravity.y == 0f) return (mark.Place - from).Normalized * speed;

            // A flight time from the distance, then the velocity that covers the way in that time
            // against gravity, plus the mark's own velocity to meet it where it will be. A mark
            // 1.2 m away on the level, with gravity at 9.81, gives about 0.49 s and 3.4 m/s, half
            // forward and half up at 45 degrees. A full charge at a maxCastSpeed of 5 allows that;
            // half a charge cuts it to 2.5, and the hook falls short. Zero gravity is handled
            // above, as it would divide by zero.
            float seconds = MathF.Sqrt(2f * Vector3.Distance(from, mark.Place) / -Physics.Gravity.y);
            return Vector3.ClampLength(((mark.Place - from) / seconds) + mark.Velocity - (Physics.Gravity * (0.5f * seconds)), speed);
        }
    }

    private void StartChargingCast()
    {
        if (IsChargingCast) return;

        castTrail.SceneObject.SetActive(true);
        holder.HapticsController.AddNewHaptic(castChargeHaptic);
        Sound(chargeSound, volume: 0.5f, pitch: 0.3f);
        chargeCastCoroutine = Start(ChargeCast());
    }

    private IEnumerator ChargeCast()
    {
        // Has no end of its own: StopChargingCast stops it, and castChargeTime keeps its last
        // value for the launch. After 1 s of a maxCastChargeDuration of 2, Charge is 0.5 and the
        // pitch 0.5.
        for (castChargeTime = 0f; ; castChargeTime += Time.Delta)
        {
            castChargeHaptic.PulseRateMultiplier = Charge;
            castPowerNeedle.SetNormalizedAxisValue(Charge);
            castTrail.LaunchVelocity = Cast;
            stickAudioSourceHelper.Pitch = 0.3f + (0.4f * Charge);
            yield return null;
        }
    }

    private void StopChargingCast()
    {
        // Also reached when the hook came home while the button was still held: nothing was
        // charged then, so letting go casts nothing.
        if (!IsChargingCast) return;

        chargeCastCoroutine.Stop();
        castTrail.SceneObject.SetActive(false);
        holder.HapticsController.RemoveHaptic(castChargeHaptic);
        stickAudioSourceHelper.Stop();
        if (castChargeTime >= minCastChargeDuration) LaunchHook(Cast);
        castPowerNeedle.TweenToNormalizedAxisValue(0f, NeedleReturn);
    }

    private void LaunchHook(Vector3 velocity)
    {
        // Detached first, because the lines below move the hook by its own body.
        hook.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        hook.AttachItem.WorldItem.PickupableItem.Enabled = true;
        hookRb = hook.AttachItem.Rigidbody;
        hookRb.Velocity = velocity;
        hookRb.Drag = 0f;
        (hookLaunchTime, itemOnHookBeforeCast, isHookDeployed) = (Time.Now, hook.AttachedItem, true);
        tipVelocityTracker.Enabled = true;
        hook.SetThrown(true);
        hook.OnLatched += PullTheOther;
        hook.OnUnlatched += PullTheHook;
    }

    /// <summary>
    /// What it latched to may have no body; then both are null and OnPhysicsStep pulls nothing.
    /// </summary>
    private void PullTheOther(GrabberHookController latched) => (latchedRb, hookRb) = (latched.LatchedTo.Rigidbody, null);
    private void PullTheHook(GrabberHookController free) => (latchedRb, hookRb) = (null, free.AttachItem.Rigidbody);

    // ---- reeling ----
    private void StartReeling()
    {
        if (IsReeling) return;

        IsReeling = hook.IsReeled = true;
        holder.HapticsController.AddNewHaptic(reelHaptic);
        reelBeamPivot.SceneObject.SetActive(true);
        Sound(reelBeamSound, volume: 1f, pitch: 1f);
    }

    private void StopReeling()
    {
        // Lets OnFrame, Released and ReturnHook call this whether or not it reels. The hook may be
        // gone by now, hence the checks on it and its body.
        if (!IsReeling) return;

        IsReeling = false;
        if (hook) hook.IsReeled = false;
        stickAudioSourceHelper.Stop();
        holder.HapticsController.RemoveHaptic(reelHaptic);
        reelBeamPivot.SceneObject.SetActive(false);
        if (hookRb) hookRb.Drag = 0f;
    }

    private void Sound(SoundClip clip, float volume, float pitch)
    {
        (stickAudioSourceHelper.VolumeScale, stickAudioSourceHelper.Pitch) = (volume, pitch);
        stickAudioSourceHelper.Clip = clip;
        stickAudioSourceHelper.Play();
    }

    private void UseUpdate()
    {
        if (!isHookDeployed || !IsReeling || IsQuickReeling) return;

        toHook = hook.Transform.Position - reelBeamPivot.Position;
        // Looked at only while reeling. A hook has to be out for minHookDeploymentDuration first,
        // or reeling right after a cast would end it at the rod's tip.
        if (Time.Now - hookLaunchTime >= minHookDeploymentDuration && toHook.Length < buoyReattachDistance)
        {
            ReturnHook();
            return;
        }
        // Adds up the reeling time on a latched hook; a reeling frame without a latch sets it to
        // 0.
        strain = hook.IsLatched ? strain + Time.Delta : 0f;
        var response = hook.AttachedItemQuickReelResponse;
        // Only the part of the tip's speed that leads away from the hook counts. At 4 m/s straight
        // back it is 4, over a threshold of 3; at 45 degrees it is 2.8, and sideways 0, which
        // aren't enough.
        bool isYanked = -Vector3.Dot(tipVelocityTracker.Velocity, toHook.Normalized) > quickReelYankSpeedThreshold;
        // Ignore holds out against strain as well as a yank. Break drops the item and leaves the
        // hook where it is; Allow, also the answer of an empty hook, brings it in.
        if (response == QuickReelResponse.Ignore || !(isYanked || strain > MostStrain)) return;

        if (response == QuickReelResponse.Break) hook.SetItem(null);
        else quickReelCoroutine = Start(QuickReel());
    }

    protected override void OnPhysicsStep()
    {
        if (!isHookDeployed || !IsReeling || IsQuickReeling) return;

        var pull = -toHook.Normalized;
        // Grows with the steepness: 0.1 becomes 0.18, 0.5 becomes 2.5, and straight up 1 becomes
        // 9. A pull downwards stays as it is.
        if (pull.y > 0f) pull.y *= 1f + (LiftBoost * pull.y); // or nothing would ever get up onto a quay
        if (hookRb)
        {
            hookRb.Drag = hookReelingDrag;
            // Acts on the hook alone, while a latched body is pulled at the point where the hook
            // sits, which can turn it too.
            hookRb.AddForce(pull * reelForce);
        }
        else if (latchedRb) latchedRb.AddForceAt(pull * reelForce, hook.Transform.Position);
    }

    protected override void OnLateFrame()
    {
        if (!IsReeling) return;

        // Measured anew, because UseUpdate leaves toHook alone during a quick reel. The length
        // goes into the beam's z scale.
        var way = hook.Transform.Position - reelBeamPivot.Position;
        reelBeamPivot.Rotation = Quaternion.LookRotation(way);
        reelBeamPivot.LocalScale = MathUtils.SetZ(reelBeamPivot.LocalScale, way.Length);
    }

    private IEnumerator QuickReel()
    {
        var start = hook.Transform.Position;
        float duration = Vector3.Distance(start, reelBeamPivot.Position) / quickReelSpeed;
        // Told before the hook is detached: a FallingLadderController listens only as long as the
        // hook hangs on it.
        hook._NotifyQuickReel();
        if (hook.IsLatched) hook.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        hookRb = hook.AttachItem.Rigidbody;
        // Kinematic, so that forces don't disturb the path. The target is read again at each step
        // and follows a moving rod; the time stays fixed, 0.5 s for 4 m at a quickReelSpeed of 8.
        hookRb.IsKinematic = true;
        try
        {
            yield return Wait.Over(duration, done => hookRb.SetPose(Vector3.Lerp(start, reelBeamPivot.Position, done), hookRb.Rotation));
        }
        finally
        {
            if (hookRb) hookRb.IsKinematic = false;
        }
        ReturnHook();
    }

    private void ReturnHook()
    {
        if (!hook) return;

        quickReelCoroutine?.Stop();
        StopReeling();
        // Unsubscribed before the detach below, or that would call PullTheHook on the way home.
        hook.OnLatched -= PullTheOther;
        hook.OnUnlatched -= PullTheHook;
        if (hook.IsLatched) hook.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        hook.AttachItem.ForceAttachTo(hookAttachPoint, playEffects: true, mute: false);
        hook.AttachItem.WorldItem.PickupableItem.Enabled = false;
        isHookDeployed = tipVelocityTracker.Enabled = false;
        hook.SetThrown(false);
        // Asked last, with the hook back on the rod: only something that wasn't on it at the
        // launch counts as fished.
        if (hook.AttachedItem is { } caught && caught != itemOnHookBeforeCast) caught.WorldItem.Report(WorldEvents.FISHED);
    }
}

/*
 * Drives a small animal through five states with a state machine. Grabs, releases, attaching,
 * blows and the Force methods change the state; the state's routine then sets targets through
 * LocomoteTo, and the subclass's LocomoteAsync moves the body there. The fields home, isTamed and
 * idleMode are shared with the other parts of the class and decide what follows when the critter
 * is switched on, let out or left behind. OnCreated builds the machine, so it must have run before
 * a Force method is called.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>
/// Frozen is the state of one attached to a parent, as in a net; one that merely sits still is
/// Idling.
/// </summary>
public enum CritterState { Frozen, Idling, Fleeing, Held, Flocking }

public enum CritterIdleMode
{
    /// <summary>Sits still, and flees from a hasty hand.</summary>
    Sensitive,

    /// <summary>Sits still, whatever happens.</summary>
    Stealthy,

    /// <summary>Flies round its home.</summary>
    Pathing,
}

public enum CritterFleeMode { Away, UpAndAway, DownAndAway }

/// <summary>A small animal that can be watched, scared, caught and tamed. How it moves is up to its kind.</summary>
/// <remarks>It follows whoever lets it go gently, and comes home when the player goes elsewhere.</remarks>
public abstract partial class CritterController : PropertyItem, ILaidOutAnew
{
    // Set in the template.
    [Authored] private CritterIdleMode idleMode = CritterIdleMode.Sensitive;
    [Authored] private CritterFleeMode fleeMode = CritterFleeMode.Away;
    [Authored] private float fleeDuration = 3f, fleeForceMultiplier = 2f;

    /// <summary>Metres a second; its square is the speed that scares.</summary>
    [Authored] private float releaseSpeedThreshold = 2f;
    /// <summary>
    /// Unlike the release threshold, this is the scaring speed itself: at 2, a blow of 2 m/s is
    /// enough.
    /// </summary>
    [Authored] private float hitSpeedThreshold = 2f;

    // Poses of the animator, which may be missing.
    [Authored] private string frozenAnimStateName = "", heldAnimStateName = "";
    [Authored] private Animator animator;
    [Authored] private MeshRenderer[] styleRenderers = [];
    [Authored] private AttachItem attachItem;
    [Authored] private OneShotEffect hitEffectPrefab;

    // The one while it keeps still, and the one while it doesn't.
    [Authored] private Collider frozenCollider, unfrozenCollider;

    private SimpleStateMachine<CritterState> stateMachine;
    private CritterHome home;
    private Transform playerEyeTransform;
    /// <summary>
    /// Set by flocking and cleared by fleeing. It outlasts being switched off, so OnEnabled can
    /// resume flocking.
    /// </summary>
    private bool isTamed;
    private Vector3? overrideFleeDirection;

    // Where it is on its way to.
    private Routine locomotion;
    private protected Vector3 locoTargetPos;
    private protected Quaternion locoTargetRot;
    private protected float locoForceMultiplier = 1f;

    private protected Animator Animator => animator;
    private protected Body Body => PickupableItem.Rigidbody;
    private PhysicsItem PhysicsItem => PickupableItem.PhysicsItem;

    /// <summary>
    /// Before OnCreated there is no machine, so the state is worked out from the facts. The order
    /// counts: an attached one is Frozen even if tamed, and a tamed one is Flocking even if it has
    /// a home.
    /// </summary>
    public CritterState CurrentState => stateMachine is not null ? stateMachine.CurrentState
        : attachItem.HasParent ? CritterState.Frozen
        : isTamed ? CritterState.Flocking
        : home != null ? CritterState.Idling
        : PickupableItem.IsCurrInHand ? CritterState.Held : CritterState.Fleeing;

    /// <summary>It belongs somewhere, and is there again when its place is built anew.</summary>
    public bool HasHome => home != null;
    bool ILaidOutAnew.IsLaidOutAnew => HasHome;

    /// <summary>
    /// Unlike CurrentState, this says no while the machine hasn't been built, and also for items
    /// that are no critter.
    /// </summary>
    public static bool HasState(WorldItem item, CritterState state) =>
        item.GetPropertyItem<CritterController>() is { stateMachine: { } machine } && machine.CurrentState == state;

    public void ForceIdleState() => stateMachine.ChangeState(CritterState.Idling);
    public void ForceFleeState() => stateMachine.ChangeState(CritterState.Fleeing);
    public void ForceFrozenState() => stateMachine.ChangeState(CritterState.Frozen);
    /// <summary>
    /// Doesn't change an idle routine that is already running: State_Idling reads the mode on
    /// entry, so ForceIdleState has to follow.
    /// </summary>
    public void SetCritterIdleMode(CritterIdleMode mode) => idleMode = mode;
    public void SetOverrideFleeDirection(Vector3 direction) => overrideFleeDirection = direction;

    public void _AssignHome(CritterHome newHome)
    {
        home = newHome;
        if (home.Points is not { Count: > 0 })
            Log.Error($"{this} was assigned a home with no points in it, the critter will throw errors unless the home is fixed ({home})", home.SceneObject);
    }

    /// <summary>
    /// Belongs before the critter wakes: SitAndSense derives its lower limit from the threshold
    /// once, on entry, so a change while it senses would be taken up only in part.
    /// </summary>
    public void CustomizeCritter(WorldItemData worldItemData, CritterIdleMode mode, float detectionRadius, float speedThreshold, Material styleMat)
    {
        Get<WorldItem>().ManualSetData(worldItemData); // it still sleeps
        idleMode = mode;
        bodyPartTrigger.Radius = detectionRadius;
        sensitiveSpeedThreshold = speedThreshold;
        foreach (var renderer in styleRenderers) renderer.SharedMaterial = styleMat;
    }

    // ---- life ----
    protected override void OnCreated()
    {
        base.OnCreated();
        // Kept from creation to destruction, not just while enabled: a critter switched off by
        // Disappear has to hear the teleport that brings it back through Respawn.
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        stateMachine = new(this)
        {
            [CritterState.Frozen] = State_Frozen,
            [CritterState.Idling] = State_Idling,
            [CritterState.Fleeing] = State_Fleeing,
            [CritterState.Held] = State_Held,
            [CritterState.Flocking] = State_Flocking,
        };
        SetFrozen(true);
        PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        if (Body != null) Body.IsKinematic = true;
        playerEyeTransform = Rig.CameraTransform;
        PrepareWarnings();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        PickupableItem.OnGrabbedWasNotSwappedBetweenHands += Item_OnGrabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands += Item_OnReleased;
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        // The state is chosen anew each time it is switched on: attached, then tamed, else idling.
        // A held or fleeing one doesn't resume that.
        stateMachine.ChangeState(attachItem.HasParent ? CritterState.Frozen : isTamed ? CritterState.Flocking : CritterState.Idling);
        stateMachine.Run();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopLocomoting();
        StopPlayingIntermittantSounds();
        stateMachine.Stop();
        PickupableItem.OnGrabbedWasNotSwappedBetweenHands -= Item_OnGrabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands -= Item_OnReleased;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
    }

    // ---- hands, nets and blows ----
    private void Item_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!attachItem.HasParent) stateMachine.ChangeState(CritterState.Held);
    }

    private void Item_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (attachItem.HasParent) return;

        float speed = hand.GetCurrentObjectReleaseVelocity().Length;
        // With the threshold at 2 the limit is 2 × 2 = 4 m/s: let go at 3 it flocks and is tamed,
        // thrown at 5 it flees.
        stateMachine.ChangeState(speed > releaseSpeedThreshold * releaseSpeedThreshold ? CritterState.Fleeing : CritterState.Flocking);
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        // Ends shrinking, growing and movement, which would otherwise go on working on the
        // attached critter.
        StopRoutines();
        stateMachine.ChangeState(CritterState.Frozen);
    }

    /// <summary>
    /// A hand comes first, then taming: a wild one flees as soon as it is let out, unless it is in
    /// a hand.
    /// </summary>
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) =>
        stateMachine.ChangeState(PickupableItem.IsCurrInHand ? CritterState.Held : isTamed ? CritterState.Flocking : CritterState.Fleeing);

    protected override void OnContactBegan(Contact contact)
    {
        // A stealthy or pathing idler takes blows unmoved, as do held, frozen and fleeing ones.
        bool isAlert = CurrentState == CritterState.Flocking || (CurrentState == CritterState.Idling && idleMode == CritterIdleMode.Sensitive);
        if (!IsActive || !isAlert || contact.RelativeVelocity.LengthSquared < hitSpeedThreshold * hitSpeedThreshold) return;

        if (hitEffectPrefab != null) OneShotEffectManager.Instance.PlayEffect(hitEffectPrefab, Transform.Position, Transform.Rotation);
        stateMachine.ChangeState(CritterState.Fleeing);
    }

    // ---- moving ----

    /// <summary>Takes the body to the target, which may change on the way. Ends when the body can't be moved.</summary>
    protected abstract System.Collections.IEnumerator LocomoteAsync();

    public void LocomoteTo(Vector3 position, Quaternion rotation, float forceMultiplier)
    {
        (locoTargetPos, locoTargetRot, locoForceMultiplier) = (position, rotation, forceMultiplier);
        // The running routine reads the new target by itself, so callers may call each frame; one
        // that has ended is started again below.
        if (locomotion is { IsRunning: true }) return;

        // Forces don't move a kinematic body, and OnCreated and GoHome leave it so.
        if (Body != null) Body.IsKinematic = false;
        locomotion = Start(LocomoteAsync());
    }

    public void StopLocomoting()
    {
        Stop(locomotion);
        locomotion = null;
    }

    private void SetFrozen(bool isFrozen) => (frozenCollider.Enabled, unfrozenCollider.Enabled) = (isFrozen, !isFrozen);
}

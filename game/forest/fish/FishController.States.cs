/*
 * Decides what a fish does and runs it as routines of a state machine. CheckFishState picks the
 * state from the hand and the water, and release, changes in the water and waking all call it;
 * ForceJump goes past it. An attached fish has its machine stopped until it comes off. A leap is
 * handed over in jumpParams, and the flopping routine hops towards water until its time is up. On
 * the weakest hardware a check that books itself again swaps colliders by distance.
 */
using System.Collections;
using QuillfenVR;

// What a fish does depends on where it is: in a hand, in which water, or out of it.
public partial class FishController
{
    private const float SecondsUntilGone = 10f, SecondsInTheAir = 5f, Tumble = 0.05f, FaceDistance = 0.5f;

    /// <summary>In no hurry, a fish on land gathers itself first: metres a second, and seconds between two hops.</summary>
    [Authored] private float maxJumpToWaterAllowedSpeed = 0.5f;
    [Authored] private float returnToWaterJumpForce = 10f;
    [Authored] private FloatRange returnToWaterJumpCooldownRange = new(1.5f, 4f);
    [Authored] private float jumpLookAtTurnForce = 3f;

    // On the weakest hardware a fish far away has few colliders and no mouth.
    [Authored] private LODController lodController;
    [Authored] private SceneObject mouthRoot, collidersRoot, lodCollidersRoot;
    [Authored] private float checkColliderLODTime = 0.3f;

    protected SimpleStateMachine<FishState> stateMachine;
    private JumpParams jumpParams;
    private Routine lookAtPointRoutine;
    private BuoyancyFluidArea prevFluidArea;
    private EdibleItemCollectionZone currentWaterBodyEdibleZone;
    private bool invokingRefreshLODColliders, prevUseLODColliders, prevUseMouth;

    public event Action<FishState> OnFishStateChanged = delegate { };

    /// <summary>What it does now, or will do when it wakes.</summary>
    public FishState State => stateMachine.CurrentState;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        (thoughtsUntilZoneCheck, frameWaitIndex) = (Time.FrameCount % 5, Time.FrameCount % 2); // not all at once
        if (Rig && Rig.Head.Alive is { } head) avatar = head.Avatar;
        kissEmoteRequest = new(this, PlayerAvatarEmote.Drinking);

        stateMachine = new(this);
        stateMachine.OnStateChanged += (_, state) => OnFishStateChanged(state);
        stateMachine.RegisterState(FishState.Grabbed, State_Grabbed);
        stateMachine.RegisterState(FishState.Flopping, State_Flopping);
        stateMachine.RegisterState(FishState.SwimRiver, State_SwimRiver);
        stateMachine.RegisterState(FishState.SwimOcean, State_SwimOcean);
        stateMachine.RegisterState(FishState.SwimDeepSea, State_SwimDeepSea);
        stateMachine.RegisterState(FishState.SwimTub, State_SwimTub);
        stateMachine.RegisterState(FishState.SwimPool, State_SwimPool);
        stateMachine.RegisterState(FishState.Jump, State_Jump);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // An attached fish does not run its states; AttachItem_OnDetachedFromParent starts them
        // later.
        if (!attachItem.HasParent) RunStates();
        headTransform = Rig.Head.Transform;
        // Cleared first, or each waking would add the hands once more.
        hands.Clear();
        hands.AddRange(Rig.Hands);
        ReflectFishSettings();

        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        pickupable.OnGrabbed += Pickupable_OnGrabbed;
        pickupable.OnReleased += Pickupable_OnReleased;
        buoyancyBody.OnUnderwaterStateChange += BuoyancyBody_OnUnderwaterStateChange;
        ListenForFood(true);
        canAttemptJumpThisLoop = true;

        if (FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile && lodController != null)
        {
            // Needs headTransform, so it comes after that is set. True applies the roots at once,
            // whatever the flags say, and starts the chain of checks that OnDisabled cancels.
            RefreshLODColliders(true);
            invokingRefreshLODColliders = true;
        }
        PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        // Done last, with the listeners in place; the state that RunStates took up may not fit the
        // place it wakes in.
        if (!attachItem.HasParent) CheckFishState();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        FinishScaleTween();
        stateMachine.Stop();
        lookAtPointRoutine = null;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        pickupable.OnGrabbed -= Pickupable_OnGrabbed;
        pickupable.OnReleased -= Pickupable_OnReleased;
        buoyancyBody.OnUnderwaterStateChange -= BuoyancyBody_OnUnderwaterStateChange;
        ListenForFood(false);
        if (!invokingRefreshLODColliders) return;

        // The check books its own successor and would go on without this.
        TimeManager.CancelInvoke(RefreshLODColliders);
        invokingRefreshLODColliders = false;
    }

    private void RunStates()
    {
        stateMachine.ChangeState(stateMachine.CurrentState);
        stateMachine.Run();
    }

    /// <summary>Does what one does where it is now.</summary>
    public virtual void CheckFishState()
    {
        PhysicsItem.SetUseGravity(true);
        // The hand goes before the water: a fish held under water is Grabbed. In neither, a leap
        // goes on and anything else becomes Flopping.
        if (pickupable.IsCurrInHand) stateMachine.ChangeState(FishState.Grabbed);
        else if (buoyancyBody.IsAnyPercentageUnderwater && buoyancyBody.ActiveFluidArea.Alive is { } water)
        {
            // A kind of water not named here counts as a tub.
            stateMachine.ChangeState(water.AreaBodyType switch
            {
                BuoyancyFluidArea.BodyType.River => FishState.SwimRiver,
                BuoyancyFluidArea.BodyType.Ocean => FishState.SwimOcean,
                BuoyancyFluidArea.BodyType.DeepSea => FishState.SwimDeepSea,
                BuoyancyFluidArea.BodyType.Pool => FishState.SwimPool,
                _ => FishState.SwimTub,
            });
        }
        else if (stateMachine.CurrentState != FishState.Jump) stateMachine.ChangeState(FishState.Flopping);

        // Under water nobody blows a whistle.
        bool isDry = !buoyancyBody.IsAnyPercentageUnderwater;
        if (mouthController.BlowableItemCollectionZone.Alive is { } breath && breath.Enabled != isDry) breath.Enabled = isDry;
    }

    /// <summary>Lets it leap, whatever it was doing; not while it is in the air already.</summary>
    public void ForceJump(JumpParams leap)
    {
        if (stateMachine.CurrentState == FishState.Jump) return;

        StopRoutines();
        lookAtPointRoutine = null;
        PhysicsItem.SetUseGravity(true);
        Jump(leap);
    }

    private void Jump(JumpParams leap)
    {
        // Set before the state changes, as State_Jump reads it when it begins.
        jumpParams = leap;
        stateMachine.ChangeState(FishState.Jump);
    }

    // ---- in the hand, on land, in the air ----
    private IEnumerator State_Grabbed()
    {
        while (true) yield return null;
    }

    private IEnumerator State_Flopping()
    {
        var water = FindNearestWater();
        float left = SecondsUntilGone, cooldown = returnToWaterJumpCooldownRange.Random();
        while (left > 0f)
        {
            if (cooldown <= 0f)
            {
                cooldown = returnToWaterJumpCooldownRange.Random();
                // Too fast at this moment, it skips the hop and waits out a whole new cooldown,
                // 1.5 to 4 seconds by default. Without water it hops in a random direction.
                if (PhysicsItem.HasRigidbody && Body.Velocity.Length < maxJumpToWaterAllowedSpeed)
                    Hop(water is { } there ? (there - Transform.Position).Normalized : SharedRandom.OnSphere);
            }
            else cooldown -= Time.Delta;
            left -= Time.Delta;
            yield return null;
        }

        // Within the player's reach it waits for somebody to help; elsewhere it goes.
        if (ItemRetrievalManager.Instance
            && ItemRetrievalManager.Instance.GetClosestPlayspace(Transform.Position) is { } playspace
            && playspace.ItemsInPlayspace.Contains(pickupable))
        {
            stateMachine.ChangeState(FishState.Flopping);
            yield break;
        }
        OneShotEffectManager.Instance.PlayEffect(transform1FX, Transform.Position);
        Destroy(SceneObject);
    }

    private void Hop(Vector3 way)
    {
        // The upward part is set to 1 whatever the height of the water, so it leaves the ground at
        // 45 degrees or steeper. Straight along x, (1, 0, 0) becomes (0.71, 0.71, 0), and an
        // impulse of 10 gives 7.1 each way.
        way = new Vector3(way.x, 1f, way.z).Normalized;
        Body.AddForce(way * returnToWaterJumpForce, ForceKind.Impulse);
        // The axis lies flat across the path, so it rolls over forwards; straight up, the cross
        // product is zero and it does not tumble.
        Body.AddTorque(Vector3.Cross(Vector3.Up, way) * Tumble, ForceKind.Impulse);
    }

    /// <summary>Half-way from the shore to the middle.</summary>
    private Vector3? FindNearestWater()
    {
        Vector3? nearest = null;
        float least = float.MaxValue;
        if (!BuoyancyManager.Instance) return null;

        foreach (var area in BuoyancyManager.Instance.AllFluidAreas)
        {
            if (area == null || area.Get<Collider>() is not { } shape) continue;

            // The aim lies past the edge, and areas are ranked by it, not by their shore. With the
            // shore at 2 metres and the middle at 10 in one line, it is at 6; a pond with 4 and 6
            // gives 5 and wins, though its shore is farther.
            var place = (shape.ClosestPoint(Transform.Position) + shape.Bounds.center) * 0.5f;
            float distance = Vector3.Distance(place, Transform.Position);
            if (distance < least) (nearest, least) = (place, distance);
        }
        return nearest;
    }

    private IEnumerator State_Jump()
    {
        SetRiverSpline(null);
        if (PhysicsItem.HasRigidbody)
        {
            // Drag would shorten the arc that is worked out next.
            Body.Drag = 0f;
            Body.Velocity = PhysicalProjectilePathPlanner.CalculateProjectileShotVelocity(Body, jumpParams.endPosition, jumpParams.force, out _);
            if (jumpParams.lookAtPos) lookAtPointRoutine = Start(FaceEndOfJump());
            else Body.AddTorque(Transform.Right * -Tumble, ForceKind.Impulse);
        }
        // If water or a hand changes the state first, the lines below are not reached, and
        // FaceEndOfJump ends by its own check of the state.
        yield return Wait.Seconds(SecondsInTheAir);
        Stop(lookAtPointRoutine);
        lookAtPointRoutine = null;
        stateMachine.ChangeState(FishState.Flopping);
    }

    private IEnumerator FaceEndOfJump()
    {
        while (PhysicsItem.HasRigidbody && stateMachine.CurrentState == FishState.Jump)
        {
            TurnWith(jumpLookAtTurnForce * (AnglesTo(jumpParams.endPosition) + AnglesUpright()));
            yield return Wait.PhysicsStep;
        }
        lookAtPointRoutine = null;
    }

    // ---- what happens to it ----
    protected override void OnContactBegan(Contact contact)
    {
        // A bump matters only to a swimming fish; in a hand, on land or in the air it changes
        // nothing here.
        if (stateMachine.CurrentState is not (FishState.SwimRiver or FishState.SwimOcean or FishState.SwimTub or FishState.SwimDeepSea or FishState.SwimPool))
            return;

        SetRiverSpline(null);
        // Only the first point is looked at, by how far it lies along the fish's own forward axis:
        // 0.6 metres ahead counts as a knock on the face, 0.6 to the side gives 0 and does not.
        if (contact.Points.Length > 0 && Vector3.Dot(contact.Points[0].Position - Transform.Position, Transform.Forward) > FaceDistance)
            lastFaceBonkTime = Time.Now;
    }

    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment) => stateMachine.Stop();
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        if (SceneObject.ActiveInHierarchy) RunStates(); // else on waking
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        SetRiverSpline(null);
        canAttemptJumpThisLoop = false;
        stateMachine.ChangeState(FishState.Grabbed);
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // Both times are set before the state is chosen, so a swimming routine that begins at once
        // finds them up to date.
        lastSwimmingMoveTime = lastReleaseTime = Time.Now;
        CheckFishState();
    }

    private void BuoyancyBody_OnUnderwaterStateChange(BuoyancyBodyController body)
    {
        var water = buoyancyBody.ActiveFluidArea;
        // The food zone is fetched only when the area changes; the state is checked at each event,
        // as being under water or not counts too.
        if (water != prevFluidArea)
        {
            currentWaterBodyEdibleZone = water == null ? null : water.EdibleItemCollectionZone;
            if (water == null) SetRiverSpline(null);
            prevFluidArea = water;
        }
        CheckFishState();
    }

    // ---- far away ----
    private void RefreshLODColliders() => RefreshLODColliders(false);

    public void RefreshLODColliders(bool forceUpdate)
    {
        // A fish with its own distance uses that; the rest share the manager's.
        float reach = lodController.OverrideDistance ? lodController.ToggleDistance : LODManager.Instance.DistanceFromZoneCenterMeters;
        bool isFar = Vector3.Distance(Transform.Position, headTransform.Position) > reach;
        bool hasMouth = !isFar || VEROdiravManager.IsAtWork;
        // Switching the roots makes the colliders be worked out again, so it is done only for a
        // change or on demand.
        if (forceUpdate || isFar != prevUseLODColliders || hasMouth != prevUseMouth)
        {
            if (!isFar) SetRiverSpline(null);
            collidersRoot.SetActive(!isFar);
            lodCollidersRoot.SetActive(isFar);
            mouthRoot.SetActive(hasMouth);
            PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
            (prevUseLODColliders, prevUseMouth) = (isFar, hasMouth);
        }
        // Each check books the next, 0.3 seconds later by default; the overload without a
        // parameter then calls this one with false.
        TimeManager.Invoke(RefreshLODColliders, checkColliderLODTime);
    }
}

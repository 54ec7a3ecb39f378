using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.HandTracking;

/// <summary>The space behind the player's shoulders. An empty hand that closes there pulls out the backpack; what a hand lets go there slips into it.</summary>
public class BackpackShoulderZone : Component, IManualUpdate, ICaptionTrigger
{
    /// <summary>Metres before the head: what is farther ahead is not over the shoulder.</summary>
    public const float STOW_DISTANCE_THRESHOLD = 0.15f;
    private const float LargeStowDistance = 0.21f;

    // A bare hand is seen only beside the head, not behind it.
    private static readonly Vector3 ReachOfBareHands = new(0f, 0.003f, -0.102f), FaceForBareHands = new(0f, -0.005f, 0.096f);

    private const float InRangeSeconds = 0.5f, FailMicroseconds = 600f, FailSeconds = 0.03f;

    [Authored] private BackpackController backpackPrefab;

    /// <summary>At work the guest has another one.</summary>
    [Authored] private BackpackController workBackpackPrefab;

    /// <summary>None lets the player have it from the start.</summary>
    [Authored] private GoalData goalToBeCompleteBeforeBackpackIsSpawned, goalToBeCompleteBeforeBackpackIsSpawnedDLC;

    /// <summary>Where a hand is at the backpack, as the head sees it.</summary>
    [Authored] private Bounds reach;

    /// <summary>Around the face nothing counts as over the shoulder.</summary>
    [Authored] private Transform headOccludeStowingPoint;
    [Authored] private float headOccludeStowingRange = 0.23f;

    /// <summary>Sounds come from there, and what doesn't fit comes back from there: so fast ahead, and up.</summary>
    [Authored] private Transform[] shoulderPoints = [];
    [Authored] private Vector2 rejectForce;

    // Metres a second, at which a hand means to put something in: so long, or when it lets go.
    [Authored] private float velocityThresholdForStoring = 4f, velocityThresholdForStoreOnRelease = 6f;
    [Authored] private float timeBelowThresholdBeforeCanStore = 0.1f;
    [Authored] private float inRangeHapticStrength = 500f;
    [Authored] private SoundClip[] soundInRangeWithSpace = [], soundPlacedSuccess = [], soundPlacedFailure = [];

    private static readonly PerWorld<BackpackShoulderZone> LastAwoken = new(static () => null);

    private readonly List<HandAtShoulder> hands = [];
    private int busyHands;
    private BackpackController holidayBackpack;
    private Bounds reachOfControllers;
    private Vector3 faceForControllers;

    public CaptionEvents Captions { get; } = new();

    public static BackpackShoulderZone LastAwokenShoulderZone => LastAwoken.Value;
    public BackpackController Backpack { get; private set; }

    /// <summary>The game has scenes in which the player is not on holiday yet.</summary>
    public static bool IsBackpackUsable => LastAwoken.Value is { HasEarnedBackpack: true }
        && World.Current.Scenes.Active.Name is not (Scenes.LOADING or Scenes.PSVRCALIBRATION or Scenes.TRAVEL_MUSEUM or Scenes.VOID or Scenes.BLANK);

    private bool HasEarnedBackpack =>
        ProgressionManager.Instance is not { CurrentGameMode: ProgressionManager.GameModes.Normal }
        || (VEROdiravManager.IsAtWork ? goalToBeCompleteBeforeBackpackIsSpawnedDLC : goalToBeCompleteBeforeBackpackIsSpawned) is not { IsComplete: false };

    /// <summary>Whether a point of the world is beside or behind the player's head, and not at the face.</summary>
    public static bool IsInStowRange(Vector3 point, bool useLargeStowRange)
    {
        if (LastAwoken.Value.Alive is not { } zone) return false;

        return zone.Transform.ToLocalPoint(point).z <= (useLargeStowRange ? LargeStowDistance : STOW_DISTANCE_THRESHOLD)
            && Vector3.Distance(point, zone.headOccludeStowingPoint.Position) >= zone.headOccludeStowingRange;
    }

    protected override void OnCreated()
    {
        if (LastAwoken.Value) Log.Error("Multiple backpackShoulderZones detected, stow range may not work as expected", this);
        LastAwoken.Value = this;
        (reachOfControllers, faceForControllers) = (reach, headOccludeStowingPoint.LocalPosition);
    }

    protected override void OnEnabled()
    {
        HandTrackingBackpackInput.GrabAttempted += ForceGrab;
        HandTrackingBackpackInput.StowAttempted += Stow;
        Captions.Enable(this);
    }

    protected override void OnDisabled()
    {
        HandTrackingBackpackInput.GrabAttempted -= ForceGrab;
        HandTrackingBackpackInput.StowAttempted -= Stow;
        Captions.Disable(this);
    }

    protected override void OnStarted()
    {
        Backpack = holidayBackpack = Spawn(backpackPrefab);
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode += ChangeBackpack;
        Rig.OnHandTrackingUseChanged += FitReach;
        FitReach(Rig.IsUsingHandTracking);
        foreach (var hand in Rig.Hands)
        {
            hands.Add(new(hand.InteractionHandController, inRangeHapticStrength));
            hand.InteractionHandController.OnGrabFailure += PullOut;
            hand.InteractionHandController.OnGrabSuccess += Hand_OnGrabSuccess;
            hand.InteractionHandController.OnReleasedGrabbable += Hand_OnReleasedGrabbable;
        }
    }

    protected override void OnDestroyed()
    {
        if (VEROdiravManager.Instance.Alive is { } job) job.OnChangedDLCMode -= ChangeBackpack;
        Rig?.OnHandTrackingUseChanged -= FitReach;
    }

    private void FitReach(bool isBare)
    {
        reach = isBare ? reachOfControllers with { center = ReachOfBareHands } : reachOfControllers;
        headOccludeStowingPoint.LocalPosition = isBare ? FaceForBareHands : faceForControllers;
    }

    private static BackpackController Spawn(BackpackController prefab)
    {
        var backpack = SpawnUtils.SpawnFromTemplate(prefab);
        World.Current.Scenes.Keep(backpack.SceneObject);
        backpack.RegisterPersistentItem();
        backpack.SceneObject.SetActive(false);
        return backpack;
    }

    private void ChangeBackpack(bool isAtWork)
    {
        Backpack.Stow(force: true);
        if (Backpack != holidayBackpack) Destroy(Backpack.SceneObject);
        Backpack = isAtWork ? Spawn(workBackpackPrefab) : holidayBackpack;
    }

    // ---- out of it ----
    private void PullOut(InteractionHandController hand)
    {
        if (IsAtBackpack(hand) && !hand.HandController.IsUsingHandTracking(out _)) ForceGrab(hand);
    }

    private bool IsAtBackpack(InteractionHandController hand, bool useLargeStowRange = false) =>
        reach.Contains(Transform.ToLocalPoint(hand.Transform.Position)) && IsInStowRange(hand.Transform.Position, useLargeStowRange);

    /// <summary>Puts the backpack into a hand, wherever either of them is.</summary>
    public void ForceGrab(InteractionHandController hand)
    {
        if (!IsBackpackUsable && !Backpack.IsDeployed) return;

        Backpack.Stow(force: true);
        Backpack.Deploy(hand.Transform.Position + (Vector3.Up * BackpackController.DEPLOY_HEIGHT_VERTICAL_OFFSET), Quaternion.Identity, expectingToBeHeld: true);
        Backpack.SetHandedness(hand.HandController.Handedness == Handedness.Right ? Handedness.Left : Handedness.Right);
        hand.ReGrabGrabbable(Backpack.GrabbableItem);
    }

    // ---- into it ----
    private void Hand_OnGrabSuccess(InteractionHandController hand, GrabbableItem item)
    {
        if (item is not PickupableItem || Of(hand).IsBusy) return;

        Of(hand).IsBusy = true;
        if (++busyHands == 1) UpdateManager.RegisterManualUpdate(this);
    }

    private HandAtShoulder Of(InteractionHandController hand) => hands[hands[0].Hand == hand ? 0 : 1];

    public void ManualUpdate()
    {
        foreach (var side in hands)
        {
            if (!side.IsBusy || side.Hand.CurrGrabbedItem.Alive is not { } held) continue;

            // A mouse opens the backpack instead: its hand only comes by here on its way to the head.
            side.IsInRange = !side.Hand.IsLedByPointer
                && IsAtBackpack(side.Hand, held.HighQualityHandTrackingUpdateOnly && side.Hand.HandController.IsUsingHandTracking(out _));
            float speed = side.Hand.GetSmoothedObjectVelocity().Length;
            side.IsSlowEnoughToLetGo = speed < velocityThresholdForStoreOnRelease;
            if (speed >= velocityThresholdForStoring) side.SlowSince = float.PositiveInfinity;
            else side.SlowSince = MathF.Min(side.SlowSince, Time.RealNow);

            bool isReady = side.IsInRange && Time.RealNow > side.SlowSince + timeBelowThresholdBeforeCanStore;
            if (isReady && !side.HasAnswered) Answer(side, held.WorldItem);
            else if (!isReady) side.Calm();
        }
    }

    /// <summary>The hand feels that the backpack is there, or that it is full.</summary>
    private void Answer(HandAtShoulder side, WorldItem item)
    {
        side.HasAnswered = true;
        if (StowableItem.IsStowBehaviour(item, StowBehaviour.Unstowable)) return;

        if (!IsBackpackUsable || !Backpack.CanStowItem(item))
        {
            Refuse(side, item);
            return;
        }
        side.Feel(side.InRange);
        PlayAtShoulder(soundInRangeWithSpace, side.Hand.Transform.Position);
        if (IsPalmAtBackpack(side.Hand)) Stow(item, side.Hand);
    }

    private static bool IsPalmAtBackpack(InteractionHandController hand) =>
        hand.HandController.IsUsingHandTracking(out var bare) && bare.IsPalmFacingBackpackStowRange;

    /// <summary>A bare hand feels nothing, and hears it instead.</summary>
    private void Refuse(HandAtShoulder side, WorldItem item)
    {
        if (!IsBackpackUsable) return;

        side.Feel(side.Fail);
        if (IsPalmAtBackpack(side.Hand)
            && StowableItem.IsStowBehaviour(item, StowBehaviour.InventoryItem)
            && item.GetPropertyItem<AttachItem>() is not ({ HasParent: true } or { BestParentCandidate: not null }))
        {
            PlayAtShoulder(soundPlacedFailure, item.Transform.Position);
        }
    }

    private void Hand_OnReleasedGrabbable(InteractionHandController hand, GrabbableItem item)
    {
        var side = Of(hand);
        if (!side.IsBusy) return;

        side.Calm();
        side.IsBusy = false;
        if (--busyHands == 0) UpdateManager.UnRegisterManualUpdate(this);
        if (item && side.IsInRange && side.IsSlowEnoughToLetGo && IsBackpackUsable && !hand.HandController.IsUsingHandTracking(out _)) PutAway(item.WorldItem, hand);
        side.IsInRange = false;
    }

    /// <summary>A bare hand can't be seen there, nor how it opens. What the backpack won't take stays in it.</summary>
    private void Stow(WorldItem item, InteractionHandController hand)
    {
        if (!item || item.PickupableItem == null || StowableItem.IsStowBehaviour(item, StowBehaviour.Unstowable)) return;

        if (!IsBackpackUsable || !Backpack.CanStowItem(item))
        {
            Refuse(Of(hand), item);
            return;
        }
        hand.TryRelease(applyReleaseForces: false, forced: true);
        PutAway(item, hand);
    }

    private void PutAway(WorldItem item, InteractionHandController hand)
    {
        var behaviour = StowableItem.GetStowBehaviour(item);
        if (behaviour is StowBehaviour.Unstowable or StowBehaviour.AttachPoint) return;

        var position = item.Transform.Position;
        item = OutOfMeltingIce(item);
        bool isIn = behaviour == StowBehaviour.Camera || Backpack.TryStowItem(item);
        if (behaviour == StowBehaviour.Camera) Backpack.ReturnCameraToPreferredSlot();
        if (isIn) PlayAtShoulder(soundPlacedSuccess, position);
        else if (behaviour == StowBehaviour.InventoryItem) ThrowBack(item);
        else return;

        AnalyticsManager.CustomEvent(
            isIn ? AnalyticsEvents.EVENT_BACKPACK_STOW_SHOULDER : AnalyticsEvents.EVENT_BACKPACK_STOW_SHOULDER_FAIL,
            [AnalyticsEvents.DATA_BACKPACK_STOW_SHOULDER_HAND, AnalyticsEvents.DATA_ITEM_NAME], [hand.HandController.Handedness.ToString(), item.Data.ItemName]);
    }

    /// <summary>Only what was in it is kept: the rest would be water by the next time.</summary>
    private static WorldItem OutOfMeltingIce(WorldItem item)
    {
        if (item.GetPropertyItem<IceBlockWithItem>() is not { IsMelting: true } block) return item;

        block.OnItemReleasedPreDestroy += (_, released) => item = released;
        block.SceneObject.SetActive(false); // which ends the melting at once
        return item;
    }

    /// <summary>Over the shoulder again, so that the player sees it.</summary>
    private void ThrowBack(WorldItem item)
    {
        if (AttachItem.IsItemAttachedToParent(item)) return;

        PlayAtShoulder(soundPlacedFailure, item.Transform.Position);
        var shoulder = NearestShoulder(item.Transform.Position);
        if (item.PickupableItem == null || item.PickupableItem.Rigidbody.Alive is not { } body) return;

        body.Position = shoulder.Position;
        (body.Velocity, body.AngularVelocity) = ((shoulder.Forward * rejectForce.x) + (shoulder.Up * rejectForce.y), Vector3.Zero);
    }

    private Transform NearestShoulder(Vector3 position) => shoulderPoints.MinBy(p => Vector3.Distance(p.Position, position));

    private void PlayAtShoulder(SoundClip[] clips, Vector3 position)
    {
        if (clips.Length == 0 || !AudioManager.Instance) return;

        var shoulder = NearestShoulder(position);
        AudioManager.Instance.Play(MathUtils.Random(clips), shoulder.Position, out var source);
        if (source == null) return;

        AudioManager.Instance.SetTemporaryAudioSourceTargetTransform(source, shoulder);
        Captions.Begin(this, source);
    }

    /// <summary>What a hand with something in it does behind the shoulder.</summary>
    private sealed class HandAtShoulder(InteractionHandController hand, float strength)
    {
        public readonly HapticInfoObject InRange = new(strength, InRangeSeconds), Fail = new(FailMicroseconds, FailSeconds);
        public bool IsBusy, IsInRange, IsSlowEnoughToLetGo, HasAnswered;
        public float SlowSince = float.PositiveInfinity;

        public InteractionHandController Hand => hand;

        public void Feel(HapticInfoObject haptic) => hand.HapticsController.Play(haptic);

        public void Calm()
        {
            if (!HasAnswered) return;

            HasAnswered = false;
            hand.HapticsController.RemoveHaptic(InRange);
        }
    }
}

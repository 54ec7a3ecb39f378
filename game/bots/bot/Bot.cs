using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A robot host: hovers, speaks, looks and travels as its brain wants. Its senses and limbs are components of their own.</summary>
/// <remarks>Verbs for brains can also be called by code, with no effect. What a verb needs and
/// can't find, it does without: brains never wait in vain.</remarks>
public partial class Bot : BrainControlledModule, IManualUpdate, IManualFixedUpdate, IKeptClear, IWantsSelfie
{
    public enum FloatHeightTypes { MatchPlayer, SpecificHeight, LockToPivot }
    public enum LookAtTypes { Player, Object, SpecificAngle, Default, LockForward }
    public enum NestTypes { None, LockPositionAndRotation, ParentToTarget, LockPositionOnly }
    public enum InteractionStates { CannotInteract, OccupiedByInteraction, OccupiedButNotInteracting, CouldInteract }
    public enum InteractionImportance { None = -100, Silent = -50, Normal = 0, AboveNormal = 5, Important = 10 }
    public enum EffectLocation { Face, Inventory }
    public enum InterestRadiusTypes { RegardingHeldOrThrownItems, OnlyRegardingHeldItems, OnlyRegardingThrownItems }
    public enum ItemOfInterestTypes { Inventory, Sight, Global }

    // Metres above the standing position.
    public const float BOT_DEFAULT_MIN_LOCAL_Y = 0.8f, BOT_DEFAULT_LOCAL_Y = 1.5f, BOT_DEFAULT_MAX_LOCAL_Y = 2f;

    /// <summary>Bots out of sight take turns over so many frames where the hardware is weak.</summary>
    public const int MOVEMENT_UPDATE_FRAME_SPLIT = 10;
    public const float BOT_LOOK_AT_PLAYER_MAX_DIST = 3.6f, IDLE_ANIMATION_MAX_DIST = 9f;

    private const float FaceRadius = 0.2f, CullingRadius = 0.6f, SecondsBetweenDistanceChecks = 0.25f;

    private static readonly Vector3 BetweenEyes = new(0f, 0.2f, 0f);
    private static readonly PerWorld<int> FRAME_SPLIT_COUNTER = new();

    // Set in the template: the satellites.
    [Authored] private BotVoiceController voiceController;
    [Authored] private BotFaceController faceController;
    [Authored] private BotInventoryController inventoryController;
    [Authored] private BotLocomotion locomotionController;
    [Authored] private LocalAvoidanceObstacle localAvoidanceObstacle;

    // What the bot is.
    [Authored] private WorldItem worldItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private UniqueObject uniqueObject;

    // Its body, and a still copy of that for far away.
    [Authored] private SceneObject physicalBotRoot;
    [Authored] private Replica replicaBot;
    [Authored] private SceneObject fxContainer;
    [Authored] private Renderer bodyRenderer;
    [Authored] private BotHoverEffect levitateController;

    /// <summary>What it takes for the player's head; the rig's unless set.</summary>
    [Authored] private Transform playerHead;
    [Authored] private float halfFramerateLookAndAudioDistance = 6f;
    [Authored] private bool useReplicaOptimization = true;

    private bool isLowPerformance, hasRunThisFrame;
    private int frameSplitIndex, halfFramerateCounter;
    private float distanceFromPlayer, lastDistanceCheck;
    private float? lodDistanceOverride;
    private bool isNearForIdleAnimation;
    private Vector3 positionThisFrame, bodyPosition;
    private MultiCameraCullingGroup cullingGroup;

    public BotVoiceController VoiceController => voiceController;
    public BotFaceController FaceController => faceController;
    public BotInventoryController InventoryController => inventoryController;
    public BotLocomotion LocomotionController => locomotionController;
    public WorldItem WorldItem => worldItem;
    public PhysicsItem PhysicsItem => physicsItem;
    public UniqueObject UniqueObject => uniqueObject;
    public BotActorState ActorState => BotActorState.Of(worldItem);
    internal Transform PlayerHead => playerHead;

    /// <summary>The player stands in a zone nearby.</summary>
    public bool IsPlayerHeadNearby { get; private set; }

    /// <summary>What others say is not written over the face.</summary>
    Vector3 IKeptClear.Middle => faceController != null ? faceController.Transform.ToWorldPoint(BetweenEyes) : Transform.Position;
    Vector2 IKeptClear.HalfSize => new(FaceRadius, FaceRadius);
    float IKeptClear.FarthestReader => 12f; // one knows a face from afar
    bool IKeptClear.IsFace => true;

    private Body Body => physicsItem.PrimaryRigidbody;
    private static TeleportManager Teleports => TeleportManager.Instance;

    /// <summary>The kind changes with the costume.</summary>
    public WorldItemData GetCurrentWorldItemData() => worldItem.Data;

    public Vector3 GetPosition() => isReplica && isLowPerformance ? lastWorldPositionSet : bodyPosition;

    // ---- life ----

    /// <summary>Makes a bot fresh from its template somebody in particular. It may still be asleep.</summary>
    /// <param name="startRotation">None turns it towards the player.</param>
    public void Setup(
        BrainData brain, WorldItemData kind, UniqueObjectData identity, BotCostumeData costume, bool changesCostumeAtOnce, bool usesReplica, Quaternion startRotation)
    {
        if (kind != null) worldItem.ManualSetData(kind);
        if (identity != null)
        {
            uniqueObject.ManualChangeUniqueObjectData(identity);
            SceneObject.Name = identity.UniqueName;
            if (replicaBot != null) replicaBot.SceneObject.Name = identity.UniqueName + "_ReplicaBot";
        }
        if (brain != null)
        {
            FindParentInstance();
            ParentInstance.ManualSetBrain(brain); // what it remembers is saved under the bot's name
        }
        if (costume != null) (currentCostumeData, startInstantCostumeChange) = (costume, changesCostumeAtOnce);
        if (startRotation != Quaternion.Identity)
        {
            currentRotationFromLookAt = startRotation;
            desiredLookYawAngle = Maths.Repeat(startRotation.EulerAngles.y, 360f);
        }
        useReplicaOptimization = usesReplica;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        physicsItem.AwakeIfNeeded();
        isLowPerformance = FenPlatformManager.IsPerformanceLevelBelowStandard;
        standingPosition = lastPosition = positionThisFrame = bodyPosition = rootPositionWhenAwoke = Transform.Position;
        randomTimeOffset = SharedRandom.Range(0f, 1f);
        randomTimeScale = SharedRandom.Range(0.7f, 1.3f);
        if (playerHead == null && Rig) playerHead = Rig.Head.Transform;
        if (playerHead != null && currentRotationFromLookAt == Quaternion.Identity && playerHead.Position != standingPosition)
            ConstrainRotationToLocalUpAxisAndApply(Quaternion.LookRotation(playerHead.Position - standingPosition));
        Transform.Rotation = currentRotationFromLookAt;
        SetUpAttention();
        if (isLowPerformance && CustomCullingManager.Instance) cullingGroup = CustomCullingManager.Instance.CreateCullingGroup(CullingRadius);
        ParentInstance.OnInstanceStatusControllerCreated += _ => SetInteractionState(InteractionStates.CannotInteract); // who begins anew is in no talk
    }

    protected override void OnEnabled()
    {
        hasRunThisFrame = false;
        frameSplitIndex = FRAME_SPLIT_COUNTER.Value;
        FRAME_SPLIT_COUNTER.Value = (frameSplitIndex + 1) % MOVEMENT_UPDATE_FRAME_SPLIT;
        ListenToVoice(true);
        wantedFace?.Invoke();
        ListenToPlayer(true);
        if (locomotionController != null) locomotionController.OnClosestNavAreaChanged += ClosestNavAreaChanged;
        UpdateIdleAnimationBasedOnState();
        if (Teleports)
        {
            Teleports.OnTeleport += PlayerTeleported;
            TimeManager.Invoke(OptimizeLevitateAudioSourceByDistance, 1f);
        }
        TimeManager.Invoke(PlayLevitateEffect, 0.5f);
        BotManager.Instance?.RegisterBot(this);
        CaptionManager.Instance?.KeptClear.Add(this);
        UpdateManager.RegisterManualUpdate(this);
        UpdateManager.RegisterManualFixedUpdate(this);
        if (isLowPerformance && replicaBot != null) replicaBot.Transform.SetParent(this.GetTransientSceneRoot());
        Outfit.ResetPoints();
        if (wantedCostume != null) ChangeCostume(null, wantedCostume, playEffects: false);
        CalculateAndApplyPositionAndRotation();
    }

    protected override void OnStarted()
    {
        PutOnFirstCostume();
        UpdateIdleAnimationBasedOnState();
        if (movementAudioSource != null) movementAudioSource.VolumeScale = 0f;
        UpdateShouldBeReplica(force: true);
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        UpdateManager.UnRegisterManualFixedUpdate(this);
        CaptionManager.Instance?.KeptClear.Remove(this);
        ListenToVoice(false);
        if (faceController != null) faceController.SetEmote(BotFaceEmote.Idle, force: true);
        ListenToPlayer(false);
        if (locomotionController != null) locomotionController.OnClosestNavAreaChanged -= ClosestNavAreaChanged;
        StopHandDetectionIfNeeded();
        SetGazedAt(false); // nobody tells a sleeping bot that the player looks away
        currentNestingBlendTime = 0f; // a blend under way is over when the bot is back
        if (Teleports) Teleports.OnTeleport -= PlayerTeleported;
        if (BotManager.Instance)
        {
            CancelPrimaryAnimationIfNeeded();
            CancelSecondaryAnimationIfNeeded();
            BotManager.Instance.UnregisterBot(this);
        }
        if (isLowPerformance) TimeManager.Invoke(ReclaimReplica, 0.001f);
    }

    protected override void OnDestroyed()
    {
        Outfit.Leave();
        if (cullingGroup is not null) CustomCullingManager.Instance?.ReleaseCullingGroup(cullingGroup);
        cullingGroup = null;
        // Seen from afar, these hang elsewhere.
        if (replicaBot != null) Destroy(replicaBot.SceneObject);
        if (physicalBotRoot != null) Destroy(physicalBotRoot);
        base.OnDestroyed();
    }

    // ---- each frame ----

    void IManualUpdate.ManualUpdate()
    {
        positionThisFrame = Transform.Position;
        hasRunThisFrame = false;
        RefreshDistanceThresholds(force: false);
        LookForGuest();
        FloatHeightUpdate();
        if (isReplica && isLowPerformance && IsPoseDue) replicaBot.Transform.SetPose(lastWorldPositionSet, lastWorldRotationSet);
    }

    /// <summary>Moves on the first physics step of a frame: more would be seen by nobody.</summary>
    void IManualFixedUpdate.ManualFixedUpdate()
    {
        bodyPosition = Body.Position;
        if (hasRunThisFrame || !ShouldRunInternalUpdateThisFrame()) return;

        hasRunThisFrame = true;
        if (AreLookAndAudioDue()) LookAtUpdate(force: false);
        if (IsPoseDue) CalculateAndApplyPositionAndRotation();
        if (AreLookAndAudioDue()) UpdateMovementSound();
    }

    public bool IsCurrentFrameActionable() => Time.FrameCount % MOVEMENT_UPDATE_FRAME_SPLIT == frameSplitIndex;
    public bool ShouldRunInternalUpdateThisFrame() => !(isReplica && isForcingReplicaToBeHidden);

    private bool IsPoseDue => cullingGroup is null || cullingGroup.IsVisible || IsCurrentFrameActionable();

    /// <summary>On weak hardware both share a third of the calls while the bot is far.</summary>
    private bool AreLookAndAudioDue()
    {
        if (!isLowPerformance || distanceFromPlayer <= halfFramerateLookAndAudioDistance) return true;

        halfFramerateCounter = (halfFramerateCounter + 1) % 3;
        return halfFramerateCounter == 0;
    }

    /// <summary>Looks how far the player is. It is their zone that counts, not the head.</summary>
    public void RefreshDistanceThresholds(bool force)
    {
        if (!force && Time.RealNow - lastDistanceCheck <= SecondsBetweenDistanceChecks) return;

        lastDistanceCheck = Time.RealNow;
        if (!Teleports || Teleports.CurrentZone == null) return;

        distanceFromPlayer = Vector3.Distance(Teleports.CurrentZone.Transform.Position, force ? Transform.Position : positionThisFrame);
        OptimizeLevitateAudioSourceByDistance();
        bool isNear = distanceFromPlayer <= (lodDistanceOverride ?? BOT_LOOK_AT_PLAYER_MAX_DIST);
        if (isNear != IsPlayerHeadNearby)
        {
            IsPlayerHeadNearby = isNear;
            UpdateShouldBeReplica(force: false);
            UpdateCouldInteractBasedOnCurrentState();
        }
        bool isNearForIdle = distanceFromPlayer <= IDLE_ANIMATION_MAX_DIST;
        if (isNearForIdle == isNearForIdleAnimation) return;

        isNearForIdleAnimation = isNearForIdle;
        UpdateIdleAnimationBasedOnState();
    }

    /// <summary>Metres within which the player counts as near.</summary>
    public void SetLODDistanceOverride(float metres) => lodDistanceOverride = metres;

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        RefreshDistanceThresholds(force: true);
        VoiceController.PlayerMoved(distanceFromPlayer);
        UpdateAttentionStateBasedOnInteractionPossibility();
        UpdateCouldInteractBasedOnCurrentState();
        LookAtUpdate(force: true, maxAutoRotateAngle: 60f);
    }

    private void ClosestNavAreaChanged(BotLocomotion locomotion, NavNetworkArea area) => OptimizeLevitateAudioSourceByDistance();

    private void PlayLevitateEffect()
    {
        if (SceneObject.ActiveInHierarchy && !animationFrozen && levitateController != null) levitateController.Play();
    }

    public void OptimizeLevitateAudioSourceByDistance()
    {
        if (levitateController != null) levitateController.UpdateDistanceFromPlayer(distanceFromPlayer);
    }
}

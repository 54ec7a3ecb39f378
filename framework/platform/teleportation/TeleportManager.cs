using System.Collections;
using AddressableHandler;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Teleportation;

/// <summary>Moves the player, and what they hold, from one zone to another.</summary>
public partial class TeleportManager : SingletonBehaviour<TeleportManager>, IManualLateUpdate
{
    /// <summary>Real seconds from arrival until the view fades in.</summary>
    public const float MIN_BLACK_SCREEN_TIME = 0.1f;
    public const float MAX_SECONDS_TO_PROCESS_WORLDITEMS_PER_TELEPORT = 0.2f;

    /// <summary>Seconds for fading out and in together.</summary>
    [Authored] private float blinkDuration = 0.2f;
    [Authored] private SoundClip teleportSoundEffect;
    [Authored] private AudioSourceHelper teleportSoundPreset;

    private readonly string[] analyticsDataStrings = [AnalyticsEvents.DATA_PREVIOUS_ZONE, AnalyticsEvents.DATA_CURRENT_ZONE], analyticsEventStrings = new string[2];
    private Routine teleportCoroutine;
    private LensRequest<float> pauseRequest;
    private int latestJourney;
    private bool playerTeleportingEnabled = true, isTravelling, isLeaving, updatingOrigin;

    /// <summary>Always the zone to go to first, then the one that is left: null at the first teleport of a run.</summary>
    public delegate void TeleportHandler(TeleportZone to, TeleportZone from);

    // In the order in which a teleport raises them.
    public event Action<TeleportZone, TeleportZone, float> OnTeleportFadeOutBegan;
    public event TeleportHandler OnTeleportFadeOutFinished;
    public event TeleportHandler OnWillTeleport;

    /// <summary>The play space lies in the new place, with what the hands brought. No time has passed there yet: who is
    /// to stand otherwise than before does so now, or would push what stands there.</summary>
    public event TeleportHandler OnPlaced;
    public event TeleportHandler OnJustBeforeTeleport;
    public event TeleportHandler OnTeleport;

    public TeleportZone CurrentZone { get; private set; }

    /// <summary>Where the play space stands: on a journey, already a little before the player counts as there.</summary>
    internal TeleportZone ZoneOfOrigin { get; private set; }

    /// <summary>Where the player is, or was before setting out for another group of scenes: who quits on the way comes back there.</summary>
    public TeleportZone LatestStay { get; private set; }
    public TeleportZoneData CurrentZoneData => CurrentZone == null ? null : CurrentZone.TeleportZoneData;
    public float BlinkDuration => blinkDuration;
    public bool IsTeleporting => isTravelling;

    /// <summary>The player stands in the new place and sees nothing yet: there is time to wake it.</summary>
    public bool IsArriving { get; private set; }

    /// <summary>On the way to another group of scenes, where only that way's own end may put the player.</summary>
    public bool IsBetweenGroups => isLeaving || MultiSceneController.Instance is { IsChangingScene: true };

    private static QuillfenVRStorage Storage => QuillfenVRStorage.Instance;
    private static MasterHMDAndInputController Rig => Storage.MasterHMDAndInputController;

    protected override void OnCreated()
    {
        base.OnCreated();
        pauseRequest = new LensRequest<float>(this, 0f);
        SetUpAiming();
    }

    protected override void OnEnabled()
    {
        Rig.OnUniformScaleChanged += MasterHMDAndInputController_OnUniformScaleChanged;
        UpdateManager.RegisterManualLateUpdate(this);
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualLateUpdate(this);
        if (Storage && Rig != null) Rig.OnUniformScaleChanged -= MasterHMDAndInputController_OnUniformScaleChanged;
    }

    public void SetPlayerTeleportingAllowed(bool isAllowed) => playerTeleportingEnabled = isAllowed;

    public Routine Teleport(TeleportZoneData zoneData, bool instant) =>
        Teleport(UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportZone>(zoneData), instant);

    /// <summary>Takes the player to a zone. Null when that isn't allowed, or another journey is under way.</summary>
    /// <param name="instant">Without a fade, a sound or a save.</param>
    public Routine Teleport(TeleportZone zone, bool instant) =>
        playerTeleportingEnabled && !IsTeleporting && !IsBetweenGroups && zone != null && !IsLeftBehind(zone) ? SetOut(zone, instant) : null;

    /// <summary>Its scene sleeps, and only the way to another group wakes it: who was to send the player there comes too late.</summary>
    private static bool IsLeftBehind(TeleportZone zone) => zone.GetSceneController() is { SceneObject.ActiveInHierarchy: false };

    /// <summary>Leaves a teleport where it is. One that has arrived goes on.</summary>
    public void CancelTeleport()
    {
        if (!IsBetweenGroups) GiveWay();
    }

    /// <summary>The player is taken to another group of scenes: no teleport under way has a say in where they are.</summary>
    internal void GiveWay()
    {
        if (!IsTeleporting) return;

        Stop(teleportCoroutine);
        isTravelling = false;
    }

    /// <summary>The end of the way to another group.</summary>
    internal Routine Arrive(TeleportZoneData zone)
    {
        GiveWay();
        return UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportZone>(zone).Alive is { } place ? SetOut(place, instant: true) : null;
    }

    private Routine SetOut(TeleportZone zone, bool instant) => teleportCoroutine = Start(TeleportAsync(zone, instant));

    /// <remarks>Nothing that fails on the way, here or with those who listen, may leave the player in the dark.</remarks>
    private IEnumerator TeleportAsync(TeleportZone zone, bool instant)
    {
        int journey = ++latestJourney;
        isTravelling = true;
        var previous = CurrentZone;
        var link = previous == null ? null : GetLinkByDatas(previous.TeleportZoneData, zone.TeleportZoneData);
        float blackScreenTime = link?.BlackScreenTime ?? 0f;
        bool leadsAway = zone.PointType == TeleportZone.TeleportPointTypes.SceneLink;
        bool changesScene = previous != null && zone.GetSceneController() != previous.GetSceneController();
        Routine cover = null;
        try
        {
            OnTeleportFadeOutBegan.Raise(l => l(zone, previous, blackScreenTime));
            if (!instant)
            {
                PlayAtHead(teleportSoundEffect);
                if (link?.SoundsFrom(previous.TeleportZoneData) is { Count: > 0 } sounds) PlayAtHead(MathUtils.Random(sounds));
                cover = Rig.ScreenFader.FadeOut(blinkDuration * 0.5f, leadsAway, FadeContext.Teleport, FadePriority.Low, leadsAway || changesScene, turnOffHmdCamera: true);
                yield return cover;
                if (blackScreenTime > 0f) yield return Wait.Seconds(blackScreenTime);
                GameUtils.CollectYoungGarbage();
                yield return null;

                // On its own: whatever fails in it, the player arrives.
                if (zone.GetAbove<ScenePlace>()?.Near is { } place) yield return Start(place.BuildRestInSteps());
                yield return null;
            }
            OnTeleportFadeOutFinished.Raise(l => l(zone, previous));
            OnWillTeleport.Raise(l => l(zone, previous));
            isLeaving = leadsAway;
            var origin = Rig.Origin.ToWorld;
            Guard.Run(() => PlaceOrigin(zone));
            Guard.Run(() => Report(zone, previous));
            LockHands(true);
            foreach (var hand in Rig.Hands) Guard.Run(() => TakeAlong(hand.InteractionHandController, zone, previous, origin));
            OnPlaced.Raise(l => l(zone, previous));
            yield return null;

            if (previous != null) Guard.Run(() => Leave(previous, zone));
            yield return null;

            CurrentZone = zone;
            if (!leadsAway) LatestStay = zone;
            Guard.Run(() => zone.PlayerEntered(previous));
            OnJustBeforeTeleport.Raise(l => l(zone, previous));
            IsArriving = !instant || IsBetweenGroups;
            OnTeleport.Raise(l => l(zone, previous));
            IsArriving &= !instant;
            foreach (var hand in Rig.Hands) Guard.Run(() => MoveIn(hand.InteractionHandController, zone));

            // From here on the player may be sent on within the place, though this journey still has some things to put in order.
            isTravelling = false;
            if (!instant) yield return FinishInTheDark(mustSave: leadsAway || changesScene);

            isLeaving = false;
            bool isCalledAway = leadsAway && MultiSceneController.Instance.IsChangingScene; // by something else, meanwhile
            var change = !leadsAway || isCalledAway ? null : MultiSceneController.Instance.DoSceneGroupTransition(
                zone.LinkedSceneName, blinkDuration * 0.5f, blinkDuration * 0.5f, zone.LinkedSceneDestinationZone, needToFadeOut: instant);
            if (change is not null) yield return change;
            else if (journey == latestJourney && !isCalledAway)
            {
                if (zone != null) World.Current.Scenes.Active = zone.SceneObject.Scene;
                if (!instant && AddressableAsyncOperationHandleManager.LoadInProgress) yield return MultiSceneController.WaitForAddressables();
            }
        }
        finally
        {
            if (journey == latestJourney) isTravelling = isLeaving = false;
            LockHands(false);
            if (Rig) Rig.ScreenFader.Uncover(cover, blinkDuration * 0.5f, FadeContext.Teleport, leadsAway || changesScene);
        }
        if (CurrentZone != null) EngineCrashReporter.SetUserMetadata("Zone", CurrentZone.Name);
        if (previous == null || CurrentZone == null) yield break;

        (analyticsEventStrings[0], analyticsEventStrings[1]) = (previous.Name, CurrentZone.Name);
        AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_TELEPORT, analyticsDataStrings, analyticsEventStrings);
    }

    private static void Leave(TeleportZone previous, TeleportZone next)
    {
        TellBody(Rig.Head.Get<PhysicsItem>());
        TellBody(Rig.Head.HeadFollower == null ? null : Rig.Head.HeadFollower.PhysicsItem);
        previous.PlayerExited(next);
    }

    /// <summary>What would make the game stutter is done while the player sees nothing.</summary>
    private IEnumerator FinishInTheDark(bool mustSave)
    {
        var saves = SaveStateManager.Instance;
        Storage.TimeScaleLens.AddRequest(pauseRequest); // a table may be there before the floor
        try
        {
            do yield return null;
            while (World.Current.IsAwakening);
            IsArriving = false;
            yield return null;

            if (saves && (mustSave || saves.SaveNextTeleport))
            {
                yield return Start(saves.SaveInSteps());
                yield return null;
            }
        }
        finally
        {
            Storage.TimeScaleLens.RemoveRequest(pauseRequest);
            IsArriving = false;
        }
        float arrival = Time.RealNow;
        yield return null; // what was built for the arrival has just begun to live: one long frame less
        Guard.Run(static () => WorldItemTrackingManager.Instance.RebuildDirtyWorldItems(MAX_SECONDS_TO_PROCESS_WORLDITEMS_PER_TELEPORT));
        yield return Wait.RealSeconds(arrival + MIN_BLACK_SCREEN_TIME - Time.RealNow);
    }

    private void PlayAtHead(SoundClip clip, float volume = 1f)
    {
        if (clip != null) AudioManager.Instance.Play(clip, teleportSoundPreset, headTransform.Position, volume);
    }

    private static void Report(TeleportZone zone, TeleportZone previous)
    {
        var head = Rig.Head.WorldItem == null ? null : Rig.Head.WorldItem.Data;
        var events = WorldEventsManager.Instance;
        if (previous != null) events.EventOccurredItemAppliedToItem(head, previous.WorldItemData, WorldEvents.TELEPORTED_FROM);
        events.EventOccurredItemAppliedToItem(head, zone.WorldItemData, WorldEvents.TELEPORTED_TO);
        events.EventOccurredSingleItem(head, WorldEvents.TELEPORTED);
        if (zone.PointType == TeleportZone.TeleportPointTypes.SceneLink)
            AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_SCENE_LOAD, AnalyticsEvents.DATA_SCENE_NAME, zone.TeleportZoneData.FriendlyName);
    }

    // ---- the rig ----
    private void PlaceOrigin(TeleportZone zone)
    {
        var origin = Rig.Origin;
        updatingOrigin = true;
        try
        {
            float scale = zone.Transform.WorldScale.x;
            if (Rig.IsScaled) Rig.ApplyUniformScaling(scale * origin.LocalScale.x);
            else origin.LocalScale = Vector3.One * scale;
            PutOriginOn(zone);
            ZoneOfOrigin = zone;
        }
        finally
        {
            updatingOrigin = false;
        }
    }

    private static void PutOriginOn(TeleportZone zone)
    {
        var (position, rotation) = GetOriginOn(zone, Rig.UniformScale);
        Rig.Origin.SetPose(position, rotation);
    }

    /// <summary>The play space may lie beside its middle, and be turned: towards every zone in the same way.</summary>
    private static (Vector3 Position, Quaternion Rotation) GetOriginOn(TeleportZone zone, float scale)
    {
        var rotation = zone.Transform.Rotation;
        return (zone.Position + (rotation * Storage.PlayspacePositionalOffset * scale), rotation * Storage.PlayspaceRotationalOffset);
    }

    private void MasterHMDAndInputController_OnUniformScaleChanged(MasterHMDAndInputController hmd, float scale)
    {
        if (CurrentZone != null && !IsTeleporting && !IsBetweenGroups && !updatingOrigin) PutOriginOn(CurrentZone);
    }

    // ---- the hands ----
    private static void LockHands(bool locked)
    {
        foreach (var hand in Rig.Hands) hand.InteractionHandController.SetJointLocked(locked);
    }

    private static void TakeAlong(InteractionHandController hand, TeleportZone zone, TeleportZone previous, in Matrix4x4 origin)
    {
        hand.BringFollower();
        if (previous == null) return;

        if (hand.CurrGrabbedItem.Alive is { } held)
        {
            var carried = GetCarriedItem(held);
            if (carried != null && !IsFixed(carried)) Carry(carried, held, hand, zone, previous, origin);
            else if (carried != null || TeleportSettingsForItem.AllowReleaseAsFallbackBehaviour(held.WorldItem))
                hand.TryRelease(applyReleaseForces: false, forced: true);
            if (hand.IsGrabbableCurrInHand) TellBody(hand.CurrGrabbedItem.PhysicsItem);
        }
        TellBody(hand.Follower == null ? null : hand.Follower.PhysicsItem);
        TellBody(hand.HandPhysicsItem);
    }

    /// <summary>It stays as it lies in the hand, also for who was just being carried about the zone they leave.</summary>
    private static void Carry(
        PickupableItem carried, GrabbableItem held, InteractionHandController hand, TeleportZone zone, TeleportZone previous, in Matrix4x4 origin)
    {
        bool isOfNoScene = carried.SceneObject.Scene.BuildIndex < 0;
        if (isOfNoScene && MultiSceneController.Instance is { IsChangingScene: true }) return; // it is laid into the hand when the new place is there

        var pose = Rig.Origin.ToWorld * origin.Inverse * carried.Transform.ToWorld;
        carried.Transform.SetPose(pose.Position, Quaternion.LookRotation(pose.Vector(Vector3.Forward), pose.Vector(Vector3.Up)));
        if (isOfNoScene) return; // it goes everywhere

        carried.Transform.SetParent(zone.GetSceneController().TransientRoot);
        if (!hand.IsGrabbableCurrInHand)
        {
            Log.Error($"Grabbed item was parented to an inactive transient root when moving from {previous} to {zone}", zone);
            return;
        }
        held.WorldItem.Report(WorldEvents.TELEPORTED);
        if (carried != held) carried.WorldItem.Report(WorldEvents.TELEPORTED);
    }

    /// <summary>A place sleeps until the player is there: only then can what came along belong to it.</summary>
    private static void MoveIn(InteractionHandController hand, TeleportZone zone)
    {
        if (hand.CurrGrabbedItem is not { } held
            || !held
            || GetCarriedItem(held) is not { } carried
            || IsFixed(carried)
            || carried.SceneObject.Scene.BuildIndex < 0)
        {
            return;
        }

        var home = zone.GetTransientSceneRoot();
        if (home.SceneObject.ActiveInHierarchy) carried.Transform.SetParent(home);
    }

    private static bool IsFixed(PickupableItem item) =>
        item is PositionalGrabbableController
        || item.WorldItem.StaysInPlace
        || AttachItem.IsItemAttachedToParent(item.WorldItem);

    private static void TellBody(PhysicsItem item)
    {
        if (item != null) item.FireTeleportEvent();
    }

    /// <summary>The free thing that goes along with a hand: the held one, or the one that it is a part of,
    /// as the lid of a box. Null when the hand holds on to the place, as to a door: it lets go, for that stays behind.</summary>
    public static PickupableItem GetCarriedItem(GrabbableItem held)
    {
        if (held is PickupableItem item) return item;

        return held.TryGet<GrabbableHinge>(out _) && held.TryGet(out Joint joint) && joint.ConnectedBody != null
            ? joint.ConnectedBody.Get<PickupableItem>()
            : null;
    }
}

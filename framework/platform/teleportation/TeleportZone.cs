using PSC;
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Teleportation;

/// <summary>One place where the player can stand. A teleport puts the middle of the play space here.</summary>
public class TeleportZone : Component
{
    public enum TeleportPointTypes
    {
        TeleportZone,

        /// <summary>Leads into another group of scenes.</summary>
        SceneLink,
    }

    /// <summary>Width and depth of the play space, unless the room has been laid out for another.</summary>
    public static readonly Vector2 DEFAULT_LAYOUT_SIZE = new(2.4f, 1.8f);
    public const float ROOM_HEIGHT = 2.5f;
    private const float UsualShadowDistance = 7.5f;

    [Authored] private TeleportZoneData teleportZoneData;

    /// <summary>Left out, that of the place around it.</summary>
    [Authored] private WorldItemData worldItemData;

    /// <summary>The zone is part of a vehicle, which takes the player along.</summary>
    [Authored] private bool canMove;

    /// <summary>The player can aim at the room above the zone. Otherwise only at scenery that stands for it.</summary>
    [Authored] private bool generateRoomTrigger = true;
    [Authored] private Vector3 generatedRoomTriggerScaleFactor = Vector3.One;

    /// <summary>A spot in a room: from the other rooms of the house, one goes to the room as a whole.</summary>
    [Authored] private bool isSpotInRoom;

    /// <summary>Whoever goes here is led on at once, and can reach nothing.</summary>
    [Authored] private bool isPassage;

    /// <summary>Metres around the player.</summary>
    [Authored] private float shadowDistanceWhileInZone = UsualShadowDistance;
    [Authored] private bool overrideShadowDistance;

    /// <summary>How far shadows are seen on weak hardware; -1 for as far as elsewhere.</summary>
    [Authored] private float lowPerformanceShadowDistance = -1f;

    // How lost items come back to the player here.
    [Authored] private float itemDropOffHeight = 0.4f;
    [Authored] private Vector3 itemLostThresholdSize = new(4.8f, 3f, 4.1f), itemLostThresholdOffset = new(0f, -0.25f, 0f);
    [Authored] private bool nudgeItemsInOnArrival, debugItemRetrieval;

    /// <summary>How many degrees who arrives without a headset looks down; more where all there is to do lies on a table.</summary>
    [Authored] private float firstLookDown = 16f;

    [Authored] private TeleportPointTypes pointType;
    [Authored] private string linkedSceneName = "";
    [Authored] private TeleportZoneData linkedSceneDestinationZone;

    private BoxCollider boxCollider;
    private string title;

    public delegate void FocusHandler(TeleportZone zone, bool linkIsEnabled);
    public delegate void PresenceHandler(TeleportZone zone, TeleportZone otherZone);

    /// <summary>The player began to aim at the zone, or the link to it was opened or closed meanwhile.</summary>
    public event FocusHandler OnFocusStarted;
    public event FocusHandler OnFocusStopped;

    /// <summary>With the zone that the player came from.</summary>
    public event PresenceHandler OnPlayerEntered;

    /// <summary>With the zone that the player goes to.</summary>
    public event PresenceHandler OnPlayerExited;
    public event Action<TeleportZone> OnRepositioned;

    public TeleportZoneData TeleportZoneData
    {
        get => teleportZoneData;
        set
        {
            teleportZoneData = value;
            if (value != null) SceneObject.Name = value.UniqueName;
        }
    }

    /// <summary>What whoever looks for a way reads. It changes where a path leads to one place today and to another tomorrow.</summary>
    public string Title { get => title ?? teleportZoneData.FriendlyName; set => title = value; }

    public WorldItemData WorldItemData { get => worldItemData; set => worldItemData = value; }
    public WorldItem WorldItem { get; private set; }
    public UniqueObject UniqueObject { get; private set; }
    public bool CanMove { get => canMove; set => canMove = value; }
    public bool IsSpotInRoom => isSpotInRoom;
    public bool IsPassage => isPassage;
    public bool GenerateRoomTrigger { get => generateRoomTrigger; set => generateRoomTrigger = value; }
    public Vector3 GeneratedRoomTriggerScaleFactor { get => generatedRoomTriggerScaleFactor; set => generatedRoomTriggerScaleFactor = value; }
    public bool OverrideShadowDistance { get => overrideShadowDistance; set => overrideShadowDistance = value; }
    public float ShadowDistanceWhileInZone { get => shadowDistanceWhileInZone; set => shadowDistanceWhileInZone = value; }
    public float LowPerformanceShadowDistance { get => lowPerformanceShadowDistance; set => lowPerformanceShadowDistance = value; }
    public float ItemDropOffHeight { get => itemDropOffHeight; set => itemDropOffHeight = value; }
    public Vector3 ItemLostThresholdSize { get => itemLostThresholdSize; set => itemLostThresholdSize = value; }
    public Vector3 ItemLostThresholdOffset { get => itemLostThresholdOffset; set => itemLostThresholdOffset = value; }
    public bool NudgeItemsInOnArrival { get => nudgeItemsInOnArrival; set => nudgeItemsInOnArrival = value; }
    public bool DebugItemRetrieval { get => debugItemRetrieval; set => debugItemRetrieval = value; }
    public float FirstLookDown => firstLookDown;
    public TeleportPointTypes PointType { get => pointType; set => pointType = value; }
    public string LinkedSceneName { get => linkedSceneName; set => linkedSceneName = value; }
    public TeleportZoneData LinkedSceneDestinationZone { get => linkedSceneDestinationZone; set => linkedSceneDestinationZone = value; }

    /// <summary>What players aim at from elsewhere, where something stands for the zone: doors, gates and signposts.</summary>
    internal List<Transform> Signs { get; } = [];
    public bool IsFocused { get; private set; }
    public bool IsFocusLinkActive { get; private set; }

    public Vector3 Position => Transform.Position;
    public Vector3 Rotation => Transform.Rotation.EulerAngles;
    public float ScaleFactor => Transform.LocalScale.x;

    private static Vector2 LayoutSize => Room.HasActiveConfiguration ? Room.ActiveRoom.Configuration.SizeInMeters : DEFAULT_LAYOUT_SIZE;

    // ---- set-up: by the network, or by whoever makes a zone while the game runs ----
    public void SetupSelf()
    {
        if (worldItemData == null && GetAbove<ScenePlace>(includeInactive: true) is { } place) worldItemData = place.Kind;
        WorldItem = Add<DynamicWorldItem>();
        WorldItem.ManualSetData(worldItemData);
        UniqueObject = Add<UniqueObject>();
        UniqueObject.ManualChangeUniqueObjectData(teleportZoneData);
        GenerateRoomTriggerIfNeeded();
    }

    public void BasicSetup(TeleportZoneData uniqueData, WorldItemData worldItemData, TeleportPointTypes type)
    {
        (teleportZoneData, this.worldItemData, pointType) = (uniqueData, worldItemData, type);
        SetupSelf();
    }

    public void SetupManually(TeleportZoneData uniqueData, WorldItemData worldItemData, bool canMove)
    {
        this.canMove = canMove;
        BasicSetup(uniqueData, worldItemData, TeleportPointTypes.TeleportZone);
    }

    private void GenerateRoomTriggerIfNeeded()
    {
        if (!generateRoomTrigger) return;

        var (room, scale) = (LayoutSize, generatedRoomTriggerScaleFactor);
        SceneObject.Layer = Layers.TELEPORT_ZONE_INT;
        boxCollider = Add<BoxCollider>();
        boxCollider.IsTrigger = true;
        boxCollider.Size = new Vector3(room.x * scale.x, ROOM_HEIGHT * scale.y, room.y * scale.z);
        boxCollider.Center = new Vector3(0f, boxCollider.Size.y * 0.5f, 0f);
        Add<TeleportZonePointer>().Zone = this;
    }

    protected override void OnCreated()
    {
        if (!overrideShadowDistance) shadowDistanceWhileInZone = UsualShadowDistance;
        else if (FenPlatformManager.IsPerformanceLevelBelowStandard && lowPerformanceShadowDistance != -1f)
            shadowDistanceWhileInZone = lowPerformanceShadowDistance;
    }

    // ---- aiming ----
    public void StartFocus(bool activeLink)
    {
        if (IsFocused && IsFocusLinkActive == activeLink) return;

        (IsFocused, IsFocusLinkActive) = (true, activeLink);
        OnFocusStarted?.Invoke(this, activeLink);
        WorldEventsManager.Instance?.EventOccurredSingleItem(worldItemData, activeLink ? WorldEvents.TELEPORT_FOCUS_STARTED_VALID : WorldEvents.TELEPORT_FOCUS_STARTED_INVALID);
    }

    public void StopFocus()
    {
        if (!IsFocused) return;

        IsFocused = false;
        OnFocusStopped?.Invoke(this, IsFocusLinkActive);
    }

    // ---- presence ----
    public void PlayerEntered(TeleportZone enteredFrom)
    {
        // Nobody aims at the place where they stand, nor should it stop them from aiming farther.
        if (boxCollider != null) boxCollider.Enabled = false;
        if (WorldDrawing.Current is { } drawing) drawing.ShadowReach = shadowDistanceWhileInZone / UsualShadowDistance;
        OnPlayerEntered?.Invoke(this, enteredFrom);
    }

    public void PlayerExited(TeleportZone exitedTo)
    {
        if (boxCollider != null) boxCollider.Enabled = true;
        OnPlayerExited?.Invoke(this, exitedTo);
    }

    // ---- moving ----
    public void RepositionZone(Vector3 position) => RepositionZone(position, Quaternion.Identity);

    /// <summary>Moves the zone, and the player if they stand in it, with what they hold.</summary>
    public void RepositionZone(Vector3 position, Quaternion rotation)
    {
        if (TeleportManager.Instance && TeleportManager.Instance.CurrentZone == this)
        {
            Rig.Origin.SetPose(position, rotation);
            Rig.Origin.LocalScale = Transform.WorldScale;
            foreach (var hand in Rig.Hands) TakeAlong(hand.InteractionHandController, Rig.Origin);
        }
        Transform.SetPose(position, rotation);
        OnRepositioned?.Invoke(this);
    }

    private void TakeAlong(InteractionHandController hand, Transform origin)
    {
        if (!hand.IsGrabbableCurrInHand) return;

        var carried = TeleportManager.GetCarriedItem(hand.CurrGrabbedItem);
        if (carried != null) MimicTransform.Mimic(carried.Transform, Transform, carried.Transform, origin, mirrorZ: false);
        else if (!hand.CurrGrabbedItem.TryGet<GrabbableHinge>(out _) || !hand.CurrGrabbedItem.TryGet<Joint>(out _))
            hand.TryRelease(applyReleaseForces: false, forced: true);
    }

    /// <summary>The room above the zone. Neither its rotation nor its scale enters.</summary>
    public Bounds GetWorldSpaceBounds()
    {
        var room = LayoutSize;
        return new Bounds(Position + new Vector3(0f, ROOM_HEIGHT * 0.5f, 0f), new Vector3(room.x, ROOM_HEIGHT, room.y) * 0.5f);
    }
}

/// <summary>Aiming at the collider beside it selects a zone.</summary>
public class TeleportZonePointer : Component
{
    [Authored] private TeleportZone zone;

    public TeleportZone Zone { get => zone; set => zone = value; }

    /// <summary>What the collider belongs to; null where the zone itself is aimed at.</summary>
    public TeleportScenery Scenery { get; set; }

    public bool HasInIt(Collider collider) => Scenery is { } scenery && collider.Transform.IsBelow(scenery.Transform);
}

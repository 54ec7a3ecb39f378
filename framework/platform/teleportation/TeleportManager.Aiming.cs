using QuillfenVR.SceneManagement;

namespace QuillfenVR.Teleportation;

/// <summary>How the player points at the place to go to, where it isn't by looking at it.</summary>
public interface ITeleportAim
{
    Ray Ray { get; }

    /// <summary>From the middle of the picture, in halves of its height: a name that is shown there is meant, whatever lies behind it.</summary>
    Vector2 Spot { get; }

    /// <summary>Where the door, gate or sign leads that the player pointed at before the names of all places came up over it; null for none.</summary>
    TeleportZone Way { get; }

    /// <summary>Degrees by which the player may miss a place.</summary>
    float Tolerance { get; }

    /// <summary>Where the player will stand in the play space.</summary>
    Vector3 Standing { get; }

    /// <summary>The player wants to go there. Off, they only look where the ways lead.</summary>
    bool IsMeant { get; }
}

// The player holds the button, looks at a zone and lets go.
public partial class TeleportManager
{
    public const float MAX_SEEK_DISTANCE = 50f;
    private const float InvalidSoundVolume = 0.3f, ThingsOnDoor = 0.3f, SteepestFloor = 0.7f, WidestRoom = 6f;

    /// <summary>A shorter press is a mistake.</summary>
    [Authored] private float teleportButtonDelaySeconds = 0.3f;
    [Authored] private TeleportTargetMarkerController targetMarkerPrefab;
    [Authored] private Material teleportHighlightMaterial, invalidTeleportHighlightMaterial;
    [Authored] private SoundClip invalidTeleportSound;

    private readonly bool[] isPressingTeleportButton = new bool[2];
    private readonly RayHit[] inTheWay = new RayHit[16], ways = new RayHit[16];
    private Transform headTransform;
    private int layerMask;
    private TeleportTargetMarkerController targetMarker;
    private float teleportButtonTime;
    private int lastFrameInvalidSound = -1;

    /// <summary>Null for the head.</summary>
    public ITeleportAim Aim { get; set; }

    /// <summary>The place whose name the player points at.</summary>
    public TeleportZone Named { get; set; }
    public TeleportZone CurrentlyHighlightedZone { get; private set; }
    public TeleportZoneData CurrentlyHighlightedZoneData => CurrentlyHighlightedZone == null ? null : CurrentlyHighlightedZone.TeleportZoneData;
    public bool IsCurrentlyHighlightedLinkActive { get; private set; }
    public bool IsPressingTeleportButton => isPressingTeleportButton[0] || isPressingTeleportButton[1];
    public Material TeleportHighlightMaterial => teleportHighlightMaterial;
    public Material InvalidTeleportHighlightMaterial => invalidTeleportHighlightMaterial;

    private void SetUpAiming()
    {
        layerMask = BitmaskBuilder.BuildIncluding(Layers.TELEPORT_ZONE_INT);
        headTransform = Rig.Head.Transform;
        if (targetMarkerPrefab == null) return;

        targetMarker = SpawnUtils.SpawnFromTemplate(targetMarkerPrefab);
        SetTargetMarkerVisible(false);
    }

    public bool GetTeleportButtonState(int handIndex)
    {
        if (handIndex is not (0 or 1) || IsTeleporting || MultiSceneController.Instance.HasChangedSceneGroupRecently()) return false;

        var controller = Rig.Hands[handIndex].TrackedController;
        bool sticksCountToo = FenPlatformManager.CurrentHardware == HardwareType.Rift || FenPlatformManager.IsAndroidMobile();
        return controller.GetButton(TrackedController.ControllerButton.Trackpad)
            || (sticksCountToo && controller.GetButton(TrackedController.ControllerButton.Joystick));
    }

    public void ManualLateUpdate()
    {
        var (left, right) = (playerTeleportingEnabled && GetTeleportButtonState(0), playerTeleportingEnabled && GetTeleportButtonState(1));
        if ((isPressingTeleportButton[0] && !left) || (isPressingTeleportButton[1] && !right)) LetGo();
        else if (!IsPressingTeleportButton && (left || right)) DeselectAllZones();

        (isPressingTeleportButton[0], isPressingTeleportButton[1]) = (left, right);
        teleportButtonTime = IsPressingTeleportButton ? teleportButtonTime + Time.Delta : 0f;
        if (IsPressingTeleportButton) UpdateZoneSelection();

        if (CurrentZone != null && CurrentZone.CanMove) Rig.Origin.SetPose(CurrentZone.Position, CurrentZone.Transform.Rotation);
        if (CurrentlyHighlightedZone != null && targetMarker != null) targetMarker.Transform.Position = WhereHeadWillBe(CurrentlyHighlightedZone);
    }

    /// <summary>On the floor of the zone.</summary>
    private Vector3 WhereHeadWillBe(TeleportZone zone)
    {
        var standing = Aim?.Standing ?? Rig.Origin.ToLocalPoint(Rig.CameraTransform.Position);
        var (middle, turn) = GetOriginOn(zone, Rig.UniformScale);
        return MathUtils.SetY(middle + (turn * standing * Rig.UniformScale), zone.Position.y);
    }

    private void LetGo()
    {
        bool isMeant = (!Rig.IsUsingHandTracking || Rig.IsHandTrackedTeleportConfirmed) && teleportButtonTime >= teleportButtonDelaySeconds;
        var zone = CurrentlyHighlightedZone;
        if (isMeant && zone != null && zone != CurrentZone && IsLinkBetweenZonesActive(CurrentZone, zone)) Teleport(zone, instant: false);
        CallOff();
    }

    /// <summary>The place that the player aims at is no longer chosen.</summary>
    public void CallOff()
    {
        DeselectAllZones();
        CurrentlyHighlightedZone = null;
        SetTargetMarkerVisible(false);
    }

    private void DeselectAllZones()
    {
        foreach (var network in registeredNetworks) network.DeselectAllZones();
    }

    private TeleportZone GetZoneCurrentlyBeingLookedAt()
    {
        if (Aim is { IsMeant: false }) return null;
        if ((Aim?.Way ?? Named).Alive is { } meant) return meant;

        var ray = Aim?.Ray ?? new Ray(headTransform.Position, headTransform.Forward);
        bool hits = Physics.Raycast(ray.origin, ray.direction, out var hit, MAX_SEEK_DISTANCE, layerMask, triggers: true);
        if (hits && hit.Collider.TryGet(out TeleportZonePointer first) && first.Scenery == null && FindSeen(ray) is { } seen) hit = seen;
        bool isAtWay = hits
            && hit.Collider.TryGet(out TeleportZonePointer pointer)
            && !IsBehindWall(pointer)
            && !(IsIndoors && MeetsWall(ray, hit.Distance, pointer))
            && !MeetsOwnWall(ray, hit.Distance);
        if (isAtWay) return hit.Collider.Get<TeleportZonePointer>().Zone;

        return MeetsOwnWall(ray, MAX_SEEK_DISTANCE) ? null : GetZoneBeside(ray, Aim?.Tolerance ?? 0f);
    }

    /// <summary>Nobody sees the space above a place: who points through it at a door, a gate or a lift means that.</summary>
    private RayHit? FindSeen(Ray ray)
    {
        RayHit? nearest = null;
        int count = Physics.RaycastAll(ray.origin, ray.direction, ways, MAX_SEEK_DISTANCE, layerMask, triggers: true);
        for (int i = 0; i < count; i++)
            if (!(ways[i].Distance > nearest?.Distance)
                && ways[i].Collider.Get<TeleportZonePointer>() is { Scenery: not null, Zone: { IsActive: true } zone } way
                && CurrentZone != null
                && DoesLinkExistBetweenZones(zone, CurrentZone)
                && !MeetsWall(ray, ways[i].Distance, way))
            {
                nearest = ways[i];
            }
        return nearest;
    }

    /// <summary>In a house one chooses among its rooms, the spots of one's own, and the way out.</summary>
    public bool IsOffered(TeleportZone zone)
    {
        if (Here is not { IsIndoors: true } here) return true;

        return zone.TeleportZoneData == here.WayOut
            || (zone.GetAbove<ScenePlace>() is { } there && there.House == here.House && (there == here || !zone.IsSpotInRoom));
    }

    private ScenePlace Here => CurrentZone == null ? null : CurrentZone.GetAbove<ScenePlace>();
    private bool IsIndoors => Here is { IsIndoors: true };
    private bool IsBehindWall(Component aimedAt) => CurrentZone != null && ScenePlace.HaveWallBetween(aimedAt.GetAbove<ScenePlace>(), Here);

    /// <summary>A door of another room is none of this one's, and neither what hangs on a door nor its leaf, which comes towards the guest, is in its way.</summary>
    private bool MeetsWall(Ray ray, float distance, TeleportZonePointer way)
    {
        int count = Physics.RaycastAll(ray.origin, ray.direction, inTheWay, MathF.Max(0f, distance - ThingsOnDoor));
        for (int i = 0; i < count; i++)
            if (inTheWay[i].Body is null && !way.HasInIt(inTheWay[i].Collider)) return true;
        return false;
    }

    /// <summary>Of a room that is open to one side.</summary>
    private bool MeetsOwnWall(Ray ray, float distance)
    {
        if (Here is not { Walls: { } walls }) return false;

        int count = Physics.RaycastAll(ray.origin, ray.direction, inTheWay, MathF.Min(distance, WidestRoom));
        for (int i = 0; i < count; i++)
            if (MathF.Abs(inTheWay[i].Normal.y) < SteepestFloor && inTheWay[i].Collider.Transform.IsBelow(walls)) return true;
        return false;
    }

    private TeleportZone GetZoneBeside(Ray ray, float tolerance)
    {
        if (CurrentZone == null) return null;

        TeleportZone nearest = null;
        foreach (var network in registeredNetworks)
        {
            foreach (var zone in network.Zones)
            {
                float angle = Vector3.Angle(ray.direction, zone.GetWorldSpaceBounds().center - ray.origin);
                if (angle < tolerance
                    && zone != CurrentZone
                    && zone.GenerateRoomTrigger
                    && zone.IsActive
                    && DoesLinkExistBetweenZones(zone, CurrentZone)
                    && !IsBehindWall(zone)
                    && IsOffered(zone))
                {
                    (nearest, tolerance) = (zone, angle);
                }
            }
        }
        return nearest;
    }

    /// <summary>Only zones that are linked to the player's own can be aimed at, and only enabled links travelled.</summary>
    private void UpdateZoneSelection()
    {
        var target = GetZoneCurrentlyBeingLookedAt();
        bool isValid = target != null && CurrentZone != null && target.IsActive && DoesLinkExistBetweenZones(target, CurrentZone);
        bool isActive = isValid && IsLinkBetweenZonesActive(target, CurrentZone);
        if (!isValid) target = null;
        if (target != CurrentlyHighlightedZone || isActive != IsCurrentlyHighlightedLinkActive)
        {
            if (CurrentlyHighlightedZone != null) CurrentlyHighlightedZone.StopFocus();
            if (isValid) target.StartFocus(isActive);
            CurrentlyHighlightedZone = target;
            SetTargetMarkerVisible(isActive && target.PointType == TeleportZone.TeleportPointTypes.TeleportZone);
        }
        IsCurrentlyHighlightedLinkActive = isActive;
    }

    private void SetTargetMarkerVisible(bool visible)
    {
        if (targetMarker == null) return;

        if (!visible) targetMarker.Hide();
        targetMarker.SceneObject.SetActive(visible);
        targetMarker.Transform.SetParent(visible ? CurrentlyHighlightedZone.Transform : Transform, keepWorldPose: false);
        if (visible) targetMarker.Show();
    }

    /// <summary>Once a frame, however many things are aimed at through a closed link.</summary>
    public void PlayInvalidTeleportLinkSound()
    {
        if (lastFrameInvalidSound == Time.FrameCount) return;

        lastFrameInvalidSound = Time.FrameCount;
        PlayAtHead(invalidTeleportSound, InvalidSoundVolume);
    }
}

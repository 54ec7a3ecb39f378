using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Chooses from where those who look on see the player: from a spot near by, from a camera
/// the player has left in the air, or with the player's eyes.</summary>
public partial class SpectatorViewManager : SingletonBehaviour<SpectatorViewManager>
{
    private const float DefaultViewPointHeight = 1.5f, DefaultDistance = 1.9f, Spacing = 35f, GapToWall = 0.2f;
    private const float SecondsToWake = 0.1f;
    private const int ViewWidth = 640, ViewHeight = 360, Samples = 4;

    private static readonly int SolidLayers = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger");
    private static readonly Vector3 HalfBust = new(0.1f, 0.15f, 0.05f);
    private static readonly RayHit[] Hits = new RayHit[16];

    // Set in the template.
    [Authored] private ExternalCameraController cam;
    [Authored] private MRCCastingManager casting;
    [Authored] private float viewMoveSpeed = 12f, targetHeightOffset = -0.2f;
    [Authored] private ScreenFadeVisualMirror screenFadeMirror;

    private readonly Dictionary<TeleportZone, List<SpectatorViewPoint>> zoneViewPointMap = [];
    private readonly List<SceneObject> partsOfHiddenHands = [];
    private SpectatorViewPoint playerViewPoint;
    private CameraLens activeCameraLens;
    private SpectatorViewPoint pointBehindLens;

    public event Action<bool> ViewActiveChanged;
    public event Action<SpectatorViewPoint> ViewPointChanged;
    public event Action<bool> OnSpectateCaptionsChanged = delegate { };

    public bool ViewActive { get; private set; }
    public SpectatorViewPoint CurrentViewPoint { get; private set; }
    public RenderTarget ViewTexture { get; private set; }
    public bool ShowingPlayerView => CurrentViewPoint != null && CurrentViewPoint == playerViewPoint;

    /// <summary>Those that the player carries about bring settings of their own.</summary>
    public bool ShowingOwnCamera => !ShowingPlayerView && CurrentViewPoint is { PlayerMoveable: true };

    public float PositionalSmoothing { get => cam.SmoothFollow.PositionalSmoothFactor; set => cam.SmoothFollow.PositionalSmoothFactor = value; }
    public float RotationalSmoothing { get => cam.SmoothFollow.RotationalSmoothFactor; set => cam.SmoothFollow.RotationalSmoothFactor = value; }
    public float CameraFOV { get => cam.FieldOfView; set => cam.SetFieldOfView(value, immediate: true); }

    public CameraSettings Settings => new(PositionalSmoothing, RotationalSmoothing, CameraFOV);

    private static Transform Head => Rig.CameraTransform;

    protected override void OnCreated()
    {
        base.OnCreated();
        ViewTexture = new RenderTarget(ViewWidth, ViewHeight, samples: Samples) { Name = "SpectatorView" };
        cam.Camera.Target = ViewTexture;
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleportFadeOutBegan += FadeOutBegan;
        TeleportManager.Instance.OnTeleport += Teleported;
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded += JourneyEnded;
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleportFadeOutBegan -= FadeOutBegan;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= JourneyEnded;
    }

    protected override void OnDestroyed()
    {
        cam.Camera.Target = null;
        Destroy(ViewTexture);
        base.OnDestroyed();
    }

    public void ApplyCameraSettings(CameraSettings settings) => (PositionalSmoothing, RotationalSmoothing, CameraFOV) = settings;

    /// <summary>Whether what is said is written into the picture.</summary>
    public void ApplySpectateCaptionsChange(bool areShown) => OnSpectateCaptionsChanged(areShown);

    /// <summary>Looks after the player, from where it stands.</summary>
    protected override void OnFrame()
    {
        if (CurrentViewPoint == null || CurrentViewPoint.PlayerMoveable || ShowingPlayerView) return;

        var view = CurrentViewPoint.Transform;
        var way = Head.Position + (Vector3.Up * targetHeightOffset) - view.Position;
        if (way.Length > 0.01f) view.Rotation = Quaternion.Slerp(view.Rotation, Quaternion.LookRotation(way), MathF.Min(Time.Delta * viewMoveSpeed, 1f));
    }

    // ---- view points ----
    public List<SpectatorViewPoint> GetViewsPoints(TeleportZone zone)
    {
        if (!zoneViewPointMap.TryGetValue(zone, out var points)) zoneViewPointMap[zone] = points = [];
        return points;
    }

    public void AddViewPoint(SpectatorViewPoint point)
    {
        if (point.PlayerViewPoint) playerViewPoint = point;
        else if (point.TeleportZone != null && !GetViewsPoints(point.TeleportZone).Contains(point)) GetViewsPoints(point.TeleportZone).Add(point);
    }

    public void RemoveViewPoint(SpectatorViewPoint point)
    {
        if (playerViewPoint == point) playerViewPoint = null;
        else if (point.TeleportZone is not null
            && zoneViewPointMap.TryGetValue(point.TeleportZone, out var points)
            && points.Remove(point)
            && points.Count == 0)
        {
            zoneViewPointMap.Remove(point.TeleportZone);
        }
        if (CurrentViewPoint == point) CurrentViewPoint = null; // the next place has one
    }

    public bool IsViewPointAvailable(SpectatorViewPoint point) => point != null && point.IsActive;

    public SpectatorViewPoint GetDefaultViewPoint(TeleportZone zone, bool defaultToPlayerViewPoint)
    {
        if (defaultToPlayerViewPoint && playerViewPoint != null) return playerViewPoint;

        var points = GetViewsPoints(zone);
        return points.Find(static p => p.DefaultViewPoint) ?? (points.Count > 0 ? points[0] : playerViewPoint != null ? playerViewPoint : CreateDefaultViewPoint(zone));
    }

    /// <summary>For who wants to see the player, also where nobody has set up a view point.</summary>
    public SpectatorViewPoint GetViewFromOutside(TeleportZone zone) =>
        GetDefaultViewPoint(zone, defaultToPlayerViewPoint: false) is { PlayerViewPoint: false } point ? point : CreateDefaultViewPoint(zone);

    /// <summary>In front of the player, aside of what stands in the way.</summary>
    public SpectatorViewPoint CreateDefaultViewPoint(TeleportZone zone)
    {
        var point = new SceneObject("DefaultViewPoint").Add<SpectatorViewPoint>();
        (point.DefaultViewPoint, point.TeleportZone) = (true, zone);
        point.Transform.SetParent(zone.Transform);
        Place(point);
        TimeManager.Invoke(() => Place(point), SecondsToWake); // on arrival, nothing there can be hit yet
        AddViewPoint(point);
        return point;
    }

    private static void Place(SpectatorViewPoint point)
    {
        if (!point) return;

        var position = FindFreeSpot(point.TeleportZone);
        var player = point.TeleportZone.Position + (Vector3.Up * DefaultViewPointHeight);
        point.Transform.SetPose(position, Quaternion.LookRotation(player - position));
    }

    private static Vector3 FindFreeSpot(TeleportZone zone)
    {
        var center = zone.Position + (Vector3.Up * DefaultViewPointHeight);
        var ahead = MathUtils.SetY(Head.Forward, 0f).Normalized;
        Vector3 best = center;
        float bestRoom = 0f;
        for (int i = 1; i < 10; i++)
        {
            // Now to the right, now to the left, farther and farther round.
            float angle = (i % 2 == 0 ? -1f : 1f) * ((i + 1) / 2) * Spacing;
            var way = Quaternion.Euler(0f, angle, 0f) * ahead;
            float room = RoomFor(center, way);
            if (room <= bestRoom) continue;

            (best, bestRoom) = (center + (way * room), room);
            if (room >= DefaultDistance) break;
        }
        return best;
    }

    /// <summary>Metres from which one still sees the player's head and shoulders.</summary>
    private static float RoomFor(Vector3 head, Vector3 way)
    {
        var middle = head + (Vector3.Down * HalfBust.y);
        int count = Physics.SweepBox(middle, HalfBust, Quaternion.LookRotation(way), way, DefaultDistance + GapToWall, Hits, SolidLayers);
        float room = DefaultDistance;
        foreach (var hit in Hits.AsSpan(0, count)) room = MathF.Min(room, hit.Distance - GapToWall);
        return room;
    }

    // ---- what is shown ----
    /// <summary>At check-in nobody looks on, unless through a camera that the player has brought.</summary>
    public static bool LetsOthersLookOn(TeleportZone zone) => zone.SceneObject.Scene.Name != Scenes.TRAVEL_MUSEUM;

    public void SetViewPoint(SpectatorViewPoint point)
    {
        if (point == droneViewPoint && !IsDroneActive)
        {
            ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
            return;
        }
        CurrentViewPoint = point;
        screenFadeMirror.Active = !ShowingOwnCamera;
        cam.ShowingPlayerView = ShowingPlayerView;
        cam.SmoothFollow.IsSmoothingEnabled = !ShowingDroneView; // it flies softly by itself
        cam.SetCapturing(true);
        cam.SetTarget(point.Transform, snap: true);
        cam.SetLayer(Layers.HEAD_INT, point.ShowPlayerHead);
        cam.SetLayer(Layers.HMD_ONLY_INT, point.PlayerViewPoint);
        cam.SetLayer(Layers.SPECTATOR_CAMERA_VISUALS_INT, point.ShowSpectatorCamera);
        if (partsOfHiddenHands.Count > 0) ShowHands(false); // they may wear a watch by now
        if (!ViewActive) EnableShowSpectatorView(true);
        ViewPointChanged?.Invoke(point);
    }

    public void SetCurrentViewPoint(TeleportZone zone, bool defaultToPlayerViewPoint)
    {
        // A drone that isn't out stays away: it would hum before the player's eyes, and unless somebody flies it, it doesn't look after them.
        if (!defaultToPlayerViewPoint && IsDroneActive)
        {
            TakeDroneAlong(zone, from: null);
            ShowSpectatorDroneViewPoint();
        }
        else if (!defaultToPlayerViewPoint || !ShowingPlayerView)
            SetViewPoint(defaultToPlayerViewPoint ? GetDefaultViewPoint(zone, defaultToPlayerViewPoint: true) : GetViewFromOutside(zone));
    }

    /// <summary>Gives the view back to who had it before. Where nobody looked on, nobody does again.</summary>
    public void GiveBackTo(SpectatorViewPoint former)
    {
        if (!IsViewPointAvailable(former)) EnableShowSpectatorView(false);
        else if (former.TeleportZone is { } zone && zone != TeleportManager.Instance.CurrentZone) ForceDefaultViewPoint(defaultToPlayerViewPoint: false);
        else SetViewPoint(former);
    }

    /// <summary>From the spots near by to the drone, then to the player's own eyes, and then to nobody's.</summary>
    public void ShowNextViewPoint()
    {
        if (TeleportManager.Instance.CurrentZone.Alive is not { } zone || (!ViewActive && !LetsOthersLookOn(zone))) return;

        var points = GetViewsPoints(zone);
        int next = points.IndexOf(CurrentViewPoint) + 1;
        if (!ViewActive) SetViewPoint(GetViewFromOutside(zone));
        else if (next > 0 && next < points.Count) SetViewPoint(points[next]);
        else if (next > 0 && IsDroneActive) SetCurrentViewPoint(zone, defaultToPlayerViewPoint: false);
        else if (!ShowingPlayerView && playerViewPoint != null) SetViewPoint(playerViewPoint);
        else EnableShowSpectatorView(false);
    }

    public void ForceDefaultViewPoint(bool defaultToPlayerViewPoint)
    {
        if (TeleportManager.Instance.CurrentZone.Alive is { } zone) SetCurrentViewPoint(zone, defaultToPlayerViewPoint);
    }

    public void EnableShowSpectatorView(bool enable)
    {
        ViewActive = enable;
        if (enable) casting.StartCasting();
        else casting.StopCasting();
        if (!enable)
        {
            cam.SetCapturing(false);
            ShowLens(activeCameraLens, show: false);
            if (ShowingDroneView) drone.SceneObject.SetActive(false);
            CurrentViewPoint = null;
        }
        ViewActiveChanged?.Invoke(enable);
    }

    /// <summary>A lens stands out, so the view begins before it.</summary>
    public void ShowLens(CameraLens lens, bool show)
    {
        if (show && activeCameraLens != null && lens != activeCameraLens) ShowLens(activeCameraLens, show: false);
        if (lens == null || show == (lens == activeCameraLens)) return;

        if (show) pointBehindLens = CurrentViewPoint;
        if (pointBehindLens != null) pointBehindLens.Transform.LocalPosition += show ? lens.LensOffset : -lens.LensOffset;
        switch (lens.Lens)
        {
            case CameraLens.LensType.Fisheye: cam.EnableFisheyeLens(show); break;
            case CameraLens.LensType.Fancy: cam.EnableFancy(show); break;
            case CameraLens.LensType.OldTimey: cam.EnableOldTimey(show); break;
            case CameraLens.LensType.Photobomb: cam.EnablePhotobomb(show); break;
        }
        activeCameraLens = show ? lens : null;
    }

    /// <summary>The player sees them in any case.</summary>
    public void ShowHands(bool isShown)
    {
        foreach (var part in partsOfHiddenHands)
            if (part) part.Layer = 0;
        partsOfHiddenHands.Clear();
        if (isShown) return;

        foreach (var hand in Rig.Hands)
            partsOfHiddenHands.AddRange(hand.InteractionHandController.AllBelow<Renderer>(includeInactive: true).Select(static r => r.SceneObject).Where(static o => o.Layer == 0));
        foreach (var part in partsOfHiddenHands) part.Layer = Layers.OWN_EYES_ONLY_INT;
    }

    // ---- journeys ----
    public static bool IsSceneTransition(TeleportZone to, TeleportZone from)
    {
        if (IsLink(to) || IsLink(from)) return true;

        return to != null && from != null && to.GetSceneController() != from.GetSceneController();

        static bool IsLink(TeleportZone zone) => zone != null && zone.PointType == TeleportZone.TeleportPointTypes.SceneLink;
    }

    /// <summary>A camera that the player moves sees no darkness but that between two scenes.</summary>
    private void FadeOutBegan(TeleportZone to, TeleportZone from, float blackScreenTime)
    {
        if (ViewActive) screenFadeMirror.Active = !ShowingOwnCamera || IsSceneTransition(to, from);
    }

    private void JourneyEnded(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        if (ViewActive) screenFadeMirror.Active = !ShowingOwnCamera;
        if (IsDroneActive && !ShowingDroneView) drone.SceneObject.SetActive(false); // it would hang in the new place where it hung in the old one
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (!ViewActive) return;

        if (to.PointType == TeleportZone.TeleportPointTypes.SceneLink && to.LinkedSceneName == Scenes.TRAVEL_MUSEUM) EnableShowSpectatorView(false);
        else if (to.PointType == TeleportZone.TeleportPointTypes.SceneLink) return;
        else if (ShowingDroneView) TakeDroneAlong(to, from);
        else if (CurrentViewPoint is { PlayerMoveable: true }) cam.SnapToTarget();
        else SetCurrentViewPoint(to, ShowingPlayerView);
    }
}

/// <summary>How softly the onlookers' camera follows, in seconds, and how wide it sees, in degrees.</summary>
public readonly record struct CameraSettings(float PositionalSmoothing, float RotationalSmoothing, float FieldOfView);

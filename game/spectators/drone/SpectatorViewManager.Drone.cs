using QuillfenVR;
using QuillfenVR.Teleportation;

// The drone that somebody flies. It comes out of the air when it is first wanted, and follows the player to other places.
public partial class SpectatorViewManager
{
    /// <summary>Metres from a place, beyond which nobody there would see it.</summary>
    private const float FarthestDrone = 25f;

    [Authored] private GamepadPilot spectatorDronePrefab;

    private GamepadPilot drone;
    private GamepadObjectLauncher droneLauncher;
    private SpectatorViewPoint droneViewPoint, droneDisableViewPoint;

    public GamepadPilot SpectatorDrone => drone;
    public bool IsDroneActive => drone != null && drone.IsActive;
    public bool ShowingDroneView => CurrentViewPoint != null && CurrentViewPoint == droneViewPoint;

    /// <summary>The drone keeps out of walls; otherwise it flies through them.</summary>
    public bool DroneCollisionEnabled
    {
        get;
        set
        {
            field = value;
            if (drone != null) drone.EnableCollision = value;
        }
    } = true;

    /// <summary>Off, the view goes back to who had it.</summary>
    public void ToggleSpectatorDrone()
    {
        if (spectatorDronePrefab == null) return;

        if (IsDroneActive)
        {
            drone.SceneObject.SetActive(false);
            if (ShowingDroneView) GiveBackTo(droneDisableViewPoint);
            return;
        }
        if (drone == null)
        {
            drone = spectatorDronePrefab.Copy(Transform);
            (droneLauncher, droneViewPoint) = (drone.GetBelow<GamepadObjectLauncher>(), drone.GetBelow<SpectatorViewPoint>());
        }
        drone.SceneObject.SetActive(true);
        ResetSpectatorDrone();
        if (ShowingPlayerView || CurrentViewPoint is not { PlayerMoveable: true }) ShowSpectatorDroneViewPoint(); // a camera that the player holds keeps the view
    }

    /// <summary>Puts it where the player is seen well, or to a view point of one's choice.</summary>
    /// <param name="looksAway">For who wants to fly off with it.</param>
    public void ResetSpectatorDrone(SpectatorViewPoint point = null, bool looksAway = false)
    {
        if (drone == null) return;

        if (TeleportManager.Instance.CurrentZone.Alive is { } zone)
        {
            if (point == null) point = GetViewFromOutside(zone);
            var place = point.Transform.Position;
            drone.ResetLocation(place, Quaternion.LookRotation(looksAway ? MathUtils.SetY(place - Head.Position, 0f) : Head.Position - place), zone.Position);
            Load(point);
        }
        drone.EnableCollision = DroneCollisionEnabled;
    }

    public void ShowSpectatorDroneViewPoint()
    {
        if (ShowingDroneView) return;

        droneDisableViewPoint = CurrentViewPoint;
        SetViewPoint(droneViewPoint);
    }

    /// <summary>Where somebody has flown it, it stays as long as it is near.</summary>
    private void TakeDroneAlong(TeleportZone to, TeleportZone from)
    {
        var point = GetViewFromOutside(to);
        if (!drone.Moved || IsSceneTransition(to, from) || Vector3.Distance(drone.Transform.Position, to.Position) > FarthestDrone) ResetSpectatorDrone(point);
        else Load(point);
    }

    private void Load(SpectatorViewPoint point)
    {
        if (droneLauncher != null && point.LaunchablePrefab != null) droneLauncher.SetLaunchable(point.LaunchablePrefab, point.LaunchStrength);
    }
}

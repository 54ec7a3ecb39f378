using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A place where the boat can lie.</summary>
public class BoatDestinationController : Component
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private Transform boatLocation;
    [Authored] private TeleportZoneData offBoatZoneData;
    [Authored] private bool turnOffWhenNotAtDestination, forceLockTeleporting;

    public event Action<bool> OnLockStateChanged = delegate { };

    public WorldItemData WID => worldItemData;
    public Transform BoatLocation => boatLocation;

    /// <summary>Where one steps off the boat.</summary>
    public TeleportZoneData OffBoatZoneData => offBoatZoneData;
    public bool TurnOffWhenNotAtDestination => turnOffWhenNotAtDestination;
    public bool ForceLockTeleporting => forceLockTeleporting;
    public bool IsLocked { get; private set; }

    public void SetLockedState(bool state)
    {
        if (state == IsLocked) return;

        IsLocked = state;
        OnLockStateChanged(state);
    }

    /// <summary>Switches the whole scene of this place on or off. Null when there is nothing to do.</summary>
    public Routine SetEnabled(bool state)
    {
        if (this.GetSceneController().Alive is not { } scene || scene.IsActivated == state) return null;

        var scenes = MultiSceneController.Instance;
        return state ? scenes.ActivateScene(scene.SceneObject.Scene.Name) : scenes.DeactivateScene(scene.SceneObject.Scene.Name);
    }
}

using QuillfenVR;
using QuillfenVR.Saving;

// The pockets at its sides, where the hand camera lives once the player has found it.
public partial class BackpackController
{
    /// <summary>A pocket, and what one takes hold of while it is empty.</summary>
    public class CameraPocket
    {
        public Handedness side;
        public AttachPoint attachPoint;
        public GrabbableItem grab;

        /// <summary>A ghost of the camera, in the pocket to which it goes back.</summary>
        public Renderer hologram;
    }

    /// <summary>Who takes the camera out wants to see more than a backpack.</summary>
    public const float MakeWaySeconds = 0.01f;

    [Authored] private CameraPocket[] cameraPockets = [];

    /// <summary>Found once, the camera is never lost: the pocket makes another one. At work it may have to be earned anew.</summary>
    [Authored] private GoalData cameraUnlockGoal, cameraUnlockDLCGoal;

    /// <summary>The pocket to which the camera goes back: first the one that the free hand reaches, then the one where it was last.</summary>
    [SaveAndLoad] private Handedness cameraSide = Handedness.Unknown;

    private WorldItem hiddenCamera;

    public static CameraTool ExistingCamera => CameraToolManager.Instance?.ActiveCameraTool;

    private GoalData CameraGoal => VEROdiravManager.IsAtWork ? cameraUnlockDLCGoal : cameraUnlockGoal;
    public bool IsCameraFound => CameraGoal is { IsComplete: true };
    private bool IsCameraUnlocked => ExistingCamera || IsCameraFound;

    /// <summary>Left in a place where the player hasn't been today, it stays there until a hand reaches into the empty pocket for it.</summary>
    private bool IsCameraWaiting => PlacesToCome.Have(PreferredPocket.attachPoint.ChildPrefabs[0].Template);

    private CameraPocket PreferredPocket => Array.Find(cameraPockets, p => p.side == cameraSide) ?? cameraPockets[0];

    /// <summary>Unknown for any point but those of the camera's pockets.</summary>
    public Handedness SideOf(AttachPoint pocketPoint) => Array.Find(cameraPockets, p => p.attachPoint == pocketPoint)?.side ?? Handedness.Unknown;

    private void ListenToCameraPockets()
    {
        foreach (var pocket in cameraPockets)
        {
            pocket.attachPoint.OnChildAttached += (_, _) =>
            {
                cameraSide = pocket.side;
                ShowEmptyPockets();
                StateChanged();
            };
            pocket.attachPoint.OnChildDetached += (_, attachment) =>
            {
                ShowEmptyPockets();
                if (attachment.ChildItem.WorldItem.GrabbableItem.IsCurrInHand) TimeManager.Invoke(Stow, MakeWaySeconds);
            };
            pocket.grab.OnGrabbed += (_, hand) => HandOverCamera(pocket, hand);
        }
    }

    private void ShowEmptyPockets()
    {
        bool isJobKnown = VEROdiravManager.Instance; // which of the two goals counts
        if (!isJobKnown) Log.Error("VEROdiravManager not found!", this);
        foreach (var pocket in cameraPockets)
        {
            bool isOffered = isJobKnown && IsCameraUnlocked && !pocket.attachPoint.HasChildren;
            pocket.grab.SceneObject.SetActive(isOffered);
            if (pocket.hologram != null) pocket.hologram.Enabled = isOffered && pocket.side == cameraSide;
        }
    }

    /// <summary>One that hangs before the backpack is gone for as long as that is out, and then hangs there again.</summary>
    public void HideCamera()
    {
        if (ExistingCamera is not { IsActive: true } camera) return; // a shelf has it

        hiddenCamera = camera.AttachItem.WorldItem;
        hiddenCamera.PutAside();
    }

    private void ShowCamera()
    {
        if (hiddenCamera) hiddenCamera.SceneObject.SetActive(true);
        hiddenCamera = null;
    }

    /// <summary>Wherever the camera is: in a hand, on a shelf, or far away.</summary>
    public void ReturnCameraToPreferredSlot()
    {
        ShowCamera();
        if (!ExistingCamera && IsCameraUnlocked) PreferredPocket.attachPoint.ForceRefill(immediate: true, playAudio: true);
        if (ExistingCamera.Alive is not { } camera) return;

        camera.Grabbable.LeaveHand();
        if (camera.AttachItem.HasParent && camera.AttachItem.ParentItem.WorldItem != WorldItem)
            camera.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        if (!camera.AttachItem.HasParent) camera.AttachItem.ForceAttachTo(PreferredPocket.attachPoint, playEffects: false, mute: true);
    }

    private void HandOverCamera(CameraPocket pocket, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: false, forced: true);
        cameraSide = pocket.side;
        ReturnCameraToPreferredSlot();
        if (ExistingCamera.Alive is { } camera) hand.ReGrabGrabbable(camera.Grabbable);
    }
}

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
    }

    /// <summary>Who takes the camera out wants to see more than a backpack.</summary>
    private const float MakeWaySeconds = 0.01f;

    [Authored] private CameraPocket[] cameraPockets = [];

    /// <summary>The pocket to which the camera goes back: first the one that the free hand reaches, then the one where it was last.</summary>
    [SaveAndLoad] private Handedness cameraSide = Handedness.Unknown;

    public static CameraTool ExistingCamera => CameraToolManager.Instance ? CameraToolManager.Instance.ActiveCameraTool : null;

    private CameraPocket PreferredPocket => Array.Find(cameraPockets, p => p.side == cameraSide) ?? cameraPockets[0];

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
        foreach (var pocket in cameraPockets) pocket.grab.SceneObject.SetActive(!pocket.attachPoint.HasChildren && ExistingCamera != null);
    }

    /// <summary>Wherever the camera is: in a hand, on a shelf, or far away.</summary>
    public void ReturnCameraToPreferredSlot()
    {
        if (ExistingCamera is not { } camera || !camera) return;

        if (camera.Grabbable.IsCurrInHand) camera.Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        if (camera.AttachItem.HasParent && camera.AttachItem.ParentItem.WorldItem != WorldItem) camera.AttachItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        if (!camera.AttachItem.HasParent) camera.AttachItem.ForceAttachTo(PreferredPocket.attachPoint, playEffects: false, mute: true);
    }

    private void HandOverCamera(CameraPocket pocket, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: false, forced: true);
        if (ExistingCamera is not { } camera || !camera) return;

        cameraSide = pocket.side;
        ReturnCameraToPreferredSlot();
        hand.ReGrabGrabbable(camera.Grabbable);
    }
}

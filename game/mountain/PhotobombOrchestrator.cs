using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Slips somebody into the selfies of guests who smile. Nobody ever sees him but on the photo.</summary>
public class PhotobombOrchestrator : Component
{
    public enum PhotobomberDepthReference { Camera, PlayerHead }

    private const float InMiddle = 1e-10f, Overhead = 0.8f, MostLean = 45f;

    [Authored] private PhotobomberDepthReference photobomberDepthReference = PhotobomberDepthReference.PlayerHead;

    /// <summary>How far into the picture it comes, from 0, right at the edge, to 1, the middle.</summary>
    [Authored] private float photobomberCenteredness = 0.1f;

    // Metres.
    [Authored] private float photobomberDepthOffset = 0.1f, minPhotobomberDistFromCam = 0.5f;
    [Authored] private Transform photobomberRoot;

    /// <summary>None for anywhere.</summary>
    [Authored] private TeleportZoneData photobombZoneData;

    /// <summary>Whoever hasn't heard of him wouldn't know what to make of it.</summary>
    [Authored] private GoalData heardLegendGoalData;

    /// <summary>The foot of the lens that brings him along: he comes only while it is on a camera. None for whoever lives in a place.</summary>
    [Authored] private AttachPoint pointIfUsedAsLens;

    private bool attemptedPhotobomb;

    protected override void OnEnabled()
    {
        photobomberRoot.SceneObject.SetActive(false);
        CameraToolManager.Instance.OnWillTakePicture += WillTakePicture;
        CameraToolManager.Instance.OnPictureTaken += PictureTaken;
    }

    protected override void OnDisabled()
    {
        CameraToolManager.Instance?.OnWillTakePicture -= WillTakePicture;
        CameraToolManager.Instance?.OnPictureTaken -= PictureTaken;
    }

    private void WillTakePicture(CameraTool camera)
    {
        bool isHere = photobombZoneData == null || (TeleportManager.Instance.CurrentZone.Alive is { } zone && zone.TeleportZoneData == photobombZoneData);
        bool isKnown = heardLegendGoalData == null || GoalManager.Instance.IsGoalCompleted(heardLegendGoalData);
        bool isOnCamera = pointIfUsedAsLens == null || pointIfUsedAsLens.IsAttached;
        attemptedPhotobomb = isHere && isKnown && isOnCamera && camera.IsInSelfieMode && camera.IsPlayerSmilingAtCamera && Place(camera.ExternalCamera);
        photobomberRoot.SceneObject.SetActive(attemptedPhotobomb);
    }

    private void PictureTaken(CameraTool camera, CameraPicture picture, WorldItem[] subjects)
    {
        if (attemptedPhotobomb) photobomberRoot.SceneObject.SetActive(false);
        attemptedPhotobomb = false;
    }

    /// <summary>Across the picture from the player's head. False where there is no room.</summary>
    private bool Place(Camera camera)
    {
        var head = Rig.HMDCamera.Transform.Position;
        var seen = camera.WorldToViewport(head);
        var spot = new Vector2((2f * seen.x) - 1f, (2f * seen.y) - 1f);
        if (spot.LengthSquared < InMiddle) spot = new Vector2(0.01f, 0f);
        var border = spot * (-1f / MathF.Max(MathF.Abs(spot.x), MathF.Abs(spot.y)));
        var inside = border * (1f - photobomberCenteredness);
        var ray = camera.ViewportRay(new((inside.x + 1f) * 0.5f, (inside.y + 1f) * 0.5f));

        float toHead = Vector3.Distance(head, camera.Transform.Position), distance = photobomberDepthOffset;
        bool isByHead = photobomberDepthReference == PhotobomberDepthReference.PlayerHead;
        if (isByHead)
        {
            distance += toHead;
            if (distance < minPhotobomberDistFromCam && photobomberDepthOffset < 0f) distance = toHead - photobomberDepthOffset; // behind the player then
        }
        if (isByHead ? distance < minPhotobomberDistFromCam : toHead < distance) return false;

        // From above he hangs upside down, from a side he leans in.
        float roll = border.y > Overhead ? 180f + (MostLean * border.x) : -MostLean * border.x;
        photobomberRoot.SetPose(ray.origin + (ray.direction * distance), Quaternion.LookRotation(-ray.direction, camera.Transform.Up) * Quaternion.Euler(0f, 0f, roll));
        return true;
    }
}

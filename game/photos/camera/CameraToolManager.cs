/*
 * Keeps one active camera and forwards its events, so that listeners can subscribe here and
 * needn't follow a change of camera. It also holds the list of priority subjects that the camera
 * consults when it looks for what is in view. Loose photos are registered in order of age, and
 * each registration asks for a delayed check. While there are more than the limit, that check
 * removes the oldest and asks for another.
 */
using QuillfenVR;

public delegate void CameraToolEventHandler(CameraTool camera);
public delegate void CameraToolPictureEventHandler(CameraTool camera, CameraPicture photo, WorldItem[] subjects);
public delegate void CameraToolDeployedEventHandler(CameraTool camera, bool isDeployed);

/// <summary>Knows the camera in use, passes its news on, and keeps photos from piling up.</summary>
public class CameraToolManager : SingletonBehaviour<CameraToolManager>
{
    private const float TidyingPause = 0.2f;

    [Authored] private int lowPerfLoosePictureAndPaintingLimit = 12, highPerfLoosePictureAndPaintingLimit = 128;

    /// <summary>How many pictures and paintings may lie about at work.</summary>
    [Authored] private int dlcLowPerfLoosePictureAndPaintingLimit = 5, dlcHighPerfLoosePictureAndPaintingLimit = 75;

    private readonly List<PriorityPhotoSubject> prioritySubjects = [];
    private readonly List<CameraPicture> loosePictures = []; // the oldest first
    /// <summary>
    /// True while a check is queued, so that there is never more than one.
    /// </summary>
    private bool isWaitingToEvaluateLoosePictures;

    public event CameraToolDeployedEventHandler OnDeployedStateChanged;
    public event CameraToolEventHandler OnWillTakePicture;
    public event CameraToolPictureEventHandler OnPictureTaken;

    /// <summary>
    /// Null while no camera is registered.
    /// </summary>
    public CameraTool ActiveCameraTool { get; private set; }
    public IReadOnlyList<PriorityPhotoSubject> PrioritySubjects => prioritySubjects;
    /// <summary>
    /// Worked out on each reading. A limit that drops while playing takes effect only at the next
    /// check, not by itself.
    /// </summary>
    public int LoosePictureAndPaintingLimit => (VEROdiravManager.IsAtWork, FenPlatformManager.IsPerformanceLevelBelowStandard) switch
    {
        (true, true) => dlcLowPerfLoosePictureAndPaintingLimit,
        (true, false) => dlcHighPerfLoosePictureAndPaintingLimit,
        (false, true) => lowPerfLoosePictureAndPaintingLimit,
        _ => highPerfLoosePictureAndPaintingLimit,
    };

    public void _RegisterActiveCameraTool(CameraTool camera)
    {
        if (ActiveCameraTool == camera) return;

        // Takes the handlers off the former camera, so that news comes from one camera only. With
        // none before, it gets null and does nothing.
        _UnregisterActiveCameraTool(ActiveCameraTool);
        ActiveCameraTool = camera;
        camera.OnDeployedStateChanged += TellDeployed;
        camera.OnWillTakePicture += TellWillTake;
        camera.OnPictureTaken += TellTaken;
    }

    public void _UnregisterActiveCameraTool(CameraTool camera)
    {
        // A camera that was replaced may still sign off later, when it is destroyed. It must not
        // remove its successor, so only the active one is let through.
        if (camera is null || ActiveCameraTool != camera) return;

        camera.OnDeployedStateChanged -= TellDeployed;
        camera.OnWillTakePicture -= TellWillTake;
        camera.OnPictureTaken -= TellTaken;
        ActiveCameraTool = null;
    }

    private void TellDeployed(CameraTool camera, bool isDeployed) => OnDeployedStateChanged?.Invoke(camera, isDeployed);
    private void TellWillTake(CameraTool camera) => OnWillTakePicture?.Invoke(camera);
    private void TellTaken(CameraTool camera, CameraPicture photo, WorldItem[] subjects) => OnPictureTaken?.Invoke(camera, photo, subjects);

    public void _RegisterPrioritySubject(PriorityPhotoSubject subject)
    {
        // Remove takes out a single entry, so a duplicate would outlive its subject's signing off.
        if (!prioritySubjects.Contains(subject)) prioritySubjects.Add(subject);
    }

    public void _UnregisterPrioritySubject(PriorityPhotoSubject subject) => prioritySubjects.Remove(subject);

    /// <summary>
    /// Without the null test, a subject whose AssociatedWorldItem is null would match a null item.
    /// </summary>
    public bool IsPrioritySubject(WorldItem item) => item != null && prioritySubjects.Exists(s => s.AssociatedWorldItem == item);

    /// <summary>Whether a thing only stands for another one in photos.</summary>
    public bool IsActingAsRedirect(SceneObject thing) => prioritySubjects.Exists(s => s.SceneObject == thing && s.OptionalSubjectRedirect != null);

    public void RegisterLoosePicture(CameraPicture photo)
    {
        // A photo registered again keeps its place, and with it its age.
        if (loosePictures.Contains(photo)) return;

        loosePictures.Add(photo);
        TidySoon();
    }

    /// <summary>
    /// A check already queued still runs, and simply counts fewer photos.
    /// </summary>
    public void UnregisterLoosePicture(CameraPicture photo) => loosePictures.Remove(photo);

    private void TidySoon()
    {
        // Photos that come within the same 0.2 seconds share one check.
        if (isWaitingToEvaluateLoosePictures) return;

        isWaitingToEvaluateLoosePictures = true;
        TimeManager.Invoke(EvaluateLoosePictures, TidyingPause);
    }

    // One photo at a time, each with its puff of dust. One in a block of ice goes with the ice.
    private void EvaluateLoosePictures()
    {
        // Cleared first, because TidySoon at the end would otherwise return without queuing the
        // next check.
        isWaitingToEvaluateLoosePictures = false;
        // Also what ends the chain: with 15 photos and a limit of 12, three go one by one and the
        // fourth check stops here.
        if (loosePictures.Count <= LoosePictureAndPaintingLimit) return;

        var oldest = loosePictures[0];
        var ice = oldest.GetAbove<IceBlockWithItem>();
        // The list isn't shortened here. The next check finds another oldest photo only if this
        // one has been through UnregisterLoosePicture by then.
        ItemRetrievalManager.Instance?.DestroyItemUsingCleanupEffects(ice != null ? ice.WorldItem : oldest.WorldItem);
        TidySoon();
    }
}

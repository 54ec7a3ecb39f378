using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>From the click to the photo. Each costly step has a frame to itself.</summary>
public partial class CameraTool
{
    private const float GeneralFarClipDistance = 100f, PauseBetweenPictures = 0.5f, BoundsRefreshDelay = 0.41f;

    /// <summary>Whoever took a picture with such a score has seen what it shows.</summary>
    private const float SCORE_THRESHOLD_TO_UNLOCK_ENCYCLOPEDIA_ENTRY = 0.25f;

    /// <summary>Half the size of what a photo leaves out, in dots; the small screen leaves out more.</summary>
    private const float SmallestInPhoto = 6f;

    /// <summary>Seen up to the far plane, always.</summary>
    private static readonly int[] UnlimitedLayers = [4, 16];

    /// <summary>Weak hardware shows it in photos only, unless the template says otherwise.</summary>
    private int LeftOutOfPreview => useLowPerfExclusionLayer ? 1 << Layers.EXCLUDE_FROM_LOW_PERF_HANDHELD_CAMERA_INT : 0;

    // Set in the template: the photo, and the one that is taken at work.
    [Authored] private CameraPicture picturePrefab, vavavPicturePrefab;
    [Authored] private Transform pictureAttachParent;
    [Authored] private AttachPoint pictureAttachPoint;
    [Authored] private ClipPlayer takePictureAnimation;
    [Authored] private SoundClip takePictureSound;
    [Authored] private bool debugPictures, useLowPerfExclusionLayer = true;
    [Authored] private float flashDuration = 0.1f, flashIntensityAmbient = 0.1f, flashIntensityRegular = 0.25f, flashIntensityDirect = 0.6f;
    [Authored] private Curve flashIntensityScaleWithDistance;

    private readonly FadeRequest fadeRequest = new(Color.White, 0f);
    private Quaternion slotRotation;
    private Routine picture; // on its way, until the next one may be taken
    private bool isFlashing, isUpdateBoundsInvokeRunning;

    public bool CanTakePicture => picture is not { IsRunning: true };

    public void TakePicture()
    {
        StartOnce(ref picture, MakePicture());
    }

    public void _WaitFrameAndTakePicture() => Start(TakePictureNextFrame());

    private IEnumerator TakePictureNextFrame()
    {
        yield return null;
        TakePicture();
    }

    private IEnumerator MakePicture()
    {
        CancelCountdown();
        OnWillTakePicture?.Invoke(this);
        takePictureAnimation.Stop();
        takePictureAnimation.Play();
        this.PlayHere(takePictureSound);
        Start(Flash());
        yield return null;

        GetSubjectsOfCurrentView();
        yield return null;

        for (int i = 0; i < foundItems.Count;)
        {
            if (foundItems[i] == null)
            {
                foundItems.RemoveAt(i);
                foundSubjects.RemoveAt(i);
                continue;
            }
            if (foundSubjects[i].GetCachedFocusFactor() > SCORE_THRESHOLD_TO_UNLOCK_ENCYCLOPEDIA_ENTRY) EncyclopediaManager.Meet(foundItems[i]);
            if (Describe(foundSubjects[i], foundItems[i])) yield return null;
            i++;
        }
        var items = foundItems.ToArray();
        var subjects = foundSubjects.ToArray();
        if (subjects.Length > 0)
            AnalyticsManager.CustomEvent(AnalyticsEvents.EVENT_PHOTO_TAKEN_OF_SUBJECT, AnalyticsEvents.EVENT_PHOTO_TAKEN_OF_SUBJECT, subjects[0].WorldItemData.Name);
        Array.Sort(subjects, static (a, b) => b.GetCachedFocusFactor().CompareTo(a.GetCachedFocusFactor()));
        yield return null;

        var drawn = RenderTarget.Borrow(CameraPicture.Width, CameraPicture.Height, depthBits: 24, samples: 8);
        CameraPicture photo;
        try
        {
            Render(drawn);
            yield return null;

            if (pictureAttachPoint.HasChildren)
            {
                var last = pictureAttachPoint.FirstAttachedItem.WorldItem.GrabbableItem;
                pictureAttachPoint.ForceDetachChildren(playEffects: true);
                DesktopPlayer.Catch(last, attachItem.WorldItem.GrabbableItem);
                yield return null;
            }
            TurnPhotoToPlayer();
            var paper = VEROdiravManager.IsAtWork && vavavPicturePrefab != null ? vavavPicturePrefab : picturePrefab;
            photo = SpawnUtils.SpawnFromTemplateWithCreator(paper, attachItem.WorldItem, pictureAttachPoint.Transform.Position, pictureAttachPoint.Transform.Rotation);
            photo.PrepareForArtOffsetAnimation();
            photo.AttachToCamera(pictureAttachPoint);
            photo.Setup(externalCam, drawn, subjects, debugPictures);
            photo.SetupJustTakenInteractableState();
        }
        finally
        {
            RenderTarget.GiveBack(drawn);
        }
        try
        {
            yield return null;
        }
        finally
        {
            if (photo) photo.DoArtOffsetAnimation(); // also of a camera that is put away at once
        }
        foreach (var item in items)
            if (item) item.Report(WorldEvents.TOOK_PICTURE_OF);
        if (TeleportManager.Instance is { CurrentZone: { } zone } && zone.TryGet(out WorldItem place)) place.Report(WorldEvents.TOOK_PICTURE_FROM_TELEPORTZONE);
        attachItem.WorldItem.Report(WorldEvents.USED);
        OnPictureTaken?.Invoke(this, photo, items);
        RecalculateBoundsIn(BoundsRefreshDelay);
        yield return Wait.Seconds(PauseBetweenPictures);
    }

    /// <summary>Notes what the thing is like at this moment.</summary>
    /// <returns>Whether that was much work.</returns>
    private bool Describe(CameraPictureSubject subject, WorldItem item)
    {
        subject.State = item.BuildWorldItemState(representsInstance: false, out bool hadChanged).Copy();
        subject.WorldItemData = item.Data;
        subject.WorldItemSavedName = item.ItemName;
        subject.WorldItemSavedDescription = item.ItemDescription;
        subject.SubjectWorldPosition = item.Transform.Position;
        subject.IsSubjectUnderwater = BuoyancyBodyController.IsAnyPercentageUnderWaterByWorldItem(item);
        return hadChanged;
    }

    /// <summary>Draws all there is, also what the screen or the player's own view does without.</summary>
    private void Render(RenderTarget into)
    {
        var (layersOfPreview, smallestInPreview, hidden) = (
            externalCam.Layers, externalCam.SmallestSeen, SceneOfPlayer is { } scene ? scene.GetBelow<CacheZoneToggledRenderers>() : null);
        externalCam.Layers |= LeftOutOfPreview;
        externalCam.SmallestSeen = SmallestInPhoto;
        SetupAllLayerCulling(0f, 0f);
        LODManager.Instance?.ForceAllHighLOD();
        if (hidden != null)
        {
            hidden.SaveRendererEnabledStates();
            hidden.EnableAllRenderers();
        }
        SetShadows(isOn: true, atOnce: true);
        externalCam.Target = into;
        externalCam.Render();
        WorldDrawing.Current?.KeepPicture(); // nobody sees a frame stand still under the flash, but everybody would feel a long one
        externalCam.Enabled = false; // the screen can wait for the next frame
        externalCam.Target = screenRT;
        SetShadows(!isScreenRendering, atOnce: true);
        if (hidden != null) hidden.RestoreRendererEnabledStates();
        (externalCam.Layers, externalCam.SmallestSeen) = (layersOfPreview, smallestInPreview);
        LODManager.Instance?.RefreshAllLODs(continuous: true, teleportOnly: true);
        SetupAllLayerCulling(GeneralFarClipDistance, GeneralFarClipDistance);
        UpdateScreenCameraActivationState();
    }

    /// <summary>Weak hardware can't draw them twice: while the screen shows something, there are none.</summary>
    private static void SetShadows(bool isOn, bool atOnce)
    {
        if (FenPlatformManager.IsPerformanceLevelBelowStandard && LightingManager.Instance.Alive is { } lights)
            lights.SetShadowStrengthMultiplier(isOn ? 1f : 0f, atOnce);
    }

    // On the way to another place, the player's zone may belong to no scene any more.
    private static SceneController SceneOfPlayer => TeleportManager.Instance?.CurrentZone.Alive?.GetAbove<SceneController>().Alive;

    /// <summary>How far things are seen: those of the first layer, and all others. 0 is without a limit.</summary>
    public void SetupAllLayerCulling(float defaultDistance, float otherDistance)
    {
        if (defaultDistance > 0f && SceneOfPlayer is { HasLongViews: true }) defaultDistance = GeneralFarClipDistance;
        Array.Fill(externalCam.LayerDistances, otherDistance);
        externalCam.LayerDistances[0] = defaultDistance;
        foreach (int layer in UnlimitedLayers) externalCam.LayerDistances[layer] = 0f;
    }

    // Its picture shows itself to the player, who may be before the lens.
    private void TurnPhotoToPlayer()
    {
        bool isBehind = Vector3.Dot(Head.Position - pictureAttachParent.Position, pictureAttachParent.Up) >= 0f;
        pictureAttachPoint.Transform.LocalRotation = isBehind ? slotRotation : slotRotation * Quaternion.Euler(0f, 0f, 180f);
    }

    private IEnumerator Flash()
    {
        if (!isFlashing) Rig.ScreenFader.ScreenFadeVisualController.AddFadeRequest(fadeRequest);
        isFlashing = true;
        float strength = !VisibilityEvents.IsRoughlyWithinCameraFOV(Transform, Rig.HMDCamera) ? flashIntensityAmbient
            : IsInSelfieMode ? flashIntensityDirect
            : flashIntensityRegular;
        strength *= flashIntensityScaleWithDistance.Evaluate(Vector3.Distance(Head.Position, Transform.Position));
        yield return Wait.Over(flashDuration, way => fadeRequest.SetAlpha(strength * (1f - MathF.Abs((2f * way) - 1f))));
        EndFlash();
    }

    private void EndFlash()
    {
        if (!isFlashing) return;

        isFlashing = false;
        fadeRequest.SetAlpha(0f);
        Rig.ScreenFader.ScreenFadeVisualController.RemoveFadeRequest(fadeRequest);
    }
}

using QuillfenVR;

/// <summary>What the lens sees and the screen shows, and whether somebody smiles into it.</summary>
public partial class CameraTool
{
    private const int SCREEN_RES_WIDTH = 360, SCREEN_RES_HEIGHT = 270, ScreenFoveation = 4;
    private const float TurnTime = 0.2f;

    /// <summary>The screen hangs below the camera and looks forward. Half a turn would leave it open which way round.</summary>
    private static readonly Quaternion Turned = Quaternion.Euler(-179f, 0f, 0f);

    // What shaders ask for.
    private static readonly string[] CheapLooks = ["NO_SOFTPARTICLE", "LOW_PERFORMANCE_MODE_ON", "LOW_PERFORMANCE_ON"];
    private static readonly string[] FullLooks = ["USE_SOFTPARTICLE", "LOW_PERFORMANCE_MODE_OFF", "LOW_PERFORMANCE_OFF"];

    // Set in the template.
    [Authored] private Camera externalCam;
    [Authored] private ReducedFrameRateCamera reduceFPSCamera;
    [Authored] private Picture screenRenderer;
    [Authored] private VisibilityEvents screenVisibilityEvents;
    [Authored] private Transform cameraForward;

    /// <summary>Bears the screen, and turns it to who is before the lens; and what turns the writing upright again.</summary>
    [Authored] private Transform selfieRotater, textRotation;
    [Authored] private SceneObject waveToSelfieIcon;
    [Authored] private float forwardCameraFOV = 58f, selfieCameraFOV = 58f;
    [Authored] private ParticleSystem lookAtCameraPFX;

    /// <summary>How far from edge-on the screen has to be to show a picture, in degrees by the distance of the head.</summary>
    [Authored] private Curve shutoffAngleToDistance;

    /// <summary>How far the preview sees on weak hardware, by the distance of the head.</summary>
    [Authored] private Curve clipToDistance;
    [Authored] private AttachPoint lensAttach;
    [Authored] private Text lensLabel;

    /// <summary>What each lens switches on, by its kind.</summary>
    [Authored] private SceneObject fisheyeEffects, fancyObjects, oldTimeyEffects, noiseAndGrainEffects;

    /// <summary>The fancy lens makes the picture look expensive, too.</summary>
    [Authored] private Bloom[] AAAEffects = [];

    private RenderTarget screenRT;
    private Vector3 initialLensPosition, camToHead;
    private readonly MultiInputVariableInputInt reducedResolutionRequest = new(ScreenFoveation);
    private LensRequest<PlayerAvatarEmote> happyEmoteRequest;
    private bool isScreenRendering;
    private float selfieAngle;

    public bool IsInSelfieMode { get; private set; }
    public bool IsPlayerLookingAtCamera { get; private set; }
    public bool IsPlayerSmilingAtCamera { get; private set; }

    private static Transform Head => Rig.CameraTransform;

    private void SetUpView()
    {
        screenRT = new RenderTarget(SCREEN_RES_WIDTH, SCREEN_RES_HEIGHT) { Name = "CameraTool.Screen" };
        screenRenderer.Texture = screenRT;
        externalCam.Target = screenRT;
        initialLensPosition = externalCam.Transform.LocalPosition;
        happyEmoteRequest = new(this, PlayerAvatarEmote.Happy);
        lensLabel.SceneObject.SetActive(false);
        waveToSelfieIcon.SetActive(false);
        if (FenPlatformManager.IsPerformanceLevelBelowStandard) externalCam.Layers &= ~LeftOutOfPreview;
        if (FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.BelowAverage) UseCheapLooks();
        SetupAllLayerCulling(GeneralFarClipDistance, GeneralFarClipDistance);
    }

    /// <summary>Such hardware can draw one view well, and that is the player's own.</summary>
    private void UseCheapLooks()
    {
        Switch(CameraMoment.BeforeSolid, isCheap: true);
        Switch(CameraMoment.AfterAll, isCheap: false);

        void Switch(CameraMoment moment, bool isCheap)
        {
            var steps = new CommandList("Cheap looks");
            foreach (string keyword in CheapLooks) steps.SetKeyword(keyword, isCheap);
            foreach (string keyword in FullLooks) steps.SetKeyword(keyword, !isCheap);
            externalCam.AddCommands(moment, steps);
        }
    }

    private void ReleaseView()
    {
        externalCam.Target = null;
        Destroy(screenRT);
    }

    /// <summary>Follows the head: whether it is in front of the lens, looks at it and smiles.</summary>
    private void WatchHead()
    {
        if (IsStowed)
        {
            if (isScreenRendering) UpdateScreenCameraActivationState();
            if (IsInSelfieMode || IsPlayerLookingAtCamera) ShowAsHeldBy(selfie: false, looking: false, smiling: false);
            return;
        }
        camToHead = Head.Position - cameraForward.Position;
        selfieAngle = Vector3.Angle(camToHead, cameraForward.Forward);
        float lookAngle = Vector3.Angle(Head.Forward, -camToHead);

        // Each ends later than it begins, so that nothing flickers at the edge.
        bool selfie = selfieAngle <= (IsInSelfieMode ? 99.99f : 80f);
        bool looking = lookAngle < (IsPlayerLookingAtCamera ? 30f : 25.01f);
        bool smiling = lookAngle <= 30f && selfieAngle <= (IsPlayerSmilingAtCamera ? 54.99f : 45f) && camToHead.Length <= (IsPlayerSmilingAtCamera ? 6.5f : 6f);
        UpdateScreenCameraActivationState();
        ShowAsHeldBy(selfie, looking, smiling);
    }

    private void ShowAsHeldBy(bool selfie, bool looking, bool smiling)
    {
        bool greets = looking && selfie && !(IsPlayerLookingAtCamera && IsInSelfieMode);
        if (greets && !grabbable.IsCurrInHand && !FenPlatformManager.IsPerformanceLevelBelowStandard) lookAtCameraPFX.Play();
        IsPlayerLookingAtCamera = looking;
        if (smiling != IsPlayerSmilingAtCamera)
        {
            IsPlayerSmilingAtCamera = smiling;
            if (Rig.Head.Avatar.Alive is { } avatar)
            {
                if (smiling) avatar.EmoteLens.AddRequest(happyEmoteRequest);
                else avatar.EmoteLens.RemoveRequest(happyEmoteRequest);
            }
        }
        if (selfie == IsInSelfieMode) return;

        IsInSelfieMode = selfie;
        if (IsLedByPointer) TurnPhotoToPlayer(); // the hand that takes it doesn't turn it
        selfieRotater.TurnLocalTo(selfie ? Turned : Quaternion.Identity, TurnTime).Ease(Easing.QuadInOut);
        textRotation.LocalRotation = selfie ? Quaternion.Euler(0f, 0f, 180f) : Quaternion.Identity;
        SetScreenRendererFlipped(false, selfie);
        waveToSelfieIcon.SetActive(selfie);
        UpdateFOV();
        PlaceButton(atOnce: false);
        RecalculateBoundsIn(TurnTime + 0.05f);
    }

    /// <summary>Draws the screen only while the player can read it.</summary>
    public void UpdateScreenCameraActivationState()
    {
        float distance = camToHead.Length;
        bool isOn = IsActive && screenVisibilityEvents.IsVisibleByAnyCamera && !IsStowed
            && shutoffAngleToDistance.Evaluate(distance) < MathF.Abs(selfieAngle - 90f);
        if (isOn && FenPlatformManager.IsPerformanceLevelBelowStandard) SetupAllLayerCulling(clipToDistance.Evaluate(distance), GeneralFarClipDistance);
        reduceFPSCamera.Enabled = isOn;
        if (isOn == isScreenRendering) return;

        isScreenRendering = isOn;
        SetShadows(!isOn, atOnce: false);
        var foveation = Rig.FixedFoveatedRenderingLevelSettingManager;
        if (isOn) foveation.AddInput(reducedResolutionRequest);
        else foveation.RemoveInput(reducedResolutionRequest);
    }

    /// <summary>As a mirror does.</summary>
    public void SetScreenRendererFlipped(bool flipX, bool flipY)
    {
        var size = screenRenderer.Transform.LocalScale;
        screenRenderer.Transform.LocalScale = new Vector3(flipX ? -MathF.Abs(size.x) : MathF.Abs(size.x), flipY ? -MathF.Abs(size.y) : MathF.Abs(size.y), size.z);
    }

    private void HandleScreenVisibility(VisibilityEvents screen) => UpdateScreenCameraActivationState();

    public void UpdateFOV()
    {
        externalCam.FieldOfView = AttachedLens is { AltersFOV: true } lens
            ? IsInSelfieMode ? lens.SelfieCameraFOV : lens.ForwardFacingFOV
            : IsInSelfieMode ? selfieCameraFOV : forwardCameraFOV;
    }

    private CameraLens AttachedLens => lensAttach.HasChildren ? LensOf(lensAttach.Attachments[0]) : null;
    private static CameraLens LensOf(Attachment attachment) => attachment.ChildItem.WorldItem.GetPropertyItem<CameraLens>();

    private void HandleLensAttached(AttachPoint point, Attachment attachment)
    {
        if (LensOf(attachment) is not { } lens) return;

        externalCam.Transform.LocalPosition += lens.LensOffset;
        SwitchEffects(lens.Lens, true);
        UpdateFOV();
        lensLabel.Value = lens.WorldItem.Data.ItemFullName;
        lensLabel.SceneObject.SetActive(true);
    }

    private void HandleLensDetached(AttachPoint point, Attachment attachment)
    {
        externalCam.Transform.LocalPosition = initialLensPosition;
        if (LensOf(attachment) is { } lens) SwitchEffects(lens.Lens, false);
        UpdateFOV();
        lensLabel.SceneObject.SetActive(false);
    }

    private void SwitchEffects(CameraLens.LensType lens, bool isOn)
    {
        var effects = lens switch
        {
            CameraLens.LensType.Fisheye => fisheyeEffects,
            CameraLens.LensType.Fancy => fancyObjects,
            CameraLens.LensType.OldTimey => oldTimeyEffects,
            CameraLens.LensType.Photobomb => noiseAndGrainEffects,
            _ => null,
        };
        if (effects != null) effects.SetActive(isOn);
        if (lens != CameraLens.LensType.Fancy) return;

        foreach (var effect in AAAEffects) effect.Enabled = isOn;
    }
}

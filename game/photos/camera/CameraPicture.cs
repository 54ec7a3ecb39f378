using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A photo or a painting: a picture one can carry about, which knows what it shows and where it was made.</summary>
public partial class CameraPicture : PropertyItem
{
    public enum DisplayStyle { Photo, Painting }

    private const float GrabPause = 0.35f, ArtOffsetTime = 0.4f;
    private static readonly Vector3 ArtOffsetStart = new(0f, 0.077f, 0f);

    // Set in the template.
    [Authored] private Picture pictureRenderer;
    [Authored] private DisplayStyle displayStyle;
    [Authored] private Text mainLabel, secondaryLabel;
    [Authored] private bool showDuplicateSubjectNames = true;
    [Authored] private AttachPoint attachPoint;
    [Authored] private Collider interactableCollider;

    /// <summary>The visible picture, which slides out of the camera.</summary>
    [Authored] private Transform optionalArtOffset;
    [Authored] private float maxRecentlyTakenTime = 30f;

    /// <summary>What somebody famous writes across it, as large as the picture, and what lays it on.</summary>
    [Authored] private Sprite autographTex;
    [Authored] private Material autographMaterial;

    [SaveAndLoad] private bool hasPictureOfBotAndPaintingOfBot, isDebug;
    [SaveAndLoad] private CameraPictureSubject[] subjects;
    [SaveAndLoad] private Vector3 worldPositionTakenFrom;
    [SaveAndLoad] private string sceneNameTakenFrom, teleportZoneIDTakenFrom, teleportZoneNameTakenFrom;
    [SaveAndLoad] private int paintingTitleIndex = -1, paintingPrefixIndex = -1;

    private AttachItem attachItem;
    private SaveableTexture saveableTexture;
    private float photoTakenTime = float.NegativeInfinity;
    private bool isRegisteredAsLoose, isArtOffsetAnimationRunning, hasAutograph;

    /// <summary>The last photo that a camera took.</summary>
    public static CameraPicture LastTaken { get; private set; }

    public bool IsColoringBookOutline { get; private set; }
    public CameraPictureSubject[] Subjects => subjects;
    public Vector3 WorldPositionTakenFrom => worldPositionTakenFrom;
    public string SceneTakenFrom => sceneNameTakenFrom;
    public string TeleportZoneIDTakenFrom => teleportZoneIDTakenFrom;
    public string TeleportZoneTakenFrom => teleportZoneNameTakenFrom;
    [SaveAndLoad] public bool HasBeenGrabbed { get; private set; }
    public bool WasTakenRecently => Time.Now - photoTakenTime < maxRecentlyTakenTime;

    /// <summary>What is shown, whoever owns it.</summary>
    public Texture Texture => saveableTexture is { } own ? own.Texture : pictureRenderer.Texture;

    [SaveAndLoad]
    public SaveableTexture PictureTexture
    {
        get => saveableTexture;
        set
        {
            if (value is { Texture: null } && saveableTexture is { HasPixels: true }) return; // the save lost its picture: a print that the resort gave still has its own

            if (value != saveableTexture) saveableTexture?.ForceCleanupTexture();
            saveableTexture = value;
            if (value?.Texture is not { } texture) return;

            texture.Name += "_DeserializedCameraPicture";
            Show(texture);
        }
    }

    [SaveAndLoad]
    public bool HasAutograph { get => hasAutograph; set => hasAutograph = value; }

    protected override void FlexibleAwake()
    {
        if (!TryGet(out attachItem)) return;

        attachItem.OnAttachedToParent += StopBeingLoose;
        attachItem.OnDetachedFromParent += BecomeLoose;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GrabbableItem != null) GrabbableItem.OnGrabbed += HandleGrab;
        if (IsAttachedToSomething) UnregisterAsLoose();
        else RegisterAsLoose();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (!IsAttachedToSomething) SetLabelState(true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (GrabbableItem != null) GrabbableItem.OnGrabbed -= HandleGrab;
    }

    protected override void OnDestroyed()
    {
        if (attachItem is not null)
        {
            attachItem.OnAttachedToParent -= StopBeingLoose;
            attachItem.OnDetachedFromParent -= BecomeLoose;
        }
        UnregisterAsLoose();
        saveableTexture?.ForceCleanupTexture();
        saveableTexture = null;
        base.OnDestroyed();
    }

    /// <summary>Where it hung up, its words were to be read already.</summary>
    public override void DeserializationCompleted()
    {
        RefreshLabel();
        SetLabelState(true);
    }

    private bool IsAttachedToSomething => attachItem != null && attachItem.HasParent;

    private void StopBeingLoose(AttachItem item, Attachment attachment) => UnregisterAsLoose();

    private void BecomeLoose(AttachItem item, Attachment attachment)
    {
        RegisterAsLoose();
        SetLabelState(true);
    }

    private void HandleGrab(GrabbableItem item, InteractionHandController hand)
    {
        item.OnGrabbed -= HandleGrab;
        HasBeenGrabbed = true;
        StateChanged();
        if (!isArtOffsetAnimationRunning || optionalArtOffset == null) return;

        optionalArtOffset.StopTweens();
        optionalArtOffset.LocalPosition = Vector3.Zero;
        isArtOffsetAnimationRunning = false;
    }

    /// <summary>Counts it among those that lie about, of which there may be only so many. One on display, which nobody can carry, never does.</summary>
    public void RegisterAsLoose()
    {
        if (isRegisteredAsLoose || attachItem == null || !CameraToolManager.Instance) return;

        isRegisteredAsLoose = true;
        CameraToolManager.Instance.RegisterLoosePicture(this);
    }

    public void UnregisterAsLoose()
    {
        if (isRegisteredAsLoose) CameraToolManager.Instance?.UnregisterLoosePicture(this);
        isRegisteredAsLoose = false;
    }

    public void AttachToCamera(AttachPoint target) => AttachTo(attachPoint, target);

    public static void AttachTo(AttachPoint photoPoint, AttachPoint target)
    {
        if (photoPoint.IsAttached)
        {
            if (photoPoint.AttachedPoints[0] == target) return;
            photoPoint.ForceDetachFromParent(playEffects: true, mute: false);
        }
        photoPoint.ForceAttachTo(target, playEffects: true, mute: false);
    }

    /// <summary>The hand that pressed the shutter doesn't grab the new photo by mistake.</summary>
    public void SetupJustTakenInteractableState()
    {
        if (interactableCollider == null) return;

        interactableCollider.Enabled = false;
        TimeManager.Invoke(ResetInteractableState, GrabPause);
    }

    private void ResetInteractableState() => interactableCollider.Enabled = true;

    public void PrepareForArtOffsetAnimation()
    {
        if (optionalArtOffset == null) return;

        isArtOffsetAnimationRunning = true;
        optionalArtOffset.LocalPosition = ArtOffsetStart;
    }

    public void DoArtOffsetAnimation()
    {
        if (isArtOffsetAnimationRunning && optionalArtOffset != null) optionalArtOffset.MoveLocalTo(Vector3.Zero, ArtOffsetTime).Ease(Easing.QuintOut);
    }
}

/// <summary>Stands in a scene or template for a photo that was taken before the game began.</summary>
public class CameraPictureIniter : ComponentTemplateIniter<CameraPicture>
{
    [Authored] private Texture photoTexture;
    [Authored] private bool isColoringBookOutline;

    protected override void Init(CameraPicture photo) => photo.CreateStatic(photoTexture, [], null, isColoringBookOutline);
}

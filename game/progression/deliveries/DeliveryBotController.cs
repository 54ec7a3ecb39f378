using QuillfenVR;
using QuillfenVR.Computer;

/// <summary>A robot at the far end of a tube. Guests send things up, and he trades them, wears
/// them, signs them or eats them; a computer can send things down.</summary>
/// <remarks>Here: his screen, which films him while he has something to say, and the moving parts.
/// Beside it: Tube (how things travel), Answers (what he makes of them).</remarks>
public partial class DeliveryBotController : ComputerHardwareComponent
{
    private const int PictureSize = 1024;

    /// <summary>Seconds: he gets dressed first, and has a last look at the guest when he has spoken.</summary>
    private const float TimeToDress = 2f, LastLook = 0.6f;

    private static readonly PropertyName ThickPosition = "_ThickPos";

    // Set in the template: the screen, and who is on it.
    [Authored] private ClipPlayer screenAnimation;
    [Authored] private AnimationClip showScreenClip, hideScreenClip;
    [Authored] private Renderer screenRend;
    [Authored] private Camera botCam;

    // The moving parts.
    [Authored] private ClipPlayer doorAnim, trayAnim, tubeAnimation;
    [Authored] private AnimationClip doorOpenClip, doorCloseClip, trayOpenClip, trayCloseClip, itemInClip, itemOutClip;

    /// <summary>Swells where something passes.</summary>
    [Authored] private Renderer tubeRenderer;

    private readonly PropertyBlock propertyBlock = new();
    private Bot botController;
    private RenderTarget renderTex;
    private bool screenShown;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ReadySlot();
        SetDoor(closed: !CanUseTubeLens, instant: true);
        itemAttachPoint.OnChildAttached += ItemAttached;
        itemAttachPoint.OnChildDetached += ItemDetached;
        CanUseTubeLens.OnEvaluate += ApplyUsability;
    }

    protected override void OnStarted()
    {
        screenAnimation.SetToNormalizedTimeAndSample(showScreenClip, 0f);
        renderTex = new RenderTarget(PictureSize, PictureSize) { Name = "DeliveryBot" };
        botCam.Target = renderTex;
        screenRend.SharedMaterial.MainTexture = renderTex;
        botController = GetBelow<Bot>(includeInactive: true);
        if (botController == null) return;

        botController.Add<WaitsAside>(); // a saved game has him, and the hat that he was given
        // He speaks out of the screen.
        var voice = botController.VoiceController.VoiceAudioSourcHelper.Transform;
        voice.SetParent(screenRend.Transform, keepWorldPose: false);
        voice.LocalPosition = Vector3.Zero;
        TimeManager.Invoke(HideIfSilent, TimeToDress);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        itemAttachPoint.OnChildAttached -= ItemAttached;
        itemAttachPoint.OnChildDetached -= ItemDetached;
        CanUseTubeLens.OnEvaluate -= ApplyUsability;
        SetScreenShown(false, force: true, instant: true);
    }

    protected override void OnDestroyed()
    {
        if (renderTex != null) Destroy(renderTex);
    }

    protected override void OnLateFrame()
    {
        if (!TransferringItem) return;

        ShowBulge(itemRoot.Position);
    }

    private void ShowBulge(Vector3 at)
    {
        propertyBlock.SetVector(ThickPosition, new Vector4(at.x, at.y, at.z, 0f));
        tubeRenderer.SetPropertyBlock(propertyBlock);
    }

    /// <summary>He and his camera only work while somebody watches.</summary>
    /// <param name="force">Also when it is shown, or hidden, already.</param>
    public void SetScreenShown(bool show, bool force = false, bool instant = false)
    {
        if (show == screenShown && !force) return;

        screenShown = show;
        Move(screenAnimation, show ? showScreenClip : hideScreenClip, instant);
        if (botController) botController.SceneObject.SetActive(show);
        botCam.Enabled = show;
    }

    private void HideIfSilent()
    {
        if (!this || !botController || botController.VoiceController is { IsVoicePlayingInProgress: true } or { IsCurrentlyLoadingVOClip: true }) return;

        SetScreenShown(false, force: true, instant: !screenShown);
    }

    private void SetDoor(bool closed, bool instant = false)
    {
        var clip = closed ? doorCloseClip : doorOpenClip;
        if (doorAnim.Clip != clip || instant) Move(doorAnim, clip, instant);
    }

    private void SetTray(bool open)
    {
        var clip = open ? trayOpenClip : trayCloseClip;
        if (trayAnim.Clip != clip) Move(trayAnim, clip, instant: false);
    }

    private static void Move(ClipPlayer part, AnimationClip clip, bool instant)
    {
        part.Stop();
        part.Clip = clip;
        if (instant) part.SetToNormalizedTimeAndSample(1f);
        else part.PlayForwards();
    }
}

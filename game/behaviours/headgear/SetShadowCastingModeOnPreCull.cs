/*
 * Gives a set of renderers another shadow mode before a chosen camera culls, and changes it back
 * after that camera has drawn. The set is the authored array from creation on, until Configure
 * puts the renderers below a worn item in its place and follows that item's attachments. The list
 * of recorded modes is what every step relies on: Collect writes it, the camera callbacks walk it,
 * and Restore returns the modes and empties it.
 */
using QuillfenVR;

public enum CameraReference { HMD, Spectator, Other }

/// <summary>Draws things with other shadows for one camera: so a worn hat keeps out of its
/// wearer's sight, while everyone else sees it.</summary>
public class SetShadowCastingModeOnPreCull : Component
{
    [Authored] private CameraReference cameraToSetModeFor;
    [Authored] private Camera desiredCamera;
    [Authored] private Renderer[] renderersToChange = [];
    [Authored] private ShadowMode desiredShadowCastingMode = ShadowMode.ShadowsOnly;

    /// <summary>Whether it also holds for those who look on through the player's eyes.</summary>
    [Authored] private bool includeHmdAndSpectatorCameras;

    private readonly List<(Renderer Renderer, ShadowMode Shadows)> changed = [];
    private AttachItem item;

    public ShadowMode DesiredShadowCastingMode => desiredShadowCastingMode;

    public bool IsChanging(SceneObject thing) => changed.Exists(c => c.Renderer.SceneObject == thing);

    protected override void OnCreated() => Collect(renderersToChange);

    public void Configure(ShadowMode mode, AttachItem worn, bool includeHmdAndSpectatorCameras)
    {
        // Has to run while item still refers to the previous thing, since its handlers are taken
        // off there. It also lets go of the authored renderers.
        Clear();
        desiredShadowCastingMode = mode;
        this.includeHmdAndSpectatorCameras = includeHmdAndSpectatorCameras;
        item = worn;
        item.OnChildAttached += Item_OnChildrenChanged;
        item.OnChildDetached += Item_OnChildrenChanged;
        Collect(item.AllBelow<Renderer>());
    }

    public void Clear()
    {
        Restore();
        if (item is null) return;

        item.OnChildAttached -= Item_OnChildrenChanged;
        item.OnChildDetached -= Item_OnChildrenChanged;
        item = null;
    }

    /// <summary>A feather in the hat goes with the hat.</summary>
    private void Item_OnChildrenChanged(AttachItem thisItem, Attachment attachment) => Collect(item.AllBelow<Renderer>());

    private void Collect(IEnumerable<Renderer> renderers)
    {
        // Modes must go back before they are read again. A renderer left at Off after an Unseen
        // draw would otherwise have Off recorded as its own mode.
        Restore();
        foreach (var renderer in renderers) changed.Add((renderer, renderer.Shadows));
    }

    private void Restore()
    {
        foreach (var (renderer, shadows) in changed)
            if (renderer != null) renderer.Shadows = shadows;
        changed.Clear();
    }

    protected override void OnBeforeCull(Camera camera)
    {
        if (!IsMeant(camera)) return;

        foreach (var (renderer, _) in changed)
            if (renderer != null) renderer.Shadows = desiredShadowCastingMode;
    }

    /// <summary>
    /// With Unseen, the renderers stay at Off between draws, whatever they had before; their
    /// recorded modes return with Restore.
    /// </summary>
    protected override void OnAfterDraw(Camera camera)
    {
        if (!IsMeant(camera)) return;

        // One sun shines for all cameras.
        foreach (var (renderer, shadows) in changed)
            if (renderer != null) renderer.Shadows = desiredShadowCastingMode == ShadowMode.Unseen ? ShadowMode.Off : shadows;
    }

    /// <summary>
    /// The count applies to all three cases, so an empty list matches no camera.
    /// </summary>
    private bool IsMeant(Camera camera) => changed.Count > 0 && cameraToSetModeFor switch
    {
        CameraReference.HMD => camera == Rig.HMDCamera
            || (includeHmdAndSpectatorCameras && ExternalCameraController.Instance is { ShowingPlayerView: true } spectators && camera == spectators.Camera),
        CameraReference.Spectator => ExternalCameraController.Instance is { } spectators && camera == spectators.Camera,
        _ => camera == desiredCamera,
    };
}

/*
 * Runs the machine that turns the attached item into a shrub. Pulling the lever starts TrimAsync,
 * which covers the item, plays the clipping, steps through ShrubItem.ShrubifyAsync under the cover
 * and ends in StopTrimming. The same StopTrimming breaks the work off when the machine is
 * disabled, and OnEnabled then finishes a shrub left half done. The dial's position is the style
 * index, and it is applied afresh when the dial turns, an item is attached or a shrub is finished.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Clips whatever stands on it into a shrub of the same shape, in the colour of flowers that the dial shows.</summary>
public class ShrubMakerController : Component
{
    private const float SecondsToGrow = 0.25f;

    [Authored] private WorldItem worldItem;
    [Authored] private AttachPoint modelAttachPoint;
    [Authored] private LimitedIndirectGrabbableController plantStyleDial;
    [Authored] private GrabbableHinge trimLever;

    // While it clips. The leaves are also where its sounds come from.
    [Authored] private ClipPlayer trimAnim;
    [Authored] private ParticleSystem trimLeavesPfx;
    [Authored] private OneShotEffect poofEffectPrefab;
    [Authored] private AudioSourceHelper trimAmbientAudio;

    /// <summary>Hides the item while it changes.</summary>
    [Authored] private SceneObject fullShrub;
    [Authored] private SoundClip fullShrubEmergeClip;

    // There is nothing to clip.
    [Authored] private SoundClip errorClip;
    [Authored] private OneShotEffect errorEffectPrefab;

    /// <summary>Shows the flowers of the chosen style.</summary>
    [Authored] private MeshRenderer flowerHintsRenderer;
    /// <summary>
    /// Indexed by style; its length also limits what the dial can choose.
    /// </summary>
    [Authored] private Mesh[] flowerHintStyleMeshes = [];

    // The same from afar, in up to four levels of detail.
    [Authored] private MeshRenderer[] flowerHintsLODRenderers = [];
    [Authored] private Mesh[] flowerHintLOD1Meshes = [], flowerHintLOD2Meshes = [], flowerHintLOD3Meshes = [], flowerHintLOD4Meshes = [];
    [Authored] private Collider[] trimmerColliders = [];
    [Authored] private AttachItemAssimilator assimilator;

    /// <summary>Seconds of clipping until the shrub is ready.</summary>
    [Authored] private float finishTrimTime = 1.085f;

    /// <summary>
    /// Set while it clips, so that Trim starts nothing more until StopTrimming has cleared it.
    /// </summary>
    private Routine trimCoroutine;

    public AttachItemAssimilator Assimilator => assimilator;

    protected override void OnCreated()
    {
        fullShrub.SetActive(false);
        // Loaded here too, so that the settings are there before the first shrub is made.
        ShrubItem.LoadResources();
    }

    /// <summary>
    /// A shrub on the machine doesn't clip itself when enabled, so the machine asks for it.
    /// ShrubifyIfNeeded does nothing if the shrub was finished.
    /// </summary>
    protected override void OnEnabled()
    {
        plantStyleDial.OnAxisValueChanged += Dial_OnAxisValueChanged;
        trimLever.OnHingeActivated += Lever_OnHingeActivated;
        modelAttachPoint.OnChildAttached += Model_OnChildAttached;
        // Everybody left while it was clipping.
        if (modelAttachPoint.FirstAttachedItem is { } model && model.TryGet(out ShrubItem shrub)) shrub.ShrubifyIfNeeded();
        RefreshShrubStyle();
    }

    protected override void OnDisabled()
    {
        StopTrimming();
        plantStyleDial.OnAxisValueChanged -= Dial_OnAxisValueChanged;
        trimLever.OnHingeActivated -= Lever_OnHingeActivated;
        modelAttachPoint.OnChildAttached -= Model_OnChildAttached;
    }

    private void Dial_OnAxisValueChanged(LimitedIndirectGrabbableController dial) => RefreshShrubStyle();
    private void Model_OnChildAttached(AttachPoint point, Attachment attachment) => RefreshShrubStyle();

    private void Lever_OnHingeActivated(GrabbableHinge lever)
    {
        // A lever put back into its saved position is not a pull, and must not clip again.
        if (lever.IsBeingRestored) return;

        // Trim needs an item on the point, so the empty machine is dealt with separately.
        if (modelAttachPoint.HasChildren)
        {
            Trim();
            return;
        }
        worldItem.Report(WorldEvents.BURNED);
        PlayItemError();
    }

    public void PlayItemError()
    {
        var place = modelAttachPoint.Transform.Position;
        if (errorClip != null) AudioManager.Instance?.Play(errorClip, place);
        if (errorEffectPrefab != null) OneShotEffectManager.Instance?.PlayEffect(errorEffectPrefab, place, mute: true);
    }

    /// <summary>Shows the chosen style, and gives it to the plant on the machine and to all that hangs on it.</summary>
    public void RefreshShrubStyle()
    {
        // With four meshes a snap index of 5 gives 3, and -1 gives 0. With no meshes the upper
        // limit is held at 0, so the style is 0.
        int style = Math.Clamp(plantStyleDial.CurrentSnapIndex, 0, Math.Max(flowerHintStyleMeshes.Length - 1, 0));
        if (flowerHintStyleMeshes.Length > 0) flowerHintsRenderer.Mesh = flowerHintStyleMeshes[style];
        // Each level in use needs a mesh for the chosen style, so its array must be as long as the
        // list of styles.
        for (int i = 0; i < flowerHintsLODRenderers.Length; i++) flowerHintsLODRenderers[i].Mesh = HintMeshes(i)[style];
        if (modelAttachPoint.FirstAttachedItem is { PhysicsItem: { } model }) SetStyle(model, style);
    }

    /// <summary>
    /// Level 0 is the first renderer in the array; 3 and above take the last set.
    /// </summary>
    private Mesh[] HintMeshes(int level) =>
        level switch { 0 => flowerHintLOD1Meshes, 1 => flowerHintLOD2Meshes, 2 => flowerHintLOD3Meshes, _ => flowerHintLOD4Meshes };

    internal static void SetStyle(PhysicsItem item, int style)
    {
        // Items that are no plants yet are passed over, so this can run before the clipping as
        // well as after it.
        if (item.TryGet(out PlantableItem plant)) plant.SetStyle(style);
        foreach (var child in item.PhysicsItemChildren)
            if (child.TryGet(out PlantableItem childPlant)) childPlant.SetStyle(style);
    }

    // ---- clipping ----
    public void Trim() => trimCoroutine ??= Start(TrimAsync(modelAttachPoint.FirstAttachedItem.WorldItem));

    public void StopTrimming()
    {
        if (trimCoroutine is null) return;

        // The field is cleared first and the routine stopped last, so everything is reset by then,
        // even when TrimAsync itself is the caller.
        var trimming = trimCoroutine;
        trimCoroutine = null;
        // Sample must stand between Rewind and Stop, or the clip would be left in the pose where
        // it was broken off.
        trimAnim.Rewind();
        trimAnim.Sample(); // poses only what plays
        trimAnim.Stop();
        trimLeavesPfx.Stop();
        trimAmbientAudio.Stop();
        modelAttachPoint.Enabled = true;
        fullShrub.SetActive(false);
        SwitchTrimmersOff();
        Stop(trimming);
    }

    private IEnumerator TrimAsync(WorldItem item)
    {
        // Asked before anything changes. A finished shrub is clipped for show only: no cover, no
        // new component, but the same animation and report.
        bool isShrub = item.TryGet(out ShrubItem _);
        if (!isShrub) yield return HideInLeavesAsync();

        modelAttachPoint.Enabled = false;
        SwitchTrimmersOff();
        trimAnim.Play();
        trimAmbientAudio.Play();
        yield return Wait.Seconds(finishTrimTime);

        // The item may be gone after the wait, so it is checked here and again before the report.
        // The change takes place while the animation is still playing.
        if (!isShrub && item) yield return ShrubifyAsync(item);
        while (trimAnim.IsPlaying) yield return null;

        // The iterator runs on to its next yield, so the lines below still run although its own
        // routine is stopped here.
        StopTrimming();
        if (!item) yield break;

        AnalyticsManager.CustomEvent("Shrub_Item", "Item_Name", item.ItemName);
        worldItem.Report(WorldEvents.ACTIVATED);
    }

    private IEnumerator HideInLeavesAsync()
    {
        // Shrunk before it is shown, so that the cover doesn't flash up at full size.
        fullShrub.Transform.LocalScale = Vector3.Zero;
        fullShrub.SetActive(true);
        if (fullShrubEmergeClip != null) AudioManager.Instance.Play(fullShrubEmergeClip, trimLeavesPfx.Transform.Position);
        trimLeavesPfx.Play();
        yield return Wait.Over(SecondsToGrow, size => fullShrub.Transform.LocalScale = Vector3.One * size);
    }

    private IEnumerator ShrubifyAsync(WorldItem item)
    {
        // The flag is set before the component is added, as OnEnabled reads it and could otherwise
        // do all the steps in one frame.
        var shrub = new ShrubItem { ShrubifyOnEnable = false };
        item.SceneObject.Add(shrub);
        yield return shrub.ShrubifyAsync(immediate: false);

        // From now on the shrub looks after itself when it is enabled.
        shrub.ShrubifyOnEnable = true;
        // Prepare has made the plant by now, so it can take the dial's style while the cover still
        // hides it.
        RefreshShrubStyle();
        if (poofEffectPrefab != null) OneShotEffectManager.Instance?.PlayEffect(poofEffectPrefab, trimLeavesPfx.Transform.Position);
        fullShrub.SetActive(false);
    }

    private void SwitchTrimmersOff()
    {
        // Done as the clip starts and again in StopTrimming, so the colliders end up off however
        // the clipping ends.
        foreach (var collider in trimmerColliders) collider.Enabled = false;
    }
}

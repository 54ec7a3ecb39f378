/*
 * Ties a vessel's pouring and looks to the cap on its attach point. Attaching a cap stops the
 * pouring and may merge both into one mesh; grabbing the cap brings back the separate meshes, and
 * detaching it lets liquid out again. SetMergedArtState switches the vessel's looks and passes the
 * state on to the current cap through SetCapState. A cap's topper, if it has one, saves whether it
 * looked like a part of the vessel, which helps decide if a restored pair is merged again.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A bottle or jar with a cap: closed it keeps its liquid in, and can be drawn in one piece with the cap until somebody touches that.</summary>
public class CappedFluidContainer : Component
{
    [Authored] private AttachPoint capAttachPoint;

    // What the cap closes: either, both or none.
    [Authored] private FluidContainerController fluidContainerToCap;
    [Authored] private GravityDispensingItem gravityDispensingItemToCap;
    [Authored] private HighlightModel highlightModel;

    /// <summary>Vessel and cap as one mesh, instead of the separate ones.</summary>
    [Authored] private Renderer optimizedMergedArt;
    [Authored] private Renderer[] unoptimizedArt = [];
    [Authored] private SceneObject[] activeWhileMerged = [], inactiveWhileMerged = [];
    [Authored] private bool canBeReoptimizedIfReattached;

    private bool optimizeOnAwake = true;
    private GrabbableItem currentCap;
    /// <summary>
    /// OnEnabled hands this to the cap, which isn't known yet when OnCreated sets the looks.
    /// </summary>
    private bool lastMergedState;

    protected override void OnCreated()
    {
        if (highlightModel == null) highlightModel = Get<HighlightModel>();
        bool isCapped = capAttachPoint.InitialChildCount >= 1;
        SetMergedArtState(isCapped && optimizeOnAwake);
        if (isCapped) DisablePouring();
        else EnablePouring();
    }

    protected override void OnEnabled()
    {
        // OnDisabled leaves the cap's handlers on, so they come off here before TakeCap adds them;
        // otherwise a grab would be handled twice. The cap may also have changed meanwhile, as
        // attaching and detaching aren't heard while disabled.
        ForgetCap();
        if (capAttachPoint.HasChildren)
        {
            TakeCap(capAttachPoint.FirstAttachedItem);
            SetCapState(lastMergedState);
        }
        capAttachPoint.OnChildAttached += CapAttachPoint_OnChildAttached;
        capAttachPoint.OnChildDetached += CapAttachPoint_OnChildDetached;
    }

    protected override void OnDisabled()
    {
        capAttachPoint.OnChildAttached -= CapAttachPoint_OnChildAttached;
        capAttachPoint.OnChildDetached -= CapAttachPoint_OnChildDetached;
    }

    public void EnablePouring() => SetPouring(true);
    public void DisablePouring() => SetPouring(false);

    private void SetPouring(bool isEnabled)
    {
        if (fluidContainerToCap != null) fluidContainerToCap.SetIsPouringEnabled(isEnabled);
        if (gravityDispensingItemToCap != null) gravityDispensingItemToCap.Enabled = isEnabled;
    }

    // ---- looks ----
    private bool HasMergedArt => optimizedMergedArt != null || activeWhileMerged.Length > 0;

    public void SetMergedArtState(bool isMerged)
    {
        foreach (var thing in activeWhileMerged) thing.SetActive(isMerged);
        foreach (var thing in inactiveWhileMerged) thing.SetActive(!isMerged);
        // Without a merged mesh, unoptimizedArt is left as it is, so that it isn't hidden with no
        // such mesh to replace it.
        if (optimizedMergedArt != null)
        {
            optimizedMergedArt.SceneObject.SetActive(isMerged);
            foreach (var art in unoptimizedArt) art.SceneObject.SetActive(!isMerged);
        }
        SetCapState(isMerged);
        if (highlightModel != null) highlightModel.Refresh();
        lastMergedState = isMerged;
    }

    /// <summary>The vessel is crushed, say: the mesh in one piece doesn't fit any more.</summary>
    public void OutsideFactorModifiedShapeOfContainer() => Separate();

    private void Separate()
    {
        SetMergedArtState(false);
        if (!canBeReoptimizedIfReattached) optimizeOnAwake = false;
    }

    private void SetCapState(bool isActingAsCap)
    {
        if (currentCap == null) return;

        // A topper has both looks and is simply told which to show. For another cap the first mesh
        // is hidden while the merged art stands for it, and only if there is such art, since that
        // mesh would vanish with nothing in its place.
        if (currentCap.WorldItem.GetPropertyItem<CappedFluidContainerTopper>() is { } topper) topper.SetState(isActingAsCap);
        else if (HasMergedArt && currentCap.HighlightModel is { MeshFilters: [{ } first, ..] }) first.Enabled = !isActingAsCap;
    }

    // ---- cap ----

    private void TakeCap(AttachItem cap)
    {
        currentCap = cap.GrabbableItem;
        // An attached item need not be grabbable; then there is nothing to listen to, and
        // SetCapState leaves its looks alone.
        if (currentCap == null) return;

        currentCap.OnGrabbed += Cap_OnGrabbed;
        currentCap.OnReleasedWasNotSwappedBetweenHands += Cap_OnReleasedWasNotSwappedBetweenHands;
    }

    private void ForgetCap()
    {
        if (currentCap is not null)
        {
            currentCap.OnGrabbed -= Cap_OnGrabbed;
            currentCap.OnReleasedWasNotSwappedBetweenHands -= Cap_OnReleasedWasNotSwappedBetweenHands;
        }
        currentCap = null;
    }

    private void CapAttachPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        ForgetCap();
        TakeCap(attachment.ChildItem);
        DisablePouring();
        // TakeCap has set currentCap by now, so the new cap changes its looks too. If neither
        // condition holds, the cap still stops the pouring but the art isn't merged.
        if (canBeReoptimizedIfReattached || IsBackUntouched(attachment)) SetMergedArtState(true);
    }

    /// <summary>With a saved game.</summary>
    private static bool IsBackUntouched(Attachment cap) =>
        cap.ParentItem.IsBeingRestored && cap.ChildItem.WorldItem.GetPropertyItem<CappedFluidContainerTopper>() is { IsActingAsCap: true };

    private void CapAttachPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // Comes before ForgetCap, as SetCapState needs currentCap to give the cap its loose look.
        Separate();
        EnablePouring();
        ForgetCap();
    }

    private void Cap_OnGrabbed(GrabbableItem cap, InteractionHandController hand) => Separate();

    private void Cap_OnReleasedWasNotSwappedBetweenHands(GrabbableItem cap, InteractionHandController hand)
    {
        // Detaching takes this handler off, so it serves a cap that was held and let go without
        // coming off the vessel.
        if (canBeReoptimizedIfReattached) SetMergedArtState(true);
    }
}

/// <summary>How a cap looks by itself, and how as a part of what it closes.</summary>
[PropertyItemSettings(VisibleInBrainEditor = false)]
public class CappedFluidContainerTopper : PropertyItem
{
    [Authored] private Renderer[] renderersWhenLoose = [], renderersWhenActingAsCap = [];
    [Authored] private SceneObject[] objectsWhenLoose = [], objectsWhenActingAsCap = [];

    /// <summary>
    /// The flag is saved, but not which renderers are on; DeserializationCompleted sets those from
    /// it. IsBackUntouched reads it as well.
    /// </summary>
    [SaveAndLoad] public bool IsActingAsCap { get; private set; } = true;

    /// <summary>One that comes back loose with a saved game looks so.</summary>
    protected override void OnStarted()
    {
        base.OnStarted();
        // Holds also for an item with no AttachItem at all, which then gets its loose look.
        if (WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: true }) SetState(isActingAsCap: false);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        SetState(IsActingAsCap);
    }

    public void SetState(bool isActingAsCap)
    {
        // Set before StateChanged, so that whatever reacts to the call finds the new value.
        IsActingAsCap = isActingAsCap;
        foreach (var renderer in renderersWhenLoose) renderer.Enabled = !isActingAsCap;
        foreach (var renderer in renderersWhenActingAsCap) renderer.Enabled = isActingAsCap;
        foreach (var thing in objectsWhenLoose) thing.SetActive(!isActingAsCap);
        foreach (var thing in objectsWhenActingAsCap) thing.SetActive(isActingAsCap);
        StateChanged();
    }
}

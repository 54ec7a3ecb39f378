/*
 * Gives the crab its first shell, follows the shells that come and go, and picks the mesh that the
 * hardware can bear. Init hands over the shell template and must come before OnStarted, which
 * spawns and attaches it. From then on the events of the attach point lead to ShellAttached and
 * ShellDetached, which redirect the hand's target and mark the saved state as changed. OnEnabled
 * and OnDisabled pair all the subscriptions, including those for the handlers that move the crab.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A crab that lives in whatever shell it is given, and remembers that somebody made it move.</summary>
/// <remarks>Here: its home. How it leans, hops and chatters stands beside it.</remarks>
public partial class HermitCrabController : PropertyItem
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachItem attachItem;
    [Authored] private AttachPoint shellAttachPoint;

    /// <summary>Where its shell is, so that a hand there takes the shell.</summary>
    [Authored] private InteractableColliderPointer dummyShellInteractable;
    [Authored] private VisibilityEvents visibilityEvents;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    /// <summary>For weak hardware, and for all others.</summary>
    [Authored] private SceneObject badPerfMesh, goodPerfMesh;
    [Authored] private Material grabHighlightOverrideMat;

    /// <summary>
    /// Saved, so that a crab whose shell was taken or swapped does not get the first one again when
    /// it is loaded.
    /// </summary>
    [SaveAndLoad] private bool hasInitialShellBeenModified;
    private SceneObject initialShellPrefab;

    public AttachPoint ShellAttachPoint => shellAttachPoint;
    private static bool IsPlain => FenPlatformManager.IsPerformanceLevelBelowStandard;

    /// <summary>
    /// False for an item that is no crab, as well as for a crab without a shell.
    /// </summary>
    public static bool HasShell(WorldItem item) => item.GetPropertyItem<HermitCrabController>() is { } crab && crab.shellAttachPoint.GetAttachedItem(0) != null;

    public void Init(SceneObject shellTemplate) => initialShellPrefab = shellTemplate;

    public void Init(SceneObject shellTemplate, WorldItemData kind)
    {
        Init(shellTemplate);
        if (kind != null) WorldItem.ManualSetData(kind);
    }

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        PrepareMotion();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnAttachedToParent += AttachedToParent;
        attachItem.OnDetachedFromParent += DetachedFromParent;
        shellAttachPoint.OnAttached += ShellAttached;
        shellAttachPoint.OnDetached += ShellDetached;
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnReleased += Released;
        visibilityEvents.OnObjectBecameVisible += BecameVisible;
        visibilityEvents.OnObjectBecameInvisible += BecameInvisible;
        RefreshMeshAndAnimations();
        // At the first enabling OnStarted has not run yet and will start the sounds itself; later
        // enablings have to do it here.
        if (hasStarted) StartIdleSounds();
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        hasStarted = true;
        if (initialShellPrefab != null && !shellAttachPoint.HasChildren && !hasInitialShellBeenModified)
        {
            var shell = SpawnUtils.SpawnFromTemplate<AttachItem>(initialShellPrefab, shellAttachPoint.Transform.Position, shellAttachPoint.Transform.Rotation);
            shell.ForceAttachTo(shellAttachPoint, playEffects: false, mute: true);
            // ForceAttachTo leads to ShellAttached, which sets the flag, so it can be cleared only
            // afterwards.
            hasInitialShellBeenModified = false; // it has only moved in
            StateChanged();
        }
        StartIdleSounds();
    }

    /// <summary>
    /// The attach point and the grabbable may be gone before the crab is, hence the checks. The
    /// routine handles are cleared because StartIdleSounds would otherwise take the old one for a
    /// running routine after the next enabling.
    /// </summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnAttachedToParent -= AttachedToParent;
        attachItem.OnDetachedFromParent -= DetachedFromParent;
        if (shellAttachPoint)
        {
            shellAttachPoint.OnAttached -= ShellAttached;
            shellAttachPoint.OnDetached -= ShellDetached;
        }
        if (grabbable)
        {
            grabbable.OnGrabbed -= Grabbed;
            grabbable.OnReleased -= Released;
        }
        visibilityEvents.OnObjectBecameVisible -= BecameVisible;
        visibilityEvents.OnObjectBecameInvisible -= BecameInvisible;
        (idleSoundsCoroutine, standUpCoroutine, downTime) = (null, null, 0f);
    }

    private void ShellAttached(AttachPoint point, Attachment shell)
    {
        dummyShellInteractable.SceneObject.SetActive(true);
        dummyShellInteractable.SetGrabbableItem(shell.ChildItem.PickupableItem);
        ShellChanged();
        TimeManager.Invoke(RefreshDetection, 0f); // the point itself still looks at it
    }

    private void ShellDetached(AttachPoint point, Attachment shell)
    {
        dummyShellInteractable.SetGrabbableItem(grabbable);
        dummyShellInteractable.SceneObject.SetActive(false);
        ShellChanged();
        RefreshDetection();
    }

    /// <summary>
    /// Looks for shells only while it has none. It reads the present state instead of being told
    /// it, so the delayed call from ShellAttached is still right if the shell has left in the
    /// meantime.
    /// </summary>
    private void RefreshDetection() => shellAttachPoint.DetectionTrigger.Enabled = !shellAttachPoint.HasChildren;

    private void ShellChanged()
    {
        hasInitialShellBeenModified = true;
        StateChanged();
    }

    // ---- how it looks ----
    private void BecameVisible(VisibilityEvents events) => RefreshMeshAndAnimations();
    private void BecameInvisible(VisibilityEvents events) => anim.Enabled = false;

    /// <summary>
    /// Exactly one mesh is shown. The cheap one, which has no animation, needs both weak hardware
    /// and a crab that is out of the hand, so this must run again after each grab and release.
    /// </summary>
    private void RefreshMeshAndAnimations()
    {
        bool isCheap = IsPlain && !grabbable.IsCurrInHand;
        badPerfMesh.SetActive(isCheap);
        goodPerfMesh.SetActive(!isCheap);
        grabbable.SetGrabHighlightOverrideMaterial(isCheap ? grabHighlightOverrideMat : null);
        anim.Enabled = !isCheap;
        if (!isCheap) anim.CrossFade(idleAnimClip.Name, 0.1f);
    }
}

/*
 * Asks once a frame whether the controller is tracked. On a change it hides the real hand or held
 * item and puts a ghost highlight in its place, or undoes that. A grab or release while tracking
 * is lost moves the ghost from hand to item or back, through two events of the hand controller.
 * isControllerTrackingGood holds the state last applied, and the two ghost fields hold what has to
 * be taken down again. Models hanging on a held item vanish with it and get a
 * TrackingLostHighlight mark, by which a later grab can bring them back.
 */
namespace QuillfenVR;

/// <summary>While nobody knows where a hand is, shows a ghost of it, or of what it holds, where it was last seen.</summary>
public class ControllerTrackingLostHighlightController : Component
{
    [Authored] private AnimatedHandController animatedHandController;
    [Authored] private InteractionHandController interactionHandController;
    [Authored] private HighlightModel handHighlightModel;
    [Authored] private Material noTrackingMaterial;

    /// <summary>Off, a lost hand is just gone.</summary>
    [Authored] private bool showHiddenHandHighlight = true;

    /// <summary>
    /// Null means that no such ghost is up.
    /// </summary>
    private HighlightController handHighlightController, itemHighlightController;
    /// <summary>
    /// The second flag pairs the register and deregister calls on the animated hand: this component
    /// has one request open at most, however often HideHand or ShowHand runs.
    /// </summary>
    private bool isControllerTrackingGood = true, isHandInvisibleRequestSubmitted;

    public void SetHandHightlightModel(HighlightModel model) => handHighlightModel = model;

    protected override void OnCreated()
    {
        // Such a platform shows it in its own way.
        if (FenPlatformManager.GetShouldVisualizeControllerTrackingLoss()) Enabled = false;
    }

    protected override void OnEnabled()
    {
        interactionHandController.OnGrabSuccess += Grabbed;
        interactionHandController.OnReleasedGrabbable += Released;
    }

    protected override void OnDisabled()
    {
        interactionHandController.OnGrabSuccess -= Grabbed;
        interactionHandController.OnReleasedGrabbable -= Released;
        // With the handlers gone and no frames coming, nothing else would bring hand or item back.
        // As the flag then reads true, a loss that still lasts when this is enabled again counts
        // as a change and is applied anew.
        if (!isControllerTrackingGood) SetTrackingChange(true);
        isControllerTrackingGood = true;
    }

    protected override void OnFrame()
    {
        var hand = interactionHandController.HandController;
        bool tracked = hand.DebugModeEnabled || hand.TrackedController.IsControllerTracked();
        if (tracked == isControllerTrackingGood) return;

        SetTrackingChange(tracked);
        isControllerTrackingGood = tracked;
    }

    /// <summary>
    /// Leaves isControllerTrackingGood alone; OnFrame and OnDisabled set it after the call.
    /// </summary>
    public void SetTrackingChange(bool tracked)
    {
        bool holds = interactionHandController.IsGrabbableCurrInHand;
        if (holds) SetHeldItemVisibleState(interactionHandController.CurrGrabbedItem, tracked);
        // Here the item's ghost stands for the hand too, so the hand is left as the hold has made
        // it.
        if (holds && !animatedHandController.IsHandAlwaysVisible) return;

        if (tracked) ShowHand();
        else HideHand();
    }

    private void Grabbed(InteractionHandController hand, GrabbableItem item)
    {
        if (!isControllerTrackingGood)
        {
            // The hand's ghost and hide request end here because the item takes over. If they
            // stayed, SetTrackingChange would return early once tracking came back during the
            // hold, and the request would remain open.
            if (!animatedHandController.IsHandAlwaysVisible) ShowHand();
            HideHeldItem(item);
        }
        // It may have gone with the thing that it hung on.
        else if (item.HighlightModel != null && item.HighlightModel.TryGet(out TrackingLostHighlight mark) && mark.LostHighlightEnabled) ShowHeldItem(item);
    }

    private void Released(InteractionHandController hand, GrabbableItem item)
    {
        if (isControllerTrackingGood) return;

        if (!animatedHandController.IsHandAlwaysVisible) HideHand();
        ShowHeldItem(item);
    }

    // ---- the hand ----
    private void HideHand()
    {
        if (!isHandInvisibleRequestSubmitted) animatedHandController.RegisterAnotherForForceHandToBeInvisible();
        isHandInvisibleRequestSubmitted = true;
        if (handHighlightController is not null) Log.Warning("Tried to show hand highlight but one already exists", this);
        else if (showHiddenHandHighlight)
        {
            Log.Info("Show Hidden Hand Hightlight");
            handHighlightController = HighlightManager.Instance.ShowBoundHighlight(handHighlightModel, noTrackingMaterial);
        }
    }

    private void ShowHand()
    {
        if (handHighlightController is not null)
        {
            Log.Info("Hide Hidden Hand Hightlight");
            HideGhost(ref handHighlightController);
        }
        else if (showHiddenHandHighlight) Log.Warning("Tried to hide hand highlight but one did not exist", this);
        if (isHandInvisibleRequestSubmitted) animatedHandController.DeregisterAnotherStopForcingHandToBeInvisible();
        isHandInvisibleRequestSubmitted = false;
    }

    private static void HideGhost(ref HighlightController ghost)
    {
        if (ghost is not null) HighlightManager.Instance?.HideHighlight(ghost);
        ghost = null;
    }

    // ---- what it holds ----
    public void ShowHeldItem(GrabbableItem item) => SetHeldItemVisibleState(item, visible: true);
    public void HideHeldItem(GrabbableItem item) => SetHeldItemVisibleState(item, visible: false);

    private void SetHeldItemVisibleState(GrabbableItem item, bool visible)
    {
        var model = item == null ? null : item.HighlightModel;
        // A door is where it is, whoever has lost sight of the hand.
        if (model != null && item is not PickupableItem) return;

        // No item or no model counts as nothing switched: no ghost is made, yet a call with
        // visible true still clears an old one.
        int switched = model == null ? 0 : ToggleRenderers(model, visible);
        if (visible) HideGhost(ref itemHighlightController);
        else if (switched > 0) itemHighlightController = HighlightManager.Instance.ShowBoundHighlight(model, noTrackingMaterial);
    }

    /// <summary>
    /// Switches the model and, by recursion, what hangs on it, and returns the number of renderers:
    /// 2 of its own and a child with 1 give 3. A model with none of its own returns 0 at once, and
    /// its children are not visited.
    /// </summary>
    private int ToggleRenderers(HighlightModel model, bool on)
    {
        Renderer[] own = [.. model.MeshFilters, .. model.SkinnedMeshRenderers];
        if (own.Length == 0)
        {
            Log.Error("Tried to fade an item with no accessible renderers!", this);
            return 0;
        }
        foreach (var renderer in own) renderer.Enabled = on;
        int switched = own.Length;
        foreach (var child in model.Children)
        {
            switched += ToggleRenderers(child, on);
            // The mark goes on the child, not on the model that the first call began with. Grabbed
            // reads it if the child is later taken by itself.
            if (!child.TryGet(out TrackingLostHighlight mark)) mark = child.Add<TrackingLostHighlight>();
            mark.LostHighlightEnabled = !on;
        }
        return switched;
    }
}

/// <summary>Remembers of a thing that hangs on a held one that it has vanished with it.</summary>
public class TrackingLostHighlight : Component
{
    public bool LostHighlightEnabled { get; set; }
}

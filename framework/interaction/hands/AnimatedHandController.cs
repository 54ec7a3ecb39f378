/*
 * Shows a hand's renderers only when two things agree: the wish that Show stores, and a count of
 * requests to hide that must not be above zero. The hand controller's events for grabs, releases
 * and activity change the wish; its pause adds or takes back one request. These paths end in
 * RefreshVisibility, which sets the renderers and tells the listeners. Other code may add requests
 * of its own, and has to take each one back.
 */
namespace QuillfenVR;

/// <summary>Decides whether a hand is seen: not while anybody asks for it to be hidden, nor, if so set, while it holds something.</summary>
public class AnimatedHandController : Component
{
    [Authored] private InteractionHandController interactionHandController;
    [Authored] private Renderer handRenderer;

    /// <summary>What the hand wears.</summary>
    [Authored] private List<Renderer> additionalRenderersToHide = [];
    [Authored] private bool isHandAlwaysVisible;

    /// <summary>
    /// A count and not a flag, so that hiders don't undo each other: with 2 requests, taking one
    /// back leaves 1, and the hand stays hidden.
    /// </summary>
    private int numOfActiveRequestsToForceHandToBeInvisible;
    private bool isHideHandRequestRegistered; // for the pause

    /// <summary>What the hand wears is shown or hidden with it.</summary>
    public event Action<AnimatedHandController, bool> OnAdditionalRenderersSet = delegate { };

    public InteractionHandController InteractionHandController => interactionHandController;
    public bool IsHandAlwaysVisible => isHandAlwaysVisible;

    /// <summary>As what the hand does wants it, whoever else hides it.</summary>
    public bool ShouldHandBeVisible { get; private set; } = true;
    public bool IsForcingHandToBeInvisible => numOfActiveRequestsToForceHandToBeInvisible > 0;
    public bool AreAdditionalRenderersVisibile { get; private set; } = true;

    protected override void OnEnabled()
    {
        interactionHandController.OnGrabSuccess += FollowHold;
        interactionHandController.OnReleasedGrabbable += FollowHold;
        interactionHandController.OnInteractionDeactivation += Deactivated;
        interactionHandController.OnInteractionReactivation += Reactivated;
        interactionHandController.OnHandPausedStateChange += PausedStateChange;
        // Events don't tell of what happened before, so hold and pause are read once here; a pause
        // request left from before disabling is matched against the present state.
        FollowHold(interactionHandController, null);
        PausedStateChange(interactionHandController, interactionHandController.IsPausedState);
    }

    protected override void OnDisabled()
    {
        interactionHandController.OnGrabSuccess -= FollowHold;
        interactionHandController.OnReleasedGrabbable -= FollowHold;
        interactionHandController.OnInteractionDeactivation -= Deactivated;
        interactionHandController.OnInteractionReactivation -= Reactivated;
        interactionHandController.OnHandPausedStateChange -= PausedStateChange;
    }

    /// <summary>
    /// Serves grabs and releases alike, since it reads the hand's state and not the item, which may
    /// be null.
    /// </summary>
    private void FollowHold(InteractionHandController hand, GrabbableItem item) =>
        Show(hand.IsInteractionActive && (isHandAlwaysVisible || !hand.IsGrabbableCurrInHand));

    private void Deactivated(InteractionHandController hand, bool hideVisual)
    {
        if (hideVisual) Show(false);
    }

    private void Reactivated(InteractionHandController hand, bool showVisual)
    {
        if (showVisual) Show(true);
    }

    private void PausedStateChange(InteractionHandController hand, bool paused)
    {
        // Without this, a repeated notice of the same pause would count twice, and one unpause
        // would not bring the hand back.
        if (paused == isHideHandRequestRegistered) return;

        isHideHandRequestRegistered = paused;
        if (paused) RegisterAnotherForForceHandToBeInvisible();
        else DeregisterAnotherStopForcingHandToBeInvisible();
    }

    private void Show(bool visible)
    {
        ShouldHandBeVisible = visible;
        RefreshVisibility();
    }

    private void RefreshVisibility()
    {
        bool visible = ShouldHandBeVisible && !IsForcingHandToBeInvisible;
        handRenderer.Enabled = visible;
        foreach (var worn in additionalRenderersToHide) worn.Enabled = visible;
        AreAdditionalRenderersVisibile = visible;
        OnAdditionalRenderersSet(this, visible);
    }

    /// <summary>Each request hides the hand until it is taken back.</summary>
    public void RegisterAnotherForForceHandToBeInvisible()
    {
        numOfActiveRequestsToForceHandToBeInvisible++;
        RefreshVisibility();
    }

    /// <summary>
    /// Call it once for each earlier request: from a count of -1, the next request would only reach
    /// 0 and hide nothing.
    /// </summary>
    public void DeregisterAnotherStopForcingHandToBeInvisible()
    {
        numOfActiveRequestsToForceHandToBeInvisible--;
        RefreshVisibility();
    }

    public void RegisterAdditionalRenderersToHide(Renderer[] renderers)
    {
        additionalRenderersToHide.AddRange(renderers);
        // Gives what is newly worn the hand's present state at once.
        RefreshVisibility();
    }
}

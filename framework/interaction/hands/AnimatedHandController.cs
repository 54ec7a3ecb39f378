namespace QuillfenVR;

/// <summary>Decides whether a hand is seen: not while anybody asks for it to be hidden, nor, if so set, while it holds something.</summary>
public class AnimatedHandController : Component
{
    [Authored] private InteractionHandController interactionHandController;
    [Authored] private Renderer handRenderer;

    /// <summary>What the hand wears.</summary>
    [Authored] private List<Renderer> additionalRenderersToHide = [];
    [Authored] private bool isHandAlwaysVisible;

    private int numOfActiveRequestsToForceHandToBeInvisible;

    /// <summary>What the hand wears is shown or hidden with it.</summary>
    public event Action<AnimatedHandController, bool> OnAdditionalRenderersSet = delegate { };

    public InteractionHandController InteractionHandController => interactionHandController;
    public bool IsHandAlwaysVisible => isHandAlwaysVisible;
    public bool ShouldHandBeVisible => interactionHandController.IsInteractionActive && (isHandAlwaysVisible || !interactionHandController.IsGrabbableCurrInHand);
    public bool IsForcingHandToBeInvisible => numOfActiveRequestsToForceHandToBeInvisible > 0;
    public bool AreAdditionalRenderersVisibile { get; private set; } = true;

    protected override void OnEnabled()
    {
        interactionHandController.OnGrabSuccess += RefreshVisibility;
        interactionHandController.OnReleasedGrabbable += RefreshVisibility;
        interactionHandController.OnInteractionDeactivation += RefreshVisibility;
        interactionHandController.OnInteractionReactivation += RefreshVisibility;
        RefreshVisibility();
    }

    protected override void OnDisabled()
    {
        interactionHandController.OnGrabSuccess -= RefreshVisibility;
        interactionHandController.OnReleasedGrabbable -= RefreshVisibility;
        interactionHandController.OnInteractionDeactivation -= RefreshVisibility;
        interactionHandController.OnInteractionReactivation -= RefreshVisibility;
    }

    private void RefreshVisibility(InteractionHandController hand, GrabbableItem item) => RefreshVisibility();
    private void RefreshVisibility(InteractionHandController hand, bool withLooks) => RefreshVisibility();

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

    public void DeregisterAnotherStopForcingHandToBeInvisible()
    {
        numOfActiveRequestsToForceHandToBeInvisible--;
        RefreshVisibility();
    }

    public void RegisterAdditionalRenderersToHide(Renderer[] renderers)
    {
        additionalRenderersToHide.AddRange(renderers);
        RefreshVisibility();
    }
}

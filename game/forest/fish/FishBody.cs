/*
 * Gathers a fish's highlight model, collider cache and interactable pointer on one component,
 * where other code reads the authored references through properties without setters.
 */
using QuillfenVR;

/// <summary>What others need of a fish's body.</summary>
public class FishBody : Component
{
    [Authored] private HighlightModel highlightModel;
    [Authored] private ColliderCache colliderCache;
    [Authored] private InteractableColliderPointer interactableColliderPointer;

    public HighlightModel HighlightModel => highlightModel;
    public ColliderCache ColliderCache => colliderCache;
    public InteractableColliderPointer InteractableColliderPointer => interactableColliderPointer;
}

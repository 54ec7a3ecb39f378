/*
 * Keeps the hands that would take this object in one list and raises events as it changes, by
 * which GrabbableItem shows its highlight for the first hand and hides it when none is left.
 */
namespace QuillfenVR;

/// <summary>Which hands would take this object if they closed now.</summary>
public class InteractableItem : Component
{
    private WorldItem worldItem;

    public event Action<InteractableItem> OnSelected;
    public event Action<InteractableItem> OnDeselected;
    public event Action<InteractableItem, InteractionHandController> OnHandBeganSelectingItem;
    public event Action<InteractableItem, InteractionHandController> OnHandStoppedSelectingItem;

    public List<InteractionHandController> CurrSelectingInteractionHandControllers { get; } = [];
    public bool IsSelected => CurrSelectingInteractionHandControllers.Count > 0;
    /// <summary>
    /// Looked up at the first read, and again at later ones while none is found.
    /// </summary>
    public WorldItem WorldItem => worldItem != null ? worldItem : worldItem = Get<WorldItem>();

    public void SelectItem(InteractionHandController hand)
    {
        if (CurrSelectingInteractionHandControllers.Contains(hand)) return;

        CurrSelectingInteractionHandControllers.Add(hand);
        // A second hand makes the count 2 and raises only the event below.
        if (CurrSelectingInteractionHandControllers.Count == 1) OnSelected?.Invoke(this);
        OnHandBeganSelectingItem?.Invoke(this, hand);
    }

    public void DeselectItem(InteractionHandController hand)
    {
        if (!CurrSelectingInteractionHandControllers.Remove(hand)) return;

        // The hand is already off the list: of two hands, the first to leave raises nothing here,
        // the second does.
        if (!IsSelected) OnDeselected?.Invoke(this);
        OnHandStoppedSelectingItem?.Invoke(this, hand);
    }

    /// <summary>No hand selects the object any more, as when one has taken it.</summary>
    public void ForceUnSelectAll()
    {
        if (!IsSelected) return;

        for (int i = 0; i < CurrSelectingInteractionHandControllers.Count; i++)
        {
            var hand = CurrSelectingInteractionHandControllers[i];
            hand.ForceDeselect(this);
            OnHandStoppedSelectingItem?.Invoke(this, hand);
        }
        // Emptied before the event, so that listeners to OnDeselected find IsSelected false.
        CurrSelectingInteractionHandControllers.Clear();
        OnDeselected?.Invoke(this);
    }
}

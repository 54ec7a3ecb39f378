/*
 * Keeps the links between touching objects and works out from them whether this one has power. Its
 * contacts report touches, which add or remove links, and each contact asks HasConnectionToSource
 * in its turn and reports when the answer changes. The object has power from the first contact
 * that reports a connection until the last one loses it. Changes go out through
 * OnPoweredStateChanged, for example to ElectricityPoweredObject.
 */
using QuillfenVR;

/// <summary>Carries electricity: it has power while a chain of touching things leads from it to a source.</summary>
public class ConductiveObject : Component
{
    [Authored] private bool isPowerSource;
    [Authored] private ConductiveContactPointer[] contacts = [];

    /// <summary>Brains hear of it under this name.</summary>
    [Authored] private WorldItemData optionalWorldItemData;

    /// <summary>
    /// Contacts look in different frames, so they can disagree for a moment; hasPower changes only
    /// when this set gets its first member or loses its last.
    /// </summary>
    private readonly HashSet<ConductiveContactPointer> contactsProvidingPowerToMe = [];
    private readonly HashSet<ConductiveObject> connectedConductiveObjects = [];
    private bool hasPower;

    /// <summary>Says whether it has power now, also when that isn't new.</summary>
    public event Action<ConductiveObject, bool> OnPoweredStateChanged;

    public bool HasPower => hasPower || isPowerSource;
    public bool IsSource => isPowerSource;

    /// <summary>Its first contact, looking out of the thing.</summary>
    public Ray End => new(contacts[0].Transform.Position, contacts[0].Transform.Forward);

    protected override void OnCreated()
    {
        // A contact does nothing until it has its parent object.
        foreach (var contact in contacts) contact.SetParentObject(this);
    }

    /// <summary>
    /// Gives the starting state to those who subscribed in their OnEnabled; without it they would
    /// hear nothing until the first change.
    /// </summary>
    protected override void OnStarted() => OnPoweredStateChanged?.Invoke(this, HasPower);

    protected override void OnEnabled()
    {
        foreach (var contact in contacts)
        {
            contact.OnBeganTouchingOtherContact += Contact_OnBeganTouching;
            contact.OnStoppedTouchingOtherContact += Contact_OnStoppedTouching;
            contact.OnPoweredStateChanged += Contact_OnPoweredStateChanged;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var contact in contacts)
        {
            contact.OnBeganTouchingOtherContact -= Contact_OnBeganTouching;
            contact.OnStoppedTouchingOtherContact -= Contact_OnStoppedTouching;
            contact.OnPoweredStateChanged -= Contact_OnPoweredStateChanged;
        }
    }

    public void SetIsSource(bool isSource)
    {
        // Linked objects aren't told here. They find out when their own contacts next search the
        // chain, which reads this flag.
        isPowerSource = isSource;
        OnPoweredStateChanged?.Invoke(this, HasPower);
    }

    /// <param name="visited">Those that were asked already; this one joins them.</param>
    public bool HasConnectionToSource(HashSet<ConductiveObject> visited)
    {
        visited.Add(this);
        if (isPowerSource) return true;

        foreach (var other in connectedConductiveObjects)
            if (!visited.Contains(other) && other.HasConnectionToSource(visited)) return true;
        return false;
    }

    private void Contact_OnBeganTouching(ConductiveContactPointer contact, ConductiveContactPointer other) =>
        connectedConductiveObjects.Add(other.ParentObject);

    private void Contact_OnStoppedTouching(ConductiveContactPointer contact, ConductiveContactPointer other)
    {
        // The contact has already struck the other from its own set before it raises this event,
        // so the ended touch isn't counted. If two contacts touch the same object and one lets go,
        // the other keeps the link.
        foreach (var own in contacts)
            if (own.IsTouchingAnyContactsOfObject(other.ParentObject)) return;
        connectedConductiveObjects.Remove(other.ParentObject);
    }

    private void Contact_OnPoweredStateChanged(ConductiveContactPointer contact, bool isConnected)
    {
        // Say contacts 1 and 2 connect in turn: only 1 passes, as the count is then 1. When 1 lets
        // go, one is left and nothing happens; when 2 follows, the count is 0 and the power goes.
        // A first report of false removes nothing and is passed over.
        bool isFirstOrLast = isConnected
            ? contactsProvidingPowerToMe.Add(contact) && contactsProvidingPowerToMe.Count == 1
            : contactsProvidingPowerToMe.Remove(contact) && contactsProvidingPowerToMe.Count == 0;
        // A source still keeps the set up to date, but its power doesn't depend on it.
        if (!isFirstOrLast || isPowerSource) return;

        if (optionalWorldItemData != null)
            WorldEventsManager.Instance.EventOccurredSingleItem(optionalWorldItemData, isConnected ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        hasPower = isConnected;
        OnPoweredStateChanged?.Invoke(this, isConnected);
    }
}

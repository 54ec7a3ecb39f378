using QuillfenVR;

/// <summary>Tells when a thing of certain kinds hits this one.</summary>
public class WIDCollisionEvents : Component
{
    [Authored] private List<WorldItemData> acceptedWIDs = [];

    public event Action<WorldItem> OnHitWithWorldItem = delegate { };

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Other.GetAbove<WorldItem>() is { } item && acceptedWIDs.Contains(item.Data)) OnHitWithWorldItem(item);
    }
}

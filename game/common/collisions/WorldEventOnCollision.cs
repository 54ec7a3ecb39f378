using QuillfenVR;

/// <summary>Reports that an item was hurt, when something hits it hard.</summary>
public class WorldEventOnCollision : Component
{
    /// <summary>Metres a second.</summary>
    [Authored] private float forceThreshold = 2f;
    [Authored] private WorldItem worldItem;

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.RelativeVelocity.Length > forceThreshold) worldItem.Report(WorldEvents.HURT);
    }
}

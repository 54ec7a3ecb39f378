/*
 * Runs the dispenser and tips the lever for as long as a hand is in the zone. Both change together
 * in Pour, which the zone's two events call.
 */
using QuillfenVR;

/// <summary>Pours for whoever holds a hand below it.</summary>
public class HandSanitizerController : Component
{
    private const float Seconds = 0.15f;
    private static readonly Quaternion Down = Quaternion.Euler(0f, -25f, 0f);

    [Authored] private GravityDispensingItem dispenser;
    [Authored] private BodyPartItemCollectionZone bodyCollection;
    [Authored] private Transform lever;

    protected override void OnEnabled()
    {
        // Starts shut, so that dispenser and lever agree before a hand comes.
        Pour(false);
        bodyCollection.OnHandEntered += BodyCollection_OnHandEntered;
        bodyCollection.OnHandExited += BodyCollection_OnHandExited;
    }

    protected override void OnDisabled()
    {
        bodyCollection.OnHandEntered -= BodyCollection_OnHandEntered;
        bodyCollection.OnHandExited -= BodyCollection_OnHandExited;
    }

    private void BodyCollection_OnHandEntered(BodyPartItem hand) => Pour(true);

    private void BodyCollection_OnHandExited(BodyPartItem hand)
    {
        // With two hands below, the first to leave doesn't stop it for the other; only an empty
        // zone does.
        if (bodyCollection.Count == 0) Pour(false);
    }

    private void Pour(bool pours)
    {
        dispenser.Enabled = pours;
        lever.TurnLocalTo(pours ? Down : Quaternion.Identity, Seconds);
    }
}

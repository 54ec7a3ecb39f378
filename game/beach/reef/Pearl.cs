/*
 * Completes one fixed achievement when the item is grabbed, and listens for that only while
 * enabled; the handler is static because it needs nothing from the instance.
 */
using QuillfenVR;
using static QuillfenVR.AchievementManager;

/// <summary>Whoever takes it has found one.</summary>
public class Pearl : Component
{
    [Authored] private PickupableItem pickupable;

    protected override void OnEnabled() => pickupable.OnGrabbed += Grabbed;
    protected override void OnDisabled() => pickupable.OnGrabbed -= Grabbed;

    private static void Grabbed(GrabbableItem item, InteractionHandController hand) => CompleteAchievement(TidewickAchievement.TheWorldIsYourOyster);
}

using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>What lies in a thing, floats in it or lies on it, is a part of it while a host or the backpack has that, and on the way to another place.
/// It is let go once the thing lies somewhere, or a hand holds it still.</summary>
[Needs(typeof(HostedContents))]
public class HostedContentsMover : ContentsMover
{
    private const float LeastUpright = 0.9f;

    /// <summary>Time in which a hand comes to hold the thing still, so that nothing is left beside it.</summary>
    private const float Settling = 0.5f; // seconds

    private PhysicsItem vessel;
    private bool hasHung; // by its side, as in the backpack, and has yet to come upright
    private float calm; // seconds

    public bool IsLoaded => contentsPhysicsItems.Count > 0;

    /// <summary>What is saved with the thing. What a guest holds is saved as it lies there: its place knows it.</summary>
    public IReadOnlyList<PhysicsItem> Load => IsTakenCareOf || FindHand() is null ? contentsPhysicsItems : [];

    private static bool IsOnTheWay => TeleportManager.Instance is { IsTeleporting: true } or { IsBetweenGroups: true };

    /// <summary>Between two places it has no hand, but waits for one. In a slot of a machine it simply stands there.</summary>
    private bool IsTakenCareOf => vessel.Get<AttachItem>()?.ParentPoint is { } slot
        ? slot.GetAbove<Bot>(includeInactive: true) is not null || slot.GetAbove<BackpackInventorySlot>(includeInactive: true) is not null
        : vessel is not { PrimaryRigidbody.IsKinematic: false };

    /// <summary>He wakes, and goes on with it.</summary>
    private bool IsOfferedByHost => Belongings.FindHostOffering(vessel.PickupableItem) is not null;

    private bool IsSmallOrAslant => vessel.Transform.LocalScale != Vector3.One || vessel.Transform.Up.y < LeastUpright;

    /// <summary>To be called before something else than the player's hand moves the thing.</summary>
    public static void TakeUp(WorldItem thing)
    {
        if (!thing.TryGet(out PhysicsItem vessel)) return;

        var load = vessel.FindLoad().ToArray();
        if (load.Length > 0) Join(load, vessel);
    }

    public static void Join(IEnumerable<PhysicsItem> load, PhysicsItem vessel)
    {
        if (!vessel.TryGet(out HostedContentsMover mover)) mover = vessel.Add<HostedContentsMover>();
        (mover.vessel, mover.calm) = (vessel, 0f);
        foreach (var item in load) mover.TryNest(item);
        mover.Get<HostedContents>().StateChanged();
    }

    /// <summary>Whoever takes hold of any of it has all of it.</summary>
    public void HoldTogether()
    {
        foreach (var item in contentsPhysicsItems) item.GrabbableItem.SetRedirectGrabbable(vessel.GrabbableItem);
    }

    protected override void Unnest(PhysicsItem item)
    {
        if (item) item.GrabbableItem.SetRedirectGrabbable(null);
        base.Unnest(item);
        Get<HostedContents>()?.StateChanged();
    }

    protected override void OnFrame()
    {
        if (!IsLoaded) return;

        var hand = FindHand();
        hasHung = IsTakenCareOf || (hasHung && hand is not null && IsSmallOrAslant);
        bool isCarried = hasHung || (hand is null ? IsOfferedByHost : IsOnTheWay || !HasPointed(hand) || (DesktopPlayer.HasPaused && !IsSmallOrAslant));
        // The player who has let go takes note in the next frame, and may set it down elsewhere.
        if (!isCarried && calm > (hand is null ? 0f : Settling)) UnnestAll();
        else calm = isCarried ? 0f : calm + Time.Delta;
    }

    private InteractionHandController FindHand()
    {
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && TeleportManager.GetCarriedItem(held) == vessel.PickupableItem) return hand.InteractionHandController;
        return null;
    }

    /// <summary>What a mouse player lets go of before that may be taken to where it is seen, with all that lies in it.</summary>
    private static bool HasPointed(InteractionHandController hand) => !hand.IsLedByPointer || !Rig.TryGet(out DesktopPlayer player) || player.HasPointed;

    /// <summary>What is in the hand of a host who sleeps stays as it is.</summary>
    protected override void OnDisabled()
    {
        if (SceneObject.IsDoomed) UnnestAll();
    }
}

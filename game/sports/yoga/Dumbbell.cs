using System.Collections;
using QuillfenVR;

/// <summary>A weight. It tells its rack when it is taken, and whether the player's other hand
/// has one, too. Dropped beside the rack, it goes back there.</summary>
public class Dumbbell : PropertyItem
{
    private const float SecondsOnTheGround = 1.5f;

    [Authored] private UniqueObjectData rack;

    private Routine wayBack;

    /// <summary>Of the place where the player is, or none.</summary>
    private DumbbellPairController Rack =>
        UniqueObjectManager.Instance.Find(rack.UniqueName)?.Get<DumbbellPairController>() is { IsActive: true } home ? home : null;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        GrabbableItem.OnReleasedWasNotSwappedBetweenHands += Released;
        wayBack = Start(GoBack()); // it may lie there since the guest left
    }

    protected override void OnDisabled()
    {
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        GrabbableItem.OnReleasedWasNotSwappedBetweenHands -= Released;
        base.OnDisabled();
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        Stop(wayBack);
        if (Rack is not { } home) return;

        bool isSecond = false;
        foreach (var other in Rig.Hands)
            isSecond |= other.InteractionHandController is var holder
                && holder != hand
                && holder.CurrGrabbedItem.Alive is { } held
                && held.TryGet(out Dumbbell _);
        home.DumbbellGrabbed(isSecond);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (IsActive) wayBack = Start(GoBack());
    }

    private IEnumerator GoBack()
    {
        yield return Wait.Seconds(SecondsOnTheGround);
        Rack?.TakeBack(WorldItem.GetPropertyItem<AttachItem>());
    }
}

using QuillfenVR;

/// <summary>A weight. It tells its rack when it is taken, and whether the player's other hand has one, too.</summary>
public class Dumbbell : PropertyItem
{
    [Authored] private UniqueObjectData rack;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
    }

    protected override void OnDisabled()
    {
        GrabbableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        base.OnDisabled();
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<DumbbellPairController>(rack) is not { } home || !home || !home.IsActive) return;

        bool isSecond = false;
        foreach (var other in QuillfenVRStorage.Instance.MasterHMDAndInputController.Hands)
            isSecond |= other.InteractionHandController is var holder && holder != hand && holder.CurrGrabbedItem is { } held && held && held.TryGet(out Dumbbell _);
        home.DumbbellGrabbed(isSecond);
    }
}

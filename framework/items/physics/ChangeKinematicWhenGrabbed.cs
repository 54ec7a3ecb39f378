namespace QuillfenVR;

/// <summary>Something stays where it is put, or comes loose, as soon as a hand has taken it.</summary>
public class ChangeKinematicWhenGrabbed : Component, IHangsInAir
{
    [Authored] private GrabbableItem grabbableToListenTo;
    [Authored] private PhysicsItem physicsItem;

    /// <summary>What the body is from the grab on.</summary>
    [Authored] private bool setIsKinematicTo;
    [Authored] private bool setKinematicOnReleased;

    bool IHangsInAir.HangsInAir => setKinematicOnReleased && physicsItem.PrimaryRigidbody.Alive is { IsKinematic: true };
    bool IHangsInAir.StaysWhereLetGo => setKinematicOnReleased;

    protected override void OnEnabled()
    {
        grabbableToListenTo.OnGrabbed += Grabbed;
        grabbableToListenTo.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        grabbableToListenTo.OnGrabbed -= Grabbed;
        grabbableToListenTo.OnReleased -= Released;
    }

    /// <summary>For one that a saved game brings back: it is no longer where it was made to hang.</summary>
    public void BeAsLeftByHand() => BeFixed(setIsKinematicTo || setKinematicOnReleased);

    /// <summary>For one that comes in place of another, where that was made to hang.</summary>
    public void BeAsAtFirst() => BeFixed(!setIsKinematicTo);

    private void BeFixed(bool isFixed)
    {
        physicsItem.AwakeIfNeeded();
        SetKinematic(isFixed);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) => SetKinematic(setIsKinematicTo);

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (setKinematicOnReleased) SetKinematic(true);
    }

    private void SetKinematic(bool isKinematic)
    {
        if (physicsItem.PrimaryRigidbody.Alive is { } body) body.IsKinematic = isKinematic;
    }
}

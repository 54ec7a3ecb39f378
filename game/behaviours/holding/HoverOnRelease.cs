using System.Collections;
using QuillfenVR;

/// <summary>Hangs in the air where it was let go. Thrown, it falls.</summary>
public class HoverOnRelease : Component, IHangsInAir
{
    [Authored] private GrabbableItem grabbable;

    /// <summary>Metres a second.</summary>
    [Authored] private float throwVelocityThreshold = 2f;

    public event Action OnThrown = delegate { };

    bool IHangsInAir.HangsInAir => !IsAttached && grabbable.Rigidbody.Alive is { IsKinematic: true };

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += Grabbed;
        grabbable.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= Grabbed;
        grabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (grabbable.Rigidbody.Alive is { } body) body.IsKinematic = false;
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (!IsActive || IsAttached) return;

        // a mouse at rest throws nothing, even while the hand comes back from the face
        if ((hand.Guide?.Throw ?? hand.GetHandVelocity()).Length >= throwVelocityThreshold) OnThrown();
        else Start(FloatNextFrame());
    }

    private bool IsAttached => TryGet(out AttachItem item) && item.HasParent;

    private IEnumerator FloatNextFrame()
    {
        yield return null;
        if (!grabbable.IsCurrInHand && !IsAttached && grabbable.Rigidbody.Alive is { } body) body.IsKinematic = true;
    }
}

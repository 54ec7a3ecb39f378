using System.Collections;
using QuillfenVR;

/// <summary>In one hand, it opens its drawer for the other one.</summary>
public class MatchBox : Component
{
    [Authored] private BodyPartItemCollectionZone handTrigger;
    [Authored] private PickupableItem pickup;

    /// <summary>Closed at its origin; it opens along z.</summary>
    [Authored] private Transform innerBox;
    [Authored] private float boxOpenZPosition = 0.1f;
    [Authored] private float boxOpenCloseDuration = 0.25f;

    private Routine sliding;

    protected override void OnEnabled()
    {
        handTrigger.OnAnyPartEntered += HandTrigger_OnPartMoved;
        handTrigger.OnAnyPartExited += HandTrigger_OnPartMoved;
        pickup.OnReleased += Pickup_OnReleased;
    }

    protected override void OnDisabled()
    {
        handTrigger.OnAnyPartEntered -= HandTrigger_OnPartMoved;
        handTrigger.OnAnyPartExited -= HandTrigger_OnPartMoved;
        pickup.OnReleased -= Pickup_OnReleased;
        innerBox.LocalPosition = Vector3.Zero;
    }

    private void HandTrigger_OnPartMoved(BodyPartItem part) => SlideTo(pickup.IsCurrInHand && IsOtherHandNear ? boxOpenZPosition : 0f);
    private void Pickup_OnReleased(GrabbableItem item, InteractionHandController hand) => SlideTo(0f);

    /// <summary>The one that holds it is always there.</summary>
    private bool IsOtherHandNear
    {
        get
        {
            foreach (var hand in handTrigger.DetectedHandControllers)
                if (hand.InteractionHandController != pickup.CurrInteractableHand) return true;
            return false;
        }
    }

    private void SlideTo(float z)
    {
        if (!IsActive) return;

        Stop(sliding);
        sliding = Start(Slide(z));
    }

    private IEnumerator Slide(float target)
    {
        float speed = boxOpenZPosition / boxOpenCloseDuration;
        while (innerBox.LocalPosition.z != target)
        {
            innerBox.LocalPosition = new(0f, 0f, Maths.MoveTowards(innerBox.LocalPosition.z, target, speed * Time.Delta));
            yield return null;
        }
    }
}

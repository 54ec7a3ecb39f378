using System.Collections;

namespace QuillfenVR;

/// <summary>Turns an item into a fixed pose in the hand when it is grabbed, as a racket by its grip.</summary>
public class AutoOrientPickupable : Component
{
    private const float SecondsToTurn = 0.3f, MostSecondsBeside = 2f;
    private const float Flying = 2f; // metres a second

    private static readonly Collider[] Near = new Collider[64];

    [Authored] private PickupableItem pickupableItem;
    [Authored] private Transform orientToPoint;
    [Authored] private Transform optionalOrientToLeftHandPoint;
    [Authored] private bool isOrientToPosition = true, isOrientToRotation = true;
    [Authored] private bool orientWhenSwappingHands = true;

    private readonly List<Collider> neighbours = [], ground = [];

    protected override void OnCreated()
    {
        if (pickupableItem == null) pickupableItem = Get<PickupableItem>();
        if (orientToPoint == null) orientToPoint = Transform;
    }

    protected override void OnEnabled()
    {
        if (orientWhenSwappingHands) pickupableItem.OnGrabbed += Grabbed;
        else pickupableItem.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
    }

    protected override void OnDisabled()
    {
        if (orientWhenSwappingHands) pickupableItem.OnGrabbed -= Grabbed;
        else pickupableItem.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
    }

    public void SetOrientToPoint(Transform point, Transform leftHandPoint)
    {
        orientToPoint = point;
        if (leftHandPoint != null) optionalOrientToLeftHandPoint = leftHandPoint;
    }

    /// <summary>Runs before the item is joined to the hand, which then draws it into place.</summary>
    public void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (!ReferenceEquals(hand.CurrGrabbedItem, item)) return; // a listener has put something else into the hand

        bool useLeft = optionalOrientToLeftHandPoint != null && hand.HandController.Handedness == Handedness.Left;
        var point = useLeft ? optionalOrientToLeftHandPoint : orientToPoint;
        if (isOrientToPosition) hand.SnapItemPosition(point.ToLocalPoint(Transform.Position) * Transform.LocalScale.x, Transform.ToLocalPoint(point.Position));
        if (!isOrientToRotation) return;

        hand.SnapItemRotation(point.Rotation.Inverse * Transform.Rotation);
        if (neighbours.Count == 0) Start(PassNeighbours());
    }

    /// <summary>It turns at once, and would sweep away the loose things that lie beside it: it goes through them
    /// until it has left them. A brush that a pointer leads does so until it is put down, also through buttons; an
    /// umbrella until it is let go, but for what flies at it.
    /// What dips below its table meanwhile isn't caught there.</summary>
    private IEnumerator PassNeighbours()
    {
        var item = pickupableItem.PhysicsItem;
        float reach = item.LocalBounds.extents.Length * Transform.WorldScale.x;
        PassWhatIsNear(item, reach, alsoGround: true);
        try
        {
            for (float turned = 0f; turned < SecondsToTurn && pickupableItem.IsCurrInHand; turned += Time.Delta) yield return null;
            StopPassing(item, ground);

            float waited = 0f;
            while (waited < MostSecondsBeside && pickupableItem.IsCurrInHand && (PassesAll || IsBesideNeighbours(reach)))
            {
                if (PassesAll) PassWhatIsNear(item, reach);
                yield return null;
                waited = PassesAll ? 0f : waited + Time.Delta;
            }
        }
        finally
        {
            StopPassing(item, ground);
            StopPassing(item, neighbours);
        }
    }

    private static void StopPassing(PhysicsItem item, List<Collider> others)
    {
        foreach (var other in others) Pass(item, other, false);
        others.Clear();
    }

    private bool PassesAll => pickupableItem.CurrInteractableHand is { Guide: { } guide } && (guide.IsDrawing || TryGet(out KeepsOff _));

    private void PassWhatIsNear(PhysicsItem item, float reach, bool alsoGround = false)
    {
        int count = Physics.OverlapSphere(Transform.Position, 2f * reach, Near);
        for (int i = 0; i < count; i++)
        {
            bool isLoose = Near[i].Body is { IsKinematic: false } body
                && body != item.PrimaryRigidbody
                && body.Velocity.Length < Flying
                && (IsLoose(body) || (PassesAll && body.TryGet<PushableButton>(out _)));
            if (isLoose ? neighbours.Contains(Near[i]) : !alsoGround || Near[i].Body is not null) continue;

            (isLoose ? neighbours : ground).Add(Near[i]);
            Pass(item, Near[i], true);
        }
    }

    /// <summary>Also a ball that lies beside its paddle, on a string; but no lever.</summary>
    private static bool IsLoose(Body body) => body.TryGet(out PhysicsItem _) && body.Get<GrabbableItem>() is null or PickupableItem;

    /// <remarks>Also with what it only unfolds in the hand, as an umbrella its cloth.</remarks>
    private static void Pass(PhysicsItem item, Collider other, bool passes)
    {
        foreach (var own in item.AllBelow<Collider>(includeInactive: true))
            if (other != null) Physics.IgnorePair(own, other, passes);
    }

    private bool IsBesideNeighbours(float reach)
    {
        foreach (var other in neighbours)
            if (other != null && Vector3.Distance(other.Bounds.center, Transform.Position) < reach + other.Bounds.extents.Length) return true;
        return false;
    }
}

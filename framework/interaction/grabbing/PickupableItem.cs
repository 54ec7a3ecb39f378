namespace QuillfenVR;

/// <summary>A free item that a hand carries by a joint and throws. While held, it counts as part of the hand for whatever it touches.</summary>
public class PickupableItem : GrabbableItem
{
    private const float SecondsUntilProxyIsGone = 0.5f;
    private const float FastestSpin = 100f;
    private const float MostSecondsBetweenOffers = 0.1f;

    private BodyPartItem proxyHandPart;
    private bool isWaitingToDestroyProxy;
    private float timeOfLastOffer = float.NegativeInfinity;

    /// <summary>It floats before a host who holds it out to the player, or is still in his hand.</summary>
    public bool IsOffered => Time.Now < timeOfLastOffer + MostSecondsBetweenOffers;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (Rigidbody != null) Rigidbody.MaxAngularSpeed = FastestSpin;
    }

    /// <summary>Who holds it out, or did last.</summary>
    public Component OfferedBy { get; private set; }

    /// <summary>Somebody holds it out to the player; to be called again and again meanwhile.</summary>
    public void Offer(Component by) => (timeOfLastOffer, OfferedBy) = (Time.Now, by);

    /// <summary>It stays in the air wherever one puts it, and did so when a hand took it.</summary>
    public bool HungByItself { get; private set; }

    public override bool Grab(InteractionHandController hand, bool swappedBetweenHands)
    {
        if (!swappedBetweenHands) HungByItself = Get<IHangsInAir>() is { HangsInAir: true };
        if (!base.Grab(hand, swappedBetweenHands)) return false;
        if (CurrInteractableHand != hand) return true; // whoever heard of it has had the hand let go again

        if (Rigidbody != null) Rigidbody.IsKinematic = false;
        if (!hand.AddConnectedBody(Rigidbody, this))
        {
            UndoGrab();
            return false;
        }
        CancelHandProxyDestroyIfNeeded();
        if (proxyHandPart == null) proxyHandPart = WorldItem.GetPropertyItem<BodyPartItem>();
        if (proxyHandPart == null) proxyHandPart = Add<BodyPartItem>();
        proxyHandPart.SetAsHandProxy(hand.HandController);
        return true;
    }

    public override bool Release(InteractionHandController hand, Vector3 velocity, Vector3 angularVelocity, bool swappedBetweenHands, bool forced)
    {
        if (hand != CurrInteractableHand)
            Log.Warning($"When releasing {Name} current hand was not the same hand as the one that released: "
                + $"CurrInteractionHand={Describe(CurrInteractableHand)} Releaser={Describe(hand)}");

        if (proxyHandPart != null) ReleaseProxy(swappedBetweenHands);
        hand.RemoveConnectedBody();
        Fly(velocity, angularVelocity); // whoever may catch it asks at once where it flies
        base.Release(hand, velocity, angularVelocity, swappedBetweenHands, forced);
        Fly(velocity, angularVelocity); // last of all: what a listener did with the item, as attaching it, must not throw it away
        return true;

        static string Describe(InteractionHandController hand) => hand == null ? "NULL" : $"{hand.Name}/{hand.HandController.Handedness}";
    }

    private void Fly(Vector3 velocity, Vector3 angularVelocity)
    {
        if (Rigidbody == null) return;

        if (!velocity.IsAnyPartNaN()) Rigidbody.Velocity = velocity;
        Rigidbody.AngularVelocity = angularVelocity;
    }

    /// <summary>The next hand takes the proxy over; otherwise it goes a little later, since the item may be caught again.</summary>
    private void ReleaseProxy(bool swappedBetweenHands)
    {
        if (swappedBetweenHands) CancelHandProxyDestroyIfNeeded();
        else if (isWaitingToDestroyProxy) return;
        else
        {
            isWaitingToDestroyProxy = true;
            TimeManager.Invoke(DestroyHandProxy, SecondsUntilProxyIsGone);
        }
        proxyHandPart.RemoveHandProxyInformation();
    }

    public void CancelHandProxyDestroyIfNeeded()
    {
        if (!isWaitingToDestroyProxy) return;

        TimeManager.CancelInvoke(DestroyHandProxy);
        isWaitingToDestroyProxy = false;
    }

    public void DestroyHandProxy()
    {
        if (proxyHandPart != null) Destroy(proxyHandPart);
        proxyHandPart = null;
        isWaitingToDestroyProxy = false;
    }
}

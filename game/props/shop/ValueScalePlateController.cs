using System.Collections;
using QuillfenVR;

/// <summary>A pan that hangs from a beam, and takes only what belongs to one side of a trade.</summary>
public class ValueScalePlateController : Component
{
    private const float SecondsToReject = 1f, SecondsUntilFree = 1.1f, SecondsToWake = 0.5f;
    private const float BetweenStrings = 0.09f, PushOfStrings = 0.15f; // metres from the middle, and a second

    [Authored] private ItemOwnerType itemProvider;
    [Authored] private WorldItem myWorldItem;
    [Authored] private Body body;

    /// <summary>Counts nothing that is held: the player may change their mind.</summary>
    [Authored] private PickupableItemCollectionZone itemCollectionZone;
    [Authored] private TradePrices prices;

    /// <summary>Where what doesn't belong here is put down.</summary>
    [Authored] private Transform rejectionSpot;

    /// <summary>The end of the beam.</summary>
    [Authored] private Transform heightReference;
    [Authored] private Text valueLabel;

    private Vector3 drop;
    private float wokenAt;

    public event Action<ValueScalePlateController, int> OnValueChanged = delegate { };

    public List<PickupableItem> ItemsOnPlate => itemCollectionZone.CollectionList.FindAll(Carries);

    private Vector3 Place => heightReference.Position + drop;

    /// <summary>At once, and pushes nothing.</summary>
    public void Hang() => body.Position = Place;

    protected override void OnCreated() => drop = Transform.Position - heightReference.Position;

    protected override void OnEnabled()
    {
        wokenAt = Time.Now;
        itemCollectionZone.OnPropertyItemEntered += ItemEntered;
        itemCollectionZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnDisabled()
    {
        itemCollectionZone.OnPropertyItemEntered -= ItemEntered;
        itemCollectionZone.OnPropertyItemExited -= ItemExited;
    }

    protected override void OnPhysicsStep()
    {
        if (Place != body.Position) body.MoveTo(Place);
        foreach (var item in itemCollectionZone.CollectionList)
            if (Carries(item)) KeepBetweenStrings(item);
    }

    /// <summary>What the pan comes down on lies under it, not in it.</summary>
    private bool Carries(PickupableItem item) => item && (item.Rigidbody is not { } thing || thing.WorldCenterOfMass.y > Transform.Position.y);

    /// <summary>What rolls off another thing comes to lie beside it.</summary>
    private void KeepBetweenStrings(PickupableItem item)
    {
        if (item.Rigidbody is not { IsKinematic: false } thing) return;

        var outwards = MathUtils.SetY(thing.WorldCenterOfMass - Transform.Position, 0f);
        if (outwards.Length < BetweenStrings) return;

        outwards = outwards.Normalized;
        float speed = Vector3.Dot(thing.Velocity, outwards);
        if (speed > -PushOfStrings) thing.Velocity -= outwards * (speed + PushOfStrings);
    }

    /// <summary>Nobody's thing is the player's as soon as the player puts it here. What there is only once can't be traded away.</summary>
    public bool Takes(PickupableItem item)
    {
        if (item.TryGet(out UniqueObject _)) return false;

        var owner = item.GetItemOwnership();
        return owner == itemProvider || (owner == ItemOwnerType.None && itemProvider == ItemOwnerType.Player);
    }

    public void RecomputeValue()
    {
        int value = 0;
        foreach (var item in ItemsOnPlate)
            if (Takes(item)) value += prices.WorthOf(item.WorldItem.Data);
        valueLabel.Value = value.ToString();
        OnValueChanged(this, value);
    }

    private void ItemEntered(PickupableItem item)
    {
        if (!Carries(item)) return;

        RecomputeValue();
        bool isWelcome = Takes(item);
        myWorldItem.Report(isWelcome ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        bool hasLainHere = Time.Now < wokenAt + SecondsToWake; // as what the player has bought, and not taken yet
        if (!isWelcome && !hasLainHere) Start(RejectItemAsync(item));
    }

    private void ItemExited(PickupableItem item) => RecomputeValue();

    private IEnumerator RejectItemAsync(PickupableItem item)
    {
        yield return null; // the zone is still telling of it

        if (!item) yield break;
        try
        {
            item.Enabled = false;
            if (item.Rigidbody) item.Rigidbody.IsKinematic = true;
            item.Transform.MoveTo(rejectionSpot.Position, SecondsToReject).Ease(Easing.QuadInOut);
            yield return Wait.Seconds(SecondsUntilFree);
        }
        finally
        {
            if (item) item.WorldItem.PutIntoWorld();
        }
    }
}

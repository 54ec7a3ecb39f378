using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Thrown up, a kite flies above its handle, wherever that is. A quick pull at the handle brings it down.</summary>
public class KiteController : FliesOnString, IThrownUp
{
    private const float AtHand = 3f; // metres

    [Authored] private BaseTemplateSpawner handleSpawner;
    [Authored] private PickupableItem pickupable;
    [Authored] private ItemRetrievalSettings retrieval;

    // The string, and its end at the kite.
    [Authored] private Line lineRenderer;
    [Authored] private Transform lineAttach;

    // Metres a second: upwards as it is thrown, and downwards (below zero) as the handle is pulled, which is faster than a mouse player's hand goes by itself.
    [Authored] private float minFlyVelocity = 1f, minFallVelocity = -1.6f;

    /// <summary>Metres above the handle.</summary>
    [Authored] private float flyDistance = 3f;

    /// <summary>The share of its way that it covers in a second.</summary>
    [Authored] private float floatDelay = 1.2f;

    /// <summary>For developers: L lets it fly, K fall.</summary>
    [Authored] private bool listensToKeys;

    private KiteHandle handle;

    /// <summary>A new one after each time that the kite hung somewhere, as in the backpack.</summary>
    private Body Kite => pickupable.Rigidbody;

    [SaveAndLoad] public bool IsFlying { get; private set; }
    protected override PhysicsItem StringEnd => IsFlying ? handle.Alive?.Get<PhysicsItem>() : null;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pickupable.OnReleased += Pickupable_OnReleased;
    }

    protected override void OnDisabled()
    {
        pickupable.OnReleased -= Pickupable_OnReleased;
        base.OnDisabled();
    }

    public override void DeserializationCompleted()
    {
        if (IsFlying) SetFlying(true);
    }

    /// <summary>Neither in the closed backpack, nor left in a place where nobody is.</summary>
    private bool IsHandleHere => handle.Alive is { IsActive: true };

    /// <summary>By that it is known wherever it is taken, and in a saved game.</summary>
    private string HandleOrigin => $"{Origin.Of(WorldItem)}/{handleSpawner.Name}";

    /// <summary>Its own, wherever that is; in older games none has a name, and it takes the nearest.</summary>
    private KiteHandle FindHandle() => World.Current.Scenes.FindAll<KiteHandle>(includeInactive: true)
        .Where(h => h.Kite == null && (OriginOf(h) ?? HandleOrigin) == HandleOrigin)
        .MinBy(h => (OriginOf(h) is null, DistanceTo(h)));

    private static string OriginOf(KiteHandle handle) => Origin.Of(handle.Get<WorldItem>());
    private float DistanceTo(KiteHandle other) => Vector3.Distance(other.Transform.Position, Transform.Position);

    private KiteHandle MakeHandle()
    {
        PlacesToCome.Forget(HandleOrigin);
        var made = handleSpawner.SpawnObject().Get<KiteHandle>();
        made.Transform.SetParent(this.GetTransientSceneRoot());
        return made;
    }

    private void Take(KiteHandle own)
    {
        (handle, own.Kite) = (own, this);
        if (OriginOf(own) is null) Origin.Set(own.Get<WorldItem>(), HandleOrigin);
    }

    /// <summary>Who throws it has its handle here, wherever that was left.</summary>
    private void BringHandle()
    {
        if (IsHandleHere && DistanceTo(handle) < AtHand) return;

        DestroyNow(handle.Alive?.SceneObject);
        Take(MakeHandle());
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        SetFlying((hand.Guide?.Throw ?? hand.GetCurrentObjectReleaseVelocity()).y >= minFlyVelocity); // one that was caught in flight would hang in the air
        if (!IsFlying) return;

        BringHandle();
        item.WorldItem.Report(WorldEvents.STARTED);
    }

    private void SetFlying(bool flies)
    {
        IsFlying = flies;
        if (Kite != null) Kite.UseGravity = !flies;
        retrieval.SetRetrievedWhenDroppedSetting(!flies); // out of reach, it isn't lost
        StateChanged();
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        // Who has yet to arrive may bring it in the other hand.
        if (handle == null && Kite != null && !MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) Take(FindHandle() ?? MakeHandle());
        lineRenderer.Enabled = IsHandleHere;
        if (handle == null) return;

        if (listensToKeys && Input.Keys[Key.L].WentUp) SetFlying(true);
        if (listensToKeys && Input.Keys[Key.K].WentUp) SetFlying(false);
        if (IsFlying && !IsOnTheWay) Fly();
        lineRenderer[0] = lineAttach.Position;
        lineRenderer[1] = handle.Transform.Position;
    }

    /// <summary>The handle comes along: a hand that reaches down to it may be as quick.</summary>
    private bool IsPulledBy(InteractionHandController hand) =>
        hand.GetSmoothedObjectVelocity().y <= minFallVelocity && hand.GrabbedItemCurrVelocity.y <= minFallVelocity / 2f;

    private void Fly()
    {
        var item = handle.Get<PickupableItem>();
        if (Kite == null || pickupable.IsCurrInHand || !IsHandleHere || (item.IsCurrInHand && IsPulledBy(item.CurrInteractableHand)))
        {
            SetFlying(false);
            return;
        }
        var goal = handle.Transform.Position + (Vector3.Up * flyDistance);
        Kite.Velocity = (goal - Kite.Position) * floatDelay;
        // Its face looks down at who holds the string, its nose into the wind.
        var looks = Quaternion.LookRotation(Kite.Position - handle.Transform.Position, Vector3.Up);
        Kite.Rotation = Quaternion.Slerp(Kite.Rotation, looks, 3f * Time.Delta);
    }
}

/// <summary>What holds a kite's string.</summary>
public class KiteHandle : Component
{
    internal KiteController Kite { get; set; }
}

using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Thrown up, a kite flies above its handle, wherever that is. A quick pull at the handle brings it down.</summary>
public class KiteController : PropertyItem, IThrownUp
{
    [Authored] private BaseTemplateSpawner handleSpawner;
    [Authored] private PickupableItem pickupable;
    [Authored] private ItemRetrievalSettings retrieval;

    // The string, and its end at the kite.
    [Authored] private Line lineRenderer;
    [Authored] private Transform lineAttach;

    // Metres a second: upwards as it is thrown, and downwards (below zero) as the handle is pulled.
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
    private bool IsHandleHere => handle.IsActive;

    /// <summary>One that was left on the beach at the end of a day may be gone.</summary>
    private void TakeHandle()
    {
        handle = FindFreeHandle();
        if (handle == null)
        {
            handle = handleSpawner.SpawnObject().Get<KiteHandle>();
            handle.Transform.SetParent(this.GetTransientSceneRoot());
        }
        handle.Kite = this;
    }

    /// <summary>Who took the kite along without its handle flies it here all the same.</summary>
    private void ChangeHandle()
    {
        handle.Kite = null;
        TakeHandle();
    }

    /// <summary>In a saved game it lies where the player left it.</summary>
    private static KiteHandle FindFreeHandle() => Array.Find(World.Current.Scenes.FindAll<KiteHandle>(), static h => h.Kite == null);

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (!IsHandleHere && handle.GetAbove<BackpackController>(includeInactive: true) == null) ChangeHandle();
        SetFlying((hand.Guide?.Throw ?? hand.GetCurrentObjectReleaseVelocity()).y >= minFlyVelocity); // one that was caught in flight would hang in the air
        if (IsFlying) item.WorldItem.Report(WorldEvents.STARTED);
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
        if (handle == null) TakeHandle();
        if (listensToKeys && Input.Keys[Key.L].WentUp) SetFlying(true);
        if (listensToKeys && Input.Keys[Key.K].WentUp) SetFlying(false);
        if (IsFlying) Fly();
        lineRenderer.Enabled = IsHandleHere;
        lineRenderer[0] = lineAttach.Position;
        lineRenderer[1] = handle.Transform.Position;
    }

    private void Fly()
    {
        var item = handle.Get<PickupableItem>();
        if (Kite == null || pickupable.IsCurrInHand || !IsHandleHere || (item.IsCurrInHand && item.CurrInteractableHand.GetHandVelocity().y <= minFallVelocity))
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

/*
 * Keeps an item's rigid body, colliders, held state and links to other items in step, and raises
 * events around the changes. The links form a tree: RegisterPhysicsItemChild and
 * UnRegisterPhysicsItemChild set both ends, and RefreshHeld carries the held state down from
 * parent to child. Linking leaves the body alone; that takes separate calls, RemoveRigidbody to
 * store and destroy it, and later RestoreRigidbody to build a new one from the store. Drag comes
 * from two input managers, which are hooked to the body while the item is enabled.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>
/// The order of arguments is the same whichever side raises the event, so a listener on the child
/// finds its own item second.
/// </summary>
public delegate void PhysicsItemPairEventHandler(PhysicsItem parent, PhysicsItem child);

/// <summary>An item's body: its colliders and bounds, whether it is held, what hangs on it, and how it slows down.</summary>
/// <remarks>An item attached to another gives up its rigid body; its colliders then belong to the other's.</remarks>
[PropertyItemSettings(SaveAndLoad = false)]
public partial class PhysicsItem : PropertyItem
{
    private const float DragWithoutInputs = 9f;

    [Authored] private Body primaryRigidbody;
    [Authored] private List<Collider> allColliders = [];
    [Authored] private bool overrideColliders;
    [Authored] private bool automaticallyUpdateBounds = true;
    [Authored] private Bounds customBounds = new(Vector3.Zero, Vector3.One * 0.5f);
    [Authored] private List<PhysicsItem> initialChildren = [];

    private readonly List<PhysicsItem> physicsItemChildren = [];
    private PhysicsItem physicsItemParent;
    /// <summary>
    /// The first flag is set by SetIsBeingHeld alone. The second is the last result for this item
    /// with its parents, kept so that RefreshHeld can tell a real change from a repeat and so that
    /// children need to ask only one level up.
    /// </summary>
    private bool isBeingHeldLocal, isBeingHeldIncludingParentsCache;
    /// <summary>
    /// Null until the first removal. Later removals fill the same object again.
    /// </summary>
    private RigidbodyBackupStoreObject primaryRigidbodyBackup;
    /// <summary>
    /// hasBeenRemoved is more than the lack of a body: an item that never had one keeps it false,
    /// and RestoreRigidbody then refuses. The last flag stays true through removals, so the body's
    /// own drag enters the managers only once.
    /// </summary>
    private bool hasBeenRemoved, isFirstEnableComplete, hasAddedDefaultMultiInputVariableForRB;

    public event Action<PhysicsItem> OnRigidbodyAdded;
    /// <summary>
    /// Raised while PrimaryRigidbody can still be read; by the time of OnRigidbodyRemoved it is
    /// null.
    /// </summary>
    public event Action<PhysicsItem> OnRigidbodyWillBeRemoved;
    public event Action<PhysicsItem> OnRigidbodyRemoved;
    public event Action<PhysicsItem> OnHoldStateChangeIncludingParents;
    public event Action<PhysicsItem> OnCollidersStateChange;
    public event PhysicsItemPairEventHandler OnPhysicsItemChildAdded;
    public event PhysicsItemPairEventHandler OnPhysicsItemChildRemoved;
    public event PhysicsItemPairEventHandler OnAddedToPhysicsItemParent;
    public event PhysicsItemPairEventHandler OnRemovedFromPhysicsItemParent;
    public event PhysicsItemPairEventHandler OnParentChildHierarchyChange;
    public event Action<PhysicsItem> OnTeleport;

    /// <summary>None while the item hangs on another.</summary>
    public Body PrimaryRigidbody => primaryRigidbody;
    public bool HasRigidbody => primaryRigidbody != null;
    public bool HasBeenRemoved => hasBeenRemoved;
    public RigidbodyBackupStoreObject PrimaryRigidbodyBackup => primaryRigidbodyBackup;

    // These need a body: test HasRigidbody first.
    public Vector3 Position => primaryRigidbody.Position;
    public Vector3 Velocity => primaryRigidbody.Velocity;
    public bool UseGravity => primaryRigidbody.UseGravity;

    /// <summary>It floats in the air by nature.</summary>
    public bool IsWeightless { get; private set; }

    public List<Collider> AllColliders => allColliders;
    public bool OverrideColliders => overrideColliders;
    public bool HasPhysicsItemChildren => physicsItemChildren.Count > 0;
    public List<PhysicsItem> PhysicsItemChildren => physicsItemChildren;
    public bool HasPhysicsItemParent => physicsItemParent is not null;
    public PhysicsItem PhysicsItemParent => physicsItemParent;

    /// <summary>A hand holds this very item.</summary>
    public bool IsBeingHeld => isBeingHeldLocal;

    /// <summary>A hand holds this item or one that it hangs on.</summary>
    public bool IsBeingHeldIncludingParents => isBeingHeldLocal || (HasPhysicsItemParent && physicsItemParent.isBeingHeldIncludingParentsCache);

    // ---- drag: any number of behaviours ask for more, the greatest wish wins ----
    public MultiInputVariableManagerFloat DesiredDragMultiInputVariableManager { get; } = new();
    public MultiInputVariableManagerFloat DesiredAngularDragMultiInputVariableManager { get; } = new();
    public float Drag => DesiredDragMultiInputVariableManager.CurrentValue;
    public float AngularDrag => DesiredAngularDragMultiInputVariableManager.CurrentValue;

    protected override void OnCreated()
    {
        DesiredDragMultiInputVariableManager.SetDefault(DragWithoutInputs);
        DesiredAngularDragMultiInputVariableManager.SetDefault(0f);
        AddDefaultDragInputs();
        // Read once from the body as it was set up. Later calls of SetUseGravity do not change it,
        // so it still tells how the item began.
        IsWeightless = HasRigidbody && !primaryRigidbody.UseGravity;
        base.OnCreated();
        RecalculateLocalBounds();
        // Goes through the normal registration, so parent references, held state and events are
        // all handled as for a child added later.
        foreach (var child in initialChildren) RegisterPhysicsItemChild(child);
        initialChildren.Clear();
    }

    protected override void FlexibleAwake()
    {
        // A list filled by hand is kept. With overrideColliders an empty list stays empty on
        // purpose of the flag, and nothing is collected.
        if (allColliders.Count == 0 && !overrideColliders) TakeOwnColliders();
        base.FlexibleAwake();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The first enabling skips this. From the second on, the colliders are back after a pause
        // that OnDisabled announced, so bounds and listeners need the news.
        if (isFirstEnableComplete)
        {
            RecalculateLocalBounds();
            OnCollidersStateChange?.Invoke(this);
        }
        isFirstEnableComplete = true;
        // While the item was disabled, changes in the managers had no callback to reach the body.
        // Their current values are written here once, before the callbacks take over.
        ForceDragUpdate();
        DesiredDragMultiInputVariableManager.SetInvoke(ApplyDrag);
        DesiredAngularDragMultiInputVariableManager.SetInvoke(ApplyAngularDrag);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        OnCollidersStateChange?.Invoke(this);
        DesiredDragMultiInputVariableManager.SetInvoke(null);
        DesiredAngularDragMultiInputVariableManager.SetInvoke(null);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // The parent does the work, so its list and this item's reference are cleared together.
        // The loop after it always takes the last child, and ends because each call shortens the
        // list by one.
        if (HasPhysicsItemParent) physicsItemParent.UnRegisterPhysicsItemChild(this);
        while (HasPhysicsItemChildren) UnRegisterPhysicsItemChild(physicsItemChildren[^1]);
    }

    /// <summary>Lasts beyond a release, and until a removed body comes back.</summary>
    public void SetUseGravity(bool useGravity)
    {
        // Three places hold the setting: the live body, the stored copy that RestoreRigidbody
        // writes back, and the value cached by the grabbable. Leaving one out would let the old
        // setting return.
        if (HasRigidbody) primaryRigidbody.UseGravity = useGravity;
        primaryRigidbodyBackup?.SetUseGravity(useGravity);
        if (GrabbableItem != null) GrabbableItem.ForceSetCachedUseGravity(useGravity);
    }

    /// <summary>Whether physics moves this item, on its own or with one that it hangs on.</summary>
    public bool IsPhysicallySimulated
    {
        get
        {
            // A kinematic body does not end the search. A cup with no body, on a tray with a
            // kinematic one, on a cart with a free one, gives true because of the cart. The climb
            // relies on links that never form a ring.
            for (var at = this; at is not null; at = at.physicsItemParent)
                if (at.HasRigidbody && !at.primaryRigidbody.IsKinematic) return true;
            return false;
        }
    }

    public bool DoesRigidbodyExistInSelfOrParents()
    {
        for (var at = this; at is not null; at = at.physicsItemParent)
            if (at.HasRigidbody) return true;
        return false;
    }

    public PhysicsItem GetTopLevelPhysicsItemParent()
    {
        var top = this;
        while (top.HasPhysicsItemParent) top = top.physicsItemParent;
        return top;
    }

    public Body GetTopLevelRigidbody()
    {
        // Each body found further up replaces the one before, so the highest wins: with body A
        // here, none on the parent and body B on the grandparent, the result is B. It is null if
        // there is no body in the whole chain.
        var body = primaryRigidbody;
        for (var at = physicsItemParent; at is not null; at = at.physicsItemParent)
            if (at.HasRigidbody) body = at.primaryRigidbody;
        return body;
    }

    /// <summary>Changes the reference, and nothing else.</summary>
    public void OverridePrimaryRigidbody(Body body) => primaryRigidbody = body;

    public void FireTeleportEvent()
    {
        // This item's listeners come first, then each child with its own children, so whoever
        // hangs below hears of it after its parent.
        OnTeleport?.Invoke(this);
        for (int i = 0; i < physicsItemChildren.Count; i++) physicsItemChildren[i].FireTeleportEvent();
    }

    // ---- held ----
    public void SetIsBeingHeld(bool result)
    {
        if (result == isBeingHeldLocal) return;

        isBeingHeldLocal = result;
        RefreshHeld();
    }

    private void RefreshHeld()
    {
        // Asks only the parent's cache, so the parent must be up to date before its children are
        // refreshed.
        bool held = IsBeingHeldIncludingParents;
        // Stops the walk where nothing changes. If parent and child are both held and the parent
        // is let go, the child still counts as held, and neither it nor what hangs on it raises an
        // event.
        if (held == isBeingHeldIncludingParentsCache) return;

        // Must be written before the loop, since the children read it. Their events come before
        // this item's own, so a listener here finds the whole branch settled.
        isBeingHeldIncludingParentsCache = held;
        for (int i = 0; i < physicsItemChildren.Count; i++) physicsItemChildren[i].RefreshHeld();
        OnHoldStateChangeIncludingParents?.Invoke(this);
    }

    // ---- what hangs on this item ----
    public void RegisterPhysicsItemChild(PhysicsItem child, bool suppressEvents = false)
    {
        // Adding the same child again does nothing, not even events.
        if (physicsItemChildren.Contains(child)) return;

        physicsItemChildren.Add(child);
        child.SetPhysicsItemParent(this);
        // Needs the parent reference from the step before. The child takes over the parent's held
        // state here, ahead of the events, so their listeners see the finished link.
        child.RefreshHeld();
        if (!suppressEvents) ManualPhysicsItemChildAddedEvents(child);
    }

    public void UnRegisterPhysicsItemChild(PhysicsItem child, bool suppressEvents = false)
    {
        if (!physicsItemChildren.Remove(child)) return;

        // The reference goes first, so that the refresh counts only the child's own hand.
        // Listeners to the removal find PhysicsItemParent null already and must take the old
        // parent from the event's argument.
        child.SetPhysicsItemParent(null);
        child.RefreshHeld();
        if (!suppressEvents) ManualPhysicsItemChildRemovedEvents(child);
    }

    public void SetPhysicsItemParent(PhysicsItem parent) => physicsItemParent = parent;

    /// <summary>
    /// Public so that a caller who registered with suppressEvents can raise the events later. The
    /// parent's listeners hear before the child's.
    /// </summary>
    public void ManualPhysicsItemChildAddedEvents(PhysicsItem child)
    {
        OnPhysicsItemChildAdded?.Invoke(this, child);
        OnParentChildHierarchyChange?.Invoke(this, child);
        child.OnAddedToPhysicsItemParent?.Invoke(this, child);
        child.OnParentChildHierarchyChange?.Invoke(this, child);
    }

    public void ManualPhysicsItemChildRemovedEvents(PhysicsItem child)
    {
        OnPhysicsItemChildRemoved?.Invoke(this, child);
        OnParentChildHierarchyChange?.Invoke(this, child);
        child.OnRemovedFromPhysicsItemParent?.Invoke(this, child);
        child.OnParentChildHierarchyChange?.Invoke(this, child);
    }

    // ---- the body, taken away while the item hangs on another ----
    public bool RemoveRigidbody()
    {
        // False means that nothing was done: the item is disabled, its body is already away, or it
        // never had one.
        if (!Enabled || hasBeenRemoved || !HasRigidbody) return false;

        OnRigidbodyWillBeRemoved?.Invoke(this);
        primaryRigidbodyBackup ??= new RigidbodyBackupStoreObject();
        // Has to come before the next step, which would otherwise put a kinematic body into the
        // store and bring the item back frozen.
        primaryRigidbodyBackup.BackupRigidbody(primaryRigidbody);
        // The old body lingers until the frame ends, and must not move the object meanwhile.
        primaryRigidbody.IsKinematic = true;
        Destroy(primaryRigidbody);
        primaryRigidbody = null;
        hasBeenRemoved = true;
        OnRigidbodyRemoved?.Invoke(this);
        OnCollidersStateChange?.Invoke(this);
        return true;
    }

    public bool RestoreRigidbody()
    {
        // Only a body taken by RemoveRigidbody can be brought back, which also means that the
        // store exists here.
        if (!Enabled || !hasBeenRemoved || HasRigidbody) return false;

        if (primaryRigidbodyBackup.RigidbodySceneObject != null) primaryRigidbody = AddBody(primaryRigidbodyBackup.RigidbodySceneObject);
        else
        {
            Log.Warning("Connection to RigidbodySceneObject was lost, trying to restore manually - this is expected if this item is a duplicate", SceneObject);
            primaryRigidbody = AddBody(SceneObject);
            if (HasRigidbody) primaryRigidbodyBackup.BackupRigidbody(primaryRigidbody);
        }
        // AddBody gives null when the old body is still on the object, as on a removal and return
        // within one frame. If the replacement fails too, hasBeenRemoved stays true and a later
        // call can try again.
        if (!HasRigidbody && !ReplaceDoomedBody()) return false;

        primaryRigidbodyBackup.RestoreRigidbody(primaryRigidbody);
        hasBeenRemoved = false;
        AddDefaultDragInputs();
        // The store holds the drag from the time of the removal. Inputs may have changed since, so
        // the managers' values overwrite it.
        ForceDragUpdate();
        OnRigidbodyAdded?.Invoke(this);
        OnCollidersStateChange?.Invoke(this);
        return true;
    }

    /// <summary>An object has room for one body, and the old one stays until the end of its frame.</summary>
    private static Body AddBody(SceneObject on) => on.Get<Body>() != null ? null : on.Add<Body>();

    private bool ReplaceDoomedBody()
    {
        Log.Info("Nuclear option for dealing with Rigidbody being destroy and then readded in the same frame, you should probably be using OnReleasedWasNotSwappedHands");
        var home = primaryRigidbodyBackup.RigidbodySceneObject ? primaryRigidbodyBackup.RigidbodySceneObject : SceneObject;
        if (!home.TryGet(out Body doomed))
        {
            Log.Info("Even the nulcear option 1 didn't work :(");
            return false;
        }
        // The usual Destroy would leave the old body in place until the frame ends, and AddBody
        // would refuse once more.
        DestroyNow(doomed);
        primaryRigidbody = AddBody(home);
        if (HasRigidbody) return true;

        Log.Info("Even the nuclear option 2 didn't work :(");
        return false;
    }

    // The body's own drag takes part as one input among the others.
    private void AddDefaultDragInputs()
    {
        // The flag guards against a second pair of inputs after a restore. Without a body there is
        // no drag to read yet, and RestoreRigidbody asks again.
        if (hasAddedDefaultMultiInputVariableForRB || !HasRigidbody) return;

        var (drag, angularDrag) = (new MultiInputVariableInputFloat(), new MultiInputVariableInputFloat());
        drag.SetValue(primaryRigidbody.Drag);
        angularDrag.SetValue(primaryRigidbody.AngularDrag);
        DesiredDragMultiInputVariableManager.AddInput(drag);
        DesiredAngularDragMultiInputVariableManager.AddInput(angularDrag);
        hasAddedDefaultMultiInputVariableForRB = true;
        ForceDragUpdate();
    }

    private void ForceDragUpdate()
    {
        ApplyDrag(Drag);
        ApplyAngularDrag(AngularDrag);
    }

    private void ApplyDrag(float value)
    {
        // Until the body's own drag has been recorded as an input, nothing may be written: the
        // default of 9 would land on the body and then be read back as its own.
        if (HasRigidbody && hasAddedDefaultMultiInputVariableForRB) primaryRigidbody.Drag = value;
    }

    private void ApplyAngularDrag(float value)
    {
        if (HasRigidbody && hasAddedDefaultMultiInputVariableForRB) primaryRigidbody.AngularDrag = value;
    }
}

/*
 * Finds out which contacts of other objects overlap this one, and whether its ConductiveObject is
 * linked to a source. In its turn a contact runs FindTouching, then FollowTouching, which raises
 * the events for begun and ended touches, and only then asks for the connection. That order
 * matters: the ConductiveObject updates its links in those events, so the question is answered
 * with the new links. The contacts of a world share one pool of effects.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Where a <see cref="ConductiveObject"/> can touch others: a small sphere.</summary>
[Needs(typeof(SphereCollider))]
public class ConductiveContactPointer : Component
{
    /// <summary>Each contact looks around in every third frame, in turns.</summary>
    private const int frameSplit = 3;
    private const int EffectsPrepared = 30;

    private static readonly PerWorld<int> globalCount = new();
    private static readonly PerWorld<(Transform Container, ObjectPool<ConductiveContactEffect> Effects)> effectPool = new();

    /// <summary>
    /// The first set is filled anew at each look; the second carries over, and comparing them shows
    /// what began and what ended.
    /// </summary>
    private readonly HashSet<ConductiveContactPointer> contactsTouchingThisFrame = [], otherContactsTouching = [];
    private readonly List<ConductiveContactPointer> contactsToRemove = [];
    private readonly HashSet<ConductiveObject> tempCheckerSet = [];
    /// <summary>
    /// One look takes in at most ten colliders, and the contact's own may be among them.
    /// </summary>
    private readonly Collider[] hits = new Collider[10];
    private SphereCollider sphereCollider;
    private int updateFrame;
    /// <summary>
    /// The connection starts as false, so without the second flag a first answer of false would
    /// look unchanged and not be told.
    /// </summary>
    private bool isConnectedToPowerSource, didFirstStateCheck;

    public event Action<ConductiveContactPointer, ConductiveContactPointer> OnBeganTouchingOtherContact;
    public event Action<ConductiveContactPointer, ConductiveContactPointer> OnStoppedTouchingOtherContact;
    public event Action<ConductiveContactPointer, bool> OnPoweredStateChanged;

    public ConductiveObject ParentObject { get; private set; }
    public bool IsPowerSource => ParentObject.IsSource;
    public IReadOnlyCollection<ConductiveContactPointer> OtherContactsTouching => otherContactsTouching;

    public void SetParentObject(ConductiveObject parent) => ParentObject = parent;

    protected override void OnCreated()
    {
        // Counts of 0, 1, 2, 3 give turns 0, 1, 2, 0, which spreads the contacts evenly over the
        // three frames.
        updateFrame = globalCount.Value++ % frameSplit;
        sphereCollider = Get<SphereCollider>();
        sphereCollider.IsTrigger = true;
        // Done here so that loading the prefab and making the copies don't wait for the first
        // touch.
        PrepareEffects();
    }

    /// <summary>They are where the player is: a lit thing may have been carried far from where the first contact was.</summary>
    private ObjectPool<ConductiveContactEffect> PrepareEffects()
    {
        // By reference, so that the assignment below fills the slot shared by the contacts and not
        // a local copy.
        ref var pool = ref effectPool.Value;
        // True at the first call, and again once the container has been destroyed; the pool is
        // then made anew with it.
        if (!pool.Container)
        {
            var container = new SceneObject("Container_ConductiveContactEffect", this.GetTransientSceneRoot()).Transform;
            pool = (container, new(Assets.Load<ConductiveContactEffect>("Effects/ElectricConnection"), EffectsPrepared, container));
        }
        else if (!pool.Container.SceneObject.ActiveInHierarchy) pool.Container.SetParent(this.GetTransientSceneRoot());
        return pool.Effects;
    }

    public bool IsTouchingAnyContactsOfObject(ConductiveObject other)
    {
        foreach (var contact in otherContactsTouching)
            if (contact.ParentObject == other) return true;
        return false;
    }

    protected override void OnFrame()
    {
        // A contact with turn 1 looks in frames 1, 4, 7 and so on. One without a parent object
        // doesn't look at all, and FindTouching passes it over for others.
        if (Time.FrameCount % frameSplit != updateFrame || ParentObject == null) return;

        FindTouching();
        FollowTouching();
        // The search skips objects found in this set, so leftovers of the last look would hide
        // parts of the chain.
        tempCheckerSet.Clear();
        bool isConnected = ParentObject.HasConnectionToSource(tempCheckerSet);
        if (isConnected == isConnectedToPowerSource && didFirstStateCheck) return;

        (isConnectedToPowerSource, didFirstStateCheck) = (isConnected, true);
        OnPoweredStateChanged?.Invoke(this, isConnected);
    }

    private void FindTouching()
    {
        contactsTouchingThisFrame.Clear();
        // Only among contacts, which have a layer of their own: hands, tables and zones would soon fill the list.
        int count = Physics.OverlapSphere(Transform.Position, sphereCollider.Radius * Transform.WorldScale.Length, hits, 1 << SceneObject.Layer, triggers: true);
        // Leaves out the own collider, contacts without a parent object and those of the same
        // object, so that a thing never links to itself.
        for (int i = 0; i < count; i++)
            if (hits[i] != sphereCollider
                && hits[i].Get<ConductiveContactPointer>() is { ParentObject: not null } other
                && other.ParentObject != ParentObject)
            {
                contactsTouchingThisFrame.Add(other);
            }
    }

    private void FollowTouching()
    {
        // The ended touches are gathered first and removed in a second pass, so that neither the
        // removal nor the event handlers run while the set is being walked.
        contactsToRemove.Clear();
        foreach (var other in otherContactsTouching)
            if (!contactsTouchingThisFrame.Contains(other)) contactsToRemove.Add(other);
        foreach (var other in contactsToRemove)
            if (otherContactsTouching.Remove(other)) OnStoppedTouchingOtherContact?.Invoke(this, other);
        foreach (var other in contactsTouchingThisFrame)
        {
            // Add returns false for a contact that was touching already, so the event and the
            // effect come once per touch.
            if (!otherContactsTouching.Add(other)) continue;

            OnBeganTouchingOtherContact?.Invoke(this, other);
            // Asked for again at each new touch, because the container may have been destroyed or
            // switched off since. The effect gets the pool as well, to give itself back.
            var effects = PrepareEffects();
            effects.Fetch(Transform.Position, Quaternion.Identity).Setup(this, other, effects);
        }
    }
}

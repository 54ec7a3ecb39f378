/*
 * Switches the hand's colliders on and off, and tells physics which pairs of colliders must pass
 * through each other. UpdateHandColliders keeps them off while something is held, and brings them
 * back after a delay, once the space around them is clear. Each hand keeps a list of the solid
 * colliders that the other one holds, filled through SetIgnoredColliderList when that hand grabs.
 * A flag tells whether the pairs from this list are ignored at present; whoever swaps the
 * colliders or the body must lift the ignoring from the old ones first and set it on the new ones
 * afterwards.
 */
using System.Collections;

namespace QuillfenVR;

// The hand's own body: it pushes items, but never what it is about to hold, what it holds, or what the other hand holds.
public partial class InteractionHandController
{
    /// <summary>
    /// Seconds. A released item gets time to leave before the hand can push it.
    /// </summary>
    public const float MINIMUM_TIME_AFTER_RELEASE_TO_REENABLE_HAND_COLLIDER = 0.1f;
    /// <summary>
    /// Only the room set aside at first; the lists grow beyond it if need be.
    /// </summary>
    private const int MostCollidersOfAnItem = 130;

    [Authored] private bool spawnHandFollower;
    [Authored] private HandFollower handFollowerPrefab;
    [Authored] private PhysicsItem handPhysicsItem;
    [Authored] private SceneObject handColliderGO;
    [Authored] private Collider[] allHandColliders = [];

    /// <summary>Around the hand's colliders, and only on while these are off.</summary>
    [Authored] private BaseCollectionZone handClearOfCollidersZone;
    [Authored] private Transform[] physicsTransformsToRelocateToFollower = [];

    /// <summary>
    /// What should be ignored. It stays filled while the hand's colliders are off, and is applied
    /// when they come back.
    /// </summary>
    private readonly List<Collider> collidersHeldByOtherHand = new(MostCollidersOfAnItem);
    /// <summary>
    /// What physics has really been told to ignore for the hand's own colliders, so that it can be
    /// taken back.
    /// </summary>
    private readonly List<Collider> collidersBeingPhysicallyIgnored = new(MostCollidersOfAnItem);
    private HandFollower follower;
    private Vector3[] physicsTransformsRelativePositions = [];
    private bool areHandCollidersActive = true, areCollidersHeldByOtherHandIgnored;
    private float timeSinceReleasedItemForTrackingColliders;

    // The hand's own body, while another one acts as the hand.
    private SceneObject originalHandCollidersRoot;
    private Collider[] originalHandColliders;
    private PhysicsItem originalHandPhysicsItem;

    public HandFollower Follower => follower;
    public PhysicsItem HandPhysicsItem => handPhysicsItem;
    public Collider[] AllHandColliders => allHandColliders;
    private bool AreAnyCollidersHeldByOtherHand => collidersHeldByOtherHand.Count > 0;

    // ---- follower: the part of the hand that physics knows ----
    public void SpawnFollowerIfNecessary()
    {
        if (!spawnHandFollower || follower != null) return;

        follower = SpawnUtils.SpawnFromTemplate(handFollowerPrefab);
        World.Current.Scenes.Keep(follower.SceneObject);
        follower.Setup(this);
        cfjTransform = follower.Transform;
        // What is attached to the follower's body counts as part of the hand, just like what is
        // attached to the hand's own body.
        ListenToHandBody(follower.PhysicsItem);
    }

    private void MoveTransformsToFollower()
    {
        // Measured before the parents change, in the hand's space.
        // WaitFrameAndAlignTransferredColliders reads them by the same index.
        physicsTransformsRelativePositions = Array.ConvertAll(physicsTransformsToRelocateToFollower, t => Transform.ToLocalPoint(t.Position));
        foreach (var moved in physicsTransformsToRelocateToFollower) moved.SetParent(follower.Transform);
    }

    /// <summary>Puts the follower where the hand is: it comes along by itself, but not in a pause, and not at once over a distance.</summary>
    public void BringFollower()
    {
        prevPos = Transform.Position; // a leap to another place is no speed: nothing breaks or flies off by it
        if (follower != null) follower.Transform.SetPose(followerAlignTransform.Position, followerAlignTransform.Rotation);
    }

    /// <summary>
    /// Run as a coroutine. The follower is placed before the parts that were moved to it: they are
    /// its children, and would be carried off from their places if it came after them.
    /// </summary>
    public IEnumerator WaitFrameAndAlignTransferredColliders()
    {
        yield return Wait.PhysicsStep;

        BringFollower();
        for (int i = 0; i < physicsTransformsRelativePositions.Length; i++)
            physicsTransformsToRelocateToFollower[i].Position = Transform.ToWorldPoint(physicsTransformsRelativePositions[i]);
        CaptureGrabZones();
    }

    // ---- on and off ----
    private void UpdateHandColliders()
    {
        if (currGrabbedItem != null || Guide is { IsSoft: true })
        {
            // Set back in every frame of holding, so the delay counts from the last of them.
            timeSinceReleasedItemForTrackingColliders = 0f;
            ToggleHandColliderSceneObjectActiveState(false);
        }
        else if (areHandCollidersActive) return;
        else if (timeSinceReleasedItemForTrackingColliders <= MINIMUM_TIME_AFTER_RELEASE_TO_REENABLE_HAND_COLLIDER)
            timeSinceReleasedItemForTrackingColliders += Time.Delta;
        else if (IsHandColliderClearOfCollisions()) ToggleHandColliderSceneObjectActiveState(true);
    }

    /// <summary>
    /// Means something only while the hand's colliders are off, since the zone is switched off
    /// along with their return.
    /// </summary>
    public bool IsHandColliderClearOfCollisions() => !handClearOfCollidersZone.DoesContainAnyActivePhysicsItems;

    public void ToggleHandColliderSceneObjectActiveState(bool active)
    {
        if (areHandCollidersActive == active) return;

        // Lifted while the flag still says that the colliders are on. The list is kept, and is
        // applied again at the next switching on.
        if (!active && areCollidersHeldByOtherHandIgnored) SetPhysicsIgnoreStateForHeldColliderList(false);
        areHandCollidersActive = active;
        handColliderGO.SetActive(active);
        handClearOfCollidersZone.SceneObject.SetActive(!active);
        if (active)
        {
            // Takes back whatever is left over from before, then ignores what the other hand holds
            // now. It calls SetPairs directly because SetPhysicsIgnoreStateForSpecificCollider
            // would remove entries from the very list being walked through, and that throws.
            foreach (var ignored in collidersBeingPhysicallyIgnored)
                if (Exists(ignored)) SetPairs(ignored, ignore: false);
            collidersBeingPhysicallyIgnored.Clear();
            if (AreAnyCollidersHeldByOtherHand && !areCollidersHeldByOtherHandIgnored) SetPhysicsIgnoreStateForHeldColliderList(true);
        }
        // Comes last, so that whoever hears of the change finds the flags and pairs already
        // settled.
        handPhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        if (follower != null) follower.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    // ---- what the other hand holds ----
    public void SetIgnoredColliderList(GrabbableItem item)
    {
        // The new item replaces the old list; null only empties it.
        ClearIgnoredColliderList();
        if (item == null || item.PhysicsItem == null) return;

        // What only turns or slides in its place stays solid for this hand.
        if (item is not PickupableItem && item.PhysicsItem.PrimaryRigidbodyBackup is not { IsKinematic: false }) return;

        AddToIgnoredColliderListRecursively(item.PhysicsItem);
        // With the hand's colliders off, filling the list is enough: switching them on applies it.
        if (AreAnyCollidersHeldByOtherHand && areHandCollidersActive) SetPhysicsIgnoreStateForHeldColliderList(true);
    }

    public void ClearIgnoredColliderList()
    {
        if (!AreAnyCollidersHeldByOtherHand) return;

        // Must come before the list is emptied, since the lifting goes by its entries.
        if (areHandCollidersActive) SetPhysicsIgnoreStateForHeldColliderList(false);
        collidersHeldByOtherHand.Clear();
    }

    /// <summary>
    /// Fills both lists anew from what each hand holds at this moment. Needed when colliders are
    /// added or dropped during a hold, since the lists are snapshots.
    /// </summary>
    public void RefreshIgnoredColliderListForThisAndOtherHand()
    {
        if (otherHandInteractionHandController == null) return;

        otherHandInteractionHandController.SetIgnoredColliderList(currGrabbedItem);
        SetIgnoredColliderList(otherHandInteractionHandController.currGrabbedItem);
    }

    /// <summary>
    /// Collects from the item and from everything attached to it, at any depth. It only adds:
    /// SetIgnoredColliderList empties the list first.
    /// </summary>
    public void AddToIgnoredColliderListRecursively(PhysicsItem item)
    {
        foreach (var collider in item.AllColliders)
            if (IsSolidFor(collider, SceneObject.Layer)) collidersHeldByOtherHand.Add(collider);
        foreach (var child in item.PhysicsItemChildren) AddToIgnoredColliderListRecursively(child);
    }

    /// <summary>
    /// Applies to the hand's own colliders and to the bodies attached to the hand or its follower,
    /// then notes the outcome in the flag.
    /// </summary>
    public void SetPhysicsIgnoreStateForHeldColliderList(bool ignore)
    {
        // It was eaten, or ended in the hand.
        collidersHeldByOtherHand.RemoveAll(static c => c == null);
        // Cleared of destroyed colliders beforehand, or each of them would be logged as an error
        // by Exists.
        collidersBeingPhysicallyIgnored.RemoveAll(static c => c == null);
        foreach (var held in collidersHeldByOtherHand) SetPhysicsIgnoreStateForSpecificCollider(held, ignore);
        foreach (var worn in handPhysicsItem.PhysicsItemChildren) SetChildPhysicsIgnoreStateForHeldColliderList(worn, ignore);
        if (follower != null)
            foreach (var worn in follower.PhysicsItem.PhysicsItemChildren) SetChildPhysicsIgnoreStateForHeldColliderList(worn, ignore);
        areCollidersHeldByOtherHandIgnored = ignore;
    }

    public void SetPhysicsIgnoreStateForSpecificCollider(Collider held, bool ignore)
    {
        if (!Exists(held)) return;

        SetPairs(held, ignore);
        // An entry must be in the list once at most, because Remove takes out only the first one
        // it finds.
        if (!ignore) collidersBeingPhysicallyIgnored.Remove(held);
        else if (!collidersBeingPhysicallyIgnored.Contains(held)) collidersBeingPhysicallyIgnored.Add(held);
    }

    public void SetChildPhysicsIgnoreStateForHeldColliderList(PhysicsItem child, bool ignore)
    {
        foreach (var held in collidersHeldByOtherHand) SetChildPhysicsIgnoreStateForSpecificCollider(child, held, ignore);
    }

    public void SetChildPhysicsIgnoreStateForSpecificCollider(PhysicsItem child, Collider held, bool ignore)
    {
        if (held == null) return;

        // Pairs whose layers don't collide anyway are left alone.
        foreach (var own in child.AllColliders)
            if (IsSolidFor(own, held.SceneObject.Layer)) PhysicsSafe.IgnoreCollision(own, held, ignore);
    }

    private void SetPairs(Collider other, bool ignore)
    {
        foreach (var own in allHandColliders) PhysicsSafe.IgnoreCollision(own, other, ignore);
    }

    private bool Exists(Collider collider)
    {
        if (collider != null) return true;

        Log.Error($"Collider disappeared unexpectedly from ignore list of {this}");
        return false;
    }

    /// <summary>
    /// Triggers push nothing, and layers that don't collide need no exception.
    /// </summary>
    private static bool IsSolidFor(Collider collider, int layer) =>
        collider != null && !collider.IsTrigger && Physics.Layers.Collide(collider.SceneObject.Layer, layer);

    // ---- news of the bodies concerned ----
    private void ListenToHandBody(PhysicsItem body)
    {
        body.OnCollidersStateChange += GrabbedPhysicsItem_OnCollidersStateChange;
        body.OnPhysicsItemChildAdded += HandPhysicsItem_OnPhysicsItemChildAdded;
        body.OnPhysicsItemChildRemoved += HandPhysicsItem_OnPhysicsItemChildRemoved;
    }

    /// <summary>
    /// Must mirror ListenToHandBody, or a body that is no longer the hand would go on changing the
    /// lists.
    /// </summary>
    private void StopListeningToHandBody(PhysicsItem body)
    {
        body.OnCollidersStateChange -= GrabbedPhysicsItem_OnCollidersStateChange;
        body.OnPhysicsItemChildAdded -= HandPhysicsItem_OnPhysicsItemChildAdded;
        body.OnPhysicsItemChildRemoved -= HandPhysicsItem_OnPhysicsItemChildRemoved;
    }

    /// <summary>
    /// Serves the hand's body, the follower's and that of the held item alike, so both hands are
    /// brought up to date, whichever side changed.
    /// </summary>
    public void GrabbedPhysicsItem_OnCollidersStateChange(PhysicsItem item) => RefreshIgnoredColliderListForThisAndOtherHand();

    private void HandPhysicsItem_OnPhysicsItemChildAdded(PhysicsItem parent, PhysicsItem child)
    {
        // The pairs were set before this child came, so it has to catch up.
        if (areCollidersHeldByOtherHandIgnored) SetChildPhysicsIgnoreStateForHeldColliderList(child, true);
    }

    private void HandPhysicsItem_OnPhysicsItemChildRemoved(PhysicsItem parent, PhysicsItem child)
    {
        // What leaves the hand must be able to strike the other hand's item again.
        if (areCollidersHeldByOtherHandIgnored) SetChildPhysicsIgnoreStateForHeldColliderList(child, false);
    }

    // ---- other colliders, or a whole other body ----
    public void SetAllHandColliders(SceneObject holder, Collider[] colliders)
    {
        // The new holder takes over whether the colliders are on, read from the old one before the
        // field changes.
        holder.SetActive(handColliderGO.ActiveSelf);
        handColliderGO = holder;
        foreach (var old in allHandColliders)
        {
            if (old == null || Array.IndexOf(colliders, old) >= 0) continue;

            // No recalculation for each one: AddColliders does it once at the end. Colliders that
            // are also in the new set are kept; the others are destroyed along with the object
            // they sit on.
            handPhysicsItem.RemoveCollider(old, updateState: false);
            Destroy(old.SceneObject);
        }
        allHandColliders = colliders;
        handPhysicsItem.AddColliders(colliders, recalculate: true);
    }

    /// <summary>
    /// Lets another body act as the hand until ClearHandPhysicsOverride. Only one set of originals
    /// is remembered, so an override must be cleared before the next one.
    /// </summary>
    public void OverrideHandPhysics(SceneObject holder, PhysicsItem body)
    {
        // Read before the old holder is switched off below, else the new one would start switched
        // off as well.
        bool active = handColliderGO.ActiveSelf;
        (originalHandCollidersRoot, originalHandColliders, originalHandPhysicsItem) = (handColliderGO, allHandColliders, handPhysicsItem);
        handColliderGO.SetActive(false);
        Become(holder, [.. body.AllColliders], body, active);
    }

    public void ClearHandPhysicsOverride()
    {
        Become(originalHandCollidersRoot, originalHandColliders, originalHandPhysicsItem, handColliderGO.ActiveSelf);
        (originalHandCollidersRoot, originalHandColliders, originalHandPhysicsItem) = (null, null, null);
    }

    /// <summary>
    /// Exchanges the hand's colliders, holder and body. The ignoring is lifted while the fields
    /// still name the old colliders, and set again once they name the new ones.
    /// </summary>
    private void Become(SceneObject holder, Collider[] colliders, PhysicsItem body, bool active)
    {
        // Kept aside, because lifting the ignoring sets the flag to false.
        bool areIgnored = areCollidersHeldByOtherHandIgnored;
        if (areIgnored) SetPhysicsIgnoreStateForHeldColliderList(false);
        StopListeningToHandBody(handPhysicsItem);
        (handColliderGO, allHandColliders, handPhysicsItem) = (holder, colliders, body);
        ListenToHandBody(body);
        holder.SetActive(active);
        if (areIgnored) SetPhysicsIgnoreStateForHeldColliderList(true);
    }
}

/*
 * Keeps a mitt's side and fits mesh and colliders to it. A grab changes the side only while the
 * mitt hangs nowhere; if it was attached, the change waits until it comes off in the hand. Attach
 * points and template setup can set the side too, and these changes go through SetHandedness,
 * which stores, applies and reports it. After a release, the mitt and that hand ignore each
 * other's colliders for a moment.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Fits either hand: it takes the side of the one that takes it, unless the place where it hangs says otherwise.</summary>
public class MittBase : PropertyItem
{
    private const float SecondsToGetOut = 0.2f;

    [Authored] private AttachItem attachItem;
    [Authored, SaveAndLoad] protected Handedness handedness = Handedness.Left;

    /// <summary>Made for the left hand.</summary>
    [Authored] private Transform meshRoot;
    [Authored] private Transform collidersLeftHand, collidersRightHand;
    [Authored] private MeshRenderer[] renderersToApplyMaterial = [];

    /// <summary>
    /// The hand whose colliders are being ignored after a release, or null when there is none.
    /// EnableCollisionAgain needs it to undo the right pairs.
    /// </summary>
    private InteractionHandController passing;

    public Handedness Handedness => handedness;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ApplyHandedness();
        PickupableItem.OnGrabbed += Pickupable_OnGrabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnLetGo;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        PickupableItem.OnGrabbed -= Pickupable_OnGrabbed;
        PickupableItem.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnLetGo;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        // The waiting call is dropped and its work done at once, so a mitt disabled within the
        // delay doesn't go on ignoring the hand.
        TimeManager.CancelInvoke(EnableCollisionAgain);
        EnableCollisionAgain();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Loading writes the field alone, so mesh and colliders must follow. Nothing is reported,
        // as the state is the one just loaded.
        ApplyHandedness();
    }

    /// <summary>For one template of many mitts. What isn't given stays as it is.</summary>
    public void Setup(Handedness side, Material material, WorldItemData data)
    {
        // A fresh copy may be set up before it has awoken.
        AwakeIfNeeded();
        SetHandedness(side);
        if (material != null)
            foreach (var renderer in renderersToApplyMaterial) renderer.SharedMaterial = material;
        if (data != null) WorldItem.ManualSetData(data);
    }

    /// <summary>
    /// Applies and reports even if the side is the same; Fit compares first to spare that. The
    /// field has to be set before ApplyHandedness, which reads it.
    /// </summary>
    public void SetHandedness(Handedness side)
    {
        handedness = side;
        ApplyHandedness();
        StateChanged();
    }

    public void ApplyHandedness()
    {
        bool isLeft = handedness == Handedness.Left;
        var size = meshRoot.LocalScale;
        // The absolute value makes repeated calls harmless: an x of 1 becomes -1 for the right
        // hand, stays -1 if applied again, and returns to 1 for the left.
        meshRoot.LocalScale = new Vector3(isLeft ? MathF.Abs(size.x) : -MathF.Abs(size.x), size.y, size.z);
        collidersLeftHand.SceneObject.SetActive(isLeft);
        collidersRightHand.SceneObject.SetActive(!isLeft);
        // The active set of colliders has just changed, so the physics item has to recalculate.
        // Skipped while either object is null.
        if (PickupableItem is { PhysicsItem: { } body }) body.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    private void Pickupable_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        // A mitt still attached keeps the side of its place; AttachItem_OnDetachedFromParent fits
        // it once it comes off.
        if (!attachItem.HasParent) Fit(hand);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        // One that comes off without a hand, as when it is knocked loose, keeps its side.
        if (PickupableItem.IsCurrInHand) Fit(PickupableItem.CurrInteractableHand);
    }

    private void Fit(InteractionHandController hand)
    {
        if (hand.HandController.Handedness != handedness) SetHandedness(hand.HandController.Handedness);
    }

    /// <summary>The hand has to get out of it first.</summary>
    private void Pickupable_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        // Settles an earlier release first. Overwriting passing would leave that other hand's
        // pairs ignored.
        EnableCollisionAgain();
        passing = hand;
        SetHandCollidersIgnored(hand, true);
        TimeManager.Invoke(EnableCollisionAgain, SecondsToGetOut);
    }

    private void EnableCollisionAgain()
    {
        if (passing) EnableCollisionWithHand(passing);
        passing = null;
    }

    public void EnableCollisionWithHand(InteractionHandController hand) => SetHandCollidersIgnored(hand, false);

    /// <summary>
    /// Goes through each pair of mitt and hand colliders, so 3 against 20 makes 60 calls. Whoever
    /// passes true must later pass false for the same hand; null colliders are skipped.
    /// </summary>
    public void SetHandCollidersIgnored(InteractionHandController hand, bool ignored)
    {
        foreach (var own in PickupableItem.PhysicsItem.AllColliders)
            foreach (var finger in hand.AllHandColliders)
                if (own != null && finger != null) Physics.IgnorePair(own, finger, ignored);
    }
}

/// <summary>What one kind of mitt has of its own.</summary>
public class MittPrefabIniter : ComponentTemplateIniter<MittBase>
{
    [Authored] private Handedness handedness = Handedness.Left;
    [Authored] private Material optionalMaterial;
    [Authored] private WorldItemData optionalWorldItemData;

    /// <summary>
    /// The side has no unset value, unlike the other two, so it replaces the copy's own.
    /// </summary>
    protected override void Init(MittBase copy) => copy.Setup(handedness, optionalMaterial, optionalWorldItemData);
}

/// <summary>Where a mitt is worn, and on which side.</summary>
public class ForceMittHandednessOnAttach : Component
{
    [Authored] private AttachPoint parentPoint;
    [Authored] private Handedness handedness = Handedness.Left;

    protected override void OnEnabled() => parentPoint.OnChildAttached += ParentPoint_OnChildAttached;
    protected override void OnDisabled() => parentPoint.OnChildAttached -= ParentPoint_OnChildAttached;

    private void ParentPoint_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        // Items without a MittBase are passed over. The forced side survives a grab for as long as
        // the mitt stays attached.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<MittBase>() is { } mitt) mitt.SetHandedness(handedness);
    }
}

using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A block of sand. It stands in its cell by quarter-turns, and the sea has it back when it gets there.</summary>
public partial class SandCubeController : PropertyItem
{
    [Authored] private PickupableItem pickupable;

    /// <summary>The point by which it stands in a cell. It is turned while the cube is held, so that the cube comes to stand as it is held.</summary>
    [Authored] private AttachPoint cellAttachPoint;
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private ColorableItem colorable;
    [Authored] private Transform colliderRoot;

    /// <summary>How large its colliders are in a hand: there is little room between two towers.</summary>
    [Authored] private float scaleFactor = 0.8f;
    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private OneShotEffect dissolveEffectPrefab;

    private AttachItem attachItem;
    private Vector3 defaultScale;
    private bool colliderStateOnGrab, isStored;

    public AttachPoint CellAttachPoint => cellAttachPoint;
    public ColorableItem Colorable => colorable;
    public WorldItemData WorldItemData => pickupable.WorldItem.Data;
    public Renderer CubeRenderer => meshRenderer;
    private Transform AttachLocation => cellAttachPoint.Transform;

    /// <summary>How it lies in its cell.</summary>
    [SaveAndLoad]
    public Vector3 AttachLocationEulerAngles
    {
        get => AttachLocation.LocalRotation.EulerAngles;
        set => AttachLocation.LocalRotation = Quaternion.Euler(value);
    }

    /// <summary>Makes the copy of the common template a cube of its kind, before it wakes.</summary>
    public void Initialize(WorldItemData worldItemData, Mesh cubeMesh, SandCubeDecoLayout decoLayout, Material cubeMaterial, Transform newColliderRoot)
    {
        pickupable.WorldItem.ManualSetData(worldItemData);
        meshRenderer.Mesh = cubeMesh;
        if (cubeMaterial != null) meshRenderer.SharedMaterial = cubeMaterial;
        if (newColliderRoot != null) ReplaceColliders(newColliderRoot);
        layout = decoLayout;
        AddDecoAttachPoints();
    }

    private void ReplaceColliders(Transform root)
    {
        var body = this.Get<PhysicsItem>();
        foreach (var collider in colliderRoot.AllBelow<Collider>(includeInactive: true)) body.RemoveCollider(collider, updateState: false);
        Destroy(colliderRoot.SceneObject);
        colliderRoot = root;
        root.SetParent(Transform, keepWorldPose: false);
        root.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        body.AddColliders(root.AllBelow<Collider>(includeInactive: true), recalculate: true);
    }

    protected override void FlexibleAwake()
    {
        defaultScale = colliderRoot.LocalScale;
        attachItem = Get<AttachItem>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        pickupable.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands += Released;
        attachItem.OnAttachedToParent += ParentChanged;
        attachItem.OnDetachedFromParent += ParentChanged;
        buoyancyBodyController.OnUnderwaterStateChange += GotWet;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        colliderRoot.LocalScale = defaultScale;
        pickupable.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Released;
        attachItem.OnAttachedToParent -= ParentChanged;
        attachItem.OnDetachedFromParent -= ParentChanged;
        buoyancyBodyController.OnUnderwaterStateChange -= GotWet;
    }

    // ---- in the hand ----
    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        colliderRoot.LocalScale = defaultScale * scaleFactor;
        if (cellAttachPoint.IsAttached)
        {
            colliderStateOnGrab = colliderRoot.SceneObject.ActiveSelf;
            SetColliderState(true);
        }
        ChooseLayer();
        Start(TurnToCells());
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (cellAttachPoint.IsAttached) SetColliderState(colliderStateOnGrab);
        colliderRoot.LocalScale = defaultScale;
        ChooseLayer();
    }

    private void ParentChanged(AttachItem item, Attachment attachment) => ChooseLayer();

    /// <summary>A cube in a hand passes through those of the castle: it would get stuck on the first tower.</summary>
    private void ChooseLayer()
    {
        int layer = pickupable.IsCurrInHand || attachItem.HasParent ? Layers.IGNORE_SELF_INT : Layers.INTERACTABLE_INT;
        foreach (var collider in colliderRoot.AllBelow<Collider>(includeInactive: true)) collider.SceneObject.Layer = layer;
    }

    private IEnumerator TurnToCells()
    {
        while (pickupable.IsCurrInHand)
        {
            if (!cellAttachPoint.IsAttached)
            {
                AttachLocation.Rotation = Quaternion.Identity;
                var angles = AttachLocation.LocalRotation.EulerAngles;
                AttachLocationEulerAngles = new(ToQuarter(angles.x), ToQuarter(angles.y), ToQuarter(angles.z));
                StateChanged();
            }
            yield return null;
        }

        static float ToQuarter(float degrees) => MathF.Round(degrees / 90f) * 90f;
    }

    public void SetColliderState(bool active) => colliderRoot.SceneObject.SetActive(active);

    /// <summary>Part of a castle that is only to be looked at.</summary>
    public void SetStoredState(bool stored)
    {
        if (pickupable.Rigidbody.Alive is { } body) body.IsKinematic = stored;
        pickupable.Enabled = !stored;
        isStored = stored;
        if (!stored) Destroy(Get<Exhibit>());
        else if (!TryGet(out Exhibit _)) Add<Exhibit>();
    }

    /// <summary>The card that it came from is saved.</summary>
    private sealed class Exhibit : Component, ILaidOutAnew;

    // ---- water ----
    private void GotWet(BuoyancyBodyController body)
    {
        if (!isStored && IsActive) Start(Dissolve()); // also told while its place falls asleep
    }

    private IEnumerator Dissolve()
    {
        yield return null;

        PlayDissolveEffect(mute: false);
        Destroy(SceneObject);
    }

    public void PlayDissolveEffect(bool mute)
    {
        if (dissolveEffectPrefab != null) OneShotEffectManager.Instance?.PlayEffect(dissolveEffectPrefab, Transform.Position, Transform.Rotation, mute);
    }
}

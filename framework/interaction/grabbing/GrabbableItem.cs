namespace QuillfenVR;

public delegate void GrabbableHandEventHandler(GrabbableItem item, InteractionHandController hand);

/// <summary>What a hand can hold: shows that it could be taken, knows who has it, and hangs free of gravity while held.</summary>
public class GrabbableItem : PropertyItem
{
    /// <summary>How far a bare hand has to close around the item.</summary>
    public enum HandTrackingGrabPercentageType { LargeGrab, MediumLargeGrab, MediumGrab, MediumSmallGrab, SmallGrab, CustomGrab }

    public const float HAND_TRACKING_LARGE_GRAB_PERCENTAGE = 0.91f;
    public const float HAND_TRACKING_MEDIUM_GRAB_PERCENTAGE = 0.72f;
    public const float HAND_TRACKING_MEDIUM_SMALL_GRAB_PERCENTAGE = 0.65f;
    public const float HAND_TRACKING_SMALL_GRAB_PERCENTAGE = 0.49f;

    [Authored] private InteractableItem interactableItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private HighlightModel highlightModel;
    [Authored] private float breakForceMultiplier = 1f, breakTorqueMultiplier = 1f;
    [Authored] private GrabbableItem redirectGrabbable;
    [Authored] private Material grabHighlightOverrideMaterial;
    [Authored] private bool highQualityHandTrackingUpdateOnly, handTrackingGrabFocusRequired, supportFlyingDiscStyleReleases, useHandTrackingFilter;
    [Authored] private HandTrackingGrabPercentageType handTrackingGrabPercentageType = HandTrackingGrabPercentageType.MediumLargeGrab;
    [Authored] private float customGrabPercentage;

    private bool isBeingReleased;
    private bool? gravityToGiveBack; // taken from the item while a hand has it

    public event GrabbableHandEventHandler OnGrabbed;
    public event GrabbableHandEventHandler OnReleased;
    public event GrabbableHandEventHandler OnGrabbedUpdate;
    public event GrabbableHandEventHandler OnGrabbedLateUpdate;
    public event GrabbableHandEventHandler OnGrabbedFixedUpdate;

    // A handover is no real pick-up or drop: most listeners want these two.
    public event GrabbableHandEventHandler OnGrabbedWasNotSwappedBetweenHands;
    public event GrabbableHandEventHandler OnReleasedWasNotSwappedBetweenHands;
    public event Action<GrabbableItem> OnHighlightBegan;
    public event Action<GrabbableItem> OnHighlightEnded;

    public float BreakForceMultiplier => breakForceMultiplier;
    public float BreakTorqueMultiplier => breakTorqueMultiplier;
    public InteractableItem InteractableItem => interactableItem;
    public PhysicsItem PhysicsItem => physicsItem;
    public Body Rigidbody => physicsItem != null ? physicsItem.PrimaryRigidbody : null;
    public InteractionHandController CurrInteractableHand { get; private set; }
    public bool IsCurrInHand { get; set; }
    public HighlightModel HighlightModel => highlightModel;

    /// <summary>Also when the hand opens.</summary>
    public virtual bool StaysInHand => false;

    public bool HighQualityHandTrackingUpdateOnly { get => highQualityHandTrackingUpdateOnly; set => highQualityHandTrackingUpdateOnly = value; }
    public bool HandTrackingGrabFocusRequired => handTrackingGrabFocusRequired;
    public bool SupportFlyingDiscStyleReleases => supportFlyingDiscStyleReleases;
    public bool UseHandTrackingFilter { get => useHandTrackingFilter; set => useHandTrackingFilter = value; }
    public bool IsUsingHandTrackingFilterCustomValues => HandTrackingFilterCustomValues is not null;
    public HandTrackingFilterCustomValues HandTrackingFilterCustomValues { get; private set; }

    /// <summary>Grabs of this item go to that one instead.</summary>
    public GrabbableItem RedirectGrabbable => redirectGrabbable;

    /// <summary>What a hand takes that grabs this: the item itself, unless it belongs to another.</summary>
    public GrabbableItem GrabbedInstead => redirectGrabbable != null ? redirectGrabbable.GrabbedInstead : this;
    public HighlightController GrabHighlight { get; private set; }
    public float TimeOfLastGrab { get; private set; }

    /// <summary>Long ago for what nobody has held yet: else all that lies about would stick together as the game starts.</summary>
    public float TimeOfLastRelease { get; private set; } = float.NegativeInfinity;
    public Material GrabHighlightOverrideMaterial => grabHighlightOverrideMaterial;

    public static bool IsBeingHeld(WorldItem item) => item.GetPropertyItem<GrabbableItem>() is { } grabbable && grabbable.IsCurrInHand;

    public void SetBreakForceMultiplier(float value) => breakForceMultiplier = value;
    public void SetBreakTorqueMultiplier(float value) => breakTorqueMultiplier = value;

    /// <summary>From the next highlight on.</summary>
    public void SetGrabHighlightOverrideMaterial(Material material) => grabHighlightOverrideMaterial = material;

    /// <summary>Has the hand that holds the item give it this gravity when it lets go.</summary>
    public void ForceSetCachedUseGravity(bool useGravity)
    {
        if (IsCurrInHand) gravityToGiveBack = useGravity;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (physicsItem != null && !HasChosenColliders) PointCollidersHere();
        if (useHandTrackingFilter) HandTrackingFilterCustomValues = Get<HandTrackingFilterCustomValues>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (interactableItem == null) return;

        interactableItem.OnSelected += InteractableItem_OnSelected;
        interactableItem.OnDeselected += InteractableItem_OnDeselected;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (!isBeingReleased) LeaveHand();
        if (interactableItem is not null)
        {
            interactableItem.OnSelected -= InteractableItem_OnSelected;
            interactableItem.OnDeselected -= InteractableItem_OnDeselected;
        }
        HideHighlight();
    }

    /// <summary>Those of a knob on this thing are the knob's.</summary>
    private bool HasChosenColliders
    {
        get
        {
            foreach (var pointer in AllBelow<InteractableColliderPointer>(includeInactive: true))
                if (pointer.GrabbableItem == null || pointer.GrabbableItem == this) return true;
            return false;
        }
    }

    /// <summary>Where no collider has been chosen for grabbing, all of them serve.</summary>
    private void PointCollidersHere()
    {
        physicsItem.AwakeIfNeeded();
        foreach (var collider in physicsItem.AllColliders)
            if (!collider.TryGet(out InteractableColliderPointer _)) collider.Add<InteractableColliderPointer>().SetGrabbableItem(this);
    }

    private void InteractableItem_OnSelected(InteractableItem item)
    {
        if (!IsActive || highlightModel == null || GrabHighlight != null || !HighlightManager.Instance) return;

        var material = grabHighlightOverrideMaterial != null ? grabHighlightOverrideMaterial : QuillfenVRSettings.Instance.GrabHighlightMaterial;
        GrabHighlight = HighlightManager.Instance.ShowBoundHighlight(highlightModel, material);
        OnHighlightBegan?.Invoke(this);
    }

    private void InteractableItem_OnDeselected(InteractableItem item) => HideHighlight();

    private void HideHighlight()
    {
        if (GrabHighlight == null || !HighlightManager.Instance) return;

        HighlightManager.Instance.HideHighlight(GrabHighlight);
        GrabHighlight = null;
        OnHighlightEnded?.Invoke(this);
    }

    // ---- held ----

    /// <summary>Called by the hand, which has had the item released from the other one first. False refuses.</summary>
    public virtual bool Grab(InteractionHandController hand, bool swappedBetweenHands)
    {
        if (IsCurrInHand)
        {
            Log.Warning("Can not grab something when something is already in your hand");
            return false;
        }
        TimeOfLastGrab = Time.Now;
        CurrInteractableHand = hand;
        IsCurrInHand = true;
        if (physicsItem != null) physicsItem.SetIsBeingHeld(true);
        OnGrabbed?.Invoke(this, hand);
        if (!swappedBetweenHands) OnGrabbedWasNotSwappedBetweenHands?.Invoke(this, hand);
        Report(WorldEvents.GRABBED);
        TakeGravity();
        if (interactableItem != null) interactableItem.ForceUnSelectAll();
        return true;
    }

    /// <summary>Called by the hand that lets go. False keeps the item in the hand.</summary>
    public virtual bool Release(InteractionHandController hand, Vector3 velocity, Vector3 angularVelocity, bool swappedBetweenHands, bool forced)
    {
        isBeingReleased = true;
        if (IsCurrInHand)
        {
            TimeOfLastRelease = Time.Now;
            GiveGravityBack();
            ForgetHand();
            OnReleased?.Invoke(this, hand);
            if (!swappedBetweenHands)
            {
                OnReleasedWasNotSwappedBetweenHands?.Invoke(this, hand);
                Report(WorldEvents.RELEASED_NOT_SWAPPED_BETWEEN_HANDS);
            }
            Report(WorldEvents.RELEASED);
        }
        else Log.Warning($"Can not release something that is not in a hand: {Name}");
        isBeingReleased = false;
        return true;
    }

    /// <summary>Whoever holds it has to let go.</summary>
    /// <param name="applyReleaseForces">It flies on as the hand moved.</param>
    public void LeaveHand(bool applyReleaseForces = false)
    {
        if (IsCurrInHand) CurrInteractableHand.TryRelease(applyReleaseForces, forced: true);
    }

    /// <summary>Takes back a grab that came to nothing, quietly.</summary>
    protected void UndoGrab()
    {
        GiveGravityBack();
        ForgetHand();
    }

    /// <summary>Whoever heard of the grab may have let go of the item since, or passed it on, and then it has none left to take.</summary>
    private void TakeGravity()
    {
        if (!IsCurrInHand || Rigidbody == null) return;

        gravityToGiveBack ??= Rigidbody.UseGravity;
        Rigidbody.UseGravity = false;
    }

    /// <summary>Once the hand lets go of it; a cloud doesn't.</summary>
    public bool CachedUseGravity => gravityToGiveBack ?? Rigidbody is { UseGravity: true };

    private void GiveGravityBack()
    {
        if (gravityToGiveBack is { } useGravity) physicsItem.SetUseGravity(useGravity);
        gravityToGiveBack = null;
    }

    private void ForgetHand()
    {
        CurrInteractableHand = null;
        IsCurrInHand = false;
        if (physicsItem != null) physicsItem.SetIsBeingHeld(false);
    }

    private void Report(string verb)
    {
        if (WorldItem != null) WorldItem.Report(verb);
    }

    public virtual void InHandUpdate(InteractionHandController hand) => OnGrabbedUpdate?.Invoke(this, hand);
    public void InHandLateUpdate(InteractionHandController hand) => OnGrabbedLateUpdate?.Invoke(this, hand);
    public void InHandFixedUpdate(InteractionHandController hand) => OnGrabbedFixedUpdate?.Invoke(this, hand);

    public void SetRedirectGrabbable(GrabbableItem target)
    {
        for (var at = target; at != null; at = at.redirectGrabbable)
        {
            if (!ReferenceEquals(at, this)) continue;

            Log.Error($"Cannot redirect grab from '{Name}' to '{target.Name}' due to cyclic redirection.");
            return;
        }
        redirectGrabbable = target;
    }

    /// <summary>How far a bare hand may be open and still hold the item.</summary>
    public float GetPercentageGrabRequired()
    {
        switch (handTrackingGrabPercentageType)
        {
            case HandTrackingGrabPercentageType.LargeGrab: return HAND_TRACKING_LARGE_GRAB_PERCENTAGE;
            case HandTrackingGrabPercentageType.MediumLargeGrab:
            case HandTrackingGrabPercentageType.MediumGrab: return HAND_TRACKING_MEDIUM_GRAB_PERCENTAGE;
            case HandTrackingGrabPercentageType.MediumSmallGrab: return HAND_TRACKING_MEDIUM_SMALL_GRAB_PERCENTAGE;
            case HandTrackingGrabPercentageType.SmallGrab: return HAND_TRACKING_SMALL_GRAB_PERCENTAGE;
            case HandTrackingGrabPercentageType.CustomGrab: return customGrabPercentage;
            default:
                Log.Warning($"Unknown handtracking grab percentage type:{Name}");
                return 0f;
        }
    }

    public float CalcPercentageGrabByBounds()
    {
        if (physicsItem == null) return 0f;

        var extents = physicsItem.LocalBoundsNoChildren.extents;
        float shortest = 2f * extents.Smallest;
        Log.Info($"ShortestSide:{shortest}");
        return shortest;
    }
}

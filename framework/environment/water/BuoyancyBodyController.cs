/*
 * Adds lift, turning, drag and current to an item in water, and stops working on it once it lies
 * still. Areas enter and leave through AddToFluidArea and RemoveFromFluidArea, and the active one
 * then calls ApplyBuoyancyForce each physics step and ManualUpdate each frame. The physics step
 * measures PercentageUnderwater first, and drag, forces, events and rest all follow from that
 * share. ManualUpdate compares speed and share with thresholds, and after a short wait suspends a
 * floating body, which switches off its gravity and its forces until it moves or leaves the water.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Lets an item float: the water carries it, slows it down, turns it flat, drifts with it, and lets it rest.</summary>
/// <remarks>A <see cref="BuoyancyFluidArea"/> gives one to every item that falls in without.
/// Those that should float in a way of their own bring theirs.</remarks>
[PropertyItemSettings(SaveAndLoad = false)]
public partial class BuoyancyBodyController : PropertyItem
{
    /// <summary>How a body turns on the water: not at all, as a rod, as a board, or (a ball) not at all and measured by its height.</summary>
    public enum BuoyancyRotationMode { AutoAssign, Cube, Cylindrical, Flat, Sphere }

    /// <summary>
    /// Taken off the share under water before it scales the lift, so a body settles deeper than its
    /// strength alone would give.
    /// </summary>
    private const float FORCE_CALCULATION_OFFSET_NORMAL = -0.18f, FORCE_CALCULATION_OFFSET_CHEAP = -0.09f;
    private const float ROTATIONAL_BUOYANCY_GLOBAL_STRENGTH_MULTIPLIER = 0.25f, CYLINDER_ROTATIONAL_EPSILON = 0.01f;
    private const float DRAG_UPDATE_EPSILON = 0.03f;
    private const int FLOW_UPDATE_FRAME_CYCLE = 7;

    // Metres a second, and real seconds.
    private const float SLEEP_MOVEMENT_THRESHOLD = 0.01f, WAKE_MOVEMENT_THRESHOLD = 0.001f, TIME_TO_SLEEP = 0.2f;

    /// <summary>The share of the waves' height that bodies follow.</summary>
    public static float PERCENTAGE_OF_WAVE_HEIGHT_TO_USE = 0.85f;

    [Authored] private PhysicsItem physicsItem;
    [Authored] private BuoyancyRotationMode rotationMode;

    /// <summary>Along a rod, across a board. In the item's own space.</summary>
    [Authored] private Vector3 rotationReferenceVector;
    /// <summary>
    /// Multiplied by the area's own multiplier. The product must exceed 1 by some margin for the
    /// lift to outweigh gravity.
    /// </summary>
    [Authored] private float buoyanceMultiplier = 2.2f;
    [Authored] private float flowAffectorMultipler = 1f;

    /// <summary>Metres that it sits higher.</summary>
    [Authored] private float floatHeightManualOffset;
    [Authored] private KinematicRigidbodyVelocityStore optionalVelocityStore;
    [Authored] private bool doRippleSoundEvenWhenNotHeld;

    private readonly MultiInputVariableInputFloat dragInput = new(), angularDragInput = new();
    /// <summary>
    /// In order of entry: when the active area is left, the oldest of the rest takes over.
    /// </summary>
    private readonly List<BuoyancyFluidArea> fluidAreasWithin = [];
    private bool areDragInputsAdded;
    /// <summary>
    /// Starts at -1, which is further from any share than DRAG_UPDATE_EPSILON, so the first
    /// comparison passes.
    /// </summary>
    private float lastPercentageUnderwaterUsedAsDragInput = -1f;
    private int flowUpdateFrame, lastFrameCheckedFlowVector = -1;
    private Vector3 cachedLastFlowVector;
    private float timeToConsiderStillBelowWater, timeToConsiderStillWhileFloating;
    /// <summary>
    /// The first means that the wait for rest has begun, the second that gravity and buoyancy are
    /// off.
    /// </summary>
    private bool isFloatingAndStill, isSuspendedAtSurface;

    /// <summary>It got wet, or dry.</summary>
    public event Action<BuoyancyBodyController> OnUnderwaterStateChange;
    public event BuoyancyPointEventHandler OnPointChangedUnderwaterState;
    public event Action<BuoyancyBodyController> OnMovedWhilePartiallyUnderwater;
    public event Action<BuoyancyBodyController> OnMovedWhileCompletelyUnderwater;

    // Where its last effects were; the manager's notes.
    public Vector2 LastRipplePosition;
    public Vector3 LastBubblePosition;
    public bool HasGoneUnderwaterSplash, HasGoneAbovewaterSplash;
    public float LastSplashSoundTime { get; set; }

    public PhysicsItem PhysicsItem => physicsItem != null ? physicsItem : physicsItem = Get<PhysicsItem>();
    public float BuoyanceMultiplier { get => buoyanceMultiplier; set => buoyanceMultiplier = value; }
    public float FlowAffectorMultiplier => flowAffectorMultipler;
    public bool DoRippleSoundEvenWhenNotHeld => doRippleSoundEvenWhenNotHeld;

    /// <summary>The one that drives it, of all that it is in.</summary>
    public BuoyancyFluidArea ActiveFluidArea { get; private set; }
    public BuoyancyFluidArea GetActiveBuoyancyFluidArea() => ActiveFluidArea;
    public bool IsBelowWaterAndStill { get; private set; }
    public bool IsAnyPercentageUnderwater => PercentageUnderwater > 0f;

    public static bool IsAnyPercentageUnderWaterByWorldItem(WorldItem item) =>
        item.GetPropertyItem<BuoyancyBodyController>() is { } body && body.ActiveFluidArea != null && body.IsAnyPercentageUnderwater;

    /// <summary>
    /// A kinematic or missing rigidbody tells nothing of its motion, so the store answers for it.
    /// Without a store the body counts as motionless.
    /// </summary>
    public Vector3 Velocity => !PhysicsItem.HasBeenRemoved && PhysicsItem.HasRigidbody && !PhysicsItem.PrimaryRigidbody.IsKinematic ? PhysicsItem.Velocity
        : optionalVelocityStore != null ? optionalVelocityStore.CurrVelocity : Vector3.Zero;

    public void OverrideVelocityStore(KinematicRigidbodyVelocityStore store) => optionalVelocityStore = store;

    private Body Body => PhysicsItem.PrimaryRigidbody;
    private bool IsHeld => PickupableItem != null && PickupableItem.IsCurrInHand;

    // ---- life ----

    protected override void FlexibleAwake()
    {
        // Must be noted before RefreshShape, which replaces AutoAssign with the mode it finds.
        // Later changes of the bounds rely on this flag to choose anew.
        wasRotationModeDeterminedAtRuntime = rotationMode == BuoyancyRotationMode.AutoAssign;
        RefreshShape(PhysicsItem);
        fluidContainerController = Get<FluidContainerController>();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // A random frame spreads the bodies' flow samples over the cycle.
        flowUpdateFrame = SharedRandom.Range(0, FLOW_UPDATE_FRAME_CYCLE);
        PhysicsItem.OnLocalBoundsRecalculated += RefreshShape;
        if (PickupableItem != null)
        {
            PickupableItem.OnGrabbed += PickupableItem_OnHoldChanged;
            PickupableItem.OnReleasedWasNotSwappedBetweenHands += PickupableItem_OnHoldChanged;
        }
        useCheapCalculation = !IsHeld;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        PhysicsItem.OnLocalBoundsRecalculated -= RefreshShape;
        if (PickupableItem is not { } item) return;

        item.OnGrabbed -= PickupableItem_OnHoldChanged;
        item.OnReleasedWasNotSwappedBetweenHands -= PickupableItem_OnHoldChanged;
    }

    private void PickupableItem_OnHoldChanged(GrabbableItem item, InteractionHandController hand)
    {
        // Comes before NotePoints, which puts the first point at the body's place when the cheap
        // calculation is on.
        useCheapCalculation = !IsHeld;
        NotePoints(); // it may have drifted far since they were looked at
    }

    // ---- areas ----

    public void AddToFluidArea(BuoyancyFluidArea area)
    {
        if (fluidAreasWithin.Contains(area)) return;

        ResetLastPositions();
        fluidAreasWithin.Add(area);
        // The first area keeps driving while later ones wait in the list. Without a rigidbody the
        // area is listed but doesn't become active.
        if (ActiveFluidArea != null || !PhysicsItem.HasRigidbody) return;

        ActiveFluidArea = area;
        // Otherwise the first test would divide the whole way since the last noted place by a
        // single time step and report a huge speed.
        NotePoints();
        StateChanged();
    }

    public void RemoveFromFluidArea(BuoyancyFluidArea area)
    {
        if (!fluidAreasWithin.Remove(area) || !ReferenceEquals(ActiveFluidArea, area)) return;

        // In A, then B: leaving A hands over to B, while leaving B changes nothing for A. The body
        // only counts as out of the water when the list is empty.
        ActiveFluidArea = fluidAreasWithin.Count > 0 ? fluidAreasWithin[0] : null;
        if (ActiveFluidArea == null) LeaveWater();
        StateChanged();
    }

    /// <summary>
    /// Does at once what the area's steps would have done, since no area calls this body any more:
    /// drag goes, gravity returns, and a cup may pour again.
    /// </summary>
    private void LeaveWater()
    {
        cachedLastFlowVector = Vector3.Zero;
        RemoveDrag();
        ResetLastPositions();
        if (PercentageUnderwater > 0f)
        {
            // Set before the event, so that its listeners already read a dry body. The check above
            // keeps a body that was dry from reporting it again.
            PercentageUnderwater = 0f;
            if (fluidContainerController != null) fluidContainerController.SetIsPouringEnabled(true);
            OnUnderwaterStateChange?.Invoke(this);
        }
        isFloatingAndStill = IsBelowWaterAndStill = false;
        StopSuspendingAtSurface();
    }

    public void ResetLastPositions()
    {
        LastBubblePosition = Transform.Position;
        LastRipplePosition = new Vector2(LastBubblePosition.x, LastBubblePosition.z);
        HasGoneUnderwaterSplash = HasGoneAbovewaterSplash = false;
    }

    // ---- forces ----

    /// <summary>The current's push. Each body samples it in its own frame out of seven.</summary>
    public Vector3 GetFlowVectorAtCurrentPosition(bool isFlowSurfaceKnownToExist)
    {
        // With flowUpdateFrame 3, frame 10 samples (10 % 7 = 3) and frame 11 gets the cached
        // vector. The second test keeps several physics steps in one frame from sampling again.
        if (Time.FrameCount % FLOW_UPDATE_FRAME_CYCLE != flowUpdateFrame || lastFrameCheckedFlowVector == Time.FrameCount) return cachedLastFlowVector;

        lastFrameCheckedFlowVector = Time.FrameCount;
        // Whoever passes true must have checked both the area and its FlowSurface, as neither is
        // tested then.
        bool flows = isFlowSurfaceKnownToExist || (ActiveFluidArea != null && ActiveFluidArea.FlowSurface != null);
        return cachedLastFlowVector = flows ? ActiveFluidArea.FlowSurface.GetFlowVectorAtWorldPoint(PhysicsItem.Position, interpolate: false) : Vector3.Zero;
    }

    /// <summary>Once a physics step, by the area that drives it.</summary>
    public void ApplyBuoyancyForce()
    {
        if (PhysicsItem.HasBeenRemoved || !PhysicsItem.HasRigidbody || isSuspendedAtSurface) return;
        // A sunken body still gets its forces until the wait is over, then none until ManualUpdate
        // sees it move.
        if (IsBelowWaterAndStill && Time.RealNow >= timeToConsiderStillBelowWater) return;

        DetermineIfPointsAreUnderwater();
        // Stands before the return for dry bodies, because it also takes the drag away when the
        // share is 0.
        UpdateDrag();
        float strength = buoyanceMultiplier * ActiveFluidArea.BuoyanceMultiplier;
        if (PercentageUnderwater <= 0f) return;

        var lift = -Physics.Gravity * strength;
        // A rod is pushed within Turn itself; only a board gets a torque back.
        var torque = Turn(lift, strength);
        // At strength 2.2 a loose body balances where 2.2 * (share - 0.09) = 1, at a share of
        // about 0.54; a held one with 0.18 at about 0.63. Below the offset the clamp gives no
        // lift, rather than a pull downwards.
        var force = lift * Maths.Clamp01(PercentageUnderwater + (useCheapCalculation ? FORCE_CALCULATION_OFFSET_CHEAP : FORCE_CALCULATION_OFFSET_NORMAL));
        if (flowAffectorMultipler > 0f && ActiveFluidArea.FlowSurface != null)
            force += GetFlowVectorAtCurrentPosition(isFlowSurfaceKnownToExist: true) * flowAffectorMultipler;
        if (strength <= 0f) return;

        // As an acceleration it doesn't depend on mass, so heavy and light bodies float alike.
        Body.AddForce(force, ForceKind.Acceleration);
        Body.AddTorque(torque, ForceKind.Acceleration);
    }

    /// <summary>Pushes the high end of a rod down and the low one up; gives the turn that lays a board flat.</summary>
    private Vector3 Turn(Vector3 lift, float strength)
    {
        float share = strength * PercentageUnderwater * ROTATIONAL_BUOYANCY_GLOBAL_STRENGTH_MULTIPLIER;
        if (rotationMode == BuoyancyRotationMode.Cylindrical && strength > 0f)
        {
            var end = Transform.ToWorldPoint(rotationReferenceVector);
            float rise = end.y - Transform.Position.y;
            // The push grows with the rise. At strength 2.2 and half under, share is 0.275, so an
            // end 0.1 m too high is pressed down with 0.0275 of the lift. Within a centimetre of
            // level nothing is done.
            if (MathF.Abs(rise) >= CYLINDER_ROTATIONAL_EPSILON) Body.AddForceAt(lift * (-rise * share), end, ForceKind.Acceleration);
        }
        if (rotationMode != BuoyancyRotationMode.Flat) return Vector3.Zero;

        var across = Transform.ToWorldDirection(rotationReferenceVector);
        float toUp = Vector3.Angle(across, Vector3.Up), toDown = Vector3.Angle(across, Vector3.Down);
        // Turns towards the nearer of up and down, so either face may end on top. The cross
        // product shrinks with the tilt as well as the angle does: 30 degrees at share 0.275 give
        // 0.5 * 30 * 0.275 * 2 = 8.25, and a flat board gets nothing.
        return Vector3.Cross(across, toDown <= toUp ? Vector3.Down : Vector3.Up) * (MathF.Min(toUp, toDown) * share * 2f);
    }

    private void UpdateDrag()
    {
        if (PercentageUnderwater <= 0f)
        {
            RemoveDrag();
            return;
        }
        if (!areDragInputsAdded)
        {
            areDragInputsAdded = true;
            PhysicsItem.DesiredDragMultiInputVariableManager.AddInput(dragInput);
            PhysicsItem.DesiredAngularDragMultiInputVariableManager.AddInput(angularDragInput);
        }
        // Compared with the share last used, so slow changes add up: from 0.50, 0.52 is passed
        // over and 0.54 is taken.
        if (Time.FrameCount % 2 != 0 || MathF.Abs(lastPercentageUnderwaterUsedAsDragInput - PercentageUnderwater) < DRAG_UPDATE_EPSILON) return;

        lastPercentageUnderwaterUsedAsDragInput = PercentageUnderwater;
        dragInput.SetValue(PercentageUnderwater * ActiveFluidArea.DragWhenFullySubmerged);
        angularDragInput.SetValue(PercentageUnderwater * ActiveFluidArea.AngularDragWhenFullySubmerged);
    }

    private void RemoveDrag()
    {
        // May be called repeatedly, as both a dry step and LeaveWater do.
        if (!areDragInputsAdded) return;

        areDragInputsAdded = false;
        PhysicsItem.DesiredDragMultiInputVariableManager.RemoveInput(dragInput);
        PhysicsItem.DesiredAngularDragMultiInputVariableManager.RemoveInput(angularDragInput);
    }

    // ---- rest ----

    /// <summary>Once a frame, by the area that drives it.</summary>
    public void ManualUpdate()
    {
        if (!Enabled) return;

        float speed = Velocity.Length;
        if (isFloatingAndStill)
        {
            if (!isSuspendedAtSurface
                && Time.RealNow >= timeToConsiderStillWhileFloating
                && ActiveFluidArea.AllowBodiesToSuspendAtSurface)
            {
                BeginSuspendingAtSurface();
            }
            // Speed was read before any suspension above, so a body can be suspended and released
            // in the same call. One that drifts at 0.005 is marked still below and unmarked here
            // next time, which restarts its wait; it must stay under 0.001 to come to rest.
            if (speed >= WAKE_MOVEMENT_THRESHOLD || PercentageUnderwater is 0f or 1f) RemoveFloatingOptimization();
        }
        if (speed > 0f && PercentageUnderwater > 0f)
        {
            if (PercentageUnderwater < 1f) OnMovedWhilePartiallyUnderwater?.Invoke(this);
            else OnMovedWhileCompletelyUnderwater?.Invoke(this);
        }
        // A speed of exactly 0 leaves the mark in place.
        if (IsBelowWaterAndStill && speed > 0f && (speed >= SLEEP_MOVEMENT_THRESHOLD || PercentageUnderwater < 1f)) IsBelowWaterAndStill = false;
        if (speed >= SLEEP_MOVEMENT_THRESHOLD) return;

        if (!IsBelowWaterAndStill && PercentageUnderwater == 1f) (IsBelowWaterAndStill, timeToConsiderStillBelowWater) = (true, Time.RealNow + TIME_TO_SLEEP);
        if (!isFloatingAndStill && PercentageUnderwater is > 0f and < 1f)
            (isFloatingAndStill, timeToConsiderStillWhileFloating) = (true, Time.RealNow + TIME_TO_SLEEP);
    }

    public void RemoveFloatingOptimization()
    {
        isFloatingAndStill = false;
        StopSuspendingAtSurface();
    }

    /// <summary>Lets a calm body sleep where it floats: nothing pulls it down or pushes it up any more.</summary>
    public void BeginSuspendingAtSurface()
    {
        if (isSuspendedAtSurface) return;

        isSuspendedAtSurface = true;
        if (!PhysicsItem.HasRigidbody) return;

        // ApplyBuoyancyForce does nothing while suspended, so with gravity left on the body would
        // sink as soon as something woke it.
        Body.UseGravity = false;
        Body.Sleep();
    }

    /// <summary>
    /// Turns gravity on whatever it was before the suspension.
    /// </summary>
    public void StopSuspendingAtSurface()
    {
        if (!isSuspendedAtSurface) return;

        isSuspendedAtSurface = false;
        if (!PhysicsItem.HasRigidbody) return;

        // What is held has no gravity anyway; it gets it back from the hand.
        if (IsHeld) PickupableItem.ForceSetCachedUseGravity(true);
        else Body.UseGravity = true;
    }

    /// <summary>
    /// Skips both the wait and the area's AllowBodiesToSuspendAtSurface. Out of the water it does
    /// nothing, or the body would hang in the air.
    /// </summary>
    public void ForceSuspendAtSurface()
    {
        if (ActiveFluidArea == null) return;

        if (PhysicsItem.HasRigidbody) Body.Halt();
        BeginSuspendingAtSurface();
    }
}

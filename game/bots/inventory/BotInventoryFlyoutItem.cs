/*
 * Flies a grabbable item to a world pose as the child of this carrier, then lets it hang there
 * until it is grabbed or attached to something. DoFlyout stores the destination and starts Fly,
 * which takes the item on, moves the carrier along one of two paths and ends in Finish, where
 * listening for a grab or an attachment begins. Either one goes through ItemTaken, which
 * unsubscribes, raises the matching event and has the carrier destroyed shortly after. OnFrame
 * also checks once a second that the item is still the carrier's child.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Carries an item through the air to a place, and holds it there until somebody takes it.</summary>
public class BotInventoryFlyoutItem : Component
{
    public enum FlyPathModes { StraightLine, PickupCurve }

    public const float FALLBACK_CHECK_FOR_ITEM_TIME = 1f;

    private const float SecondsUntilGone = 0.1f, CurveHeight = 0.2f, DegreesPerSecond = 35f, MarkerBelowItem = 0.01f;

    // Set in the template.
    [Authored] private Transform levitatePositioner;
    [Authored] private Body rb;

    private AttachItem attachItem;
    private Vector3 worldPositionDestination;
    private Quaternion worldRotationDestination = Quaternion.Identity;
    private Routine flyoutRoutine;
    private float timeToNextCheck;
    /// <summary>
    /// didAssignItem holds OnFrame back until the item is a child of the carrier; hasArrived
    /// switches Destination to the live pose; isDestroying lets Leave do its work once.
    /// </summary>
    private bool didAssignItem, hasArrived, isDestroying;

    public event Action<BotInventoryFlyoutItem> OnItemReachedDestination = delegate { };
    public event Action<BotInventoryFlyoutItem> OnItemWasPickedUp = delegate { };
    public event Action<BotInventoryFlyoutItem> OnItemWasAttached = delegate { };

    /// <summary>Who has sent it, and may call it back. None for what comes by itself.</summary>
    public Bot Host { get; set; }
    public GrabbableItem Grabbable { get; private set; }

    /// <summary>Once there, it goes with its place, which stands aside while the guest is elsewhere.</summary>
    public (Vector3 Position, Quaternion Rotation) Destination =>
        hasArrived ? (Transform.Position, Transform.Rotation) : (worldPositionDestination, worldRotationDestination);

    /// <summary>
    /// Reads ejectTo once, so moving it later doesn't shift the destination.
    /// </summary>
    public void DoFlyout(GrabbableItem item, Transform ejectTo, float speed, FlyPathModes pathMode) =>
        DoFlyout(item, ejectTo.Position, ejectTo.Rotation, speed, pathMode);

    public void DoFlyout(GrabbableItem item, Vector3 worldPosition, Quaternion worldRotation, float speed, FlyPathModes pathMode)
    {
        timeToNextCheck = FALLBACK_CHECK_FOR_ITEM_TIME;
        // With no item nothing flies and didAssignItem stays false, so OnFrame never gets as far
        // as removing the carrier.
        if (item == null)
        {
            Log.Warning("FlyoutItem was spawned with no grabbable, so you'll never be able to remove it. Probably not intended.", this);
            return;
        }
        (Grabbable, worldPositionDestination, worldRotationDestination) = (item, worldPosition, worldRotation);
        flyoutRoutine = Start(Fly(speed, pathMode));
    }

    private IEnumerator Fly(float speed, FlyPathModes pathMode)
    {
        // Read before the item is snapped onto the carrier below, for the curve starts where the
        // item was. The straight path starts at the carrier instead.
        var itemPosition = Grabbable.Transform.Position;
        Grabbable.Enabled = false;
        Grabbable.Rigidbody.Alive?.SparesLoose = true;
        Grabbable.Transform.SetParent(Transform, keepWorldPose: false);
        Grabbable.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        didAssignItem = true;
        if (pathMode == FlyPathModes.StraightLine) yield return FlyStraight(speed);
        else if (pathMode == FlyPathModes.PickupCurve) yield return FlyCurve(itemPosition, speed);
        Finish();
    }

    private IEnumerator FlyStraight(float speed)
    {
        var (position, rotation) = (Transform.Position, Transform.Rotation);
        // Two metres at speed 4 take 0.5 seconds. The loop stops short of the full time, so the
        // last SetPose puts the carrier exactly in place.
        float seconds = Vector3.Distance(position, worldPositionDestination) / speed;
        for (float time = 0f; time < seconds; time += Time.StepLength)
        {
            float eased = CommonCurves.Ease.Evaluate(time / seconds);
            rb.SetPose(Vector3.Lerp(position, worldPositionDestination, eased), Quaternion.Lerp(rotation, worldRotationDestination, eased));
            yield return Wait.PhysicsStep;
        }
        rb.SetPose(worldPositionDestination, worldRotationDestination);
    }

    /// <summary>Up first, and then across.</summary>
    private IEnumerator FlyCurve(Vector3 start, float speed)
    {
        // A tenth of the way along and 0.2 higher: from (0, 1, 0) to (1, 1, 0) the top is (0.1,
        // 1.2, 0). The lift also keeps the flight time above zero when start and destination
        // coincide.
        var top = Vector3.Lerp(start, worldPositionDestination, 0.1f) + (Vector3.Up * CurveHeight);
        float seconds = (Vector3.Distance(start, top) + Vector3.Distance(top, worldPositionDestination)) / speed;
        var way = new Spline([start, start, top, worldPositionDestination, worldPositionDestination]);
        for (float time = 0f; time <= seconds; time += Time.Delta)
        {
            float eased = time / seconds;
            // Squaring makes for a slow start: at half the time the path parameter is 0.25. The
            // turn is capped apart from that, at 70 degrees in a two-second flight.
            Transform.SetPose(way.PointAt(eased * eased), Quaternion.RotateTowards(Transform.Rotation, worldRotationDestination, DegreesPerSecond * Time.Delta));
            yield return null;
        }
        Transform.Position = worldPositionDestination;
    }

    /// <summary>
    /// Reached at the end of Fly or from OnDisabled. The item may have been destroyed on the way;
    /// the arrival event is raised even then.
    /// </summary>
    private void Finish()
    {
        flyoutRoutine = null;
        hasArrived = true;
        if (Grabbable != null)
        {
            Grabbable.Enabled = true;
            Grabbable.Rigidbody.Alive?.SparesLoose = false;
            Grabbable.OnGrabbed += ItemGrabbed;
            if (!Grabbable.TryGet(out attachItem)) attachItem = Grabbable.Add<AttachItem>();
            attachItem.OnAttachedToParent += ItemAttached;
        }
        OnItemReachedDestination(this);
    }

    protected override void OnDisabled()
    {
        // A flight cut short counts as arrived: the carrier jumps to its destination and Finish
        // makes the item grabbable again.
        if (flyoutRoutine is not { IsRunning: true }) return;

        Stop(flyoutRoutine);
        Transform.SetPose(worldPositionDestination, worldRotationDestination);
        Finish();
    }

    protected override void OnFrame()
    {
        if (!didAssignItem) return;

        if (levitatePositioner != null)
        {
            levitatePositioner.SceneObject.SetActive(Grabbable != null && !(Grabbable.TryGet(out MemoryTrophy memory) && !memory.HangsInAir));
            levitatePositioner.Rotation = Quaternion.Identity;
            // Just under the item's lowest corner: if that is at 1.20, the marker sits at 1.19.
            if (Grabbable != null && Grabbable.PhysicsItem != null)
                levitatePositioner.Position = MathUtils.SetY(Transform.Position, Grabbable.PhysicsItem.GetWorldspaceLowestCorner().y - MarkerBelowItem);
        }
        if (isDestroying) return;

        timeToNextCheck -= Time.Delta;
        if (timeToNextCheck > 0f) return;

        // Somebody may have taken the item by other means.
        timeToNextCheck = FALLBACK_CHECK_FOR_ITEM_TIME;
        // Leaving this way raises neither the picked-up nor the attached event.
        if (Grabbable == null || Grabbable.Transform.Parent != Transform) Leave();
    }

    private void ItemGrabbed(GrabbableItem item, InteractionHandController hand) => ItemTaken(OnItemWasPickedUp);
    private void ItemAttached(AttachItem item, Attachment attachment) => ItemTaken(OnItemWasAttached);

    private void ItemTaken(Action<BotInventoryFlyoutItem> tell)
    {
        // Unsubscribes first, so a grab followed by an attachment is reported once. Listeners can
        // still read Grabbable, which stays set.
        Cleanup();
        tell(this);
        Leave();
    }

    private void Leave()
    {
        if (isDestroying) return;

        isDestroying = true;
        // An item still hanging here is moved out first, or it would be destroyed along with the
        // carrier.
        if (Grabbable != null && Grabbable.Transform.Parent == Transform) Grabbable.Transform.SetParent(this.GetTransientSceneRoot());
        TimeManager.Invoke(DestroyCarrier, SecondsUntilGone);
    }

    private void DestroyCarrier() => Destroy(SceneObject);

    /// <summary>Loses interest in the item.</summary>
    public void Cleanup()
    {
        // Also ends a flight under way, without Finish and so without an arrival event.
        Stop(flyoutRoutine);
        if (Grabbable is not null) Grabbable.OnGrabbed -= ItemGrabbed;
        if (attachItem is not null) attachItem.OnAttachedToParent -= ItemAttached;
    }
}

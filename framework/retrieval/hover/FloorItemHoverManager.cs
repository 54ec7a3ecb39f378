/*
 * Tracks the items that hand zones report and decides which of them float. The zones' entry and
 * exit events fill trackedItems, where an item stays while at least one zone holds it. OnFrame
 * updates the floor height, drops destroyed items and watches speeds, and at each tick ChooseItems
 * starts or stops floating. OnPhysicsStep then moves what floats; each item's IsBeingFloated links
 * the choice to the motion. Exclusion areas veto places, and queries tell whether an item floats
 * and where it lay.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Lifts things from the floor to a hand that reaches down for them, so that nobody has to bend all the way.</summary>
/// <remarks>Each hand has a zone on the floor before it. Of what lies still there, in view, the two things nearest to a hand rise.</remarks>
public class FloorItemHoverManager : SingletonBehaviour<FloorItemHoverManager>
{
    /// <summary>
    /// Counts for all hands together, not for each.
    /// </summary>
    public const int MAX_ITEMSTOHOVER = 2;
    private const int Effects = 7;

    /// <summary>Real seconds from one choice to the next.</summary>
    [Authored] private float updateTickTime = 0.05f;
    [Authored] private FloorItemHoverSettings defaultSettings;
    [Authored] private FloorItemHoverPlatformSpecificSettings[] platformSettingsOverrides = [];

    private readonly List<FloorItemHoverHandZone> handZones = [];
    private readonly List<FloorItemHoverExclusionArea> exclusionAreas = [];
    private readonly List<TrackedFloorHoverItem> trackedItems = [], itemsToHoverTempList = [];
    /// <summary>
    /// Made once, since turning the method into a delegate at each sort would allocate one every
    /// time.
    /// </summary>
    private readonly Comparison<TrackedFloorHoverItem> nearestFirst;
    private FloorItemHoverSettings settings;
    private ObjectPool<ParticleSystem> hoverEffectPool;
    private float lastUpdateTime;

    public FloorItemHoverManager() => nearestFirst = CompareHoverItemsByDistanceToHand;

    /// <summary>How high the floor is in the zone in which the player stands.</summary>
    public float WorldFloorHeight { get; private set; }
    public float MaxHeightAboveGround => settings is null ? 0f : settings.maxHeightAboveGround;
    public float DesiredDistanceToHand => settings is null ? 0f : settings.desiredDistanceToHand;
    public IReadOnlyList<TrackedFloorHoverItem> _EditorTrackedItems => trackedItems;

    // ---- set-up ----
    protected override void OnEnabled()
    {
        // Settings, pool and hand zones are made at the first enabling; without this test a later
        // one would spawn another zone for each hand.
        if (settings is not null) return;

        settings = ChooseSettings();
        if (settings.hoverEffectPrefab is { } template && template.GetBelow<ParticleSystem>(includeInactive: true) is { } effect)
            hoverEffectPool = new ObjectPool<ParticleSystem>(effect, Effects, autoManageActiveState: true, autoInitOnPoolEmpty: true, Transform);
        else Log.Error("The hover effect's template holds no particle system: things will float without one", this);
        foreach (var hand in Rig.Hands) SpawnUtils.SpawnFromTemplate(settings.handZonePrefab, hand.Transform.Position).ConnectToHand(hand);
    }

    private FloorItemHoverSettings ChooseSettings()
    {
        var (platform, hardware) = (FenPlatformManager.CurrentPlatform, FenPlatformManager.CurrentHardware);
        // The first match wins and None fits any hardware, so an entry for one hardware type must
        // stand before the None entry of the same platform.
        if (Array.Find(platformSettingsOverrides, o => o.platformType == platform && (o.hardwareType == HardwareType.None || o.hardwareType == hardware)) is not { } own)
        {
            Log.Info("Floor Hover Settings will use default values.");
            return defaultSettings;
        }
        Log.Info($"Floor Hover Settings will be overridden for {platform}, {hardware}");
        return own.settings;
    }

    // ---- zones ----
    public void RegisterHandZone(FloorItemHoverHandZone zone)
    {
        if (handZones.Contains(zone)) return;

        handZones.Add(zone);
        // Items that were in the zone before it registered are taken in here, without the zone's
        // delay, as their entry may have been announced before anyone here listened.
        foreach (var item in zone.ItemZone.CollectionList) HandZone_OnItemEntered(item, zone);
        zone.OnItemEntered += HandZone_OnItemEntered;
        zone.OnItemExited += HandZone_OnItemExited;
    }

    public void UnregisterHandZone(FloorItemHoverHandZone zone)
    {
        if (!handZones.Remove(zone)) return;

        zone.OnItemEntered -= HandZone_OnItemEntered;
        zone.OnItemExited -= HandZone_OnItemExited;
        // An item that the other hand's zone holds too stays tracked; the rest stop floating at
        // once, without the exit delay.
        foreach (var item in zone.ItemZone.CollectionList) HandZone_OnItemExited(item, zone);
    }

    public void RegisterExclusionArea(FloorItemHoverExclusionArea area)
    {
        if (!exclusionAreas.Contains(area)) exclusionAreas.Add(area);
    }

    public void UnregisterExclusionArea(FloorItemHoverExclusionArea area) => exclusionAreas.Remove(area);

    public bool IsWorldPositionWithinAnyExclusionArea(Vector3 position)
    {
        foreach (var area in exclusionAreas)
            if (area.IsWorldPointInsideArea(position)) return true;
        return false;
    }

    private void HandZone_OnItemEntered(PickupableItem item, FloorItemHoverHandZone zone)
    {
        var tracked = GetTrackedItem(item);
        if (tracked is null) trackedItems.Add(tracked = new TrackedFloorHoverItem(item));
        if (!tracked.InsideZones.Contains(zone)) tracked.InsideZones.Add(zone);
    }

    private void HandZone_OnItemExited(PickupableItem item, FloorItemHoverHandZone zone)
    {
        if (GetTrackedItem(item) is not { } tracked) return;

        tracked.InsideZones.Remove(zone);
        if (tracked.InsideZones.Count == 0) Forget(tracked);
    }

    private void Forget(TrackedFloorHoverItem tracked)
    {
        tracked.StopFloating();
        // The effect is given back here and not when floating stops, so an item that has sunk
        // again still holds its own while it is tracked.
        tracked.StopEffect(hoverEffectPool);
        trackedItems.Remove(tracked);
    }

    public TrackedFloorHoverItem GetTrackedItem(PickupableItem item)
    {
        // By reference, because a destroyed item equals null while its record still waits for
        // ForgetDestroyedItems.
        foreach (var tracked in trackedItems)
            if (ReferenceEquals(tracked.Item, item)) return tracked;
        return null;
    }

    /// <summary>Whether it floats over the floor, by itself or on something that does.</summary>
    public bool IsItemBeingFloated(PhysicsItem item)
    {
        // Topmost parents are compared, so a part attached to a floating item counts too; Lifts
        // adds what lies loose on it.
        var top = item.GetTopLevelPhysicsItemParent();
        foreach (var tracked in trackedItems)
            if (tracked.IsBeingFloated && tracked.Item != null && (tracked.Item.PhysicsItem.GetTopLevelPhysicsItemParent() == top || tracked.Lifts(top))) return true;
        return false;
    }

    /// <summary>Where on the floor it lay, if it floats over that now.</summary>
    public Vector3? WhereItLay(PickupableItem item)
    {
        // The item has moved along with its carrier, so the carrier's shift is undone. If a bowl
        // lay at height 0 and floats at 0.4, an egg now at 0.45 gives 0.05.
        foreach (var tracked in trackedItems)
            if (tracked.IsBeingFloated && tracked.Item != null && (tracked.Item == item || tracked.Lifts(item.PhysicsItem)))
                return item.Transform.Position + tracked.OriginalPosition - tracked.Item.Transform.Position;
        return null;
    }

    // ---- choice ----
    protected override void OnFrame()
    {
        if (TeleportManager.Instance?.ZoneOfOrigin.Alive is { } zone) WorldFloorHeight = zone.Position.y;
        // Must come before the loop, as ManualUpdate reads the item's transform and body. That
        // loop runs each frame, ahead of the tick test, so that a short fall between two ticks is
        // noticed.
        ForgetDestroyedItems();
        foreach (var tracked in trackedItems) tracked.ManualUpdate(settings.dropVelocityIgnoreThreshold);
        if (Time.RealNow < lastUpdateTime + updateTickTime) return;

        lastUpdateTime = Time.RealNow;
        ChooseItems();
    }

    private void ForgetDestroyedItems()
    {
        // Backwards, as Forget removes from the list being walked.
        for (int i = trackedItems.Count - 1; i >= 0; i--)
            if (trackedItems[i].Item == null) Forget(trackedItems[i]);
    }

    private void ChooseItems()
    {
        itemsToHoverTempList.Clear();
        foreach (var tracked in trackedItems)
        {
            // A new item must not lie in another; one that floats already is spared that test.
            // Those that may no longer float stop here, before the places are given out.
            if (MayFloat(tracked) && (tracked.IsBeingFloated || !LiesInAnother(tracked.Item.PhysicsItem))) itemsToHoverTempList.Add(tracked);
            else if (tracked.IsBeingFloated) tracked.StopFloating();
        }
        if (itemsToHoverTempList.Count > 1) itemsToHoverTempList.Sort(nearestFirst);
        for (int i = 0; i < itemsToHoverTempList.Count; i++)
        {
            var tracked = itemsToHoverTempList[i];
            // Skips chosen items that float and surplus ones that don't. With items at 0.1, 0.2
            // and 0.3 m from a hand and just the third floating, the first two begin and the third
            // stops.
            if ((i < MAX_ITEMSTOHOVER) == tracked.IsBeingFloated) continue;

            if (tracked.IsBeingFloated) tracked.StopFloating();
            else
            {
                tracked.BeginFloating();
                tracked.BeginEffect(hoverEffectPool);
            }
        }
    }

    private bool MayFloat(TrackedFloorHoverItem tracked)
    {
        var position = tracked.Item.Transform.Position;
        // A floating item gets the limit that its own rise obeys, by default 0.55 m times the
        // curve, instead of the 0.5 m for beginning; otherwise rising could end its own float.
        float highest = tracked.IsBeingFloated ? GetDesiredMaxFloatHeight(settings.maxHeightAboveGround, position) : settings.maxHeightToBeginHovering;
        // Has to run before IsVisible is read, and outside the chain of conditions, since the view
        // state of one call is the starting point of the next.
        tracked.Look(Rig.CameraTransform, position, settings);
        return position.y - WorldFloorHeight <= highest && tracked.IsVisible && tracked.HasVelocityBeenGoodForTime(settings.dropVelocityTimeRequired)
            && !IsWorldPositionWithinAnyExclusionArea(position);
    }

    /// <summary>It comes up with that, as the eggs with their bowl, and not out of it. Of two that are in each other, the smaller one does.</summary>
    private bool LiesInAnother(PhysicsItem item)
    {
        // Carriers are tracked items whose body isn't kinematic. If each of two has the other on
        // it, the one with the shorter extents is the load; with equal extents neither is.
        foreach (var tracked in trackedItems)
            if (tracked.Item is { Rigidbody.IsKinematic: false, PhysicsItem: { } other }
                && other != item
                && other.HasOnIt(item)
                && (!item.HasOnIt(other) || item.LocalBounds.extents.Length < other.LocalBounds.extents.Length))
            {
                return true;
            }
        return false;
    }

    public float GetDesiredMaxFloatHeight(float defaultMaximum, Vector3 itemPosition) =>
        settings.maxHeightMultiplierByHandDistance.Evaluate(GetDistanceToClosestHand(itemPosition)) * defaultMaximum;

    /// <summary>As seen from above.</summary>
    public float GetDistanceToClosestHand(Vector3 position)
    {
        float nearest = float.PositiveInfinity;
        foreach (var hand in Rig.Hands) nearest = MathF.Min(nearest, MathUtils.SetY(hand.Transform.Position - position, 0f).Length);
        return nearest;
    }

    private int CompareHoverItemsByDistanceToHand(TrackedFloorHoverItem a, TrackedFloorHoverItem b) =>
        GetDistanceToClosestHand(a.Item.Transform.Position).CompareTo(GetDistanceToClosestHand(b.Item.Transform.Position));

    // ---- motion ----
    protected override void OnPhysicsStep()
    {
        foreach (var tracked in trackedItems)
            if (tracked.IsBeingFloated && tracked.Item != null && tracked.Item.Rigidbody.Alive is { } body) Float(tracked, body);
    }

    private void Float(TrackedFloorHoverItem tracked, Body body)
    {
        var position = body.Position;
        float gain = settings.hoverUpForceModifier * Time.Delta;
        if (body.IsKinematic)
        {
            // Somebody else has it: it goes back to where it was.
            float above = position.y - tracked.OriginalPosition.y;
            // With a modifier of 10 and steps of 0.02 s the share is 0.2: from 0.4 m up it sinks
            // 0.08 m, then 0.064 m. Within a millimetre it is put on the exact place, which such
            // shrinking steps would not reach.
            body.MoveTo(above <= 0.001f ? tracked.OriginalPosition : position + (Vector3.Down * (above * gain)));
            return;
        }
        float highest = GetDesiredMaxFloatHeight(settings.maxHeightAboveGround, position);
        float height = tracked.GetDesiredFloatHeight(WorldFloorHeight, highest, settings.desiredDistanceToHand);
        // Works downwards as well: when the hand sinks, the height falls and the rise turns
        // negative. The load gets the same shift, so it keeps its place on the item.
        var rise = Vector3.Up * ((height - position.y) * gain);
        body.MoveTo(position + rise);
        tracked.LiftLoad(rise);
        // Damping is given per usual step, and the exponent fits it to the real one: two half
        // steps at 1.5 divide by about 1.22 each, together 1.5.
        float steps = Time.Delta / Time.UsualStep;
        body.AngularVelocity /= MathF.Pow(settings.angularVelocityDamping, steps);
        // Vertical speed is zeroed because MoveTo does the climbing, and speed left in the body
        // would add to it.
        body.Velocity = MathUtils.SetY(body.Velocity / MathF.Pow(settings.lateralVelocityDamping, steps), 0f);
    }
}

/// <summary>What lies in this box stays on the floor.</summary>
public class FloorItemHoverExclusionArea : Component
{
    [Authored] private Vector3 size = Vector3.One;

    /// <summary>
    /// The point is brought into the area's own space, so the box turns and moves with its
    /// transform.
    /// </summary>
    public bool IsWorldPointInsideArea(Vector3 point) => new Bounds(Vector3.Zero, size * 0.5f).Contains(Transform.ToLocalPoint(point));

    protected override void OnEnabled() => FloorItemHoverManager.Instance.RegisterExclusionArea(this);

    protected override void OnDisabled()
    {
        FloorItemHoverManager.Instance?.UnregisterExclusionArea(this);
    }
}

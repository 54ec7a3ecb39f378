/*
 * Keeps the list of colliders that make up an item and derives from it a box and a volume, for the
 * item alone and with its child items. The boxes are worked out at the first read and kept; after
 * that, a change to the list reaches them through a recalculation, which also goes up through the
 * parents, since their boxes include this item. CalculateBounds collects points from the colliders
 * in a shared list and wraps a box around them. Where automatic updating is off, the custom box
 * stands in for both boxes. ClosestPoint asks the colliders themselves and doesn't use the boxes.
 */
using System.Runtime.InteropServices;

namespace QuillfenVR;

// Which colliders an item has, and the box around them.
public partial class PhysicsItem
{
    /// <summary>
    /// Shared by all items and filled anew by each CalculateBounds, so two of those must not run at
    /// the same time.
    /// </summary>
    private static readonly List<Vector3> boundsPointList = new(64);

    private Bounds localBounds, localBoundsNoChildren;
    private float localVolume, localVolumeNoChildren;
    private bool localBoundsCalculated;

    /// <summary>A recalculation has changed the bounds.</summary>
    public event Action<PhysicsItem> OnLocalBoundsRecalculated;

    public bool AutomaticallyUpdateBounds => automaticallyUpdateBounds;

    /// <summary>Around the item and what hangs on it, in the item's own space.</summary>
    public Bounds LocalBounds => automaticallyUpdateBounds ? Calculated(ref localBounds) : customBounds;

    /// <summary>Where in the world the middle of <see cref="LocalBounds"/> is.</summary>
    public Vector3 Middle => Transform.ToWorldPoint(LocalBounds.center);

    /// <summary>Cubic metres of <see cref="LocalBounds"/>, for an item of scale 1.</summary>
    public float LocalVolume => automaticallyUpdateBounds ? Calculated(ref localVolume) : VolumeOf(customBounds);
    public Bounds LocalBoundsNoChildren => automaticallyUpdateBounds ? Calculated(ref localBoundsNoChildren) : customBounds;
    public float LocalVolumeNoChildren => automaticallyUpdateBounds ? Calculated(ref localVolumeNoChildren) : VolumeOf(customBounds);

    /// <summary>
    /// Shows only while automatic updating is off, and raises no event.
    /// </summary>
    public void SetCustomBounds(Bounds bounds) => customBounds = bounds;

    /// <summary>
    /// Takes the field by reference, because the recalculation writes to it after the call has
    /// begun; a plain parameter would return the old value.
    /// </summary>
    private T Calculated<T>(ref T value)
    {
        if (!localBoundsCalculated) RecalculateLocalBounds();
        return value;
    }

    /// <summary>
    /// In the space of the box, without the item's scale: 0.2 by 0.1 by 0.5 gives 0.01.
    /// </summary>
    private static float VolumeOf(Bounds bounds) => bounds.Size.x * bounds.Size.y * bounds.Size.z;

    private void RecalculateLocalBounds()
    {
        if (!automaticallyUpdateBounds) return;

        var (before, beforeNoChildren) = (localBounds, localBoundsNoChildren);
        CalculateBounds(Transform, true, out localBoundsNoChildren, out localBounds);
        // Set before the event, so that a handler that reads LocalBounds gets the new box and
        // doesn't start another calculation.
        localBoundsCalculated = true;
        // The volumes depend on nothing but the boxes, so they still fit when neither box has
        // changed.
        if (before == localBounds && beforeNoChildren == localBoundsNoChildren) return;

        localVolume = VolumeOf(localBounds);
        localVolumeNoChildren = VolumeOf(localBoundsNoChildren);
        OnLocalBoundsRecalculated?.Invoke(this);
    }

    /// <summary>The boxes around the item alone and with what hangs on it, in the space of any transform.</summary>
    public void CalculateBounds(Transform rootTransform, bool includeChildren, out Bounds selfBounds, out Bounds boundsWithChildren)
    {
        var toRoot = rootTransform.ToWorld.Inverse;
        boundsPointList.Clear();
        foreach (var collider in allColliders)
            if (collider != null) AddPoints(collider, Transform, rootTransform, toRoot);
        // Must be taken before the children's points join the list. Without children both boxes
        // are the same.
        selfBounds = boundsWithChildren = Bounds.Around(CollectionsMarshal.AsSpan(boundsPointList));
        if (!includeChildren || !HasPhysicsItemChildren) return;

        foreach (var child in physicsItemChildren)
        {
            foreach (var collider in child.allColliders)
            {
                if (collider != null) AddPoints(collider, child.Transform, rootTransform, toRoot);
                else Log.Warning($"Collider cached within PhysicsItem was null (this should not happen if handling colliders correct:{this}");
            }
        }
        // The list still holds the item's own points, so this box covers both.
        boundsWithChildren = Bounds.Around(CollectionsMarshal.AsSpan(boundsPointList));
    }

    private static void AddPoints(Collider collider, Transform item, Transform root, in Matrix4x4 toRoot)
    {
        if (!collider.Enabled || collider.IsTrigger) return;

        // Stops below the item itself, so an item that is switched off keeps its box, while a part
        // switched off within it doesn't count.
        for (var at = collider.Transform; at is not null && at != item; at = at.Parent)
            if (!at.SceneObject.ActiveSelf) return;

        // From the collider's own space through the world into that of the root.
        var map = toRoot * collider.Transform.ToWorld;
        // A collider of any other kind adds no points.
        switch (collider)
        {
            case BoxCollider box:
                var edges = box.LocalBounds;
                // All eight are needed, since a box turned against the root has other corners
                // outermost.
                for (int i = 0; i < 8; i++) boundsPointList.Add(map.Point(edges.Corner(i)));
                break;
            case SphereCollider sphere:
                AddSphere(sphere.Center, sphere.Radius, map);
                break;
            case CapsuleCollider capsule:
                // From the middle to the centre of each round end: height 1 and radius 0.2 give
                // 0.3, so the ends reach 0.5. A capsule shorter than its own width counts as a
                // sphere.
                float half = MathF.Max(0f, (capsule.Height - (2f * capsule.Radius)) / 2f);
                var axis = capsule.Axis switch { 0 => Vector3.Right, 1 => Vector3.Up, 2 => Vector3.Forward, _ => Vector3.Zero };
                AddSphere(capsule.Center + (axis * half), capsule.Radius, map);
                AddSphere(capsule.Center - (axis * half), capsule.Radius, map);
                break;
        }

        void AddSphere(Vector3 centre, float radius, in Matrix4x4 toRootSpace)
        {
            // Into world size and then into the root's: radius 0.1 at scale 2 is 0.2 in the world,
            // and 0.1 again under a root of scale 2. Of uneven scales the smallest counts. A root
            // of scale 0 skips the division, which would give no finite radius.
            radius *= Vector3.Abs(collider.Transform.WorldScale).Smallest;
            float rootScale = Vector3.Abs(root.WorldScale).Smallest;
            if (rootScale > 0f) radius /= rootScale;
            var point = toRootSpace.Point(centre);
            // Two opposite corners are enough, as they already lie along the root's axes.
            boundsPointList.Add(point + (Vector3.One * radius));
            boundsPointList.Add(point - (Vector3.One * radius));
        }
    }

    /// <summary>Of the item and what hangs on it; the point itself when it lies inside, or when there is nothing solid.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        // Starts with the point itself at endless distance: the first solid collider replaces it,
        // and without one it is returned unchanged.
        var (nearest, least) = (point, float.PositiveInfinity);
        FindClosest(point, ref nearest, ref least);
        return nearest;
    }

    private void FindClosest(Vector3 point, ref Vector3 nearest, ref float least)
    {
        foreach (var collider in allColliders)
        {
            if (collider == null || collider.IsTrigger || !collider.IsActive) continue;

            var there = collider.ClosestPoint(point);
            float distance = (there - point).LengthSquared;
            if (distance < least) (nearest, least) = (there, distance);
        }
        // The best so far is handed on by reference, so a child's collider wins only if it is
        // nearer than all those before it.
        foreach (var child in physicsItemChildren) child.FindClosest(point, ref nearest, ref least);
    }

    /// <summary>The lowest of the item's own place and the corners of its bounds.</summary>
    public Vector3 GetWorldspaceLowestCorner()
    {
        var bounds = LocalBounds;
        // Starting here means that the result is never higher than the item's own position, even
        // if its whole box lies above that.
        var lowest = Transform.Position;
        for (int i = 0; i < 8; i++)
        {
            var corner = Transform.ToWorldPoint(bounds.Corner(i));
            if (corner.y < lowest.y) lowest = corner;
        }
        return lowest;
    }

    // ---- the colliders that belong to the item ----

    /// <summary>Those on the item and below, as far as they aren't another item's, or only notice what could attach.</summary>
    private void TakeOwnColliders()
    {
        // Inactive ones are taken too, since AddPoints and FindClosest sort them out when they are
        // used. Nothing checks for doubles here, unlike in AddCollider.
        foreach (var collider in AllBelow<Collider>(includeInactive: true))
            if (collider.SceneObject.Layer != Layers.ATTACH_POINT_INT && ReferenceEquals(collider.GetAbove<PhysicsItem>(includeInactive: true), this))
                allColliders.Add(collider);
    }

    public void AddColliders(IReadOnlyList<Collider> colliders, bool recalculate)
    {
        // Holds back the recalculation for each one, so that bounds and events follow once for the
        // whole lot.
        for (int i = 0; i < colliders.Count; i++) AddCollider(colliders[i], recalculate: false);
        if (recalculate) RecalculateCollidersSettingsChangeAndSendEvents();
    }

    public void AddCollider(Collider item, bool recalculate)
    {
        // A double is only warned about and not added again, but a recalculation that was asked
        // for still takes place. Without one, the kept box stays as it was until the next.
        if (allColliders.Contains(item)) Log.Warning($"Attempted to add a collider that already exits in the cache:{item}", item.SceneObject);
        else allColliders.Add(item);
        if (recalculate) RecalculateCollidersSettingsChangeAndSendEvents();
    }

    public void RemoveCollider(Collider item, bool updateState)
    {
        if (!allColliders.Remove(item))
        {
            Log.Warning($"Attemted to remove a collider that does not exist in the cache:{item}");
            return;
        }
        if (updateState) RecalculateCollidersSettingsChangeAndSendEvents();
    }

    public void RemoveMissingColliders(bool recalculate)
    {
        // Raises nothing when no entry was missing, so it can be called on the off chance.
        if (allColliders.RemoveAll(static c => c == null) > 0 && recalculate) RecalculateCollidersSettingsChangeAndSendEvents();
    }

    /// <summary>Tells that the colliders have changed, here and on every item that this one hangs on.</summary>
    public void RecalculateCollidersSettingsChangeAndSendEvents()
    {
        for (var at = this; at is not null; at = at.physicsItemParent) at.RecalculateCollidersSettingsChangeAndSendEventsWithoutParent();
    }

    public void RecalculateCollidersSettingsChangeAndSendEventsWithoutParent()
    {
        // Comes before the event, so that handlers find the new box. OnCollidersStateChange is
        // raised even if the box has stayed the same or is a custom one, unlike
        // OnLocalBoundsRecalculated.
        RecalculateLocalBounds();
        OnCollidersStateChange?.Invoke(this);
    }
}

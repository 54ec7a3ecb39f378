/*
 * Fits an animator parameter and a box collider to the active room's play area. Both read its
 * configuration once, on being enabled or created, and don't follow later layout changes, so a
 * layout has to be loaded first. Without one, each falls back on a size of its own.
 */
using PSC;

namespace QuillfenVR;

/// <summary>Tells an animator how wide the player's room is: the largest of three sizes that fits.</summary>
public class PlayspaceDependentAnimator : Component
{
    public const float SMALL_PLAYSPACE_X = 2f, MEDIUM_PLAYSPACE_X = 2.5f, LARGE_PLAYSPACE_X = 3f;
    private const string PLAYSPACE_SIZE_PARAM = "playspace";

    [Authored] private Animator animator;

    public float PlayspaceSizeToUse { get; private set; }

    protected override void OnEnabled()
    {
        if (animator == null) animator = Get<Animator>();
        if (animator == null) return;

        float width = Room.HasActiveConfiguration ? Room.ActiveRoom.Configuration.SizeInMeters.x : LARGE_PLAYSPACE_X;
        // The smallest size has no lower limit: 2.7 gives 2.5, but 1.8 still gives 2.
        PlayspaceSizeToUse = width >= LARGE_PLAYSPACE_X ? LARGE_PLAYSPACE_X : width >= MEDIUM_PLAYSPACE_X ? MEDIUM_PLAYSPACE_X : SMALL_PLAYSPACE_X;
        animator.SetFloat(PLAYSPACE_SIZE_PARAM, PlayspaceSizeToUse);
    }
}

/// <summary>A box as large as the player's room.</summary>
public class SizeColliderToRoom : Component
{
    private static readonly Vector2 UsualRoom = new(2.8f, 2.1f);

    [Authored] private BoxCollider roomCollider;
    [Authored] private bool forceColliderToBeTrigger = true;
    [Authored] private float roomHeight = 2f;

    /// <summary>Where the room's floor has its middle; none: here.</summary>
    [Authored] private UniqueObjectData floorCenter;

    protected override void OnCreated()
    {
        if (roomCollider == null) roomCollider = Get<BoxCollider>();
        if (forceColliderToBeTrigger) roomCollider.IsTrigger = true;
        var size = Room.HasActiveConfiguration ? Room.ActiveRoom.Configuration.SizeInMeters : UsualRoom;
        // The configuration's y is depth, hence z here.
        roomCollider.Size = new Vector3(size.x, roomHeight, size.y);
        // Raised by half its height, the box stands on the object's origin: 2 high, it spans 0 to
        // 2.
        roomCollider.Center = new Vector3(0f, roomHeight / 2f, 0f);
        // Moves the whole object, not just the box; with no living floor it stays put.
        if (floorCenter != null && UniqueObjectManager.Instance.GetObjectByUniqueObjectData(floorCenter).Alive is { } floor)
            Transform.SetPose(floor.Transform.Position, floor.Transform.Rotation);
    }
}

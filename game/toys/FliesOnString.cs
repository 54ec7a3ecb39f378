/*
 * Carries the flying item through a teleport or a scene change if the string's end is held when it
 * begins. ComeAlong makes the body kinematic, parents it to the held end and remembers how far
 * apart they were. OnFrame waits until neither change is going on, then frees the item and puts it
 * above the end at that distance.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What flies on a string comes along with whoever takes the other end elsewhere.</summary>
public abstract class FliesOnString : PropertyItem
{
    private const float RoomBelowCeiling = 0.3f; // metres
    private static readonly int SolidLayers = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "Water");

    private readonly RayHit[] above = new RayHit[16];
    private float lengthOnTheWay;

    /// <summary>What hangs at the other end. None while it doesn't fly on it.</summary>
    protected abstract PhysicsItem StringEnd { get; }
    protected bool IsOnTheWay { get; private set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnWillTeleport += WillTeleport;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += WillChangeScene;
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnWillTeleport -= WillTeleport;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= WillChangeScene;
        base.OnDisabled();
    }

    protected override void OnFrame()
    {
        if (!IsOnTheWay || TeleportManager.Instance.IsTeleporting || MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) return;

        IsOnTheWay = false;
        Transform.SetParent(this.GetTransientSceneRoot());
        PickupableItem.Rigidbody.IsKinematic = false;
        // If the end is gone by now, the item stays where it was freed.
        if (StringEnd.Alive is { } end) RiseAbove(end, lengthOnTheWay);
    }

    /// <summary>Right above it, wherever that has come to lie, but below the roof.</summary>
    protected void RiseAbove(PhysicsItem end, float length)
    {
        var from = end.Transform.Position;
        int count = Physics.RaycastAll(from, Vector3.Up, above, length + RoomBelowCeiling, SolidLayers);
        // Hits that have a body are passed over. The others can only shorten the length, so their
        // order doesn't matter: with a length of 1.5 and a roof 1.2 above the end it becomes 0.9,
        // and with a roof closer than 0.3 it is 0.
        foreach (var hit in above.AsSpan(0, count))
            if (hit.Body is null) length = Math.Clamp(hit.Distance - RoomBelowCeiling, 0f, length);
        PickupableItem.Rigidbody.SetPose(from + (Vector3.Up * length), Transform.Rotation);
    }

    protected virtual void WillTeleport(TeleportZone to, TeleportZone from) => ComeAlong();
    private void WillChangeScene(SceneGroupDefinition from, SceneGroupDefinition to) => ComeAlong();

    private void ComeAlong()
    {
        // A second change that begins on the way is passed over, so the first length stays.
        if (IsOnTheWay || StringEnd.Alive is not { IsBeingHeld: true } end) return;

        IsOnTheWay = true;
        lengthOnTheWay = Vector3.Distance(Transform.Position, end.Transform.Position);
        PickupableItem.Rigidbody.IsKinematic = true;
        Transform.SetParent(end.Transform);
    }
}

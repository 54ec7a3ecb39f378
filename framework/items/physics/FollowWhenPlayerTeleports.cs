using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Comes along to the next zone, and floats or stands there just as it did here.</summary>
public class FollowWhenPlayerTeleports : Component
{
    [Authored] private Body rb;

    private Vector3 cachedRelativePos;

    protected override void OnEnabled()
    {
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnWillTeleport += Remember;
        TeleportManager.Instance.OnTeleport += Follow;
    }

    protected override void OnDisabled()
    {
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnWillTeleport -= Remember;
        TeleportManager.Instance.OnTeleport -= Follow;
    }

    private void Remember(TeleportZone to, TeleportZone from)
    {
        if (from != null) cachedRelativePos = from.Transform.ToLocalPoint(Transform.Position);
    }

    private void Follow(TeleportZone to, TeleportZone from)
    {
        // Who comes from another scene, or leaves for one, finds it where it was.
        if (rb == null || from == null || from.SceneObject.Scene != SceneObject.Scene || to.SceneObject.Scene != SceneObject.Scene) return;

        rb.SetPose(to.Transform.ToWorldPoint(cachedRelativePos), rb.Rotation);
        rb.Velocity = Vector3.Zero;
    }
}

using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Comes along to the next zone, and floats or stands there just as it did here.</summary>
public class FollowWhenPlayerTeleports : Component
{
    [Authored] private Body rb;

    /// <summary>Metres: what is farther from the player stays behind. 0 for any distance.</summary>
    [Authored] private float reach;

    private Vector3 cachedRelativePos;

    protected override void OnEnabled()
    {
        if (!TeleportManager.Instance) return;

        TeleportManager.Instance.OnWillTeleport += Remember;
        TeleportManager.Instance.OnTeleport += Follow;
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnWillTeleport -= Remember;
        TeleportManager.Instance?.OnTeleport -= Follow;
    }

    private void Remember(TeleportZone to, TeleportZone from)
    {
        if (from != null) cachedRelativePos = from.Transform.ToLocalPoint(Transform.Position);
    }

    private void Follow(TeleportZone to, TeleportZone from)
    {
        // Who comes from another place, or leaves for one, finds it where it was.
        if ((rb == null && !TryGet(out rb)) // it has a new one after each time that it hung somewhere
            || from == null
            || !IsHere(from)
            || !IsHere(to)
            || (reach > 0f && cachedRelativePos.Length > reach))
        {
            return;
        }

        rb.SetPose(to.Transform.ToWorldPoint(cachedRelativePos), rb.Rotation);
        rb.Velocity = Vector3.Zero;
    }

    private bool IsHere(TeleportZone zone) => zone.GetTransientSceneRoot() == this.GetTransientSceneRoot();
}

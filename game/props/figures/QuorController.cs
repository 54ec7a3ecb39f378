/*
 * Keeps a floating body beside the player by placing it anew at each teleport and steering it in
 * between. PlayerTeleported sets its pose and stops it; OnFrame then only changes its speed and
 * spin, for a slow bob, an upright stance and a look at the player's head.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Floats beside the player wherever they go, and looks at them. It never gets closer, and is never offended.</summary>
public class QuorController : Component
{
    private const float RoomItNeeds = 0.2f;
    private const float TopSpeed = 1f, BobPace = 0.5f, BobForce = 0.25f, Uprightness = 20f, Interest = 50f;

    /// <summary>A place at the player's left, seen from where they arrive.</summary>
    private static readonly Vector3 BesideThePlayer = new(-1.25f, 1f, 0.75f);

    private static readonly int SolidLayers = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger");

    [Authored] private Body rootRigidbody;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        // The player may already stand in a zone, for which no event will come now.
        if (TeleportManager.Instance.CurrentZone.Alive is { } zone) PlayerTeleported(zone, null);
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= PlayerTeleported;

    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        if (to == null) return;

        // In a small room it stays before the wall.
        var middle = to.Transform.ToWorldPoint(Vector3.Up * BesideThePlayer.y);
        var way = to.Transform.ToWorldPoint(BesideThePlayer) - middle;
        // At a scale of 1 the way is about 1.46 metres, so the ray reaches 1.66. A wall at 1 metre
        // leaves room for 0.8; one nearer than 0.2 leaves 0, which is the middle itself.
        float room = Physics.Raycast(middle, way.Normalized, out var hit, way.Length + RoomItNeeds, SolidLayers)
            ? MathF.Max(hit.Distance - RoomItNeeds, 0f)
            : way.Length;
        rootRigidbody.SetPose(middle + (way.Normalized * room), to.Transform.Rotation * Quaternion.Euler(0f, 130f, 0f));
        rootRigidbody.Halt();
    }

    protected override void OnFrame()
    {
        var velocity = rootRigidbody.Velocity + (Vector3.Up * (CommonCurves.Wave.Evaluate(Time.Now * BobPace) * BobForce * Time.Delta));
        rootRigidbody.Velocity = velocity.Length > TopSpeed ? velocity.Normalized * TopSpeed : velocity;

        var toPlayer = (Rig.Head.Transform.Position - Transform.Position).Normalized;
        // Each cross product is the axis that turns one direction towards the other. It shrinks to
        // zero as they line up, so the push fades near the goal.
        rootRigidbody.AngularVelocity += ((Vector3.Cross(Transform.Up, Vector3.Up) * Uprightness) + (Vector3.Cross(Transform.Forward, toPlayer) * Interest)) * Time.Delta;
    }
}

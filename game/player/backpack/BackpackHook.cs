using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A hook for the backpack. It hangs there whenever the player comes, and goes back onto it when it is let go nearby.</summary>
public class BackpackHook : Component
{
    private const float Reach = 0.35f, Room = 5f;

    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone.Backpack;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleported;
        Backpack.GrabbableItem.OnReleased += Backpack_OnReleased;
        if (TeleportManager.Instance.CurrentZone.Alive is { } here) Teleported(here, null); // the room wakes when the player has come
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleported;
        if (Backpack) Backpack.GrabbableItem.OnReleased -= Backpack_OnReleased;
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (Vector3.Distance(to.Position, Transform.Position) < Room) Backpack.Deploy(Transform.Position, Transform.Rotation, expectingToBeHeld: false);
    }

    private void Backpack_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (Backpack.IsDeployed && Vector3.Distance(item.Transform.Position, Transform.Position) < Reach)
            item.Rigidbody.SetPose(Transform.Position, Transform.Rotation);
    }
}

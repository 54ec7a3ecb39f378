using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What floats in a basin comes along when the player takes the basin to another place.</summary>
public class FloatingContentsMover : ContentsMover
{
    /// <summary>Time in which the hand comes to hold the basin still over there, so that nothing is left beside it.</summary>
    private const float Settling = 0.5f; // seconds

    [Authored] private GrabbableItem grabbable;
    [Authored] private BaseCollectionZone physicsItemZone;

    private float floatsAgain;

    private static bool IsOnTheWay =>
        TeleportManager.Instance is { IsTeleporting: true } || MultiSceneController.Instance is { IsChangingSceneOrLoadingGroup: true };

    protected override void OnEnabled() => TeleportManager.Instance?.OnWillTeleport += WillTeleport;

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnWillTeleport -= WillTeleport;
    }

    private void WillTeleport(TeleportZone to, TeleportZone from)
    {
        if (grabbable.IsCurrInHand) NestAll(physicsItemZone);
        floatsAgain = Time.Now + Settling;
    }

    // Time stands still until the new place is there.
    protected override void OnPhysicsStep()
    {
        if (contentsPhysicsItems.Count == 0) return;

        if (IsOnTheWay) floatsAgain = Time.Now + Settling;
        else if (Time.Now > floatsAgain) UnnestAll();
    }
}

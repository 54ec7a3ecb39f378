using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What lies in a thing that the hand holds, floats in it or lies on it, is a part of it on the way to another place, and in a saved game.</summary>
public class HeldContentsMover : ContentsMover
{
    /// <summary>Time in which the hand comes to hold the thing still over there, so that nothing is left beside it.</summary>
    private const float Settling = 0.5f; // seconds

    [Authored] private InteractionHandController hand;

    private PickupableItem carried;
    private Routine untilStill;

    protected override Transform Carrier => carried.Transform;

    private static bool IsOnTheWay =>
        TeleportManager.Instance is { IsTeleporting: true } or { IsBetweenGroups: true };

    /// <summary>In the hand, or between two groups of scenes, where it waits for the hand.</summary>
    private bool IsUnderHand => carried && (Held == carried || carried.SceneObject.Scene.BuildIndex < 0);

    private PickupableItem Held => hand.CurrGrabbedItem.Alive is { } held ? TeleportManager.GetCarriedItem(held) : null;

    protected override void OnStarted()
    {
        TeleportManager.Instance.OnWillTeleport += WillTeleport;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += WillLeave;
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += HasArrived;
        SaveStateManager.Instance.OnPreprocessSave += WillSave;
    }

    protected override void OnDestroyed()
    {
        TeleportManager.Instance?.OnWillTeleport -= WillTeleport;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= WillLeave;
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= HasArrived;
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
    }

    private void WillTeleport(TeleportZone to, TeleportZone from) => TakeUp();
    private void WillLeave(SceneGroupDefinition from, SceneGroupDefinition to) => TakeUp();
    private void HasArrived(SceneGroupDefinition from, SceneGroupDefinition to) => TakeUp(); // most things are made anew over there
    private void WillSave(ProposedSave save) => TakeUp();

    private void TakeUp()
    {
        if (Held is not { PhysicsItem: { } carrier } held) return;

        if (held != carried) UnnestAll();
        carried = held;
        foreach (var item in carrier.FindLoad()) TryNest(item);
        if (contentsPhysicsItems.Count > 0) StartOnce(ref untilStill, LayDownOnceStill());
    }

    private IEnumerator LayDownOnceStill()
    {
        for (float still = 0f; (still < Settling || !HasPointed) && IsUnderHand; still = IsOnTheWay ? 0f : still + Time.Delta) yield return null;
        yield return null; // the player who has let go takes note in the next frame, and may set it down elsewhere
        UnnestAll();
    }

    /// <summary>What a mouse player lets go of before that may be taken to where it is seen, with all that lies in it.</summary>
    private bool HasPointed => hand.Guide is null || !Rig.TryGet(out DesktopPlayer player) || player.HasPointed;
}

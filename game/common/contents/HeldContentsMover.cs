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
    private const float Thrown = 3f; // metres a second

    [Authored] private InteractionHandController hand;

    private PickupableItem carried;
    private Routine untilStill;
    private bool travels;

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

    private void WillTeleport(TeleportZone to, TeleportZone from) => Travel();
    private void WillLeave(SceneGroupDefinition from, SceneGroupDefinition to) => Travel();
    private void HasArrived(SceneGroupDefinition from, SceneGroupDefinition to) => Travel(); // most things are made anew over there
    private void WillSave(ProposedSave save) => TakeUp();

    private void Travel()
    {
        travels = Held is not null;
        TakeUp();
    }

    private void TakeUp()
    {
        if (Held is not { PhysicsItem: { } carrier } held) return;

        if (held != carried) UnnestAll();
        carried = held;
        foreach (var item in carrier.FindLoad()) TryNest(item);
        if (travels || contentsPhysicsItems.Count > 0) StartOnce(ref untilStill, LayDownOnceStill());
    }

    private IEnumerator LayDownOnceStill()
    {
        (Vector3 Position, Quaternion Rotation)? place = null;
        for (float still = 0f; still < Settling && IsUnderHand; still += Time.Delta)
        {
            yield return null;
            if (IsOnTheWay) still = 0f;
            else if (travels && IsUnderHand)
            {
                travels = false;
                place = Player?.FindPlaceToLeave(hand);
            }
        }
        if (place is var (position, rotation) && HasDropped)
        {
            carried.Rigidbody.SetPose(position, rotation);
            carried.Rigidbody.Velocity = carried.Rigidbody.AngularVelocity = Vector3.Zero;
        }
        UnnestAll();
    }

    private DesktopPlayer Player => hand.Guide is not null && Rig.TryGet(out DesktopPlayer player) ? player : null;

    /// <summary>Who lets go before having seen where they are means neither the ground at their feet nor the edge of what stands there.</summary>
    private bool HasDropped =>
        carried.Alive is { IsCurrInHand: false, Enabled: true, Falls: true, Rigidbody: { IsKinematic: false } body }
        && Player is { HasDropped: true }
        && !AttachItem.IsItemAttachedToParent(carried.WorldItem)
        && body.Velocity.Length < Thrown;
}

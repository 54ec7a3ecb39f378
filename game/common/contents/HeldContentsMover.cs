using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>What lies in a thing that the hand holds, floats in it or lies on it, comes along to another place and into the backpack, and is in a saved game with it.</summary>
public class HeldContentsMover : Component
{
    private const float DrawnOut = 0.5f; // seconds, until what only lay on it by chance has slid off

    [Authored] private InteractionHandController hand;

    private bool wasAtBackpack;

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

    /// <summary>A mouse leads things against the backpack, and past its rim.</summary>
    protected override void OnFrame()
    {
        bool isAtBackpack = DesktopPlayer.HasPaused && hand.CurrGrabbedItem is PickupableItem held && Time.Now > held.TimeOfLastGrab + DrawnOut;
        if (isAtBackpack && !wasAtBackpack) TakeUp();
        wasAtBackpack = isAtBackpack;
    }

    private void TakeUp()
    {
        if (hand.CurrGrabbedItem.Alive is { } held && TeleportManager.GetCarriedItem(held) is { } carried) HostedContentsMover.TakeUp(carried.WorldItem);
    }
}

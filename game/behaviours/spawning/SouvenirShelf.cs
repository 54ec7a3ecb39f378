using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Holds a souvenir of each thing that the player has achieved, and another one on their next visit if it was taken.</summary>
public class SouvenirShelf : Component
{
    public class ShelfItem
    {
        /// <summary>Never fills itself.</summary>
        public AttachPoint AttachPoint;
        public GoalData GoalToUnlock;
    }

    /// <summary>Who comes from here finds all souvenirs again.</summary>
    [Authored] private TeleportZoneData refillOnTeleportFromThisData;
    [Authored] private ShelfItem[] shelfItems = [];

    protected override void OnEnabled() => TeleportManager.Instance.OnTeleport += Teleported;
    protected override void OnStarted() => RefillItems();

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= Teleported;

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (from != null && from.TeleportZoneData == refillOnTeleportFromThisData) RefillItems();
    }

    private void RefillItems()
    {
        foreach (var item in shelfItems)
        {
            if (item.AttachPoint.InitialChildCount != 0 || item.AttachPoint.MinChildCount != 0)
                Log.Error("This SouvenirShelf item's attachpoint isn't set up properly! Need to set InitialChildCount and MinChildCount to 0", item.AttachPoint.SceneObject);
            else if (item.AttachPoint.FirstAttachedItem == null && GoalManager.Instance.IsGoalCompleted(item.GoalToUnlock))
                item.AttachPoint.ForceRefill(immediate: false, playAudio: true);
        }
    }
}

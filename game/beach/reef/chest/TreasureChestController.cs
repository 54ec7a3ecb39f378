using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A chest with a key for each hole, and a padlock that wants one number.</summary>
/// <remarks>Here: what keeps it shut, and what is in it. The padlock and the light that comes out stand beside it.</remarks>
public partial class TreasureChestController : PropertyItem
{
    [Authored] private GrabbableHinge lidHinge;

    /// <summary>Each in a cylinder that turns with its key.</summary>
    [Authored] private AttachPoint[] keyholes = [];
    [Authored] private BaseTemplateSpawner[] spawners = [];
    [Authored] private SceneObject homePointRoot, sparkle;
    [Authored] private PickupableItemCollectionZone pickupableZone;

    /// <summary>Whoever has reached it finds the padlock gone.</summary>
    [Authored] private GoalData autoUnlockGoalData;
    [Authored] private WorldItemData treasureChestWID;

    private readonly List<SceneObject> treasure = [];

    /// <summary>From then on, its treasure is the guest's.</summary>
    [SaveAndLoad] private bool hasBeenFullyOpened;

    protected override void FlexibleAwake()
    {
        foreach (var spawner in spawners)
        {
            var thing = spawner.LastSpawnedObject ?? spawner.SpawnObject();
            thing.Transform.SetParent(this.GetTransientSceneRoot());
            thing.SetActive(false);
            treasure.Add(thing);
        }
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (isPadlockOpen) padlockAnim.SceneObject.SetActive(false);
        if (hasBeenFullyOpened)
        {
            foreach (var thing in treasure) Destroy(thing);
            treasure.Clear();
        }
        CheckSolved();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        CheckSolved();
        foreach (var keyhole in keyholes)
        {
            keyhole.OnChildAttached += KeyEntered;
            keyhole.OnChildDetached += KeyLeft;
        }
        lidHinge.OnHingeActivated += LidOpened;
        pickupableZone.OnPropertyItemEntered += TreasureLies;
        pickupableZone.OnPropertyItemExited += TreasureLeft;
        ListenToPadlock();
        TeleportManager.Instance.OnTeleportFadeOutFinished += PlayerLeaves;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var keyhole in keyholes)
        {
            keyhole.OnChildAttached -= KeyEntered;
            keyhole.OnChildDetached -= KeyLeft;
        }
        lidHinge.OnHingeActivated -= LidOpened;
        pickupableZone.OnPropertyItemEntered -= TreasureLies;
        pickupableZone.OnPropertyItemExited -= TreasureLeft;
        IgnorePadlock();
        TeleportManager.Instance?.OnTeleportFadeOutFinished -= PlayerLeaves;
    }

    // ---- what keeps it shut ----
    private void CheckSolved()
    {
        bool isSolved = Array.TrueForAll(keyholes, static k => k.HasChildren) && isPadlockOpen;
        if (hasBeenFullyOpened || (autoUnlockGoalData != null && GoalManager.Instance.IsGoalCompleted(autoUnlockGoalData)))
        {
            if (padlockAnim.SceneObject.ActiveSelf) DisappearPadlock();
            isSolved = true;
        }
        lidHinge.SetIsRestricted(!isSolved);
    }

    /// <summary>For further latches that a chest may have.</summary>
    public void LatchActivated(GrabbableHinge latch) => CheckSolved();
    public void LatchDeactivated(GrabbableHinge latch) => CheckSolved();

    private void KeyEntered(AttachPoint keyhole, Attachment key)
    {
        CheckSolved();
        var cylinder = keyhole.Transform.Parent;
        cylinder.StopTweens();
        cylinder.LocalRotation = Quaternion.Identity;
        cylinder.TurnLocalTo(Quaternion.Euler(0f, 90f, 0f), 0.5f).Ease(Easing.QuadInOut);
    }

    private void KeyLeft(AttachPoint keyhole, Attachment key)
    {
        var cylinder = keyhole.Transform.Parent;
        cylinder.StopTweens();
        cylinder.LocalRotation = Quaternion.Identity;
        CheckSolved();
    }

    // ---- what is in it ----
    private void LidOpened(GrabbableHinge lid)
    {
        if (hasBeenFullyOpened || lid.IsBeingRestored) return;

        hasBeenFullyOpened = true;
        StateChanged();
        foreach (var thing in treasure)
            if (thing) thing.SetActive(true);
        homePointRoot.SetActive(true);
        DebugActivateLightChange();
    }

    /// <summary>What was left in it shines the next day, too.</summary>
    private void TreasureLies(PickupableItem item) => homePointRoot.SetActive(hasBeenFullyOpened);

    private void TreasureLeft(PickupableItem item)
    {
        if (pickupableZone.Count == 0) sparkle.SetActive(false);
    }

    /// <summary>As if somebody had opened it.</summary>
    public void DebugActivateCutscene() => WorldEventsManager.Instance.EventOccurredSingleItem(treasureChestWID, WorldEvents.ACTIVATED);
}

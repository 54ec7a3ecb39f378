/*
 * Refills the respawners under spawnerContainer as doors shut or open, and can hold the contents
 * still while the doors are shut. Hinge events drive it: the last door to shut leads through
 * RespawnAll to a short wait and then SetItemsLocked, while an opening door unlocks at once. Zone
 * events keep items parented to the container while they are inside and tell a respawner when its
 * item has left. Lock records each item's parent and place in lockedItems, which Unlock, Shift and
 * Zone_OnExited rely on.
 */
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using static QuillfenVR.LimitedIndirectGrabbableController;

namespace QuillfenVR;

/// <summary>A cupboard that is full again whenever its doors have been shut.</summary>
public class RespawningItemContainer : Component
{
    // Seconds: what the door has pushed comes to rest first.
    private const float TimeToSettle = 0.01f, TimeToShut = 0.2f;
    /// <summary>
    /// Added to the height on hiding and taken off for a save, so both ways must use the same
    /// value.
    /// </summary>
    private const float OutOfTheWay = 1000f;

    [Authored] private bool doRespawn = true;

    /// <summary>Nothing falls over behind shut doors.</summary>
    [Authored] private bool lockItemsInPlace;
    /// <summary>
    /// Paired by index with desiredLockingPositions, which needs an entry for every door or
    /// OnEnabled fails on the index.
    /// </summary>
    [Authored] private GrabbableHinge[] doorHinges = [];

    /// <summary>For each door the end at which it is shut.</summary>
    [Authored] private LockingPosition[] desiredLockingPositions = [];
    [Authored] private PickupableItemCollectionZone itemCollectionZone;

    /// <summary>Holds the respawners, and what is inside.</summary>
    [Authored] private SceneObject spawnerContainer;
    [Authored] private WorldItem doorWorldItem;
    /// <summary>
    /// When this is on, doorWorldItem must be set, as Report uses it unchecked.
    /// </summary>
    [Authored] private bool doOpenCloseGameEvents;
    [Authored] private bool spawnOnClose = true, spawnOnOpen;
    [Authored] private SoundClip doorClosedAmbience, doorOpenAmbience, doorOpeningAudio, doorClosingAudio;
    [Authored] private AudioSourceHelper ambientAudioSource, doorAudioSource;

    /// <summary>Puts what is inside far away instead of holding it still.</summary>
    [Authored] private bool doUnparenting;

    /// <summary>
    /// Place is local to Parent, so an item returns to the right spot even if the container has
    /// moved meanwhile.
    /// </summary>
    private readonly List<(PickupableItem Item, Transform Parent, Vector3 Place)> lockedItems = [];
    /// <summary>
    /// Kept in fields so that Invoke and CancelInvoke get the same delegate. A lambda written out
    /// again at the cancel would not equal the one that was scheduled.
    /// </summary>
    private readonly TimeManager.DelegateTimeComplete lockItems, hideAgain;
    private ItemRespawner[] itemRespawners = [];
    /// <summary>
    /// Doors open now, kept between 0 and the number of doors. With two doors, opening both gives
    /// 2, shutting one gives 1, and the closed ambience waits for 0.
    /// </summary>
    private int doorCount;
    private bool areItemsLocked, areItemsShown;

    public RespawningItemContainer() => (lockItems, hideAgain) = (() => SetItemsLocked(true), HideAgain);

    // ---- life ----
    protected override void OnCreated()
    {
        itemRespawners = spawnerContainer.AllBelow<ItemRespawner>(includeInactive: true);
        if (itemRespawners.Length == 0) Log.Error($"No ItemRespawners were found as children of {Name}'s spawnerContainer transform", this);
    }

    protected override void OnEnabled()
    {
        for (int i = 0; i < doorHinges.Length; i++)
        {
            if (desiredLockingPositions[i] == LockingPosition.Upper)
            {
                doorHinges[i].OnUpperLocked += Door_OnLocked;
                doorHinges[i].OnUpperUnlocked += Door_OnUnlocked;
            }
            else if (desiredLockingPositions[i] == LockingPosition.Lower)
            {
                doorHinges[i].OnLowerLocked += Door_OnLocked;
                doorHinges[i].OnLowerUnlocked += Door_OnUnlocked;
            }
        }
        itemCollectionZone.OnPropertyItemEntered += Zone_OnEntered;
        itemCollectionZone.OnPropertyItemExited += Zone_OnExited;
        if (ambientAudioSource != null && ambientAudioSource.Clip != null) ambientAudioSource.Play(); // it fell silent as its place fell asleep
    }

    protected override void OnStarted()
    {
        // Needed just for items that are moved away; those held in place are already where a save
        // expects them.
        if (doUnparenting) SaveStateManager.Instance?.OnPreprocessSave += ShowForSaving;
        // Respawners fill themselves in their own OnStarted, so with doors there is nothing left
        // but to lock.
        if (doorHinges.Length > 0)
        {
            LockItemsSoon();
            return;
        }
        if (spawnOnClose || spawnOnOpen) Log.Error("RespawningItemContainer was set to spawn on a hinge event, but no hinges were specified", this);
        RespawnAll();
    }

    protected override void OnDisabled()
    {
        // Removing a handler that was never added does nothing, so there is no need to ask which
        // end was chosen. Without this, enabling again would make each event arrive twice.
        foreach (var door in doorHinges)
        {
            door.OnUpperLocked -= Door_OnLocked;
            door.OnUpperUnlocked -= Door_OnUnlocked;
            door.OnLowerLocked -= Door_OnLocked;
            door.OnLowerUnlocked -= Door_OnUnlocked;
        }
        itemCollectionZone.OnPropertyItemEntered -= Zone_OnEntered;
        itemCollectionZone.OnPropertyItemExited -= Zone_OnExited;
    }

    protected override void OnDestroyed()
    {
        SaveStateManager.Instance?.OnPreprocessSave -= ShowForSaving;
        // The pending calls are held by TimeManager and would otherwise still run on a destroyed
        // container.
        TimeManager.CancelInvoke(lockItems);
        TimeManager.CancelInvoke(hideAgain);
    }

    // ---- what is inside ----
    public void RespawnAll()
    {
        // Each respawner decides for itself. If its item was taken and put back within 0.25 of the
        // respawner it stays, and if it now lies 0.3 away a new one comes.
        foreach (var respawner in itemRespawners) respawner.RespawnIfRequired();
    }

    private void Zone_OnEntered(PickupableItem item)
    {
        if (!item.Transform.IsBelow(spawnerContainer.Transform) && !HangsOnOther(item)) item.Transform.SetParent(spawnerContainer.Transform);
        if (areItemsLocked && !item.IsCurrInHand) Lock(item); // has only just appeared
    }

    private void Zone_OnExited(PickupableItem item)
    {
        // A locked item can't be taken, so the zone doesn't list it either.
        if (item == null || lockedItems.Exists(l => l.Item == item) || !item.Transform.IsBelow(spawnerContainer.Transform)) return;

        // An item that left without being grabbed would otherwise keep its respawner waiting, and
        // the place would stay empty.
        foreach (var respawner in itemRespawners)
            if (doRespawn && respawner.LastItemSpawned == item) respawner.LastItemRemovedFromContainer();
        // An exit while the container is inactive or scenes are changing doesn't alter the parent,
        // nor does one by an attached item, which stays with what it hangs on.
        if (SceneObject.ActiveInHierarchy
            && !HangsOnOther(item)
            && !(MultiSceneController.Instance && MultiSceneController.Instance.IsChangingSceneOrLoadingGroup))
        {
            item.Transform.SetParent(this.GetTransientSceneRoot());
        }
    }

    /// <summary>A lid comes and goes with its pot.</summary>
    private static bool HangsOnOther(PickupableItem item) => AttachItem.IsItemAttachedToParent(item.WorldItem);

    // ---- doors ----
    private void Door_OnUnlocked(GrabbableHinge door)
    {
        doorCount = Math.Min(doorCount + 1, doorHinges.Length);
        // A second door finds the open ambience already set and doesn't start it over.
        if (ambientAudioSource != null && ambientAudioSource.Clip != doorOpenAmbience) Play(ambientAudioSource, doorOpenAmbience);
        Play(doorAudioSource, doorOpeningAudio);
        if (spawnOnOpen && doRespawn) RespawnAll();
        SetItemsLocked(false);
        Report(WorldEvents.OPENED);
    }

    private void Door_OnLocked(GrabbableHinge door, bool isInitial)
    {
        doorCount = Math.Max(doorCount - 1, 0);
        if (doorCount == 0) Play(ambientAudioSource, doorClosedAmbience);
        Play(doorAudioSource, doorClosingAudio);
        // Any shutting door tries this, and the check inside lets it through once all are shut.
        // With spawnOnClose off, shutting a door doesn't lock the items either.
        if (spawnOnClose) RefreshSpawnsAndLockItemsIfAllDoorsClosed();
        Report(WorldEvents.CLOSED);
    }

    private static void Play(AudioSourceHelper source, SoundClip clip)
    {
        if (source != null && clip != null) source.Play(clip);
    }

    private void Report(string verb)
    {
        if (doOpenCloseGameEvents) doorWorldItem.Report(verb);
    }

    public void RefreshSpawnsAndLockItemsIfAllDoorsClosed()
    {
        // A soft lock counts as shut. A door with neither Upper nor Lower as its position never
        // holds this up.
        for (int i = 0; i < doorHinges.Length; i++)
        {
            var door = doorHinges[i];
            if (desiredLockingPositions[i] == LockingPosition.Upper && !door.IsUpperLocked && !door.IsUpperSoftLocked) return;
            if (desiredLockingPositions[i] == LockingPosition.Lower && !door.IsLowerLocked && !door.IsLowerSoftLocked) return;
        }
        // Refilling comes before locking because respawners measure how far their item is, and a
        // locked one may be 1000 up.
        if (doRespawn) RespawnAll();
        LockItemsSoon();
    }

    public void AllowOpening()
    {
        foreach (var door in doorHinges) door.Grabbable.Enabled = true;
        RefreshSpawnsAndLockItemsIfAllDoorsClosed();
    }

    public void ForceAllDoorsClosed()
    {
        foreach (var door in doorHinges) door.TweenToNormalizedAxisValue(0f, TimeToShut, easeCurve: CommonCurves.Acceleration);
    }

    // ---- still behind shut doors ----
    private void LockItemsSoon()
    {
        if (lockItemsInPlace) TimeManager.Invoke(lockItems, TimeToSettle);
    }

    private void SetItemsLocked(bool isLocked)
    {
        if (!lockItemsInPlace) return;

        // This must precede the comparison below. If a door opens within the 0.01 seconds,
        // areItemsLocked is still false, the method returns there, and the pending call would lock
        // the items behind an open door.
        TimeManager.CancelInvoke(lockItems); // a door may open again at once
        if (isLocked == areItemsLocked) return;

        areItemsLocked = isLocked;
        // Locking disables and may move items, which can change the zone's list, so the loop runs
        // over a copy.
        if (!isLocked) Unlock();
        else foreach (var item in itemCollectionZone.CollectionList.ToArray()) Lock(item);
    }

    private void Lock(PickupableItem item)
    {
        // A lid travels with its pot; moved on its own it would be torn off and lifted separately.
        if (doUnparenting && HangsOnOther(item)) return;

        // Recorded before the parent changes, and before the move makes the zone report an exit,
        // which Zone_OnExited ignores for listed items.
        lockedItems.Add((item, item.Transform.Parent, item.Transform.LocalPosition));
        Hold(item, true);
        if (!doUnparenting) return;

        item.Transform.SetParent(this.GetTransientSceneRoot());
        item.Transform.Position += Vector3.Up * OutOfTheWay;
    }

    /// <summary>A saved game has things where they belong.</summary>
    private void ShowForSaving(ProposedSave save)
    {
        // A second save before HideAgain has run must not shift again, or the items would end 1000
        // too low.
        if (lockedItems.Count == 0 || areItemsShown) return;

        areItemsShown = true;
        Shift(-OutOfTheWay);
        TimeManager.Invoke(hideAgain, TimeToSettle);
    }

    private void HideAgain()
    {
        areItemsShown = false;
        Shift(OutOfTheWay);
    }

    private void Shift(float up)
    {
        foreach (var (item, _, _) in lockedItems)
            if (item != null) item.Transform.Position += Vector3.Up * up;
    }

    private void Unlock()
    {
        // Left true, this would make the next ShowForSaving return early and the items would be
        // saved high up.
        areItemsShown = false;
        TimeManager.CancelInvoke(hideAgain);
        foreach (var (item, parent, place) in lockedItems)
        {
            if (item == null) continue;

            // Parent first, since the place is local to it. Setting the recorded place also undoes
            // the lift, whether or not the items were shown for a save just then.
            item.Transform.SetParent(parent);
            item.Transform.LocalPosition = place;
            Hold(item, false);
            if (item.Rigidbody != null) item.Rigidbody.Halt();
        }
        lockedItems.Clear();
    }

    private static void Hold(PickupableItem item, bool isHeld)
    {
        if (item.Rigidbody != null) item.Rigidbody.IsKinematic = isHeld;
        else if (isHeld) Log.Info($"{item.Name} doesn't have a Rigidbody", item);
        // Disabled along with the body being held, so that it can't be grabbed while locked; an
        // item without a body is still disabled.
        item.Enabled = !isHeld;
    }
}

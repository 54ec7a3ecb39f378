/*
 * Changes the counter's set by sliding a tray down, swapping what lies on it, and sliding it up.
 * SetTargetIndex starts AnimateToTargetIndexAsync, which has CaptureStash gather the loose items,
 * SetCurrentIndexAndRefill exchange the sets at the bottom, and Settle release everything at the
 * top. Meanwhile ManualFixedUpdate keeps the riders in their places on the tray. Items of sets
 * that are not laid out wait inactive in stashedItems, and a CurrentIndex below zero means that no
 * set is laid out. A change that ends early puts its items aside, so that the next one can start
 * from there.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

// How one set goes and another comes.
public abstract partial class LooseContentsSwitcher
{
    private const float BottomPause = 0.1f, SoundFade = 0.1f, TimeToNotice = 0.03f;
    private const float JustAbove = 0.01f; // metres

    /// <summary>How long each way takes, down and up.</summary>
    [Authored] private float transitionDuration = 0.25f;
    [Authored] private Transform slideTransform;
    [Authored] private Body slideRigidbody;
    [Authored] private Renderer[] renderersActiveWhenSliding = [], renderersActiveWhenNotSliding = [];
    [Authored] private float slideDownAmount = 0.3f;
    [Authored] private AudioSourceHelper zoneSlideSound;
    [Authored] private SoundClip bottomSlideSound;

    /// <summary>What guests had put there comes back from half as deep as the tray.</summary>
    [Authored] private bool isOffsettingLooseContents = true;

    private readonly List<Rider> riders = [];
    private Vector3 originalSlidePosition;
    /// <summary>
    /// The target may change while a change runs; handled counts items for IsFrameFull.
    /// </summary>
    private int targetIndex = -1, handled;
    private Routine changingIndexRoutine;

    /// <summary>What each set has waiting, or on the way.</summary>
    private List<PickupableItem>[] stashedItems;

    /// <summary>Behind a shut door.</summary>
    private PickupableItem[] itemsHidden;

    /// <summary>Something that goes with the tray, and its place there.</summary>
    private readonly record struct Rider(Body Body, Vector3 Position, Quaternion Rotation);

    public void SetTargetIndex(int index, bool force, bool mute)
    {
        // Noted even if no change can start now: a running one reads it at the bottom and compares
        // it again at its end.
        targetIndex = index;
        OnContentsIndexSelected(index);
        if (IsActive && CanChangeIndex && (force || index != CurrentIndex)) changingIndexRoutine = Start(AnimateToTargetIndexAsync(mute));
    }

    /// <summary>A saved game has nothing that is on the way down or up. Whoever plays on sees the tray set off anew.</summary>
    private void WillSave(ProposedSave save)
    {
        if (CanChangeIndex) return;

        // The old routine has to end before a new one starts, because both work on the same riders
        // and stashes.
        Stop(changingIndexRoutine);
        SetTargetIndex(targetIndex, force: true, mute: false); // also to restock the same set
    }

    // ---- doors ----
    protected abstract bool ShouldDoorsAnimateWhenSwitchingMode { get; }
    protected abstract IEnumerator CloseDoorsAsync();
    protected abstract IEnumerator OpenDoorsAsync();

    public void HideCurrentContents()
    {
        // The list doubles as the sign that things are hidden. A second call must not replace it,
        // or items that have left the zone since would not be shown again.
        if (itemsHidden is not null) return;

        itemsHidden = [.. stashZone.CollectionList];
        foreach (var item in itemsHidden)
        {
            // What is attached goes with the item that carries it.
            if (!item || AttachItem.IsItemAttachedToParent(item.WorldItem)) continue;

            Hide(item);
            item.Transform.SetParent(slideTransform);
        }
    }

    public void ShowCurrentContents()
    {
        var hidden = itemsHidden ?? [];
        itemsHidden = null;
        foreach (var item in hidden)
            if (item) item.SceneObject.SetActive(true);
    }

    /// <summary>A saved game has it, too, with its set.</summary>
    private void Hide(PickupableItem item)
    {
        // An item in no stash counts as the current set's. The name of the set's root is what
        // FindSaved looks for after loading.
        int set = Array.FindIndex(stashedItems, s => s.Contains(item));
        item.WorldItem.PutAside(groupRoots.ElementAtOrDefault(set < 0 ? CurrentIndex : set)?.Name);
    }

    // ---- the change ----
    private IEnumerator AnimateToTargetIndexAsync(bool mute)
    {
        UpdateManager.RegisterManualFixedUpdate(this);
        bool isTurning = false;
        try
        {
            // Remembered now, because ShowCurrentContents clears the list that tells it.
            bool wasHidden = itemsHidden is not null;
            ShowCurrentContents();
            yield return Wait.Seconds(TimeToNotice); // the zone, what wakes with it or is shown again; time stands still while a place wakes
            CaptureStash();
            isTurning = true;
            ShowSliding(isSliding: true);
            yield return Slide(from: 0f, to: slideDownAmount, mute);

            if (!mute && bottomSlideSound != null) AudioManager.Instance?.Play(bottomSlideSound, slideTransform.Position, 0.5f);
            bool doDoorsAnimate = ShouldDoorsAnimateWhenSwitchingMode;
            if (doDoorsAnimate) yield return CloseDoorsAsync();

            float began = Time.Now;
            // The target is read only here, so a choice made on the way down still counts. One
            // made later is met by the check after the finally block.
            yield return SetCurrentIndexAndRefill(targetIndex);

            // The refill counts towards the pause: after 0.04 seconds of work 0.06 remain, and
            // after 0.2 there is no wait.
            float rest = began + BottomPause - Time.Now;
            if (rest > 0f) yield return Wait.Seconds(rest);
            if (doDoorsAnimate) yield return OpenDoorsAsync();

            yield return Slide(from: slideDownAmount, to: 0f, mute);

            Settle();
            yield return null;

            foreach (var item in stashZone.CollectionList)
                if (item.PhysicsItem.HasRigidbody) Calm(item.PhysicsItem.PrimaryRigidbody);
            if ((wasHidden || itemsHidden is not null) && !ShouldDoorsAnimateWhenSwitchingMode) // unless a guest has opened the door meanwhile
            {
                // Hiding does nothing while a list exists, so the old one is cleared first. The
                // frame between lets the zone take note before the new list is drawn from it.
                ShowCurrentContents(); // the door may have shut on an empty tray
                yield return null;

                HideCurrentContents();
            }
            isTurning = false;
        }
        finally
        {
            // Covers an end before the swap, with the old set still current. If the refill itself
            // broke off, it has already set CurrentIndex to -1 and this is skipped.
            if (isTurning && CurrentIndex >= 0 && CurrentIndex != targetIndex) PutAside(CurrentIndex);
            Settle(); // the guest may have left
            UpdateManager.UnRegisterManualFixedUpdate(this);
            changingIndexRoutine = null;
        }
        if (targetIndex != CurrentIndex) SetTargetIndex(targetIndex, force: false, mute: false);
    }

    private IEnumerator Slide(float from, float to, bool mute)
    {
        if (!mute && zoneSlideSound != null)
        {
            zoneSlideSound.StopVolumeCurve();
            zoneSlideSound.VolumeScale = 1f;
            zoneSlideSound.Play();
        }
        // The time is added before it is used, so the last pass evaluates the curve at exactly 1.
        // A duration of zero goes straight to the end depth.
        for (float t = 0f; t <= transitionDuration;)
        {
            t += Time.Delta;
            float way = transitionDuration > 0f ? CommonCurves.Ease.Evaluate(Maths.Clamp01(t / transitionDuration)) : 1f;
            SetDepth(Maths.Lerp(from, to, way));
            yield return null;
        }
        if (!mute && zoneSlideSound != null) zoneSlideSound.FadeOutAndStop(SoundFade);
    }

    /// <summary>
    /// Positive below the resting place: 0.3 when the tray is 0.3 metres down.
    /// </summary>
    private float Depth => originalSlidePosition.y - slideTransform.LocalPosition.y;
    private void SetDepth(float metres) => slideTransform.LocalPosition = originalSlidePosition - (Vector3.Up * metres);

    private void ShowSliding(bool isSliding)
    {
        foreach (var renderer in renderersActiveWhenSliding) renderer.Enabled = isSliding;
        foreach (var renderer in renderersActiveWhenNotSliding) renderer.Enabled = !isSliding;
    }

    /// <summary>The tray is up again, and everything on it can be taken.</summary>
    private void Settle()
    {
        SetDepth(0f);
        ShowSliding(isSliding: false);
        // Comes after the tray is set to the top and before the riders are cleared, so that they
        // get their final places.
        ManualFixedUpdate();
        foreach (var rider in riders) Calm(rider.Body);
        ClearRiders();
        if (CurrentIndex < 0) return;

        foreach (var item in stashedItems[CurrentIndex])
            if (item) Release(item);
        // Once laid out, a set's items are no longer stashed; the next change collects them from
        // the zone again.
        stashedItems[CurrentIndex].Clear();
    }

    private void Release(PickupableItem item)
    {
        item.Enabled = true;
        item.WorldItem.PutIntoWorld();
        if (item.PhysicsItem.HasRigidbody) Calm(item.PhysicsItem.PrimaryRigidbody);
    }

    private static void Calm(Body body)
    {
        if (body) body.Sleep();
    }

    // ---- what rides on the tray ----
    private void CaptureStash()
    {
        if (targetIndex < 0) return;

        if (CurrentIndex < 0) FindSaved();
        // Before the first set there is only what a saved game has put back: its own things.
        var stash = stashedItems[CurrentIndex < 0 ? targetIndex : CurrentIndex];
        // With a set laid out, the whole list goes and is filled from the zone. Before the first
        // set only destroyed items go, so that what FindSaved has just added stays.
        stash.RemoveAll(item => !item || CurrentIndex >= 0);
        foreach (var item in stashZone.CollectionList)
            if (!AttachItem.IsItemAttachedToParent(item.WorldItem) && !stash.Contains(item)) stash.Add(item);
        // Goes through the stashes of all sets, but only active items ride; the others are already
        // waiting.
        foreach (var item in stashedItems.SelectMany(static s => s))
        {
            if (!item) continue;

            item.Enabled = false;
            if (item.PhysicsItem.HasRigidbody) item.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
            if (item.SceneObject.ActiveSelf) Carry(item.PhysicsItem);
            // The items are not children of the tray while it moves: ManualFixedUpdate places
            // them.
            item.Transform.SetParent(this.GetTransientSceneRoot());
        }
    }

    /// <summary>What waited with its set when the game was saved does so again.</summary>
    private void FindSaved()
    {
        // Inactive ones are included, since items put aside are inactive.
        foreach (var item in SceneObject.Scene.Roots.SelectMany(static r => r.AllBelow<PickupableItem>(includeInactive: true)))
        {
            int set = Array.FindIndex(groupRoots, r => r.Name == item.WorldItem.SetPutAside);
            if (set >= 0 && !stashedItems[set].Contains(item)) stashedItems[set].Add(item);
        }
    }

    private void Carry(PhysicsItem item)
    {
        if (!item.HasRigidbody) return;

        // Place and turn are kept relative to the tray, so they hold at any depth.
        riders.Add(new(item.PrimaryRigidbody, slideTransform.ToLocalPoint(item.Transform.Position), slideTransform.Rotation.Inverse * item.Transform.Rotation));
        SetMayAttach(item.PrimaryRigidbody, false);
    }

    private void ClearRiders()
    {
        foreach (var rider in riders) SetMayAttach(rider.Body, true);
        riders.Clear();
    }

    /// <summary>What comes up side by side would stick together.</summary>
    private static void SetMayAttach(Body body, bool may)
    {
        if (body && body.Get<AttachItem>() is { } item) item.AttachesByItself = may;
    }

    public void ManualFixedUpdate()
    {
        if (slideRigidbody != null) slideRigidbody.MoveTo(slideTransform.Position);
        // Runs backwards, so that removing a destroyed rider does not skip another.
        for (int i = riders.Count - 1; i >= 0; i--)
        {
            var rider = riders[i];
            if (rider.Body) rider.Body.SetPose(slideTransform.ToWorldPoint(rider.Position), slideTransform.Rotation * rider.Rotation);
            else riders.RemoveAt(i);
        }
    }

    private void StashZone_OnItemExited(PickupableItem item)
    {
        // Items that leave the zone because the tray moves or hides them are in one of these lists
        // and stay as they are. Others go to the scene root, so that they no longer belong to the
        // tray.
        bool isOurs = (CurrentIndex >= 0 && stashedItems[CurrentIndex].Contains(item)) || (itemsHidden is not null && Array.IndexOf(itemsHidden, item) >= 0);
        if (!isOurs
            && item
            && item.SceneObject.ActiveInHierarchy
            && !AttachItem.IsItemAttachedToParent(item.WorldItem)
            && MultiSceneController.Instance)
        {
            item.Transform.SetParent(this.GetTransientSceneRoot());
        }
    }

    // ---- at the bottom ----
    private IEnumerator SetCurrentIndexAndRefill(int index)
    {
        // The riders of the way down are done with; those of the way up are added below.
        ClearRiders();
        handled = 0;
        if (index < 0) yield break;

        bool isComplete = false;
        SetHomesWait(true);
        try
        {
            foreach (var stash in stashedItems)
                foreach (var item in stash)
                    if (Stash(item) && IsFrameFull()) yield return null;
            // A copy, from which PutBack takes what it has placed. The stash itself keeps them, so
            // that Settle can release them.
            var waiting = stashedItems[index].FindAll(static item => item);
            for (int i = 0; i < indexToggles.Length; i++) indexToggles[i].SetActive(i == index);
            for (int i = 0; i < groupRoots.Length; i++) groupRoots[i].SetActive(i == index);
            // Making waits until all spawners have had their old items back. Otherwise an item
            // still due at one place could make another look taken.
            var missing = new List<BaseTemplateSpawner>();
            foreach (var spawner in spawnersPerGroup[index])
            {
                if (!PutBack(spawner, waiting)) missing.Add(spawner);
                else if (IsFrameFull()) yield return null;
            }
            foreach (var spawner in missing)
            {
                if (IsTaken(spawner.Transform.Position, waiting)) continue;

                Make(spawner);
                if (IsFrameFull()) yield return null;
            }
            foreach (var item in waiting)
            {
                if (!item) continue;

                item.Transform.Position += Vector3.Down * (isOffsettingLooseContents ? slideDownAmount / 2f : slideDownAmount);
                item.SceneObject.SetActive(true);
                Carry(item.PhysicsItem);
            }
            // Set only when the set is complete; a refill that breaks off leaves -1 through
            // PutAside.
            CurrentIndex = index;
            isComplete = true;
        }
        finally
        {
            SetHomesWait(false);
            if (!isComplete) PutAside(index);
        }
    }

    /// <summary>It waits where it stood before the tray went down.</summary>
    private bool Stash(PickupableItem item)
    {
        // What is inactive has been stashed before, and raising it again would shift its place.
        if (!item || !item.SceneObject.ActiveSelf) return false;

        // With the tray 0.3 down, an item at height 0.7 is kept at 1.0.
        item.Transform.Position += Vector3.Up * Depth;
        Hide(item);
        return true;
    }

    /// <summary>Takes up what lay there before, if it is still there. A guest may have put another of the kind beside it.</summary>
    private bool PutBack(BaseTemplateSpawner spawner, List<PickupableItem> waiting)
    {
        // The spawner is down with the tray while waiting items are kept at their upper height, so
        // the depth is added before comparing.
        var place = spawner.Transform.Position + (Vector3.Up * Depth);
        var item = waiting.Where(i => i && i.Name == spawner.Template.Name).MinBy(i => Vector3.Distance(i.Transform.Position, place));
        if (item == null) return false;

        waiting.Remove(item);
        item.Transform.SetPose(spawner.Transform.Position, spawner.Transform.Rotation);
        item.SceneObject.SetActive(true);
        // Follows SetPose, because Carry records where the item is at that moment.
        Carry(item.PhysicsItem);
        return true;
    }

    private void Make(BaseTemplateSpawner spawner)
    {
        if (spawner.SpawnObject() is { } made && made.Get<PhysicsItem>() is { } thing) Carry(thing);
        ItemRetrievalManager.Instance?.NoteRenewal(spawner.Template);
    }

    /// <summary>By what a guest has made there or put there: a new slice would stick to their sandwich, and pull it off the tray.</summary>
    private bool IsTaken(Vector3 place, List<PickupableItem> waiting)
    {
        // A spawner at height 0.7 on the lowered tray gives 1.01, a centimetre above where its
        // item would stand when up.
        var above = place + (Vector3.Up * (slideDownAmount + JustAbove));
        return waiting.Exists(i => i && i.PhysicsItem.LocalBounds.Contains(i.Transform.ToLocalPoint(above)));
    }

    /// <summary>Whoever leaves in the middle finds the set laid out anew.</summary>
    private void PutAside(int index)
    {
        // Brings the riders level with the tray first, because Stash then adds the tray's depth to
        // their height.
        ManualFixedUpdate();
        // Newly made items are known only as riders, so they have to join the set's stash to be
        // hidden with it.
        foreach (var rider in riders)
            if (rider.Body && rider.Body.Get<PickupableItem>() is { } item && !stashedItems[index].Contains(item)) stashedItems[index].Add(item);
        foreach (var stash in stashedItems)
            foreach (var item in stash) Stash(item);
        ClearRiders();
        // The next change then starts as if before the first set, and looks for items put aside.
        CurrentIndex = -1;
    }

    private void SetHomesWait(bool wait)
    {
        foreach (var home in homePoints)
            if (home) home.BypassAutoChecks = wait;
    }

    /// <summary>
    /// With 3 per frame it is true for the first, fourth and seventh item. Zero or less never asks
    /// for a pause.
    /// </summary>
    private bool IsFrameFull() => spawnsPerFrame > 0 && handled++ % spawnsPerFrame == 0;
}

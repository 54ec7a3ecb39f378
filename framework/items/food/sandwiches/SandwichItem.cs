/*
 * Keeps slices together as one item until a single one is left. A slice or sandwich that sticks to
 * an outer face is listed at once by AddSlices, and a routine rebuilds the piles a frame later. A
 * change on the piles themselves goes the other way: RefreshSliceArraysAndContents rereads the
 * list from them. That list is what naming, piling and conditions work from. FlexibleAwake has to
 * run before OnEnabled, which subscribes to the points created there.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Slices that stick together. They hang on two piles, one down and one up from the sandwich's middle.</summary>
/// <remarks>
/// More slices, sauce and whole sandwiches stick to its outer faces and join the piles a frame later. What lies outside comes
/// off again; what is left when one slice remains is that slice. Here: life, and what comes and goes. Beside it stand Piling,
/// Naming and Conditions.
/// </remarks>
[Needs(typeof(AttachItem))]
[Needs(typeof(ContentsItem))]
[Needs(typeof(EdibleItem))]
public partial class SandwichItem : PropertyItem
{
    [Authored] private AttachItem attachItem;
    [Authored] private EdibleItem edibleItem;
    [Authored] private ContentsItem contentsItem;

    // They lead up and down.
    [Authored] private AttachPoint topContentStack, bottomContentStack;

    private AttachPoint topFaceAttachPoint, bottomFaceAttachPoint;
    private SandwichSplatReceiver topSplatReceiver, bottomSplatReceiver;

    /// <summary>The lowest first.</summary>
    private readonly List<SandwichSliceItem> slices = [];
    private Routine waitToRebuildCoroutine;
    /// <summary>
    /// Stays set when the sandwich is disabled before the routine has run, so that OnEnabled can
    /// start it again.
    /// </summary>
    private bool needsRebuild;

    public int NumSlices => slices.Count;
    public SandwichSliceItem TopSlice => slices.Count > 0 ? slices[^1] : null;
    public SandwichSliceItem BottomSlice => slices.Count > 0 ? slices[0] : null;
    public AttachPoint TopContentStack => topContentStack;
    public AttachPoint BottomContentStack => bottomContentStack;
    public AttachPoint TopFaceAttachPoint => topFaceAttachPoint;
    public AttachPoint BottomFaceAttachPoint => bottomFaceAttachPoint;

    /// <summary>
    /// A copy, so a receiving sandwich can go through it while this one's own list shrinks.
    /// </summary>
    public SandwichSliceItem[] GetAllSlices() => [.. slices];

    // ---- life ----
    protected override void FlexibleAwake()
    {
        var manager = SandwichManager.Instance;
        topFaceAttachPoint = manager.CreateFaceAttachPoint(Transform, 0f, SandwichFaceOrientation.Top, 0f);
        bottomFaceAttachPoint = manager.CreateFaceAttachPoint(Transform, 0f, SandwichFaceOrientation.Bottom, 0f);
        topSplatReceiver = manager.CreateSplatReceiver(SandwichFaceOrientation.Top, topFaceAttachPoint, topContentStack);
        bottomSplatReceiver = manager.CreateSplatReceiver(SandwichFaceOrientation.Bottom, bottomFaceAttachPoint, bottomContentStack);
        manager.CreateStackPrecisionInteractable(topContentStack);
        manager.CreateStackPrecisionInteractable(bottomContentStack);
    }

    /// <summary>
    /// What is subscribed here is taken back in OnDisabled; a handler left out there would run
    /// twice after the next enabling.
    /// </summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GlobalPropertyItemStateListener.Instance?.RegisterItem(this);
        topFaceAttachPoint.OnChildAttached += FaceAttachPoint_OnChildAttached;
        bottomFaceAttachPoint.OnChildAttached += FaceAttachPoint_OnChildAttached;
        topContentStack.OnChildAttached += ContentStack_OnChildAttached;
        bottomContentStack.OnChildAttached += ContentStack_OnChildAttached;
        topContentStack.OnChildDetached += ContentStack_OnChildDetached;
        bottomContentStack.OnChildDetached += ContentStack_OnChildDetached;
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        edibleItem.OnBiteTaken += Edible_OnBiteTaken;
        if (needsRebuild) RebuildSoon();
    }

    protected override void OnStarted() => ApplyContentsAffix();

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GlobalPropertyItemStateListener.Instance?.DeregisterItem(this);
        Stop(waitToRebuildCoroutine);
        topFaceAttachPoint.OnChildAttached -= FaceAttachPoint_OnChildAttached;
        bottomFaceAttachPoint.OnChildAttached -= FaceAttachPoint_OnChildAttached;
        topContentStack.OnChildAttached -= ContentStack_OnChildAttached;
        bottomContentStack.OnChildAttached -= ContentStack_OnChildAttached;
        topContentStack.OnChildDetached -= ContentStack_OnChildDetached;
        bottomContentStack.OnChildDetached -= ContentStack_OnChildDetached;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        edibleItem.OnBiteTaken -= Edible_OnBiteTaken;
    }

    /// <summary>The piles are back, but the outer faces don't know yet where they belong.</summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        RebuildSoon();
    }

    // ---- something sticks to a face: it joins the pile ----
    private void FaceAttachPoint_OnChildAttached(AttachPoint face, Attachment attachment)
    {
        var child = attachment.ChildItem.WorldItem;
        // The other sandwich needs no clearing up here: as its slices leave its piles, its own
        // detach handler rereads them and destroys it when none is left.
        if (child.GetPropertyItem<SandwichSliceItem>() is { } slice) AddSlices([slice], face.Transform.Forward);
        else if (child.GetPropertyItem<SandwichItem>() is { } sandwich) AddSlices(sandwich.GetAllSlices(), face.Transform.Forward);
        RebuildSoon();
    }

    /// <summary>Once for all that sticks to it in this frame; a sandwich that sleeps does it when it wakes.</summary>
    private void RebuildSoon()
    {
        Stop(waitToRebuildCoroutine);
        needsRebuild = true;
        if (IsActive) waitToRebuildCoroutine = Start(WaitToRebuildAsync());
    }

    private IEnumerator WaitToRebuildAsync()
    {
        yield return null;

        // Cleared before Rebuild, so that a request raised during it isn't lost.
        needsRebuild = false;
        Rebuild(RebuildAnchorMode.Middle);
    }

    // ---- slices come and go ----
    private void ContentStack_OnChildAttached(AttachPoint stack, Attachment attachment)
    {
        var child = attachment.ChildItem.WorldItem;
        // Done before the isRebuilding check, because a slice that changes piles in a rebuild is
        // detached and attached again, and its handlers must go and return with it.
        if (child.GetPropertyItem<MeltableItem>() is { } meltable) meltable.OnMeltComplete += Slice_OnMeltComplete;
        if (child.GetPropertyItem<CookableItem>() is { } cookable)
        {
            cookable.OnCooked += Slice_OnCookedOrBurned;
            cookable.OnBurned += Slice_OnCookedOrBurned;
        }
        if (isRebuilding) return;

        RefreshSliceArraysAndContents();
        stack.ForceRealignChildren();
        stack.RefreshChildrenGrabbabilities();
    }

    private void ContentStack_OnChildDetached(AttachPoint stack, Attachment attachment)
    {
        var child = attachment.ChildItem.WorldItem;
        if (child.GetPropertyItem<MeltableItem>() is { } meltable) meltable.OnMeltComplete -= Slice_OnMeltComplete;
        if (child.GetPropertyItem<CookableItem>() is { } cookable)
        {
            cookable.OnCooked -= Slice_OnCookedOrBurned;
            cookable.OnBurned -= Slice_OnCookedOrBurned;
        }
        // A doomed sandwich may still lose children, and must neither start a rebuild nor dissolve
        // a second time.
        if (isRebuilding || SceneObject.IsDoomed) return;

        RefreshSliceArraysAndContents();
        // When one of two slices is pulled off, the other is detached here; the handler then runs
        // again with none left, and LeaveOnly receives that last slice.
        if (slices.Count > 1) RebuildSoon();
        else if (slices.Count == 1) slices[0].AttachItem.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false); // leads here again
        else LeaveOnly(attachment.ChildItem);
    }

    /// <summary>
    /// Dissolves the sandwich in favour of its last slice. The hand is released first and
    /// remembered, since it grabs that slice once the sandwich is given up.
    /// </summary>
    private void LeaveOnly(AttachItem lastSlice)
    {
        var hand = LetGo(attachItem);
        Stop(waitToRebuildCoroutine);
        // Things on a face were waiting for the rebuild just stopped; left attached, they would
        // hang on a destroyed object.
        foreach (var face in (AttachPoint[])[topFaceAttachPoint, bottomFaceAttachPoint]) face.ForceDetachChildren(playEffects: false); // they came too late
        attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        Destroy(SceneObject);
        if (hand != null) hand.ReGrabGrabbable(lastSlice.GrabbableItem);
    }

    /// <summary>
    /// Rereads the list from the piles after a change outside Rebuild. The contents are refilled
    /// along with it, so that both name the same items.
    /// </summary>
    private void RefreshSliceArraysAndContents()
    {
        slices.Clear();
        contentsItem.ClearChildren();
        // Index 0 is next to the middle, so the lower pile is read from its end: with 1, 0 below
        // and 2, 3, 4 above, the list runs from 0 to 4.
        for (int i = bottomContentStack.NumChildren - 1; i >= 0; i--) List(bottomContentStack.GetAttachedItem(i));
        for (int i = 0; i < topContentStack.NumChildren; i++) List(topContentStack.GetAttachedItem(i));
        ApplyContentsAffix();
        StateChanged();

        void List(AttachItem item)
        {
            if (item.WorldItem.GetPropertyItem<SandwichSliceItem>() is not { } slice) return;

            slices.Add(slice);
            contentsItem.AddChild(item.WorldItem);
        }
    }

    private void Slice_OnCookedOrBurned(CookableItem cookable) => ApplyContentsAffix();

    /// <summary>What melts away leaves a splat of itself, as large and as bitten as its neighbours.</summary>
    private void Slice_OnMeltComplete(MeltableItem meltable)
    {
        int place = slices.FindIndex(s => s.WorldItem == meltable.WorldItem);
        // Nothing is replaced when the item outlasts its melting or isn't in the list, where
        // FindIndex gives -1.
        if (!meltable.DestroyOnMelt || place < 0) return;

        float radius = 0f;
        int bites = int.MaxValue;
        // The larger radius and the fewer bites win: neighbours of 0.05 with 2 bites and 0.04 with
        // 1 give a splat of 0.05 with 1 bite. Without an edible neighbour it gets 0 bites.
        foreach (int beside in (int[])[place - 1, place + 1])
        {
            if (!MathUtils.IsIndexInRange(slices, beside)) continue;

            radius = MathF.Max(radius, slices[beside].IntegratedRadius);
            if (slices[beside].WorldItem.GetPropertyItem<EdibleItem>() is { } edible) bites = Math.Min(bites, edible.NumberOfBitesTaken);
        }
        var splat = SandwichManager.Instance.CreateSplat(meltable.FluidToMeltInto, radius, bites == int.MaxValue ? 0 : bites, -1, SandwichFaceOrientation.Top, null);
        // Rebuild finds its anchor from the slices' positions, so the splat must lie where the
        // melted slice was.
        splat.Transform.SetPose(meltable.Transform.Position, meltable.Transform.Rotation);
        // With its entry gone, the melted slice counts as a stranger, and Rebuild drops it from
        // its pile.
        slices[place] = splat.Get<SandwichSliceItem>();
        Rebuild(RebuildAnchorMode.Middle);
        // Rebuild doesn't rename, and the splat may bring a new kind into the description.
        ApplyContentsAffix();
    }

    private void Edible_OnBiteTaken(EdibleItem edible, MouthController mouth)
    {
        ApplyContentsAffix();
        RefreshSplatReceiverBiteRatios();
    }

    /// <summary>
    /// PlaceFaces calls this too, because a rebuild can bring other slices to the outside, with
    /// other bites.
    /// </summary>
    private void RefreshSplatReceiverBiteRatios()
    {
        if (TopSlice?.WorldItem.GetPropertyItem<EdibleItem>() is { } highest) topSplatReceiver.SetBites(highest);
        if (BottomSlice?.WorldItem.GetPropertyItem<EdibleItem>() is { } lowest) bottomSplatReceiver.SetBites(lowest);
    }

    // ---- the sandwich itself hangs on something ----

    /// <summary>False where it is held by something that must not pull it apart.</summary>
    internal bool MaySlicesBeTaken =>
        attachItem.ParentAttachment is not { } attachment || SandwichManager.Instance.DoesParentRelationSupportSandwichInteractions(attachment.RelationData);

    /// <summary>
    /// Only switches off: a parent that allows slices to be taken leaves the state alone, and
    /// detaching switches on again.
    /// </summary>
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        if (!MaySlicesBeTaken) SetSandwichInteractionsEnabled(false);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => SetSandwichInteractionsEnabled(true);

    /// <summary>
    /// Faces are switched by Enabled here but by their scene object in PlaceFaces, so a face closed
    /// for its slice's type stays closed when state is true.
    /// </summary>
    public void SetSandwichInteractionsEnabled(bool state)
    {
        Set(topFaceAttachPoint, topContentStack, topSplatReceiver);
        Set(bottomFaceAttachPoint, bottomContentStack, bottomSplatReceiver);

        void Set(AttachPoint face, AttachPoint stack, SandwichSplatReceiver receiver)
        {
            // A face that itself hangs on another point is left as it is.
            if (!face.HasParent) face.Enabled = state;
            stack.Enabled = state;
            stack.RefreshChildrenGrabbabilities();
            receiver.SceneObject.SetActive(state);
        }
    }
}

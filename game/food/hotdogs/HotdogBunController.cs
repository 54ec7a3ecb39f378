/*
 * Keeps a bun's contents, sauce catcher, name and description in step with what hangs on its two
 * attach points. The sausage opens the sauce zone and joins contents; when it goes, toppings are
 * thrown off, the zone closes and contents is emptied. State changes and the end of
 * deserialization ask for a new name through NameSoon, which has ApplyName run at the end of the
 * frame. The static tests answer false for an item that lacks the needed component.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A bun that a sausage makes a hot dog. Only then is there a place for toppings and sauce.</summary>
public class HotdogBunController : PropertyItem
{
    [Authored] private AttachPoint wienerAttach, toppingAttach;

    /// <summary>Catches sauce.</summary>
    [Authored] private SceneObject particleImpactZone;
    [Authored] private ContentsItem contents;

    /// <summary>
    /// Not null while a renaming waits for the end of the frame, which makes further requests fall
    /// away.
    /// </summary>
    private Routine pendingName;

    /// <summary>Before it wakes.</summary>
    public void ComeWith(AttachItem wiener)
    {
        // Nothing is attached here: the point gets the sausage as a child prefab with a starting
        // count of 1.
        wienerAttach.ChildPrefabs.Add(wiener.SceneObject);
        wienerAttach.InitialChildCount = 1;
    }

    public static bool HasWiener(WorldItem item) => item.GetPropertyItem<HotdogBunController>() is { wienerAttach.HasChildren: true };
    public static bool IsBitten(WorldItem item) => item.GetPropertyItem<EdibleItem>() is { NumberOfBitesTaken: > 0 };

    public static bool IsCookedOrContainsCookedWiener(WorldItem item) =>
        item.GetPropertyItem<CookableItem>() is { } food
        && (food.IsCooked || food.IsAChildCooked());

    protected override void FlexibleAwake()
    {
        if (!wienerAttach.IsAttached) particleImpactZone.SetActive(false);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GlobalPropertyItemStateListener.Instance?.RegisterItem(this);
        Get<AttachItem>().OnPropertyStateChanged += AttachItem_OnStateChanged;
        wienerAttach.OnAttached += Wiener_OnAttached;
        wienerAttach.OnDetached += Wiener_OnDetached;
        toppingAttach.OnAttached += Topping_OnAttached;
        toppingAttach.OnDetached += Topping_OnDetached;
    }

    protected override void OnStarted() => ApplyName();

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GlobalPropertyItemStateListener.Instance?.DeregisterItem(this);
        Get<AttachItem>().OnPropertyStateChanged -= AttachItem_OnStateChanged;
        wienerAttach.OnAttached -= Wiener_OnAttached;
        wienerAttach.OnDetached -= Wiener_OnDetached;
        toppingAttach.OnAttached -= Topping_OnAttached;
        toppingAttach.OnDetached -= Topping_OnDetached;
        // A waiting routine would not finish on a disabled bun, so its work is done now. Clearing
        // the field lets NameSoon start again later.
        if (pendingName is not null) ApplyName();
        pendingName = null;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        NameSoon();
    }

    private void Wiener_OnAttached(AttachPoint point, Attachment attachment)
    {
        particleImpactZone.SetActive(true);
        contents.AddContent(attachment.ChildItem.WorldItem.Data);
    }

    private void Wiener_OnDetached(AttachPoint point, Attachment attachment)
    {
        // Topping_OnDetached edits contents for toppings that go, so the clearing comes after.
        toppingAttach.ForceDetachChildren(playEffects: true);
        particleImpactZone.SetActive(false);
        contents.ClearContents();
    }

    private void Topping_OnAttached(AttachPoint point, Attachment attachment) => contents.AddContent(attachment.ChildItem.WorldItem.Data);

    /// <summary>Another one of its kind may still lie there.</summary>
    private void Topping_OnDetached(AttachPoint point, Attachment attachment)
    {
        var kind = attachment.ChildItem.WorldItem.Data;
        // The leaving item may still be listed, so it is kept out of the search. With two of one
        // kind, pulling off the first finds the second and keeps the content; pulling off the
        // second removes it.
        if (!toppingAttach.AttachedPoints.Exists(p => p.AttachItem != attachment.ChildItem && p.AttachItem.WorldItem.Data == kind))
            contents.RemoveContent(kind);
    }

    // ---- name ----
    private void AttachItem_OnStateChanged(PropertyItem item) => NameSoon();

    /// <summary>Once for all changes of a frame.</summary>
    private void NameSoon()
    {
        if (pendingName is null && IsActive) pendingName = Start(NameAtEndOfFrame());
    }

    private IEnumerator NameAtEndOfFrame()
    {
        yield return Wait.EndOfFrame;

        // Cleared before ApplyName, so that a change it causes can ask for another renaming.
        pendingName = null;
        ApplyName();
    }

    private void ApplyName()
    {
        // Old text goes first, since this runs again after changes. evaluate is true only when no
        // new text follows, so removal and addition don't both ask for it.
        WorldItem.RemoveOverrideDescription(this, evaluate: contents.NumContents == 0);
        if (contents.NumContents > 0) WorldItem.AddOverrideDescription($"A delicious {contents.ListInWords()} Hot Dog", this);
        WorldItem.RemoveNameAffixes(this, evaluate: !wienerAttach.HasChildren);
        if (wienerAttach.HasChildren) WorldItem.AddNameAffix(new AffixAndType("Hot Dog", NameAffixes.Name), this);
    }
}

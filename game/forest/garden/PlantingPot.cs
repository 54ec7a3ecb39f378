/*
 * Runs a pot with two attach points, of which taking one switches off the other. A thing on the
 * shrub point becomes a ShrubItem at the first turn of the hinge, and every turn moves the pot's
 * style on and gives it to the plants in the pot. A flower on the other point gets a stem grown
 * under it, which takes its place there. The hinge shows only while the pot has children, and
 * relocatingAttach keeps the handlers quiet while the pot itself moves its content.
 */
using QuillfenVR;

/// <summary>Holds one thing, which its little handle turns into a shrub, or a blossom on a stem. Each further turn brings other flowers.</summary>
public class PlantingPot : PropertyItem
{
    private const float SecondsToShowHinge = 0.2f;

    [Authored] private AttachItem attachItem;
    [Authored] private AttachPoint shrubAttach, flowerOrStemAttach;
    [Authored] private GardenFlowerStem flowerStemPrefab;
    [Authored] private OneShotEffect detachFlower1FX;
    [Authored] private GrabbableHinge hinge;
    /// <summary>
    /// The number of styles, not the last index: 6 gives styles 0 to 5.
    /// </summary>
    [Authored] private int maxStyleIndex = 6;

    /// <summary>
    /// Belongs to the pot, not to the plant, so the next plant goes on from where the last one
    /// stopped.
    /// </summary>
    private int styleIndex;
    private bool relocatingAttach;

    public AttachItem AttachItem => attachItem;

    protected override void FlexibleAwake()
    {
        PlantableItem.LoadResources();
        ShrubItem.LoadResources();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnChildAttached += Pot_OnChildrenChanged;
        attachItem.OnChildDetached += Pot_OnChildrenChanged;
        shrubAttach.OnChildAttached += Shrub_OnChildAttached;
        shrubAttach.OnChildDetached += Shrub_OnChildDetached;
        flowerOrStemAttach.OnChildAttached += Flower_OnChildAttached;
        flowerOrStemAttach.OnChildDetached += Flower_OnChildDetached;
        hinge.OnHingeActivated += Hinge_OnHingeActivated;
        // No child event comes for a pot that is empty from the start.
        if (!attachItem.HasChildren) hinge.SceneObject.SetActive(false);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnChildAttached -= Pot_OnChildrenChanged;
        attachItem.OnChildDetached -= Pot_OnChildrenChanged;
        shrubAttach.OnChildAttached -= Shrub_OnChildAttached;
        shrubAttach.OnChildDetached -= Shrub_OnChildDetached;
        flowerOrStemAttach.OnChildAttached -= Flower_OnChildAttached;
        flowerOrStemAttach.OnChildDetached -= Flower_OnChildDetached;
        hinge.OnHingeActivated -= Hinge_OnHingeActivated;
        // A tween cut off here could leave the handle at any size, so it is set back to full.
        hinge.Transform.StopTweens();
        hinge.Transform.LocalScale = Vector3.One;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // Only a stem needs care: what it carries is detached before it goes. The points are
        // copied first, as detaching may change the list.
        if (flowerOrStemAttach.FirstAttachedItem is not { } stem || !stem.TryGet(out GardenFlowerStem _)) return;

        // The blossom outlasts the pot.
        foreach (var point in stem.AttachPoints.ToArray())
            if (point.HasChildren) point.FirstAttachedItem.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
    }

    // ---- the handle is there while the pot holds something ----
    private void Pot_OnChildrenChanged(AttachItem item, Attachment attachment)
    {
        // Moving the item detaches and attaches it, which would otherwise make the handle vanish
        // and come back in mid-turn.
        if (!relocatingAttach) SetHingeActive(attachItem.HasChildren);
        StateChanged();
    }

    public void SetHingeActive(bool isShown)
    {
        var handle = hinge.Transform;
        // A hiding still under way must not switch off a handle that is to be shown again.
        handle.StopTweens();
        if (isShown)
        {
            handle.SceneObject.SetActive(true);
            // Events are suppressed, or setting the handle back could count as a turn.
            hinge.SetNormalizedAxisValue(0f, suppressEvents: true, suppressSounds: true);
            handle.LocalScale = Vector3.Zero;
        }
        // It can't be grabbed from the moment it begins to shrink.
        hinge.Grabbable.Enabled = isShown;
        if (!IsActive) return;

        handle.ScaleTo(isShown ? 1f : 0f, SecondsToShowHinge).Ease(Easing.CubicOut).OnComplete(_ =>
        {
            // The handle may be destroyed before the tween ends.
            if (!isShown && hinge) hinge.SceneObject.SetActive(false);
        });
    }

    private void Hinge_OnHingeActivated(GrabbableHinge turned)
    {
        // A hinge position restored from a save is not a turn, and without an item on the shrub
        // point there is nothing to change.
        if (turned.IsBeingRestored || shrubAttach.FirstAttachedItem is not { } item) return;

        if (!item.TryGet(out ShrubItem _))
        {
            hinge.Grabbable.LeaveHand();
            item.Add<ShrubItem>();
            // It has roots now, and stands otherwise.
            relocatingAttach = true;
            item.MoveTo(shrubAttach);
            relocatingAttach = false;
        }
        // Wraps around: with 6 styles, 4 becomes 5 and 5 becomes 0. The first turn of a new pot
        // gives style 1.
        styleIndex = (styleIndex + 1) % maxStyleIndex;
        RefreshShrubStyle();
    }

    public void RefreshShrubStyle()
    {
        foreach (var child in attachItem.PhysicsItem.PhysicsItemChildren)
            if (child.TryGet(out PlantableItem plant)) plant.SetStyle(styleIndex);
    }

    // ---- either a shrub, or a flower ----
    private void Shrub_OnChildAttached(AttachPoint point, Attachment attachment) => flowerOrStemAttach.SceneObject.SetActive(false);

    private void Shrub_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // While the item is being moved the shrub point is only briefly empty, so the flower point
        // stays off.
        if (!relocatingAttach) flowerOrStemAttach.SceneObject.SetActive(true);
    }

    private void Flower_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        shrubAttach.SceneObject.SetActive(false);
        if (!attachment.ChildItem.TryGet(out FlowerItem _)) return; // a saved game brings it on its stem

        // Attaching the stem calls this handler again with the stem as child, and that call ends
        // at the check above.
        GardenFlowerStem.GrowUnder(flowerStemPrefab, attachment.ChildItem).AttachItem.ForceAttachTo(flowerOrStemAttach, playEffects: false, mute: true);
    }

    private void Flower_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        // A blossom leaves this point when its stem takes over, so the pot isn't free yet; the
        // shrub point opens only when something else goes.
        if (attachment.ChildItem is { } item && item.TryGet(out FlowerItem _)) return;

        if (detachFlower1FX != null) OneShotEffectManager.Instance?.PlayEffect(detachFlower1FX, point.Transform.Position, point.Transform.Rotation);
        shrubAttach.SceneObject.SetActive(true);
    }

    /// <summary>In this pot and in those that are piled on it, as long as it stands somewhere.</summary>
    public int GetNumPlants()
    {
        int sum = 0;
        // Climbs from pot to pot through the shrub point. A standing pot that carries a pot turned
        // into a shrub, with a flower in it, gives 0 and then 1 + 1, so 2.
        for (var pot = this; pot.attachItem.HasParent;)
        {
            int own = pot.TryGet(out ShrubItem _) ? 1 : 0;
            if (pot.shrubAttach.FirstAttachedItem is not { } item) return sum + own + (pot.flowerOrStemAttach.HasChildren ? 1 : 0);

            sum += own;
            if (!item.TryGet(out PlantingPot next)) return sum;

            pot = next;
        }
        return sum;
    }
}

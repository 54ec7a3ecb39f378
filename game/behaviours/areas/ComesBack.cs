using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.Teleportation;

/// <summary>A part of a game: dropped away from its place, it is back there a moment later. What was taken along stays
/// where it was put, until the guest comes back to its place without it.</summary>
[DontAddIfMissing]
public class ComesBack : PropertyItem
{
    [Authored] private PickupableItem item;

    /// <summary>Metres from its place that it may lie.</summary>
    [Authored] private float farthest = 0.4f;

    /// <summary>Who lets go of it further away has taken it along. From nearer it may fly as far as it likes.</summary>
    [Authored] private float mostTakenBack = float.PositiveInfinity;
    [Authored] private float seconds = 1.5f;

    /// <summary>Also from another place: without it, the game would be short of one. For what has no kind of its own that says so.</summary>
    [Authored] private bool isFetched;
    [Authored] private OneShotEffect effect;

    // Saved, as it is made anew wherever it was taken, also on the way to another scene. There it stays where it is put.
    [SaveAndLoad] private string scene;
    [SaveAndLoad] private Vector3 place;
    [SaveAndLoad] private Quaternion turn;
    [SaveAndLoad] private bool isTakenAlong;

    private Routine way;

    public bool IsFetched => isFetched;

    private bool IsFarOff => Vector3.Distance(Transform.Position, place) > mostTakenBack;

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        (scene, place, turn) = (SceneObject.Scene.Name, Transform.Position, Transform.Rotation);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        item.OnReleased += Item_OnReleased;
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
        TeleportManager.Instance?.OnTeleport += Teleported;
        if (!item.IsCurrInHand) way = Start(Return());
    }

    protected override void OnDisabled()
    {
        item.OnReleased -= Item_OnReleased;
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        base.OnDisabled();
    }

    private void WillSave(ProposedSave save)
    {
        if (!item.IsCurrInHand) return;

        isTakenAlong = IsFarOff; // who quits with it in hand goes on there, too
        StateChanged();
    }

    private void Item_OnReleased(GrabbableItem released, InteractionHandController hand)
    {
        isTakenAlong = IsFarOff;
        StateChanged();
        Stop(way);
        if (!isTakenAlong && SceneObject.ActiveInHierarchy) way = Start(Return()); // else it waits until somebody is here again
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (!isTakenAlong || !IsActive) return; // the backpack may have closed over it just now

        Stop(way);
        way = Start(Return());
    }

    /// <summary>The guest is at its place without it. While it sleeps, it hears of no arrival, so this is asked late.</summary>
    private bool IsMissed => IsNearGuest(place) && !IsNearGuest(Transform.Position);

    private bool IsNearGuest(Vector3 position) => Vector3.Distance(Rig.Head.Transform.Position, position) < mostTakenBack;

    /// <summary>Who hangs it up, or stows it, keeps it; so does a host who holds it out.</summary>
    private IEnumerator Return()
    {
        yield return Wait.Seconds(seconds);
        bool isKept = item.IsCurrInHand || item.IsOffered || item.Rigidbody == null || AttachItem.IsItemAttachedToParent(WorldItem);
        if (isKept || (isTakenAlong && !IsMissed) || SceneObject.Scene.Name != scene || Vector3.Distance(Transform.Position, place) <= farthest) yield break;

        isTakenAlong = false;
        StateChanged();
        if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, place, turn);
        item.Rigidbody.Halt();
        item.Rigidbody.SetPose(place, turn);
        ItemRetrievalManager.Instance.ForceUpdateCurrentPlayspaceForItem(item); // or it would be missed, and fetched from here
    }
}

using System.Collections;
using QuillfenVR;

/// <summary>A part of a game: dropped away from its place, it is back there a moment later.</summary>
public class ComesBack : Component
{
    [Authored] private PickupableItem item;

    /// <summary>Metres from its place that it may lie.</summary>
    [Authored] private float farthest = 0.4f;

    /// <summary>Who has carried it further than that has taken it along.</summary>
    [Authored] private float mostTakenBack = float.PositiveInfinity;
    [Authored] private float seconds = 1.5f;
    [Authored] private OneShotEffect effect;

    private Vector3 place;
    private Quaternion turn;
    private Routine way;

    protected override void OnCreated() => (place, turn) = (Transform.Position, Transform.Rotation);

    protected override void OnEnabled()
    {
        item.OnReleased += Item_OnReleased;
        if (!item.IsCurrInHand) way = Start(Return());
    }

    protected override void OnDisabled() => item.OnReleased -= Item_OnReleased;

    private void Item_OnReleased(GrabbableItem released, InteractionHandController hand)
    {
        Stop(way);
        if (SceneObject.ActiveInHierarchy) way = Start(Return()); // else it waits until somebody is here again
    }

    /// <summary>Who hangs it up, or stows it, keeps it.</summary>
    private IEnumerator Return()
    {
        yield return Wait.Seconds(seconds);
        float distance = Vector3.Distance(Transform.Position, place);
        if (item.IsCurrInHand || item.Rigidbody == null || distance <= farthest || distance > mostTakenBack) yield break;

        if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, place, turn);
        item.Rigidbody.Halt();
        item.Rigidbody.SetPose(place, turn);
    }
}

/*
 * Switches off the collider objects of everything on an attach point when its refill starts, and
 * puts each back as it was when the refill ends or this is disabled. The map holds what was
 * switched, and its earlier state, in between.
 */
using QuillfenVR;

/// <summary>What grows back onto a point pushes nothing aside while it grows.</summary>
public class TurnOffAttachChildCollidersDuringRefill : Component
{
    [Authored] private AttachPoint attachPoint;

    private readonly Dictionary<SceneObject, bool> colliderToWasActiveMap = [];

    protected override void OnEnabled()
    {
        attachPoint.OnRefillStarted += RefillStarted;
        attachPoint.OnRefilled += Refilled;
    }

    protected override void OnDisabled()
    {
        attachPoint.OnRefillStarted -= RefillStarted;
        attachPoint.OnRefilled -= Refilled;
        // Once unsubscribed it won't hear the refill end, so a refill under way is settled here.
        GiveBack();
    }

    private void RefillStarted(AttachPoint point, Attachment attachment)
    {
        colliderToWasActiveMap.Clear();
        // An object with several colliders comes up more than once; TryAdd keeps the state from
        // before it was switched off.
        for (int i = 0; i < point.NumChildren; i++)
            foreach (var collider in point.GetAttachedItem(i).PhysicsItem.AllColliders)
                if (colliderToWasActiveMap.TryAdd(collider.SceneObject, collider.SceneObject.ActiveSelf)) collider.SceneObject.SetActive(false);
    }

    private void Refilled(AttachPoint point, Attachment attachment) => GiveBack();

    private void GiveBack()
    {
        foreach (var (thing, wasActive) in colliderToWasActiveMap)
            if (thing) thing.SetActive(wasActive);
        colliderToWasActiveMap.Clear();
    }
}

/*
 * Listens to a CookableItem and, when it reaches the chosen state, spawns the replacement where
 * the old item is, passes it to the hand that holds the old one, and destroys its own object.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Becomes another item when it is cooked, or when it burns; whoever holds it holds the new one.</summary>
public class ChangeObjectOnCookState : Component
{
    public enum CookState { cooked, burned }

    [Authored] private CookableItem cookable;
    [Authored] private CookState targetCookState;
    [Authored] private PickupableItem itemToSpawnAtTargetState;
    [Authored] private OneShotEffect effectOnItemSpawn;

    /// <summary>However the old one lay, the new one is turned by these degrees.</summary>
    [Authored] private bool SpawnAtFixedRotation;
    [Authored] private Vector3 fixedRotation;

    protected override void OnEnabled()
    {
        cookable.OnCooked += Cooked;
        cookable.OnBurned += Burned;
    }

    protected override void OnDisabled()
    {
        cookable.OnCooked -= Cooked;
        cookable.OnBurned -= Burned;
    }

    private void Cooked(CookableItem item)
    {
        // Just the chosen state counts: with burned as the target, cooking alone leaves the item
        // as it is.
        if (targetCookState == CookState.cooked) Change();
    }

    private void Burned(CookableItem item)
    {
        if (targetCookState == CookState.burned) Change();
    }

    private void Change()
    {
        if (effectOnItemSpawn != null) OneShotEffectManager.Instance.PlayEffect(effectOnItemSpawn, Transform.Position, Transform.Rotation);
        var turn = SpawnAtFixedRotation ? Quaternion.Euler(fixedRotation) : Transform.Rotation;
        var made = SpawnUtils.SpawnFromTemplate(itemToSpawnAtTargetState, Transform.Position, turn, this.GetTransientSceneRoot());
        // Release and new grab come in the same frame and before Destroy, so the hand is not left
        // with an object that is gone. With no hand on it, the new item stays where it was
        // spawned.
        if (cookable.GrabbableItem.CurrInteractableHand.Alive is { } hand)
        {
            hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
            hand.ReGrabGrabbable(made);
        }
        Destroy(SceneObject);
    }
}

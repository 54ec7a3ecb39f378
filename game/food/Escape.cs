using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Living things that got into food. It trembles more and more; then they are free, and the food is gone.</summary>
public static class Escape
{
    public static IEnumerator Tremble(Component food, float seconds, float metres, Action free)
    {
        yield return Wait.Over(seconds, strength => food.Transform.Position += SharedRandom.InsideSphere * (metres * food.Transform.WorldScale.x * strength));
        free();
    }

    /// <summary>A hand that held the food holds the first of them now.</summary>
    public static void Free(WorldItem food, IReadOnlyList<WorldItem> living, OneShotEffect poof)
    {
        if (poof != null) OneShotEffectManager.Instance?.PlayEffect(poof, food.Transform.Position);
        foreach (var thing in living)
        {
            thing.Transform.SetParent(food.GetTransientSceneRoot());
            thing.Transform.SetPose(food.Transform.Position, food.Transform.Rotation);
            thing.Transform.LocalScale = Vector3.One;
            thing.SceneObject.SetActive(true);
        }
        if (living.Count > 0) Replace(food, living[0]);
        else EngineObject.Destroy(food.SceneObject);
    }

    /// <summary>Destroys an item; a hand that held it holds another one instead.</summary>
    public static void Replace(WorldItem old, WorldItem successor)
    {
        if (old.GrabbableItem is { IsCurrInHand: true } held && held)
        {
            var hand = held.CurrInteractableHand;
            hand.ReleaseCurrGrabbableTempPrepareForReattachOnSameFrame();
            hand.ReGrabGrabbable(successor.GrabbableItem);
        }
        EngineObject.Destroy(old.SceneObject);
    }
}

/*
 * Verbs that question, await or change objects in the scene. Those that ask complete at once with
 * an outcome that picks the brain's next branch. Those that wait complete at once if the wait is
 * already over, and otherwise register a callback that completes the effect later and unregisters
 * itself. Those that change something complete straight after the change, also when the object
 * wasn't found, so that the brain isn't held up. Targets come as UniqueObjectData and are looked
 * up anew at each call.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR.Brain;

// What brains ask of items and unique objects, and do with them.
public partial class BrainControlledModule_Core
{
    /// <summary>
    /// Put before the verb's name for authors, as in "Scene Objects/SetActiveSelf".
    /// </summary>
    private const string SceneObjects = "Scene Objects";

    /// <summary>
    /// A brain whose object has no WorldItem gets False, just as when the condition fails.
    /// </summary>
    [BrainEffectOutcomes(True, False)]
    public void IfPropertyItemConditionOnSelf(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        Answer(requestingEffect, ParentInstance.WorldItem != null && condition.Evaluate(ParentInstance.WorldItem));

    [BrainEffectOutcomes(True, False)]
    public void IfPropertyItemConditionOnItem(BrainEffectInstance requestingEffect, UniqueObjectData targetObject, PropertyItemCondition condition)
    {
        var item = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(targetObject);
        // The outcome doesn't tell a missing item from one that fails the condition; both give
        // False.
        Answer(requestingEffect, item != null && condition.Evaluate(item));
    }

    public void WaitForPropertyItemConditionOnSelf(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        WaitForPropertyItemCondition(requestingEffect, ParentInstance.WorldItem, condition);

    public void WaitForPropertyItemConditionOnItem(BrainEffectInstance requestingEffect, UniqueObjectData targetObject, PropertyItemCondition condition) =>
        WaitForPropertyItemCondition(requestingEffect, UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(targetObject), condition);

    /// <summary>
    /// Tries the cases in order: no item logs an error and completes, a condition that already
    /// holds completes, and only then is a callback registered. The check has to come first, since
    /// a callback hears of later changes and not of a state reached before.
    /// </summary>
    private void WaitForPropertyItemCondition(BrainEffectInstance effect, WorldItem item, PropertyItemCondition condition)
    {
        if (item == null)
        {
            Log.Error(
                BuildDebugMessageWithStack(
                    effect,
                    "Can't run a WaitForPropertyState because target does not have a WorldItem. Did you mean to use a different context?",
                    formatHeader: false),
                SceneObject);
            Complete(effect);
        }
        else if (condition.Evaluate(item)) Complete(effect);
        else if (condition.PropertyItemFunctionName == PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME
            && PropertyItemClassLookup.Find(condition.PropertyItemClassName) is { } behaviour)
        {
            // Whether an item has a behaviour at all gets a callback of its own, which needs the
            // class itself and not its name. If no class has that name, the general callback below
            // is used instead.
            RegisterCallback(new BrainCallback_PropertyItemExists(effect, AutoUnregisterCallbackAndComplete, item, behaviour.ClassType, condition.DesiredState));
        }
        else RegisterCallback(new BrainCallback_PropertyItemState(effect, AutoUnregisterCallbackAndComplete, condition, item));
    }

    [BrainEffectOutcomes(True, False)]
    public void IfUniqueObjectExists(BrainEffectInstance requestingEffect, UniqueObjectData targetObject) =>
        Answer(requestingEffect, UniqueObjectManager.Instance.UniqueObjectExists(targetObject));

    [BrainEffectOutcomes(True, False)]
    public void IfUniqueObjectIsActive(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var thing = Find(targetObject);
        // An object that is switched on beneath a parent that is switched off answers False.
        Answer(requestingEffect, thing != null && thing.ActiveInHierarchy);
    }

    [BrainEffectOutcomes(True, False)]
    public void IfObjectHasActiveBrain(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var brain = FindBrainObject(targetObject);
        // No object, an object without a brain and a brain that isn't registered all give False.
        Answer(requestingEffect, brain != null && brain.IsRegistered);
    }

    public void WaitForObjectToHaveActiveBrain(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var brain = FindBrainObject(targetObject);
        // Without a brain there is nothing to wait for, so the effect completes as if the brain
        // were running. IfObjectHasActiveBrain answers False in that case.
        if (brain == null || brain.IsRegistered) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_InstanceIsRunning(requestingEffect, AutoUnregisterCallbackAndComplete, brain));
    }

    private static BrainControlledObjectInstance FindBrainObject(UniqueObjectData data)
    {
        var thing = Find(data);
        return thing == null ? null : thing.Get<BrainControlledObjectInstance>();
    }

    public void WaitForObjectToExist(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        // An object that is there already completes the effect now; the callback is only for one
        // still to come.
        if (UniqueObjectManager.Instance.UniqueObjectExists(targetObject)) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_UniqueObjectExists(requestingEffect, AutoUnregisterCallbackAndComplete, targetObject));
    }

    /// <summary>
    /// The outcomes named in the attribute have to be spelled like those passed to Complete,
    /// because they are matched as text.
    /// </summary>
    [BrainEffectSettings(Comment = "This effect is useful for checking objects passed in by a RunTemplate if you're not sure the object has been defined.")]
    [BrainEffectOutcomes("isNull", "isNotNull")]
    public void IfObjectIsNull(BrainEffectInstance requestingEffect, EngineObject obj) => Complete(requestingEffect, obj == null ? "isNull" : "isNotNull");

    /// <summary>
    /// Two objects that are both null count as equal and give "True".
    /// </summary>
    [BrainEffectOutcomes("True", "False")]
    public void IfObjectsEqual(BrainEffectInstance requestingEffect, EngineObject obj, EngineObject obj2) =>
        Complete(requestingEffect, obj == obj2 ? "True" : "False");

    // ---- scene objects ----

    [BrainEffectSettings(Category = SceneObjects)]
    public void SetActiveObject(BrainEffectInstance requestingEffect, UniqueObjectData objectToSet, bool state)
    {
        var thing = Find(objectToSet);
        if (thing != null) thing.SetActive(state);
        else
            Log.Error(
                BuildDebugMessageWithStack(
                    requestingEffect,
                    $"{(objectToSet == null ? "" : objectToSet.UniqueName)} could not be found, so its state cannot be changed",
                    formatHeader: false),
                SceneObject);
        // Reached after the error too, so a missing object doesn't stop the brain.
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = SceneObjects)]
    public void SetActiveSelf(BrainEffectInstance requestingEffect, bool state)
    {
        // May switch off the very object this brain belongs to; the effect is still completed
        // afterwards.
        SceneObject.SetActive(state);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = SceneObjects)]
    public void DestroyObject(BrainEffectInstance requestingEffect, UniqueObjectData objectToDestroy)
    {
        Destroy(Find(objectToDestroy));
        Complete(requestingEffect);
    }

    /// <summary>Without a parent the object goes to where its scene keeps what comes and goes.</summary>
    [BrainEffectSettings(Category = SceneObjects)]
    public void ParentObject(BrainEffectInstance requestingEffect, UniqueObjectData transformToSet, UniqueObjectData newParent, bool zeroOutTransformAfterParenting = false) =>
        Hang(requestingEffect, Find(transformToSet), newParent, zeroOutTransformAfterParenting);

    /// <summary>
    /// Treats a missing parent as ParentObject does, since both go through Hang.
    /// </summary>
    [BrainEffectSettings(Category = SceneObjects)]
    public void ParentSelf(BrainEffectInstance requestingEffect, UniqueObjectData newParent, bool zeroOutTransformAfterParenting = false) =>
        Hang(requestingEffect, SceneObject, newParent, zeroOutTransformAfterParenting);

    [BrainEffectSettings(Category = SceneObjects)]
    public void UnparentObject(BrainEffectInstance requestingEffect, UniqueObjectData transformToUnparent)
    {
        var thing = Find(transformToUnparent);
        // Goes to the top of the hierarchy, unlike ParentObject without a parent, which uses the
        // transient root.
        if (thing != null) thing.Transform.SetParent(null);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = SceneObjects)]
    public void UnparentSelf(BrainEffectInstance requestingEffect)
    {
        Transform.SetParent(null);
        Complete(requestingEffect);
    }

    [BrainEffectSettings(Category = SceneObjects)]
    public void SpawnPrefabAtLocation(BrainEffectInstance requestingEffect, SceneObject prefab, UniqueObjectData location)
    {
        var place = Find(location);
        // Without a location the brain's own object serves as the place.
        if (place == null) place = SceneObject;
        // The place gives only position and rotation. The new object hangs under the transient
        // root and so doesn't follow the place when that moves.
        SpawnUtils.SpawnFromTemplate(prefab, place.Transform.Position, place.Transform.Rotation, place.GetTransientSceneRoot());
        Complete(requestingEffect);
    }

    private void Hang(BrainEffectInstance effect, SceneObject thing, UniqueObjectData newParent, bool zeroOut)
    {
        if (thing != null)
        {
            // No parent given and a parent that can't be found end the same way: the object goes
            // to its scene's transient root.
            var parent = newParent == null ? null : Find(newParent);
            thing.Transform.SetParent(parent == null ? thing.GetTransientSceneRoot() : parent.Transform);
            // Has to follow SetParent, because a change of parent could alter values set before
            // it.
            if (zeroOut) thing.Transform.SetToDefaultPosRotScale();
        }
        Complete(effect);
    }

    /// <summary>
    /// Goes from the registered entry to its scene object, and gives null when nothing is
    /// registered.
    /// </summary>
    private static SceneObject Find(UniqueObjectData data)
    {
        var found = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(data);
        return found == null ? null : found.SceneObject;
    }
}

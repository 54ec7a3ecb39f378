namespace QuillfenVR.Brain;

// What brains ask of items and unique objects, and do with them.
public partial class BrainControlledModule_Core
{
    [BrainEffectOutcomes(True, False)]
    public void IfPropertyItemConditionOnSelf(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        Answer(requestingEffect, ParentInstance.WorldItem != null && condition.Evaluate(ParentInstance.WorldItem));

    [BrainEffectOutcomes(True, False)]
    public void IfPropertyItemConditionOnItem(BrainEffectInstance requestingEffect, UniqueObjectData targetObject, PropertyItemCondition condition)
    {
        var item = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(targetObject);
        Answer(requestingEffect, item != null && condition.Evaluate(item));
    }

    public void WaitForPropertyItemConditionOnSelf(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        WaitForPropertyItemCondition(requestingEffect, ParentInstance.WorldItem, condition);

    public void WaitForPropertyItemConditionOnItem(BrainEffectInstance requestingEffect, UniqueObjectData targetObject, PropertyItemCondition condition) =>
        WaitForPropertyItemCondition(requestingEffect, UniqueObjectManager.Instance.GetComponentByUniqueObjectData<WorldItem>(targetObject), condition);

    private void WaitForPropertyItemCondition(BrainEffectInstance effect, WorldItem item, PropertyItemCondition condition)
    {
        if (item == null)
        {
            Log.Error(BuildDebugMessageWithStack(effect, "Can't run a WaitForPropertyState because target does not have a WorldItem. Did you mean to use a different context?", formatHeader: false), SceneObject);
            Complete(effect);
        }
        else if (condition.Evaluate(item)) Complete(effect);
        else if (condition.PropertyItemFunctionName == PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME && PropertyItemClassLookup.Find(condition.PropertyItemClassName) is { } behaviour)
            RegisterCallback(new BrainCallback_PropertyItemExists(effect, AutoUnregisterCallbackAndComplete, item, behaviour.ClassType, condition.DesiredState));
        else RegisterCallback(new BrainCallback_PropertyItemState(effect, AutoUnregisterCallbackAndComplete, condition, item));
    }

    [BrainEffectOutcomes(True, False)]
    public void IfUniqueObjectExists(BrainEffectInstance requestingEffect, UniqueObjectData targetObject) =>
        Answer(requestingEffect, UniqueObjectManager.Instance.UniqueObjectExists(targetObject));

    [BrainEffectOutcomes(True, False)]
    public void IfUniqueObjectIsActive(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(targetObject);
        Answer(requestingEffect, thing != null && thing.SceneObject.ActiveInHierarchy);
    }

    [BrainEffectOutcomes(True, False)]
    public void IfObjectHasActiveBrain(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var brain = FindBrainObject(targetObject);
        Answer(requestingEffect, brain != null && brain.IsRegistered);
    }

    public void WaitForObjectToHaveActiveBrain(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        var brain = FindBrainObject(targetObject);
        if (brain == null || brain.IsRegistered) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_InstanceIsRunning(requestingEffect, AutoUnregisterCallbackAndComplete, brain));
    }

    private static BrainControlledObjectInstance FindBrainObject(UniqueObjectData data)
    {
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(data);
        return thing == null ? null : thing.Get<BrainControlledObjectInstance>();
    }

    public void WaitForObjectToExist(BrainEffectInstance requestingEffect, UniqueObjectData targetObject)
    {
        if (UniqueObjectManager.Instance.UniqueObjectExists(targetObject)) Complete(requestingEffect);
        else RegisterCallback(new BrainCallback_UniqueObjectExists(requestingEffect, AutoUnregisterCallbackAndComplete, targetObject));
    }

    [BrainEffectSettings(Comment = "This effect is useful for checking objects passed in by a RunTemplate if you're not sure the object has been defined.")]
    [BrainEffectOutcomes("isNull", "isNotNull")]
    public void IfObjectIsNull(BrainEffectInstance requestingEffect, EngineObject obj) => Complete(requestingEffect, obj == null ? "isNull" : "isNotNull");

    [BrainEffectOutcomes("True", "False")]
    public void IfObjectsEqual(BrainEffectInstance requestingEffect, EngineObject obj, EngineObject obj2) => Complete(requestingEffect, obj == obj2 ? "True" : "False");
}

using QuillfenVR.Brain;

namespace QuillfenVR;

// What others ask of the item without knowing its behaviours.
public partial class WorldItem
{
    public bool CheckPropertyItemCondition(PropertyItemCondition condition) => CheckPropertyItemCondition(
        condition.PropertyItemClassName, condition.PropertyItemFunctionName, condition.DesiredState, [.. condition.Parameters]);

    /// <summary>Whether a query of a behaviour class answers as desired. One that doesn't exist is reported, and is no answer.</summary>
    public bool CheckPropertyItemCondition(string className, string functionName, bool desiredState, params object[] parameters)
    {
        if (PropertyItemClassLookup.Find(className) is not { } behaviour)
        {
            Log.Error($"There is no behaviour class '{className}' to ask {Name} about", SceneObject);
            return false;
        }
        if (functionName == PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME) return GetPropertyItem(behaviour.ClassType) != null == desiredState;

        if (!behaviour.FunctionLookup.TryGetValue(functionName, out var query))
        {
            Log.Error($"{className} has no query '{functionName}' to ask {Name}", SceneObject);
            return false;
        }
        return (bool)query.Call(null, [this, .. parameters]) == desiredState;
    }
}

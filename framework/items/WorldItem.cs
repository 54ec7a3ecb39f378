namespace QuillfenVR;

/// <summary>Makes a thing an item, and knows its behaviours by their class.</summary>
public class WorldItem : Component
{
    private readonly Dictionary<Type, PropertyItem> registeredPropertyItems = [];

    public event Action<PropertyItem> OnPropertyItemRegister = delegate { };
    public event Action<PropertyItem> OnPropertyItemUnRegister = delegate { };

    public T GetPropertyItem<T>() where T : PropertyItem => (T)GetPropertyItem(typeof(T));
    public PropertyItem GetPropertyItem(Type type) => registeredPropertyItems.GetValueOrDefault(type);

    /// <summary>Enters a behaviour under its class and its base classes. The first to claim a class keeps it.</summary>
    public void RegisterPropertyItem(PropertyItem behaviour)
    {
        if (!registeredPropertyItems.TryAdd(behaviour.GetType(), behaviour))
        {
            Log.Error($"The same PropertyItem is used twice on {Name}: {behaviour}", SceneObject);
            return;
        }
        for (var type = behaviour.GetType().BaseType; IsRegistrable(type); type = type.BaseType)
        {
            if (!registeredPropertyItems.TryAdd(type, behaviour))
                Log.Error($"Multiple PropertyItems tried to register as {type.Name} on {Name}: {behaviour}", SceneObject);
        }
        OnPropertyItemRegister(behaviour);
    }

    public void UnregisterPropertyItem(PropertyItem behaviour)
    {
        if (!registeredPropertyItems.ContainsKey(behaviour.GetType())) return;

        for (var type = behaviour.GetType(); IsRegistrable(type) || type == behaviour.GetType(); type = type.BaseType)
            if (ReferenceEquals(GetPropertyItem(type), behaviour)) registeredPropertyItems.Remove(type);
        OnPropertyItemUnRegister(behaviour);
    }

    private static bool IsRegistrable(Type type) => type != typeof(PropertyItem) && !type.IsGenericType;
}

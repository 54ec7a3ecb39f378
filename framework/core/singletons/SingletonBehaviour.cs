namespace QuillfenVR;

/// <summary>Base of managers that exist once. The first to wake is the <see cref="Instance"/>, and survives scene changes.</summary>
[Order(Wake = OrderAttribute.Managers)]
public abstract class SingletonBehaviour<T> : Component where T : SingletonBehaviour<T>
{
    private static readonly PerWorld<T> Registered = new();

    /// <summary>The manager, or none before it wakes and after its end.</summary>
    public static T Instance => Registered.Value;

    protected override void OnCreated()
    {
        ref var instance = ref Registered.Value;
        if (instance != null)
        {
            Log.Error($"There is already a singleton of type {GetType().FullName}. This should not happen.", this);
            return;
        }
        instance = (T)this;
        World.Current.Scenes.Keep(SceneObject);
    }

    protected override void OnDestroyed()
    {
        ref var instance = ref Registered.Value;
        if (ReferenceEquals(instance, this)) instance = null;
    }
}

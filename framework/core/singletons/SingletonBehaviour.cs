namespace QuillfenVR;

/// <summary>Base of managers that exist once. The first to wake is the <see cref="Instance"/>, and survives scene changes.</summary>
[Order(Wake = OrderAttribute.Managers)]
public abstract class SingletonBehaviour<T> : Component where T : SingletonBehaviour<T>
{
    private static readonly PerWorld<T> Registered = new();

    /// <summary>The manager; none before it wakes and after its end.</summary>
    public static T Instance => Registered.Value;

    protected override void OnCreated() => Singleton.Register(ref Registered.Value, (T)this);
    protected override void OnDestroyed() => Singleton.Forget(ref Registered.Value, (T)this);
}

/// <summary>The rule of both kinds of singleton.</summary>
internal static class Singleton
{
    /// <summary>False, with an error, if another one lives: the newcomer then is a component like any other.</summary>
    public static bool Register<T>(ref T instance, T newcomer) where T : Component
    {
        if (instance != null)
        {
            Log.Error($"There is already a singleton of type {newcomer.GetType().FullName}. This should not happen.", newcomer);
            return false;
        }
        instance = newcomer;
        World.Current.Scenes.Keep(newcomer.SceneObject);
        return true;
    }

    public static void Forget<T>(ref T instance, T leaving) where T : Component
    {
        if (ReferenceEquals(instance, leaving)) instance = null;
    }
}

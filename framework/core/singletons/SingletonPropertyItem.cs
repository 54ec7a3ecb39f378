namespace QuillfenVR;

/// <summary>A manager that exists once, like a <see cref="SingletonBehaviour{T}"/>, and is saved with the item it sits on.</summary>
[Order(Wake = OrderAttribute.Managers)]
public abstract class SingletonPropertyItem<T> : PropertyItem where T : SingletonPropertyItem<T>
{
    private static readonly PerWorld<T> Registered = new();

    /// <inheritdoc cref="SingletonBehaviour{T}.Instance"/>
    public static T Instance => Registered.Value;

    protected override void OnCreated()
    {
        if (Singleton.Register(ref Registered.Value, (T)this)) base.OnCreated();
    }

    protected override void OnDestroyed()
    {
        Singleton.Forget(ref Registered.Value, (T)this);
        base.OnDestroyed();
    }
}

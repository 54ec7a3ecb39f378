namespace QuillfenVR;

/// <summary>A component that a designer chose for an interface it implements.</summary>
public class ComponentInterfaceReference(Type interfaceType) : IEquatable<ComponentInterfaceReference>
{
    [Authored] private Component _component;

    public Type InterfaceType { get; } = interfaceType;
    protected Component Component => _component;

    public static bool operator ==(ComponentInterfaceReference a, ComponentInterfaceReference b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(ComponentInterfaceReference a, ComponentInterfaceReference b) => !(a == b);

    public bool Equals(ComponentInterfaceReference other) => other is not null && other.InterfaceType == InterfaceType && other._component == _component;
    public override bool Equals(object other) => Equals(other as ComponentInterfaceReference);
    public override int GetHashCode() => HashCode.Combine(InterfaceType, _component);
}

/// <inheritdoc/>
public class ComponentInterfaceReference<T>() : ComponentInterfaceReference(typeof(T)) where T : class
{
    /// <summary>Null when there is none, or the one chosen doesn't implement the interface.</summary>
    public T Reference => Component == null ? null : Component as T;
}

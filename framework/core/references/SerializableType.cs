/*
 * Pairs a type's assembly-qualified name, which is stored, with the type itself, which is looked
 * up from the name at first need and then cached. Comparisons and conversions let it stand in for
 * a plain Type.
 */
namespace QuillfenVR;

/// <summary>A type that is kept by its name, so that content and saved games can hold it.</summary>
public sealed class SerializableType : IEquatable<SerializableType>
{
    [Authored] private string _assemblyQualifiedName = "";

    private Type _type;

    public SerializableType() { }
    public SerializableType(Type type) => Type = type;

    /// <summary>None while no type of that name is loaded.</summary>
    public Type Type
    {
        get
        {
            // A cached type with another name is looked up again. While the lookup finds nothing,
            // each reading tries anew.
            if (!string.IsNullOrEmpty(_assemblyQualifiedName) && _type?.AssemblyQualifiedName != _assemblyQualifiedName)
                _type = TypeRetrieval.GetType(_assemblyQualifiedName);
            return _type;
        }
        set => (_type, _assemblyQualifiedName) = (value, value?.AssemblyQualifiedName ?? "");
    }

    /// <summary>
    /// The names count too, so two names that both find no type still differ.
    /// </summary>
    public bool Equals(SerializableType other) => other is not null && Type == other.Type && _assemblyQualifiedName == other._assemblyQualifiedName;
    public override bool Equals(object other) => other is SerializableType type ? Equals(type) : other is Type bare && Type == bare;
    public override int GetHashCode() => HashCode.Combine(_assemblyQualifiedName, Type);

    public static bool operator ==(SerializableType a, SerializableType b) => a?.Equals(b) ?? b is null;
    public static bool operator !=(SerializableType a, SerializableType b) => !(a == b);
    /// <summary>
    /// A null wrapper and one without a type both equal a null Type.
    /// </summary>
    public static bool operator ==(SerializableType a, Type b) => a?.Type == b;
    public static bool operator !=(SerializableType a, Type b) => !(a == b);
    public static implicit operator Type(SerializableType type) => type?.Type;
    /// <summary>
    /// Null gives an empty wrapper, not null.
    /// </summary>
    public static implicit operator SerializableType(Type type) => new(type);
}

using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace QuillfenVR.Saving;

/// <summary>How values of each class are saved.</summary>
public static class SaveStateTypeCache
{
    private static readonly ConcurrentDictionary<Type, SaveStateTypeInfo> TypeData = new();

    private static readonly Dictionary<Type, SaveStateTypeCode> OwnCodes = new()
    {
        [typeof(BrainVariableListState)] = SaveStateTypeCode.BrainVariableListState,
        [typeof(BrainVariableState)] = SaveStateTypeCode.BrainVariableState,
        [typeof(WorldItemState)] = SaveStateTypeCode.WorldItemState,
        [typeof(PropertyItemState)] = SaveStateTypeCode.PropertyItemState,
        [typeof(ObjectWithKey)] = SaveStateTypeCode.ObjectWithKey,
        [typeof(SaveableTexture)] = SaveStateTypeCode.SaveableTexture,
    };

    public static SaveStateTypeCode GetTypeCode(Type type)
    {
        var code = (SaveStateTypeCode)Type.GetTypeCode(type);
        if (code != SaveStateTypeCode.Object) return code;

        return typeof(Asset).IsAssignableFrom(type) ? SaveStateTypeCode.ResourceReference : OwnCodes.GetValueOrDefault(type, code);
    }

    public static SaveStateTypeInfo GetTypeData(Type type) => TypeData.GetOrAdd(type, static t => new SaveStateTypeInfo(t));

    /// <summary>Whether arrays of it are saved as raw bytes.</summary>
    public static bool IsBlittableType(Type type) => type == typeof(byte);

    /// <summary>The value as a member of this type takes it: enumerations are saved as their number.</summary>
    internal static object Fit(object value, Type type)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        return type.IsEnum && value is not null && value.GetType() != type ? Enum.ToObject(type, value) : value;
    }
}

/// <summary>The saved members of a plain object's class.</summary>
public sealed class SaveStateTypeInfo
{
    private readonly Dictionary<string, FieldInfo> fieldNameMap = [];
    private readonly Dictionary<string, PropertyInfo> propertyNameMap = [];

    internal SaveStateTypeInfo(Type type)
    {
        var members = MemberTable.Of(type);
        FieldInfo = Array.FindAll(members.Fields, static f => !f.IsStatic);
        PropertyInfo = Array.FindAll(members.Properties, static p => !p.GetAccessors(nonPublic: true)[0].IsStatic);
        var definition = type.IsGenericType ? type.GetGenericTypeDefinition() : type;
        if (type.GetCustomAttribute<SaveAndLoadSupportedClassAttribute>(inherit: true) is { } marker)
        {
            IgnoreSaveableTextures = marker.IgnoreSaveableTextures;
            FieldInfo = [.. FieldInfo.Where(IsMarked)];
            PropertyInfo = [.. PropertyInfo.Where(IsMarked)];
        }
        else if (definition == typeof(List<>)) PropertyInfo = []; // its capacity follows from its elements
        else PropertyInfo = [.. PropertyInfo.Where(static p => p.CanWrite && p.GetIndexParameters().Length == 0)];

        foreach (var field in FieldInfo) fieldNameMap[field.Name] = field;
        foreach (var property in PropertyInfo) propertyNameMap[property.Name] = property;

        ItemFields = [.. FieldInfo.Where(static f => (f.FieldType.GetElementType() ?? f.FieldType) == typeof(WorldItemState))];
        IsSet = definition == typeof(HashSet<>);
        IsCollection = IsSet || definition == typeof(List<>);
        IsPlain = IsCollection || typeof(ITuple).IsAssignableFrom(type)
            || (!type.IsAbstract
                && !typeof(EngineObject).IsAssignableFrom(type)
                && !typeof(Delegate).IsAssignableFrom(type)
                && ClassTable.Find(definition.FullName ?? "") == definition);
    }

    public IReadOnlyList<FieldInfo> FieldInfo { get; }
    public IReadOnlyList<PropertyInfo> PropertyInfo { get; }

    /// <summary>Those that hold other items.</summary>
    internal FieldInfo[] ItemFields { get; }

    /// <summary>Pictures inside are neither written nor loaded.</summary>
    public bool IgnoreSaveableTextures { get; }

    /// <summary>Whether objects of the class can be saved by their members: the game's own, and simple collections.</summary>
    /// <remarks>A save file can name any class there is. Only these are made from it, since some do harm when they are made.</remarks>
    internal bool IsPlain { get; }

    internal bool IsCollection { get; }

    /// <summary>Saved by its elements, because its own members hold for one run only.</summary>
    internal bool IsSet { get; }

    public bool TryGetField(string name, out FieldInfo field) => fieldNameMap.TryGetValue(name, out field);
    public bool TryGetProperty(string name, out PropertyInfo property) => propertyNameMap.TryGetValue(name, out property);

    private static bool IsMarked(MemberInfo member) => member.IsDefined(typeof(SaveAndLoadAttribute), inherit: true);
}

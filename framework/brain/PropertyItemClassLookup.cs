using System.Reflection;
using QuillfenVR.Saving;

namespace QuillfenVR.Brain;

/// <summary>What conditions can ask of a behaviour class, and which of its members are saved.</summary>
public class PropertyItemClassLookup
{
    private static Dictionary<string, PropertyItemClassLookup> all;
    private readonly PropertyItemSettingsAttribute settings;

    private PropertyItemClassLookup(Type type)
    {
        ClassType = type;
        settings = type.GetCustomAttribute<PropertyItemSettingsAttribute>(inherit: false);
        Properties = Members(type, static (t, flags) => t.GetProperties(flags));
        Fields = Members(type, static (t, flags) => t.GetFields(flags));
        Methods = [.. type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.FlattenHierarchy)
            .Where(m => m.ReturnType == typeof(bool) && m.GetParameters() is [var first, ..] && first.ParameterType == typeof(WorldItem))];
    }

    /// <summary>All behaviour classes by their full name.</summary>
    public static IReadOnlyDictionary<string, PropertyItemClassLookup> All => all ??= CreateLookupDictionary();

    public Type ClassType { get; }
    public PropertyInfo[] Properties { get; }
    public FieldInfo[] Fields { get; }

    /// <summary>The item queries.</summary>
    public MethodInfo[] Methods { get; }
    public string Comment => settings?.Comment ?? "";
    public string Category => settings?.Category ?? "";
    public bool VisibleInBrainEditor => settings?.VisibleInBrainEditor ?? true;
    public bool SaveAndLoad => settings?.SaveAndLoad ?? true;

    public static Dictionary<string, PropertyItemClassLookup> CreateLookupDictionary() =>
        ClassTable.All(typeof(PropertyItem)).ToDictionary(static t => t.FullName, static t => new PropertyItemClassLookup(t));

    /// <summary>Saved members: the class's own in the order of their declaration, then each base's, but not the private ones of a base.</summary>
    private static T[] Members<T>(Type type, Func<Type, BindingFlags, T[]> list) where T : MemberInfo =>
        [.. list(type, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Where(m => m.IsDefined(typeof(SaveAndLoadAttribute), inherit: false))
            .OrderBy(m => Depth(type, m.DeclaringType)).ThenBy(m => m.MetadataToken)];

    private static int Depth(Type type, Type declaring)
    {
        int depth = 0;
        for (var at = type; at != declaring && at != null; at = at.BaseType) depth++;
        return depth;
    }
}

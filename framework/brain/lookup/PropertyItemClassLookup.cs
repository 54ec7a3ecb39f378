/*
 * Describes one PropertyItem class by reflection: its saved properties and fields, and the static
 * queries that conditions can put to a WorldItem. Find is the usual way in and shares one lookup
 * per class through Known. On a miss it constructs one: the base constructor fills the member
 * tables through the three filters here, then the settings attribute supplies the category that
 * goes before the short name.
 */
using System.Collections.Concurrent;
using System.Reflection;
using QuillfenVR.Saving;

namespace QuillfenVR.Brain;

/// <summary>What conditions can ask of a behaviour class, and which of its members are saved.</summary>
public class PropertyItemClassLookup : ReflectedClassLookup
{
    private static readonly ConcurrentDictionary<string, PropertyItemClassLookup> Known = new();
    private readonly PropertyItemSettingsAttribute settings;

    /// <summary>
    /// The base constructor calls the filters below before settings is assigned, so they must not
    /// depend on it.
    /// </summary>
    private PropertyItemClassLookup(Type type) : base(type)
    {
        settings = type.GetCustomAttribute<PropertyItemSettingsAttribute>();
        PutIntoCategory(Category);
    }

    public string Comment => settings?.Comment ?? "";
    public string Category => settings?.Category ?? "";
    /// <summary>
    /// A class without the settings attribute counts as visible, saved and copied; only an
    /// attribute can turn these off.
    /// </summary>
    public bool VisibleInBrainEditor => settings?.VisibleInBrainEditor ?? true;
    public bool SaveAndLoad => settings?.SaveAndLoad ?? true;
    public bool IsCopied => settings?.IsCopied ?? true;

    /// <summary>The behaviour class with a full name; null when there is none.</summary>
    public static PropertyItemClassLookup Find(string className)
    {
        if (Known.TryGetValue(className, out var known)) return known;

        // The lookup is kept under the type's full name and also under the name asked for, so both
        // lead to the same object, and GetOrAdd lets one win if two threads build it. A name that
        // isn't found is not remembered and is searched for again next time.
        return ClassTable.Find(className, typeof(PropertyItem)) is { } type
            ? Known[className] = Known.GetOrAdd(type.FullName, new PropertyItemClassLookup(type))
            : null;
    }

    /// <summary>All behaviour classes by full name. Slow: for tools.</summary>
    public static Dictionary<string, PropertyItemClassLookup> CreateLookupDictionary() =>
        ClassTable.All(typeof(PropertyItem)).ToDictionary(static t => t.FullName, static t => new PropertyItemClassLookup(t));

    protected override bool IsPropertyValid(PropertyInfo property) => IsSaved(property);
    protected override bool IsFieldValid(FieldInfo field) => IsSaved(field);

    /// <summary>Item queries.</summary>
    protected override bool IsMethodValid(MethodInfo method) => method is { IsStatic: true, IsPublic: true } && method.ReturnType == typeof(bool)
        && method.GetParameters() is [var first, ..] && first.ParameterType == typeof(WorldItem);

    /// <summary>
    /// With inherit false, an override has to carry the attribute itself to be saved.
    /// </summary>
    private static bool IsSaved(MemberInfo member) => member.IsDefined(typeof(SaveAndLoadAttribute), inherit: false);
}

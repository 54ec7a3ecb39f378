using System.Collections.Concurrent;
using System.Reflection;

namespace QuillfenVR.Brain;

/// <summary>The methods of a module class that brains can call.</summary>
public class BrainModuleClassLookup : ReflectedClassLookup
{
    private static readonly ConcurrentDictionary<string, BrainModuleClassLookup> Known = new();
    private readonly BrainModuleSettingsAttribute settings;

    private BrainModuleClassLookup(Type type) : base(type)
    {
        settings = type.GetCustomAttribute<BrainModuleSettingsAttribute>();
        PutIntoCategory(Category);
    }

    public string Comment => settings?.Comment;
    public string Category => settings?.Category;
    public string PreviewPrefix => settings?.PreviewPrefix;

    /// <summary>Only authors want to know them.</summary>
    private Dictionary<string, BrainEffectSettingsAttribute> FunctionSettings =>
        field ??= FunctionLookup.ToDictionary(static f => f.Key, static f => f.Value.MethodInfo.GetCustomAttribute<BrainEffectSettingsAttribute>());

    /// <summary>The module class with a full name; null when there is none.</summary>
    public static BrainModuleClassLookup Find(string className)
    {
        if (Known.TryGetValue(className, out var known)) return known;

        return ClassTable.Find(className, typeof(BrainControlledModule)) is { IsAbstract: false } type
            ? Known[className] = Known.GetOrAdd(type.FullName, new BrainModuleClassLookup(type)) : null;
    }

    /// <summary>All module classes by full name. Slow: for tools.</summary>
    public static Dictionary<string, BrainModuleClassLookup> CreateLookupDictionary() => ClassTable.All(typeof(BrainControlledModule))
        .Where(static t => t != typeof(BrainControlledModule)).ToDictionary(static t => t.FullName, static t => new BrainModuleClassLookup(t));

    public string GetCommentForFunction(string name) => FunctionSettings.GetValueOrDefault(name)?.Comment;
    public string GetPreviewTextForFunction(string name) => FunctionSettings.GetValueOrDefault(name)?.PreviewText;
    public string GetDefaultFunction() => FunctionSettings.FirstOrDefault(static f => f.Value is { IsDefault: true }).Key;

    public string GetFunctionNameWithCategory(string name) =>
        FunctionSettings.GetValueOrDefault(name) is { Category.Length: > 0 } function ? $"{function.Category}/{name}" : name;

    protected override bool IsPropertyValid(PropertyInfo property) => !property.GetAccessors(nonPublic: true)[0].IsStatic;
    protected override bool IsFieldValid(FieldInfo field) => !field.IsStatic;

    /// <summary>Verbs: declared by the class itself, and the running effect comes first.</summary>
    protected override bool IsMethodValid(MethodInfo method) => method is { IsStatic: false, IsPublic: true } && method.DeclaringType == method.ReflectedType
        && method.GetBaseDefinition().DeclaringType != typeof(BrainControlledModule)
        && method.GetParameters() is [var first, ..] && first.ParameterType == typeof(BrainEffectInstance);
}

/// <summary>What authors are told about a module.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class BrainModuleSettingsAttribute : Attribute
{
    public string Comment { get; set; }

    /// <summary>Levels are separated by slashes.</summary>
    public string Category { get; set; }
    public string PreviewPrefix { get; set; }
}

/// <summary>What authors are told about a verb.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BrainEffectSettingsAttribute : Attribute
{
    public string Comment { get; set; }
    public string Category { get; set; }
    public string PreviewText { get; set; }

    /// <summary>The first choice among the module's verbs.</summary>
    public bool IsDefault { get; set; }
}

/// <summary>The outcomes with which a verb can complete.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class BrainEffectOutcomesAttribute(params string[] possibleOutcomes) : Attribute
{
    public string[] PossibleOutcomes { get; } = possibleOutcomes;
}

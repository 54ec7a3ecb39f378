using System.Globalization;

namespace QuillfenVR.Brain;

/// <summary>What the authors of brains can choose from: modules and their verbs, behaviours and their queries, variables, world events.</summary>
/// <remarks>Each list is put together when somebody first asks for it.</remarks>
public class BrainSystemCachedInfo
{
    private BrainModuleClassLookup[] modules;
    private PropertyItemClassLookup[] behaviours;
    private WorldEventData[] worldEvents;

    /// <summary>With all brains there are.</summary>
    public BrainSystemCachedInfo() : this(Assets.LoadAll<BrainData>()) { }
    internal BrainSystemCachedInfo(params BrainData[] brains) => CachedBrainDatas = brains;

    public BrainData[] CachedBrainDatas { get; }

    /// <summary>Sorted as authors see them: deeper categories first, then by name.</summary>
    public IReadOnlyList<BrainModuleClassLookup> CachedModules =>
        modules ??= Sort(BrainModuleClassLookup.CreateLookupDictionary().Values, static m => ShortenClassName(m.ShortenedClassName));

    /// <summary>Those that may be shown to authors, sorted in the same way.</summary>
    public IReadOnlyList<PropertyItemClassLookup> CachedPropertyItems =>
        behaviours ??= Sort(PropertyItemClassLookup.CreateLookupDictionary().Values.Where(static b => b.VisibleInBrainEditor), static b => b.ShortenedClassName);

    public IReadOnlyList<WorldEventData> CachedWorldEvents =>
        worldEvents ??= [.. WorldEventsManager.LoadAllActionEvents().OrderBy(static e => e.WorldEventName, StringComparer.Ordinal)];

    /// <summary>A module's verbs, with the category that each belongs to.</summary>
    public static IReadOnlyList<ReflectedFunctionLookup> GetFunctionsOf(BrainModuleClassLookup module) =>
        Sort(module.FunctionLookup.Values, f => module.GetFunctionNameWithCategory(f.FunctionName));

    /// <summary>What a query takes besides the item; null when there is no such query.</summary>
    public BrainArgumentRequirementSet GetRequirementsOfQuery(string className, string functionName) =>
        PropertyItemClassLookup.Find(className) is { } behaviour && behaviour.FunctionLookup.TryGetValue(functionName, out var query) ? new(query) : null;

    /// <summary>Whether a condition compares with a truth value or a number. Null for a variable that nobody declares.</summary>
    public BrainVariable.BrainVariableDataTypes? GetDataTypeOfVariable(BrainVariableReference reference)
    {
        if (reference.referenceType == BrainVariableReference.BrainVariableReferenceTypes.LocalToSelf)
        {
            var found = CachedBrainDatas.SelectMany(static b => b.LocalVariables).Where(v => v.ID == reference.variableID).ToArray();
            if (found.Length > 1) Log.Error($"multiple brains use {reference.variableID} as a local variable, not sure which to grab for condition");
            return found.LastOrDefault()?.DataType;
        }
        bool isOfBrain = reference.referenceType == BrainVariableReference.BrainVariableReferenceTypes.LocalToBrain && reference.referenceBrain != null;
        var variables = isOfBrain ? reference.referenceBrain.LocalVariables : BrainVariableListData.Global.Variables;
        return variables.Find(v => v.ID == reference.variableID)?.DataType;
    }

    /// <summary>A module's name without what all their names have in common.</summary>
    public static string ShortenClassName(string name) => name.Replace(nameof(BrainControlledModule) + "_", "", StringComparison.Ordinal);

    /// <summary>Orders paths by name, but deeper ones first.</summary>
    public static int CompareWithSlashOffset(string x, string y) =>
        CultureInfo.InvariantCulture.CompareInfo.Compare(x, y) + (1000 * (y.Count('/') - x.Count('/')));

    private static T[] Sort<T>(IEnumerable<T> things, Func<T, string> name) => [.. things.OrderBy(name, Comparer<string>.Create(CompareWithSlashOffset))];
}

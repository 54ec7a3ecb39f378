using System.Globalization;
using System.Reflection;
using QuillfenVR.Saving;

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

    public string[] CachedBoolVariableIDs => IDsOf(BrainVariableListData.Global.Variables, BrainVariable.BrainVariableDataTypes.Bool);
    public string[] CachedIntVariableIDs => IDsOf(BrainVariableListData.Global.Variables, BrainVariable.BrainVariableDataTypes.Int);

    /// <summary>By the names with which other brains speak of the one that has them.</summary>
    public Dictionary<string, string[]> CachedBoolLocalVariableIDs => LocalIDs(BrainVariable.BrainVariableDataTypes.Bool);
    public Dictionary<string, string[]> CachedIntLocalVariableIDs => LocalIDs(BrainVariable.BrainVariableDataTypes.Int);

    /// <summary>A module's verbs, with the category that each belongs to.</summary>
    public static IReadOnlyList<ReflectedFunctionLookup> GetFunctionsOf(BrainModuleClassLookup module) =>
        Sort(module.FunctionLookup.Values, f => module.GetFunctionNameWithCategory(f.FunctionName));

    /// <summary>What a query takes besides the item; null when there is no such query.</summary>
    public BrainArgumentRequirementSet GetRequirementsOfQuery(string className, string functionName) =>
        PropertyItemClassLookup.Find(className) is { } behaviour && behaviour.FunctionLookup.TryGetValue(functionName, out var query) ? new(query) : null;

    /// <summary>What can be asked of an item that exists only as a saved state: truths that were saved with it.</summary>
    public static string[] GetStateBoolNames(PropertyItemClassLookup behaviour) =>
    [
        PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME,
        .. NamesInSaves(behaviour.Methods),
        .. NamesInSaves(behaviour.Fields.Where(static f => f.FieldType == typeof(bool))),
        .. NamesInSaves(behaviour.Properties.Where(static p => p.PropertyType == typeof(bool))),
    ];

    private static IEnumerable<string> NamesInSaves(IEnumerable<MemberInfo> members) =>
        from member in members
        from marker in member.GetCustomAttributes(inherit: false).OfType<ISaveKeyOverride>()
        select marker.ForcedKey is { Length: > 0 } key ? key : member.Name;

    /// <summary>What a provider answers: an argument of the effect's verb, or an input of a query that is one. Null when nothing asks for it.</summary>
    public BrainArgumentRequirement FindRequirement(BrainEffect effect, BrainArgumentProviderSet set, BrainArgumentProvider provider)
    {
        BrainArgumentRequirementSet wanted = null;
        if (set.ID == 0)
        {
            if (BrainModuleClassLookup.Find(effect.ClassName)?.FunctionLookup.GetValueOrDefault(effect.FunctionToCall) is { } verb) wanted = new(verb);
        }
        else if (effect.GetProviderWhoRequiresSet(set) is { Source: BrainArgumentProviderSource.CustomArgument } owner
            && owner.ObjectRuntimeType == typeof(PropertyItemCondition) && owner.GetValue(effect, running: null) is PropertyItemCondition condition)
        {
            wanted = GetRequirementsOfQuery(condition.PropertyItemClassName, condition.PropertyItemFunctionName);
        }
        return wanted?.GetRequirementByLabel(provider.Label);
    }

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

    private static string[] IDsOf(List<BrainVariable> variables, BrainVariable.BrainVariableDataTypes type) =>
        [.. variables.Where(v => v.DataType == type).Select(static v => v.ID)];

    private Dictionary<string, string[]> LocalIDs(BrainVariable.BrainVariableDataTypes type) =>
        CachedBrainDatas.Where(static b => b.LocalVariables.Count > 0).ToDictionary(BrainHelper.GetLocalPathForBrain, b => IDsOf(b.LocalVariables, type));

    private static T[] Sort<T>(IEnumerable<T> things, Func<T, string> name) => [.. things.OrderBy(name, Comparer<string>.Create(CompareWithSlashOffset))];
}

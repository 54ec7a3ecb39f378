/*
 * Builds a plain text reference of what brains can use, from what a fresh BrainSystemCachedInfo
 * has gathered. Write appends section after section to one StringBuilder: modules with their
 * verbs, queries, variables and events. Describe makes the line of a verb, and Arguments the part
 * in braces that verbs and queries share. No state is kept between calls.
 */
using System.Reflection;
using System.Text;

namespace QuillfenVR.Brain;

/// <summary>Lists for authors, as brains write it, what there is to do, to ask and to wait for.</summary>
public static class VerbList
{
    /// <summary>
    /// Verbs of the module with this shortened name are listed without a prefix. The sorting in
    /// Write goes by type instead, so both have to mean the same module.
    /// </summary>
    private const string CoreName = "Core";

    public static string Write()
    {
        var info = new BrainSystemCachedInfo();
        var text = new StringBuilder();
        // False sorts before true, so descending order puts the core module first.
        foreach (var module in info.CachedModules.OrderByDescending(static m => m.ClassType == typeof(BrainControlledModule_Core)))
        {
            string name = BrainSystemCachedInfo.ShortenClassName(module.ClassType.Name);
            text.Append($"\n{name}{(string.IsNullOrEmpty(module.Comment) ? "" : $": {module.Comment}")}\n");
            foreach (var verb in BrainSystemCachedInfo.GetFunctionsOf(module))
                text.Append($"  {(name == CoreName ? "" : name + ".")}{Describe(module, verb)}\n");
        }
        text.Append("\nQueries for conditions\n");
        // An inherited query is skipped, so that it does not come up again under each subclass.
        foreach (var behaviour in info.CachedPropertyItems)
            foreach (var query in behaviour.FunctionLookup.Values.Where(q => q.MethodInfo.DeclaringType == behaviour.ClassType))
                text.Append($"  {behaviour.ClassType.Name}.{query.FunctionName}{Arguments(query)}\n");
        text.Append("\nQueries that saved items answer, too\n");
        foreach (var behaviour in info.CachedPropertyItems)
            foreach (string name in BrainSystemCachedInfo.GetStateBoolNames(behaviour).Skip(1)) text.Append($"  {behaviour.ClassType.Name}.{name}\n");
        text.Append("\nVariables\n");
        foreach (string name in info.CachedBoolVariableIDs) text.Append($"  {name}: bool\n");
        foreach (string name in info.CachedIntVariableIDs) text.Append($"  {name}: int\n");
        foreach (var (brain, names) in info.CachedBoolLocalVariableIDs) text.Append(string.Concat(names.Select(n => $"  {brain}.{n}: bool\n")));
        foreach (var (brain, names) in info.CachedIntLocalVariableIDs) text.Append(string.Concat(names.Select(n => $"  {brain}.{n}: int\n")));
        text.Append("\nEvents for causes\n");
        // The number behind FormatType serves as the count of kinds, 0 to 2, so the order of that
        // enum matters. An ATTACHED_TO with two kinds and an amount reads [ATTACHED_TO Kind Kind
        // amount].
        foreach (var happening in info.CachedWorldEvents)
            text.Append($"  [{happening.WorldEventName}{string.Concat(Enumerable.Repeat(" Kind", (int)happening.FormatType))}{(happening.ContainsAmount ? " amount" : "")}]\n");
        return text.ToString();
    }

    private static string Describe(BrainModuleClassLookup module, ReflectedFunctionLookup verb)
    {
        var outcomes = verb.MethodInfo.GetCustomAttribute<BrainEffectOutcomesAttribute>()?.PossibleOutcomes ?? [];
        string comment = module.GetCommentForFunction(verb.FunctionName);
        return verb.FunctionName + Arguments(verb)
            + (outcomes.Length == 0 ? "" : $"  -> {string.Join(", ", outcomes)}")
            + (string.IsNullOrEmpty(comment) ? "" : $"  // {comment}");
    }

    /// <summary>Optional ones in brackets.</summary>
    private static string Arguments(ReflectedFunctionLookup function)
    {
        // A required float speed and an optional int count give { speed: float (count: int) }.
        var wanted = new BrainArgumentRequirementSet(function).Requirements;
        return wanted.Length == 0
            ? ""
            : $" {{ {string.Join(' ', wanted.Select(static r => r.IsOptional ? $"({r.Label}: {TypeWords.Of(r.Type)})" : $"{r.Label}: {TypeWords.Of(r.Type)}"))} }}";
    }
}

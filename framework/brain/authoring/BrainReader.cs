/*
 * Fills a brain from a sheet. Read takes the small words first, then makes nodes and groups by
 * name, then reads the entries of each node in order, so that effects can refer to needs and to
 * nodes further down. The fields node, effect and verb carry the place reached: AddEffect sets the
 * last two, and the words behind it change that effect. Words run through Guard, which turns a
 * SheetException into a reported fault and goes on. ReadList is a second way in, for variables
 * without a brain.
 */
using System.Reflection;

namespace QuillfenVR.Brain;

/// <summary>Makes a brain from its text.</summary>
/// <remarks>
/// Names with a capital are nodes, and in a node effects. Small words speak of what stands above them: the brain, the node, or the effect.
/// <code>
/// Greeter: {
///   variables: { met: bool }
///   Wait: { CollectionZone.WaitForCollectionZoneNotEmpty: {} then: Greet }
///   Greet: { run: random
///     Voice.Say: "Hello!"
///     Voice.Say: "Welcome!" then: Wait
///   }
/// }
/// </code>
/// </remarks>
internal sealed partial class BrainReader(BrainData brain, ValueReader values)
{
    private const string ModulePrefix = "BrainControlledModule_";

    /// <summary>
    /// Knows this one brain alone, so a variable local to the brain itself is looked up here and
    /// not among others that use the same ID.
    /// </summary>
    private readonly BrainSystemCachedInfo info = new(brain);

    // What small words speak of.
    private BrainNode node;
    private BrainEffect effect;
    private ReflectedFunctionLookup verb;

    public void Read(Sheet sheet)
    {
        // Effects refer to the rest of their brain, and other brains may look back at this one while they are read.
        var nodes = sheet.Entries.Where(static e => char.IsUpper(e.Key[0])).ToArray();
        foreach (var (word, value) in sheet.Entries)
            if (!char.IsUpper(word[0])) Guard(word, value, AboutBrain);
        foreach (var (name, value) in nodes)
        {
            // A second node of the same name is reported but still added, since the loop below
            // pairs nodes[i] with brain.Nodes[i]. This also needs the brain's list to be empty at
            // the start.
            if (brain.GetNodeByName(name) is not null) values.Fault(value.Line, name, "there are two nodes of this name");
            var added = new BrainNode(brain.Nodes.Count);
            added.EditorSetName(name);
            if (value["group"] is { } group) added.EditorSetGroup(FindOrAddGroup(group.Text));
            brain.Nodes.Add(added);
        }
        // Clearing effect and verb for each node keeps its first words, such as run, from being
        // read as words about the last effect of the node before.
        for (int i = 0; i < nodes.Length; i++)
        {
            (node, effect, verb) = (brain.Nodes[i], null, null);
            foreach (var (word, value) in nodes[i].Value.Entries)
            {
                // Outcomes can start with a capital too: behind a verb with the outcome True, the
                // entry True: Greet is a jump and not a new effect.
                if (char.IsUpper(word[0]) && FindOutcome(word) is null) Guard(word, value, AddEffect);
                else Guard(word, value, effect is null ? AboutNode : AboutEffect);
            }
        }
    }

    /// <summary>One fault does not keep the others from being found.</summary>
    private void Guard(string word, Sheet value, Action<string, Sheet> read)
    {
        try
        {
            read(word, value);
        }
        catch (SheetException fault)
        {
            // Other exceptions pass through. The place reads Greet.then within a node, and is just
            // the word for the brain, where node is still null.
            values.Fault(fault.Line, node is null ? word : $"{node.Name}.{word}", fault.Message);
        }
    }

    private static SheetException Fault(Sheet at, string message) => new(at.Line, message);

    // ---- the brain ----

    private void AboutBrain(string word, Sheet value)
    {
        switch (word)
        {
            case "variables" or "saved": ReadVariables(word, value, brain.LocalVariables); break;
            case "outcomes": brain.TemplateOutcomes.AddRange((string[])values.Read(typeof(string[]), value)); break;
            case "needs":
                foreach (var (label, type) in value.Entries)
                {
                    // The order of the list matters, because FindNeed hands out the place in it:
                    // with door before item, $item becomes 1.
                    var requirement = new BrainTemplateRequirement();
                    requirement.EditorSetLabel(label);
                    requirement.EditorSetObjectType(TypeWords.Find(type).AssemblyQualifiedName);
                    brain.TemplateRequirements.Add(requirement);
                }
                break;
            default: throw Fault(value, "a brain has variables, saved, needs, outcomes, and nodes, which start with a capital");
        }
    }

    /// <summary>Variables that belong to no brain.</summary>
    public void ReadList(Sheet sheet, List<BrainVariable> into)
    {
        foreach (var (word, value) in sheet.Entries) Guard(word, value, (_, _) => ReadVariables(word, value, into));
    }

    /// <summary><c>{ met: bool  gifts: int  fed: { bool: [FED_TO Apple Host] } }</c>: the last one follows causes.</summary>
    private void ReadVariables(string word, Sheet sheet, List<BrainVariable> into)
    {
        if (word is not ("variables" or "saved")) throw Fault(sheet, "variables stand under variables, or under saved");

        // A fault ends the block: variables before it are kept, those after it are not read.
        foreach (var (id, value) in sheet.Entries)
        {
            // A map with one entry gives both type and causes, as in { bool: [FED_TO Apple Host]
            // }. Anything else counts by its text, which must be bool or int.
            var (type, causes) = value.Entries is [var (name, group)] ? (name, group) : (value.Text, null);
            if (type is not ("bool" or "int")) throw Fault(value, $"'{id}' must be a bool or an int");

            var variable = new BrainVariable(id, type == "int" ? BrainVariable.BrainVariableDataTypes.Int : BrainVariable.BrainVariableDataTypes.Bool)
            {
                CauseGroup = causes is null ? null : ReadCauses(causes),
            };
            if (causes is not null) variable.EditorSetVariableType(BrainVariable.BrainVariableTypes.DefinedByCauseGroup);
            variable.EditorSetIsValueSaved(word == "saved");
            into.Add(variable);
        }
    }

    // ---- a node ----

    private void AboutNode(string word, Sheet value)
    {
        // Reached only before the node's first effect, which matters for run: AddEffect looks at
        // ExecuteType when it sets the timing.
        switch (word, value.Text)
        {
            case ("run", "random"): node.EditorSetExecuteType(BrainNode.ExecuteTypes.OneRandomEffect); break;
            case ("run", "shuffled"): node.EditorSetExecuteType(BrainNode.ExecuteTypes.OneRandomEffectNonRepeating); break;
            case ("run", "all"): node.EditorSetExecuteType(BrainNode.ExecuteTypes.WaitForAllThenContinue); break;
            case ("run", "any"): node.EditorSetExecuteType(BrainNode.ExecuteTypes.WaitForAnyThenContinue); break;
            case ("run", _): throw Fault(value, "a node can run random, shuffled, all or any; without the word it runs one effect after the other");
            case ("again", "restart"): node.EditorSetInterruptType(BrainNode.InterruptTypes.InterruptSelf); break;
            case ("again", "add"): node.EditorSetInterruptType(BrainNode.InterruptTypes.ExecuteAdditively); break;
            case ("again", _): throw Fault(value, "again can be restart or add; without the word a node that still runs is left alone");
            case ("group", _): break; // known already, since other nodes may speak of it
            default: throw Fault(value, "before its effects, which start with a capital, a node has run, again and group");
        }
    }

    private int FindOrAddGroup(string name)
    {
        // A new group is numbered with the count of those before it, so the first is 0. Nodes that
        // name the same group share it.
        if (brain.NodeGroups.Find(g => g.Name == name) is not { } group)
        {
            brain.NodeGroups.Add(group = new(brain.NodeGroups.Count));
            group.EditorSetName(name);
        }
        return group.ID;
    }

    // ---- an effect ----

    private void AddEffect(string word, Sheet value)
    {
        // Set and added before the name is checked. If the module or verb is unknown, the words
        // behind still speak of this effect and don't change the one before; with verb null no
        // outcome matches.
        effect = new();
        verb = null;
        // In the order in which they stand; in other nodes they begin together.
        if (node.ExecuteType == BrainNode.ExecuteTypes.ExecuteInOrder && node.Effects.Count > 0)
            effect.EditorSetTimingMode(BrainEffect.EffectTimingModes.AfterPrevious);
        node.Effects.Add(effect);

        // Voice.Say splits at its last dot into Voice and Say. Without a dot the index is -1, so
        // the verb starts at 0 and is the whole word, and the module is Core.
        int point = word.LastIndexOf('.');
        string moduleName = point < 0 ? "Core" : word[..point], verbName = word[(point + 1)..];
        // Voice is looked for as BrainControlledModule_Voice first and then under its bare name,
        // so the prefixed class wins when both exist.
        if ((BrainModuleClassLookup.Find(ModulePrefix + moduleName) ?? BrainModuleClassLookup.Find(moduleName)) is not { } module)
            throw Fault(value, $"there is no module '{moduleName}'");
        if (!module.FunctionLookup.TryGetValue(verbName, out verb))
            throw Fault(value, $"{moduleName} has no '{verbName}'; it has: {string.Join(", ", module.FunctionLookup.Keys.Order())}");

        effect.EditorSetClassName(module.ClassType.FullName);
        effect.EditorSetFunctionName(verbName);
        // Needs ClassName, so it must follow the line that sets it. Without a defined context the
        // effect's context is self, until the word on names another.
        effect.EditorSetContextObject(BrainSystemConfigData.Current.GetDefinedContextForModuleClass(effect.ClassName));
        effect.EditorSetContextIsSelf(effect.ContextObject == null);
        ReadArguments(value);
    }

    private void AboutEffect(string word, Sheet value)
    {
        switch (word)
        {
            case "at": SetTiming(BrainEffect.EffectTimingModes.Normal); break;
            case "with": SetTiming(BrainEffect.EffectTimingModes.WithPrevious); break;
            case "after": SetTiming(BrainEffect.EffectTimingModes.AfterPrevious); break;
            case "on":
                effect.EditorSetContextIsSelf(false);
                if (FindNeed(value, typeof(UniqueObjectData)) is { } need) effect.EditorSetContextObjectTemplateID(need);
                else effect.EditorSetContextObject((UniqueObjectData)values.Read(typeof(UniqueObjectData), value));
                break;
            case "then": effect.EditorSetNodeIDToTriggerOnOutcome(FindNode(value), ""); break;
            default:
                // The verb's own spelling is stored, so true: becomes True if the verb declares it
                // so.
                string outcome = FindOutcome(word) ?? throw Fault(value, $"{effect.FunctionToCall} has no outcome '{word}'; behind an effect stand at, with, after, on, then"
                    + string.Concat(OutcomesOfVerb().Select(static o => ", " + o)));
                effect.EditorSetNodeIDToTriggerOnOutcome(FindNode(value), outcome);
                break;
        }

        // The current effect is in the list already, so a count above 1 means that one stands
        // before it. For a first effect, after: 2 is a plain delay of 2.
        void SetTiming(BrainEffect.EffectTimingModes mode)
        {
            // Only in a row does an effect have one before it; elsewhere the words mean a delay.
            bool isInRow = node.ExecuteType == BrainNode.ExecuteTypes.ExecuteInOrder && node.Effects.Count > 1;
            effect.EditorSetTimingMode(isInRow ? mode : BrainEffect.EffectTimingModes.Normal);
            effect.EditorSetDelayTime(value.Number);
        }
    }

    private int FindNode(Sheet name) => brain.GetNodeByName(name.Text)?.ID ?? throw Fault(name, $"there is no node '{name}'");

    /// <summary>An outcome as the verb spells it: some write "true" and some "True".</summary>
    private string FindOutcome(string word) => OutcomesOfVerb().FirstOrDefault(o => o.Equals(word, StringComparison.OrdinalIgnoreCase));

    private IEnumerable<string> OutcomesOfVerb()
    {
        if (verb is null) return [];
        // Declared outcomes shut out those of a brain among the arguments. The latter are found
        // only once ReadArguments has filled the sets and the brain that is run has its outcomes,
        // which Read takes up before the nodes.
        if (verb.MethodInfo.GetCustomAttribute<BrainEffectOutcomesAttribute>() is { } declared) return declared.PossibleOutcomes;

        // A brain that is run ends with outcomes of its own.
        return effect.ArgumentProviderSets.SelectMany(static s => s.Contents)
            .Select(static p => p.Value?.ObjectData)
            .OfType<BrainData>()
            .SelectMany(static b => b.TemplateOutcomes);
    }
}

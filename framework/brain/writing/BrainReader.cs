/*
 * Turns the sheet of a brain into the nodes, effects, arguments and causes of the BrainData it is
 * given. Read goes over the sheet in three passes: the brain's small words, then a bare node for
 * each capital name, then the nodes' contents. In the last pass the fields node, effect and verb
 * mark the place reached; AddEffect moves effect and verb on, and later words are read against
 * them, so the sheet's order matters. ReadProvider and ReadCustomArgument call each other for
 * nested arguments. Faults are thrown as SheetException, which Guard reports word by word.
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
internal sealed class BrainReader(BrainData brain, ValueReader values)
{
    private const string ModulePrefix = "BrainControlledModule_";

    // In the order of their types.
    private static readonly string[] Comparisons = ["=", "!=", "<", "<=", ">", ">="];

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
            // A second node of the same name is reported but still added, so that places in
            // brain.Nodes go on matching those in nodes.
            if (brain.GetNodeByName(name) is not null) values.Fault(value.Line, name, "there are two nodes of this name");
            var added = new BrainNode(brain.Nodes.Count);
            added.EditorSetName(name);
            brain.Nodes.Add(added);
        }
        // nodes[i] and brain.Nodes[i] belong together only if the brain had no nodes before Read.
        for (int i = 0; i < nodes.Length; i++)
        {
            (node, effect, verb) = (brain.Nodes[i], null, null);
            foreach (var (word, value) in nodes[i].Value.Entries)
            {
                // A capital alone does not make an effect: behind a verb with the outcome True,
                // the word True says where that outcome leads. Small words belong to the node
                // until its first effect, then to the effect last begun.
                if (char.IsUpper(word[0]) && FindOutcome(word) is null) Guard(word, value, AddEffect);
                else Guard(word, value, effect is null ? AboutNode : AboutEffect);
            }
        }
    }

    /// <summary>One fault does not keep the others from being found.</summary>
    private void Guard(string word, Sheet value, Action<string, Sheet> read)
    {
        // Only SheetException is caught; anything else ends the reading. What the word had changed
        // before its fault stays in the brain.
        try
        {
            read(word, value);
        }
        catch (SheetException fault)
        {
            values.Fault(fault.Line, node is null ? word : $"{node.Name}.{word}", fault.Message);
        }
    }

    private static SheetException Fault(Sheet at, string message) => new(at.Line, message);

    // ---- the brain ----

    private void AboutBrain(string word, Sheet value)
    {
        switch (word)
        {
            case "variables": ReadVariables(value, brain.LocalVariables); break;
            case "saved": ReadVariables(value, brain.LocalVariables, isSaved: true); break;
            case "outcomes": brain.TemplateOutcomes.AddRange((string[])values.Read(typeof(string[]), value)); break;
            case "needs":
                foreach (var (label, type) in value.Entries)
                {
                    var requirement = new BrainTemplateRequirement();
                    requirement.EditorSetLabel(label);
                    requirement.EditorSetObjectType(TypeWords.Find(type).AssemblyQualifiedName);
                    // Arguments refer to a need by its place in this list, see FindNeed, so the
                    // order in which needs are added is part of the result.
                    brain.TemplateRequirements.Add(requirement);
                }
                break;
            default: throw Fault(value, "a brain has variables, saved, needs, outcomes, and nodes, which start with a capital");
        }
    }

    /// <summary><c>{ met: bool  gifts: int  fed: { bool: [FED_TO Apple Host] } }</c>: the last one follows causes.</summary>
    public void ReadVariables(Sheet sheet, List<BrainVariable> into, bool isSaved = false)
    {
        foreach (var (id, value) in sheet.Entries)
        {
            // A plain word gives the type and no causes. A map with a single entry gives both: the
            // key bool is the type, and the list behind it holds the causes.
            var (type, causes) = value.Entries is [var (name, group)] ? (name, group) : (value.Text, null);
            if (type is not ("bool" or "int")) throw Fault(value, $"'{id}' must be a bool or an int");

            var variable = new BrainVariable(id, type == "int" ? BrainVariable.BrainVariableDataTypes.Int : BrainVariable.BrainVariableDataTypes.Bool)
            {
                CauseGroup = causes is null ? null : ReadCauses(causes),
            };
            if (causes is not null) variable.EditorSetVariableType(BrainVariable.BrainVariableTypes.DefinedByCauseGroup);
            variable.EditorSetIsValueSaved(isSaved);
            into.Add(variable);
        }
    }

    // ---- a node ----

    private void AboutNode(string word, Sheet value)
    {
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
            case ("group", _): node.EditorSetGroup(FindOrAddGroup(value.Text)); break;
            default: throw Fault(value, "before its effects, which start with a capital, a node has run, again and group");
        }
    }

    private int FindOrAddGroup(string name)
    {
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
        // The new effect takes its place before its name is looked up. If the module or verb is
        // unknown, the words behind it are still read against this effect and do not change the
        // one before it.
        effect = new();
        verb = null;
        // In the order in which they stand; in other nodes they begin together.
        if (node.ExecuteType == BrainNode.ExecuteTypes.ExecuteInOrder && node.Effects.Count > 0) effect.EditorSetTimingMode(BrainEffect.EffectTimingModes.AfterPrevious);
        // Added only after the timing was chosen, since the count must not yet include this
        // effect: the first keeps its own timing, and the second gets AfterPrevious in a node that
        // runs in order.
        node.Effects.Add(effect);

        // Voice.Say has its point at 5 and gives the module Voice and the verb Say. A word without
        // a point gives -1, so the verb starts at 0 and the module is Core.
        int point = word.LastIndexOf('.');
        string moduleName = point < 0 ? "Core" : word[..point], verbName = word[(point + 1)..];
        if ((BrainModuleClassLookup.Find(ModulePrefix + moduleName) ?? BrainModuleClassLookup.Find(moduleName)) is not { } module)
            throw Fault(value, $"there is no module '{moduleName}'");
        if (!module.FunctionLookup.TryGetValue(verbName, out verb))
            throw Fault(value, $"{moduleName} has no '{verbName}'; it has: {string.Join(", ", module.FunctionLookup.Keys.Order())}");

        effect.EditorSetClassName(module.ClassType.FullName);
        effect.EditorSetFunctionName(verbName);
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
                string outcome = FindOutcome(word) ?? throw Fault(value, $"{effect.FunctionToCall} has no outcome '{word}'; behind an effect stand at, with, after, on, then"
                    + string.Concat(OutcomesOfVerb().Select(static o => ", " + o)));
                effect.EditorSetNodeIDToTriggerOnOutcome(FindNode(value), outcome);
                break;
        }

        // The effect is already in the list, so a count of 1 means that it is the first. There
        // "after: 2" becomes Normal with a delay of 2; on a later effect it stays AfterPrevious.
        void SetTiming(BrainEffect.EffectTimingModes mode)
        {
            // Before the first effect there is only the node's own start.
            effect.EditorSetTimingMode(node.Effects.Count == 1 ? BrainEffect.EffectTimingModes.Normal : mode);
            effect.EditorSetDelayTime(value.Number);
        }
    }

    /// <summary>
    /// Works for nodes further down as well, because Read adds all of them before it reads an
    /// effect.
    /// </summary>
    private int FindNode(Sheet name) => brain.GetNodeByName(name.Text)?.ID ?? throw Fault(name, $"there is no node '{name}'");

    /// <summary>An outcome as the verb spells it: some write "true" and some "True".</summary>
    private string FindOutcome(string word) => OutcomesOfVerb().FirstOrDefault(o => o.Equals(word, StringComparison.OrdinalIgnoreCase));

    /// <summary>
    /// Declared outcomes win. Otherwise they come from the brains among the effect's arguments, so
    /// ReadArguments must have filled these before an outcome word is looked up.
    /// </summary>
    private IEnumerable<string> OutcomesOfVerb()
    {
        if (verb is null) return [];
        if (verb.MethodInfo.GetCustomAttribute<BrainEffectOutcomesAttribute>() is { } declared) return declared.PossibleOutcomes;

        // A brain that is run ends with outcomes of its own.
        return effect.ArgumentProviderSets.SelectMany(static s => s.Contents).Select(static p => p.Value?.ObjectData).OfType<BrainData>().SelectMany(static b => b.TemplateOutcomes);
    }

    // ---- arguments ----

    /// <summary>By name, or in order; a verb that needs a single one takes it as it stands.</summary>
    private void ReadArguments(Sheet sheet)
    {
        var wanted = new BrainArgumentRequirementSet(verb).Requirements;
        var set = new BrainArgumentProviderSet(0, verb.FunctionName, null);
        // The set has to be in the effect before its values are read, because ReadCustomArgument
        // asks the effect for an unused ID.
        effect.ArgumentProviderSets.Add(set);

        // Holds for one required argument among optional ones, or one argument in all. Such a verb
        // gets an unnamed value whole, even a list, as wanted[0], and the others count as not
        // given.
        bool isSingle = wanted.Count(static r => !r.IsOptional) == 1 || wanted.Length == 1;
        // A map names arguments unless it is the single argument itself: { times: 3 of: [...] }
        // has no key that is a label, so a verb that wants causes gets it whole. One matching key
        // is enough to read it as names, and an empty map counts as named.
        bool isNamed = sheet.IsMap && !(isSingle && CanBeMap(wanted[0].Type) && sheet.Entries.Count > 0 && !sheet.Entries.Any(e => wanted.Any(r => r.Label == e.Key)));
        if (isNamed) CheckNames(sheet, wanted);
        else if (!isSingle && (sheet.IsList ? sheet.Items.Count : 1) > wanted.Length) throw Fault(sheet, $"{verb.FunctionName} takes {wanted.Length} arguments");

        for (int i = 0; i < wanted.Length; i++)
        {
            // By label, whole, or by place. Three items for two arguments have been turned away
            // above; too few give null here, and ReadProvider decides whether that argument may be
            // missing.
            var value = isNamed ? sheet[wanted[i].Label]
                : isSingle || !sheet.IsList ? i == 0 ? sheet : null
                : sheet.Items.ElementAtOrDefault(i);
            set.Contents.Add(ReadProvider(wanted[i], value, sheet));
        }
    }

    /// <summary>Then a map can be the argument itself instead of naming it.</summary>
    private static bool CanBeMap(Type type) => typeof(ICustomBrainArgument).IsAssignableFrom(type) || type == typeof(BrainCauseGroup) || type == typeof(Curve);

    private void CheckNames(Sheet sheet, BrainArgumentRequirement[] wanted)
    {
        foreach (var (name, value) in sheet.Entries)
            if (!wanted.Any(r => r.Label == name)) throw Fault(value, $"there is no argument '{name}'; there are: {string.Join(", ", wanted.Select(static r => r.Label))}");
    }

    private BrainArgumentProvider ReadProvider(BrainArgumentRequirement wanted, Sheet value, Sheet around)
    {
        var provider = new BrainArgumentProvider(wanted);
        if (value is null)
        {
            // The missing value has no line, so the fault points at the sheet around it. An
            // optional argument without a default leaves the provider as it was made.
            if (!wanted.IsOptional) throw Fault(around, $"'{wanted.Label}' is missing, a {TypeWords.Of(wanted.Type)}");
            if (wanted.DefaultIfOptional is not null) provider.Value = wanted.DefaultIfOptional;
        }
        else if (FindNeed(value, wanted.Type) is { } need)
        {
            // The index means the place of a need here, and the ID of an argument set for a custom
            // argument; the source tells which.
            provider.EditorSetSource(BrainArgumentProviderSource.FromTemplate);
            provider.SetAdditionalDataIndex(need);
        }
        else if (provider.Source == BrainArgumentProviderSource.CustomArgument) provider.SetAdditionalDataIndex(ReadCustomArgument(wanted, value));
        else provider.Value = BrainParameter.Of(wanted.Type, ReadValue(wanted.Type, value));
        return provider;
    }

    /// <summary><c>$item</c> is what the brain was given for its need "item". Null for any other value.</summary>
    private int? FindNeed(Sheet value, Type wanted)
    {
        if (value.IsQuoted || !value.Text.StartsWith('$')) return null;

        int place = brain.TemplateRequirements.FindIndex(r => r.Label == value.Text[1..]);
        if (place < 0) throw Fault(value, $"the brain has no need '{value.Text[1..]}'");
        if (!wanted.IsAssignableFrom(brain.TemplateRequirements[place].ObjectRuntimeType)) throw Fault(value, $"'{value}' is not a {TypeWords.Of(wanted)}");

        return place;
    }

    /// <summary>Fills a set of inputs and returns its number.</summary>
    private int ReadCustomArgument(BrainArgumentRequirement wanted, Sheet value)
    {
        var argument = (ICustomBrainArgument)Activator.CreateInstance(wanted.Type);
        var inputs = argument.WriteOut(value, brain);
        var set = new BrainArgumentProviderSet(effect.GetNextUnusedArgumentProviderSetID(), wanted.Label, null);
        // Added at once, so that a custom argument nested in this one finds the ID taken and gets
        // another.
        effect.ArgumentProviderSets.Add(set);

        // What it asks for next can depend on what it has been given.
        while (Array.Find(argument.GetRequirementSet(info).Requirements, r => set.GetProviderByLabel(r.Label) is null) is { } next)
        {
            // Each round fills the first requirement without a provider, then lets the argument
            // see the set, which may change what it requires. Optional ones get a provider too, so
            // none is asked for twice.
            set.Contents.Add(ReadProvider(next, inputs[next.Label], value));
            argument.SetupFromRequirementProviderSet(effect, set, running: null);
        }
        // Only names that the author wrote are checked; a sheet that WriteOut made itself is
        // passed over. This comes after the loop because only then is the list of requirements
        // complete.
        if (ReferenceEquals(inputs, value)) CheckNames(inputs, argument.GetRequirementSet(info).Requirements);
        return set.ID;
    }

    /// <summary>
    /// A text given for an int is tried as a node first and then as a group, so a node wins over a
    /// group of the same name.
    /// </summary>
    private object ReadValue(Type type, Sheet value)
    {
        if (type == typeof(BrainCauseGroup)) return ReadCauses(value);

        // Verbs know nodes and groups by their numbers, authors by their names.
        if (type == typeof(int) && !value.TryNumber(out _))
            return brain.GetNodeByName(value.Text)?.ID ?? brain.NodeGroups.Find(g => g.Name == value.Text)?.ID ?? throw Fault(value, $"'{value}' is neither a whole number nor a node");
        // The place in Comparisons is cast to the enum, so <= at place 3 becomes the member with
        // the value 3. A word that is no sign gives -1 and is left to values.Read.
        if (type == typeof(BrainVariable.BrainVariableComparisonTypes) && Array.IndexOf(Comparisons, value.Text) is >= 0 and var comparison)
            return (BrainVariable.BrainVariableComparisonTypes)comparison;
        return values.Read(type, value);
    }

    // ---- causes ----

    /// <summary><c>[GRABBED Mug]</c>, several in a list, or <c>{ any: [...] }</c> and <c>{ times: 3 of: [...] }</c>.</summary>
    private BrainCauseGroup ReadCauses(Sheet sheet)
    {
        var group = new BrainCauseGroup();
        if (!sheet.IsMap)
        {
            AddCauses(sheet, isPositive: true);
            return group;
        }
        foreach (var (word, value) in sheet.Entries)
        {
            switch (word)
            {
                case "all" or "of": AddCauses(value, isPositive: true); break;
                case "any":
                    group.EditorSetLogicType(BrainCauseGroup.LogicTypes.ExecuteOnAnyComplete);
                    AddCauses(value, isPositive: true);
                    break;
                case "undo": AddCauses(value, isPositive: false); break;
                case "times":
                    group.EditorSetLogicType(BrainCauseGroup.LogicTypes.ExecuteAfterNumberComplete);
                    // The cast drops a fraction, so 2.9 asks for 2.
                    group.EditorSetNumberRequiredToComplete((int)value.Number);
                    break;
                case "repeats": group.EditorSetResetOnComplete((bool)values.Read(typeof(bool), value)); break;
                case "once":
                    // Goes over the causes read so far, so once has to stand behind the lists it
                    // is to apply to. A value of true forbids the repeat.
                    foreach (var cause in group.Causes) cause.EditorSetAllowRepeat(!(bool)values.Read(typeof(bool), value));
                    break;
                default: throw Fault(value, "causes are written [VERB Kind], in a list, or as a map with all, any, or times, of and undo; and repeats, once");
            }
        }
        return group;

        // The first item decides. [GRABBED Mug] begins with a word and is one cause; [[GRABBED
        // Mug] [FED_TO Apple Host]] begins with a list and gives two.
        void AddCauses(Sheet causes, bool isPositive)
        {
            // A single one can stand without its outer brackets.
            foreach (var cause in causes.Items is [{ IsList: true }, ..] ? causes.Items : [causes])
            {
                group.Causes.Add(ReadCause(cause));
                group.Causes[^1].EditorSetIsPositive(isPositive);
            }
        }
    }

    private BrainCause ReadCause(Sheet sheet)
    {
        var words = sheet.IsList ? sheet.Items.ToList() : [sheet];
        var cause = new BrainCause((WorldEventData)values.Read(typeof(WorldEventData), words[0]));
        if (words.Count > 1 && words[^1].TryNumber(out float amount))
        {
            cause.EditorSetAmount(amount);
            words.RemoveAt(words.Count - 1);
        }
        // The number behind FormatType is how many kinds the event takes. With 2, [FED_TO Apple
        // Host] passes with its 3 words; a number at the end has already been taken off as the
        // amount and does not count.
        if (words.Count != 1 + (int)cause.WorldEventData.FormatType) throw Fault(sheet, $"{words[0]} takes {(int)cause.WorldEventData.FormatType} kinds of items");

        if (words.Count > 1) cause.EditorSetWorldItem1((WorldItemData)values.Read(typeof(WorldItemData), words[1]));
        if (words.Count > 2) cause.EditorSetWorldItem2((WorldItemData)values.Read(typeof(WorldItemData), words[2]));
        return cause;
    }
}

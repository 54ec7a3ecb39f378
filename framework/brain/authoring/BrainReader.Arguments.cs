/*
 * Turns what stands behind a verb into the providers of the current effect. ReadArguments matches
 * the sheet to what the verb asks for, and ReadProvider settles whether an argument takes a
 * default, a need of the brain, a further set of inputs or a plain value. ReadCustomArgument calls
 * ReadProvider again for nested inputs. The fields effect and verb must be set before, as
 * AddEffect does; causes need neither, so variables use ReadCauses too.
 */
namespace QuillfenVR.Brain;

// What effects are given.
internal sealed partial class BrainReader
{
    // In the order of their types.
    private static readonly string[] Comparisons = ["=", "!=", "<", "<=", ">", ">="];

    private const string GroupNumber = "nodeGroupID"; // so verbs call it

    /// <summary>By name, or in order; a verb that needs a single one takes it as it stands.</summary>
    private void ReadArguments(Sheet sheet)
    {
        var wanted = new BrainArgumentRequirementSet(verb).Requirements;
        // Number 0 marks the verb's own arguments, as FindRequirement expects. The set joins the
        // effect before it is filled, because nested arguments add sets of their own during the
        // reading.
        var set = new BrainArgumentProviderSet(0, verb.FunctionName, null);
        effect.ArgumentProviderSets.Add(set);

        // One required argument is enough, however many optional ones there are. The whole value,
        // even a list, then goes to the first argument, and the others get null.
        bool isSingle = wanted.Count(static r => !r.IsOptional) == 1 || wanted.Length == 1;
        // A map without a known label can itself be the single argument, as { any: [...] } for
        // causes. One matching label makes it a map of names. So does being empty: {} leaves the
        // arguments to their defaults, or to the fault for a missing one.
        bool isNamed = sheet.IsMap
            && !(isSingle && CanBeMap(wanted[0].Type) && sheet.Entries.Count > 0 && !sheet.Entries.Any(e => wanted.Any(r => r.Label == e.Key)));
        if (isNamed) CheckNames(sheet, wanted);
        else if (!isSingle && (sheet.IsList ? sheet.Items.Count : 1) > wanted.Length)
            throw Fault(sheet, $"{verb.FunctionName} takes {wanted.Length} arguments");

        for (int i = 0; i < wanted.Length; i++)
        {
            var value = isNamed ? sheet[wanted[i].Label]
                : isSingle || !sheet.IsList ? i == 0 ? sheet : null
                : sheet.Items.ElementAtOrDefault(i);
            set.Contents.Add(ReadProvider(wanted[i], value, sheet));
        }
    }

    /// <summary>Whether a map can be the argument itself, and need not name it.</summary>
    private static bool CanBeMap(Type type) => typeof(ICustomBrainArgument).IsAssignableFrom(type) || type == typeof(BrainCauseGroup) || type == typeof(Curve);

    private void CheckNames(Sheet sheet, BrainArgumentRequirement[] wanted)
    {
        foreach (var (name, value) in sheet.Entries)
            if (!wanted.Any(r => r.Label == name))
                throw Fault(value, $"there is no argument '{name}'; there are: {string.Join(", ", wanted.Select(static r => r.Label))}");
    }

    private BrainArgumentProvider ReadProvider(BrainArgumentRequirement wanted, Sheet value, Sheet around)
    {
        var provider = new BrainArgumentProvider(wanted);
        if (value is null)
        {
            if (!wanted.IsOptional) throw Fault(around, $"'{wanted.Label}' is missing, a {TypeWords.Of(wanted.Type)}");
            if (wanted.DefaultIfOptional is not null) provider.Value = wanted.DefaultIfOptional;
        }
        else if (FindNeed(value, wanted.Type) is { } need)
        {
            // The index is read according to the source: here it is the place of a need, below it
            // is the number of a set of inputs. Needs are tried first, so that $item can stand for
            // a custom argument as well.
            provider.EditorSetSource(BrainArgumentProviderSource.FromTemplate);
            provider.SetAdditionalDataIndex(need);
        }
        else if (provider.Source == BrainArgumentProviderSource.CustomArgument) provider.SetAdditionalDataIndex(ReadCustomArgument(wanted, value));
        else provider.Value = BrainParameter.Of(wanted.Type, ReadValue(wanted, value));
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
        // This instance just tells which inputs are wanted; the effect keeps the set, not the
        // instance.
        var argument = (ICustomBrainArgument)Activator.CreateInstance(wanted.Type);
        var inputs = argument.WriteOut(value, brain);
        var set = new BrainArgumentProviderSet(effect.GetNextUnusedArgumentProviderSetID(), wanted.Label, null);
        effect.ArgumentProviderSets.Add(set);

        // What it asks for next can depend on what it has been given.
        while (Array.Find(argument.GetRequirementSet(info).Requirements, r => set.GetProviderByLabel(r.Label) is null) is { } next)
        {
            // For the strings [a b] the first round adds numberOfStrings with 2, after which the
            // argument also asks for string0 and string1; two more rounds and nothing is missing.
            // The setup must follow each added input, or the list would stay at its old length.
            set.Contents.Add(ReadProvider(next, inputs[next.Label], value));
            argument.SetupFromRequirementProviderSet(effect, set, running: null);
        }
        // The full set of labels is known only now. Names need the check if the author wrote them,
        // not if WriteOut made them.
        if (ReferenceEquals(inputs, value)) CheckNames(inputs, argument.GetRequirementSet(info).Requirements);
        return set.ID;
    }

    private object ReadValue(BrainArgumentRequirement wanted, Sheet value)
    {
        var type = wanted.Type;
        if (type == typeof(BrainCauseGroup)) return ReadCauses(value);

        // Verbs know nodes and groups by their numbers, authors by their names. A group may be called like one of its nodes.
        if (type == typeof(int) && !value.TryNumber(out _))
            return (wanted.Label == GroupNumber ? brain.NodeGroups.Find(g => g.Name == value.Text)?.ID : brain.GetNodeByName(value.Text)?.ID)
                ?? throw Fault(value, $"'{value}' is neither a whole number nor a {(wanted.Label == GroupNumber ? "group" : "node")}");
        // The place in Comparisons is cast to the enum, so <= gives the comparison with the value
        // 3. Reordering one without the other would silently change what brains compare.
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
        // Words work in the order written: of any and times the later one decides the logic, and
        // once reaches just the causes added before it.
        foreach (var (word, value) in sheet.Entries)
        {
            switch (word)
            {
                case "of": AddCauses(value, isPositive: true); break;
                case "any":
                    group.EditorSetLogicType(BrainCauseGroup.LogicTypes.ExecuteOnAnyComplete);
                    AddCauses(value, isPositive: true);
                    break;
                case "undo": AddCauses(value, isPositive: false); break;
                case "times":
                    group.EditorSetLogicType(BrainCauseGroup.LogicTypes.ExecuteAfterNumberComplete);
                    group.EditorSetNumberRequiredToComplete((int)value.Number);
                    break;
                case "repeats": group.EditorSetResetOnComplete((bool)values.Read(typeof(bool), value)); break;
                case "once":
                    foreach (var cause in group.Causes) cause.EditorSetAllowRepeat(!(bool)values.Read(typeof(bool), value));
                    break;
                default: throw Fault(value, "causes are written [VERB Kind], in a list, or as a map with any, or times, of and undo; and repeats, once");
            }
        }
        return group;

        // The first item decides: [GRABBED Mug] starts with a word and is one cause, [[GRABBED
        // Mug] [GRABBED Cup]] starts with a list and is two.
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
        // A number at the end is the amount: [GRABBED Mug 3] leaves two words and an amount of 3.
        // It is taken off the copied list, so that the count below sees the event and its kinds
        // alone.
        if (words.Count > 1 && words[^1].TryNumber(out float amount))
        {
            cause.EditorSetAmount(amount);
            words.RemoveAt(words.Count - 1);
        }
        // FormatType's number serves as the count of kinds: [FED_TO Apple Host] has three words
        // and so needs the value 2.
        if (words.Count != 1 + (int)cause.WorldEventData.FormatType)
            throw Fault(sheet, $"{words[0]} takes {(int)cause.WorldEventData.FormatType} kinds of items");

        if (words.Count > 1) cause.EditorSetWorldItem1((WorldItemData)values.Read(typeof(WorldItemData), words[1]));
        if (words.Count > 2) cause.EditorSetWorldItem2((WorldItemData)values.Read(typeof(WorldItemData), words[2]));
        return cause;
    }
}

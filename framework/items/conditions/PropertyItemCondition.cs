/*
 * Puts a yes/no question to a live item through one of its behaviours, and compares the answer
 * with the one wanted. In content the question is short text, which WriteOut parses with Read and
 * turns into a map with labelled inputs. GetRequirementSet declares those same labels, and
 * SetupFromRequirementProviderSet takes their values and passes them to Setup, which replaces the
 * whole question. Evaluate then hands the condition to the item, which looks up the answer. Three
 * fixed inputs come before the query's own, and the code that declares and reads them relies on
 * that order.
 */
using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>A question to a live item, and the answer that is wanted: one of the queries that a
/// behaviour class offers, or whether the item has that behaviour at all.</summary>
public class PropertyItemCondition : ICustomBrainArgument
{
    /// <summary>
    /// Must equal the number of requirements that GetRequirementSet adds before those of the query:
    /// whatever comes after that many inputs is taken as a parameter.
    /// </summary>
    private const int FixedInputs = 3;

    public PropertyItemCondition() { }

    /// <summary>
    /// Keeps the full name without the module, unlike PropertyStateCondition, which stores the
    /// assembly-qualified name; the two strings can't be swapped.
    /// </summary>
    public PropertyItemCondition(Type behaviour, string functionName, bool desiredState, params object[] parameters)
        : this(behaviour.FullName, functionName, desiredState, parameters) { }

    public PropertyItemCondition(string className, string functionName, bool desiredState, params object[] parameters) =>
        Setup(className, functionName, desiredState, parameters);

    /// <summary>Full name of the behaviour class.</summary>
    public string PropertyItemClassName { get; private set; } = "";
    public string PropertyItemFunctionName { get; private set; } = "";
    public bool DesiredState { get; private set; } = true;

    /// <summary>What the query takes besides the item.</summary>
    public List<object> Parameters { get; } = [];

    /// <summary>
    /// Replaces everything that was set before. Null names become empty strings, and a null array
    /// leaves no parameters.
    /// </summary>
    public void Setup(string className, string functionName, bool desiredState, params object[] parameters)
    {
        (PropertyItemClassName, PropertyItemFunctionName, DesiredState) = (className ?? "", functionName ?? "", desiredState);
        Parameters.Clear();
        if (parameters is not null) Parameters.AddRange(parameters);
    }

    /// <summary>
    /// The parameters are spread into a new array because the list itself would arrive as one
    /// single parameter. The values in it are shared with the copy.
    /// </summary>
    public PropertyItemCondition Copy() => new(PropertyItemClassName, PropertyItemFunctionName, DesiredState, [.. Parameters]);

    public bool Evaluate(WorldItem item) => item.CheckPropertyItemCondition(this);

    /// <summary>
    /// The names must be set before this is called, since they decide which query's inputs follow
    /// the fixed ones. If nothing is found for them, only the fixed three are asked for.
    /// </summary>
    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<string>("propertyItemClassName");
        set.AddRequirement<string>("propertyItemFunctionName");
        set.AddRequirement<bool>("desiredState");
        foreach (var requirement in info.GetRequirementsOfQuery(PropertyItemClassName, PropertyItemFunctionName)?.Requirements ?? [])
            set.AddRequirement(requirement);
        return set;
    }

    /// <summary>
    /// With five inputs, the first three are read by label and the last two become Parameters, in
    /// the order in which they were declared.
    /// </summary>
    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running) => Setup(
        inputs.GetValueFromProvider<string>(effect, "propertyItemClassName", running),
        inputs.GetValueFromProvider<string>(effect, "propertyItemFunctionName", running),
        inputs.GetValueFromProvider<bool>(effect, "desiredState", running),
        [.. inputs.Contents.Skip(FixedInputs).Select(p => p.GetValue(effect, running))]); // by their place, whatever their labels

    /// <summary><c>Cookable.IsCooked</c>, <c>!Cookable.IsCooked</c>, <c>[Container.HoldsMoreThan
    /// .5]</c>, or <c>Cookable</c> for having the behaviour at all.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        // A map is taken as written out already, so a second pass changes nothing.
        if (written.IsMap) return written;

        // In a list the first entry is the question and the rest are its values; anything else is
        // the question alone.
        var (behaviour, query, desiredState) = Read(written.IsList ? written.Items[0] : written);
        var labels = new BrainSystemCachedInfo(brain).GetRequirementsOfQuery(behaviour.ClassType.FullName, query)?.Requirements ?? [];
        // Empty labels can mean a query without inputs or one that doesn't exist, so the
        // behaviour's own table decides. Asking for the behaviour itself is let through by name.
        if (labels.Length == 0 && query != PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME && !behaviour.FunctionLookup.ContainsKey(query))
            throw new SheetException(written.Line, $"{behaviour.ClassType.Name} has no query '{query}'; it has: {string.Join(", ", behaviour.FunctionLookup.Keys)}");

        // Values are paired with the query's labels by place: in [Container.HoldsMoreThan .5] the
        // .5 goes under its first label.
        return Sheet.Map([
            new("propertyItemClassName", Sheet.Word(behaviour.ClassType.FullName)),
            new("propertyItemFunctionName", Sheet.Word(query)),
            new("desiredState", Sheet.Word(desiredState ? "true" : "false")),
            .. labels.Zip(written.Items.Skip(1), static (l, value) => new KeyValuePair<string, Sheet>(l.Label, value)),
        ], written.Line);
    }

    /// <summary>A behaviour class, what is asked of it, and the answer that is wanted.</summary>
    internal static (PropertyItemClassLookup Behaviour, string Question, bool DesiredState) Read(Sheet written)
    {
        // "!Cookable.IsCooked" has 18 characters and 17 once trimmed; the differing length is what
        // makes the wanted answer false. The cut is at the first point, so a class name can't be
        // written with its namespace.
        string text = written.Text.TrimStart('!');
        int point = text.IndexOf('.');
        if (PropertyItemClassLookup.Find(point < 0 ? text : text[..point]) is not { } behaviour)
            throw new SheetException(written.Line, $"there is no behaviour for '{written}': conditions are written Behaviour.Query, with a ! before it if that must be false");

        // The question isn't checked here, because PropertyStateCondition also uses this method
        // and takes it as a key of the saved state. WriteOut makes the check for live items.
        return (behaviour, point < 0 ? PropertyItem.HAS_PROPERTYITEM_FUNCTION_NAME : text[(point + 1)..], text.Length == written.Text.Length);
    }

    public override string ToString() =>
        $"{{{PropertyItemClassName}.{PropertyItemFunctionName}{string.Concat(Parameters.Select(static p => $" {p}"))} == {DesiredState}}}";
}

/// <summary>Conditions that a live item must meet, all or any of them.</summary>
public class PropertyItemConditionParameterList : ConditionParameterList<PropertyItemCondition, WorldItem>
{
    public PropertyItemConditionParameterList() => Items = [];
    /// <summary>
    /// Null gives an empty list, as Holds would fail on a null entry.
    /// </summary>
    public PropertyItemConditionParameterList(PropertyItemCondition condition) => Items = condition is null ? [] : [condition];

    protected override bool Holds(PropertyItemCondition condition, WorldItem item) => condition.Evaluate(item);

    public override string ToString() => $"{{{Type}{string.Concat<PropertyItemCondition>(Conditions)}}}";
}

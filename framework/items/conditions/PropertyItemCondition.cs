using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>A question to a live item, and the answer that is wanted: one of the queries that a behaviour class offers, or whether the item has that behaviour at all.</summary>
public class PropertyItemCondition : ICustomBrainArgument
{
    private const int FixedInputs = 3;

    public PropertyItemCondition() { }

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

    public void Setup(string className, string functionName, bool desiredState, params object[] parameters)
    {
        (PropertyItemClassName, PropertyItemFunctionName, DesiredState) = (className, functionName, desiredState);
        Parameters.Clear();
        if (parameters is not null) Parameters.AddRange(parameters);
    }

    public PropertyItemCondition Copy() => new(PropertyItemClassName, PropertyItemFunctionName, DesiredState, [.. Parameters]);

    public bool Evaluate(WorldItem item) => item.CheckPropertyItemCondition(this);

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<string>("propertyItemClassName");
        set.AddRequirement<string>("propertyItemFunctionName");
        set.AddRequirement<bool>("desiredState");
        foreach (var requirement in info.GetRequirementsOfQuery(PropertyItemClassName, PropertyItemFunctionName)?.Requirements ?? []) set.AddRequirement(requirement);
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running) => Setup(
        inputs.GetValueFromProvider<string>(effect, "propertyItemClassName", running),
        inputs.GetValueFromProvider<string>(effect, "propertyItemFunctionName", running),
        inputs.GetValueFromProvider<bool>(effect, "desiredState", running),
        [.. inputs.Contents.Skip(FixedInputs).Select(p => p.GetValue(effect, running))]); // by their place, whatever their labels

    public override string ToString() => $"{{{PropertyItemClassName}.{PropertyItemFunctionName} == {DesiredState}}}";
}

/// <summary>Conditions that a live item must meet, all or any of them.</summary>
public class PropertyItemConditionParameterList : ConditionParameterList<PropertyItemCondition, WorldItem>
{
    public PropertyItemConditionParameterList() => Items = [];
    public PropertyItemConditionParameterList(PropertyItemCondition condition) => Items = condition is null ? [] : [condition];

    protected override bool Holds(PropertyItemCondition condition, WorldItem item) => condition.Evaluate(item);

    public override string ToString() => $"{{{Type}{string.Concat<PropertyItemCondition>(Conditions)}}}";
}

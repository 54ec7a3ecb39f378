using QuillfenVR.Brain;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A question to an item that exists only as a saved state, as one frozen into a block of ice.</summary>
public class PropertyStateCondition : ICustomBrainArgument
{
    /// <summary>The behaviour's class, with the module that defines it.</summary>
    public string PropertyItemAssemblyQualifiedClassName { get; private set; } = "";

    /// <summary>A saved member or query result, or whether the item has the behaviour at all.</summary>
    public string PropertyStateKey { get; private set; } = "";
    public bool DesiredState { get; private set; } = true;

    /// <summary>As written in content: <c>EdibleItem.IsBitten</c>, or with a <c>!</c> before it.</summary>
    public static PropertyStateCondition Parse(string written)
    {
        var (behaviour, key, desiredState) = PropertyItemCondition.Read(Sheet.Word(written));
        return new() { PropertyItemAssemblyQualifiedClassName = behaviour.ClassType.AssemblyQualifiedName, PropertyStateKey = key, DesiredState = desiredState };
    }

    /// <summary>A state that lacks the behaviour or the key answers false.</summary>
    public bool Evaluate(WorldItemState item) => item.GetPropertyStateByKey(PropertyItemAssemblyQualifiedClassName, PropertyStateKey) == DesiredState;

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<string>("propertyItemClassName");
        set.AddRequirement<string>("propertyStateKey");
        set.AddRequirement<bool>("desiredState");
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        PropertyItemAssemblyQualifiedClassName = inputs.GetValueFromProvider<string>(effect, "propertyItemClassName", running);
        PropertyStateKey = inputs.GetValueFromProvider<string>(effect, "propertyStateKey", running);
        DesiredState = inputs.GetValueFromProvider<bool>(effect, "desiredState", running);
    }

    /// <summary><c>Cookable.isBurned</c>, or with a <c>!</c> before it.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain)
    {
        if (written.IsMap) return written;

        var (behaviour, key, desiredState) = PropertyItemCondition.Read(written);
        return Sheet.Map([
            new("propertyItemClassName", Sheet.Word(behaviour.ClassType.AssemblyQualifiedName)),
            new("propertyStateKey", Sheet.Word(key)),
            new("desiredState", Sheet.Word(desiredState ? "true" : "false")),
        ], written.Line);
    }

    public override string ToString() => $"{{{PropertyItemAssemblyQualifiedClassName}.{PropertyStateKey} == {DesiredState}}}";
}

/// <summary>Conditions that a saved item must meet, all or any of them.</summary>
public class PropertyStateConditionList : ConditionParameterList<PropertyStateCondition, WorldItemState>
{
    public PropertyStateConditionList() { }
    public PropertyStateConditionList(PropertyStateCondition[] conditions) => Items = conditions;

    protected override bool Holds(PropertyStateCondition condition, WorldItemState item) => condition.Evaluate(item);

    public override string ToString() => $"{{Condition List: {Type} {string.Concat<PropertyStateCondition>(Conditions ?? [])}}}";
}

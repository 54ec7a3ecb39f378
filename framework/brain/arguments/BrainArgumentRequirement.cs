namespace QuillfenVR.Brain;

/// <summary>A value that brains hand to modules and that is made anew from labelled inputs each time. Needs a constructor without arguments.</summary>
public interface ICustomBrainArgument
{
    /// <summary>The inputs it asks for, which can depend on those it has been given.</summary>
    BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info);

    void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running);

    /// <summary>The inputs by their labels, for a class that can be written shorter in a brain's text.</summary>
    /// <exception cref="SheetException">It can't be written like this.</exception>
    Sheet WriteOut(Sheet written, BrainData brain) => written;
}

/// <summary>One input that a method or a custom argument asks for.</summary>
public class BrainArgumentRequirement
{
    public BrainArgumentRequirement(string label, Type type, bool isOptional = false, object defaultValue = null)
    {
        (Label, Type, IsOptional) = (label, type, isOptional);
        if (defaultValue is null) return;

        DefaultIfOptional = new();
        DefaultIfOptional.AssignValueBasedOnType(defaultValue, allowChangingTypes: true);
    }

    public string Label { get; set; }
    public Type Type { get; set; }
    public bool IsOptional { get; set; }
    public BrainParameter DefaultIfOptional { get; set; }

    public override string ToString() => $"{{{Label}: {Type}}}";
}

/// <summary>All inputs that a method or a custom argument asks for, in order.</summary>
public class BrainArgumentRequirementSet
{
    public BrainArgumentRequirementSet(params BrainArgumentRequirement[] requirements) => Requirements = requirements;

    /// <summary>The arguments of a method after its first.</summary>
    public BrainArgumentRequirementSet(ReflectedFunctionLookup function) =>
        Requirements =
        [
            .. function.Parameters.Skip(1)
                .Select(static p => new BrainArgumentRequirement(p.Name, p.ParameterType, p.IsOptional, p.HasDefaultValue ? p.DefaultValue : null))
        ];

    public BrainArgumentRequirement[] Requirements { get; private set; }

    public void AddRequirement(BrainArgumentRequirement requirement) => Requirements = [.. Requirements, requirement];
    public void AddRequirement<T>(string label, bool isOptional = false, object defaultValue = null) =>
        AddRequirement(new(label, typeof(T), isOptional, defaultValue));
    public BrainArgumentRequirement GetRequirementByLabel(string label) => Array.Find(Requirements, r => r.Label == label);

    public override string ToString() => $"RequirementSet: {{{string.Join<BrainArgumentRequirement>(", ", Requirements)}}}";
}

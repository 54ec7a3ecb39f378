namespace QuillfenVR.Brain;

/// <summary>A brain to run as a template, with a value for each of its requirements.</summary>
public class BrainTemplateExecutionSettings : ICustomBrainArgument
{
    public BrainTemplateExecutionSettings() { }
    public BrainTemplateExecutionSettings(BrainData templateBrain) => TemplateBrain = templateBrain;

    public BrainData TemplateBrain { get; private set; }

    /// <summary>What was given for each of the template's requirements, in their order.</summary>
    public List<object> Settings { get; } = [];

    public BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<BrainData>("template");
        if (TemplateBrain == null) return set;

        foreach (var requirement in TemplateBrain.TemplateRequirements)
        {
            if (requirement.ObjectRuntimeType is { } type) set.AddRequirement(new(requirement.Label, type));
            else Log.Error($"{requirement.ObjectType} isn't a valid type!");
        }
        return set;
    }

    public void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        TemplateBrain = inputs.GetValueFromProvider<BrainData>(effect, "template", running);
        Settings.Clear();
        if (TemplateBrain == null) return;

        foreach (var requirement in TemplateBrain.TemplateRequirements)
            Settings.Add(inputs.GetProviderByLabel(requirement.Label)?.GetValue(effect, running));
    }

    /// <summary><c>{ template: Fetch item: Apple }</c>, or its name alone when it needs nothing.</summary>
    public Sheet WriteOut(Sheet written, BrainData brain) => written.IsMap ? written : Sheet.Map([new("template", written)], written.Line);
}

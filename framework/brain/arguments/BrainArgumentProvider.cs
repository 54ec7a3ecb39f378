/*
 * Finds the value of one labelled argument when a brain's effect runs. GetValue chooses the way by
 * Source: a constant stored in Value, an object built from further inputs, or a value handed to
 * the running template. Providers nest by number, not by reference: a custom argument's
 * AdditionalDataIndex names a BrainArgumentProviderSet on the effect, and the object made from it
 * reads its own inputs from that set through GetValueFromProvider. The typed GetValue goes through
 * the untyped one and then fits the result to the wanted type.
 */
namespace QuillfenVR.Brain;

/// <summary>Where an argument's value comes from.</summary>
public enum BrainArgumentProviderSource { DefinedValue, CustomArgument, FromTemplate }

/// <summary>Provides one argument of an effect, or one input of a custom argument.</summary>
public class BrainArgumentProvider
{
    private TypeByName type;

    public BrainArgumentProvider() { }

    /// <summary>Provides the default of the required type; a requirement's own default is the author's to apply.</summary>
    public BrainArgumentProvider(BrainArgumentRequirement requirement)
    {
        Label = requirement.Label;
        type = new(requirement.Type);
        // Has to come before the search for a container: a class such as EjectionMethodInfo has
        // none and would be logged as unsupported. Value stays null here, and AdditionalDataIndex
        // stays -1 until a set is assigned.
        if (typeof(ICustomBrainArgument).IsAssignableFrom(requirement.Type))
        {
            Source = BrainArgumentProviderSource.CustomArgument;
            return;
        }
        Value = new();
        // Setting the type also writes its default, so a float requirement starts with 0 and a
        // string one with an empty text.
        Value.EditorSetType(BrainParameter.GetContainerTypeFromSystemType(requirement.Type));
        if (Value.Type == BrainParameter.ObjectContainerTypes.Invalid) Log.Error($"Unsupported parameter dataType: {requirement.Type}");
    }

    public string Label { get; private set; } = "";
    public BrainArgumentProviderSource Source { get; private set; }

    /// <summary>The value's class, with the module that defines it.</summary>
    public string ObjectType => type.Name;
    public Type ObjectRuntimeType => type.Resolve();

    /// <summary>The value itself, if it is defined here.</summary>
    public BrainParameter Value { get; internal set; }

    /// <summary>Number of the set that a custom argument is made from, or place of the template requirement; -1 for none.</summary>
    public int AdditionalDataIndex { get; private set; } = -1;

    public object GetValue(BrainEffect effect, BrainDataStatusController running)
    {
        switch (Source)
        {
            // The parameter keeps only an enumeration's number, so the class has to come from
            // ObjectRuntimeType: 7 with EjectTypes becomes ThrowToLocation.
            case BrainArgumentProviderSource.DefinedValue when Value.Type == BrainParameter.ObjectContainerTypes.Enum:
                if (ObjectRuntimeType is { } enumeration) return Enum.ToObject(enumeration, Value.IntData);

                Log.Error($"Could not find serialized enum type: {ObjectType}");
                return null;
            case BrainArgumentProviderSource.DefinedValue:
                return Value.GetValue();
            case BrainArgumentProviderSource.CustomArgument:
                return MakeCustomArgument(effect, running);
            // Goes from the number to the requirement, and from its label to the given value.
            // Without a running brain this case is passed over, and the result is null with no
            // error.
            case BrainArgumentProviderSource.FromTemplate when running is not null:
                if (running.Data.GetTemplateRequirementByID(AdditionalDataIndex) is { } requirement
                    && running.TemplateSettings.TryGetValue(requirement.Label, out object given))
                {
                    return given;
                }

                Log.Error($"{effect}: Argument provider '{Label}' was set to provide a value based on "
                    + $"TemplateRequirement #{AdditionalDataIndex} of {running.Data.Name}, but it could not be found.");
                return null;
            default:
                return null;
        }
    }

    public T GetValue<T>(BrainEffect effect, BrainDataStatusController running)
    {
        object value = GetValue(effect, running);
        return EngineObject.IsAlive(value) ? BrainParameter.Fit<T>(value) : default;
    }

    private ICustomBrainArgument MakeCustomArgument(BrainEffect effect, BrainDataStatusController running)
    {
        // An index of -1 means that no set was chosen and gives null quietly; any other number
        // without a set is logged.
        if (effect.GetArgumentProviderSetByID(AdditionalDataIndex) is not { } set)
        {
            if (AdditionalDataIndex != -1)
                Log.Error($"Couldn't GetValue of {Label} ({this}) because a providerSet for ID {AdditionalDataIndex} doesn't exist.");
            return null;
        }
        if (ObjectRuntimeType is not { } custom) return null;

        // Made anew on each call, so it holds its inputs as they were at that moment. Those may be
        // custom arguments too, which come back through here with the same effect and running
        // brain.
        var argument = (ICustomBrainArgument)Activator.CreateInstance(custom);
        argument.SetupFromRequirementProviderSet(effect, set, running);
        return argument;
    }

    public BrainArgumentProviderSet GetSet(BrainEffect effect) => effect.GetSetOfProvider(this);

    public void EditorSetSource(BrainArgumentProviderSource source) => Source = source;
    public void SetAdditionalDataIndex(int index) => AdditionalDataIndex = index;
    public void _EditorSetObjectType(string objectType) => type = new(objectType);
    public void _EditorSetLabel(string label) => Label = label;

    public BrainArgumentProvider Copy()
    {
        // The clone would share Value, so that is copied on its own. AdditionalDataIndex keeps its
        // number and is looked up on whichever effect is passed to GetValue.
        var copy = (BrainArgumentProvider)MemberwiseClone();
        copy.Value = Value?.Copy();
        return copy;
    }

    public override string ToString() => $"{{Provider: {Label} from {Source}{(Source == BrainArgumentProviderSource.DefinedValue ? $" {Value}" : "")}}}";
}

/// <summary>The providers of a method's arguments, or of the inputs of one custom argument.</summary>
public class BrainArgumentProviderSet
{
    public BrainArgumentProviderSet() { }

    /// <summary>With a provider for each requirement, if any are given.</summary>
    public BrainArgumentProviderSet(int id, string label, BrainArgumentRequirementSet requirements)
    {
        (ID, Label) = (id, label);
        if (requirements is not null) Contents.AddRange(requirements.Requirements.Select(static r => new BrainArgumentProvider(r)));
    }

    public string Label { get; private init; } = "";
    public int ID { get; private init; } = -1;
    public List<BrainArgumentProvider> Contents { get; private init; } = [];

    /// <summary>
    /// The first match wins when labels repeat; null when there is none.
    /// </summary>
    public BrainArgumentProvider GetProviderByLabel(string label) => Contents.Find(p => p.Label == label);

    /// <summary>An input by its label; its type's default when there is none.</summary>
    public T GetValueFromProvider<T>(BrainEffect effect, string label, BrainDataStatusController running) =>
        GetProviderByLabel(label) is { } provider ? provider.GetValue<T>(effect, running) : default;

    /// <summary>
    /// Keeps the ID, because providers find their set by that number.
    /// </summary>
    public BrainArgumentProviderSet Copy() => new() { ID = ID, Label = Label, Contents = Contents.ConvertAll(static p => p.Copy()) };
}

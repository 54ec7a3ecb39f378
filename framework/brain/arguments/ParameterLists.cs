/*
 * Gives an effect a variable number of values through one argument. GetRequirementSet asks for the
 * count and then for as many labelled values as Items has places, so its answer grows once
 * SetupFromRequirementProviderSet has read the count; the two are called in turn until nothing is
 * missing. WriteOut turns what an author wrote into a map with the same labels. The condition list
 * puts its type in front of these inputs, and Evaluate judges a subject by them.
 */
namespace QuillfenVR.Brain;

/// <summary>Several values as one argument. The inputs are their number, then each value under the same label with its place.</summary>
public abstract class ParameterList<T>(string numberLabel, string itemLabel) : ICustomBrainArgument
{
    protected T[] Items { get; set; }

    public int Length => Items?.Length ?? 0;

    public virtual BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info)
    {
        var set = new BrainArgumentRequirementSet();
        set.AddRequirement<int>(numberLabel);
        for (int i = 0; i < Length; i++) set.AddRequirement<T>(itemLabel + i);
        return set;
    }

    public virtual void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        // A negative count becomes 0, since an array of negative length would throw. Items is
        // replaced at the end, so a value that fails to be read leaves the former array in place.
        var items = new T[Math.Max(inputs.GetValueFromProvider<int>(effect, numberLabel, running), 0)];
        for (int i = 0; i < items.Length; i++) items[i] = inputs.GetValueFromProvider<T>(effect, itemLabel + i, running);
        Items = items;
    }

    /// <summary><c>[a b c]</c>, or a single one as it stands.</summary>
    public virtual Sheet WriteOut(Sheet written, BrainData brain)
    {
        // A map is handed back as the same object, by which callers recognise inputs that the
        // author has named himself.
        if (written.IsMap) return written;

        var items = written.IsList ? written.Items : [written];
        return Sheet.Map([new(numberLabel, Sheet.Word($"{items.Count}")), .. items.Select((item, i) => new KeyValuePair<string, Sheet>(itemLabel + i, item))], written.Line);
    }
}

public class StringParameterList() : ParameterList<string>("numberOfStrings", "string")
{
    public string[] Datas => Items;
}

public class WorldItemDataParameterList() : ParameterList<WorldItemData>("numberOfWIDs", "worldItemData")
{
    public WorldItemData[] Datas => Items;
}

/// <summary>Conditions of which all or any must hold. None at all always hold.</summary>
public abstract class ConditionParameterList<TCondition, TSubject>() : ParameterList<TCondition>("numberOfConditions", "condition") where TCondition : class
{
    public enum ConditionType { AllTrue, AnyTrue }

    private const string TypeLabel = "requirementType";

    public TCondition[] Conditions => Items;
    public ConditionType Type { get; protected set; }

    protected abstract bool Holds(TCondition condition, TSubject subject);

    public bool Evaluate(TSubject subject)
    {
        if (Length == 0 || Type is not (ConditionType.AllTrue or ConditionType.AnyTrue)) return true;

        // The first that decides it ends the search.
        bool deciding = Type == ConditionType.AnyTrue;
        // Null conditions are passed over. If nothing decides, the result is the opposite of the
        // deciding value: with AnyTrue and two conditions that fail it is false.
        foreach (var condition in Items)
            if (condition is not null && Holds(condition, subject) == deciding) return deciding;
        return !deciding;
    }

    public override BrainArgumentRequirementSet GetRequirementSet(BrainSystemCachedInfo info) =>
        new([new(TypeLabel, typeof(ConditionType)), .. base.GetRequirementSet(info).Requirements]);

    public override void SetupFromRequirementProviderSet(BrainEffect effect, BrainArgumentProviderSet inputs, BrainDataStatusController running)
    {
        Type = inputs.GetValueFromProvider<ConditionType>(effect, TypeLabel, running);
        base.SetupFromRequirementProviderSet(effect, inputs, running);
    }

    /// <summary>Conditions in a list must all hold; after <c>any:</c> one is enough.</summary>
    public override Sheet WriteOut(Sheet written, BrainData brain)
    {
        bool isAny = written["any"] is not null;
        // For any: [a b] the inner list is numbered and AnyTrue put in front. A map without any
        // comes back as itself and gets no type added.
        var items = base.WriteOut(written["any"] ?? written, brain);
        return ReferenceEquals(items, written)
            ? written
            : Sheet.Map([new(TypeLabel, Sheet.Word(isAny ? "AnyTrue" : "AllTrue")), .. items.Entries], written.Line);
    }
}

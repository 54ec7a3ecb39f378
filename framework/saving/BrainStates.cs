using QuillfenVR.Brain;

namespace QuillfenVR.Saving;

/// <summary>What is saved of the brains of one object.</summary>
[SaveAndLoadSupportedClass]
public class BrainInstanceState
{
    [SaveAndLoad] public string InstanceObjectName;

    /// <summary>One for each brain that has variables to save, under the name of its data asset.</summary>
    [SaveAndLoad] public BrainVariableListState[] ContainedDatasLocalVariableStates;

    public BrainInstanceState() { }

    public BrainInstanceState(BrainInstanceStatusController instance)
    {
        InstanceObjectName = NameOf(instance);
        ContainedDatasLocalVariableStates = [.. instance.AllContainedBrainStatuses.Where(static b => b.HasLocalVariablesThatNeedSaving)
            .Select(static b => new BrainVariableListState(b.Data.Name, b.LocalVariableListStatus))];
    }

    /// <summary>Places may call their objects alike, but each has a brain of its own. A spawned one is called as its template.</summary>
    internal static string NameOf(BrainInstanceStatusController instance)
    {
        var thing = instance.ObjectInstance;
        thing.SceneObject.RemoveCloneFromName();
        return thing.Data == null ? thing.Name : $"{thing.Data.AssetPath} {thing.Name}";
    }

    public void ApplyStateToExistingBrainInstance(BrainInstanceStatusController instance)
    {
        foreach (var list in ContainedDatasLocalVariableStates ?? [])
            if (instance.AllContainedBrainStatuses.FirstOrDefault(b => b.Data.Name == list.ListID) is { } brain)
                list.ApplyToVariableListStatusController(brain.LocalVariableListStatus);
    }
}

/// <summary>The saved ones of a list of variables.</summary>
[SaveAndLoadSupportedClass]
public class BrainVariableListState
{
    [SaveAndLoad] public string ListID;
    [SaveAndLoad] public BrainVariableState[] Variables;

    public BrainVariableListState() { }

    public BrainVariableListState(string id, BrainVariableListStatusController list)
    {
        ListID = id;
        Variables = [.. list.VariableStatuses.Values.Where(static v => v.Variable.IsValueSaved).Select(static v => new BrainVariableState(v))];
    }

    /// <summary>What was never saved begins anew.</summary>
    public void ApplyToVariableListStatusController(BrainVariableListStatusController list)
    {
        foreach (var live in list.VariableStatuses.Values)
        {
            if (!live.Variable.IsValueSaved) continue;

            int value = Array.Find(Variables ?? [], v => v.ID == live.Variable.ID)?.IntValue ?? 0;
            if (live.Variable.DataType == BrainVariable.BrainVariableDataTypes.Bool) live.SetBoolValue(value > 0);
            else live.SetIntValue(value);
        }
    }
}

[SaveAndLoadSupportedClass]
public class BrainVariableState
{
    [SaveAndLoad] public string ID;

    /// <summary>A number, or a truth value as 1 or 0.</summary>
    [SaveAndLoad] public int IntValue;

    public BrainVariableState() { }

    public BrainVariableState(BrainVariableStatusController variable)
    {
        ID = variable.Variable.ID;
        IntValue = variable.Variable.DataType != BrainVariable.BrainVariableDataTypes.Bool ? variable.GetIntValue() : variable.GetBoolValue() ? 1 : 0;
    }
}

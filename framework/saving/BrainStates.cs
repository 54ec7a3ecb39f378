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

    /// <summary>The name under which an object's brains are saved: a spawned one is called as its template.</summary>
    internal static string NameOf(BrainInstanceStatusController instance)
    {
        instance.ObjectInstance.SceneObject.RemoveCloneFromName();
        return instance.ObjectInstance.Name;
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

    public void ApplyToVariableListStatusController(BrainVariableListStatusController list)
    {
        foreach (var saved in Variables ?? [])
        {
            if (!list.VariableStatuses.TryGetValue(saved.ID, out var live)) continue;

            switch (live.Variable.DataType)
            {
                case BrainVariable.BrainVariableDataTypes.Int:
                    live.SetIntValue(saved.IntValue);
                    break;
                case BrainVariable.BrainVariableDataTypes.Bool:
                    live.SetBoolValue(saved.IntValue > 0);
                    break;
                default:
                    Log.Error($"Unloadable variable data type: {live.Variable.DataType}");
                    break;
            }
        }
    }
}

[SaveAndLoadSupportedClass]
public class BrainVariableState
{
    [SaveAndLoad] public string ID;

    /// <summary>Of a truth value: 1 or 0.</summary>
    [SaveAndLoad] public int IntValue;

    public BrainVariableState() { }

    public BrainVariableState(BrainVariableStatusController variable)
    {
        ID = variable.Variable.ID;
        IntValue = variable.Variable.DataType != BrainVariable.BrainVariableDataTypes.Bool ? variable.GetIntValue() : variable.GetBoolValue() ? 1 : 0;
    }
}

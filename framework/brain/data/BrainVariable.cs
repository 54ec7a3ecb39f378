namespace QuillfenVR.Brain;

/// <summary>Declares a truth value or a whole number that brains keep. It starts as false or 0.</summary>
public class BrainVariable(string id, BrainVariable.BrainVariableDataTypes dataType)
{
    public enum BrainVariableTypes { DataStorageOnly, DefinedByCauseGroup }
    public enum BrainVariableDataTypes { Bool, Int }
    public enum BrainVariableComparisonTypes { IsEqualTo, IsNotEqualTo, IsLessThan, IsLessThanOrEqualTo, IsGreaterThan, IsGreaterThanOrEqualTo }

    public string ID { get; } = id;
    public BrainVariableTypes VariableType { get; private set; }
    public BrainVariableDataTypes DataType { get; } = dataType;

    /// <summary>What the value follows, for one that is <see cref="BrainVariableTypes.DefinedByCauseGroup"/>.</summary>
    public BrainCauseGroup CauseGroup { get; init; }

    /// <summary>Whether its value goes into saved games.</summary>
    public bool IsValueSaved { get; private set; }

    public void EditorSetVariableType(BrainVariableTypes type) => VariableType = type;
    public void EditorSetIsValueSaved(bool isSaved) => IsValueSaved = isSaved;
}

/// <summary>The variables that all brains share: the asset named BrainVariableList.</summary>
public class BrainVariableListData : Asset
{
    [Authored] private List<BrainVariable> variables = [];

    public List<BrainVariable> Variables => variables;
}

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

/// <summary>A list of variables. The one named BrainVariableList holds those that all brains share.</summary>
public class BrainVariableListData : Asset
{
    private const string GlobalList = "BrainVariableList";

    /// <summary>The variables that all brains share; none, with an error, when the asset is missing.</summary>
    public static BrainVariableListData Global
    {
        get
        {
            if (Assets.Load<BrainVariableListData>(GlobalList) is { } list) return list;

            Log.Error("Couldn't load BrainVariableList!");
            return new();
        }
    }

    public List<BrainVariable> Variables { get; } = [];

    protected override void Read(ValueReader values, Sheet sheet) => new BrainReader(null, values).ReadList(sheet, Variables);
}

namespace QuillfenVR.Brain;

/// <summary>A brain: a graph of nodes that scripts one scene object. content/Brains/README.md shows how it is written.</summary>
/// <remarks>The game never changes it while it runs; what goes on in a running brain is in its <see cref="BrainDataStatusController"/>.</remarks>
[Content(Ending = "brain", Home = "Brains")]
public class BrainData : Asset
{
    public int VersionNumber { get; private set; } = 1;

    /// <summary>The node that runs first.</summary>
    public int StartingNodeID { get; private set; }
    public List<BrainNode> Nodes { get; } = [];
    public List<BrainNodeGroup> NodeGroups { get; } = [];
    public List<BrainVariable> LocalVariables { get; } = [];

    /// <summary>What a brain that runs this one as a template must give it. Effects refer to them by their place.</summary>
    public List<BrainTemplateRequirement> TemplateRequirements { get; } = [];

    /// <summary>How it can end when another brain runs it.</summary>
    public List<string> TemplateOutcomes { get; } = [];

    /// <summary>Whether arguments are worked out when the brain starts, or else when their effect first runs.</summary>
    public bool CacheEffectArgumentsOnCreate { get; set; } = true;

    protected override void Read(ValueReader values, Sheet sheet) => new BrainReader(this, values).Read(sheet);

    public BrainNode GetNodeByID(int id) => Nodes.Find(n => n.ID == id);
    public BrainNode GetNodeByName(string name) => Nodes.Find(n => n.Name == name);
    public int GetCountOfNodesWithName(string name) => Nodes.Count(n => n.Name == name);
    public BrainTemplateRequirement GetTemplateRequirementByID(int id) => id >= 0 && id < TemplateRequirements.Count ? TemplateRequirements[id] : null;

    public void EditorSetVersionNumber(int version) => VersionNumber = version;
    public void EditorSetStartingNodeID(int id) => StartingNodeID = id;
}

/// <summary>A value that a brain needs when it runs as a template.</summary>
public class BrainTemplateRequirement
{
    private TypeByName type;

    public string Label { get; private set; } = "";

    /// <summary>The value's class, with the module that defines it.</summary>
    public string ObjectType => type.Name;
    public Type ObjectRuntimeType => type.Resolve();

    public void EditorSetLabel(string label) => Label = label;
    public void EditorSetObjectType(string objectType) => type = new(objectType);
}

/// <summary>A class that is stored by its name and found when somebody asks.</summary>
internal struct TypeByName(string name, Type found = null)
{
    public TypeByName(Type type) : this(type.AssemblyQualifiedName, type) { }

    public readonly string Name => name ?? "";

    public Type Resolve()
    {
        if (found is not null) return found;

        found = TypeRetrieval.GetType(Name);
        if (found is null) Log.Error($"Type not found for assembly qualified name {Name}!");
        return found;
    }
}

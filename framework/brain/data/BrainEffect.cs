namespace QuillfenVR.Brain;

/// <summary>One call of a module's method: when, on which object, with what, and which nodes follow.</summary>
public class BrainEffect
{
    /// <summary>When it starts: with its node, or when the effect before it has completed or started.</summary>
    public enum EffectTimingModes { Normal, AfterPrevious, WithPrevious }

    private const int None = -1;

    public EffectTimingModes TimingMode { get; private set; }

    /// <summary>Seconds of game time to wait before it starts.</summary>
    public float DelayTime { get; private set; }

    /// <summary>The method runs on the brain's own object, otherwise on <see cref="ContextObject"/>.</summary>
    public bool ContextIsSelf { get; private set; }
    public UniqueObjectData ContextObject { get; private set; }

    /// <summary>Place of the template requirement that replaces <see cref="ContextObject"/>; -1 for none.</summary>
    public int ContextObjectTemplateID { get; private set; } = None;

    /// <summary>Full name of the module's class.</summary>
    public string ClassName { get; private set; } = "";
    public string FunctionToCall { get; private set; } = "";

    /// <summary>Set 0 holds the method's arguments, the others what custom arguments are made from.</summary>
    public List<BrainArgumentProviderSet> ArgumentProviderSets { get; } = [];

    /// <summary>The node that follows whatever the outcome; -1 for none.</summary>
    public int NodeIDToTriggerOnComplete { get; private set; } = None;
    public List<BrainEffectOutcome> Outcomes { get; } = [];

    public int GetTargetNodeIDForOutcome(string outcome) => Outcomes.Find(o => o.OutcomeID == outcome)?.NodeIDToTriggerOnOutcome ?? None;

    public BrainArgumentProviderSet GetArgumentProviderSetByID(int id) => ArgumentProviderSets.Find(s => s.ID == id);
    public BrainArgumentProviderSet GetSetOfProvider(BrainArgumentProvider provider) => ArgumentProviderSets.Find(s => s.Contents.Contains(provider));
    public int GetNextUnusedArgumentProviderSetID() => Math.Max(ArgumentProviderSets.Select(static s => s.ID).DefaultIfEmpty().Max(), 0) + 1;

    /// <summary>The provider whose custom argument is made from a set.</summary>
    public BrainArgumentProvider GetProviderWhoRequiresSet(BrainArgumentProviderSet set) =>
        ArgumentProviderSets.SelectMany(static s => s.Contents).FirstOrDefault(p => p.AdditionalDataIndex == set.ID);

    public BrainArgumentProvider GetParentProviderForCustomProviderSet(BrainArgumentProviderSet set) => GetProviderWhoRequiresSet(set);

    /// <summary>What the method is called with: the running effect, then a value from each provider of set 0.</summary>
    public object[] GetArguments(BrainEffectInstance running, out bool didErrorsOccur)
    {
        didErrorsOccur = false;
        if (GetArgumentProviderSetByID(0) is not { } set)
        {
            Log.Error($"Contents of BrainData are invalid: {running} does not have a base BrainArgumentProviderSet.");
            didErrorsOccur = true;
            return [];
        }
        var arguments = new object[set.Contents.Count + 1];
        arguments[0] = running;
        for (int i = 0; i < set.Contents.Count; i++)
        {
            var provider = set.Contents[i];
            object value = provider.GetValue(this, running.ParentNodeStatus.ParentDataStatus);
            if (provider.ObjectRuntimeType is not { } type)
            {
                Log.Error($"Argument type used for {ClassName}.{FunctionToCall}({provider.Label}) doesn't exist: {provider.ObjectType}");
                didErrorsOccur = true;
            }
            // A method never sees a destroyed object.
            else if (!typeof(EngineObject).IsAssignableFrom(type) || (value is EngineObject thing && thing)) arguments[i + 1] = value;
        }
        return arguments;
    }

    public void EditorSetTimingMode(EffectTimingModes mode) => TimingMode = mode;
    public void EditorSetDelayTime(float seconds) => DelayTime = seconds;
    public void EditorSetContextIsSelf(bool isSelf) => ContextIsSelf = isSelf;
    public void EditorSetContextObject(UniqueObjectData context) => ContextObject = context;
    public void EditorSetContextObjectTemplateID(int id) => ContextObjectTemplateID = id;
    public void EditorSetClassName(string name) => ClassName = name;
    public void EditorSetFunctionName(string name) => FunctionToCall = name;

    /// <summary>Links an outcome to a node, the empty one to whatever the outcome; -1 takes the link away.</summary>
    public void EditorSetNodeIDToTriggerOnOutcome(int node, string outcome)
    {
        if (outcome.Length == 0)
        {
            NodeIDToTriggerOnComplete = node;
            return;
        }
        if (node == None)
        {
            Outcomes.RemoveAll(o => o.OutcomeID == outcome);
            return;
        }
        var link = Outcomes.Find(o => o.OutcomeID == outcome);
        if (link is null && node >= 0) Outcomes.Add(link = new(outcome));
        link?.EditorSetNodeIDToTriggerOnOutcome(node);
    }

    public BrainEffect Copy()
    {
        var copy = new BrainEffect();
        copy.CopySettingsFrom(this);
        return copy;
    }

    /// <summary>Takes everything over but the outcomes, which lead to nodes of the other one's brain.</summary>
    public void CopySettingsFrom(BrainEffect other)
    {
        (TimingMode, DelayTime) = (other.TimingMode, other.DelayTime);
        (ContextIsSelf, ContextObject, ContextObjectTemplateID) = (other.ContextIsSelf, other.ContextObject, other.ContextObjectTemplateID);
        (ClassName, FunctionToCall, NodeIDToTriggerOnComplete) = (other.ClassName, other.FunctionToCall, other.NodeIDToTriggerOnComplete);
        var sets = other.ArgumentProviderSets.ConvertAll(static s => s.Copy());
        ArgumentProviderSets.Clear();
        ArgumentProviderSets.AddRange(sets);
    }
}

/// <summary>The node that follows one outcome. Which outcomes there are, each method decides.</summary>
public class BrainEffectOutcome(string outcomeID)
{
    public string OutcomeID { get; } = outcomeID;
    public int NodeIDToTriggerOnOutcome { get; private set; } = -1;

    public void EditorSetNodeIDToTriggerOnOutcome(int node) => NodeIDToTriggerOnOutcome = node;
}

/// <summary>Walks through a branching text, choice by choice. The text itself stays as it is.</summary>
public class BranchingTextController(BranchingTextNode rootNode)
{
    private BranchingTextNode currNode;

    public BranchingTextController(string script) : this(BranchScript.Parse(script)) { }

    /// <summary>Where only one thing can follow, it does so unasked. The first piece is asked for in any case.</summary>
    public bool AutoCompleteSingleChoices { get; set; }

    public bool IsInProgress => currNode is not null;
    public int NumCurrentChoices => currNode?.NumTargets ?? 0;

    /// <returns>False for a text without choices.</returns>
    public bool Start()
    {
        currNode = rootNode.NumTargets > 0 ? rootNode : null;
        return IsInProgress;
    }

    public void Stop() => currNode = null;

    /// <summary>Their labels.</summary>
    public string[] GetCurrentChoices() => [.. Enumerable.Range(0, NumCurrentChoices).Select(i => currNode.GetTarget(i).Keyword)];

    /// <summary>What a choice would add; null where there is none.</summary>
    public string Peek(int choice) => Follow(choice, out _);

    /// <summary>Makes a choice, and says what it adds.</summary>
    public string Step(int choice)
    {
        string added = Follow(choice, out var reached);
        if (reached is not null) currNode = reached.NumTargets > 0 ? reached : null;
        return added;
    }

    private string Follow(int choice, out BranchingTextNode reached)
    {
        reached = currNode?.GetTarget(choice);
        string added = reached?.Text;
        while (AutoCompleteSingleChoices && reached is { NumTargets: 1 })
        {
            reached = reached.GetTarget(0);
            added += reached.Text;
        }
        return added;
    }
}

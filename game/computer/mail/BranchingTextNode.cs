/// <summary>A piece of a text that is put together by choices.</summary>
public class BranchingTextNode(string text, string keyword)
{
    private readonly List<BranchingTextNode> targets = [];

    public string Text { get; } = text;

    /// <summary>Labels the choice that leads here.</summary>
    public string Keyword { get; } = string.IsNullOrEmpty(keyword) ? text.Trim() : keyword;

    /// <summary>What may follow; after a node without targets the text is complete.</summary>
    public int NumTargets => targets.Count;

    public void AddTarget(BranchingTextNode node) => targets.Add(node);
    public BranchingTextNode GetTarget(int index) => index < targets.Count ? targets[index] : null;
    public void ClearTargets() => targets.Clear();
}

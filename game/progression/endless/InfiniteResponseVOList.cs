using QuillfenVR;

/// <summary>What a guest may answer on one occasion.</summary>
public class InfiniteResponseVOList
{
    [Authored] public string ResponseName = "";
    [Authored] public List<InfiniteVOLine> voLines = [];

    /// <summary>Another line each time, not one for the whole task.</summary>
    [Authored] private bool variatePerTask;

    private InfiniteVOLine lastLine;

    public bool VariatePerTask => variatePerTask;

    /// <summary>Never twice the same in a row.</summary>
    public InfiniteVOLine GetNonRepeatInfiniteVoLine()
    {
        var others = voLines.FindAll(l => l.Id != lastLine?.Id);
        return lastLine = MathUtils.Random(others.Count > 0 ? others : voLines);
    }
}

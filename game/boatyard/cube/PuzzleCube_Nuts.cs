using QuillfenVR;

public class PuzzleCube_Nuts_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    /// <summary>The screw itself if it is to stay bare, none for an empty socket.</summary>
    [Authored] private WorldItemData nut;

    public WorldItemData Nut => nut;
}

/// <summary>A socket for a screw, which takes a nut.</summary>
public class PuzzleCube_Nuts : PuzzleCube_GenericFace<PuzzleCube_Nuts_SolutionData>
{
    [Authored] private AttachPoint attachPoint;

    public override bool FaceHasCorrectSolution(PuzzleCube_Nuts_SolutionData solution)
    {
        var screw = attachPoint.FirstAttachedItem;
        var outermost = screw?.Get<PuzzleCubeScrew>()?.AttachPoint.FirstAttachedItem ?? screw;
        return outermost?.WorldItem.Data == solution.Nut;
    }
}

public class PuzzleCubeScrew : Component
{
    /// <summary>Where the nut goes.</summary>
    [Authored] private AttachPoint attachPoint;

    public AttachPoint AttachPoint => attachPoint;
}

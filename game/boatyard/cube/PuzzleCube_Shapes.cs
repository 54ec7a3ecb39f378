/*
 * Compares the item in each socket with the solution's entry at the same index, so the right
 * shapes in the wrong sockets don't match.
 */
using QuillfenVR;

public class PuzzleCube_Shapes_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    /// <summary>For each socket; none for an empty one.</summary>
    [Authored] private WorldItemData[] attachedItemDatas = [];

    public WorldItemData[] AttachedItemData => attachedItemDatas;
}

/// <summary>Sockets for shapes.</summary>
public class PuzzleCube_Shapes : PuzzleCube_GenericFace<PuzzleCube_Shapes_SolutionData>
{
    [Authored] private AttachPoint[] attachPoints = [];

    /// <summary>
    /// An empty socket yields null, which equals only an entry left empty. The lengths are compared
    /// first, so that a mismatch is logged.
    /// </summary>
    public override bool FaceHasCorrectSolution(PuzzleCube_Shapes_SolutionData solution) =>
        HasAsMany(attachPoints.Length, solution.AttachedItemData.Length)
            && attachPoints.Select(static p => p.FirstAttachedItem?.WorldItem.Data).SequenceEqual(solution.AttachedItemData);
}

public class PuzzleCube_Blocks_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    /// <summary>How many pucks each stack has left.</summary>
    [Authored] private int[] stackSizes = [];

    public int[] StackSizes => stackSizes;
}

/// <summary>Stacks to be knocked down to size.</summary>
public class PuzzleCube_Blocks : PuzzleCube_GenericFace<PuzzleCube_Blocks_SolutionData>
{
    [Authored] private PuzzleCubeStack[] stacks = [];

    public override bool FaceHasCorrectSolution(PuzzleCube_Blocks_SolutionData solution) =>
        HasAsMany(stacks.Length, solution.StackSizes.Length) && stacks.Select(static s => s.PuckCount).SequenceEqual(solution.StackSizes);
}

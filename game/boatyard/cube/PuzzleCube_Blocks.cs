using QuillfenVR.Saving;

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

    [SaveAndLoad]
    public int[] Sizes
    {
        get => Array.ConvertAll(stacks, static s => s.PuckCount);
        set
        {
            for (int i = 0; i < Math.Min(value.Length, stacks.Length); i++) stacks[i].PuckCount = value[i];
        }
    }

    public override bool FaceHasCorrectSolution(PuzzleCube_Blocks_SolutionData solution) =>
        HasAsMany(stacks.Length, solution.StackSizes.Length) && Sizes.SequenceEqual(solution.StackSizes);
}

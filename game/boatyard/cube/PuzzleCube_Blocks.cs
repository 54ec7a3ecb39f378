using QuillfenVR.Saving;

public class PuzzleCube_Blocks_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    /// <summary>How many pucks each stack has left; 0 for an empty socket.</summary>
    [Authored] private int[] stackSizes = [];

    public int[] StackSizes => stackSizes;
}

/// <summary>Stacks to be put in and knocked down to size.</summary>
public class PuzzleCube_Blocks : PuzzleCube_GenericFace<PuzzleCube_Blocks_SolutionData>
{
    [Authored] private PuzzleCubeSocket[] sockets = [];

    [SaveAndLoad]
    public int[] Sizes
    {
        get => Array.ConvertAll(sockets, static s => s.Part<PuzzleCubeStack>().PuckCount);
        set
        {
            for (int i = 0; i < Math.Min(value.Length, sockets.Length); i++) sockets[i].Part<PuzzleCubeStack>().PuckCount = value[i];
        }
    }

    public override bool FaceHasCorrectSolution(PuzzleCube_Blocks_SolutionData solution) =>
        HasAsMany(sockets.Length, solution.StackSizes.Length)
            && sockets.Select(static s => s.IsFilled ? s.Part<PuzzleCubeStack>().PuckCount : 0).SequenceEqual(solution.StackSizes);
}

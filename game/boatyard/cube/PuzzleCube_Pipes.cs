using QuillfenVR;

public class PuzzleCube_Pipes_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    // For each socket: which pipe, and its angle in degrees.
    [Authored] private WorldItemData[] pipes = [];
    [Authored] private int[] pipeAlignments = [];

    public WorldItemData[] Pipes => pipes;
    public int[] PipeAlignments => pipeAlignments;
}

/// <summary>Sockets for pipes, which have to be turned right, too.</summary>
public class PuzzleCube_Pipes : PuzzleCube_GenericFace<PuzzleCube_Pipes_SolutionData>
{
    [Authored] private AttachPoint[] attachPoints = [];

    // Pipes that look the same at every angle, or upside down.
    [Authored] private List<WorldItemData> pipesAllSymmetric = [], pipesSemiSymmetric = [];

    public override bool FaceHasCorrectSolution(PuzzleCube_Pipes_SolutionData solution)
    {
        if (!HasAsMany(attachPoints.Length, solution.Pipes.Length)) return false;

        for (int i = 0; i < attachPoints.Length; i++)
        {
            if (attachPoints[i].FirstAttachedItem?.WorldItem.Data != solution.Pipes[i]) return false;
            if (PuzzleCube.AngleOn(attachPoints[i], pipesAllSymmetric, pipesSemiSymmetric) != solution.PipeAlignments[i]) return false;
        }
        return true;
    }
}

/// <summary>A pipe. A tap turns it by a quarter.</summary>
public class PuzzleCubePipe : PuzzleCubePart
{
    protected override void Tapped()
    {
        if (Get<AttachItem>().ParentAttachment is { } socket)
            socket.SetAlignmentRotationalOffset(socket.GetAlignmentRotationalOffset() * Quaternion.Euler(0f, 0f, 90f));
    }
}

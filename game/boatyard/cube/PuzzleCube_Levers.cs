using QuillfenVR;

/// <summary>In the order of the levers' snap values.</summary>
public enum LeverLockState { Up, Straight, Down }

public class PuzzleCube_Levers_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    [Authored] private LeverLockState[] lockStates = [];

    public LeverLockState[] LockStates => lockStates;
}

/// <summary>Levers to be thrown.</summary>
public class PuzzleCube_Levers : PuzzleCube_GenericFace<PuzzleCube_Levers_SolutionData>
{
    [Authored] private GrabbableHinge[] levers = [];

    public override bool FaceHasCorrectSolution(PuzzleCube_Levers_SolutionData solution) =>
        HasAsMany(levers.Length, solution.LockStates.Length) && levers.Select(static l => (LeverLockState)l.CurrentSnapIndex).SequenceEqual(solution.LockStates);
}

using QuillfenVR;

/// <summary>In the order of the levers' snap values; the last one for a socket without a lever.</summary>
public enum LeverLockState { Up, Straight, Down, None }

public class PuzzleCube_Levers_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    [Authored] private LeverLockState[] lockStates = [];

    public LeverLockState[] LockStates => lockStates;
}

/// <summary>Levers to be put in and thrown.</summary>
public class PuzzleCube_Levers : PuzzleCube_GenericFace<PuzzleCube_Levers_SolutionData>
{
    [Authored] private PuzzleCubeSocket[] sockets = [];

    public override bool FaceHasCorrectSolution(PuzzleCube_Levers_SolutionData solution) =>
        HasAsMany(sockets.Length, solution.LockStates.Length) && sockets.Select(StateOf).SequenceEqual(solution.LockStates);

    private static LeverLockState StateOf(PuzzleCubeSocket socket) =>
        socket.IsFilled ? (LeverLockState)socket.Part<GrabbableHinge>().CurrentSnapIndex : LeverLockState.None;
}

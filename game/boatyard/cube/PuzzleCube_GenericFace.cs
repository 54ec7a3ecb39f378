using QuillfenVR;

/// <summary>What has to be on a plate.</summary>
public class PuzzleCube_GenericFace_SolutionData : Asset;

/// <summary>A plate of the puzzle cube, with something on it to be set right.</summary>
public abstract class PuzzleCubeFace : PropertyItem
{
    internal void PartChanged() => StateChanged();

    public abstract bool Matches(PuzzleCube_GenericFace_SolutionData solution);

    /// <summary>Whether it can be solved at all.</summary>
    protected bool HasAsMany(int places, int wanted)
    {
        if (places == wanted) return true;

        Log.Error("Number of items in face solution data doesn't match number of items on face object. Bad data so solution is now impossible.", this);
        return false;
    }
}

public abstract class PuzzleCube_GenericFace<T> : PuzzleCubeFace where T : PuzzleCube_GenericFace_SolutionData
{
    public override bool Matches(PuzzleCube_GenericFace_SolutionData solution) => solution is T own && FaceHasCorrectSolution(own);
    public abstract bool FaceHasCorrectSolution(T solution);
}

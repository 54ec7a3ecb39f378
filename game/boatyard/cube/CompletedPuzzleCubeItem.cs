using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A finished puzzle cube, which knows what it has become.</summary>
public class CompletedPuzzleCubeItem : PropertyItem
{
    [SaveAndLoad] private PuzzleCubeSolutionData mySolution;

    /// <summary>For conditions on items.</summary>
    public static bool DoesMatchSolutionData(WorldItem item, PuzzleCubeSolutionData solution) =>
        item.GetPropertyItem<CompletedPuzzleCubeItem>() is { } cube && cube.DoesMatchSolutionData(solution);

    public bool DoesMatchSolutionData(PuzzleCubeSolutionData solution) => mySolution == solution;

    public void SetMySolution(PuzzleCubeSolutionData solution)
    {
        mySolution = solution;
        StateChanged();
    }
}

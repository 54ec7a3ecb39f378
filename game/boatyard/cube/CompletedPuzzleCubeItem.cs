using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A finished puzzle cube, which knows what it has become.</summary>
public class CompletedPuzzleCubeItem : PropertyItem
{
    [SaveAndLoad] private PuzzleCubeSolutionData mySolution;

    /// <summary>The cube that was solved, as which a saved game shows this one again.</summary>
    [SaveAndLoad] private WorldItemState solvedCube;

    /// <summary>For conditions on items.</summary>
    public static bool DoesMatchSolutionData(WorldItem item, PuzzleCubeSolutionData solution) =>
        item.GetPropertyItem<CompletedPuzzleCubeItem>() is { } cube && cube.DoesMatchSolutionData(solution);

    public bool DoesMatchSolutionData(PuzzleCubeSolutionData solution) => mySolution == solution;

    public void SetMySolution(PuzzleCubeSolutionData solution)
    {
        mySolution = solution;
        StateChanged();
    }

    /// <summary>The cube itself can go afterwards.</summary>
    public void TakeLooksOf(PuzzleCube cube)
    {
        solvedCube = cube.WorldItem.BuildWorldItemState(representsInstance: true);
        Copy(cube);
        StateChanged();
    }

    private void Copy(PuzzleCube cube)
    {
        cube.GoToReplica();
        Get<Replica>().CopyFrom(cube.Transform, cube.Transform);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (solvedCube?.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation) is not { } cube) return;

        Copy(cube.Get<PuzzleCube>());
        DestroyNow(cube.SceneObject);
    }
}

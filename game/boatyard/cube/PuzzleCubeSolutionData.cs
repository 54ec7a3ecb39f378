using QuillfenVR;
using QuillfenVR.Saving;

public enum CubeSide { Top, Front, Right, Back, Left, Bottom }

/// <summary>In degrees.</summary>
public enum PuzzleCubeFaceOrientation { _0 = 0, _90 = 90, _180 = 180, _270 = 270 }

/// <summary>What a puzzle cube is to become.</summary>
[CreateAssetPathDataLookup]
public class PuzzleCubeSolutionData : Asset
{
    [Authored] private string puzzleName = "";
    [Authored] private Sprite solutionSprite;
    [Authored] private PuzzleCubeSideSolution top = new() { cubeSide = CubeSide.Top };
    [Authored] private PuzzleCubeSideSolution front = new() { cubeSide = CubeSide.Front };
    [Authored] private PuzzleCubeSideSolution right = new() { cubeSide = CubeSide.Right };
    [Authored] private PuzzleCubeSideSolution back = new() { cubeSide = CubeSide.Back };
    [Authored] private PuzzleCubeSideSolution left = new() { cubeSide = CubeSide.Left };

    public string PuzzleName => puzzleName;
    public Sprite SolutionSprite => solutionSprite;
    public PuzzleCubeSideSolution[] SideSolutions => [top, front, right, back, left];
}

/// <summary>One side: which plate, how it is turned, and what is on it. Nothing for a side that stays empty.</summary>
public class PuzzleCubeSideSolution
{
    [Authored] public CubeSide cubeSide;
    [Authored] public WorldItemData faceTypeData;
    [Authored] public PuzzleCubeFaceOrientation orientation;
    [Authored] public PuzzleCube_GenericFace_SolutionData faceSolutionData;
}

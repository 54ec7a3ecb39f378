using QuillfenVR;

/// <summary>Nothing is on it to be set right. It has a colour of its own instead.</summary>
public class PuzzleCube_Simple : PuzzleCube_GenericFace<PuzzleCube_GenericFace_SolutionData>
{
    private const int First = 2, Last = 6; // of the palette

    /// <summary>Its colour in the palette; 0 takes any.</summary>
    [Authored] private int faceType;
    [Authored] private ColorableItem faceColorItem;
    [Authored] private ColorPalette facePalette;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (faceType != 0 && faceColorItem.CurrentColor != Color.White) return;

        if (faceType == 0) faceType = SharedRandom.Range(First, Last + 1);
        faceColorItem.ChangeColor(facePalette.Colors[faceType]);
    }

    public override bool FaceHasCorrectSolution(PuzzleCube_GenericFace_SolutionData solution) => true;
}

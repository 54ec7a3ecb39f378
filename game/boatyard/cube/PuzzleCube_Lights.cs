/*
 * Compares the lights on a plate with the palette indices of a solution, position by position, and
 * saves the same indices so that a loaded plate shows its colours again.
 */
using QuillfenVR.Saving;

public class PuzzleCube_Lights_SolutionData : PuzzleCube_GenericFace_SolutionData
{
    /// <summary>For each light, its colour in the palette.</summary>
    [Authored] private int[] lightColorsDatas = [];

    public int[] LightColorsData => lightColorsDatas;
}

/// <summary>Lights to be switched to their colours.</summary>
public class PuzzleCube_Lights : PuzzleCube_GenericFace<PuzzleCube_Lights_SolutionData>
{
    [Authored] private PuzzleCubeLight[] lights = [];

    [SaveAndLoad]
    public int[] Colors
    {
        get => Array.ConvertAll(lights, static l => l.MyColor);
        set
        {
            // A saved array of another length is no error: surplus values are ignored, and lights
            // without one keep their colour.
            for (int i = 0; i < Math.Min(value.Length, lights.Length); i++) lights[i].MyColor = value[i];
        }
    }

    public override bool FaceHasCorrectSolution(PuzzleCube_Lights_SolutionData solution) =>
        HasAsMany(lights.Length, solution.LightColorsData.Length) && Colors.SequenceEqual(solution.LightColorsData);
}

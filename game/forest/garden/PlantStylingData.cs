/// <summary>The colour of a plant for each style between 0 and 1, with colours of their own for the two ends.</summary>
public class PlantStylingData : Asset
{
    [Authored] private Gradient colorGradient = new();
    [Authored] private bool useMinExtremeColor;
    [Authored] private Color minExtremeColor;
    [Authored] private bool useMaxExtremeColor;
    [Authored] private Color maxExtremeColor;

    public Color GetColor(float style) => style switch
    {
        < 0.01f when useMinExtremeColor => minExtremeColor,
        > 0.99f when useMaxExtremeColor => maxExtremeColor,
        _ => colorGradient.Evaluate(style),
    };
}

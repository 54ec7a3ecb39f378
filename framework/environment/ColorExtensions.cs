/// <summary>For code that hands authored colours to shaders by itself.</summary>
public static class ColorExtensions
{
    /// <summary>Light is added up in linear colours here, so that is what comes out.</summary>
    public static Color ifProjectInLinearSpaceConvertColorToLinearSpace(this Color color) => color.Linear;
}

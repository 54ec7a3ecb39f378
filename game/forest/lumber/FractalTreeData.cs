/// <summary>A tree to grow, and its picture, which is painted when none is given.</summary>
public class FractalTreeData : Component
{
    [Authored] private FractalTreePropertyItem fractalTreeProperty;
    [Authored] private Texture image;

    public FractalTreePropertyItem FractalTreeProperty => fractalTreeProperty;
    public Texture Image => image ??= TreePicture.Of(fractalTreeProperty);
}

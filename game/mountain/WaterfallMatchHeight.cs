/// <summary>Ends a fall where this is: at the surface of the water that it falls into.</summary>
public class WaterfallMatchHeight : Component
{
    private static readonly PropertyName ClipHeight = "_ClipHeight";

    [Authored] private Material waterfallMat;

    protected override void OnFrame()
    {
        if (waterfallMat != null) waterfallMat.SetFloat(ClipHeight, Transform.Position.y);
    }
}

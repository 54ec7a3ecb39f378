/// <summary>
/// Gives the flapping code its one renderer, in an array built on first use and then reused.
/// </summary>
public class DragonflyController : FlyingCritterController
{
    [Authored] private MeshRenderer dragonflyRenderer;

    private Renderer[] renderers;

    protected override Renderer[] WingRenderers => renderers ??= [dragonflyRenderer];
}

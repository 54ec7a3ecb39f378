public class DragonflyController : FlyingCritterController
{
    [Authored] private MeshRenderer dragonflyRenderer;

    private Renderer[] renderers;

    protected override IReadOnlyList<Renderer> WingRenderers => renderers ??= [dragonflyRenderer];
}

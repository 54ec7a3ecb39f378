public class ButterflyController : FlyingCritterController
{
    /// <summary>The second, if there is one, is for afar.</summary>
    [Authored] private MeshRenderer butterflyRenderer, butterflyLODRenderer;

    private Renderer[] renderers;

    protected override Renderer[] WingRenderers => renderers ??= butterflyLODRenderer == null ? [butterflyRenderer] : [butterflyRenderer, butterflyLODRenderer];
}

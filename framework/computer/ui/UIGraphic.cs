namespace QuillfenVR.UI;

/// <summary>Pictures and writing on a screen. The world's cameras don't see them: only a context draws them.</summary>
public class UIGraphic : UIElement
{
    /// <summary>Left out, these are the renderers on the same object.</summary>
    [Authored] private Renderer[] renderers = [];

    /// <summary>The drawn area, in the element's own space.</summary>
    [Authored] private Bounds _graphicBounds;
    [Authored] private bool shouldRender = true;

    /// <summary>Worn by all renderers instead of their own materials; each keeps its picture.</summary>
    [Authored] private Material replacementMaterial;

    private UIBounds _graphicUIBounds;

    public Renderer[] Renderers => renderers;
    public bool ShouldRender { get => shouldRender; set => shouldRender = value; }
    public Material ReplacementMaterial { get => replacementMaterial; set => replacementMaterial = value; }

    public override UIBounds CalculateRect() => _graphicUIBounds.Translate(Place);

    public void Render(CommandList commands)
    {
        if (!shouldRender) return;

        foreach (var renderer in renderers) commands.Draw(renderer, replacementMaterial, subMesh: 0);
    }

    protected override void OnCreated()
    {
        _graphicUIBounds = new UIBounds(_graphicBounds);
        if (renderers.Length == 0) renderers = SceneObject.All<Renderer>();
        foreach (var renderer in renderers)
        {
            renderer.Enabled = false; // keeps it off the world's stage
            if (renderer is SpriteRenderer picture) SpriteRendererOffscreenFix.Queue(picture);
        }
    }
}

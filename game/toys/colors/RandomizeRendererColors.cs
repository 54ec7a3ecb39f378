/*
 * Gives each listed renderer a colour of its own, drawn from the three ranges. ChangeColors does
 * the work; it is called on creation if that is ticked, from the frame loop at intervals, or from
 * outside. The colour goes into a property block or straight into the renderer's material, as
 * useGPUInstancing says.
 */
using QuillfenVR;

/// <summary>Wears colours drawn at random, once or again and again.</summary>
public class RandomizeRendererColors : Component
{
    private static readonly PropertyName COLOR_PROP = "_Color";

    [Authored] private MeshRenderer[] MeshRenderers = [];
    [Authored] private SkinnedMeshRenderer[] SkinnedMeshRenderers = [];

    /// <summary>All go on sharing their material.</summary>
    [Authored] private bool useGPUInstancing;

    // From the least to the most, 0 to 1.
    [Authored] private Vector2 HueRange = new(0f, 1f), SaturationRange = new(0f, 1f), ValueRange = new(0f, 1f);
    [Authored] private bool ChangeAutomatically = true;
    [Authored] private float ChangeInterval = 1f; // seconds
    [Authored] private bool RandomizeOnAwake;

    /// <summary>Saved with the thing, if it is one that can be painted.</summary>
    [Authored] private ColorableItem OptionalColorableItem;

    private float LastChangeTime;

    public PropertyBlock MatPropBlock => field ??= new();

    protected override void OnCreated()
    {
        if (RandomizeOnAwake) ChangeColors();
    }

    protected override void OnFrame()
    {
        // LastChangeTime starts at 0 and only this loop sets it, so a colour drawn on creation
        // doesn't put off the next one.
        if (!ChangeAutomatically || Time.Now < LastChangeTime + ChangeInterval) return;

        ChangeColors();
        LastChangeTime = Time.Now;
    }

    public void ChangeColors()
    {
        // This is a draw of its own, so the item's colour differs from those of the renderers
        // below.
        if (OptionalColorableItem != null) OptionalColorableItem.ChangeColor(Draw());
        foreach (var renderer in MeshRenderers) Paint(renderer);
        foreach (var renderer in SkinnedMeshRenderers) Paint(renderer);
    }

    private void Paint(Renderer renderer)
    {
        if (useGPUInstancing)
        {
            // One block serves all renderers in turn. Reading it afresh replaces what the previous
            // renderer left in it.
            renderer.GetPropertyBlock(MatPropBlock);
            MatPropBlock.SetColor(COLOR_PROP, Draw());
            renderer.SetPropertyBlock(MatPropBlock);
        }
        else renderer.Material.Color = Draw();
    }

    private Color Draw() => Color.FromHsv(Within(HueRange), Within(SaturationRange), Within(ValueRange));
    private static float Within(Vector2 range) => SharedRandom.Range(range.x, range.y);
}

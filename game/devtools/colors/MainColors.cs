/*
 * When an item enters the zone, has its colours analysed and tints one swatch for each colour
 * found. Nothing happens when it leaves, so the swatches keep the last result.
 */
using QuillfenVR;
using QuillfenVRTools;

/// <summary>Shows the main colours of what is laid before it.</summary>
public class MainColors : Component
{
    [Authored] private BaseCollectionZone zone;

    /// <summary>White ones, to be tinted.</summary>
    [Authored] private MeshRenderer[] swatches = [];

    protected override void OnEnabled() => zone.OnItemEnterTrigger += Show;
    protected override void OnDisabled() => zone.OnItemEnterTrigger -= Show;

    private void Show(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.GetPropertyItem<BodyPartItem>() != null) return;

        // Asks for no more colours than there are swatches; -1 has every layer bit set.
        var colors = ColorAnalysis.AnalyzeObject(item.SceneObject, swatches.Length, layers: -1);
        for (int i = 0; i < swatches.Length; i++)
        {
            // Fewer colours may come back, and the swatches left over are hidden.
            swatches[i].SceneObject.SetActive(i < colors.Count);
            if (i < colors.Count) swatches[i].Tint = colors[i];
        }
    }
}

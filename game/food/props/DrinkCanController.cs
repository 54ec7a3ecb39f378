/*
 * Dresses one can prefab as many drinks. DrinkCanPrefabIniter holds the values of one drink and
 * hands them to Setup, which sets the print, the fluid poured, the contents and the kind. The
 * print is kept in overrideMaterial, so that a tab refilled later gets it as well.
 */
using QuillfenVR;

/// <summary>One can for all drinks: its print, what it pours, and what it counts as.</summary>
public class DrinkCanController : Component
{
    [Authored] private WorldItem myWorldItem;
    [Authored] private Renderer[] rendersToSwapMaterial = [], openRenderersToSwapMaterial = [];
    [Authored] private GravityDispensingItem gravityDispensingItem;
    [Authored] private AttachPoint tabAttachPoint;
    [Authored] private ContentsItem contents;
    [Authored] private InstancedWithAtlas[] _atlases = [];

    private Material overrideMaterial;

    protected override void OnEnabled() => tabAttachPoint.OnRefillStarted += Tab_OnRefillStarted;
    protected override void OnDisabled() => tabAttachPoint.OnRefillStarted -= Tab_OnRefillStarted;

    /// <summary>A new tab wears the can's print, too.</summary>
    private void Tab_OnRefillStarted(AttachPoint point, Attachment attachment)
    {
        // Before Setup there is no print, and the tab keeps its own material.
        if (overrideMaterial != null) Wear(attachment.ChildItem.AllBelow<MeshRenderer>(), overrideMaterial);
    }

    public void Setup(Material material, Material openMaterial, WorldItemData fluid, WorldItemData canKind, WorldItemData[] additionalFluids, (int X, int Y)? atlasCell)
    {
        overrideMaterial = material;
        Wear(rendersToSwapMaterial, material);
        // Without an open material these renderers stay as they are.
        if (openMaterial != null) Wear(openRenderersToSwapMaterial, openMaterial);
        gravityDispensingItem.SetFluidToDispense(fluid);
        // The poured fluid comes first, the extras after it.
        contents.SetContents([fluid, .. additionalFluids]);
        if (atlasCell is { } cell)
            foreach (var atlas in _atlases) atlas.SetIndex(cell.X, cell.Y);
        // Without a kind the can goes on counting as what it was.
        if (canKind != null) myWorldItem.ManualSetData(canKind);
    }

    private static void Wear(Renderer[] renderers, Material material)
    {
        foreach (var renderer in renderers) renderer.SharedMaterial = material;
    }
}

/// <inheritdoc cref="DrinkCanController"/>
public class DrinkCanPrefabIniter : ComponentTemplateIniter<DrinkCanController>
{
    [Authored] private Material material, _openMaterial;
    [Authored, WorldItemDataOverride] private WorldItemData canWorldItemData;
    [Authored] private WorldItemData fluidDataToDispense;
    [Authored] private WorldItemData[] additionalFluidsToAddToContents = [];
    [Authored] private bool supportsInstancedAtlas;
    [Authored] private int atlasIndexX, atlasIndexY;

    /// <summary>
    /// The cell is passed when the atlas is in use. A null leaves the index of the atlases alone,
    /// whereas (0, 0) would be set like any other cell.
    /// </summary>
    protected override void Init(DrinkCanController copy) =>
        copy.Setup(material, _openMaterial, fluidDataToDispense, canWorldItemData, additionalFluidsToAddToContents, supportsInstancedAtlas ? (atlasIndexX, atlasIndexY) : null);
}

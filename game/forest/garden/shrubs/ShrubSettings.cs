using QuillfenVR;

/// <summary>What all shrubs share: how leafy they look, and how many flowers grow on them.</summary>
public class ShrubSettings : Asset
{
    [Authored] private Color shrubColor = Color.Green;

    /// <summary>Makes them shrink again.</summary>
    [Authored] private WorldItemData weedKillerData;
    [Authored] private Material highlightOverrideMaterial;
    [Authored] private ShrubFlowerController flowerPrefab;
    [Authored] private ParticleSystem leafDestroyPFXPrefab;
    [Authored] private Material shrubMaterial;

    /// <summary>One for each style of a plant.</summary>
    [Authored] private Material[] flowerStyleMaterials = [];

    /// <summary>Metres that a flower stands off its leaf.</summary>
    [Authored] private float flowerSurfaceOffset = 0.006f;

    /// <summary>An item that hangs by it has its roots there.</summary>
    [Authored] private AttachRelationData shrubAttachRelation;

    /// <summary>Flowers a square metre, and for a whole shrub.</summary>
    [Authored] private float flowerDensity = 25f;
    [Authored] private int maxFlowerCount = 25;

    // Square metres of a triangle that bears a flower, and metres between two flowers.
    [Authored] private float minTriangleArea = 0.00008f, maxFlowerSpawnDist = 0.007f;
    [Authored] private OneShotEffect poofOnLivingThingEscaping;

    public Color ShrubColor => shrubColor;
    public WorldItemData WeedKillerData => weedKillerData;
    public Material HighlightOverrideMaterial => highlightOverrideMaterial;
    public ShrubFlowerController FlowerPrefab => flowerPrefab;
    public ParticleSystem LeafDestroyPFXPrefab => leafDestroyPFXPrefab;
    public Material ShrubMaterial => shrubMaterial;
    public float FlowerSurfaceOffset => flowerSurfaceOffset;
    public AttachRelationData ShrubAttachRelation => shrubAttachRelation;
    public float FlowerDensity => flowerDensity;
    public int MaxFlowerCount => maxFlowerCount;
    public float MinTriangleArea => minTriangleArea;
    public float MaxFlowerSpawnDist => maxFlowerSpawnDist;
    public OneShotEffect PoofOnLivingThingEscaping => poofOnLivingThingEscaping;

    public Material GetFlowerStyleMaterial(int styleIndex) => flowerStyleMaterials[styleIndex];
}

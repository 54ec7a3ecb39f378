/*
 * Shows a plant's style by exchanging the meshes of its parts instead of their materials.
 * UpdateRenderers replaces the base's version and is reached through ReflectStyle, or from
 * SetColorData once the plant is awake. Attaching holds the plant at full detail, and detaching
 * hands the choice back to the LOD controller.
 */
using QuillfenVR;

/// <summary>How a plant is drawn together with others while nobody is near.</summary>
public enum CombinedPlantMeshType { None, Flower, Ornament }

/// <summary>A plant whose style is a head and a stem of its own.</summary>
public class PlantableMeshColoredItem : PlantableItem
{
    [Authored] private PlantableObjectColorData plantableObjectColorData;
    [Authored] private PlantableObjectColorFilters meshColorRenderers = new();
    [Authored] private CombinedPlantMeshType combineType;

    public CombinedPlantMeshType CombineType => combineType;

    public PlantableObjectColorFilters GetRenderers() => meshColorRenderers;
    public MeshRenderer GetPrimaryLODFilter() => meshColorRenderers.PrimaryMeshLOD;

    public void SetColorData(PlantableObjectColorData data)
    {
        plantableObjectColorData = data;
        if (IsAwake) UpdateRenderers(); // a sleeper shows it when it wakes
    }

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        // It may hang somewhere before it wakes, and the attach handler alone would miss that.
        if (Get<AttachItem>().HasParent) ShowInFull();
    }

    public override void UpdateRenderers()
    {
        // Without data, or with an index beyond its sets, everything stays as it was, colour and
        // name included.
        if (plantableObjectColorData == null || !MathUtils.IsIndexInRange(plantableObjectColorData.MeshSetArray, StyleIndex)) return;

        var (style, parts) = (plantableObjectColorData.MeshSetArray[StyleIndex], meshColorRenderers);
        Show(parts.PrimaryMesh, style.PrimaryMesh);
        Show(parts.PrimaryMeshLOD, style.PrimaryMeshLOD);
        // A set without a secondary mesh leaves that part in the mesh it wore; the primary parts
        // are assigned in any case.
        if (style.SecondaryMesh != null) Show(parts.SecondaryMesh, style.SecondaryMesh);
        if (style.SecondaryMeshLOD != null) Show(parts.SecondaryMeshLOD, style.SecondaryMeshLOD);
        // Only after the exchange, so that the highlight is refreshed with the new meshes in
        // place.
        if (HighlightModel != null) HighlightModel.Refresh();
        WearColor(style.Color);
        NameAfterStyle();
    }

    private static void Show(MeshRenderer part, Mesh mesh)
    {
        if (part != null) part.Mesh = mesh;
    }

    // Planted, it is shown in full or drawn with all the others.
    protected override void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        base.AttachItem_OnAttachedToParent(item, attachment);
        ShowInFull();
    }

    private void ShowInFull()
    {
        if (LodController == null) return;

        // Full detail is forced before the controller is disabled, and so it lasts until detaching
        // enables it again.
        LodController.SetLODLevelForce(isLow: false);
        LodController.Enabled = false;
    }

    protected override void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        base.AttachItem_OnDetachedFromParent(item, attachment);
        if (LodController != null) LodController.Enabled = true;
    }
}

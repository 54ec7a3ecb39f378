using QuillfenVR;

/// <summary>The suitcase that has the way home where the backpack doesn't come along: out of the world until somebody wants it, then hanging in the air.</summary>
/// <remarks>Its z axis looks at the player.</remarks>
public class MenuSuitcaseController : Component
{
    [Authored] private GrabbableHinge openHinge;

    /// <summary>Has to be free, in the suitcase's own space.</summary>
    [Authored] private Bounds clearCheckBounds;
    [Authored] private int numberOfCollidersToCheck = 10;
    [Authored] private HighlightModel highlightForPlacement;
    [Authored] private SceneObject hideWhilePreviewing;
    [Authored] private Material validPreviewHighlightMaterial, invalidPreviewHighlightMaterial;

    private Collider[] hitResults;
    private HighlightController previewHighlight;

    /// <summary>As found by the last look.</summary>
    public bool IsClearToDeploy { get; private set; }
    public bool IsDeployed { get; private set; }

    /// <summary>It comes open.</summary>
    protected override void OnDisabled()
    {
        openHinge.SetNormalizedAxisValue(1f, suppressEvents: true, suppressSounds: true);
        SetPreviewMode(false);
        IsDeployed = false;
    }

    /// <summary>Whether nothing is in the way but the suitcase itself and what the player holds.</summary>
    public bool CheckIsClearToDeploy()
    {
        hitResults ??= new Collider[numberOfCollidersToCheck];
        int count = Physics.OverlapBox(Transform.ToWorldPoint(clearCheckBounds.center), clearCheckBounds.extents, Transform.Rotation, hitResults, BackpackController.SolidLayers);
        IsClearToDeploy = Array.TrueForAll(hitResults[..count], c => BackpackController.IsOutOfTheWay(c, Transform));
        previewHighlight?.SetMaterial(IsClearToDeploy ? validPreviewHighlightMaterial : invalidPreviewHighlightMaterial);
        return IsClearToDeploy;
    }

    /// <summary>Shows only its outline, or all of it, to stay.</summary>
    public void SetPreviewMode(bool preview)
    {
        if (preview && previewHighlight is null && HighlightManager.Instance)
        {
            IsClearToDeploy = false;
            previewHighlight = HighlightManager.Instance.ShowUnboundHighlight(highlightForPlacement, invalidPreviewHighlightMaterial, Transform);
        }
        if (!preview && previewHighlight is not null)
        {
            if (HighlightManager.Instance) HighlightManager.Instance.HideHighlight(previewHighlight);
            previewHighlight = null;
        }
        IsDeployed = !preview;
        hideWhilePreviewing.SetActive(!preview);
    }
}

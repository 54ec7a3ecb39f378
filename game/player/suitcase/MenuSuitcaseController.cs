using QuillfenVR;

/// <summary>The suitcase that has the way home where the backpack doesn't come along: out of the
/// world until somebody wants it, then hanging in the air.</summary>
/// <remarks>Its z axis looks at the player.</remarks>
public class MenuSuitcaseController : Component
{
    private const float WidthOfSight = 0.12f;

    [Authored] private GrabbableHinge openHinge;

    /// <summary>Has to be free, in the suitcase's own space.</summary>
    [Authored] private Bounds clearCheckBounds;
    [Authored] private int numberOfCollidersToCheck = 10;
    [Authored] private HighlightModel highlightForPlacement;
    [Authored] private SceneObject hideWhilePreviewing;
    [Authored] private Material validPreviewHighlightMaterial, invalidPreviewHighlightMaterial;

    private Collider[] hitResults;
    private HighlightController previewHighlight;

    /// <summary>There is room for it: so the last look found.</summary>
    public bool IsClearToDeploy { get; private set; }
    public bool IsDeployed { get; private set; }

    protected override void OnCreated() => hitResults = new Collider[numberOfCollidersToCheck];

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
        IsClearToDeploy = IsNothingInTheWay(
            Physics.OverlapBox(
                Transform.ToWorldPoint(clearCheckBounds.center), clearCheckBounds.extents,
                Transform.Rotation, hitResults, BackpackController.SolidLayers));
        previewHighlight?.SetMaterial(IsClearToDeploy ? validPreviewHighlightMaterial : invalidPreviewHighlightMaterial);
        return IsClearToDeploy;
    }

    /// <summary>Whether nothing hangs before it.</summary>
    public bool IsSeenFrom(Vector3 eyes) =>
        IsNothingInTheWay(Physics.OverlapCapsule(eyes, Transform.Position, WidthOfSight, hitResults, BackpackController.SolidLayers));

    private bool IsNothingInTheWay(int count) => Array.TrueForAll(hitResults[..count], c => BackpackController.IsOutOfTheWay(c, Transform));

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
            HighlightManager.Instance?.HideHighlight(previewHighlight);
            previewHighlight = null;
        }
        IsDeployed = !preview;
        hideWhilePreviewing.SetActive(!preview);
    }
}

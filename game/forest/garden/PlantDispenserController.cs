/*
 * Keeps a pot's plant in the wanted style and, if asked, gives each refill a random growth. Init
 * sets up the attach point with the plant to offer before the copy wakes. From then on the attach
 * point's events drive everything: a refill sets the growth, an attachment brings the style. The
 * style is remembered here, so plants that come later get it too.
 */
using QuillfenVR;

/// <summary>A pot in which the next young plant is always ready.</summary>
public class PlantDispenserController : Component
{
    [Authored] private AttachPoint plantAttachPoint;

    /// <summary>Grows as wide as the plant needs it.</summary>
    [Authored] private Transform scaleRoot;

    // The growth of new plants, where they are to differ.
    [Authored] private float minScaleCanSpawnAt = 0.3f, maxScaleCanSpawnAt = 0.6f;
    [Authored] private int styleIndex;
    [Authored] private bool randomizeScaleOnRefill;

    public AttachPoint PlantAttachPoint => plantAttachPoint;

    /// <summary>To be called while the copy sleeps.</summary>
    public void Init(SceneObject plantPrefab, float scaleFactor, bool randomizeScale)
    {
        // Without a prefab the attach point keeps what it was authored with.
        if (plantPrefab != null)
        {
            // Emptied first, so that the given plant is the only one on offer.
            plantAttachPoint.ChildPrefabs.Clear();
            plantAttachPoint.ChildPrefabs.Add(plantPrefab);
            plantAttachPoint.InitialChildCount = plantAttachPoint.MinChildCount = 1;
            plantAttachPoint.SceneObject.SetActive(true);
        }
        // Only the width changes: (1, 2, 1) with a factor of 1.5 becomes (1.5, 2, 1.5). It
        // multiplies what is there, so a second call would widen it again.
        if (scaleRoot != null) scaleRoot.LocalScale = Vector3.Scale(scaleRoot.LocalScale, new Vector3(scaleFactor, 1f, scaleFactor));
        randomizeScaleOnRefill = randomizeScale;
    }

    protected override void OnEnabled()
    {
        plantAttachPoint.OnRefillStarted += Point_OnRefillStarted;
        plantAttachPoint.OnChildAttached += Point_OnChildAttached;
        // A plant may have been attached before this began to listen.
        RefreshPlant();
    }

    protected override void OnDisabled()
    {
        plantAttachPoint.OnRefillStarted -= Point_OnRefillStarted;
        plantAttachPoint.OnChildAttached -= Point_OnChildAttached;
    }

    private void Point_OnRefillStarted(AttachPoint point, Attachment attachment)
    {
        if (randomizeScaleOnRefill && attachment.ChildItem.TryGet(out PlantableItem plant))
            plant.SetGrowthInstantly(SharedRandom.Range(minScaleCanSpawnAt, maxScaleCanSpawnAt));
    }

    private void Point_OnChildAttached(AttachPoint point, Attachment attachment) => RefreshPlant();

    /// <summary>
    /// Null while the pot is empty, which callers have to expect.
    /// </summary>
    public PlantableItem GetAttachedPlant() => plantAttachPoint.HasChildren ? plantAttachPoint.FirstAttachedItem.Get<PlantableItem>() : null;

    public void SetPlantStyleIndex(int index)
    {
        // Stored even when the pot is empty; Point_OnChildAttached applies it to the next plant.
        styleIndex = index;
        RefreshPlant();
    }

    private void RefreshPlant()
    {
        if (GetAttachedPlant() is { } plant) plant.SetStyle(styleIndex);
    }
}

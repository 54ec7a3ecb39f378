/*
 * Listens to a patch of plants and has its progress counted and shown anew when one is added,
 * removed or grows. Enabling subscribes, rebuilds the list of photos from the patch and sets the
 * display at once; disabling unsubscribes and halts the display. Photos planted here are limited
 * in number, and things that are no plants are reported as world events when they enter the zone.
 */
using QuillfenVR;

/// <summary>A box of soil that likes variety: kinds, colours and sizes count. The mower makes room for new plants.</summary>
/// <remarks>Beside it: Progress (what it thinks of the plants), Mowing.</remarks>
public partial class PlantingStationController : Component
{
    [Authored] private WorldItem dirtBoxWorldItem;
    [Authored] private PlantPatchController dirtBoxPlantPatch;
    [Authored] private PickupableItemCollectionZone nonEdibleDetectionZone;

    /// <summary>Kinds that may lie in the box without a word.</summary>
    [Authored] private List<WorldItemData> suppressEventsItems = [];
    [Authored] private OneShotEffect photoPoof1FX;

    /// <summary>So many photos grow here; the oldest makes room.</summary>
    [Authored] private int maxNumAttachedPictures = 5;

    /// <summary>There when the guest first finds the box.</summary>
    [Authored] private BaseTemplateSpawner defaultFlowerSpawner;

    /// <summary>
    /// Oldest first, since KeepPicture appends and takes from the front. After enabling, the order
    /// is that of the patch.
    /// </summary>
    private readonly List<CameraPicture> attachedPictures = new(10);

    protected override void OnStarted() => TimeManager.Invoke(StartWithFlower, 0.01f);

    /// <summary>
    /// Runs a moment after the start, so plants attached by then count. A restored box gets no
    /// flower, even if it is empty.
    /// </summary>
    private void StartWithFlower()
    {
        if (defaultFlowerSpawner == null || dirtBoxPlantPatch.NumPlants > 0 || dirtBoxPlantPatch.PlantAttachPoint.AttachItem.IsRestored) return;

        defaultFlowerSpawner.SceneObject.SetActive(true);
        defaultFlowerSpawner.LastSpawnedObject.Get<AttachItem>().ForceAttachTo(dirtBoxPlantPatch.PlantAttachPoint, playEffects: false, mute: true);
    }

    protected override void OnEnabled()
    {
        dirtBoxPlantPatch.OnPlantAdded += Patch_OnPlantAdded;
        dirtBoxPlantPatch.OnPlantRemoved += Patch_OnPlantRemoved;
        dirtBoxPlantPatch.OnPlantGrowthChanged += Patch_OnPlantGrowthChanged;
        nonEdibleDetectionZone.OnPropertyItemEntered += Zone_OnItemEntered;
        attachedPictures.Clear();
        foreach (var plant in dirtBoxPlantPatch.Plants)
            if (plant.TryGet(out CameraPicture picture)) attachedPictures.Add(picture);
        // Has to be set before ReflectProgress, which compares it with the current frame and then
        // skips the tone and the slow approach.
        frameOfEnable = Time.FrameCount;
        EvaluateProgress();
        ReflectProgress();
        WatchMower();
    }

    protected override void OnDisabled()
    {
        dirtBoxPlantPatch.OnPlantAdded -= Patch_OnPlantAdded;
        dirtBoxPlantPatch.OnPlantRemoved -= Patch_OnPlantRemoved;
        dirtBoxPlantPatch.OnPlantGrowthChanged -= Patch_OnPlantGrowthChanged;
        nonEdibleDetectionZone.OnPropertyItemEntered -= Zone_OnItemEntered;
        EndReflection();
        ForgetMower();
    }

    private void Patch_OnPlantAdded(PlantPatchController patch, PlantableItem plant)
    {
        if (plant.TryGet(out CameraPicture picture)) KeepPicture(picture);
        EvaluateProgress();
        ReflectProgress();
    }

    private void Patch_OnPlantRemoved(PlantPatchController patch, PlantableItem plant)
    {
        if (plant.Get<CameraPicture>() is { } picture) attachedPictures.Remove(picture);
        // In an inactive station only the photo list is kept up; OnEnabled counts the plants
        // again.
        if (!IsActive) return;

        EvaluateProgress();
        ReflectProgress();
    }

    private void Patch_OnPlantGrowthChanged(PlantPatchController patch)
    {
        EvaluateProgress();
        ReflectProgress();
    }

    private void KeepPicture(CameraPicture picture)
    {
        // With a limit of 5 the sixth photo finds 5, drops the first and brings the list back to
        // 5. The entry goes before the object does, so a later removal event finds nothing to
        // remove.
        if (attachedPictures.Count >= maxNumAttachedPictures)
        {
            var oldest = attachedPictures[0];
            attachedPictures.RemoveAt(0);
            if (photoPoof1FX != null) OneShotEffectManager.Instance?.PlayEffect(photoPoof1FX, oldest.Transform.Position);
            Destroy(oldest.SceneObject);
        }
        attachedPictures.Add(picture);
    }

    private void Zone_OnItemEntered(PickupableItem item)
    {
        // Plants are left to the patch's events; what remains is told apart by whether it can be
        // eaten.
        if (item.TryGet(out PlantableItem _) || suppressEventsItems.Contains(item.WorldItem.Data)) return;

        dirtBoxWorldItem.Report(item.TryGet(out EdibleItem _) ? WorldEvents.BITE_TAKEN : WorldEvents.USED);
    }
}

/*
 * Bakes the flowers of a patch and its pots into a few shared meshes when the guest teleports
 * away, and shows the single flowers again on the way back. SetState switches between the two:
 * RebuildGroups bakes and hides, ReleaseMeshes undoes it from the lists that Bake has filled. When
 * plants change while the meshes are in use, RebuildAsync waits for a quiet frame, then releases
 * and bakes anew. A bake must follow a release, or the lists would hold flowers twice.
 */
using System.Collections;
using QuillfenVR.Teleportation;

/// <summary>While the guest stands elsewhere, all flowers of a garden are a few meshes, and their stems are plain.</summary>
public class CombinePlantedObjectsBasedOnCurrentZone : Component
{
    private const string ContainerName = "CombinedPlantedObject";

    /// <summary>Here each flower is there for itself.</summary>
    [Authored] private TeleportZoneData teleportZoneToMonitor;

    /// <summary>Flowers in one mesh.</summary>
    [Authored] private int maxMeshesPerCombine = 60;

    private readonly List<MeshRenderer> combineContainers = [], combinedFlowers = [];
    private readonly List<(MeshRenderer Stem, MeshRenderer Far)> stems = [];
    private OtherPlantsMakerController plantMaker;
    private PlantPatchController plantPatch;
    private Routine delayedRebuildRoutine;
    private bool inZone = true;

    protected override void OnCreated()
    {
        // Looked up only once, so both have to be below this object when it is created; they may
        // be inactive.
        plantMaker = GetBelow<OtherPlantsMakerController>(includeInactive: true);
        plantPatch = GetBelow<PlantPatchController>(includeInactive: true);
    }

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        plantPatch.OnPlantAdded += Patch_OnPlantsChanged;
        plantPatch.OnPlantRemoved += Patch_OnPlantsChanged;
        Start(BeginAsync());
    }

    protected override void OnDisabled()
    {
        // Shows the single flowers before listening ends, and leaves inZone true, so that the next
        // BeginAsync can bake again.
        SetState(isInZone: true);
        delayedRebuildRoutine = null;
        // The manager may already be gone when the scene closes.
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        plantPatch.OnPlantAdded -= Patch_OnPlantsChanged;
        plantPatch.OnPlantRemoved -= Patch_OnPlantsChanged;
    }

    private IEnumerator BeginAsync()
    {
        // Dispensers stays null until the pots are gathered. A bake before that would leave out
        // the flowers in them.
        do yield return null;
        while (plantMaker.Dispensers is null);

        SetState(TeleportManager.Instance.CurrentZoneData == teleportZoneToMonitor);
    }

    /// <summary>
    /// A teleport to no zone counts as being elsewhere.
    /// </summary>
    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from) => SetState(to != null && to.TeleportZoneData == teleportZoneToMonitor);

    public void SetState(bool isInZone)
    {
        // Baking twice in a row would list the same flowers again. As inZone starts out true, a
        // first call with true does nothing.
        if (isInZone == inZone) return;

        inZone = isInZone;
        if (isInZone) ReleaseMeshes();
        else RebuildGroups();
    }

    /// <summary>Once for all that come or go in a row.</summary>
    private void Patch_OnPlantsChanged(PlantPatchController patch, PlantableItem plant)
    {
        // A routine that is already waiting takes in this change as well.
        if (!inZone) delayedRebuildRoutine ??= Start(RebuildAsync());
    }

    private IEnumerator RebuildAsync()
    {
        float known;
        do
        {
            // Goes round until a whole frame passes without a new change time, so ten plants added
            // in a row cost one bake.
            known = plantPatch.LastPlantChangeTime;
            yield return null;
        }
        while (plantPatch.LastPlantChangeTime != known);

        // Cleared before the work, so that the next change can start a new wait.
        delayedRebuildRoutine = null;
        ReleaseMeshes();
        RebuildGroups();
    }

    // ---- many into few ----
    private void RebuildGroups()
    {
        // OfType drops empty pots, which give null, along with plants of other kinds. Shrubs are
        // left out even if they are marked as flowers.
        var flowers = plantPatch.Plants.Concat((plantMaker.Dispensers ?? []).Select(static d => d.GetAttachedPlant())).OfType<PlantableMeshColoredItem>()
            .Where(static p => p.IsActive && p.CombineType == CombinedPlantMeshType.Flower && !p.TryGet(out ShrubItem _)).ToArray();
        int group = 0;
        // With 60 to a mesh, 130 flowers make groups of 60, 60 and 10.
        foreach (var part in flowers.Chunk(maxMeshesPerCombine)) Bake(part, Container(group++));
    }

    private MeshRenderer Container(int group)
    {
        // Groups are asked for in order from 0, so at most one container is missing at a time.
        // Older ones are used again.
        if (group == combineContainers.Count) combineContainers.Add(new SceneObject(ContainerName, Transform).Add<MeshRenderer>());
        return combineContainers[group];
    }

    private void Bake(PlantableMeshColoredItem[] flowers, MeshRenderer container)
    {
        var bed = new MutableMesh();
        // Takes world poses into the container's space, as the baked points are stored relative to
        // it.
        var toContainer = container.Transform.ToWorld.Inverse;
        // One material serves the whole group, taken from its first flower.
        container.SharedMaterial = flowers[0].GetRenderers().PrimaryMesh.SharedMaterial ?? Material.Plain;
        foreach (var flower in flowers)
        {
            var parts = flower.GetRenderers();
            bed.AddMesh(parts.PrimaryMeshLOD.Mesh, toContainer * parts.PrimaryMeshLOD.Transform.ToWorld);
            combinedFlowers.Add(parts.PrimaryMesh);
            // The baked copy stands in for the near and the far mesh, so both go dark.
            parts.PrimaryMesh.Enabled = parts.PrimaryMeshLOD.Enabled = false;
            // Without both forms of a stem there is nothing to swap, and it stays as it is.
            if (parts.SecondaryMesh == null || parts.SecondaryMeshLOD == null) continue;

            stems.Add((parts.SecondaryMesh, parts.SecondaryMeshLOD));
            (parts.SecondaryMesh.Enabled, parts.SecondaryMeshLOD.Enabled) = (false, true);
        }
        // The container is used again, so its last baked mesh has to be destroyed or it would stay
        // in memory.
        if (container.Mesh != null) Destroy(container.Mesh);
        container.Mesh = bed.CreateMesh();
        container.Enabled = true;
    }

    private void ReleaseMeshes()
    {
        foreach (var flower in combinedFlowers)
            if (flower != null) flower.Enabled = true;
        // All go dark, since the next bake may need fewer of them and lights only those it fills.
        foreach (var container in combineContainers) container.Enabled = false;
        foreach (var (stem, far) in stems)
        {
            // Plants may have been destroyed since they were baked, hence the null checks.
            if (stem != null) stem.Enabled = true;
            if (far != null) far.Enabled = false;
        }
        combinedFlowers.Clear();
        stems.Clear();
    }
}

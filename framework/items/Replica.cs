/*
 * Rebuilds the look of source objects, and if wanted their colliders, below a core object on the
 * pivot. CopyFrom clears the last copy, then gives each collider and renderer an empty object that
 * stands to the core as the original stands to the origin, and puts the matching component on it.
 * Fit hangs these parts on the core and scales it as a whole. With syncing enabled, pairs of
 * original and copy are kept, and SyncWithOriginal carries pose, scale and visibility over from
 * them. Clear takes it all down again.
 */
namespace QuillfenVR;

/// <summary>A copy of how other objects look, and if wanted of what they collide with: still, or following them. What they do stays with them.</summary>
public partial class Replica : Component
{
    public delegate Mesh MeshProcessor(Mesh source);

    private readonly record struct TransformSyncPair(Transform Original, Transform Copy);
    /// <summary>
    /// Source is the root under which the original was found; SyncWithOriginal hides the copy once
    /// the original is no longer below it.
    /// </summary>
    private readonly record struct RendererSyncPair(Renderer Original, Renderer Copy, Transform Source);

    // Set in the template.
    [Authored] private Transform corePivot;

    /// <summary>Scales the copy to the box, and stands it on the pivot.</summary>
    [Authored] private bool fitToBox = true;
    /// <summary>
    /// Fit divides by each axis, so with fitToBox on, all three have to be above zero.
    /// </summary>
    [Authored] private Vector3 fitDimensions;
    [Authored] private float scaleFactor = 1f;

    /// <summary>Worn by the whole copy; none for the sources' own.</summary>
    [Authored] private Material replicaMaterial;
    [Authored] private Material[] sourceMaterialsToExclude = [];
    [Authored] private Shader[] sourceShadersToExclude = [];
    [Authored] private bool copyMaterialPropertyBlocks = true, copyColliders = true;

    /// <summary>Lets hands grab through the copy.</summary>
    [Authored] private bool copyInteractableTriggers;
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private HighlightModel highlightModel;

    /// <summary>A column, put under each source.</summary>
    [Authored] private SceneObject supportTemplate;
    [Authored] private bool enableSyncing;

    // Metres across; smaller things are left out.
    [Authored] private float minCopiedRendererSize = 0.02f, minCopiedColliderSize = 0.02f;

    private readonly List<TransformSyncPair> transformSyncPairs = [];
    private readonly List<RendererSyncPair> rendererSyncPairs = [];
    /// <summary>
    /// The parts that Fit hangs on the core and Clear destroys. An object made by
    /// CopySourceTransform alone is not among them; its caller has to look after it.
    /// </summary>
    private readonly List<Transform> copiedTransforms = [];
    private readonly List<SceneObject> supports = [];
    /// <summary>
    /// Copies whose originals are in the highlight model of their source, and the renderers of the
    /// supports. They are shown along with the replica's own.
    /// </summary>
    private readonly List<MeshRenderer> highlighted = [];
    private readonly List<SkinnedMeshRenderer> highlightedSkins = [];
    /// <summary>
    /// Scratch space, overwritten for each renderer that is dressed.
    /// </summary>
    private readonly PropertyBlock values = new();
    private MeshProcessor meshProcessor = UseSameMesh;
    /// <summary>
    /// What the highlight model held before any copy was made; Clear goes back to it.
    /// </summary>
    private MeshRenderer[] ownHighlightMeshes = [];
    private SkinnedMeshRenderer[] ownHighlightSkins = [];
    private Transform core, syncOrigin;

    public bool HasContent => copiedTransforms.Count > 0;
    public Transform CorePivot => corePivot;
    public Vector3 FitDimensions => fitDimensions;
    public void SetFitDimensions(Vector3 size) => fitDimensions = size;

    public static Mesh UseSameMesh(Mesh source) => source;

    /// <summary>For copies from now on; none copies meshes as they are.</summary>
    public void SetMeshProcessor(MeshProcessor processor) => meshProcessor = processor ?? UseSameMesh;

    protected override void OnCreated() => SetUp();

    private void SetUp()
    {
        // CopyFrom and Clear may be called before this component is created, so each comes through
        // here, and the first call does the work.
        if (core is not null) return;

        core = new SceneObject("Replica Core", corePivot).Transform;
        if (highlightModel != null) (ownHighlightMeshes, ownHighlightSkins) = (highlightModel.MeshFilters, highlightModel.SkinnedMeshRenderers);
    }

    /// <summary>Copies the sources as they stand around the origin, in place of the last copy.</summary>
    public void CopyFrom(Transform origin, params ReadOnlySpan<Transform> sources)
    {
        SetUp();
        // The pivot is turned during the copy and would take an origin below it along.
        if (origin.IsBelow(corePivot)) Log.Error("Replication origin cannot be under the core pivot.", this);
        Clear();
        if (sources.Length == 0) return;

        // Upright while they are measured.
        var single = sources.Length == 1 && sources[0] == origin ? origin.Get<PhysicsItem>() : null;
        // Collider bounds lie along the world axes, so a tilted object would measure larger than
        // it is. Both turns are noted here and put back at the end. The source is turned only if
        // it is the origin itself and has a PhysicsItem.
        var (pivotTurn, sourceTurn) = (corePivot.LocalRotation, sources[0].LocalRotation);
        corePivot.Rotation = Quaternion.Identity;
        if (single != null) origin.Rotation = Quaternion.Identity;

        // A single physics item brings its own bounds, moved to where the copy will stand.
        // Otherwise the box starts as null and CopyCollidersOf widens it with each collider.
        Bounds? fit = single == null
            ? null
            : new Bounds(core.ToWorldPoint(single.LocalBounds.center), Vector3.Scale(single.LocalBounds.extents, core.WorldScale));
        var feet = new List<Transform>();
        foreach (var source in sources)
        {
            // Marks where this source stands. Fit moves the mark together with the parts, so that
            // afterwards it shows where a support has to reach.
            feet.Add(CopySourceTransform(origin, source, synced: false));
            CopyCollidersOf(source, origin, single == null, ref fit);
            var levels = BeginDetail(source);
            // When syncing, inactive originals are copied too, since they may be switched on later
            // and their copies must then be there to show.
            foreach (var renderer in source.AllBelow<MeshRenderer>(includeInactive: enableSyncing)) CopyRenderer(renderer, source, origin);
            foreach (var renderer in source.AllBelow<SkinnedMeshRenderer>(includeInactive: enableSyncing)) CopyRenderer(renderer, source, origin);
            EndDetail(levels);
        }
        Fit(fit ?? default, feet);
        foreach (var foot in feet)
        {
            if (supportTemplate != null) AddSupport(foot.Position);
            Destroy(foot.SceneObject);
        }
        if (copyLOD) SwitchDetail();
        syncOrigin = enableSyncing ? origin : null;
        // Only now, when parts and supports hang below the pivot, may it turn back: they turn with
        // it.
        if (single != null) sources[0].LocalRotation = sourceTurn;
        corePivot.LocalRotation = pivotTurn;
        // Colliders were added without recalculating, so this one call accounts for them all.
        if (copyColliders && physicsItem != null) physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        SetHighlight([.. ownHighlightMeshes, .. highlighted], [.. ownHighlightSkins, .. highlightedSkins]);
    }

    private void Fit(Bounds bounds, List<Transform> feet)
    {
        // The core goes to the middle of the bounds before the parts are hung on it, so that they
        // are scaled about that middle.
        if (fitToBox) core.Position = bounds.center;
        foreach (var copy in copiedTransforms) copy.SetParent(core);
        foreach (var foot in feet) foot.SetParent(core);
        if (!fitToBox)
        {
            core.LocalScale = Vector3.One * scaleFactor;
            return;
        }
        var size = bounds.Size;
        // The axis that exceeds its limit most decides for all three, which keeps the proportions.
        // Bounds of 0.4 by 0.8 by 0.2 in a box of 0.2 each way give ratios of 2, 4 and 1, so the
        // factor is 0.25.
        float factor = 1f / MathF.Max(size.x / fitDimensions.x, MathF.Max(size.y / fitDimensions.y, size.z / fitDimensions.z));
        core.LocalScale = Vector3.One * factor;
        // Raised by half the scaled height, the bounds stand with their underside on the pivot: in
        // the same example by 0.4 times 0.25, which is 0.1.
        core.LocalPosition = new Vector3(0f, bounds.extents.y * factor, 0f);
    }

    private void AddSupport(Vector3 top)
    {
        // The column spans from the pivot's height to the foot and is placed by its middle: with
        // the foot at 1.5 and the pivot at 1.1 it is 0.4 high and centred at 1.3. As the height
        // becomes its scale, the template has to be one unit tall, with its origin halfway up.
        float height = MathF.Abs(top.y - corePivot.Position.y);
        var support = SpawnUtils.SpawnFromTemplate(supportTemplate, MathUtils.SetY(top, top.y - (0.5f * height)), Quaternion.Euler(0f, 45f, 0f));
        support.Transform.LocalScale = MathUtils.SetY(support.Transform.LocalScale, height);
        support.Transform.SetParent(corePivot);
        supports.Add(support);
        if (copyColliders && physicsItem != null) physicsItem.AddColliders(support.AllBelow<Collider>(), recalculate: false);
        highlighted.AddRange(support.AllBelow<MeshRenderer>());
    }

    /// <summary>An empty object that stands to the copy as the source stands to the origin.</summary>
    public Transform CopySourceTransform(Transform origin, Transform source, bool synced)
    {
        var copy = new SceneObject($"Replica of {source.Name}") { Layer = source.SceneObject.Layer }.Transform;
        copy.SetPose(core.ToWorldPoint(origin.ToLocalPoint(source.Position)), core.Rotation * (origin.Rotation.Inverse * source.Rotation));
        // Only the x scale of the pivot is used, so the pivot has to be scaled evenly.
        copy.LocalScale = source.WorldScale * corePivot.LocalScale.x;
        // Marks for the feet and colliders copied just for measuring pass false, as they are
        // destroyed before any syncing.
        if (enableSyncing && synced) transformSyncPairs.Add(new(source, copy));
        return copy;
    }

    private Transform CopyPart(Transform origin, Transform source)
    {
        var copy = CopySourceTransform(origin, source, synced: true);
        copiedTransforms.Add(copy);
        return copy;
    }

    // ---- colliders ----

    private void CopyCollidersOf(Transform source, Transform origin, bool isFitByColliders, ref Bounds? fit)
    {
        // Even when no collider is to be kept, fitting to the box may still need them for
        // measuring.
        if (!copyColliders && !copyInteractableTriggers && !fitToBox) return;

        foreach (var collider in source.AllBelow<Collider>())
        {
            bool isInteractable = collider.IsTrigger && collider.SceneObject.Layer == Layers.INTERACTABLE_INT;
            // Being kept and being measured are separate: a solid collider may be copied for its
            // bounds alone and dropped again below, while a trigger never counts towards the box.
            bool isKept = collider.IsTrigger ? isInteractable && copyInteractableTriggers : copyColliders;
            bool isMeasured = fitToBox && !collider.IsTrigger && isFitByColliders;
            if ((!isKept && !isMeasured) || !collider.Enabled || IsTooSmall(collider.Bounds, minCopiedColliderSize)) continue;

            var place = CopySourceTransform(origin, collider.Transform, synced: isKept);
            var copy = CopyColliderOnto(collider, place.SceneObject);
            if (copy != null)
            {
                copy.IsTrigger = collider.IsTrigger;
                // Bounds are taken from the copy, which already stands where the core puts it. The
                // first one becomes the box and later ones widen it; starting from an empty box
                // instead would draw the world's origin in.
                var measured = copy.Bounds;
                if (isMeasured && fit is { } others) measured.Encapsulate(others);
                if (isMeasured) fit = measured;
            }
            if (!isKept || copy == null)
            {
                Destroy(place.SceneObject);
                continue;
            }
            copiedTransforms.Add(place);
            // Leads a hand that touches the copied trigger to this replica's grabbable item.
            if (isInteractable) copy.Add<InteractableColliderPointer>().SetGrabbableItem(grabbableItem);
            if (physicsItem != null) physicsItem.AddCollider(copy, recalculate: false);
        }
    }

    /// <summary>Boxes, spheres and capsules can be copied; for others there is none.</summary>
    public static Collider CopyColliderOnto(Collider source, SceneObject target)
    {
        switch (source)
        {
            case BoxCollider box:
                var boxCopy = target.Add<BoxCollider>();
                (boxCopy.Center, boxCopy.Size) = (box.Center, box.Size);
                return boxCopy;
            case SphereCollider sphere:
                var sphereCopy = target.Add<SphereCollider>();
                (sphereCopy.Center, sphereCopy.Radius) = (sphere.Center, sphere.Radius);
                return sphereCopy;
            case CapsuleCollider capsule:
                var capsuleCopy = target.Add<CapsuleCollider>();
                (capsuleCopy.Axis, capsuleCopy.Center, capsuleCopy.Radius, capsuleCopy.Height) = (capsule.Axis, capsule.Center, capsule.Radius, capsule.Height);
                return capsuleCopy;
            default:
                return null;
        }
    }

    // ---- looks ----

    private void CopyRenderer(MeshRenderer renderer, Transform source, Transform origin)
    {
        if (!IsWanted(renderer)) return;

        var copy = CopyPart(origin, renderer.Transform).SceneObject.Add<MeshRenderer>();
        copy.Mesh = meshProcessor(renderer.Mesh);
        Dress(copy, renderer, source);
        // Only a highlight model on the source itself is asked, not one further down.
        if (source.TryGet(out HighlightModel model) && Array.IndexOf(model.MeshFilters, renderer) >= 0) highlighted.Add(copy);
    }

    private void CopyRenderer(SkinnedMeshRenderer renderer, Transform source, Transform origin)
    {
        if (!IsWanted(renderer)) return;

        var copy = CopyPart(origin, renderer.Transform).SceneObject.Add<SkinnedMeshRenderer>();
        copy.Mesh = meshProcessor(renderer.Mesh);
        // Each bone gets an empty object of its own. When syncing, these follow the original
        // bones, and the copied skin bends with them; otherwise it keeps the pose it had when
        // copied.
        copy.Bones = Array.ConvertAll(renderer.Bones, b => CopyPart(origin, b));
        for (int i = 0; i < renderer.BlendShapeCount; i++) copy.SetBlendShapeWeight(i, renderer.BlendShapeWeight(i));
        Dress(copy, renderer, source);
        if (source.TryGet(out HighlightModel model) && Array.IndexOf(model.SkinnedMeshRenderers, renderer) >= 0) highlightedSkins.Add(copy);
    }

    private bool IsWanted(Renderer renderer)
    {
        // A renderer that is switched off is left out, unless syncing or a detail level may show
        // its copy later, or a ReplicaRenderer asks for it.
        if (!renderer.Enabled && !enableSyncing && !IsDetail(renderer) && !renderer.TryGet<ReplicaRenderer>(out _)) return false;
        if (IsTooSmall(renderer.Bounds, minCopiedRendererSize)) return false;
        if (renderer.SharedMaterial is not { } material) return true; // a plain one

        var settings = QuillfenVRSettings.Instance;
        // Highlights that happen to be showing are no part of the look. The grab highlight is
        // known by its shader, so other materials with that shader count as well; the attach
        // highlight only by the very material.
        bool isHighlight = settings != null && (material.Shader == settings.GrabHighlightMaterial?.Shader || material == settings.AttachHighlightMaterial);
        return !isHighlight && Array.IndexOf(sourceMaterialsToExclude, material) < 0 && Array.IndexOf(sourceShadersToExclude, material.Shader) < 0;
    }

    private void Dress(Renderer copy, Renderer original, Transform source)
    {
        // The replica material fills as many slots as the original has, so that every part of the
        // mesh is still drawn.
        copy.SharedMaterials = replicaMaterial == null ? original.SharedMaterials : Array.ConvertAll(original.SharedMaterials, _ => replicaMaterial);
        copy.Shadows = original.Shadows;
        copy.SortingOrder = original.SortingOrder;
        KeepDetail(original, copy);
        if (copyMaterialPropertyBlocks)
        {
            original.GetPropertyBlock(values);
            copy.SetPropertyBlock(values);
        }
        if (!enableSyncing) return;

        copy.Enabled = original.IsActive;
        rendererSyncPairs.Add(new(original, copy, source));
    }

    /// <summary>
    /// Compares the squared diagonal, which saves a root. With a limit of 0.02 the square is
    /// 0.0004: a cube of 0.01 has 0.0003 and is too small, one of 0.012 has 0.000432 and stays.
    /// </summary>
    private static bool IsTooSmall(Bounds bounds, float smallest) => bounds.Size.LengthSquared < smallest * smallest;

    // ---- afterwards ----

    /// <summary>Follows the sources; to be called once a frame, after they have moved.</summary>
    public void SyncWithOriginal()
    {
        if (!enableSyncing || syncOrigin == null) return;

        float scale = syncOrigin.WorldScale.x;
        foreach (var (original, copy) in transformSyncPairs)
        {
            // The copy of a part that is gone keeps its last pose; if it has a renderer, the loop
            // below hides it.
            if (original == null) continue;

            copy.SetLocalPose(syncOrigin.ToLocalPoint(original.Position), syncOrigin.Rotation.Inverse * original.Rotation);
            // The origin's scale is divided out, since the core applies its own: an original at 2
            // under an origin at 2 gives 1. This takes the origin to be scaled evenly.
            copy.LocalScale = original.WorldScale / scale;
        }
        foreach (var (original, copy, source) in rendererSyncPairs)
            copy.Enabled = original != null && original.IsActive && original.Transform.IsBelow(source); // not what was taken off
    }

    public void Clear()
    {
        SetUp();
        ForgetDetail();
        foreach (var copy in copiedTransforms)
            if (copy != null) DestroyNow(copy.SceneObject); // or their colliders would still count below
        foreach (var support in supports) DestroyNow(support);
        copiedTransforms.Clear();
        supports.Clear();
        transformSyncPairs.Clear();
        rendererSyncPairs.Clear();
        highlighted.Clear();
        highlightedSkins.Clear();
        // New parts are placed through the core, so the shift and scale left by the last Fit would
        // otherwise go into the next copy.
        core.SetToDefaultPosRotScale();
        SetHighlight(ownHighlightMeshes, ownHighlightSkins);
        // Has to come after the copies are destroyed, as it drops those colliders that no longer
        // exist.
        if (physicsItem != null) physicsItem.RemoveMissingColliders(recalculate: true);
    }

    /// <summary>
    /// The arrays take the place of what the model had, so callers pass the replica's own renderers
    /// along with the copies.
    /// </summary>
    private void SetHighlight(MeshRenderer[] meshes, SkinnedMeshRenderer[] skins)
    {
        if (highlightModel == null) return;

        highlightModel.SetMeshFilters(meshes);
        highlightModel.SetSkinnedMeshRenderers(skins);
        highlightModel.Refresh();
    }
}

/// <summary>Has its object's renderer copied by a <see cref="Replica"/> even while that is switched off.</summary>
public class ReplicaRenderer : Component;

/*
 * Moves an item's parts below a new node, GrowthRoot, so that they can be scaled without the item.
 * The constructor also swaps the item's own renderer for a copy below that node and notes the
 * sizes of its solid colliders. Grow resizes those colliders but doesn't scale the node itself.
 * GiveBack reverses it all and destroys the node, so the shape must not be used afterwards.
 */
using QuillfenVR;

/// <summary>Lets an item grow that was never made for it: its parts hang on one node that is scaled. The item itself keeps its size, as all items do.</summary>
/// <remarks>A look on the item's own object gets a stand-in there, and its own colliders are resized.</remarks>
internal sealed class PlantShape
{
    /// <summary>
    /// Sizes as they were at the start. Grow always works from these, so repeated calls don't add
    /// up.
    /// </summary>
    private readonly List<(Collider Collider, Vector3 Center, Vector3 Size)> colliders = [];
    private readonly HighlightModel highlight;
    private readonly MeshRenderer own, standIn;

    public PlantShape(SceneObject item, Transform roots)
    {
        GrowthRoot = new SceneObject("GrowthRoot", item.Transform).Transform;
        // From the last to the first, because each child that moves away shifts those behind it.
        for (int i = item.Transform.ChildCount - 1; i >= 0; i--)
        {
            var child = item.Transform.Child(i);
            // The roots and procedural attach points stay on the item and so don't grow with the
            // node.
            if (child == GrowthRoot || child == roots || child.Get<AttachPoint>() is { IsProcedural: true }) continue;

            // Local poses are kept, so each part sits below the node as it sat below the item.
            child.SetParent(GrowthRoot, keepWorldPose: false);
        }
        // Triggers are left out and keep their size.
        foreach (var collider in item.All<Collider>())
            if (!collider.IsTrigger) colliders.Add((collider, collider.LocalBounds.center, SizeOf(collider)));

        own = item.Get<MeshRenderer>();
        highlight = item.Get<HighlightModel>();
        // Without a visible mesh of its own the item needs no copy; standIn stays null, and
        // GiveBack goes by that.
        if (own is not { Mesh: { } mesh, Enabled: true }) return;

        standIn = new SceneObject("Look", GrowthRoot).Add<MeshRenderer>();
        (standIn.Mesh, standIn.Tint, standIn.SharedMaterials, standIn.Shadows) = (mesh, own.Tint, own.SharedMaterials, own.Shadows);
        // Per-renderer values don't come with the materials and have to be carried over
        // separately.
        var values = new PropertyBlock();
        own.GetPropertyBlock(values);
        standIn.SetPropertyBlock(values);
        // Otherwise the look would be drawn twice, once at the old size.
        own.Enabled = false;
        Highlight(own, standIn);
    }

    public Transform GrowthRoot { get; }

    public void Grow(Vector3 scale)
    {
        // The centre is scaled too: at half size, a box 0.4 high around 0.1 becomes 0.2 high
        // around 0.05.
        foreach (var (collider, center, size) in colliders) Set(collider, Vector3.Scale(center, scale), Vector3.Scale(size, scale));
    }

    public void GiveBack()
    {
        // A scale of one brings back the noted sizes.
        Grow(Vector3.One);
        if (standIn != null)
        {
            // Before the copy is destroyed, so that the highlight doesn't hold on to a renderer
            // that is gone.
            Highlight(standIn, own);
            own.Enabled = true;
            // At once, or the loop below would still find the copy and hang it on the item.
            EngineObject.DestroyNow(standIn.SceneObject);
        }
        // The fluid zone is left below the node and is destroyed with it.
        for (int i = GrowthRoot.ChildCount - 1; i >= 0; i--)
            if (GrowthRoot.Child(i).Name != PlantableItem.FluidZoneName) GrowthRoot.Child(i).SetParent(GrowthRoot.Parent, keepWorldPose: false);
        EngineObject.Destroy(GrowthRoot.SceneObject);
    }

    private void Highlight(MeshRenderer instead, MeshRenderer now)
    {
        if (highlight == null) return;

        // Swaps just the one renderer in the list; the others keep their places.
        highlight.SetMeshFilters(Array.ConvertAll(highlight.MeshFilters, r => r == instead ? now : r));
        highlight.Refresh();
    }

    /// <summary>
    /// Packs the measures into one vector: a sphere has its radius in x, a capsule its radius in x
    /// and height in y. Set must unpack them the same way. Other kinds give zero, and Set leaves
    /// those alone.
    /// </summary>
    private static Vector3 SizeOf(Collider collider) => collider switch
    {
        BoxCollider box => box.Size,
        SphereCollider sphere => new(sphere.Radius, 0f, 0f),
        CapsuleCollider capsule => new(capsule.Radius, capsule.Height, 0f),
        _ => Vector3.Zero,
    };

    private static void Set(Collider collider, Vector3 center, Vector3 size)
    {
        // The collider may have been destroyed since it was noted.
        if (collider == null) return;

        switch (collider)
        {
            case BoxCollider box:
                (box.Center, box.Size) = (center, size);
                break;
            case SphereCollider sphere:
                (sphere.Center, sphere.Radius) = (center, size.x);
                break;
            case CapsuleCollider capsule:
                (capsule.Center, capsule.Radius, capsule.Height) = (center, size.x, size.y);
                break;
        }
    }
}

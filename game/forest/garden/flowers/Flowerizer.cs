using System.Collections;
using QuillfenVR;

/// <summary>Covers whatever stands on it with blossoms and tufts. The same kind of thing always gets the same ones.</summary>
public partial class Flowerizer : Component
{
    [Authored] private AttachPoint itemAttach;
    [Authored] private bool flowerizeOnAttach;

    /// <summary>One kind for each thing.</summary>
    [Authored] private PhysicsItem[] flowerPrefabs = [];
    [Authored] private PhysicsItem lumpPrefab;

    // Chances, 0 to 1: that a blossom is a tuft instead, and that there is one at all.
    [Authored] private float lumpWeight = 0.4f, spawnChance = 0.5f;

    /// <summary>Worn by the thing itself.</summary>
    [Authored] private Material stemMaterial;
    [Authored] private float normalOffset = 0.086f;

    /// <summary>From the top down.</summary>
    [Authored] private FloatRange flowerScaleRange = new(0.4f, 0.6f);
    [Authored] private float lumpScale = 0.5f;

    /// <summary>Degrees that a blossom leans at random, and how far it turns from straight up to the surface's own way.</summary>
    [Authored] private float angleOffset = 3f, meshNormalWeight = 0.3f;

    /// <summary>Metres of the grid, and half of those between two blossoms.</summary>
    [Authored] private float spacePerFlower = 0.03f;

    /// <summary>Tells how large the thing is shown here.</summary>
    [Authored] private AttachItemSizeNormalizer sizeNormalizer;

    /// <summary>What was on it last. Its blossoms fall when the next thing blooms.</summary>
    private BloomingItem blooming;

    protected override void OnEnabled()
    {
        if (flowerizeOnAttach) itemAttach.OnAttached += Point_OnAttached;
    }

    protected override void OnDisabled() => itemAttach.OnAttached -= Point_OnAttached;

    private void Point_OnAttached(AttachPoint point, Attachment attachment)
    {
        if (point.AttachItem.IsBeingRestored) blooming = attachment.ChildItem.Get<BloomingItem>(); // since an earlier day
        else Flowerize();
    }

    public void Flowerize()
    {
        if (itemAttach.FirstAttachedItem is not { } item) return;

        if (!item.TryGet(out ShrubItem _)) item.Add<ShrubItem>();
        Start(FlowerizeAsync());
    }

    private IEnumerator FlowerizeAsync()
    {
        yield return null; // the shrub has its leaves by then

        if (itemAttach.FirstAttachedItem is not { PhysicsItem: { } item }) yield break;

        var draws = new NameDraws(item.WorldItem.Data.ItemName);
        var (parent, scale) = (item.Transform.Parent, item.Transform.LocalScale);
        draws.Take();
        try
        {
            // On nobody's body, its true shape can be hit.
            item.Transform.SetParent(null);
            item.Transform.LocalScale = Vector3.One * TargetScale;
            Cover(item);
        }
        finally
        {
            item.Transform.SetParent(parent);
            item.Transform.LocalScale = scale;
            draws.GiveBack();
        }
    }

    private float TargetScale => sizeNormalizer == null ? 1f : sizeNormalizer.TargetScale;

    private void Cover(PhysicsItem item)
    {
        if (blooming) blooming.Clear();
        blooming = item.Get<BloomingItem>() ?? item.Add<BloomingItem>();
        blooming.Clear();

        var kind = MathUtils.Random(flowerPrefabs);
        blooming.WearStems(stemMaterial);
        item.CalculateBounds(itemAttach.Transform, includeChildren: true, out _, out var bounds);
        var middle = item.Middle;
        var highlight = item.GrabbableItem.HighlightModel;
        foreach (var model in (HighlightModel[])[highlight, .. highlight.Children]) Cover(model, kind, bounds, middle);
    }
}

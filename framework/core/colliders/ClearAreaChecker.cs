namespace QuillfenVR;

/// <summary>Tells whether there is room for an item here.</summary>
public class ClearAreaChecker : Component
{
    private static readonly int BlockingLayers =
        BitmaskBuilder.BuildIncluding(Layers.DEFAULT_INT, Layers.HIGH_PRECISION_INT, Layers.INTERACTABLE_INT);

    [Authored] private Vector3 size = Vector3.One * 0.1f;

    // One is enough to know that something is in the way.
    private readonly Collider[] hits = new Collider[1];

    public Vector3 Size => size;
    public bool IsClear => NumberOfCollidersInArea() == 0;

    /// <summary>0 or 1.</summary>
    public int NumberOfCollidersInArea() => Physics.OverlapBox(Transform.Position, size / 2f, Quaternion.Identity, hits, BlockingLayers);
}

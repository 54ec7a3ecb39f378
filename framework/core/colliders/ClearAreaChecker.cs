using PSC;

namespace QuillfenVR;

/// <summary>Tells whether there is room for an item here.</summary>
public class ClearAreaChecker : Component
{
    public static readonly int BlockingLayers =
        BitmaskBuilder.BuildIncluding(Layers.DEFAULT_INT, Layers.HIGH_PRECISION_INT, Layers.INTERACTABLE_INT);

    /// <summary>Metres at the edges of a play area that don't count.</summary>
    private const float Rim = 0.15f;

    [Authored] private Vector3 size = Vector3.One * 0.1f;

    // One is enough to know that something is in the way.
    private static readonly Collider[] hits = new Collider[1], allHits = new Collider[16];

    public Vector3 Size => size;
    public bool IsClear => NumberOfCollidersInArea() == 0;

    /// <summary>Things may lie there, as long as they are loose: another one goes beside them.</summary>
    public bool HasRoomBesideOthers =>
        !Array.Exists(allHits[..Physics.OverlapBox(Transform.Position, size / 2f, Quaternion.Identity, allHits, BlockingLayers)], static c => c.Body is not { IsKinematic: false });

    /// <summary>Whether a player could reach it from some zone; true while nobody looks at the play areas.</summary>
    public bool IsInBounds => !PlayspaceVisualizer.IsEnabled
        || Array.Exists(PlayspaceVisualizer.ActiveTeleportZones, z => PlayspaceVisualizer.PlayAreaOf(z, Rim).Contains(Transform.Position));

    /// <summary>0 or 1.</summary>
    public int NumberOfCollidersInArea() => Physics.OverlapBox(Transform.Position, size / 2f, Quaternion.Identity, hits, BlockingLayers);
}

/*
 * Leaves a marked copy of a hand in the air at the moment its tracking, its quality or its grip
 * changes. The manager compares both hands with their last known state in each frame and passes a
 * change to Show as a VisualDebugHandType. Show looks up the prefabs for that type, copies each to
 * the wrist and sets a bone prefab at each bone's pose. The copy's own component turns its label
 * and says how long it lasts.
 */
namespace QuillfenVR.HandTracking;

[Flags]
public enum VisualDebugHandType { LostTracking = 1, LostHighQualityTracking = 2, RegainedTracking = 4, RegainedHighQualityTracking = 8, Grabbed = 16, Released = 32, Other = 64 }

/// <summary>What stays in the air for a while where something happened to a bare hand.</summary>
public class HandTrackingVisualDebugHand : Component
{
    [Authored] private bool moveLabelToLookAtPlayer;
    [Authored] private float lifetime = 10f;
    [Authored] private Text label;
    [Authored] private Material boneMaterial;

    public float Lifetime => lifetime;
    public Text Label => label;
    public Material BoneMaterial => boneMaterial;

    protected override void OnFrame()
    {
        // The label's forward axis points away from the camera along the line of sight, and is set
        // anew in each frame as the player moves.
        if (moveLabelToLookAtPlayer && label != null)
            label.Transform.Rotation = Quaternion.LookRotation(label.Transform.Position - Rig.CameraTransform.Position);
    }
}

/// <summary>For developers who stand where it is: what such hands look like, for each thing that can happen.</summary>
public class HandTrackingVisualDebugManager : SingletonBehaviour<HandTrackingVisualDebugManager>
{
    [Authored] private HandTrackingVisualDebugHand[] lostTracking = [], lostHighQualityTracking = [], regainedTracking = [], regainedHighQualityTracking = [];
    [Authored] private HandTrackingVisualDebugHand[] grabbed = [], released = [];
    [Authored] private SceneObject bonePrefab;

    /// <summary>
    /// Shares its index with Rig.Hands, which needs at least two entries. It starts all false, so a
    /// hand that is already tracked when first looked at counts as RegainedTracking.
    /// </summary>
    private readonly (bool IsTracking, bool IsHighQuality, bool Holds)[] before = new (bool, bool, bool)[2];

    public SceneObject BonePrefab => bonePrefab;

    /// <summary>
    /// Matches single values only: Other, or a combination such as Grabbed | Released, gets an
    /// empty array and shows nothing.
    /// </summary>
    public HandTrackingVisualDebugHand[] GetPrefabs(VisualDebugHandType type) => type switch
    {
        VisualDebugHandType.LostTracking => lostTracking,
        VisualDebugHandType.LostHighQualityTracking => lostHighQualityTracking,
        VisualDebugHandType.RegainedTracking => regainedTracking,
        VisualDebugHandType.RegainedHighQualityTracking => regainedHighQualityTracking,
        VisualDebugHandType.Grabbed => grabbed,
        VisualDebugHandType.Released => released,
        _ => [],
    };

    protected override void OnFrame()
    {
        for (int i = 0; i < before.Length; i++)
        {
            // A hand not in use keeps its old entry in before, so a change in the meantime shows
            // once it is used again.
            if (Rig.Hands[i].HandTrackingController is not { IsUsingHand: true } hand) continue;

            var now = (hand.IsTracking, hand.IsHighQualityHandTracking, hand.HandController.InteractionHandController.CurrGrabbedItem != null);
            // A change of tracking hides a change of quality in the same frame, and before is
            // overwritten below, so that one is not shown later either. Grabbing is checked apart
            // and can add a second copy.
            if (before[i].IsTracking != now.Item1) Show(hand, now.Item1 ? VisualDebugHandType.RegainedTracking : VisualDebugHandType.LostTracking);
            else if (before[i].IsHighQuality != now.Item2)
                Show(hand, now.Item2 ? VisualDebugHandType.RegainedHighQualityTracking : VisualDebugHandType.LostHighQualityTracking);
            if (before[i].Holds != now.Item3) Show(hand, now.Item3 ? VisualDebugHandType.Grabbed : VisualDebugHandType.Released);
            before[i] = now;
        }
    }

    private void Show(HandTrackingController hand, VisualDebugHandType type)
    {
        var pose = HandTracking.GetPose(hand.Side, ProcessingStage.Final);
        foreach (var prefab in GetPrefabs(type))
        {
            var shown = prefab.Copy(pose.RootPose.Position, Quaternion.Identity, Transform);
            for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
            {
                var (place, turn) = (pose.GetBonePose(bone, HandCoordinateSpace.World).Position, pose.GetBonePose(bone, HandCoordinateSpace.World).Rotation);
                var part = bonePrefab.Copy(place, turn, shown.Transform);
                // Without a bone material the part keeps the look of its prefab.
                if (shown.BoneMaterial != null && part.TryGet(out MeshRenderer renderer)) renderer.SharedMaterial = shown.BoneMaterial;
            }
            Destroy(shown.SceneObject, shown.Lifetime);
        }
    }
}

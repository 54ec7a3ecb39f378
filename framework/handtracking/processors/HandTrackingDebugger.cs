/*
 * Records one hand frame by frame in a queue of limited length and writes it out as JSON.
 * OnPhysicsStep begins a snapshot with the pose at that step, and UpdateProcessor adds the head,
 * the flags, the grip and the pose of the frame before queueing it. The oldest entry goes when the
 * queue is full. Losing focus saves what is there, and SaveDeviceSnapshots can also be called
 * directly.
 */
using System.Text.Json;
using QuillfenVR.HandTracking.DebugData;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

public enum SnapshotCaptureType { None, Live, Throw }

/// <summary>For who tunes bare hands: remembers how a hand was seen and understood, and writes the
/// last seconds to a file when the game goes to the background.</summary>
public class HandTrackingDebugger : HandTrackingProcessor
{
    /// <summary>
    /// The time this covers depends on the frame rate: at 90 frames a second, 270 samples are 3
    /// seconds.
    /// </summary>
    private const int DefaultSnapshotSamples = 270;
    private const float SecondsBetweenNotes = 3f;

    /// <summary>
    /// The serializer skips fields unless told otherwise, and pose data lives in fields. Getters
    /// without a setter, such as HandPose.IsComplete, are left out.
    /// </summary>
    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, IgnoreReadOnlyProperties = true };

    private readonly Queue<HandSnapshot> snapshots = new(DefaultSnapshotSamples);
    private HandSnapshot snapshot;
    private float nextNote;

    public override int ExecutionOrder => int.MaxValue;

    /// <summary>Another kind begins anew.</summary>
    public SnapshotCaptureType CaptureType
    {
        get;
        set
        {
            // Compares before storing, so setting the same kind again keeps what was recorded.
            if (field != value) snapshots.Clear();
            field = value;
        }
    } = SnapshotCaptureType.Live;

    /// <summary>How many frames it remembers.</summary>
    public int HandSnapshotSamples
    {
        get;
        set
        {
            // Drops the oldest at once: going from a full 270 to 100 removes 170. Zero or less
            // empties the queue, and Math.Max stops a negative limit from calling Dequeue on an
            // empty one, which would throw.
            field = value;
            while (snapshots.Count > Math.Max(value, 0)) snapshots.Dequeue();
        }
    } = DefaultSnapshotSamples;

    public IReadOnlyCollection<HandSnapshot> Snapshots => snapshots;

    protected override void OnPhysicsStep()
    {
        if (CaptureType != SnapshotCaptureType.None) snapshot = new() { fixedUpdateHandPose = Copy(Hands.GetPose(hand.Side, ProcessingStage.Final)) };
    }

    public override void UpdateProcessor()
    {
        // Keeps the log to one note in three seconds, though this runs for each frame.
        if (Time.Now >= nextNote)
        {
            Log.Info($"[HandTrackingDebugger] Attempting Hand Snapshot Creation - Samples: {HandSnapshotSamples}");
            nextNote = Time.Now + SecondsBetweenNotes;
        }
        if (HandSnapshotSamples < 1) return;

        // Makes room first, so the count does not pass the limit: 270 becomes 269, then 270 again.
        if (snapshots.Count >= HandSnapshotSamples) snapshots.Dequeue();
        var (head, pose) = (Rig.CameraTransform, Hands.GetPose(hand.Side, ProcessingStage.Final));
        (snapshot.headPosition, snapshot.headRotation) = (head.Position, head.Rotation);
        (snapshot.position, snapshot.rotation) = (pose.RootPose.Position, pose.RootPose.Rotation);
        (snapshot.isTracking, snapshot.isHighQualityTracking) = (hand.IsTracking, hand.IsHighQualityHandTracking);
        (snapshot.deltaTime, snapshot.grabPercentage) = (Time.Delta, hand.GetGrabPercentage());
        (snapshot.updateHandPose, snapshot.boneSnapshots, snapshot.boneColliderSnapshots) = (Copy(pose), SnapshotHandBones(pose), []);
        snapshots.Enqueue(snapshot);
    }

    /// <summary>
    /// A source refills its HandPose in each frame, so a snapshot that kept the reference would
    /// change after it was taken.
    /// </summary>
    private static HandPose Copy(HandPose pose)
    {
        var copy = new HandPose();
        copy.CopyFrom(pose);
        return copy;
    }

    /// <summary>Each as seen from its parent.</summary>
    public static HandBoneSnapshot[] SnapshotHandBones(HandPose pose)
    {
        // HandPose keeps its local poses in a private array that the serializer does not write, so
        // they are listed here. A null pose or one without bones gives null.
        if (pose?.Bones is not { Length: > 0 } bones) return null;

        var seen = new HandBoneSnapshot[bones.Length];
        for (int i = 0; i < seen.Length; i++)
        {
            var local = pose.GetBonePose((HandBoneId)i, HandCoordinateSpace.ParentJoint);
            seen[i] = new() { id = bones[i].Id, position = local.Position, rotation = local.Rotation };
        }
        return seen;
    }

    protected override void OnFocusChanged(bool hasFocus)
    {
        if (!hasFocus) SaveDeviceSnapshots();
    }

    /// <returns>The file, or null.</returns>
    public string SaveDeviceSnapshots()
    {
        Log.Info($"[HandTrackingDebugger] Saving {snapshots.Count} Device Snapshots...");
        if (snapshots.Count == 0)
        {
            Log.Info("[HandTrackingDebugger] No device snapshots available to save.");
            return null;
        }
        // One file for each side, so the two hands don't overwrite each other; a later save
        // replaces the earlier one. The queue is not emptied, so frames still remembered are
        // written again.
        string path = Path.Combine(Folders.Persistent, $"HandTrackingDebugger_{hand.Side}HandData.json");
        // Expected file trouble, such as a full disk or a denied path, is logged and becomes null;
        // other exceptions go on to the caller.
        try
        {
            File.WriteAllText(path, JsonSerializer.Serialize(new HandSnapshots { snapshots = [.. snapshots] }, Fields));
            Log.Info($"[HandTrackingDebugger] Device snapshots saved to {path}");
            return path;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or ArgumentException)
        {
            Log.Error($"[HandTrackingDebugger] Failed to save device snapshots! Exception: {fault}");
            return null;
        }
    }
}

using System.Text.Json;
using Hands = QuillfenVR.HandTracking.HandTracking;

namespace QuillfenVR.HandTracking;

/// <summary>For who tunes bare hands: remembers how a hand was seen and understood, and writes the last seconds to a file when the game goes to the background.</summary>
public class HandTrackingDebugger : HandTrackingProcessor
{
    /// <summary>One frame of a hand.</summary>
    public struct HandSnapshot
    {
        public Vector3 headPosition, position;
        public Quaternion headRotation, rotation;
        public float deltaTime, grabPercentage;
        public bool isTracking, isHighQualityTracking;
        public SerializableHandPose updateHandPose;
    }

    private const int DefaultSnapshotSamples = 270;

    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, IgnoreReadOnlyProperties = true };

    private readonly Queue<HandSnapshot> snapshots = [];

    [Authored] private int handSnapshotSamples = DefaultSnapshotSamples;

    public override int ExecutionOrder => int.MaxValue;

    public override void UpdateProcessor()
    {
        while (snapshots.Count > 0 && snapshots.Count >= handSnapshotSamples) snapshots.Dequeue();
        if (handSnapshotSamples < 1) return;

        var (head, pose) = (Rig.CameraTransform, Hands.GetPose(hand.Side, ProcessingStage.Final));
        snapshots.Enqueue(new()
        {
            headPosition = head.Position, headRotation = head.Rotation, position = pose.RootPose.Position, rotation = pose.RootPose.Rotation,
            deltaTime = Time.Delta, grabPercentage = hand.GetGrabPercentage(), isTracking = hand.IsTracking, isHighQualityTracking = hand.IsHighQualityHandTracking,
            updateHandPose = new(pose, Rig.Origin),
        });
    }

    protected override void OnFocusChanged(bool hasFocus)
    {
        if (!hasFocus) SaveDeviceSnapshots();
    }

    /// <returns>The file, or null.</returns>
    public string SaveDeviceSnapshots()
    {
        if (snapshots.Count == 0)
        {
            Log.Info("[HandTrackingDebugger] No device snapshots available to save.");
            return null;
        }
        string path = Path.Combine(Folders.Persistent, $"HandTrackingDebugger_{hand.Side}HandData.json");
        try
        {
            File.WriteAllText(path, JsonSerializer.Serialize(new { snapshots }, Fields));
            Log.Info($"[HandTrackingDebugger] Device snapshots saved to {path}");
            return path;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"[HandTrackingDebugger] Failed to save device snapshots! Exception: {fault}");
            return null;
        }
    }
}

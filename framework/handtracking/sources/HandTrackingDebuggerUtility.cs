using System.Text.Json;

namespace QuillfenVR.HandTracking;

/// <summary>Both hands in one frame of a recording.</summary>
public struct HandTrackingFrame
{
    public float fixedDeltaTime, deltaTime;
    public HandPoses leftHandPoses, rightHandPoses;
}

/// <summary>One hand as the physics steps before a frame saw it, and as the frame did.</summary>
public struct HandPoses
{
    public SerializableHandPose fixedUpdateHandPose, updateHandPose;
}

/// <summary>Keeps recordings of hands in files, to play them again and again while one tunes how hands are understood.</summary>
public static class HandTrackingDebuggerUtility
{
    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, IgnoreReadOnlyProperties = true };

    private sealed class HandTrackingFrames
    {
        public HandTrackingFrame[] frames = [];
    }

    /// <returns>How many were saved; -1 for none.</returns>
    public static int SaveHandTrackingFrames(HandTrackingFrame[] frames, string path)
    {
        if (frames is null or { Length: 0 })
        {
            Log.Warning("[HandTrackingDebugger] No hand tracking frames specified to save!");
            return -1;
        }
        try
        {
            File.WriteAllText(path, JsonSerializer.Serialize(new HandTrackingFrames { frames = frames }, Fields));
            return frames.Length;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or NotSupportedException or ArgumentException)
        {
            Log.Error($"[HandTrackingDebugger] Failed to save hand tracking frames! Exception: {fault}");
            return -1;
        }
    }

    /// <returns>The frames in order; null when the file has none.</returns>
    public static Queue<HandTrackingFrame> LoadHandTrackingFrames(string path)
    {
        try
        {
            return JsonSerializer.Deserialize<HandTrackingFrames>(File.ReadAllText(path), Fields) is { frames: { Length: > 0 } frames } ? new(frames) : null;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException or JsonException or ArgumentException)
        {
            Log.Error($"[HandTrackingDebugger] Failed to load hand tracking frames! Exception: {fault}");
            return null;
        }
    }
}

namespace QuillfenVR.HandTracking;

/// <summary>What a tool needs to know that makes a clip of a hand. Nothing records by itself.</summary>
public class HandTrackingAnimationRecorder : Component
{
    [Authored] private AnimationClip outputClip;
    [Authored] private HandTrackingController handTrackingController;
    [Authored] private bool enableRecordShortcuts, recordTeleport;
    [Authored] private float teleportCompletionRecordTime = 0.75f; // seconds

    protected override void OnCreated() => Enabled = enableRecordShortcuts || recordTeleport;

    public void StartRecording() { }
    public void StopRecording() { }
}

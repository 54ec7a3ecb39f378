/*
 * Passes the movement of one transform to a MotionCaptureDataContainer at 90 frames a second and
 * has curves built from it when the recording stops. OnCreated looks up the container, OnStarted
 * may begin by itself, and StopRecording is reached from a caller or from the timer that
 * StartRecording sets.
 */
using Experimental;
using QuillfenVR;

/// <summary>Records a movement, as of a hand that leads a puppet, for the bots to learn.</summary>
public class SimpleMocapRecorder : Component
{
    private const float FramesPerSecond = 90f;

    /// <summary>None takes the one beside this.</summary>
    [Authored] private MotionCaptureDataContainer mocapData;
    [Authored] private Transform mocapRecordTransform;
    [Authored] private bool startRecordingOnAwake, autoStopRecordingAfterTime;
    [Authored] private float autoStopRecordingDelay = 5f;

    public bool IsRecording { get; private set; }
    public bool HasData => mocapData != null && mocapData.HasData;

    public void RefreshDataContainerReference()
    {
        // Only an empty field is filled, so a container set by hand wins and a repeated call
        // changes nothing.
        if (mocapData == null) mocapData = Get<MotionCaptureDataContainer>();
    }

    protected override void OnCreated() => RefreshDataContainerReference();

    protected override void OnStarted()
    {
        if (startRecordingOnAwake) StartRecording();
    }

    public void StartRecording()
    {
        if (IsRecording) return;

        IsRecording = true;
        mocapData.StartRecordingTransform(mocapRecordTransform, FramesPerSecond);
        if (autoStopRecordingAfterTime) TimeManager.Invoke(StopRecording, autoStopRecordingDelay);
    }

    public void StopRecording()
    {
        if (!IsRecording) return;

        // After an early stop the timer is still pending. With a delay of 5 seconds, a stop at 2
        // and a new start at 3, it would cut the second recording off at 5.
        TimeManager.CancelInvoke(StopRecording);
        mocapData.StopRecording();
        mocapData.BuildCurves(tangentMode: 1, fixEulerAngles: true, moveThreshold: 0f, angleThreshold: 0f, addZeroKey: false, zeroKeyLength: 0f);
        IsRecording = false;
    }

    /// <summary>Clips are authored by hand: nothing is written.</summary>
    public void WriteRecordedDataToClip(string path)
    {
        if (!HasData) Log.Error("Can't write data to file if no mocap data has been recorded", this);
    }
}

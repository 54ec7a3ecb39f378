/// <summary>Shows a recording on a renderer, as fast as it was recorded or at another pace, and then what was there before.</summary>
public class RecordedVideoPlayback : Component
{
    [Authored] private Renderer playbackRenderer;
    [Authored] private float playbackSpeed = 1f;
    [Authored] private RecordedVideoCapture RecordedVideoCapture;

    private IReadOnlyList<RecordedVideoCapture.RecordedFrame> recordedFrames;
    /// <summary>
    /// The texture shown before the replay, which StopReplay puts back.
    /// </summary>
    private Texture storedTexture;
    private int currentPlaybackFrame;
    private float timeToNextPlaybackFrame;

    public bool IsPlayingBack { get; private set; }

    protected override void OnDisabled() => StopReplay();

    public void StartReplay()
    {
        // A replay that still runs has to give the old texture back first, or a recorded frame
        // would be stored as the one to restore.
        StopReplay();
        if (playbackRenderer == null || RecordedVideoCapture.NumberOfFramesRecorded == 0) return;

        recordedFrames = RecordedVideoCapture.RecordedFrames;
        storedTexture = playbackRenderer.Material.MainTexture;
        (currentPlaybackFrame, timeToNextPlaybackFrame, IsPlayingBack) = (0, 0f, true);
    }

    public void StopReplay()
    {
        if (!IsPlayingBack) return;

        IsPlayingBack = false;
        if (playbackRenderer) playbackRenderer.Material.MainTexture = storedTexture;
    }

    protected override void OnFrame()
    {
        if (!IsPlayingBack) return;

        // The recording's clock: at a speed of 2 the wait runs out twice as fast.
        timeToNextPlaybackFrame -= Time.Delta * playbackSpeed;
        if (timeToNextPlaybackFrame > 0f) return;

        // Skips those whose time has passed within this frame.
        for (; currentPlaybackFrame < recordedFrames.Count; currentPlaybackFrame++)
        {
            // With frames of 0.02 s and 0.05 s gone by, the sum goes from -0.05 to -0.03, -0.01
            // and 0.01, so the third frame is the one shown.
            timeToNextPlaybackFrame += recordedFrames[currentPlaybackFrame].FrameDeltaTime;
            if (timeToNextPlaybackFrame <= 0f) continue;

            playbackRenderer.Material.MainTexture = recordedFrames[currentPlaybackFrame].Frame;
            // After the last frame the remainder stays as its own showing time. Once that is over,
            // the loop has nothing left and the replay stops.
            if (++currentPlaybackFrame < recordedFrames.Count) timeToNextPlaybackFrame = recordedFrames[currentPlaybackFrame].FrameDeltaTime;
            return;
        }
        StopReplay();
    }
}

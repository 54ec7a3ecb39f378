/// <summary>On a camera that draws into a target: keeps its pictures, one for each frame it draws, until all textures are used.</summary>
public class RecordedVideoCapture : Component
{
    public readonly record struct RecordedFrame(float FrameTime, float FrameDeltaTime, RenderTarget Frame);

    /// <summary>
    /// Sets the longest film together with the camera's rate: 150 pictures at 30 a second last 5
    /// seconds.
    /// </summary>
    [Authored] private int maxFramesToRecord = 150;

    private readonly CommandList copying = new("Record a picture");
    private Queue<RenderTarget> availableRenderTextures;
    private List<RecordedFrame> recordedFrames;
    private Camera recordingCamera;

    public bool IsRecording { get; private set; }
    public IReadOnlyList<RecordedFrame> RecordedFrames => recordedFrames;
    public int NumberOfFramesRecorded => recordedFrames?.Count ?? 0;

    protected override void OnStarted()
    {
        recordedFrames = [];
        recordingCamera = Get<Camera>();
        // Without a camera or a target the queue stays null, and StartRecording then does nothing.
        if (recordingCamera?.Target is not { } target) return;

        // They take memory of the graphics card only once they are drawn into.
        availableRenderTextures = new Queue<RenderTarget>(maxFramesToRecord);
        for (int i = 0; i < maxFramesToRecord; i++) availableRenderTextures.Enqueue(new RenderTarget(target.Width, target.Height, 0, target.Format));
    }

    protected override void OnDestroyed()
    {
        // A texture is either in the list or in the queue, so both have to be emptied to free them
        // all.
        foreach (var frame in recordedFrames ?? []) Destroy(frame.Frame);
        foreach (var texture in availableRenderTextures ?? []) Destroy(texture);
    }

    /// <summary>Forgets the last recording.</summary>
    public void StartRecording()
    {
        if (availableRenderTextures is null) return;

        foreach (var frame in recordedFrames) availableRenderTextures.Enqueue(frame.Frame);
        recordedFrames.Clear();
        IsRecording = true;
    }

    public IReadOnlyList<RecordedFrame> StopRecording()
    {
        IsRecording = false;
        // This is the list itself and no copy; the next StartRecording clears it.
        return recordedFrames;
    }

    protected override void OnAfterDraw(Camera camera)
    {
        // Pictures of other cameras are passed over.
        if (!IsRecording || camera != recordingCamera) return;

        if (!availableRenderTextures.TryDequeue(out var texture))
        {
            IsRecording = false;
            return;
        }
        copying.Clear();
        // The camera draws over its target the next time, so the picture has to be copied now.
        copying.Copy(camera.Target, texture);
        copying.Run();
        bool isFirst = recordedFrames.Count == 0;
        recordedFrames.Add(isFirst ? new RecordedFrame(0f, 0f, texture) : new RecordedFrame(Time.Now, Time.Now - recordedFrames[^1].FrameTime, texture));
    }
}

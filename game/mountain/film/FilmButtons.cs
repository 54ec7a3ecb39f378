/*
 * Ties two buttons to a capture and a playback and switches lamp, screen and camera with them.
 * Record starts the filming, and OnFrame notices when the capture has stopped, for whatever
 * reason, and starts the replay. isFilming remembers that this end is still to be dealt with.
 */
using QuillfenVR;

/// <summary>One button films for some seconds and shows the film, the other one shows it again.</summary>
public class FilmButtons : Component
{
    [Authored] private PushableButton recordButton, playButton;
    [Authored] private RecordedVideoCapture capture;
    [Authored] private RecordedVideoPlayback playback;

    /// <summary>Draws only while it films.</summary>
    [Authored] private ReducedFrameRateCamera eye;
    [Authored] private SceneObject recordingLamp;
    [Authored] private Renderer screen;
    [Authored] private Texture livePicture, idlePicture;

    private bool isFilming;

    protected override void OnEnabled()
    {
        recordButton.OnButtonPushed += Record;
        playButton.OnButtonPushed += Play;
    }

    protected override void OnDisabled()
    {
        recordButton.OnButtonPushed -= Record;
        playButton.OnButtonPushed -= Play;
        capture.StopRecording();
        // Clears isFilming as well, so that no replay starts by itself on the next enabling.
        Show(isLive: false);
    }

    protected override void OnFrame()
    {
        if (!isFilming || capture.IsRecording) return;

        Show(isLive: false);
        playback.StartReplay();
    }

    private void Record(PushableButton button)
    {
        // Stopped first, because StartRecording empties the list of frames and gives their
        // textures out for new pictures.
        playback.StopReplay();
        capture.StartRecording();
        Show(isLive: true);
    }

    /// <summary>Whoever can't wait ends the recording with it.</summary>
    private void Play(PushableButton button)
    {
        // Stopping is enough here, as OnFrame then starts the replay.
        if (isFilming) capture.StopRecording();
        else playback.StartReplay();
    }

    private void Show(bool isLive)
    {
        isFilming = eye.Enabled = isLive;
        recordingLamp.SetActive(isLive);
        screen.Material.MainTexture = isLive ? livePicture : idlePicture;
    }
}

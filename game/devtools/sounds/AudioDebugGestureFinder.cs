using System.Collections;
using QuillfenVR;

/// <summary>Draw a circle in the air with the button held, and the sound tools stand there; another one puts them away.</summary>
public class AudioDebugGestureFinder : Component
{
    private const float Sure = 0.7f;

    // Metres and seconds of the smallest circle and of the largest.
    [Authored] private float minRadius = 0.1f, maxRadius = 0.5f, minDuration = 0.25f, maxDuration = 1f;

    /// <summary>The tool's name: it is loaded with the first circle, not with the game.</summary>
    [Authored] private string toolTemplate;

    private TrackedController hand0, hand1, trackedController;
    private CircularMotionDetector detector;
    private Routine detectorRoutine;
    private SceneObject audioDebugTool;

    /// <summary>None where nothing is known to draw with.</summary>
    private static TrackedController.ControllerButton Button => FenPlatformManager.GetCurrentPlatform() switch
    {
        PlatformType.PSVR or PlatformType.PSVR2 => TrackedController.ControllerButton.AButton,
        PlatformType.SteamVR => TrackedController.ControllerButton.Grip,
        _ => TrackedController.ControllerButton.None,
    };

    protected override void OnEnabled()
    {
        Log.Info("Initializing Gesture Finding");
        (hand0, hand1) = (Rig.Hands[0].TrackedController, Rig.Hands[1].TrackedController);
    }

    protected override void OnDisabled() => StopDetection();

    protected override void OnFrame()
    {
        var button = Button;
        if (button == TrackedController.ControllerButton.None) return;

        if (hand0.GetButtonDown(button)) StartDetection(hand0);
        else if (hand1.GetButtonDown(button)) StartDetection(hand1);
        if (trackedController != null && trackedController.GetButtonUp(button)) StopDetection();
    }

    public void StartDetection(TrackedController controller)
    {
        if (trackedController != null) return;

        trackedController = controller;
        detector = new(minRadius, maxRadius, minDuration, maxDuration);
        detectorRoutine = Start(DetectorCheckASync());
    }

    public void StopDetection()
    {
        trackedController = null;
        Stop(detectorRoutine);
    }

    private IEnumerator DetectorCheckASync()
    {
        while (detector.Confidence < Sure)
        {
            detector.Step(trackedController.Transform.Position);
            yield return null;
        }
        trackedController = null;
        ToggleDebugMixer(detector.DetectedCircle.Center);
    }

    public void ToggleDebugMixer(Vector3 position)
    {
        if (audioDebugTool == null) audioDebugTool = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>(toolTemplate));
        else audioDebugTool.SetActive(!audioDebugTool.ActiveSelf);

        var ahead = Vector3.ProjectOnPlane(Rig.Head.Transform.Forward, Vector3.Up);
        if (audioDebugTool.ActiveSelf) audioDebugTool.Transform.SetPose(position, Quaternion.LookRotation(ahead, Vector3.Up));
    }
}

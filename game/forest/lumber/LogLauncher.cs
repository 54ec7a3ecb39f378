using System.Collections;
using QuillfenVR;

/// <summary>Throws a log into the air, and slows the world down so that hands can chop it.</summary>
public class LogLauncher : Component
{
    private const float EyesAbove = 0.95f; // metres

    [Authored] private ChoppableLog logPrefab;
    [Authored] private PushableButton launchButton;
    [Authored] private Transform logSpawnLocation;

    // Pushes, upwards and about the log's middle.
    [Authored] private float launchForce = 10f, launchTorque = 10f;

    // Real seconds, before it and of it.
    [Authored] private float slowmoTimescale = 0.25f, waitBeforeSlowmo = 0.25f, slowmoDuration = 4f;

    /// <summary>Flies the log along a clip instead.</summary>
    [Authored] private bool useAnimation;
    [Authored] private ClipPlayer anim;

    private LensRequest<float> slowmoRequest;
    private ChoppableLog logToChop;

    protected override void OnCreated() => slowmoRequest = new(this, slowmoTimescale);
    protected override void OnEnabled() => launchButton.OnButtonPushed += Button_OnButtonPushed;
    protected override void OnDisabled() => launchButton.OnButtonPushed -= Button_OnButtonPushed;

    private void Button_OnButtonPushed(PushableButton button)
    {
        if (logToChop == null) Start(FlyAsync());
    }

    private IEnumerator FlyAsync()
    {
        logToChop = SpawnUtils.SpawnFromTemplate(logPrefab, logSpawnLocation.Position, logSpawnLocation.Rotation, logSpawnLocation);
        DesktopPlayer.Show(logSpawnLocation.Position + (Vector3.Up * EyesAbove)); // who has pressed the button looks down at it
        var slowDown = QuillfenVRStorage.Instance.TimeScaleLens;
        try
        {
            if (useAnimation)
            {
                (logToChop.Rigidbody.IsKinematic, logToChop.Rigidbody.UseGravity) = (true, false);
                anim.Play();
                yield return Wait.Seconds(anim.Clip.Length);
            }
            else
            {
                logToChop.Rigidbody.AddForce(new Vector3(0f, launchForce, 0f), ForceKind.Impulse);
                logToChop.Rigidbody.AddTorque(new Vector3(0f, 0f, launchTorque), ForceKind.Impulse);
                yield return Wait.RealSeconds(waitBeforeSlowmo);

                slowDown.AddRequest(slowmoRequest);
                yield return Wait.RealSeconds(slowmoDuration);
            }
            if (logToChop && logToChop.NumberOfChops > 0) DesktopPlayer.Show(logSpawnLocation.Position); // what was made of it falls down there
        }
        finally
        {
            // Also when the guest leaves in the middle: the world is fast again, and no log hangs in the air.
            slowDown.RemoveRequest(slowmoRequest);
            if (logToChop) logToChop.Evaluate();
            logToChop = null;
        }
    }
}

using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

namespace QuillfenVR;

/// <summary>Who asks for a fade.</summary>
public enum FadeContext { Script, Brain, Teleport, LoadGameWhenReady, MultiSceneLoad }

/// <summary>Any number will do; a higher one replaces a lower one.</summary>
public enum FadePriority { Low = -1, Medium = 1, High = 2, OverrideAll = 1000, OverrideAllNoWarnings = 9001 }

/// <summary>Darkens the player's view and reveals it again. One fade runs at a time: a new one replaces it, or is refused when less important.</summary>
public class ScreenFader : Component
{
    public const float FRAME_TIME_THRESHOLD_TO_USE_FOR_FADE = 0.05f;
    public const int MAX_LONG_FRAMES_TO_SKIP = 6;

    [Authored] private float defaultFadeInTime = 1.5f, defaultFadeOutTime = 1f;
    [Authored] private Color backgroundColor = Color.Black;
    [Authored] private ScreenFadeVisualController screenFadeVisualController;

    private readonly Fade fadeIn = new("In"), fadeOut = new("Out");
    private FadeRequest fadeRequest;
    private Routine latestFade;
    private bool hasAddedRequest, hmdCameraTurnedOff;
    private float currentAlpha;

    public event Action OnFadeInBegin;
    public event Action OnFadeInComplete;
    public event Action OnFadeOutComplete;

    public float DefaultFadeInTime => defaultFadeInTime;
    public float DefaultFadeOutTime => defaultFadeOutTime;
    public Color BackgroundColor => backgroundColor;
    public ScreenFadeVisualController ScreenFadeVisualController => screenFadeVisualController;

    /// <summary>0 is clear, 1 is covered.</summary>
    public float CurrentAlpha
    {
        get => currentAlpha;
        set
        {
            currentAlpha = value;
            bool isCovering = value > 0f;
            if (isCovering) fadeRequest.SetAlpha(value);
            if (isCovering == hasAddedRequest) return;

            hasAddedRequest = isCovering;
            if (isCovering) screenFadeVisualController.AddFadeRequest(fadeRequest);
            else
            {
                screenFadeVisualController.RemoveFadeRequest(fadeRequest);
                fadeRequest.SetAlpha(value);
            }
        }
    }

    protected override void OnCreated()
    {
        fadeRequest = new FadeRequest(backgroundColor, 0f, this);
        // The player sees nothing until there is something to see. Where nobody watches, every picture counts.
        if (WorldDrawing.Current is { Device.IsHidden: false }) CurrentAlpha = 1f;
    }

    public bool IsFading() => fadeIn.IsRunning || fadeOut.IsRunning;

    public void FadeIn(bool compositor = false) => FadeIn(defaultFadeInTime, compositor);
    public void FadeOut(bool compositor = false) => FadeOut(defaultFadeOutTime, compositor);

    /// <summary>Reveals the view. Null when a more important fade is under way.</summary>
    public virtual Routine FadeIn(
        float fadeTime, bool isSceneLoad = false, FadeContext context = FadeContext.Script, FadePriority priority = FadePriority.Low, bool fadeAudio = false)
    {
        if (isSceneLoad) SetFadeInComplete(false);
        if (!fadeIn.Claim(context, priority, fadeOut)) return null;

        if (hmdCameraTurnedOff) TurnHmdCameraOn();
        latestFade = fadeIn.Routine = Start(FadeInRoutine(fadeTime, isSceneLoad));
        if (fadeAudio) AudioManager.Instance.FadeInMasterVolume(fadeTime);
        return latestFade;
    }

    /// <summary>Covers the view. Null when a more important fade is under way.</summary>
    public virtual Routine FadeOut(
        float fadeTime, bool isSceneLoad = false, FadeContext context = FadeContext.Script, FadePriority priority = FadePriority.Low, bool fadeAudio = false,
        bool turnOffHmdCamera = false)
    {
        if (!fadeOut.Claim(context, priority, fadeIn)) return null;

        // These headsets show an old picture, or their own, as soon as the game draws none.
        bool needsPictures = FenPlatformManager.CurrentPlatform is PlatformType.PSVR or PlatformType.PSVR2 or PlatformType.Pico or PlatformType.Apple
            || FenPlatformManager.CurrentHardware is HardwareType.Quest or HardwareType.Moohan;
        latestFade = fadeOut.Routine = Start(FadeOutRoutine(fadeTime, isSceneLoad, turnOffHmdCamera && !needsPictures));
        if (fadeAudio) AudioManager.Instance.FadeOutMasterVolume(fadeTime);
        return latestFade;
    }

    /// <summary>Gives back the view that one's own fade out has covered, for a <c>finally</c>.
    /// Whoever has asked for a fade since then decides instead.</summary>
    public void Uncover(Routine ownFadeOut, float fadeTime, FadeContext context = FadeContext.Script, bool fadeAudio = false)
    {
        if (ownFadeOut is null || ownFadeOut != latestFade || !SceneObject.ActiveInHierarchy) return;

        Stop(ownFadeOut);
        FadeIn(fadeTime, isSceneLoad: false, context, FadePriority.Low, fadeAudio);
    }

    /// <summary>For those who wait for a clear view that nobody will fade in.</summary>
    public void ForceFadeInCompleteEvent() => OnFadeInComplete.Raise();

    protected virtual IEnumerator FadeInRoutine(float fadeTime, bool isSceneLoad = false)
    {
        OnFadeInBegin.Raise();
        yield return FadeOverlayRoutine(fadeTime, 0f);

        fadeIn.Routine = null;
        if (isSceneLoad) SetFadeInComplete(true);
        OnFadeInComplete.Raise();
    }

    protected virtual IEnumerator FadeOutRoutine(float fadeTime, bool isSceneLoad = false, bool turnOffHmdCamera = false)
    {
        yield return FadeOverlayRoutine(fadeTime, 1f);

        fadeOut.Routine = null;
        FireFadeOutComplete(turnOffHmdCamera);
    }

    /// <summary>In game time. What is revealed should be seen moving, so the first long frames of a new place don't count.</summary>
    private IEnumerator FadeOverlayRoutine(float fadeTime, float destinationAlpha)
    {
        float sourceAlpha = CurrentAlpha, time = 0f;
        int framesSkipped = 0;
        while (time < fadeTime && CurrentAlpha != destinationAlpha)
        {
            bool isSkipped = destinationAlpha == 0f && Time.Delta > FRAME_TIME_THRESHOLD_TO_USE_FOR_FADE && framesSkipped <= MAX_LONG_FRAMES_TO_SKIP;
            if (!isSkipped)
            {
                time += Time.Delta;
                CurrentAlpha = Maths.Lerp(sourceAlpha, destinationAlpha, time / fadeTime);
            }
            else if (++framesSkipped > MAX_LONG_FRAMES_TO_SKIP)
            {
                Log.Warning($"More than {MAX_LONG_FRAMES_TO_SKIP} frames that were above the deltaTime threshold occurred during a fade in. "
                    + "The screenFader would normally wait for these to finish, but it is taking too long, so it will continue the fade anyway.");
            }
            yield return null;
        }
        CurrentAlpha = destinationAlpha;
    }

    /// <summary>Brains may wait until a new place is seen.</summary>
    private static void SetFadeInComplete(bool isComplete)
    {
        BrainManager.Instance?.GlobalVariableListStatus.SetVariable("FadeInComplete", isComplete);
    }

    protected virtual void FireFadeOutComplete(bool turnOffHmdCamera)
    {
        if (turnOffHmdCamera) TurnHmdCameraOff();
        OnFadeOutComplete.Raise();
    }

    protected virtual void TurnHmdCameraOn() => SetHmdCamera(true);
    protected virtual void TurnHmdCameraOff() => SetHmdCamera(false);

    private void SetHmdCamera(bool isOn)
    {
        Rig.HMDCamera.Enabled = isOn;
        hmdCameraTurnedOff = !isOn;
    }

    /// <summary>One of the two directions: who asked last, how important it was, and the fade under way.</summary>
    private sealed class Fade(string name)
    {
        private FadeContext context;
        private FadePriority priority;

        public Routine Routine { get; set; }
        public bool IsRunning => Routine is { IsRunning: true };

        /// <summary>Ends a fade under way, of either direction, for a new one. False when that one is less important.</summary>
        public bool Claim(FadeContext newContext, FadePriority newPriority, Fade opposite)
        {
            var running = IsRunning ? this : opposite.IsRunning ? opposite : null;
            if (running is not null)
            {
                if (newPriority != FadePriority.OverrideAllNoWarnings && running.priority != FadePriority.OverrideAllNoWarnings)
                {
                    string what = running == this ? "one" : $"a fade {opposite.Lower}";
                    Log.Warning($"Tried to start a fade {Lower} while {what} was in progress. "
                        + $"Context: <color=green>{running.context}</color>, Interrupted by: <color=green>{newContext}</color>");
                }
                if (newPriority < running.priority)
                {
                    Log.Info(running == this
                        ? $"Previous Fade {name} ({context}) was higher priority ({priority}), cancelling this Fade {name} ({newContext}, {newPriority})"
                        : $"Currently Running Fade {running.Name} ({running.context}) is higher priority ({running.priority}) than this Fade {name}. "
                            + $"Stopping this Fade {name} ({newContext}, {newPriority})");
                    return false;
                }
                Log.Info(running == this
                    ? $"New Fade {name} {newContext} has higher priority {newPriority} than currently running Fade {name} {context}, {priority}. "
                        + $"Cancelling previous Fade {name} and starting new one."
                    : $"New Fade {name} {newContext} has higher priority {newPriority} than currently running Fade {running.Name} {running.context},{running.priority}. "
                        + $"Stopping Fade {running.Name} and starting Fade {name}");
                running.Routine.Stop();
                running.Routine = null;
            }
            (context, priority) = (newContext, newPriority);
            return true;
        }

        private string Name => name;
        private string Lower => name.ToLowerInvariant();
    }
}

/// <summary>For rigs whose view is never covered: whoever waits for a fade goes on a frame later.</summary>
public class ScreenFader_JustDont : ScreenFader
{
    public override Routine FadeIn(float fadeTime, bool isSceneLoad, FadeContext context, FadePriority priority, bool fadeAudio) => Start(WaitAFrame());

    public override Routine FadeOut(float fadeTime, bool isSceneLoad, FadeContext context, FadePriority priority, bool fadeAudio, bool turnOffHmdCamera) =>
        Start(WaitAFrame());

    private static IEnumerator WaitAFrame()
    {
        yield return null;
    }
}

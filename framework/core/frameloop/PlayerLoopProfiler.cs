using System.Diagnostics;

namespace QuillfenVR;

/// <summary>Shows how long a frame takes from its late calls to the cameras, and can make frames longer than they are.</summary>
/// <remarks>The left mouse button switches the wait on and off; the right one shortens it, the space bar lengthens it.</remarks>
public class PlayerLoopProfiler : Component
{
    private const float WaitStepMilliseconds = 0.5f;

    [Authored] private bool _performWait = true;

    /// <summary>Milliseconds.</summary>
    [Authored] private float _waitAmount = 1f;
    [Authored] private Text _timeDisplay;

    private readonly Stopwatch _profileStopwatch = new(), _waitStopwatch = new();
    private CustomPlayerLoopSystem _profilerStartLoopSystem, _profilerEndLoopSystem, _sleepLoopSystem;
    private bool isWaiting;

    protected override void OnEnabled()
    {
        isWaiting = _performWait; // also after the click on a switch that ended it
        _profilerStartLoopSystem = CustomPlayerLoop.Install(FramePart.LateCalls, InstallLocation.After);
        _profilerStartLoopSystem.AddAction(_profileStopwatch.Restart);
        _profilerEndLoopSystem = CustomPlayerLoop.Install(FramePart.Drawing, InstallLocation.Before);
        _profilerEndLoopSystem.AddAction(UpdateTimeDisplay);
        _sleepLoopSystem = CustomPlayerLoop.Install(FramePart.Drawing, InstallLocation.After);
        _sleepLoopSystem.AddAction(PerformWait);
    }

    protected override void OnStarted() => _timeDisplay.Value = "0.0 ms";

    protected override void OnFrame()
    {
        if (Input.Mouse[MouseControl.Left].WentDown)
        {
            isWaiting = !isWaiting;
            Log.Info($"Toggled player loop wait {(isWaiting ? "on" : "off")}...", this);
        }
        if (Input.Mouse[MouseControl.Right].WentDown) _waitAmount = MathF.Max(0f, _waitAmount - WaitStepMilliseconds);
        if (Input.Keys[Key.Space].WentDown) _waitAmount += WaitStepMilliseconds;
    }

    protected override void OnDisabled()
    {
        CustomPlayerLoop.Uninstall(_profilerStartLoopSystem);
        CustomPlayerLoop.Uninstall(_profilerEndLoopSystem);
        CustomPlayerLoop.Uninstall(_sleepLoopSystem);
    }

    private void UpdateTimeDisplay()
    {
        _profileStopwatch.Stop();
        _timeDisplay.Value = $"{_profileStopwatch.Elapsed.TotalMilliseconds:0.0000} ms | {(isWaiting ? _waitAmount : 0f):0.00}";
    }

    /// <summary>Two frames of every three wait, so that both kinds can be compared.</summary>
    private void PerformWait()
    {
        if (!isWaiting || Time.FrameCount % 3 == 2) return;

        _waitStopwatch.Restart();
        while (_waitStopwatch.Elapsed.TotalMilliseconds < _waitAmount) Thread.SpinWait(10);
    }
}

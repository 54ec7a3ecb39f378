using QuillfenVR;

/// <summary>Between joysticks and games: adds up what the sticks say, and lets them tremble.</summary>
public class GameConsoleManager : SingletonBehaviour<GameConsoleManager>
{
    private readonly List<JoyStickController> registeredJoysticks = [];
    private Vector2 thisFrameInput;
    private int lastFrameInputCalculated = -1;

    /// <summary>With whether the console that was switched last is on.</summary>
    public event Action<bool> OnConsolePowerStateChanged = delegate { };

    public bool LastConsolePowerState { get; private set; }

    /// <summary>Where a game is to be seen; null while none is.</summary>
    public Transform Screen { get; private set; }

    public void RegisterJoystick(JoyStickController stick)
    {
        if (!registeredJoysticks.Contains(stick)) registeredJoysticks.Add(stick);
    }

    public void UnregisterJoystick(JoyStickController stick) => registeredJoysticks.Remove(stick);

    /// <summary>Where all sticks together point: x to the right, y forward, never longer than 1.</summary>
    public Vector2 GetJoystickInputVector()
    {
        if (lastFrameInputCalculated >= Time.FrameCount) return thisFrameInput;

        lastFrameInputCalculated = Time.FrameCount;
        thisFrameInput = default;
        foreach (var stick in registeredJoysticks) thisFrameInput += stick.InputVector;
        if (thisFrameInput.Length > 1f) thisFrameInput = thisFrameInput.Normalized;
        return thisFrameInput;
    }

    /// <summary>Felt by every hand that holds a joystick.</summary>
    public void PlayHaptic(float pulseRateMicroSec, float length)
    {
        foreach (var stick in registeredJoysticks) stick.PlayHaptic(pulseRateMicroSec, length);
    }

    /// <summary>Devices say so when a game appears on their screen, or goes.</summary>
    public void ShowsGame(Transform screen, bool shows)
    {
        if (shows) Screen = screen;
        else if (Screen == screen) Screen = null;
    }

    /// <summary>Consoles say so when they are switched.</summary>
    public void PowerStateChangedEvent(bool isOn)
    {
        LastConsolePowerState = isOn;
        OnConsolePowerStateChanged(isOn);
    }
}

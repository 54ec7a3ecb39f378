using System.Diagnostics;

namespace Tidewick.Engine;

/// <summary>Everything that lives at one time: scenes, clock, routines, physics. One frame of it is one <see cref="Step"/>.</summary>
/// <remarks>Runs without window or sound device; drawing and devices join through the frame's places below.</remarks>
public sealed class World : IDisposable
{
    private readonly List<(EngineObject Target, double At)> later = [];
    private List<Action> nextFrame = [], thisFrame = [];
    private TimeSpan lived; // how long the last frame took, but for drawing

    /// <summary>The world that game code talks to.</summary>
    public static World Current { get; private set; } = new();

    public World()
    {
        var before = Current;
        Current = this;
        before?.OnSucceeded?.Invoke();
        Scenes = new SceneList();
        Physics = new PhysicsWorld();
        Sound = new SoundWorld(this);
    }

    public Clock Clock { get; } = new();
    public SceneList Scenes { get; }
    public PhysicsWorld Physics { get; }
    public PhysicsWorld2D Physics2D { get; } = new();
    public Devices Devices { get; } = new();
    public SoundWorld Sound { get; }
    internal CallLists Calls { get; } = new();
    internal Stage Stage { get; } = new();
    internal RoutineList Routines { get; } = new();
    internal TweenList Tweens { get; } = new();
    internal List<EngineObject> Doomed { get; } = [];

    /// <summary>Game code talks to another world from now on, and never again to this one.</summary>
    internal event Action? OnSucceeded;

    // ---- places in the frame that take callbacks, in their order ----

    /// <summary>Before anything else: devices report what happened since the last frame.</summary>
    public event Action? OnInput;

    /// <summary>Head, hands, keys and mouse are known; physics comes next.</summary>
    public event Action? OnDevicesRead;
    public event Action? OnBeforeLateCalls;
    public event Action? OnAfterLateCalls;
    public event Action? OnBeforeDrawing;

    /// <summary>Cameras draw.</summary>
    public event Action? OnDraw;
    public event Action? OnAfterDrawing;

    /// <summary>Runs one frame that lasted so many real seconds. What fails in it is logged, and the rest goes on.</summary>
    /// <param name="framesLeft">Until the next picture, with this one: only the last of them is drawn.</param>
    public void Step(float realSeconds, int framesLeft = 1)
    {
        long begun = Stopwatch.GetTimestamp();
        Clock.BeginFrame(realSeconds, framesLeft);
        OnInput.Raise();
        Guard.Run(Devices, Clock, static (devices, clock) => devices.BeginFrame(clock.RealDelta, clock.FramesLeft));
        OnDevicesRead.Raise();
        AnswerRequests();
        RunPhysics();
        Calls.Start();
        Calls.Frame();
        Tweens.Run(Clock);
        Routines.Run(Moment.Frame);
        Calls.Animate();
        OnBeforeLateCalls.Raise();
        Calls.LateFrame();
        OnAfterLateCalls.Raise();
        DestroyDoomed();
        lived = Stopwatch.GetElapsedTime(begun);
        OnBeforeDrawing.Raise();
        OnDraw.Raise();
        OnAfterDrawing.Raise();
        Routines.Run(Moment.EndOfFrame);
        DestroyDoomed();
    }

    /// <summary>Runs the time since the last picture in frames that are about as long as a physics step, and draws the last one:
    /// a slow display shows the same game, in which a hand comes nearer in small steps and a click lasts some frames.</summary>
    /// <param name="patience">Real seconds that the undrawn ones may take, as far as the last frame tells. A slower machine gets fewer and longer ones.</param>
    public void StepToPicture(float realSeconds, float patience = float.PositiveInfinity)
    {
        int frames = Clock.FramesIn(realSeconds);
        while (frames > 1 && (frames - 1) * lived.TotalSeconds > patience) frames--;
        int left = frames;
        do Step(realSeconds / frames, left);
        while (--left > 0 && !IsQuitting);
    }

    /// <summary>A place is being switched on, step by step.</summary>
    public bool IsAwakening => Calls.Holds > 0;

    /// <summary>The game's last frame is this one.</summary>
    public bool IsQuitting { get; private set; }

    /// <summary>Ends the program after this frame, and tells the game while everything still stands.</summary>
    public void Quit()
    {
        if (IsQuitting) return;

        IsQuitting = true;
        // A game is saved with what they give back, and without what they have used up.
        Routines.StopAll();
        DestroyDoomed();
        Calls.Tell(static c => c.OnQuitting());
        Settings.Flush();
    }

    public void TellFocus(bool hasFocus) => Calls.Tell(hasFocus, static (c, value) => c.OnFocusChanged(value));
    public void TellPause(bool isPaused)
    {
        Sound.IsPaused = isPaused;
        Calls.Tell(isPaused, static (c, value) => c.OnPauseChanged(value));
    }

    /// <summary>Destroys all that lives here.</summary>
    public void Dispose()
    {
        Quit();
        Routines.Forget();
        Scenes.DestroyAll();
        DestroyDoomed();
        Physics.Dispose();
    }

    /// <summary>Calls back once, at the beginning of the next frame.</summary>
    internal void OnNextFrame(Action call) => nextFrame.Add(call);

    private void AnswerRequests()
    {
        if (nextFrame.Count == 0) return;

        (thisFrame, nextFrame) = (nextFrame, thisFrame);
        foreach (var call in thisFrame) Guard.Run(call);
        thisFrame.Clear();
    }

    internal void DestroyLater(EngineObject target, float seconds) => later.Add((target, Clock.FrameNow + seconds));

    private void RunPhysics()
    {
        int steps = Clock.StepsDue();
        Guard.Run(Physics, static p => p.DropDeparting());
        Guard.Run(Physics, static p => p.Unblend());
        for (int i = 0; i < steps; i++)
        {
            Clock.EnterStep();
            Calls.PhysicsStep();
            Guard.Run(Physics, Clock.StepLength, static (p, seconds) => p.Step(seconds));
            Guard.Run(Physics2D, Clock.StepLength, static (p, seconds) => p.Step(seconds));
            Routines.Run(Moment.PhysicsStep);
            Clock.LeaveStep();
        }
        if (steps > 0) Guard.Run(Physics, Clock.StepShare, static (p, share) => p.Blend(share));
        else Guard.Run(Physics, static p => p.Settle());

        // A paused game still answers those who wait for a step, or a scene change would never end.
        if (Clock.Scale == 0) Routines.Run(Moment.PhysicsStep);
    }

    private void DestroyDoomed()
    {
        for (int i = later.Count - 1; i >= 0; i--)
        {
            if (later[i].At > Clock.FrameNow) continue;

            EngineObject.Destroy(later[i].Target);
            later.RemoveAt(i);
        }
        // Destroying may doom more: the list can grow while it is worked off.
        for (int i = 0; i < Doomed.Count; i++) Guard.Run(Doomed[i], static d => d.TearDown());
        Doomed.Clear();
    }
}

namespace Tidewick.Engine;

/// <summary>The world's time. Game code reads it through <see cref="Time"/>.</summary>
public sealed class Clock
{
    private const int MostFramesToPicture = 4;
    private const float LeastRate = 80f;
    private const float LongestInSteps = 1f / 30f; // real seconds: what a frame lasts beyond, the physics leaves out

    private double now, realNow, physicsNow, owed;
    private float delta, realDelta;
    private int evenFrames = 10; // since the last one that took two steps

    /// <summary>How fast the game runs: 1 is life, 0 stands still.</summary>
    public float Scale { get; set; } = 1f;

    /// <summary>Seconds of one physics step.</summary>
    public float StepLength { get; set; } = Time.UsualStep;

    /// <summary>The longest frame that game time follows; a longer one only costs real time.</summary>
    public float LongestFrame { get; set; } = 0.1f;

    public int FrameCount { get; private set; }

    /// <summary>Rises by one with each picture that the player gets; the frames on the way to it share its number.</summary>
    public int PictureCount { get; private set; }

    /// <summary>How many frames remain until the next picture, with this one. Only the last of them is drawn.</summary>
    public int FramesLeft { get; private set; } = 1;

    /// <summary>Real seconds that have passed since the last picture, with this frame.</summary>
    public float SincePicture { get; private set; }

    public bool IsInPhysicsStep { get; private set; }

    /// <summary>Inside a physics step: how many of this frame's remain, with this one.</summary>
    public int StepsLeft { get; private set; }

    public double Now => IsInPhysicsStep ? physicsNow : now;
    public float Delta => IsInPhysicsStep ? StepLength : delta;
    public double RealNow => realNow;

    /// <summary>Game time of the frame, also inside a physics step: what lasts longer than a step is measured with this.</summary>
    internal double FrameNow => now;
    public float RealDelta => realDelta;

    internal void BeginFrame(float realSeconds, int framesLeft)
    {
        FrameCount++;
        if (FramesLeft == 1) (PictureCount, SincePicture) = (PictureCount + 1, 0f);
        FramesLeft = framesLeft;
        SincePicture += realSeconds;
        realDelta = realSeconds;
        realNow += realSeconds;
        delta = MathF.Min(realSeconds, LongestFrame) * Scale;
        now += delta;
    }

    /// <summary>Makes steps that fill a display's pictures evenly. A slow one gets several in each: the game is made for no fewer than <see cref="LeastRate"/> a second.</summary>
    public void FitTo(float picturesPerSecond) => StepLength = 1f / (picturesPerSecond * MathF.Ceiling(LeastRate / picturesPerSecond));

    /// <summary>How many frames the game lives through in so much real time. A hitch is one; but where each picture takes long, that is no hitch.</summary>
    internal int FramesIn(float realSeconds) =>
        realSeconds > LongestFrame && SincePicture <= LongestFrame ? 1 : Math.Clamp(StepsIn(realSeconds), 1, MostFramesToPicture);

    private int StepsIn(float realSeconds) => (int)MathF.Round(realSeconds * Scale / StepLength);

    /// <summary>How many physics steps this frame needs: one in an ordinary frame, never none while time runs.</summary>
    internal int StepsDue()
    {
        if (delta <= 0) return 0;

        owed += delta;
        // A frame as long as a step, give or take the display's jitter, gets exactly one.
        int steps = Math.Clamp((int)Math.Round(owed / StepLength), 1, Math.Max(StepsIn(LongestInSteps), 2));
        owed = Math.Clamp(owed - (steps * StepLength), -StepLength, StepLength);
        // The last step ends where game time is, but for what is owed. Time that was dropped is left out here too.
        physicsNow = now - owed - (steps * StepLength);
        evenFrames = steps == 1 ? evenFrames + 1 : 0;
        return StepsLeft = steps;
    }

    /// <summary>How far the frame shows the newest step: all of it, unless frames and steps are of different length.</summary>
    internal float StepShare => evenFrames > 10 ? 1f : Math.Clamp(0.5f + (float)(owed / StepLength), 0f, 1f);

    internal void EnterStep()
    {
        IsInPhysicsStep = true;
        physicsNow += StepLength;
    }

    internal void LeaveStep()
    {
        IsInPhysicsStep = false;
        StepsLeft--;
    }
}

/// <summary>Time as game code reads it; inside a physics step, that of the physics.</summary>
public static class Time
{
    /// <summary>Seconds of the step that strengths are made for. A push that is given once takes these, or it would depend on the player's display.</summary>
    public const float UsualStep = 1f / 90f;

    /// <summary>How many frames like this one last as long as so many usual steps, and one at least: for who looks back at what a hand has just done.</summary>
    public static int FramesIn(int usualSteps) => Math.Max(1, (int)MathF.Round(usualSteps * UsualStep / RealDelta)); // hands are as fast as ever in slow motion

    /// <summary>Game seconds that the current frame (or physics step) covers.</summary>
    public static float Delta => World.Current.Clock.Delta;

    /// <summary>Game seconds since the start.</summary>
    public static float Now => (float)World.Current.Clock.Now;

    public static float RealDelta => World.Current.Clock.RealDelta;
    public static float RealNow => (float)World.Current.Clock.RealNow;

    public static float Scale
    {
        get => World.Current.Clock.Scale;
        set => World.Current.Clock.Scale = value;
    }

    public static float StepLength
    {
        get => World.Current.Clock.StepLength;
        set => World.Current.Clock.StepLength = value;
    }

    /// <summary>Inside a physics step: how many of this frame's remain, with this one.</summary>
    public static int StepsLeft => World.Current.Clock.StepsLeft;

    /// <summary>Rises by one each frame; all physics steps of a frame read the same.</summary>
    public static int FrameCount => World.Current.Clock.FrameCount;

    /// <summary>Rises by one with each picture that the player gets: for what is only to be looked at. A slow display shows one in several frames.</summary>
    public static int PictureCount => World.Current.Clock.PictureCount;

    /// <summary>How many frames remain until the next picture, with this one.</summary>
    public static int FramesLeft => World.Current.Clock.FramesLeft;

    /// <summary>Real seconds that have passed since the last picture, with this frame.</summary>
    public static float SincePicture => World.Current.Clock.SincePicture;
}

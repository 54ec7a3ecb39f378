namespace Experimental;

/// <summary>Records how an object moves under its parent, and moves others the same way.</summary>
/// <remarks>It goes by real time, so that nothing is lost while the game stands still.</remarks>
public class MotionCaptureDataContainer : Component
{
    private const float SampledPerSecond = 60f;

    private readonly List<MotionCaptureKeyframe> mocapFrames = [];
    private Transform recordTransform;
    private float recordingTimePerFrame, timeOfLastFrame, recordingStartTime, recordedAmountOfTime;

    /// <summary>Position x, y and z, and the turns about them in degrees.</summary>
    public Curve[] Curves { get; private set; } = [];

    /// <summary>Seconds that the curves take.</summary>
    public float TotalLength { get; private set; }

    /// <summary>The curves as numbers that can be kept: all values of one moment after those of the one before. While the next ones are recorded, those are the last.</summary>
    public float[] Samples
    {
        get
        {
            float length = Curves is [{ Keys: [.., var last] }, ..] ? last.time : 0f;
            int moments = length > 0f ? (int)(length * SampledPerSecond) + 1 : 0;
            return [.. Enumerable.Range(0, moments).SelectMany(m => Curves.Select(c => c.Evaluate(m / SampledPerSecond)))];
        }
        set
        {
            var moments = value.Chunk(6).ToArray();
            Curves = [.. Enumerable.Range(0, 6).Select(c => new Curve([.. moments.Select((m, i) => new CurveKey(i / SampledPerSecond, m[c]))]))];
            TotalLength = MathF.Max(moments.Length - 1, 0) / SampledPerSecond;
        }
    }

    /// <summary>Something has been recorded once.</summary>
    public bool HasData { get; private set; }

    public void StartRecordingTransform(Transform recorded, float framesPerSecond)
    {
        ClearData();
        recordTransform = recorded;
        timeOfLastFrame = recordedAmountOfTime = TotalLength = 0f;
        recordingTimePerFrame = 1f / framesPerSecond;
        recordingStartTime = Time.RealNow;
    }

    public void StopRecording()
    {
        recordTransform = null;
        HasData = true;
    }

    public void ClearData() => mocapFrames.Clear();

    protected override void OnLateFrame()
    {
        if (recordTransform == null || timeOfLastFrame > Time.RealNow - recordingTimePerFrame) return;

        timeOfLastFrame = Time.RealNow;
        recordedAmountOfTime = Time.RealNow - recordingStartTime;
        mocapFrames.Add(new(recordedAmountOfTime, recordTransform.LocalPosition, recordTransform.LocalRotation));
    }

    /// <param name="tangentMode">Only 0 is known outside an editor.</param>
    /// <param name="fixEulerAngles">Lets angles go on beyond 360 degrees instead of jumping back.</param>
    /// <param name="moveThreshold">Metres below which a change is left out; 0 keeps all.</param>
    /// <param name="angleThreshold">The same in degrees.</param>
    /// <param name="addZeroKey">Ends where the parent's origin is, so many seconds later.</param>
    public void BuildCurves(int tangentMode, bool fixEulerAngles, float moveThreshold, float angleThreshold, bool addZeroKey, float zeroKeyLength)
    {
        if (!HasData) return;

        List<CurveKey>[] keys = [[], [], [], [], [], []];
        Vector3 position = Vector3.Zero, angles = Vector3.Zero;
        var rotation = Quaternion.Identity;
        for (int i = 0; i < mocapFrames.Count; i++)
        {
            var frame = mocapFrames[i];
            bool isEnd = i == 0 || i == mocapFrames.Count - 1;
            if (isEnd || Vector3.Distance(position, frame.LocalPosition) >= moveThreshold) Add(keys, 0, frame.Time, position = frame.LocalPosition);
            if (!isEnd && Quaternion.Angle(rotation, frame.LocalRotation) < angleThreshold) continue;

            var turned = frame.LocalRotation.EulerAngles;
            Add(keys, 3, frame.Time, angles = i > 0 && fixEulerAngles ? NormalizeRotation(turned, angles) : turned);
            rotation = frame.LocalRotation;
        }
        TotalLength = recordedAmountOfTime;
        if (addZeroKey)
        {
            TotalLength += zeroKeyLength;
            Add(keys, 0, TotalLength, Vector3.Zero);
            Add(keys, 3, TotalLength, NormalizeRotation(Vector3.Zero, angles));
        }
        Curves = Array.ConvertAll(keys, static k => new Curve([.. k]));
        if (tangentMode != 0) Log.Warning($"Can't apply keyframe tangent mode outside of the editor: {Name}", this);
    }

    private static void Add(List<CurveKey>[] keys, int first, float time, Vector3 values)
    {
        keys[first].Add(new(time, values.x));
        keys[first + 1].Add(new(time, values.y));
        keys[first + 2].Add(new(time, values.z));
    }

    /// <summary>A turn by angles that lie within half a circle of the previous ones.</summary>
    public static Vector3 NormalizeRotation(Vector3 angles, Vector3 previous)
    {
        return new(Near(angles.x, previous.x), Near(angles.y, previous.y), Near(angles.z, previous.z));

        static float Near(float angle, float last) => MathF.Abs(angle - last) < 180f ? angle : angle >= last ? angle - 360f : angle + 360f;
    }

    /// <summary>Puts an object where the recorded one was: 0 at the start, 1 at the end.</summary>
    public void SampleOntoTransform(Transform moved, float normalizedTime)
    {
        if (Curves.Length == 0) return;

        float time = TotalLength * normalizedTime;
        moved.LocalPosition = new(Curves[0].Evaluate(time), Curves[1].Evaluate(time), Curves[2].Evaluate(time));
        moved.LocalRotation = Quaternion.Euler(Curves[3].Evaluate(time), Curves[4].Evaluate(time), Curves[5].Evaluate(time));
    }
}

/// <param name="Time">Seconds since the recording began.</param>
public readonly record struct MotionCaptureKeyframe(float Time, Vector3 LocalPosition, Quaternion LocalRotation);

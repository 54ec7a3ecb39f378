/*
 * Records hands and plays them back, both as platforms that fill the raw poses for the base class
 * to copy on. The recorder drives its source, keeps the newest frames in a queue and saves them
 * when it is switched off. The player takes frames from its queue at the pace at which they were
 * recorded.
 */
namespace QuillfenVR.HandTracking;

/// <summary>Passes hands on from another source, and remembers the last of them. Switched off, it writes them to a file.</summary>
public class DebugCaptureHandTrackingPlatform(HandTrackingPlatform source) : HandTrackingPlatform
{
    public const string DefaultCaptureFileName = "HandTrackingDebugCapture.json";
    /// <summary>
    /// At 90 frames a second, five seconds.
    /// </summary>
    private const int DefaultHandTrackingFrameSamples = 450;

    private readonly Queue<HandTrackingFrame> frames = new(DefaultHandTrackingFrameSamples);
    private HandTrackingFrame last = new() { leftHandPoses = { updateHandPose = SerializableHandPose.None }, rightHandPoses = { updateHandPose = SerializableHandPose.None } };

    public override bool IsHandTrackingEnabled => source.IsHandTrackingEnabled;

    protected override bool GetHandTrackingInUse()
    {
        // The base class asks this before it reads poses, so those copied below are from this same
        // frame.
        source.UpdatePlatform();
        return source.IsHandTrackingInUse;
    }

    protected override void GetRawHandPoses(HandPose left, HandPose right)
    {
        left.CopyFrom(source.LeftHandPose);
        right.CopyFrom(source.RightHandPose);
        var playSpace = Rig.Origin;
        if (frames.Count == DefaultHandTrackingFrameSamples) frames.Dequeue();
        frames.Enqueue(last = new HandTrackingFrame
        {
            fixedDeltaTime = Time.StepLength,
            deltaTime = Time.Delta,
            leftHandPoses = Follow(last.leftHandPoses, left, playSpace),
            rightHandPoses = Follow(last.rightHandPoses, right, playSpace),
        });
    }

    /// <summary>Hands are read once a frame: until the next one, physics steps see the same.</summary>
    private static HandPoses Follow(in HandPoses before, HandPose now, Transform playSpace) =>
        new() { fixedUpdateHandPose = before.updateHandPose, updateHandPose = new(now, playSpace) };

    protected override void OnEnabledChanged(bool value)
    {
        source.Enabled = value;
        // The name is fixed, so each capture overwrites the one before.
        if (!value) SaveHandTrackingFrames(Path.Combine(Folders.Persistent, DefaultCaptureFileName));
    }

    public void SaveHandTrackingFrames(string path)
    {
        Log.Info($"Saving Hand Tracking Frame Data - Frame Count: {frames.Count}; Path: {path}");
        if (frames.Count > 0) HandTrackingDebuggerUtility.SaveHandTrackingFrames([.. frames], path);
    }
}

/// <summary>Plays recorded hands as if the player had them, once or again and again.</summary>
public class RecordedHandTrackingPlatform(Queue<HandTrackingFrame> frames, bool loops = false) : HandTrackingPlatform
{
    /// <summary>
    /// Peek throws on an empty queue, so there must be at least one frame. The queue is used up in
    /// play unless it loops.
    /// </summary>
    private HandTrackingFrame now = frames.Peek();
    private float timeLeft;

    public override bool IsHandTrackingEnabled => true;
    protected override bool GetHandTrackingInUse() => frames.Count > 0;

    protected override void GetRawHandPoses(HandPose left, HandPose right)
    {
        // With recorded frames of 0.01 s and a game frame of 0.025 s, two are taken and 0.005 s is
        // left for the next update.
        for (timeLeft += Time.Delta; frames.Count > 0 && timeLeft >= frames.Peek().deltaTime; timeLeft -= now.deltaTime)
        {
            now = frames.Dequeue();
            if (loops) frames.Enqueue(now);
            // A frame without length uses up no time: looped, such frames would keep this going
            // for ever.
            if (now.deltaTime <= 0f) break;
        }
        // With the last frame taken, the poses stay as UpdatePlatform cleaned them, and the next
        // update reports hands as out of use.
        if (frames.Count == 0) return;

        var playSpace = Rig.Origin;
        now.leftHandPoses.updateHandPose.WriteTo(left, playSpace);
        now.rightHandPoses.updateHandPose.WriteTo(right, playSpace);
    }
}

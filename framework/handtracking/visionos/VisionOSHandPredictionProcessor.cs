namespace QuillfenVR.HandTracking;

/// <summary>Guesses where hands are about to be, from where they were in their last three poses.</summary>
public class VisionOSHandPredictionProcessor
{
    private const int SNAPSHOTS_LENGTH = 3, PREDICTED_SNAPSHOTS_LENGTH = 3;

    private readonly HandRootData left = new(), right = new();

    public record struct PoseSnapshot(HandBonePose Pose, float Time);

    private sealed class HandRootData
    {
        public readonly PoseSnapshot[] Snapshots = new PoseSnapshot[SNAPSHOTS_LENGTH]; // the newest last; time 0: none
        public readonly PoseSnapshot[] PredictedSnapshots = new PoseSnapshot[PREDICTED_SNAPSHOTS_LENGTH]; // with the seconds until then
    }

    private HandRootData Of(HandSide side) => side == HandSide.Left ? left : right;

    /// <summary>A pose of the same moment as the last one tells nothing.</summary>
    public void ProcessHand(HandPose hand, float now)
    {
        var data = Of(hand.Side);
        var (known, next) = (data.Snapshots, data.PredictedSnapshots);
        if (!hand.IsTracked)
        {
            Array.Clear(known);
            Array.Clear(next);
            return;
        }
        if (now <= known[^1].Time) return;

        (known[0], known[1], known[2]) = (known[1], known[2], new(hand.RootPose, now));
        if (known[1].Time > 0f) Predict(known, next);
    }

    /// <summary>As fast as between the last two, and getting faster or slower as before. What has just appeared has only a speed.</summary>
    private static void Predict(PoseSnapshot[] known, PoseSnapshot[] next)
    {
        var (older, last) = (known[1], known[2]);
        float seconds = last.Time - older.Time, step = seconds;
        var speed = (last.Pose.Position - older.Pose.Position) / seconds;
        var gain = Vector3.Zero;
        if (known[0].Time > 0f)
        {
            float before = older.Time - known[0].Time;
            gain = (speed - ((older.Pose.Position - known[0].Pose.Position) / before)) / seconds;
            step = MathF.Min(seconds, before);
        }
        for (int i = 0; i < next.Length; i++)
        {
            float ahead = step * (i + 1) / next.Length;
            var position = last.Pose.Position + (speed * ahead) + (gain * (ahead * ahead / 2f));
            next[i] = new(new(position, ExtrapolateQuaternion(older.Pose.Rotation, last.Pose.Rotation, (seconds + ahead) / seconds)), ahead);
        }
    }

    /// <summary>Where it will be next. False for a hand that has just appeared.</summary>
    public bool TryGetExtrapolatedRootPose(HandSide side, out HandBonePose pose)
    {
        var next = Of(side).PredictedSnapshots[0];
        pose = next.Pose;
        return next.Time > 0f;
    }

    /// <summary>The turn from one to the other, gone on with: 1 ends at the second, 2 is as far again.</summary>
    public static Quaternion ExtrapolateQuaternion(Quaternion q1, Quaternion q2, float factor) => Quaternion.SlerpUnclamped(q1, q2, factor);
}

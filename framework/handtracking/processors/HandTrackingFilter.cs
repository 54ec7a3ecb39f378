namespace QuillfenVR.HandTracking;

/// <summary>The mean of a hand's last poses, for who holds a brush or a spoon.</summary>
public class HandTrackingFilter
{
    private const int FramesPerMovingAverageWindow = 20;
    private const float MaxDistance = 0.2f, MaxAngle = 3f;

    private readonly Queue<HandBonePose> samples = new(FramesPerMovingAverageWindow + 1);

    /// <summary>Takes the newest pose, and gives the mean of those that lie near it.</summary>
    public HandBonePose Add(in HandBonePose newest, HandTrackingFilterCustomValues bias)
    {
        samples.Enqueue(newest);
        if (samples.Count > FramesPerMovingAverageWindow) samples.Dequeue();

        var (position, positions) = (Vector3.Zero, 0f);
        var (turn, turns) = (default(Quaternion), 0f);
        int i = 0;
        foreach (var sample in samples)
        {
            float distance = Vector3.Distance(sample.Position, newest.Position) / MaxDistance, angle = Quaternion.Angle(sample.Rotation, newest.Rotation) / MaxAngle;
            float age = bias == null ? 1f : bias.PositionInQueueBias.Evaluate(i++ / (FramesPerMovingAverageWindow - 1f));
            float weight = distance > 1f ? 0f : age * (bias == null ? 1f : bias.DistanceFromLatestPositionBias.Evaluate(distance));
            (position, positions) = (position + (sample.Position * weight), positions + weight);

            weight = angle > 1f ? 0f : age * (bias == null ? 1f : bias.AngleFromLatestRotationBias.Evaluate(angle));
            if (Quaternion.Dot(sample.Rotation, newest.Rotation) < 0f) weight = -weight; // the same turn, written the other way
            var q = sample.Rotation;
            turn = new Quaternion(turn.x + (q.x * weight), turn.y + (q.y * weight), turn.z + (q.z * weight), turn.w + (q.w * weight));
            turns += MathF.Abs(weight);
        }
        return new HandBonePose(positions > 0f ? position / positions : newest.Position, turns > 0f ? turn.Normalized : newest.Rotation);
    }
}

namespace QuillfenVR.HandTracking;

/// <summary>Hands from a headset that delivers them unevenly: they are shown a moment late, and
/// so move evenly. Bones that it loses stay as they were.</summary>
public class VisionOSHandTrackingPlatform(HandTrackingPlatform source) : HandTrackingPlatform
{
    private const float HistorySeconds = 1f, LongestGap = 0.05f;

    private readonly List<(HandPose Pose, float Time)> leftHistory = [], rightHistory = [];
    private readonly Stack<HandPose> unused = [];
    private readonly VisionOSHandPredictionProcessor prediction = new();

    /// <summary>Shows wrists where they are about to be, instead of a moment late. Hands that stop short then overshoot.</summary>
    public bool UseRootPoseExtrapolation { get; init; }

    public override bool IsHandTrackingEnabled => true;
    protected override bool GetHandTrackingInUse() => true;

    protected override void GetRawHandPoses(HandPose left, HandPose right)
    {
        source.UpdatePlatform();
        left.CopyFrom(source.LeftHandPose);
        right.CopyFrom(source.RightHandPose);
    }

    protected override void ProcessRawHandPoses()
    {
        Process(leftHistory, LeftHandPoseRaw, LeftHandPose);
        Process(rightHistory, RightHandPoseRaw, RightHandPose);
    }

    private void Process(List<(HandPose Pose, float Time)> history, HandPose raw, HandPose final)
    {
        while (history.Count > 0 && (!raw.IsTracked || Time.RealNow - history[0].Time > HistorySeconds))
        {
            unused.Push(history[0].Pose);
            history.RemoveAt(0);
        }
        if (raw.IsTracked)
        {
            if (history.Count > 0) FillGaps(raw, history[^1].Pose);
            var kept = unused.TryPop(out var free) ? free : new HandPose();
            kept.CopyFrom(raw);
            history.Add((kept, Time.RealNow));
        }
        Play(history, final);
        if (UseRootPoseExtrapolation) Extrapolate(raw, final);
    }

    private void Extrapolate(HandPose raw, HandPose final)
    {
        prediction.ProcessHand(raw, Time.RealNow);
        if (prediction.TryGetExtrapolatedRootPose(raw.Side, out var root)) final.RootPose = root;
    }

    /// <summary>A lost bone is where it was last, and so is the one after it, which was measured from where there was none.</summary>
    private static void FillGaps(HandPose pose, HandPose last)
    {
        for (var bone = HandBoneId.WristRoot; bone < HandBoneId.Max; bone++)
            if (IsLost(bone)
                || (bone.Parent() is >= 0 and var above && IsLost(above)))
            {
                pose.SetBoneLocalPose(bone, last.GetBonePose(bone, HandCoordinateSpace.ParentJoint));
            }

        bool IsLost(HandBoneId bone) => pose.GetBoneInfo(bone) is { IsUsed: true, IsTracking: false };
    }

    /// <summary>As late as the longest pause between two poses.</summary>
    private static void Play(List<(HandPose Pose, float Time)> history, HandPose final)
    {
        final.Clean();
        if (history.Count == 0) return;

        float gap = 0f;
        for (int i = 1; i < history.Count; i++) gap = MathF.Max(gap, history[i].Time - history[i - 1].Time);
        float now = Time.RealNow - MathF.Min(gap, LongestGap);
        int next = history.FindIndex(h => h.Time > now);
        final.CopyFrom(history[next < 0 ? ^1 : Math.Max(next - 1, 0)].Pose);
        if (next > 0) final.LerpTowards(history[next].Pose, (now - history[next - 1].Time) / (history[next].Time - history[next - 1].Time));
    }
}

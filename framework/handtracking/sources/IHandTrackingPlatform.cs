namespace QuillfenVR.HandTracking;

/// <summary>Where tracked hands come from.</summary>
public interface IHandTrackingPlatform
{
    event Action<bool> HandTrackingUseChanged;
    bool Enabled { get; set; }

    /// <summary>Hands can be seen at all.</summary>
    bool IsHandTrackingEnabled { get; }

    /// <summary>The player uses bare hands at this moment.</summary>
    bool IsHandTrackingInUse { get; }
    HandPose LeftHandPose { get; }
    HandPose RightHandPose { get; }
    HandPose LeftHandPoseRaw { get; }
    HandPose RightHandPoseRaw { get; }
    void UpdatePlatform();
}

/// <summary>Fills four poses in each frame: each hand as it is seen, and as the game uses it.</summary>
public abstract class HandTrackingPlatform : IHandTrackingPlatform
{
    // For developers: hands as the cameras see them, and as the game uses them.
    public static bool DrawDebug_RawPose { get; set; }
    public static bool DrawDebug_FinalPose { get; set; }

    private bool handTrackingInUse, enabled;

    public event Action<bool> HandTrackingUseChanged = delegate { };

    public abstract bool IsHandTrackingEnabled { get; }
    public bool IsHandTrackingInUse => handTrackingInUse;
    public HandPose LeftHandPose { get; } = new();
    public HandPose RightHandPose { get; } = new();
    public HandPose LeftHandPoseRaw { get; } = new();
    public HandPose RightHandPoseRaw { get; } = new();

    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;

            enabled = value;
            OnEnabledChanged(value);
        }
    }

    public void UpdatePlatform()
    {
        if (GetHandTrackingInUse() != handTrackingInUse) HandTrackingUseChanged(handTrackingInUse = !handTrackingInUse);
        LeftHandPoseRaw.Clean();
        RightHandPoseRaw.Clean();
        GetRawHandPoses(LeftHandPoseRaw, RightHandPoseRaw);
        ProcessRawHandPoses();
        if (DrawDebug_RawPose) Draw(LeftHandPoseRaw, RightHandPoseRaw);
        if (DrawDebug_FinalPose) Draw(LeftHandPose, RightHandPose);
    }

    private static void Draw(HandPose left, HandPose right)
    {
        left.DrawDebugGraphics();
        right.DrawDebugGraphics();
    }

    protected abstract bool GetHandTrackingInUse();
    protected abstract void GetRawHandPoses(HandPose left, HandPose right);

    protected virtual void ProcessRawHandPoses()
    {
        LeftHandPose.CopyFrom(LeftHandPoseRaw);
        RightHandPose.CopyFrom(RightHandPoseRaw);
    }

    protected virtual void OnEnabledChanged(bool value) { }
}

/// <summary>For hardware that sees no hands.</summary>
public class NullHandTrackingPlatform : HandTrackingPlatform
{
    public override bool IsHandTrackingEnabled => false;
    protected override bool GetHandTrackingInUse() => false;
    protected override void GetRawHandPoses(HandPose left, HandPose right) { }
}

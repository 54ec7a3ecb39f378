namespace QuillfenVR;

/// <summary>The fingers of a free human hand: they reach out for what is near, and do what the player's fingers do on the controller.</summary>
public class HumanHandFormController : HandFormController
{
    /// <summary>Which fingers are pressed down, a bit each from the thumb on.</summary>
    [Flags]
    public enum SpecificPose
    {
        None = 0, OnlyThumbDown = 1, OnlyIndexDown = 2, OnlyMiddleDown = 4, OnlyRingDown = 8, OnlyPinkyDown = 16,
        OK = OnlyThumbDown | OnlyIndexDown,
        Peace = OnlyThumbDown | OnlyRingDown | OnlyPinkyDown,
        FingerGun = OnlyMiddleDown | OnlyRingDown | OnlyPinkyDown,
        ThumbsUp = OnlyIndexDown | FingerGun,
    }

    /// <summary>What a finger does when it is pressed down, and how much of that, from its trigger let go to pulled.</summary>
    public class FingerEntry
    {
        [Authored] private AnimationClip pressAnimClip;
        [Authored] private float minAnimWeight, maxAnimWeight = 1f;

        public AnimationClip PressAnimClip => pressAnimClip;
        public float Weight { get; private set; }

        internal void Press(float press) => Weight = Maths.Lerp(minAnimWeight, maxAnimWeight, press);
    }

    /// <summary>What a pose looks like: more than fingers that are bent or not.</summary>
    public class SpecificPoseEntry
    {
        [Authored] private SpecificPose pose;
        [Authored] private AnimationClip poseAnimClip;

        public SpecificPose Pose => pose;
        public AnimationClip PoseAnimClip => poseAnimClip;
        public float Weight { get; internal set; }
    }

    private const float Pressed = 0.85f, Free = 0.2f;
    private const int FingerCount = 5;

    [Authored] private FingerEntry fingerEntry_Thumb = new(), fingerEntry_Index = new(), fingerEntry_Middle = new(), fingerEntry_Ring = new(), fingerEntry_Pinky = new();
    [Authored] private SpecificPoseEntry[] specificPoseEntries = [];
    [Authored] private bool enableCurl = true, enableFingerPresses = true, enableSpecificPoses = true;
    [Authored] private float curlDuration = 0.1f, poseLerpDuration = 0.1f;

    private readonly float[] presses = new float[FingerCount];
    private float curl;

    public bool IsCurled { get; private set; }
    public SpecificPose CurrentPose { get; private set; }

    /// <summary>How the fingers are bent while the hand holds nothing.</summary>
    public FingerCurls Curls { get; private set; } = FingerCurls.Open;

    /// <summary>What each finger does over that, from the thumb on.</summary>
    public FingerEntry[] FingerEntries { get; private set; } = [];

    /// <summary>What lies over all of it.</summary>
    public SpecificPoseEntry[] SpecificPoseEntries => specificPoseEntries;

    private InteractionHandController Hand => ConnectedHand.InteractionHandController;

    public void SetCurled(bool curled, bool instant)
    {
        IsCurled = curled;
        if (instant) curl = curled ? 1f : 0f;
    }

    public void SetSpecificPose(SpecificPose pose, bool instant)
    {
        CurrentPose = pose;
        if (!instant) return;

        foreach (var entry in specificPoseEntries) entry.Weight = entry.Pose == pose ? 1f : 0f;
    }

    /// <summary>The pose that the presses show; None while any finger is on its way.</summary>
    public virtual SpecificPose EvaluateSpecificPose()
    {
        var pose = SpecificPose.None;
        for (int i = 0; i < FingerCount; i++)
        {
            if (presses[i] > Pressed) pose |= (SpecificPose)(1 << i);
            else if (presses[i] > Free) return SpecificPose.None;
        }
        return pose;
    }

    protected override void OnCreated()
    {
        FingerEntries = [fingerEntry_Thumb, fingerEntry_Index, fingerEntry_Middle, fingerEntry_Ring, fingerEntry_Pinky];
        // These controllers feel no single finger: their hand opens and closes as a whole.
        if (FenPlatformManager.CurrentHardware is HardwareType.Vive or HardwareType.PSVR or HardwareType.WindowsMR) enableFingerPresses = false;
    }

    protected override void OnDisabled()
    {
        SetCurled(false, instant: true);
        SetSpecificPose(SpecificPose.None, instant: true);
    }

    protected override void OnFrame()
    {
        if (ConnectedHand == null) return;

        // Where single fingers are felt, a fist is made of them.
        if (enableCurl) SetCurled(Hand.IsCurrClosestGrabbleItem || (Hand.IsGrabInputButton() && (!enableFingerPresses || ConnectedHand.DebugModeEnabled)), instant: false);
        if (enableFingerPresses) ReflectFingerPresses();
        if (enableSpecificPoses && enableFingerPresses) SetSpecificPose(EvaluateSpecificPose(), instant: false);
        Blend();
    }

    private void ReflectFingerPresses()
    {
        for (int i = 0; i < FingerCount; i++) presses[i] = Maths.Clamp01(ConnectedHand.TrackedController.GetFingerPressFactor((FingerID)i));
        for (int i = 0; i < FingerCount; i++) FingerEntries[i].Press(IsPartOfFist(i) ? 1f : presses[i]);
    }

    /// <summary>An index that only rests on its trigger closes with the others.</summary>
    private bool IsPartOfFist(int finger) => finger == (int)FingerID.Index && presses[finger] > Free && presses[(int)FingerID.Middle] > Pressed;

    private void Blend()
    {
        curl = Maths.MoveTowards(curl, IsCurled ? 1f : 0f, Time.Delta / curlDuration);
        Curls = FingerCurls.Lerp(FingerCurls.Open, enableFingerPresses ? FingerCurls.Lerp(FingerCurls.Open, FingerCurls.Grip, 0.4f) : FingerCurls.Fist, curl);
        foreach (var entry in specificPoseEntries)
            entry.Weight = Maths.MoveTowards(entry.Weight, entry.Pose == CurrentPose ? 1f : 0f, Time.RealDelta / poseLerpDuration);
    }
}

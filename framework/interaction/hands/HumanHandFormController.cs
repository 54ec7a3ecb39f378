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

    private const float Pressed = 0.85f, Free = 0.2f;
    private const int FingerCount = 5;

    /// <summary>A stretched thumb or finger says more than one that just isn't bent.</summary>
    private static readonly (SpecificPose Pose, FingerCurls Curls)[] Poses =
    [
        (SpecificPose.ThumbsUp, new(-0.6f, 1f, 1f, 1f, 1f)), (SpecificPose.Peace, new(0.9f, 0f, 0f, 1f, 1f)),
        (SpecificPose.OK, FingerCurls.Pinch), (SpecificPose.FingerGun, new(-0.6f, 0f, 1f, 1f, 1f)),
    ];

    [Authored] private bool enableCurl = true, enableFingerPresses = true, enableSpecificPoses = true;
    [Authored] private float curlDuration = 0.1f, poseLerpDuration = 0.1f;

    private readonly float[] presses = new float[FingerCount], poseWeights = new float[Poses.Length];
    private float curl;

    public bool IsCurled { get; private set; }
    public SpecificPose CurrentPose { get; private set; }

    /// <summary>How the fingers are bent while the hand holds nothing.</summary>
    public FingerCurls Curls { get; private set; } = FingerCurls.Open;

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

        for (int i = 0; i < Poses.Length; i++) poseWeights[i] = Poses[i].Pose == pose ? 1f : 0f;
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

    protected override void OnDisabled()
    {
        SetCurled(false, instant: true);
        SetSpecificPose(SpecificPose.None, instant: true);
    }

    protected override void OnFrame()
    {
        if (ConnectedHand == null) return;

        // Where single fingers are felt, a fist is made of them.
        if (enableCurl) SetCurled(Hand.IsCurrClosestGrabbleItem || (Hand.IsGrabInputButton() && !enableFingerPresses), instant: false);
        if (enableFingerPresses) ReflectFingerPresses();
        if (enableSpecificPoses && enableFingerPresses) SetSpecificPose(EvaluateSpecificPose(), instant: false);
        Blend();
    }

    private void ReflectFingerPresses()
    {
        for (int i = 0; i < FingerCount; i++) presses[i] = Maths.Clamp01(ConnectedHand.TrackedController.GetFingerPressFactor((FingerID)i));
    }

    /// <summary>An index that only rests on its trigger closes with the others.</summary>
    private bool IsPartOfFist(int finger) => finger == (int)FingerID.Index && presses[finger] > Free && presses[(int)FingerID.Middle] > Pressed;

    private void Blend()
    {
        curl = Maths.MoveTowards(curl, IsCurled ? 1f : 0f, Time.Delta / curlDuration);
        var reach = FingerCurls.Lerp(FingerCurls.Open, enableFingerPresses ? FingerCurls.Lerp(FingerCurls.Open, FingerCurls.Grip, 0.4f) : FingerCurls.Fist, curl);
        var curls = new FingerCurls(Bent(0), Bent(1), Bent(2), Bent(3), Bent(4));
        for (int i = 0; i < Poses.Length; i++)
        {
            poseWeights[i] = Maths.MoveTowards(poseWeights[i], Poses[i].Pose == CurrentPose ? 1f : 0f, Time.RealDelta / poseLerpDuration);
            curls = FingerCurls.Lerp(curls, Poses[i].Curls, poseWeights[i]);
        }
        Curls = curls;

        float Bent(int finger) => Maths.Lerp(reach[finger], 1f, IsPartOfFist(finger) ? 1f : presses[finger]);
    }
}

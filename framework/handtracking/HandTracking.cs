/*
 * Passes questions about hands on to one current platform, so that callers needn't know which one
 * it is. OverridePlatform swaps in another and remembers the one before, and ClearPlatformOverride
 * brings that back; both go through Take, which moves the subscriptions along. The static
 * questions read the platform of the instance and give null or default poses where no pose exists.
 * Skeletons are registered per side and are separate from the platform.
 */
namespace QuillfenVR.HandTracking;

/// <summary>The one place to ask for tracked hands, wherever they come from.</summary>
public class HandTracking : SingletonBehaviour<HandTracking>
{
    /// <summary>
    /// The second is null as long as no override is in force, which is how ClearPlatformOverride
    /// knows whether there is anything to undo.
    /// </summary>
    private IHandTrackingPlatform platform = new EngineHandTrackingPlatform(), replaced;

    /// <summary>With whether the player uses bare hands now.</summary>
    public event Action<bool> UseChanged = delegate { };

    /// <summary>
    /// With no instance the null platform answers, so the static questions can be asked without
    /// checking for one first.
    /// </summary>
    public static IHandTrackingPlatform Platform => Instance ? Instance.platform : None;
    public static bool IsHandTrackingEnabled => Platform.IsHandTrackingEnabled;
    public static bool IsHandTrackingInUse => Platform.IsHandTrackingInUse;

    private static readonly NullHandTrackingPlatform None = new();

    private readonly IHandTrackingSkeleton[] skeletons = new IHandTrackingSkeleton[3]; // by side

    protected override void OnCreated()
    {
        base.OnCreated();
        platform.HandTrackingUseChanged += RelayUse;
        World.Current.OnDevicesRead += platform.UpdatePlatform; // the poses of a frame are fresh before anybody reads them
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Leave();
    }

    protected override void OnEnabled() => platform.Enabled = true;
    protected override void OnDisabled() => platform.Enabled = false;
    protected override void OnPauseChanged(bool isPaused) => platform.Enabled = !isPaused;
    protected override void OnFocusChanged(bool hasFocus) => platform.Enabled = hasFocus;

    /// <summary>
    /// Listeners subscribe to UseChanged and not to a platform, so they stay connected when the
    /// platform is swapped.
    /// </summary>
    private void RelayUse(bool inUse) => UseChanged(inUse);

    private void Leave()
    {
        platform.HandTrackingUseChanged -= RelayUse;
        World.Current.OnDevicesRead -= platform.UpdatePlatform;
    }

    private void Take(IHandTrackingPlatform next)
    {
        // Must come before the assignment: Leave unsubscribes whatever the field holds now, and
        // the old platform would otherwise go on being updated and relaying its changes.
        Leave();
        platform = next;
        platform.HandTrackingUseChanged += RelayUse;
        World.Current.OnDevicesRead += platform.UpdatePlatform;
    }

    /// <summary>Takes hands from elsewhere until the override is cleared.</summary>
    public void OverridePlatform(IHandTrackingPlatform newPlatform)
    {
        // Checked before anything is touched, so a failed call leaves the current platform and its
        // subscriptions as they were.
        if (newPlatform is null) throw new ArgumentNullException(nameof(newPlatform), "Invalid hand tracking platform override specified");

        replaced = platform;
        Take(newPlatform);
    }

    public void ClearPlatformOverride()
    {
        if (replaced is null) return;

        // Only cleared afterwards, since Take still needs the remembered platform.
        Take(replaced);
        replaced = null;
    }

    // ---- questions; a side that is none gives nothing ----
    public static HandPose GetPose(HandSide side, ProcessingStage stage) => side switch
    {
        HandSide.Left => stage == ProcessingStage.Raw ? Platform.LeftHandPoseRaw : Platform.LeftHandPose,
        HandSide.Right => stage == ProcessingStage.Raw ? Platform.RightHandPoseRaw : Platform.RightHandPose,
        _ => null,
    };

    public static HandPose LeftHandPose => Platform.LeftHandPose;
    public static HandPose RightHandPose => Platform.RightHandPose;

    /// <summary>
    /// The pattern is false for a null pose too, so a side that is none counts as untracked.
    /// </summary>
    public static bool IsTracked(HandSide side) => GetPose(side, ProcessingStage.Final) is { IsTracked: true };
    public static bool IsPoseValid(HandSide side) => GetPose(side, ProcessingStage.Final) is { IsPoseValid: true };
    public static bool IsPoseHighConfidence(HandSide side) => GetPose(side, ProcessingStage.Final) is { IsPoseHighConfidence: true };

    public static HandBonePose GetBonePose(HandSide side, HandBoneId bone, ProcessingStage stage, HandCoordinateSpace space) =>
        GetPose(side, stage) is { } pose ? pose.GetBonePose(bone, space) : HandBonePose.Default;

    public static HandBonePose GetFingerTipPose(HandSide side, HandFinger finger, ProcessingStage stage, HandCoordinateSpace space) =>
        GetBonePose(side, finger.Tip(), stage, space);

    /// <summary>
    /// Falls back to the default pose when the side has none, so the wrist questions below need no
    /// null check.
    /// </summary>
    public static HandBonePose GetRootPose(HandSide side, ProcessingStage stage) => GetPose(side, stage)?.RootPose ?? HandBonePose.Default;
    public static Vector3 GetWristPosition(HandSide side) => GetRootPose(side, ProcessingStage.Final).Position;
    public static Quaternion GetWristRotation(HandSide side) => GetRootPose(side, ProcessingStage.Final).Rotation;

    /// <summary>Out of the palm.</summary>
    public static Vector3 GetPalmForward(HandSide side) =>
        GetPose(side, ProcessingStage.Final) is { } pose ? pose.RootPose.Rotation * Vector3.Down : Vector3.Zero;

    // ---- bones as places in the world ----
    public static void RegisterSkeleton(HandSide side, IHandTrackingSkeleton skeleton)
    {
        // The two sides form one pattern, so the check for an instance covers both. Without an
        // instance nothing is stored, and the skeleton has to be registered again later; a new one
        // for the same side replaces the last.
        if (Instance && side is HandSide.Left or HandSide.Right) Instance.skeletons[(int)side] = skeleton;
    }

    public static IHandTrackingSkeleton GetSkeleton(HandSide side) => Instance ? Instance.skeletons[(int)side] : null;

    /// <summary>Follows the bone from the next frame on.</summary>
    public static Transform GetGameBoneTransform(HandSide side, HandBoneId bone) => GetSkeleton(side)?.GetBoneTransform(bone);
}

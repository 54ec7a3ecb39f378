/*
 * Each time it is enabled, works out from the current platform or hardware whether there is a
 * floor, and passes the answer to the animator as a bool parameter. Later changes show only after
 * enabling it again.
 */
namespace QuillfenVR;

/// <summary>Tells an animator whether the player stands on a real floor.</summary>
public class PlatformDependentAnimator : Component
{
    private static readonly int PLATFORM_HASFLOOR_PARAM_NAME = Animator.Hash("PlatformWithFloor");

    [Authored] private Animator animator;
    [Authored] private bool useHardwareInsteadOfPlatform;

    protected override void OnEnabled()
    {
        if (animator == null) return;

        // The pattern matches only a non-null answer, so an unlisted platform keeps the
        // parameter's present value.
        if ((useHardwareInsteadOfPlatform ? HasFloorByHardware() : HasFloorByPlatform()) is { } hasFloor)
            animator.SetBool(PLATFORM_HASFLOOR_PARAM_NAME, hasFloor);
    }

    // Null leaves the animator as it is.
    private static bool? HasFloorByPlatform() => FenPlatformManager.CurrentPlatform switch
    {
        PlatformType.SteamVR or PlatformType.Pico or PlatformType.Moohan or PlatformType.ViveWave => true,
        PlatformType.Oculus => FenPlatformManager.IsRoomScale,
        PlatformType.PSVR => false,
        _ => null,
    };

    /// <summary>
    /// Arms are tried in order: on Android mobile, room scale decides even for hardware that a
    /// later arm would answer with true.
    /// </summary>
    private static bool? HasFloorByHardware() => FenPlatformManager.CurrentHardware switch
    {
        HardwareType.Rift or HardwareType.PSVR or HardwareType.PSVR2 => FenPlatformManager.IsRoomScale,
        _ when FenPlatformManager.IsAndroidMobile() => FenPlatformManager.IsRoomScale,
        HardwareType.Vive or HardwareType.SteamVRCompatible => true,
        _ => null,
    };
}

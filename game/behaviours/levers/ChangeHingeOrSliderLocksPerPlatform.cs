/*
 * Overwrites a lever's limits once, on creation, and only if the current platform is the chosen
 * one; each limit has its own flag, and one whose flag is off stays as the lever has it.
 */
using QuillfenVR;

/// <summary>Lets a lever go less far, or farther, on one platform.</summary>
public class ChangeHingeOrSliderLocksPerPlatform : Component
{
    [Authored] private LimitedIndirectGrabbableController grabbable;
    [Authored] private PlatformType platform;
    [Authored] private bool changeUpperLock;
    [Authored] private float upperLock;
    [Authored] private bool changeLowerLock;
    [Authored] private float lowerLock;

    protected override void OnCreated()
    {
        if (FenPlatformManager.GetCurrentPlatform() != platform) return;

        if (changeUpperLock) grabbable.SetUpperLimit(upperLock);
        if (changeLowerLock) grabbable.SetLowerLimit(lowerLock);
    }
}

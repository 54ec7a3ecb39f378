using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>The rig on the engine's own devices: whatever moves them, a headset, a recorded script, or mouse and keys.</summary>
public class EngineXR_HMDAndInputController : MasterHMDAndInputController
{
    /// <summary>Shown on the first way that asks for it; afterwards the player knows.</summary>
    [Authored] private SceneObject loadingDisplay;

    private bool hasFocus = true, isApplicationPaused, firstMountRecenterComplete, hasShownLoadingDisplay;

    protected override void OnCreated()
    {
        base.OnCreated();
        Follow(Hands[0], TrackedPart.LeftHand);
        Follow(Hands[1], TrackedPart.RightHand);
        IsHMDAndInputReady = true;
        if (loadingDisplay != null) loadingDisplay.SetActive(false);

        static void Follow(HandController hand, TrackedPart part) => (hand.Get<TrackedPoseDriver>() ?? hand.Add<TrackedPoseDriver>()).Follow(part);
    }

    public override bool IsHandTrackedTeleportConfirmed
    {
        get => Hands.Any(static h => h.IsUsingHandTracking(out var bare) && bare.IsTeleportConfirmed);
        set { }
    }

    /// <summary>Who puts the headset on late starts in the middle of the place, not where the headset lay.</summary>
    public override bool IsHMDMounted()
    {
        bool isWorn = Input.Headset.IsWorn;
        if (isWorn && !firstMountRecenterComplete)
        {
            firstMountRecenterComplete = true;
            if (TeleportManager.Instance) Recenter();
        }
        return isWorn;
    }

    /// <summary>Whoever has a mouse turns ahead and steps back by themselves, or every other place would lie askew from then on.</summary>
    public override void Recenter()
    {
        if (TryGet(out DesktopPlayer player) && player.IsPlaying) player.StandInMiddle();
        base.Recenter();
    }

    public override void EnableLoadingDisplay(bool enable)
    {
        base.EnableLoadingDisplay(enable);
        if (loadingDisplay == null) return;

        loadingDisplay.SetActive(enable && !hasShownLoadingDisplay);
        hasShownLoadingDisplay |= enable;
    }

    protected override bool CheckPauseConditions() => !IsHMDMounted() || !hasFocus || isApplicationPaused;
    protected override void OnFocusChanged(bool hasFocus) => this.hasFocus = hasFocus;
    protected override void OnPauseChanged(bool isPaused) => isApplicationPaused = isPaused;

    public override void EnableTracking()
    {
        base.EnableTracking();
        SetPoseDriversActive(true);
    }

    public override void DisableTracking()
    {
        base.DisableTracking();
        SetPoseDriversActive(false);
    }

    private void SetPoseDriversActive(bool active)
    {
        EnableTrackedPoseDrivers(active);
        foreach (var hand in Hands) hand.Get<TrackedPoseDriver>().Enabled = active;
    }
}

/// <summary>A rig without a headset: always worn, never paused.</summary>
public class NonVR_HMDAndInputController : MasterHMDAndInputController;

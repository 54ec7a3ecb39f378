/*
 * Joins the window's toggles to what they change. Each StoredSwitch runs its action when its
 * toggle changes, but stores the choice only while the window is open. HookAvatar ties the window
 * to the player's body once there is one, and GiveBack undoes that and the muting. SetUpSwitches
 * has to run before these, as it makes the visibility request that they and HideAvatar share.
 */
using QuillfenVR;

namespace Spectator;

/// <summary>What onlookers see and hear besides.</summary>
public partial class SpectatorInterface
{
    [Authored] private Toggle hideAvatarToggle, lipSyncToggle, muteMusicToggle, hideLogoToggle, spectateCaptionsToggle, rollLockedToggle, disableDroneCollisionToggle;
    [Authored] private SceneObject logo;

    private StoredSwitch[] switches;
    private LensRequest<bool> avatarVisibilityRequest;
    private PlayerAvatarController avatar;
    private bool isHiddenInFilm;

    private static HeadController Head => Rig?.Head;

    private void SetUpSwitches()
    {
        avatarVisibilityRequest = new LensRequest<bool>(this, true);
        // Logo, captions and drone collision are turned round: their toggles are on when the thing
        // is off.
        switches = [
            new(this, hideAvatarToggle, "S_HA", HideAvatar),
            new(this, lipSyncToggle, "S_LS", SyncLips),
            new(this, muteMusicToggle, "S_MM", isOn => ChannelMute.Set(this, ChannelMute.Music, isOn)),
            new(this, hideLogoToggle, "S_HL", isOn => logo.SetActive(!isOn)),
            new(this, spectateCaptionsToggle, "S_SC", static isOn => Views.ApplySpectateCaptionsChange(!isOn)),
            new(this, rollLockedToggle, "S_RL", static isOn => ExternalCameraController.Instance.SmoothFollow.IsRollLocked = isOn),
            new(this, disableDroneCollisionToggle, "S_DDC", static isOn => Views.DroneCollisionEnabled = !isOn),
        ];
    }

    /// <summary>The player may get their body later than this window.</summary>
    private void HookAvatar()
    {
        // Does nothing when already hooked or while there is no body, so it can be called again
        // until it succeeds.
        if (avatar || Head is not { Avatar: { } found } head || !found) return;

        avatar = found;
        avatar.LipSyncStateChanged += LipSyncChanged;
        // The event tells only of later changes, so the toggle takes over the present state here.
        LipSyncChanged(avatar.LipSyncerEnabled);
        head.WorldItem.GetPropertyItem<PlayerPropertyItem>().AvatarVisibilityLens.AddRequest(avatarVisibilityRequest);
    }

    private void GiveBack()
    {
        // Comes before the check for an avatar, since music may be muted without one. It withdraws
        // only this window's wish; others may keep the channel silent.
        ChannelMute.Set(this, ChannelMute.Music, isMuted: false);
        if (!avatar) return;

        avatar.LipSyncStateChanged -= LipSyncChanged;
        Head?.WorldItem.GetPropertyItem<PlayerPropertyItem>()?.AvatarVisibilityLens.RemoveRequest(avatarVisibilityRequest);
        avatar = null;
    }

    /// <summary>For as long as somebody makes a film, whatever is chosen here.</summary>
    public void HideAvatarInFilm(bool isHidden)
    {
        isHiddenInFilm = isHidden;
        // Works out visibility anew from the toggle, so when the film ends the player's own choice
        // holds again.
        HideAvatar(hideAvatarToggle.IsOn);
    }

    private void HideAvatar(bool isHidden)
    {
        // Either wish is enough to hide: toggle off and film on gives false. The request is
        // changed in place, so the lens has to be evaluated afterwards; without an avatar the
        // value waits in the request until HookAvatar adds it.
        bool isShown = avatarVisibilityRequest.value = !isHidden && !isHiddenInFilm;
        if (avatar) Head.WorldItem.GetPropertyItem<PlayerPropertyItem>().AvatarVisibilityLens.Evaluate();
        Views.ShowHands(isShown);
    }

    private void SyncLips(bool isOn)
    {
        // Asks only for a real change, so that the avatar's answer through LipSyncChanged doesn't
        // start another round.
        if (avatar && avatar.LipSyncerEnabled != isOn) avatar.EnableLipSync(isOn);
    }

    private void LipSyncChanged(bool isOn) => lipSyncToggle.IsOn = isOn;

    /// <summary>A toggle that the player finds again as they left it. What changes while the window is closed is not their doing.</summary>
    private sealed class StoredSwitch(SpectatorInterface window, Toggle toggle, string key, Action<bool> apply)
    {
        public bool IsOn { set => toggle.IsOn = value; }

        public void Listen() => toggle.OnChanged += Changed;
        public void Forget() => toggle.OnChanged -= Changed;
        /// <summary>
        /// Only a stored 1 means on.
        /// </summary>
        public void Load() => toggle.IsOn = Settings.GetInt(key) == 1;

        private void Changed(bool isOn)
        {
            apply(isOn);
            if (!window.IsOpen) return;

            Settings.Set(key, isOn ? 1 : 0);
            Settings.Flush();
        }
    }
}

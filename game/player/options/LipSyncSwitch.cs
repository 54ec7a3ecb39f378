/*
 * Ties the switch to the lip sync of the player's avatar, whose change event calls Show so that
 * the switch also follows changes made elsewhere.
 */
using QuillfenVR;

/// <summary>Lets the player's mouth move with the player's voice, for mirrors and photos.</summary>
public class LipSyncSwitch : OptionSwitch
{
    private static PlayerAvatarController Avatar => Rig?.Head.Avatar;

    protected override bool Setting
    {
        get => Avatar.LipSyncerEnabled;
        set => Avatar.EnableLipSync(value);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Avatar.LipSyncStateChanged += Avatar_LipSyncStateChanged;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // The avatar may be gone before the switch is.
        if (Avatar.Alive is { } avatar) avatar.LipSyncStateChanged -= Avatar_LipSyncStateChanged;
    }

    private void Avatar_LipSyncStateChanged(bool isOn) => Show();
}

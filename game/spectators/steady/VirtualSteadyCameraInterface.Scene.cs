using QuillfenVR;
using QuillfenVR.Teleportation;

namespace VirtualSteadyCamera;

/// <summary>Who is in the picture, with what face, and where.</summary>
public partial class VirtualSteadyCameraInterface
{
    private const string MuteVOKey = "TSC_MVO", DefaultFace = "Default";

    private static readonly PlayerAvatarEmote[] emoteAnimations = [
        PlayerAvatarEmote.Idle, PlayerAvatarEmote.Happy, PlayerAvatarEmote.Drinking, PlayerAvatarEmote.Horrified, PlayerAvatarEmote.Eating,
        PlayerAvatarEmote.Surprised, PlayerAvatarEmote.Concussed, PlayerAvatarEmote.Dubious, PlayerAvatarEmote.Barfing,
    ];

    [Authored] private Toggle muteVOToggle, hideBotsToggle;
    [Authored] private DropDown avatarFaceDropdown;
    [Authored] private TeleportZoneButton teleportZoneButtonPrefab;
    [Authored] private Transform teleportZoneButtonContents;

    private readonly List<TeleportZoneButton> teleportZoneButtons = [];
    private LensRequest<PlayerAvatarEmote> emoteRequest;
    private bool lipSyncerEnabled;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    private void SetUpScene()
    {
        emoteRequest = new(this, PlayerAvatarEmote.Idle);
        avatarFaceDropdown.Choices = [DefaultFace, .. emoteAnimations.Select(static e => e.ToString())];
        avatarFaceDropdown.OnChanged += MakeFace;
        muteVOToggle.OnChanged += MuteVoices;
        hideBotsToggle.OnChanged += HideBots;
    }

    private void TidyScene() => (muteVOToggle.IsOn, hideBotsToggle.IsOn, avatarFaceDropdown.Index) = (false, false, 0);

    private void MuteVoices(bool isMuted)
    {
        ChannelMute.Set(this, ChannelMute.Voices, isMuted);
        if (!IsOn) return;

        Settings.Set(MuteVOKey, isMuted ? 1 : 0);
        Settings.Flush();
    }

    private void HideBots(bool areHidden)
    {
        if (BotManager.Instance) BotManager.Instance.ShowBotVisuals(!areHidden);
    }

    /// <summary>A face that is made on purpose doesn't talk.</summary>
    private void MakeFace(int index)
    {
        if (Avatar is not { } avatar || !avatar) return;

        avatar.EmoteLens.RemoveRequest(emoteRequest);
        if (index == 0)
        {
            avatar.EnableLipSync(lipSyncerEnabled);
            return;
        }
        if (emoteRequest.value == PlayerAvatarEmote.Idle) lipSyncerEnabled = avatar.LipSyncerEnabled;
        avatar.EnableLipSync(false);
        emoteRequest.value = emoteAnimations[index - 1];
        avatar.EmoteLens.AddRequest(emoteRequest);
    }

    /// <summary>Only where the ways are open.</summary>
    private void ListPlaces()
    {
        int used = 0;
        foreach (var zone in TeleportManager.Instance.GetReachableZones())
        {
            if (zone.PointType == TeleportZone.TeleportPointTypes.SceneLink) continue;

            if (used == teleportZoneButtons.Count)
            {
                teleportZoneButtons.Add(teleportZoneButtonPrefab.Copy(teleportZoneButtonContents));
                teleportZoneButtons[^1].Clicked += GoTo;
            }
            teleportZoneButtons[used].Data = zone;
            teleportZoneButtons[used++].Show(true);
        }
        for (; used < teleportZoneButtons.Count; used++) teleportZoneButtons[used].Show(false);
    }

    private static void GoTo(TeleportZone zone)
    {
        if (zone) TeleportManager.Instance.Teleport(zone, instant: false);
    }
}

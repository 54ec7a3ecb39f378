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

    /// <summary>Costumes for the film. The player's own clothes are put on again in the end.</summary>
    [Authored] private AvatarCustomization[] avatarCustomizations = [];

    private readonly List<TeleportZoneButton> teleportZoneButtons = [];
    private LensRequest<PlayerAvatarEmote> emoteRequest;
    private bool lipSyncerEnabled;
    private AvatarCustomizationData ownClothes;
    private int currentAvatarIndex = -1;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    private void SetUpScene()
    {
        emoteRequest = new(this, PlayerAvatarEmote.Idle);
        avatarFaceDropdown.Choices = [DefaultFace, .. emoteAnimations.Select(static e => e.ToString())];
        avatarFaceDropdown.OnChanged += MakeFace;
        muteVOToggle.OnChanged += MuteVoices;
        hideBotsToggle.OnChanged += HideBots;
    }

    private void TidyScene()
    {
        (muteVOToggle.IsOn, hideBotsToggle.IsOn, avatarFaceDropdown.Index) = (false, false, 0);
        if (ownClothes is not null && Avatar) Avatar.ApplyCustomizationData(ownClothes, saveChange: true);
        (ownClothes, currentAvatarIndex) = (null, -1);
    }

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        if (!IsOn || keys.IsTyping) return;

        if (keys[Key.J].WentDown) ChangeClothes(currentAvatarIndex + 1);
        else if (keys[Key.L].WentDown) ChangeClothes(currentAvatarIndex - 1);
    }

    /// <summary>After the last costume comes the first, and the other way round.</summary>
    private void ChangeClothes(int index)
    {
        ownClothes ??= Avatar.CustomizationData.Copy();
        currentAvatarIndex = index < 0 ? avatarCustomizations.Length - 1 : index % avatarCustomizations.Length;
        Avatar.ApplyCustomizationData(avatarCustomizations[currentAvatarIndex].Data, saveChange: true);
    }

    private void MuteVoices(bool isMuted)
    {
        ChannelMute.Set(this, ChannelMute.Voices, isMuted);
        if (!IsOn) return;

        Settings.Set(MuteVOKey, isMuted ? 1 : 0);
        Settings.Flush();
    }

    private void HideBots(bool areHidden)
    {
        BotManager.Instance?.ShowBotVisuals(!areHidden);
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

    /// <summary>Only where the ways are open; those that lead farther away come last.</summary>
    private void ListPlaces()
    {
        int used = 0;
        foreach (var zone in TeleportManager.Instance.GetReachableZones().OrderBy(static z => z.PointType == TeleportZone.TeleportPointTypes.SceneLink))
        {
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

/*
 * Holds the part of the film-maker's card that changes the scene: sound, costumes, faces, bots,
 * the board, and the lists of places to go. SetUpScene runs once and ties the controls to their
 * handlers; after that, TurnOn calls PrepareScene when filming begins and TidyScene when it ends.
 * TidyScene undoes the changes mostly by setting the controls back, so that the same handlers do
 * the work. IsOn is already false by then, and Mute relies on this to leave the saved choices
 * alone.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;
using Spectator;

namespace VirtualSteadyCamera;

/// <summary>Who is in the picture, with what face, and where.</summary>
public partial class VirtualSteadyCameraInterface
{
    private const string MuteMusicKey = "TSC_MM", MuteVOKey = "TSC_MVO", DefaultFace = "Default";

    /// <summary>
    /// The order is that of the drop-down, shifted by one because DefaultFace comes first there.
    /// </summary>
    private static readonly PlayerAvatarEmote[] emoteAnimations = [
        PlayerAvatarEmote.Idle, PlayerAvatarEmote.Happy, PlayerAvatarEmote.Drinking, PlayerAvatarEmote.Horrified, PlayerAvatarEmote.Eating,
        PlayerAvatarEmote.Surprised, PlayerAvatarEmote.Concussed, PlayerAvatarEmote.Dubious, PlayerAvatarEmote.Barfing,
    ];

    [Authored] private Toggle muteMusicToggle, muteVOToggle, hideAvatarToggle, hideBotsToggle, hideGraphToggle;
    [Authored] private SpectatorInterface onlookers;

    /// <summary>A row that is there only where there is such a board.</summary>
    [Authored] private SceneObject hideGraphRow;
    [Authored] private UniqueObjectData productivityGraphId;
    [Authored] private DropDown avatarFaceDropdown;
    [Authored] private TeleportZoneButton teleportZoneButtonPrefab;
    [Authored] private SceneGroupButton sceneGroupButtonPrefab;
    [Authored] private Transform teleportZoneButtonContents, sceneGroupButtonContents;

    /// <summary>Costumes for the film. The player's own clothes are put on again in the end.</summary>
    [Authored] private AvatarCustomization[] avatarCustomizations = [];

    private readonly List<TeleportZoneButton> teleportZoneButtons = [];
    private readonly List<SceneGroupButton> sceneGroupButtons = [];

    /// <summary>What moves on stages, and was hidden with the hosts.</summary>
    private readonly List<ClipPlayer> hiddenStageAnimations = [];
    /// <summary>
    /// One request, used for each face in turn: MakeFace withdraws it, changes its value and hands
    /// it in again.
    /// </summary>
    private LensRequest<PlayerAvatarEmote> emoteRequest;
    /// <summary>
    /// Whether the avatar's lips moved with speech when filming began; MakeFace goes back to this
    /// for the default face.
    /// </summary>
    private bool lipSyncerEnabled;
    /// <summary>
    /// Null until the first costume is put on, which tells TidyScene whether there is anything to
    /// give back.
    /// </summary>
    private AvatarCustomizationData ownClothes;
    /// <summary>
    /// -1 means no costume yet, so J begins with the first one and L with the last.
    /// </summary>
    private int currentAvatarIndex = -1;

    private static PlayerAvatarController Avatar => Rig.Head.Avatar;
    /// <summary>
    /// Can be null, which is why Graph compares the result with true instead of using it directly.
    /// </summary>
    private static UniqueObjectManager UniqueObjects => UniqueObjectManager.Instance;

    /// <summary>Few places have one.</summary>
    private ProductivityBoard Graph =>
        UniqueObjects?.UniqueObjectExists(productivityGraphId) == true ? UniqueObjects.GetComponentByUniqueObjectData<ProductivityBoard>(productivityGraphId) : null;

    /// <summary>
    /// Called once from OnCreated. These handlers stay tied while the component is disabled, so
    /// OnDisabled can still tidy up through them.
    /// </summary>
    private void SetUpScene()
    {
        emoteRequest = new(this, PlayerAvatarEmote.Idle);
        avatarFaceDropdown.Choices = [DefaultFace, .. emoteAnimations.Select(static e => e.ToString())];
        avatarFaceDropdown.OnChanged += MakeFace;
        muteMusicToggle.OnChanged += isOn => Mute(ChannelMute.Music, MuteMusicKey, isOn);
        muteVOToggle.OnChanged += isOn => Mute(ChannelMute.Voices, MuteVOKey, isOn);
        hideAvatarToggle.OnChanged += onlookers.HideAvatarInFilm;
        hideBotsToggle.OnChanged += HideBots;
        hideGraphToggle.OnChanged += HideGraph;
    }

    private void PrepareScene()
    {
        lipSyncerEnabled = Avatar is { LipSyncerEnabled: true };
        muteMusicToggle.IsOn = Settings.GetInt(MuteMusicKey) == 1;
        muteVOToggle.IsOn = Settings.GetInt(MuteVOKey) == 1;
        ListPlaces();
    }

    private void TidyScene()
    {
        // Setting the toggles back lifts the mutes and shows avatar, bots and board again. The
        // saved mute choices survive, as Mute stores nothing while IsOn is false.
        muteMusicToggle.IsOn = muteVOToggle.IsOn = hideAvatarToggle.IsOn = hideBotsToggle.IsOn = hideGraphToggle.IsOn = false;
        // Entry 0 is the default face, so this also withdraws the emote and restores the lip sync.
        avatarFaceDropdown.Index = 0;
        // Costumes were applied with saveChange, so the player's own clothes must be saved again
        // too, or the last costume would remain stored.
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
        // Copied before the first costume only; later changes must not take a costume for the
        // player's own clothes.
        ownClothes ??= Avatar.CustomizationData.Copy();
        // With three costumes, J on the last gives 3 % 3 = 0, the first; L on the first gives -1
        // and so 2, the last. L before any costume gives -2, which also leads to the last.
        currentAvatarIndex = index < 0 ? avatarCustomizations.Length - 1 : index % avatarCustomizations.Length;
        Avatar.ApplyCustomizationData(avatarCustomizations[currentAvatarIndex].Data, saveChange: true);
    }

    private void Mute(string channel, string key, bool isMuted)
    {
        // Comes before the check of IsOn, so that a mute can still be lifted while filming ends.
        ChannelMute.Set(this, channel, isMuted);
        if (!IsOn) return;

        Settings.Set(key, isMuted ? 1 : 0);
        Settings.Flush();
    }

    /// <summary>
    /// Shows first whatever an earlier call hid, then gathers anew if bots are to be hidden.
    /// Teleported can therefore repeat the call with the same value to catch the stages of the new
    /// place.
    /// </summary>
    private void HideBots(bool areHidden)
    {
        BotManager.Instance?.ShowBotVisuals(!areHidden);
        foreach (var animation in hiddenStageAnimations)
        {
            // The animation may have been destroyed along with its scene since it was hidden.
            if (!animation) continue;

            animation.SceneObject.SetActive(true);
            animation.Play();
        }
        hiddenStageAnimations.Clear();
        if (!areHidden) return;

        // Only figures that are active now are noted, so one that was already hidden for another
        // reason isn't switched on later.
        foreach (var stage in World.Current.Scenes.FindAll<BrainControlledModule_BotStage>())
            if (stage.TryGet(out BrainControlledModule_Animation figure) && figure.Animation is { SceneObject.ActiveSelf: true } animation)
                hiddenStageAnimations.Add(animation);
        foreach (var animation in hiddenStageAnimations) animation.SceneObject.SetActive(false);
    }

    private void HideGraph(bool isHidden)
    {
        if (Graph is { } graph) graph.ShowVisuals(!isHidden);
    }

    /// <summary>A face that is made on purpose doesn't talk.</summary>
    private void MakeFace(int index)
    {
        if (Avatar.Alive is not { } avatar) return;

        // Withdrawn in either case, so that faces don't pile up and the default leaves no emote
        // behind.
        avatar.EmoteLens.RemoveRequest(emoteRequest);
        if (index == 0)
        {
            avatar.EnableLipSync(lipSyncerEnabled);
            return;
        }
        avatar.EnableLipSync(false);
        // Choice 5, for example, is emoteAnimations[4], Eating, since choice 0 is the default.
        emoteRequest.value = emoteAnimations[index - 1];
        avatar.EmoteLens.AddRequest(emoteRequest);
    }

    /// <summary>Only where the ways are open, those that lead farther away last; then whole regions, where the player has been.</summary>
    private void ListPlaces()
    {
        var scenes = MultiSceneController.Instance;
        // False sorts before true, so scene links go to the end; within both halves the order of
        // GetReachableZones remains.
        var nearFirst = TeleportManager.Instance.GetReachableZones().OrderBy(static z => z.PointType == TeleportZone.TeleportPointTypes.SceneLink);
        List(nearFirst, teleportZoneButtons, teleportZoneButtonPrefab, teleportZoneButtonContents, GoTo);
        List(scenes.SceneGroups.Where(g => g != scenes.CurrentSceneGroup && scenes.IsLoaded(g)), sceneGroupButtons, sceneGroupButtonPrefab, sceneGroupButtonContents, GoTo);
        hideGraphRow.SetActive(Graph is not null);
    }

    /// <summary>
    /// Reuses the buttons of earlier calls and copies the prefab only when they run out. With five
    /// buttons and three places, three are filled again and two hidden.
    /// </summary>
    private static void List<TButton, T>(IEnumerable<T> places, List<TButton> buttons, TButton prefab, Transform contents, Action<T> goThere) where TButton : DataButton<T>
    {
        int used = 0;
        foreach (var place in places)
        {
            if (used == buttons.Count)
            {
                buttons.Add(prefab.Copy(contents));
                // Tied once, when the button is made. Doing it on each call would make one click
                // travel several times.
                buttons[^1].Clicked += goThere;
            }
            buttons[used].Data = place;
            buttons[used++].Show(true);
        }
        for (; used < buttons.Count; used++) buttons[used].Show(false);
    }

    private static void GoTo(TeleportZone zone)
    {
        // The zone may have been destroyed after the list was made.
        if (zone) TeleportManager.Instance.Teleport(zone, instant: false);
    }

    private static void GoTo(SceneGroupDefinition group)
    {
        // The list is renewed only at certain moments, so a click can come during a change of
        // scene or name the group one is already in; both are ignored.
        var scenes = MultiSceneController.Instance;
        if (!scenes.IsChangingScene && group != scenes.CurrentSceneGroup) scenes.DoSceneGroupTransition(group.Name);
    }
}

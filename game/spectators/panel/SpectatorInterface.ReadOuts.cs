/*
 * Fills the labels on build, platform and play area, turns scene names into titles, and brings the
 * clapper board to the player's zone. ShowReadOuts writes the texts first and then hides the
 * labels that have nothing to tell. The board is kept in a field, so that a later call moves it
 * and doesn't spawn a second one.
 */
using PSC;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Spectator;

/// <summary>What it says about the game, and the clapper board that it brings.</summary>
public partial class SpectatorInterface
{
    [Authored] private Label buildVersionLabel, platformLabel, roomSizeLabel, sceneTransitionLabel;
    [Authored] private ClapperBoardController clapperBoardPrefab;
    [Authored] private OneShotEffect spawnEffect;

    private ClapperBoardController clapperBoard;
    private string sceneTransitionFormat;

    /// <summary>Whoever plays with a mouse has no room to measure, and no headset to name.</summary>
    private void ShowReadOuts()
    {
        var build = FenBuildInfo.ChangesetUsedForThisBuild;
        buildVersionLabel.Text = "Build #" + (build is { } made ? made.number.ToString() : "UNKNOWN");
        platformLabel.Text = $"Platform: {FenPlatformManager.CurrentPlatform} ({FenPlatformManager.CurrentHardware})";
        var area = Input.Headset.PlayArea;
        roomSizeLabel.Text = FormattableString.Invariant($"Room Size: {Cut(area.x)}m X {Cut(area.y)}m ({LayoutName})");
        // Without build information the text says UNKNOWN, but the label is hidden anyway.
        buildVersionLabel.SceneObject.SetActive(build is not null);
        platformLabel.SceneObject.SetActive(area != Vector2.Zero);
        roomSizeLabel.SceneObject.SetActive(area != Vector2.Zero);

        // Cuts instead of rounding, so the room is not shown larger than it is: 2.999 becomes
        // 2.99.
        static float Cut(float metres) => MathF.Truncate(metres * 100f) / 100f;
    }

    /// <summary>
    /// A name that isn't listed is shown in quotes; "--" means that no configuration is active.
    /// </summary>
    private static string LayoutName => !Room.HasActiveConfiguration ? "--" : Room.ActiveRoom.Configuration.Name switch
    {
        "SteamVR_3Meter" or "Oculus_3Meter" => "Large",
        "SteamVR_2.5Meter" or "Oculus_2.5Meter" => "Medium",
        "SteamVR_2Meter" or "Oculus_2Meter" => "Small",
        var other => $"UNKNOWN: \"{other}\"",
    };

    /// <summary>
    /// Falls back in steps: the title, the controller's own name if the title is empty, and the
    /// given text if no controller has that name.
    /// </summary>
    internal static string TitleOf(string scene) =>
        Array.Find(World.Current.Scenes.FindAll<SceneController>(), c => c.SceneName == scene) is { } known
            ? known.SceneTitle.Length > 0
            ? known.SceneTitle
            : known.SceneName
            : scene;

    /// <summary>Over the player's place; always the same one.</summary>
    private void CallClapperBoard()
    {
        // Without a current zone there is no place for the board, so nothing happens.
        if (TeleportManager.Instance.CurrentZone.Alive is not { } zone) return;

        var place = zone.Position + Vector3.Up;
        if (!clapperBoard) clapperBoard = SpawnUtils.SpawnFromTemplate(clapperBoardPrefab, place, zone.Transform.Rotation, zone.GetTransientSceneRoot());
        else clapperBoard.Get<Body>().SetPose(place, zone.Transform.Rotation);
        OneShotEffectManager.Instance.PlayEffect(spawnEffect, place);
    }
}

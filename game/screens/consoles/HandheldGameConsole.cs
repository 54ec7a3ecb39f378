/*
 * Two requests in a lens decide whether the console runs: one wishes it on while a game is in, the
 * other wishes it off while the player is in another zone. Each new result goes through
 * SetTurnedOn, which shows or hides the game and reports it to the GameConsoleManager. The
 * VirodidevController that draws the game is shared by all consoles of a world, so a console must
 * let go of it when it turns off.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A console with a screen of its own. It plays while it holds a cartridge and the player is near; there is only one, the latest.</summary>
[Order(Wake = 1)] // after its screen
public class HandheldGameConsole : CartridgeConsole
{
    private const int Width = 320, Height = 240;

    private static readonly PerWorld<HandheldGameConsole> ExistingHandheldConsole = new();

    /// <summary>Made for the first console, and handed on from one to the next.</summary>
    private static readonly PerWorld<VirodidevController> HandheldVirodidev = new();

    [Authored] private VirodidevController handheldVirodidevPrefab;
    [Authored] private AudioSourceHelper[] contentAudioSources = [];
    [Authored] private MeshRenderer screenRenderer;
    [Authored] private Material screenOnMat, screenOffMat;
    [Authored] private OneShotEffect poof1FX;

    /// <summary>
    /// On needs at least one wish and no false one: with a game and the player near, the wishes are
    /// [true], so on; with the player away [true, false], so off; with no game and the player near
    /// there are none, so the default, off.
    /// </summary>
    private readonly LensManager<bool> turnedOnLens = new(static wishes => LensUtils.AllTrue(wishes, defaultValue: false));
    private LensRequest<bool> turnOnWithCartRequest, turnOffInOtherZoneRequest;
    private Material screenOnMatInstance;
    private RenderTarget screenRT;
    private bool wasTurnedOn;

    private static VirodidevController Virodidev => HandheldVirodidev.Value;

    /// <summary>Jobs have goals of their own.</summary>
    protected override bool CompletesGoals => !VEROdiravManager.IsAtWork;

    // ---- life ----
    protected override void OnCreated()
    {
        (turnOnWithCartRequest, turnOffInOtherZoneRequest) = (new(this, true), new(this, false));
        // A copy of its own, because the render texture is written into it and the authored
        // material is shared.
        screenOnMatInstance = new Material(screenOnMat);
        if (Virodidev == null)
        {
            HandheldVirodidev.Value = SpawnUtils.SpawnFromTemplate(handheldVirodidevPrefab, new Vector3(0f, -100f, 0f));
            World.Current.Scenes.Keep(Virodidev.SceneObject);
        }
        if (ExistingHandheldConsole.Value.Alive is { } old) old.Vanish();
        ExistingHandheldConsole.Value = this;
    }

    private void Vanish()
    {
        OneShotEffectManager.Instance.PlayEffect(poof1FX, Transform.Position, Transform.Rotation);
        Slot.ForceDetachChildren(playEffects: true);
        Destroy(SceneObject);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnTeleport += Teleport;
        turnedOnLens.OnEvaluate += TurnOnOrOff;
        // No teleport event tells of the zone the player is already in, so it is asked for here.
        Teleport(TeleportManager.Instance.CurrentZone, null);
        // Forced, because wasTurnedOn starts as false: a console that begins turned off would
        // otherwise skip setting its material and reporting its state.
        SetTurnedOn(turnedOnLens, force: true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        TeleportManager.Instance?.OnTeleport -= Teleport;
        turnedOnLens.OnEvaluate -= TurnOnOrOff;
        SetTurnedOn(false, force: true);
    }

    // ---- on and off ----
    protected override void GameChanged()
    {
        turnedOnLens.RemoveRequest(turnOnWithCartRequest); // off before it plays another one
        // If the request simply stayed, the lens would still say true, SetTurnedOn would return
        // early and the former game would go on. Game0 adds no request, so the console stays off.
        if (CurrentGameID != VirodidevContentID.Game0) turnedOnLens.AddRequest(turnOnWithCartRequest);
    }

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        // Compares the zone nearest to the console, not to the player, with the one the player has
        // come to.
        if (TeleportManager.Instance.GetNearestZoneInRegisteredNetworks(Transform.Position) == to) turnedOnLens.RemoveRequest(turnOffInOtherZoneRequest);
        else turnedOnLens.AddRequest(turnOffInOtherZoneRequest);
    }

    private void TurnOnOrOff(bool turnedOn) => SetTurnedOn(turnedOn, force: false);

    private void SetTurnedOn(bool turnedOn, bool force)
    {
        if (turnedOn == wasTurnedOn && !force) return;

        wasTurnedOn = turnedOn;
        foreach (var speaker in contentAudioSources) speaker.Stop();
        screenRenderer.SharedMaterial = turnedOn ? screenOnMatInstance : screenOffMat;
        if (turnedOn) ShowGame();
        else HideGame();
        if (!GameConsoleManager.Instance) return;

        GameConsoleManager.Instance.PowerStateChangedEvent(turnedOn);
        GameConsoleManager.Instance.ShowsGame(screenRenderer.Transform, turnedOn);
    }

    private void ShowGame()
    {
        // Kept if it exists, so a forced second call reuses the texture.
        screenRT ??= new RenderTarget(Width, Height) { Name = "HandheldGameScreen" };
        screenOnMatInstance.MainTexture = Virodidev.RenderCamera.Target = screenRT;
        Virodidev._SetAudioSources(contentAudioSources);
        Virodidev.ShowContent(CurrentGameID);
        Virodidev.SceneObject.SetActive(true);
    }

    private void HideGame()
    {
        // Without a texture this console is showing nothing, and must not switch off the shared
        // controller, which another console may be using.
        if (screenRT is null) return;

        if (Virodidev != null)
        {
            Virodidev.ShowContent(VirodidevContentID.None);
            Virodidev.SceneObject.SetActive(false);
            // The camera and the material let go of the texture before it is destroyed.
            Virodidev.RenderCamera.Target = null;
        }
        screenOnMatInstance.MainTexture = null;
        Destroy(screenRT);
        screenRT = null;
    }
}

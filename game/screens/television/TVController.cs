using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>The television: shows the channel of its dial, or what the recorder or the console beside it plays.</summary>
/// <remarks>Here: power and what is on. Beside it: Reception (aerials and volume).</remarks>
[Order(Wake = 1)] // after its screen
public partial class TVController : Component, ISetByHand
{
    private const int Width = 320, Height = 240;

    [Authored] private bool startTurnedOn;

    /// <summary>Its positions are the channels.</summary>
    [Authored] private GrabbableHinge channelDial;
    [Authored] private PushableButton powerButton;
    [Authored] private MeshRenderer screenRenderer;
    [Authored] private Material screenOnMat, screenOffMat;

    /// <summary>Over the picture, while there is one.</summary>
    [Authored] private SceneObject screenOverlay;
    [Authored] private Text subtitleLabel;
    [Authored] private SpriteRenderer subtitleBackground;

    /// <summary>What it shows plays there.</summary>
    [Authored] private UniqueObjectData virodidevData;

    /// <summary>Nobody watches it from elsewhere.</summary>
    [Authored] private TeleportZoneData[] tvTeleportZoneData = [];

    private VirodidevController virodidev;
    private RenderTarget screenRT;

    /// <summary>It went off because nobody was there to watch it.</summary>
    private bool goesOnAgain;

    public bool IsOn { get; private set; }
    public bool IsShowingTape { get; private set; }
    public bool IsShowingGame { get; private set; }

    /// <summary>Counted from 0.</summary>
    public int SelectedChannel => Math.Max(channelDial.CurrentSnapIndex, 0);

    // ---- life ----
    protected override void OnCreated()
    {
        screenOnMat = new Material(screenOnMat);
        screenRenderer.SharedMaterial = screenOffMat;
        PrepareReception();
    }

    protected override void OnStarted()
    {
        StartReception();
        if (startTurnedOn) TurnOn();
    }

    protected override void OnEnabled()
    {
        channelDial.OnSnapIndexSelected += ChannelSelected;
        powerButton.OnButtonPushed += Switch;
        ListenToReception();
        TeleportManager.Instance?.OnTeleport += Teleport;
        Start(GoOnAgain());
    }

    protected override void OnDisabled()
    {
        channelDial.OnSnapIndexSelected -= ChannelSelected;
        powerButton.OnButtonPushed -= Switch;
        IgnoreReception();
        TeleportManager.Instance?.OnTeleport -= Teleport;
        if (IsShowingTape) ShowSelectedChannel(); // the recorder ends, too
        goesOnAgain |= IsOn;
        TurnOff();
    }

    protected override void OnDestroyed() => ReleaseMusic();

    /// <summary>It may wake later than the television.</summary>
    private VirodidevController Virodidev
    {
        get
        {
            if (virodidev != null) return virodidev;

            virodidev = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<VirodidevController>(virodidevData);
            virodidev._SetAudioSources(contentAudioSources);
            virodidev._SetupSubtitleLabel(subtitleLabel, subtitleBackground);
            return virodidev;
        }
    }

    // ---- power ----
    float ISetByHand.NormalizedAxisValue => IsOn || goesOnAgain ? 1f : 0f;

    public void Restore(float normalizedValue)
    {
        goesOnAgain = normalizedValue > 0f;
        if (IsActive) Start(GoOnAgain());
    }

    private IEnumerator GoOnAgain()
    {
        yield return null; // what it shows may wake later

        if (goesOnAgain && IsPlayerCloseEnough()) TurnOn();
    }

    private void Switch(PushableButton button)
    {
        if (IsOn) TurnOff();
        else TurnOn();
    }

    public void TurnOn()
    {
        if (IsOn) return;

        (IsOn, goesOnAgain) = (true, false);
        screenRT = new RenderTarget(Width, Height) { Name = "TVControllerScreen" };
        screenOnMat.MainTexture = Virodidev.RenderCamera.Target = screenRT;
        screenRenderer.SharedMaterial = screenOnMat;
        if (Virodidev.CurrentContentID == VirodidevContentID.None) ShowSelectedChannel();
        Virodidev.SceneObject.SetActive(true);
        screenOverlay.SetActive(true);
        SetVolume(volumeDial.NormalizedAxisValue);
        Stop(showVolumeTextCoroutine);
        blackStaticAudioSource.Play();
        whiteStaticAudioSource.Play();
        DuckMusic(true);
        RefreshAntennae();
        if (IsShowingGame) ShowOnScreen("GAME");
    }

    public void TurnOff()
    {
        if (!IsOn) return;

        IsOn = false;
        if (virodidev != null)
        {
            virodidev.SceneObject.SetActive(false);
            virodidev.RenderCamera.Target = null;
        }
        screenRenderer.SharedMaterial = screenOffMat;
        screenOnMat.MainTexture = null;
        Destroy(screenRT);
        screenOverlay.SetActive(false);
        StopContentAudio();
        blackStaticAudioSource.Stop();
        whiteStaticAudioSource.Stop();
        DuckMusic(false);
        RefreshAntennae();
    }

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        if (goesOnAgain && IsPlayerCloseEnough()) TurnOn();
        else CheckIfForceOff();
    }

    public void CheckIfForceOff()
    {
        if (IsPlayerCloseEnough()) return;

        goesOnAgain |= IsOn;
        TurnOff();
    }

    public bool IsPlayerCloseEnough() => TeleportManager.Instance && tvTeleportZoneData.Contains(TeleportManager.Instance.CurrentZoneData);

    // ---- what is on ----
    private void ChannelSelected(GrabbableHinge dial, int channel)
    {
        if (!IsShowingTape && !IsShowingGame) ShowSelectedChannel();
    }

    /// <param name="show">Also on the screen, unless that shows a tape or a game.</param>
    public void SetChannel(int channel, bool show)
    {
        if (channel != SelectedChannel) channelDial.SetSnapIndex(channel, suppressEvents: !show);
        else if (show) ChannelSelected(channelDial, channel);
    }

    public void ShowSelectedChannel()
    {
        var channel = VirodidevContentID.Channel1 + SelectedChannel;
        if (Virodidev.CurrentContentID != channel) StopContentAudio(); // what is on already goes on, and is heard
        IsShowingTape = IsShowingGame = false; // also after a tape, while the console is still on
        RefreshAntennae();
        Virodidev.ShowContent(channel);
        ShowOnScreen($"TV {SelectedChannel + 1}");
    }

    public void ShowTape(VHSTapeController tape)
    {
        IsShowingTape = true;
        SetStatic(0f, 0f);
        Virodidev.ShowContent(tape.ContentID);
        ShowOnScreen("VCR");
    }

    /// <summary>Called for a console that goes on with another cartridge, too.</summary>
    public void NotifyGameConsolePoweredOn(GameConsole console)
    {
        StopContentAudio();
        Virodidev.ShowContent(console.CurrentGameID);
        ShowOnScreen("GAME");
        SetStatic(0f, 0f);
        IsShowingGame = true;
        RefreshAntennae();
    }

    public void NotifyGameConsolePoweredOff() => ShowSelectedChannel();

    private void StopContentAudio()
    {
        foreach (var speaker in contentAudioSources) speaker.Stop();
    }
}

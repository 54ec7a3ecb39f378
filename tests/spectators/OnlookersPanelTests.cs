/*
 * Tests the spectator window by working its controls and then reading what they change elsewhere:
 * the spectator camera, the settings and the sound mixer. The constructor opens the Sports resort,
 * goes to the court and presses F4, so a test begins with the window open and another F4 closes
 * it. Controls are found by their path below the window's card.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Spectator;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Spectators;

/// <summary>The window that F4 opens.</summary>
public sealed class OnlookersPanelTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly SpectatorInterface window;

    public OnlookersPanelTests()
    {
        Resort.Open("Sports");
        world.GoTo("Sports/OnTheCourt");
        window = World.Current.Scenes.FindAll<SpectatorInterface>().Single();
        world.Press(Key.F4);
        Assert.True(window.IsOpen);
    }

    public void Dispose() => world.Dispose();

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;
    private T Find<T>(string path) where T : Component => window.Transform.Find("Card/" + path).Get<T>();

    [Fact]
    public void AClickOnItIsNoneIntoTheWorld()
    {
        // The grab input is read between press and release, first with the window open, then
        // closed. The second click proves that this input does hear the button at all.
        var grab = Assets.Load<DesktopControls>("Core/DesktopControls").grab;
        Assert.False(Click());
        world.Press(Key.F4);
        world.Step(2);
        Assert.True(Click());

        bool Click()
        {
            world.HoldButton(true);
            bool isHeard = grab.IsDown;
            world.HoldButton(false);
            return isHeard;
        }
    }

    [Fact]
    public void EachViewKeepsItsOwnAngle()
    {
        // Two angles are kept: 90 goes to S_TPS_FOV while the outside view shows, 45 to S_FPS_FOV
        // while the player's eyes do. The 60 in between shows that 90 did not leak over.
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Find<Slider>("Camera/Wide/Rail").Value = 90f;
        Assert.Equal(90f, Views.CameraFOV);

        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        Assert.Equal(60f, Views.CameraFOV);
        Find<TextField>("Camera/Wide/Number").Value = "45";
        Assert.Equal(45f, Views.CameraFOV);

        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: false);
        Assert.Equal((90f, 90f), (Views.CameraFOV, Find<Slider>("Camera/Wide/Rail").Value));
        Assert.Equal((90f, 45f), (Settings.GetFloat("S_TPS_FOV"), Settings.GetFloat("S_FPS_FOV")));
    }

    [Fact]
    public void WhoSeesWithThePlayersEyesIsAtTheNextPlaceAtOnce()
    {
        Views.ForceDefaultViewPoint(defaultToPlayerViewPoint: true);
        float behind = float.PositiveInfinity;
        // Measured inside the teleport event, since a camera that catches up later would look
        // right by the time GoTo returns. Infinity fails the range check if the event does not
        // come.
        TeleportManager.Instance.OnTeleport += (_, _) => behind = Vector3.Distance(Rig.CameraTransform.Position, ExternalCameraController.Instance.Transform.Position);
        world.GoTo("Sports/OnTheLawn");
        Assert.InRange(behind, 0f, 0.1f);
    }

    [Fact]
    public void AtCheckInNobodyLooksOn()
    {
        world.Press(Key.V);
        Assert.True(Views.ViewActive);
        world.TravelTo("TravelMuseum");
        world.Press(Key.V);
        Assert.False(Views.ViewActive || Find<Button>("Views/Shown").IsUsable);
    }

    [Fact]
    public void KeepsWhatThePlayerSwitchesWhileItIsOpen()
    {
        var captions = Find<Toggle>("Captions/Toggle");
        captions.IsOn = true;
        world.Press(Key.F4);
        // The window is closed by now, so this switch must not be stored: S_SC becomes 1, S_LS
        // stays 0.
        Find<Toggle>("Lips/Toggle").IsOn = true;
        Assert.Equal((1, 0), (Settings.GetInt("S_SC"), Settings.GetInt("S_LS")));
    }

    [Fact]
    public void WithoutTheBodyNobodySeesTheHandsEither()
    {
        var hands = Rig.Hands.SelectMany(static h => h.AllBelow<Renderer>()).ToArray();
        int seen = Seen();
        Assert.True(seen > 0);
        Find<Toggle>("Avatar/Toggle").IsOn = true;
        Assert.Equal(0, Seen());
        var watch = new SceneObject("Watch", Rig.Hands[0].InteractionHandController.Transform).Add<MeshRenderer>(); // put on since
        SpectatorInterfaceController.Instance.SetSpectating(true);
        Assert.False(IsSeen(watch));

        Find<Toggle>("Avatar/Toggle").IsOn = false;
        Assert.Equal(seen, Seen());

        int Seen() => hands.Count(IsSeen);
        // Layers is a bit mask: a part on layer 3 is seen if the mask contains 1 << 3 = 8.
        static bool IsSeen(Renderer part) => (ExternalCameraController.Instance.Camera.Layers & (1 << part.SceneObject.Layer)) != 0;
    }

    [Fact]
    public void MusicComesBackOnceNobodyWantsSilence()
    {
        var mixer = AudioManager.Instance.MixerSettings.SpatializerMixer;
        Assert.True(mixer.TryGet(ChannelMute.Music, out float before));
        Find<Toggle>("Music/Toggle").IsOn = true;
        // The test asks for silence in its own name beside the window. Lifting the window's wish
        // therefore leaves -80, and the old volume returns once this one goes too.
        ChannelMute.Set(this, ChannelMute.Music, isMuted: true);
        Find<Toggle>("Music/Toggle").IsOn = false;
        Assert.Equal(-80f, Volume());

        ChannelMute.Set(this, ChannelMute.Music, isMuted: false);
        Assert.Equal(before, Volume());

        float Volume() => mixer.TryGet(ChannelMute.Music, out float now) ? now : 0f;
    }

    [Fact]
    public void BringsAClapperBoard()
    {
        int before = Count();
        // Shift is reported directly so that it stays down over both presses of Slash, which
        // together may add only one board.
        Input.Keys.Report(Key.LeftShift, true);
        world.Press(Key.Slash);
        world.Press(Key.Slash);
        Input.Keys.Report(Key.LeftShift, false);
        Assert.Equal(before + 1, Count());

        static int Count() => World.Current.Scenes.FindAll<ClapperBoardController>().Length;
    }
}

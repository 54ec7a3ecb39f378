/*
 * Checks the television together with its button, static, tape recorder and game console. The
 * constructor sets the caption language before it opens the living room, then keeps the television
 * and the rig that shows its content. Tests work the machines by hand or through their methods,
 * let the world run for as long as the machine needs, and compare the rig's content with the words
 * on the screen.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Screens;

/// <summary>The television in the living room, and what is plugged into it.</summary>
public sealed class TelevisionTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly TVController tv;
    private readonly VirodidevController rig;

    public TelevisionTests()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("LivingRoom");
        world.Run(1f);
        tv = Find<TVController>("Television");
        rig = Find<VirodidevController>("Rig");
    }

    public void Dispose() => world.Dispose();

    private static string Words(string label) => Find<Engine.Text>(label) is { SceneObject.ActiveInHierarchy: true } text ? text.Value : "";

    /// <summary>
    /// Does not take the item off an earlier parent, so one that sits in a rack has to be detached
    /// by the caller first. The two steps let the machine notice it.
    /// </summary>
    private void Insert(Component item, Component machine)
    {
        item.GetBelow<AttachPoint>().ForceAttachTo(machine.GetBelow<AttachPoint>(), playEffects: false, mute: true);
        world.Step(2);
    }

    [Fact]
    public void OneClicksItOnAndItGoesOffWhenOneLeaves()
    {
        var button = Find<PushableButton>("TvButton").Transform.Position;
        var lemon = Assets.Load<PickupableItem>("Items/Lemon").Copy(button + new Vector3(0f, -0.1f, 0f), Quaternion.Identity); // in the hand's way
        // Kinematic, so that it stays in the air below the button and neither falls nor is pushed
        // aside.
        lemon.Rigidbody.IsKinematic = true;
        world.Press(button, frames: 150);
        Assert.True(tv.IsOn && rig.IsActive);
        // Channels count from zero here, while names and label count from one: 3 is Channel4 and
        // reads TV 4.
        tv.SetChannel(3, show: true);
        Assert.Equal((VirodidevContentID.Channel4, "TV 4"), (rig.CurrentContentID, Words("Channel")));
        world.Run(2.2f);
        Assert.Equal("", Words("Channel"));

        world.GoTo("GuestRoom/InMyRoom");
        world.Run(1f);
        Assert.False(tv.IsOn || rig.IsActive);
    }

    [Fact]
    public void StaticDrownsTheSound()
    {
        tv.TurnOn();
        tv.SetBlackStaticIntensity(0.25f); // .2, and the other .8
        tv.SetWhiteStaticIntensity(0.75f);
        // Bars are twelfths of the volume, rounded down: 0.99 x 12 = 11.88 shows 11, and zero
        // shows MUTE. The show gets half the volume and the two kinds of static share the other
        // half, 0.2 and 0.8 of it: at full volume 0.5, 0.1 and 0.4.
        foreach (var (volume, text, show, dark, bright) in new[]
                 {
                     (1f, "VOL ||||||||||||", 0.5f, 0.1f, 0.4f), (0.99f, "VOL |||||||||||", 0.495f, 0.099f, 0.396f),
                     (0.5f, "VOL ||||||", 0.25f, 0.05f, 0.2f), (0f, "MUTE", 0f, 0f, 0f),
                 })
        {
            tv.SetVolume(volume);
            Assert.Equal(text, Words("Loudness"));
            Assert.Equal((show, dark, bright), (VolumeOf("Speaker"), VolumeOf("Rumble"), VolumeOf("Hiss")));
        }

        // Rounded to three places, so that the products can be compared exactly.
        float VolumeOf(string speaker) => MathF.Round(tv.Transform.Find(speaker).Get<AudioSourceHelper>().Volume, 3);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ATapePlaysAndComesOutAgain(bool isConsoleOn)
    {
        // Zero on this hinge is the console switched on, and one is off. The tape must win the
        // screen in both cases.
        if (isConsoleOn) Find<GameConsole>("Console").GetBelow<GrabbableHinge>().SetNormalizedAxisValue(0f);
        var tape = Find<VHSTapeController>("SleepTape");
        // Makes the tape short, so that the test can sit through it; its Duration is used for the
        // wait below.
        tape.Setup(tape.Get<WorldItem>().Data, "Short", tape.ContentID, 1f);
        Insert(tape, Find<VCRController>("Recorder"));
        world.Run(1.4f);
        // Once the tape is in, it has turned the television on by itself and cannot be grabbed
        // until it comes out.
        Assert.Equal((true, tape.ContentID, false), (tv.IsOn, rig.CurrentContentID, tape.Get<GrabbableItem>().Enabled));

        tv.SetChannel(2, show: true); // only the dial moves
        Assert.Equal(tape.ContentID, rig.CurrentContentID);
        world.Run(tape.Duration);
        // The dial was turned to 2 during the tape, and that channel appears when the tape ends,
        // even with the console on.
        Assert.Equal(VirodidevContentID.Channel3, rig.CurrentContentID);
        world.Run(1.4f);
        // The screen changes first; the tape needs this further time to come out before a hand can
        // take it.
        Assert.True(tape.Get<GrabbableItem>().Enabled);
        Find<GameConsole>("Console").GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
        world.Step();
        Assert.True(tv.Transform.Find("Speaker").Get<AudioSourceHelper>().IsPlaying); // the channel's one sound, over and over
        tv.SetChannel(1, show: true);
        Assert.Equal(VirodidevContentID.Channel2, rig.CurrentContentID);
        Assert.True(Find<TVAntennaController>("LeftAerial").GetBelow<Collider>().Enabled); // to be tilted for it
    }

    [Theory] // where one points at the recorder: metres to the right and into the gap below the television
    [InlineData(-0.04f, 0.04f)]
    [InlineData(-0.04f, 0.12f)]
    [InlineData(-0.25f, 0.1f)]
    [InlineData(0.25f, 0.02f)]
    public void ATapeLetGoOverTheRecorderGoesIntoIt(float right, float ahead)
    {
        var (tape, recorder) = (Find<VHSTapeController>("SleepTape"), Find<VCRController>("Recorder"));
        world.Take(tape);
        // The target is in the recorder's own space, and ahead counts from 0.22 in front of its
        // origin: 0.04 gives z = -0.18 and 0.12 gives -0.1. Points 0.25 to either side must work
        // as well.
        world.PutOn(recorder.Transform.ToWorldPoint(new(right, 0.142f, ahead - 0.22f)));
        world.Run(1f);
        Assert.Equal(recorder.Get<AttachItem>(), tape.Get<AttachItem>().ParentItem);
    }

    [Fact]
    public void ChannelsAndTapesOfASingleSoundMove()
    {
        tv.TurnOn();
        foreach (var id in new[] { VirodidevContentID.Channel3, VirodidevContentID.Channel4, VirodidevContentID.TapeA, VirodidevContentID.TapeB, VirodidevContentID.TapeC })
        {
            var show = rig.ShowContent(id);
            world.Step();
            // The id goes into the message, because the loop would not otherwise tell which show
            // failed.
            Assert.True(show.Get<ClipPlayer>().IsPlaying, $"{id} stands still");
        }
    }

    [Fact]
    public void ACartridgeIsPlayedWithTheStick()
    {
        tv.TurnOn();
        var (console, cartridge) = (Find<GameConsole>("Console"), Find<GameCartridge>("GridCartridge"));
        console.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(0f);
        world.Run(0.1f);
        // A console that is on without a cartridge shows Game0, and the screen names its input
        // GAME.
        Assert.Equal((VirodidevContentID.Game0, "GAME"), (rig.CurrentContentID, Words("Channel")));

        cartridge.GetBelow<AttachPoint>().ForceDetachFromParent(playEffects: false, mute: true); // from its rack
        Insert(cartridge, console);
        var game = (VozaRVirodidevContentController)rig.CurrentContent;
        world.Run(2.1f);
        world.Take(Find<GrabbableItem>("JoyHandle"));
        Push(0f, 60f);
        Assert.Equal(VozaRGameState.game, game.GameState);
        int tiles = game.GetBelow<VozaRGrid>().ActiveTiles.Count;
        // Twice as far as the first push and the other way, so the stick crosses its middle and
        // leans to the opposite side: 60 - 120 = -60.
        Push(0f, -120f);
        Assert.NotEqual(tiles, game.GetBelow<VozaRGrid>().ActiveTiles.Count);
        // The last round, i = 29, is odd and presses D. Nothing runs after that key is released,
        // so the stick is read while it still leans right, and must be near 1 with no drift from
        // thirty changes.
        for (int i = 0; i < 30; i++) Lean(i % 2 == 0 ? Key.A : Key.D);
        Assert.InRange(ConsoleGame.Stick.x, 0.9f, 1f); // however long it was played with

        cartridge.GetBelow<AttachPoint>().ForceDetachFromParent(playEffects: false, mute: true);
        // Without its cartridge the console is still on, so the empty picture returns at once;
        // only switching it off brings back the channel.
        Assert.Equal(VirodidevContentID.Game0, rig.CurrentContentID);
        console.GetBelow<GrabbableHinge>().SetNormalizedAxisValue(1f);
        world.Run(0.1f);
        Assert.Equal(VirodidevContentID.Channel1, rig.CurrentContentID);

        void Lean(Key key)
        {
            Input.Keys.Report(key, true);
            world.Run(0.3f);
            Input.Keys.Report(key, false);
        }

        void Push(float x, float y)
        {
            Input.Mouse.ReportMove(default, new Vector2(x, y));
            world.Run(0.7f);
        }
    }
}

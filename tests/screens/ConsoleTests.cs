/*
 * Checks how cartridges start games on the pocket and living-room consoles, and how joysticks turn
 * a hand's or the keyboard's push into one input vector. The constructor opens the living room and
 * lets a second pass, so a test starts from a settled room and looks up what it needs by name.
 * Input goes in through the simulated pointer, keys or direct attachment, then the world must be
 * stepped before results are read. Dispose ends the world that a test has used.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Screens;

/// <summary>Cartridges, the console in the hand, and the sticks that all games listen to.</summary>
public sealed class ConsoleTests : IDisposable
{
    private readonly TestWorld world = new();

    public ConsoleTests()
    {
        Resort.Open("LivingRoom");
        world.Run(1f);
    }

    public void Dispose() => world.Dispose();

    /// <summary>
    /// Attaches by force, without pointer or hand. The plug has to leave its rack first, because it
    /// is then given a new parent; effects and sound are off for both moves.
    /// </summary>
    private static void Insert(Component cartridge, Component console)
    {
        var plug = cartridge.GetBelow<AttachPoint>();
        plug.ForceDetachFromParent(playEffects: false, mute: true); // from its rack
        plug.ForceAttachTo(console.GetBelow<AttachPoint>(), playEffects: false, mute: true);
    }

    [Fact]
    public void ThePocketConsolePlaysNearThePlayerAndThereIsOnlyOne()
    {
        var console = Find<HandheldGameConsole>("Handheld");
        var cartridge = Find<GameCartridge>("GridCartridge");
        // The rig is still inactive here, so the search has to include inactive objects. Having no
        // parent tells it apart from rigs that sit inside something else, and Single fails if two
        // such rigs exist.
        var rig = World.Current.Scenes.FindAll<VirodidevController>(includeInactive: true).Single(static r => r.Transform.Parent == null);
        Assert.False(rig.IsActive);
        Insert(cartridge, console);
        Assert.Equal((true, VirodidevContentID.Game0x800), (rig.IsActive, rig.CurrentContentID));
        Assert.True(IsDone("GamePlayed"));

        world.GoTo("LivingRoom/AtMyTapes");
        Assert.False(rig.IsActive);
        world.GoTo("LivingRoom/InMyLivingRoom");
        Assert.True(rig.IsActive);

        // A second pocket console replaces the first: after three steps the old one is destroyed,
        // while its cartridge survives, detached, and the rig goes back to sleep.
        Assets.Load<SceneObject>("LivingRoom/Handheld").Copy(console.Transform.Position + Vector3.Up, Quaternion.Identity);
        world.Step(3);
        Assert.True(console == null && cartridge != null && !cartridge.Get<AttachItem>().HasParent && !rig.IsActive);
    }

    [Fact]
    public void TheNextCartridgeSendsTheLastOneBackToItsRack()
    {
        var console = Find<GameConsole>("Console");
        var rack = Find<AttachItem>("Cartridges");
        (string, VirodidevContentID)[] games =
        [
            ("SkateCartridge", VirodidevContentID.GameDerEvidov),
            ("FishCartridge", VirodidevContentID.GameRaraVuvovi),
            ("CrabCartridge", VirodidevContentID.GameA),
        ];
        foreach (var (name, id) in games)
        {
            world.PointAt(Find<GameCartridge>(name).Transform.ToWorldPoint(new(0f, 0.055f, 0f)), 110);
            world.HoldButton(true);
            world.Run(0.7f); // a step away
            world.PutOn(console.GetBelow<AttachPoint>().Transform.Position);
            // The rack's count stays at 7 through the loop, because one cartridge is out each
            // time. Were the last one not sent back, the second round would already read 6.
            Assert.Equal((id, 7), (console.CurrentGameID, rack.GetNumAttachedChildren()));
        }
    }

    [Fact]
    public void TheKeysThatWalkLeanAStickInTheHand()
    {
        var stick = Find<JoyStickController>("Joystick");
        var eyes = Rig.HMDCamera.Transform;
        world.PointAt(stick.StickGrabbable.Transform.ToWorldPoint(new(0f, 0.12f, 0f)), 110);
        world.HoldButton(true);
        world.Run(1f);
        // Taken before the keys go down, so that the final check can show that they leaned the
        // stick and did not walk the player: the eyes may drift by 2 cm at most.
        var place = eyes.Position;
        foreach (var (key, way) in new[] { (Key.D, Vector2.Right), (Key.W, Vector2.Up) })
        {
            Input.Keys.Report(key, true);
            world.Step(20);
            Input.Keys.Report(key, false);
            // The held stick only has to come near the full lean, within 0.15 of (1, 0) for D and
            // of (0, 1) for W, and as near to rest again after release.
            Assert.InRange(Vector2.Distance(way, stick.InputVector), 0f, 0.15f);
            world.Step(20);
            Assert.InRange(stick.InputVector.Length, 0f, 0.15f);
        }
        world.HoldButton(false);
        Assert.InRange(Vector3.Distance(place, eyes.Position), 0f, 0.02f);
    }

    [Fact]
    public void TheKeysThatWalkLeanTheStickOfThePocketConsoleInTheHandWhileItPlays()
    {
        var console = Find<HandheldGameConsole>("Handheld");
        var stick = console.Get<JoyStickController>();
        Insert(Find<GameCartridge>("GridCartridge"), console);
        world.Take(stick.Pickupable);
        world.Run(1f);
        var place = Rig.HMDCamera.Transform.Position;
        foreach (var (key, way) in new[] { (Key.D, Vector2.Right), (Key.W, Vector2.Up) })
        {
            Input.Keys.Report(key, true);
            world.Step(30);
            // Stricter than for the stick on its stand: within 0.01 of the full lean after 30
            // steps, and exactly zero 30 steps after release.
            Assert.InRange(Vector2.Distance(way, stick.InputVector), 0f, 0.01f);
            Input.Keys.Report(key, false);
            world.Step(30);
            Assert.Equal(Vector2.Zero, stick.InputVector);
        }
        Assert.InRange(Vector3.Distance(place, Rig.HMDCamera.Transform.Position), 0f, 0.02f);
    }

    [Fact]
    public void SticksAddUpAndSpringBack()
    {
        var first = Find<JoyStickController>("Joystick");
        var second = Assets.Load<SceneObject>("LivingRoom/Joystick").Copy(first.Transform.Position + (Vector3.Right * 2f), Quaternion.Identity).Get<JoyStickController>();
        world.Step();
        Lean(first, 20f);
        world.Step();
        Assert.InRange(GameConsoleManager.Instance.GetJoystickInputVector().x, 0.35f, 0.45f);

        Lean(first, 45f);
        Lean(second, 45f);
        world.Step();
        // Two full leans to the right would add up to 2, yet the shared vector stops at 1.
        // Opposite leans cancel out to 0.
        Assert.Equal(1f, GameConsoleManager.Instance.GetJoystickInputVector().x, 0.001f);
        // Both sticks are set anew before the step, since a stick left alone springs back and
        // would no longer stand at 45 degrees.
        Lean(first, 45f);
        Lean(second, -45f);
        world.Step();
        Assert.Equal(0f, GameConsoleManager.Instance.GetJoystickInputVector().x, 0.001f);
        world.Run(0.26f);
        Assert.Equal(Vector2.Zero, first.InputVector);

        // Turns the handle directly, past any hand. The angle is negated so that positive degrees
        // give a positive x.
        static void Lean(JoyStickController stick, float degrees) => stick.StickGrabbable.Transform.LocalRotation = Quaternion.Euler(0f, 0f, -degrees);
    }
}

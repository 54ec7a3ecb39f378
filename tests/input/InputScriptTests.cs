/*
 * Plays short input scripts and checks, frame by frame, what the input devices then report.
 * Scripts name a frame, a device and its new state; a world step moves them on by one frame.
 * Covered are timing, mouse movement, aiming at named things and the faults of malformed text.
 */
namespace Tidewick.Tests;

public sealed class InputScriptTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void PlaysByFrame()
    {
        // "+2" counts from the entry before it, so it means frame 4, and the tap on F is down for
        // that frame alone.
        Play("""
            0:  { head: { at: [0 1 0] } }
            2:  { right: { at: [0 1 1] grip: down } keys: { W: down } type: hi }
            +2: { right: { at: [0 1 2] in: 4 } keys: { F: tap } }
            5:  { right: { turn: 90 trigger: .4 } keys: { W: up } }
            """);

        var grip = "";
        var height = new List<float>();
        for (int frame = 0; frame < 10; frame++)
        {
            world.Step();
            grip += Input.RightHand[HandControl.Grip].IsDown ? '1' : '0';
            // The way from 1 to 2 follows 3t² - 2t³: a quarter of the time gives 0.156, half gives
            // 0.5, three quarters 0.844.
            height.Add(MathF.Round(Input.RightHand.Position.z, 3));
            Assert.Equal(frame is >= 2 and < 5, Input.Keys[Key.W].IsDown);
            Assert.Equal(frame == 4, Input.Keys[Key.F].IsDown);
            Assert.Equal(frame == 2 ? "hi" : "", Input.Keys.Typed);
        }
        Assert.Equal("0011111111", grip);
        // Held, then there within four frames, gently at both ends, though the hand turns meanwhile.
        Assert.Equal([0.35f, 0.35f, 1, 1, 1, 1.156f, 1.5f, 1.844f, 2, 2], height);
        Assert.Equal(0.4f, Input.RightHand[HandControl.Trigger].Value);
        Assert.Equal(90f, Input.RightHand.Rotation.EulerAngles.y, 0.01f);
    }

    [Fact]
    public void MovesTheMouseAndTakesHeadAndHandsFromOthers()
    {
        bool isAsked = false;
        // The script never mentions the head, yet while it plays the headset's own mover must not
        // be asked.
        Input.Headset.Mover = _ => isAsked = true;
        Play("0: { mouse: { at: [100 50] } } 1: { mouse: { push: [30 -10] in: 2 left: down } left: { grip: tap } }");
        world.Step(2);
        var pushed = Vector2.Zero;
        for (int i = 0; i < 5; i++)
        {
            // Read before the next step, so the first part of the push, made in frame 1, is
            // counted too. The push leaves Position at 100, 50.
            pushed += Input.Mouse.Moved;
            world.Step();
        }
        Assert.Equal((new Vector2(30, -10), new Vector2(100, 50), true, false), (pushed, Input.Mouse.Position, Input.Mouse[MouseControl.Left].IsDown, isAsked));
    }

    [Fact]
    public void AimsAtTheNearestThingOfAName()
    {
        _ = world.Make<BoxCollider>("Lemon", new Vector3(5, 0, 0));
        // The nearer box has its centre 1 m above its origin. Ending at (2, 1) shows that the
        // centre is aimed at.
        world.Make<BoxCollider>("Lemon", new Vector3(2, 0, 0)).Center = new Vector3(0, 1, 0);
        var pointer = Vector2.Zero;
        // Gives the way still left from the pointer, so it shrinks as the loop adds each movement.
        Input.Mouse.PushTo = place => new Vector2(place.x, place.y) - pointer;
        Play("0: { mouse: { aim: Lemon in: 4 } } 9: { mouse: { aim: Lime } }");
        var way = new List<float>();
        for (int i = 0; i < 10; i++)
        {
            world.Step();
            pointer += Input.Mouse.Moved;
            way.Add(pointer.x);
        }
        // Four even steps of 0.5, without the gentle ends a hand has. The unknown Lime at frame 9
        // moves nothing and is reported as an error.
        Assert.Equal([0.5f, 1, 1.5f, 2, 2, 2, 2, 2, 2, 2], way);
        Assert.Equal(new Vector2(2, 1), pointer);
        world.ExpectError("aims at 'Lime'");
    }

    [Theory]
    [InlineData("0: { head: { at: [0 1] } }", 1, "not a vector")]
    [InlineData("0: { }\nsoon: { }", 2, "'soon' is no frame")]
    [InlineData("9: { }\n\n3: { }", 3, "frame 3 stands after frame 9")]
    [InlineData("0: {\n left: { elbow: down } }", 2, "'elbow'")]
    [InlineData("0: { keys: { W: pressed } }", 1, "'pressed' is not a number")]
    [InlineData("0: { foot: { } }", 1, "no device 'foot'")]
    public void FaultsNameTheirLine(string text, int line, string message)
    {
        // Reading the text is enough to throw; no frame is played. Lines count from 1 and blank
        // ones count too.
        var fault = Assert.Throws<SheetException>(() => new InputScript(text, World.Current));
        Assert.Equal(line, fault.Line);
        Assert.Contains(message, fault.Message);
    }
}

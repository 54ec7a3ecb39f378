/*
 * Reports raw presses, text and stick positions to the input devices and checks what a game frame
 * then sees. Reports wait until the next step, which turns them into a state with edges such as
 * WentDown and WentUp. Actions sit on top and combine several controls into one value. Most of the
 * tests report first, then step, then look, because the order decides which frame sees a change.
 */
namespace Tidewick.Tests;

public sealed class InputTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private sealed class Counter : Component
    {
        public int Presses, Releases;

        protected internal override void OnFrame()
        {
            // Counts edges in the component's own frame call, so an edge that lasted two frames
            // would be counted twice.
            if (Input.Mouse[MouseControl.Left].WentDown) Presses++;
            if (Input.Mouse[MouseControl.Left].WentUp) Releases++;
        }
    }

    [Theory] // the game lives through three frames for a picture, or two, or one
    [InlineData(30f)]
    [InlineData(60f)]
    [InlineData(240f)]
    public void AClickBetweenTwoPicturesCountsOnce(float displayRate)
    {
        world.DisplayRate = displayRate;
        var counter = world.Make<Counter>();
        for (int clicks = 1; clicks <= 3; clicks++)
        {
            // Press and release both come before any frame runs; neither may swallow the other.
            Input.Mouse.Report(MouseControl.Left, true);
            Input.Mouse.Report(MouseControl.Left, false);
            world.Run(0.1f);
            Assert.Equal((clicks, clicks), (counter.Presses, counter.Releases));
        }
    }

    /// <summary>
    /// Changes queue up and come out one a frame: "101" is seen as down, up, down. At 144 pictures
    /// a second, each press in "1010" lasts two frames and is followed by an empty one.
    /// </summary>
    [Theory] // reports between two frames, then what the following frames see: d(own), h(eld), u(p) or -
    [InlineData("1", "dhh")]
    [InlineData("10", "du-")] // a tap shorter than a frame
    [InlineData("101", "dud")] // a double tap shorter than a frame
    [InlineData("1010", "dudu")]
    [InlineData("1010", "dhu-dhu-", 144f)] // no shorter than ever
    public void EveryPressAndReleaseIsSeenForOneFrame(string reports, string seen, float displayRate = 90f)
    {
        world.DisplayRate = displayRate;
        foreach (char report in reports) Input.Keys.Report(Key.F7, report == '1');
        Assert.Equal(seen, Watch(() => Input.Keys[Key.F7], seen.Length));
    }

    [Fact]
    public void WhatIsReportedDuringAFrameWaitsForTheNext()
    {
        world.Step();
        Input.Keys.Report(Key.Space, true);
        Input.Keys.Type("hi");
        Input.RightHand.Report(Vector3.One, Quaternion.Identity);
        Assert.Equal((false, "", false), (Input.Keys[Key.Space].IsDown, Input.Keys.Typed, Input.RightHand.Position == Vector3.One));

        world.Step();
        Assert.Equal((true, "hi", true), (Input.Keys[Key.Space].IsDown, Input.Keys.Typed, Input.RightHand.Position == Vector3.One));

        world.Step();
        // Typed text lives for one frame, while the key and the hand keep their state.
        Assert.Equal("", Input.Keys.Typed);
    }

    /// <summary>
    /// Fixes the numeric values of the enum. Renumbering its members would break content that
    /// stores them.
    /// </summary>
    [Theory]
    [InlineData(97, Key.A)]
    [InlineData(48, Key.Digit0)]
    [InlineData(57, Key.Digit9)]
    [InlineData(122, Key.Z)]
    [InlineData(273, Key.Up)]
    [InlineData(274, Key.Down)]
    [InlineData(275, Key.Right)]
    [InlineData(276, Key.Left)]
    [InlineData(282, Key.F1)]
    [InlineData(296, Key.F15)]
    public void KeysHaveTheNumbersThatContentUses(int number, Key key) => Assert.Equal(number, (int)key);

    [Fact]
    public void ActionsTakeTheStrongestOfTheirBindings()
    {
        var grab = new InputAction("LeftHand/Grip", "Keys/F");
        var move = new InputAction("Pad/LeftStick", "LeftHand/Stick");
        Input.Keys.Report(Key.F, true);
        Input.Pad.Report(PadControl.LeftStickX, 0.2f);
        Input.LeftHand.Controls.Report(HandControl.StickY, -0.9f);
        world.Step();
        Assert.Equal((false, 0f), (grab.IsDown, move.Value)); // not enabled yet

        grab.Enable();
        move.Enable();
        Assert.True(grab.WentDown);
        // Strength goes by size, whatever the sign: 0.9 beats 0.2. The winning stick is taken
        // whole, so the pad's 0.2 doesn't appear as x.
        Assert.Equal(new Vector2(0, -0.9f), move.Value2D);
        Assert.True(move.IsDown);

        // The other hand takes over before the key is let go: the action stays down.
        Input.LeftHand.Controls.Report(HandControl.Grip, 0.8f);
        // Both changes arrive in the same step. As the grip already holds the action, there is no
        // new press and no release.
        Input.Keys.Report(Key.F, false);
        world.Step();
        Assert.Equal((true, false, false, 0.8f), (grab.IsDown, grab.WentDown, grab.WentUp, grab.Value));
    }

    [Theory]
    [InlineData(Key.Left, -1f)]
    [InlineData(Key.Right, 1f)]
    public void TwoKeysAreAnAxis(Key key, float value)
    {
        // The minus sign turns a binding's value round, so the left key gives -1 where the right
        // one gives 1.
        var across = new InputAction("-Keys/Left", "Keys/Right");
        across.Enable();
        Input.Keys.Report(key, true);
        world.Step();
        Assert.Equal((value, new Vector2(value, 0f)), (across.Value, across.Value2D));
    }

    [Fact]
    public void AWrongBindingIsReportedAndRests()
    {
        var broken = new InputAction("LeftHand/Elbow");
        world.ExpectError("'LeftHand/Elbow' is no binding");
        broken.Enable();
        Assert.False(broken.IsDown);
    }

    [Fact]
    public void ABuzzEndsByItself()
    {
        Input.LeftHand.Vibrate(2f, seconds: 0.1f);
        world.Step(8);
        // A strength of 2 is held to 1. At 90 frames a second, 0.1 s is nine frames: still buzzing
        // after eight, silent after ten.
        Assert.Equal(1f, Input.LeftHand.Buzz);

        world.Step(2);
        Assert.Equal(0f, Input.LeftHand.Buzz);
    }

    private string Watch(Func<Control> control, int frames)
    {
        string seen = "";
        for (int i = 0; i < frames; i++)
        {
            world.Step();
            var c = control();
            // A key that just went down also counts as held, so the edges are asked first.
            seen += c.WentDown ? 'd' : c.WentUp ? 'u' : c.IsDown ? 'h' : '-';
        }
        return seen;
    }
}

/*
 * Checks the debug helper: the log listener behind its console, the saved log, its pages and
 * dialogs, the mouse and recorded hands. The log tests feed a DebugConsoleListener directly or
 * through Log. The others open the "DevTools" scene, then work the pages through their managers or
 * play scripted input and step the world until it has taken effect.
 */
using QuillfenVR.HandTracking;
using QuillfenVRTools;
using QuillfenVRTools.DebugHelper;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

public sealed class DebugWindowTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheLogCountsRepeatsAndKeepsTheLatest()
    {
        var listener = world.Make<DebugConsoleListener>();
        int updates = 0;
        // The handler logs while it is being told of a log. The count must still be 1, so its own
        // message may not call it again.
        listener.LogUpdated += () =>
        {
            updates++;
            Log.Info("heard"); // a reader that logs
        };
        listener.LogMessageReceived("a", "here", LogLevel.Log);
        Assert.Equal(1, updates);
        listener.Clear();

        foreach (string message in (string[])["a", "b", "a"]) listener.LogMessageReceived(message, "here", LogLevel.Warning);
        listener.LogMessageReceived("a", "there", LogLevel.Error);
        // A repeat raises the count and moves the line to the end, so a, b, a becomes b1, a2. The
        // same words from another place and level get a line of their own. The handler's own
        // messages are left out.
        Assert.Equal(["b1", "a2", "a1"], listener.Lines.Where(static l => l.message != "heard").Select(static l => $"{l.message}{l.count}"));
        Assert.Contains("<color=yellow>a [x2]</color>", listener.LogString);

        // Twenty different messages push out what came before, as 16 lines are kept.
        for (int i = 0; i < 20; i++) listener.LogMessageReceived($"{i}", "", LogLevel.Log);
        Assert.Equal((16, false), (listener.Lines.Count, listener.LogString.Contains("[x2]")));
    }

    [Fact]
    public void AllThatWasLoggedIsSaved()
    {
        var listener = world.Make<DebugConsoleListener>();
        Log.Info("first words");
        // Clearing empties the lines on show but not what is saved: the words logged before it
        // must still be in the file.
        listener.Clear();
        var writing = listener.SaveToFile();
        // Waits at most about five seconds, 1000 * 5 ms, so a stuck save fails the test and
        // doesn't hang it.
        for (int i = 0; i < 1000 && !writing.IsCompleted; i++) Thread.Sleep(5);
        string file = Directory.GetFiles(Path.Combine(Folders.Persistent, "PlayerLogs"), "PlayerLog_*.txt").Single();
        string text = File.ReadAllText(file);
        Assert.StartsWith("\r\n\r\nLog message\r\n==============================\r\nfirst words\r\n------------------------------\r\n", text);
        // The message that tells where the log went is itself in the file.
        Assert.Contains("Logs saved to: ", text);
    }

    [Fact]
    public void PagesLeadBackAndWaitForADialog()
    {
        Resort.Open("DevTools");
        DebugHelper.Instance.Open();
        world.Step(2);
        var manager = DebugHelperViewManager.Instance;
        var hands = Find<DebugHelperHandTracking>().Get<DebugHelperView>();
        manager.OpenView(hands);
        var control = hands.GetBelow<Toggle>();
        // Switched off before the dialog opens. Closing it must give each control its former state
        // back, so this one stays off while the slider becomes usable again.
        control.IsUsable = false;
        manager.OpenSpeechModal(static _ => { });
        Assert.All(hands.SceneObject.AllBelow<Pressable>(), static p => Assert.False(p.IsUsable));
        manager.CloseSpeechModal("");
        Assert.Equal((false, true), (control.IsUsable, hands.GetBelow<Slider>().IsUsable));

        manager.Back();
        // The first step back leads to the main menu; the second finds nothing before it and
        // leaves the menu open.
        manager.Back();
        Assert.False(hands.SceneObject.ActiveInHierarchy);
        Assert.NotNull(world.Scenes.FindAll<DebugHelperMainMenu>().SingleOrDefault());
    }

    [Fact]
    public void TheMouseStaysFreeUntilItClicksBesideTheWindow()
    {
        Resort.Open("DevTools");
        DebugHelper.Instance.Open();
        Play("0: { keys: { F2: tap } }");
        world.Step(5);
        // Two clicks low in the picture land on the window and leave the mouse free; the one at
        // 0.6 of the height misses it, and the game takes hold of the mouse.
        foreach (var (height, isHeld) in ((float, bool)[])[(0.15f, false), (0.15f, false), (0.6f, true)])
        {
            var eyes = Rig.HMDCamera;
            // Invariant writes decimals with a point in any culture, as the script needs. Doubled
            // braces stand for single ones.
            Play(FormattableString.Invariant($"0: {{ mouse: {{ at: [{eyes.PixelWidth * 0.5f} {eyes.PixelHeight * height}] }} }} 3: {{ mouse: {{ left: tap }} }}"));
            world.Step(10);
            Assert.Equal(isHeld, Input.Mouse.IsHeld);
        }
    }

    [Fact]
    public void TheMouseClicksInTheWindowAlsoWhileItLeadsAHand()
    {
        Resort.Open("DevTools");
        DebugHelper.Instance.Open();
        world.Step(5);
        var button = Find<DebugHelperMainMenu>().SceneObject.AllBelow<Button>().Single(static b => b.Text == "Hands");
        var panel = button.GetAbove<Panel>();
        // The button's place is in the panel's own units. Metres divided by units, both across the
        // width, turn it into a point in the panel's space.
        world.PointAt(panel.Transform.ToWorldPoint(button.Place.Center * (panel.SizeInMetres.x / panel.Size.x)), 60);
        Play("0: { mouse: { left: down } } 10: { mouse: { left: up } }", 20);
        Assert.True(Find<DebugHelperHandTracking>().IsActive);
    }

    [Fact]
    public void RecordedHandsCanBePlayedAgain()
    {
        Resort.Open("DevTools");
        Play("0: { right: { fingers: 0 at: [.1 1.2 .4] } }");
        world.Step(10);
        var page = Find<DebugHelperHandTracking>();
        page.RecordHands(true);
        world.Step(30);
        page.RecordHands(false);
        string file = Path.Combine(Folders.Persistent, DebugCaptureHandTrackingPlatform.DefaultCaptureFileName);
        // Thirty steps were recorded; one frame more or less may fall on the moments of switching.
        Assert.InRange(HandTrackingDebuggerUtility.LoadHandTrackingFrames(file).Count, 29, 31);
        Assert.DoesNotContain("null", File.ReadAllText(file));
        world.Step(5);
        Assert.True(Rig.IsUsingHandTracking);
    }
}

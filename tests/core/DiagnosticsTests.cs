/*
 * Checks the diagnostic tools by what they log or show: the timing of update calls, the comparison
 * of two ways to fold inputs, and the debug display. The constructor listens to the log before
 * anything else is made, and the tests read the collected messages in order.
 */
using QuillfenVR;
using QuillfenVR.Testing;

namespace Tidewick.Tests.Core;

public sealed class DiagnosticsTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> logged = [];

    public DiagnosticsTests()
    {
        Log.OnMessage += Hear;
        world.Make<UpdateManager>();
    }

    public void Dispose()
    {
        // The log's event is static, so a listener left on it would go on hearing the tests that
        // follow.
        Log.OnMessage -= Hear;
        world.Dispose();
    }

    [Fact]
    public void TheCostOfCallsIsMeasured()
    {
        var test = world.Make<Test_UpdateManager_CreateTest>();
        world.Step(3);
        Assert.Empty(logged);
        Input.Keys.Report(Key.C, true);
        world.Step(60);

        // Only the first two of the five messages are compared word for word; for the others the
        // count is enough.
        Assert.Equal(["KeyC down", "Num of Manual:18, Num of Normal18"], logged[..2]);
        Assert.Equal(5, logged.Count);
    }

    [Fact]
    public void BothWaysToFoldAgree()
    {
        world.Make<TestingMutliInputVariableSystem>();
        world.Step(8);
        Assert.Equal(["1", "2", "6", "3", "10", "20", "30", "15", "50"],
            logged.Where(m => m.StartsWith("Output New System:")).Select(m => m.Split(':')[1]));
        // The component logs a line starting with ERROR when its two ways differ, so silence here
        // means that they agree.
        Assert.DoesNotContain(logged, m => m.StartsWith("ERROR"));
    }

    [Fact]
    public void TheDisplayGoesThroughWhatItShows()
    {
        world.WriteContent("Display.template", "DebugInfoText: ./Text inside: { Text: { Text: {} } }");
        var display = Assets.Load<DebugInfoText>("Display").Copy();
        var text = display.GetBelow<Engine.Text>(includeInactive: true);
        world.Step();
        Assert.False(text.IsActive);
        display.SwitchDebugMode();
        world.Run(2f);
        // A frame of the test world is 1/90 second, which is 11.1 ms.
        Assert.Equal("11.1 ms | 90 fps", text.Value);
        world.Make<Body>("Ball");
        display.SwitchDebugMode();
        world.Step();
        Assert.Equal("Active RBs:\nBall\n", text.Value);
    }

    private void Hear(LogLevel level, string message, string stack, object about) => logged.Add(message);
}

/*
 * Measures the mean frame time when a connected tool asks for it. Changes of isOpen start and stop
 * DebugMessageServer through Serve. Hear runs on connection threads and only queues the message
 * type; OnFrame empties the queue, so the counters are touched there alone and need no lock. A run
 * adds up frame times in Measure and broadcasts their mean.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Net.Sockets;
using DebugNetworkMessaging;
using Experimental;

/// <summary>While its switch says yes, tools on this machine can ask how fast the game is.</summary>
public class PerformanceTester : Component
{
    [Authored] private BoolSlider isOpen;
    [Authored] private DebugNetworkMessagingSettings settings;

    /// <summary>How many it measures in a run.</summary>
    [Authored] private int frameCollectionCount = 5;

    // They come on other threads.
    private readonly ConcurrentQueue<string> commands = new();
    private bool isServing;
    private int framesLeft;
    private float seconds;

    protected override void OnEnabled() => isOpen.OnValueChanged += Serve;

    protected override void OnDisabled()
    {
        isOpen.OnValueChanged -= Serve;
        Serve(false);
    }

    private void Serve(bool serves)
    {
        // OnDisabled calls this even if nothing was started, and Stop would then hang up on the
        // tools of a server that somebody else had opened.
        if (serves == isServing) return;

        try
        {
            if (serves) DebugMessageServer.Start(settings.ServerPort);
            else DebugMessageServer.Stop();
        }
        catch (SocketException fault)
        {
            Log.Warning($"Tools can't call: {fault.Message}");
            // isServing stays as it was, so the next yes tries again.
            return;
        }
        isServing = serves;
        if (serves) DebugMessageServer.Listen(PerformanceTesterCommands.Channel, Hear);
        else DebugMessageServer.Unlisten(PerformanceTesterCommands.Channel, Hear);
    }

    private void Hear(int tool, DebugMessage message) => commands.Enqueue(message.Type);

    protected override void OnFrame()
    {
        if (framesLeft > 0 && Time.FramesLeft == 1) Measure();
        while (commands.TryDequeue(out string command))
        {
            // A run command during a run starts the count over, so the two get one answer
            // together.
            if (command == PerformanceTesterCommands.RunCommand) (framesLeft, seconds) = (frameCollectionCount, 0f);
            else if (command == PerformanceTesterCommands.StatusCommand) Say(command, framesLeft > 0 ? "measuring" : "ready");
        }
    }

    private void Measure()
    {
        seconds += Time.SincePicture;
        // Five frames that add up to 0.1 give 0.02, written with a point whatever the machine's
        // language.
        if (--framesLeft == 0) Say(PerformanceTesterCommands.RunCommand, (seconds / frameCollectionCount).ToString(CultureInfo.InvariantCulture));
    }

    /// <summary>To all who listen.</summary>
    private static void Say(string type, string what) => DebugMessageServer.BroadcastMessage(PerformanceTesterCommands.Channel, type, what);
}

/*
 * Checks the talk between DebugMessageServer and its tools over real sockets on this machine. What
 * either side receives is written by Note as a short line into one shared list, and the tests wait
 * with Expect until a line turns up. Messages arrive in their own time, so nothing is asserted
 * straight after sending. The server is static: the constructor starts it and Dispose stops it for
 * the next test.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using DebugNetworkMessaging;

namespace Tidewick.Tests.DevTools;

public sealed class DebugMessageTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly int port = FreePort();
    /// <summary>
    /// Filled by message handlers while the test reads it, so it is used under a lock on itself.
    /// </summary>
    private readonly List<string> heard = [];

    public DebugMessageTests() => DebugMessageServer.Start(port);

    public void Dispose()
    {
        DebugMessageServer.Stop();
        world.Dispose();
    }

    [Fact]
    public void ToolsAndTheGameTalk()
    {
        // The constructor has already started the server, and a second start is refused.
        Assert.Throws<InvalidOperationException>(() => DebugMessageServer.Start(port));
        Action<int, DebugMessage> listener = Hear;
        // Listening twice with the same delegate must count once, which the last assertion of this
        // test checks.
        for (int i = 0; i < 2; i++) DebugMessageServer.Listen("PerformanceTester", listener);

        var tools = new List<DebugMessageClient>();
        for (int i = 0; i < 3; i++)
        {
            // The loop variable is shared by the lambdas of all rounds, so each needs a copy of
            // its own.
            int number = i;
            var tool = new DebugMessageClient("127.0.0.1", port);
            tool.MessageReceived += m => Note($"tool {number} {m.Type} {string.Join(',', m.Data)}");
            tool.Start();
            tools.Add(tool);
            PerformanceTesterCommands.SendRunCommand(tool);
            // Waiting before the next tool connects makes the server's numbers follow the order of
            // this loop.
            Expect($"game {i} run 0");
        }

        // Those behind one who leaves move up.
        tools[0].Stop();
        // The server notices the leaving in its own time. Until then this tool is still heard as
        // number 1, so the command is repeated until it arrives as number 0.
        WaitFor(() =>
        {
            PerformanceTesterCommands.SendStatusCommand(tools[1]);
            Thread.Sleep(20);
            return Knows("game 0 status 0");
        });
        // Number 1 is now the third tool, which calls itself 2. The umlaut shows that text beyond
        // ASCII survives the way.
        DebugMessageServer.SendMessage(1, new("", "reply", "a", "ü"));
        // There is no tool 7; sending to it must not throw.
        DebugMessageServer.SendMessage(7, new("", "reply"));
        Expect("tool 2 reply a,ü");
        DebugMessageServer.BroadcastMessage(new("", "bye"));
        // The line ends with a space because the joined data is empty.
        Expect("tool 1 bye ");
        Expect("tool 2 bye ");
        DebugMessageServer.Unlisten("PerformanceTester", listener);
        foreach (var tool in tools) tool.Stop();
        // A listener entered twice would have noted the first command twice.
        lock (heard) Assert.Single(heard, "game 0 run 0");
    }

    [Fact]
    public void HalfALineWaitsAndAnEndlessOneIsCutOff()
    {
        DebugMessageServer.Listen("x", Hear);
        using var tool = new TcpClient("127.0.0.1", port);
        var line = tool.GetStream();
        // The line is cut in the middle of a name, so the server has to keep the first half until
        // the rest and the line break come.
        line.Write("{\"Channel\":\"x\",\"Ty"u8);
        Thread.Sleep(50);
        line.Write("pe\":\"late\",\"Data\":[]}\n"u8);
        Expect("game 0 late 0");
        line.Write(Encoding.UTF8.GetBytes(new string('x', 64 * 1024)));
        // Reading 0 bytes means that the server closed the connection, here after 64 KB without a
        // line break.
        Assert.Equal(0, line.Read(new byte[1]));
        DebugMessageServer.Unlisten("x", Hear);
    }

    /// <summary>
    /// Data given as null is written as an empty list.
    /// </summary>
    [Fact]
    public void AMessageIsOneLineOfJson() =>
        Assert.Equal("{\"Channel\":\"PerformanceTester\",\"Type\":\"run\",\"Data\":[]}", new DebugMessage("PerformanceTester", "run", null).ToString());

    private void Hear(int tool, DebugMessage message) => Note($"game {tool} {message.Type} {message.Data.Length}");

    private void Note(string what)
    {
        lock (heard) heard.Add(what);
    }

    private bool Knows(string what)
    {
        lock (heard) return heard.Contains(what);
    }

    private void Expect(string what) => WaitFor(() => Knows(what));

    /// <summary>
    /// The 20 seconds are only an upper limit; the wait ends as soon as the condition holds.
    /// </summary>
    private static void WaitFor(Func<bool> condition) => Assert.True(SpinWait.SpinUntil(condition, TimeSpan.FromSeconds(20)));

    /// <summary>
    /// Port 0 lets the system choose a free port. The listener is closed on return, so that the
    /// server can take the number.
    /// </summary>
    private static int FreePort()
    {
        using var any = new TcpListener(IPAddress.Loopback, 0);
        any.Start();
        return ((IPEndPoint)any.LocalEndpoint).Port;
    }
}

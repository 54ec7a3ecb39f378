/*
 * Accepts tools on a loopback port and carries messages both ways. Start opens the listener and
 * leaves Accept running; each accepted connection gets its own Serve, whose incoming messages go
 * through Tell to the channel's listeners and then to MessageReceived. Gate guards the listener,
 * the list of clients and the table of listeners, while callbacks and sends run outside it on what
 * was picked or copied within.
 */
using System.Net;
using System.Net.Sockets;

namespace DebugNetworkMessaging;

/// <summary>The game's end of the line to tools on the same machine. Whoever wants it starts it; the game itself never does.</summary>
/// <remarks>Listeners are called on other threads than the game's. A tool's number is its place among those that are connected.</remarks>
public static class DebugMessageServer
{
    private static readonly Lock Gate = new();
    /// <summary>
    /// The order gives the numbers: if the first of three tools leaves, 1 and 2 become 0 and 1, so
    /// a number kept for later may then mean another tool.
    /// </summary>
    private static readonly List<DebugConnection> clients = [];
    private static readonly Dictionary<string, List<Action<int, DebugMessage>>> listeners = [];
    private static TcpListener listener;

    /// <summary>Any message, after those who listen to its channel.</summary>
    public static event Action<int, DebugMessage> MessageReceived = delegate { };

    public static void Start(int port)
    {
        lock (Gate)
        {
            if (listener is not null) throw new InvalidOperationException("Server already running!");

            var opened = new TcpListener(IPAddress.Loopback, port);
            opened.Start();
            // Set only once the port is open, so a failed start leaves the field null and a later
            // call can try again.
            listener = opened;
            _ = Accept(opened);
        }
    }

    /// <summary>Hangs up on all tools, too.</summary>
    public static void Stop()
    {
        lock (Gate)
        {
            listener?.Dispose();
            listener = null;
            foreach (var client in clients) client.Dispose();
            clients.Clear();
        }
    }

    private static async Task Accept(TcpListener at)
    {
        try
        {
            while (true)
            {
                var client = new DebugConnection(await at.AcceptTcpClientAsync().ConfigureAwait(false));
                lock (Gate)
                {
                    // Stop, perhaps with a new Start after it, may have come between the accept
                    // and this lock; a connection from the old listener must not join the list.
                    if (listener == at) clients.Add(client);
                    else client.Dispose();
                }
                _ = Serve(client);
            }
        }
        catch (Exception fault) when (fault is SocketException or ObjectDisposedException or InvalidOperationException)
        {
            // stopped
        }
    }

    private static async Task Serve(DebugConnection client)
    {
        await client.Listen(message => Tell(client, message), "Client").ConfigureAwait(false);
        lock (Gate) clients.Remove(client);
    }

    private static void Tell(DebugConnection client, DebugMessage message)
    {
        int index;
        Action<int, DebugMessage>[] called;
        lock (Gate)
        {
            // Gives -1 once Stop has cleared the list, so lines still being read then are dropped
            // below.
            index = clients.IndexOf(client);
            // A copy, so a listener may call Listen or Unlisten while it is being called, and a
            // slow one doesn't hold Gate. One removed meanwhile still gets this message.
            called = listeners.TryGetValue(message.Channel ?? "", out var all) ? [.. all] : [];
        }
        if (index < 0) return;

        foreach (var call in called) call(index, message);
        MessageReceived(index, message);
    }

    public static void Listen(string channel, Action<int, DebugMessage> call)
    {
        lock (Gate)
        {
            if (!listeners.TryGetValue(channel, out var all)) listeners[channel] = all = [];
            if (!all.Contains(call)) all.Add(call);
        }
    }

    public static void Unlisten(string channel, Action<int, DebugMessage> call)
    {
        lock (Gate)
            if (listeners.TryGetValue(channel, out var all)) all.Remove(call);
    }

    /// <summary>Nothing, if there is no such tool.</summary>
    public static void SendMessage(int clientIndex, DebugMessage message)
    {
        DebugConnection client;
        lock (Gate) client = clients.ElementAtOrDefault(clientIndex);
        client?.Send(message);
    }

    public static void SendMessage(int clientIndex, string channel, string type, params string[] data) => SendMessage(clientIndex, new(channel, type, data));
    public static void BroadcastMessage(string channel, string type, params string[] data) => BroadcastMessage(new(channel, type, data));

    public static void BroadcastMessage(DebugMessage message)
    {
        DebugConnection[] all;
        lock (Gate) all = [.. clients];
        foreach (var client in all) client.Send(message);
    }
}

using System.Net.Sockets;

namespace DebugNetworkMessaging;

/// <summary>A tool's end of the line to the game.</summary>
public sealed class DebugMessageClient(string hostname, int port)
{
    private DebugConnection connection;

    /// <summary>Comes on another thread.</summary>
    public event Action<DebugMessage> MessageReceived = delegate { };

    /// <summary>Fails if nobody answers.</summary>
    public void Start()
    {
        if (connection is not null) return;

        connection = new DebugConnection(new TcpClient(hostname, port));
        _ = connection.Listen(message => MessageReceived(message), "Server");
    }

    public void Stop()
    {
        connection?.Dispose();
        connection = null;
    }

    public void SendMessage(string channel, string type, params string[] data) => SendMessage(new(channel, type, data));
    public void SendMessage(DebugMessage message) => connection?.Send(message);
}

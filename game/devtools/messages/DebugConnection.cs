using System.Net.Sockets;
using System.Text;

namespace DebugNetworkMessaging;

/// <summary>A line between the game and a tool, on which each message is a line of text.</summary>
internal sealed class DebugConnection : IDisposable
{
    private const int LongestLine = 64 * 1024, MostMillisecondsToSend = 1000;

    private readonly TcpClient socket;
    private readonly NetworkStream stream;
    private readonly Lock sending = new();

    public DebugConnection(TcpClient socket)
    {
        (this.socket, stream) = (socket, socket.GetStream());
        socket.SendTimeout = MostMillisecondsToSend;
    }

    /// <summary>Whoever doesn't listen in time is cut off.</summary>
    public void Send(DebugMessage message)
    {
        lock (sending)
        {
            try
            {
                stream.Write(Encoding.UTF8.GetBytes($"{message}\n"));
            }
            catch (Exception fault) when (IsEnd(fault))
            {
                Dispose();
            }
        }
    }

    /// <summary>Until one of the two hangs up. The calls come on other threads than the game's.</summary>
    public async Task Listen(Action<DebugMessage> hear, string complaint)
    {
        byte[] buffer = new byte[LongestLine];
        int filled = 0;
        try
        {
            while (filled < buffer.Length && await stream.ReadAsync(buffer.AsMemory(filled)).ConfigureAwait(false) is > 0 and int count)
            {
                int start = 0;
                filled += count;
                for (int length; (length = buffer.AsSpan(start, filled - start).IndexOf((byte)'\n')) >= 0; start += length + 1)
                    Hear(Encoding.UTF8.GetString(buffer, start, length));
                filled -= start;
                buffer.AsSpan(start, filled).CopyTo(buffer);
            }
        }
        catch (Exception fault) when (IsEnd(fault))
        {
            // the usual end
        }
        Dispose();

        void Hear(string line)
        {
            try
            {
                hear(DebugMessage.Parse(line));
            }
            catch (Exception fault)
            {
                Log.Error($"{complaint} message parse failed! Exception: {fault}; Message: {line}");
            }
        }
    }

    private static bool IsEnd(Exception fault) => fault is IOException or ObjectDisposedException or SocketException;

    public void Dispose() => socket.Dispose();
}

/*
 * Plays the photo feed over HTTP on a free loopback port. The constructor starts listening and
 * sets off one loop, which takes requests in turn, records each in Requests and then picks the
 * answer. Tests change Answers before they call and read Requests afterwards. Closing the listener
 * in Dispose is what ends the loop.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Tidewick.Tests.Photos;

/// <summary>A small feed on this machine: logs anybody in whose PIN is 1234567, and takes pictures and posts.</summary>
internal sealed class FeedServer : IDisposable
{
    private readonly HttpListener listener = new();

    public FeedServer()
    {
        // Port 0 lets the system choose a free port. The probe must stop before HttpListener can
        // bind the number it found.
        var port = new TcpListener(IPAddress.Loopback, 0);
        port.Start();
        Address = $"http://127.0.0.1:{((IPEndPoint)port.LocalEndpoint).Port}";
        port.Stop();
        listener.Prefixes.Add(Address + "/");
        listener.Start();
        _ = Serve();
    }

    public string Address { get; }

    /// <summary>Path, headers and content of each request so far.</summary>
    public List<(string Path, string Authorization, string Body)> Requests { get; } = [];

    /// <summary>What it answers instead, by path: a status code and a text. Without a code it never answers.</summary>
    public Dictionary<string, (int Code, string Text)> Answers { get; } = new()
    {
        ["/oauth/request_token"] = (200, "oauth_token=page-1&oauth_token_secret=hush&oauth_callback_confirmed=true"),
        ["/1.1/statuses/update.json"] = (200, "{\"id\":1}"),
    };

    public void Dispose() => listener.Close();

    private async Task Serve()
    {
        while (listener.IsListening)
        {
            try
            {
                var context = await listener.GetContextAsync();
                using var reader = new StreamReader(context.Request.InputStream, Encoding.Latin1);
                var (path, authorization) = (context.Request.Url!.AbsolutePath, context.Request.Headers["Authorization"]);
                string body = await reader.ReadToEndAsync();
                int count;
                lock (Requests)
                {
                    Requests.Add((path, authorization, body));
                    count = Requests.Count;
                }
                // An entry in Answers wins over the built-in rules. Uploads get an id from the
                // request count, so a second request that is an upload yields m2. Other paths are
                // judged by the PIN in the header.
                var (code, text) = Answers.TryGetValue(path, out var answer) ? answer
                    : path == "/1.1/media/upload.json" ? (200, $"{{\"media_id_string\":\"m{count}\"}}")
                    : authorization!.Contains("oauth_verifier=\"1234567\"") ? (200, "oauth_token=mine&oauth_token_secret=mum&user_id=7&screen_name=guest")
                    : (401, "wrong PIN, oauth_token=leak&x=1");
                // The response stays open, so the client goes on waiting while the loop takes the
                // next request.
                if (code == 0) continue;

                context.Response.StatusCode = code;
                context.Response.Close(Encoding.UTF8.GetBytes(text), willBlock: false);
            }
            catch (Exception fault) when (fault is HttpListenerException or ObjectDisposedException or InvalidOperationException)
            {
                return;
            }
        }
    }
}

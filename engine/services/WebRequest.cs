using System.Net.Security;

namespace Tidewick.Engine;

/// <summary>A form on its way to a server, and the reply. It travels by itself: look each frame whether it is done.</summary>
/// <remarks>It ends after a minute at the latest. Dispose it to give it up.</remarks>
public sealed class WebRequest : IProgress, IDisposable
{
    private const int SecondsToAnswer = 60, LongestReply = 1 << 20;

    // A secret that is meant for one server is not passed on to another.
    private static readonly HttpClient Client = new(new SocketsHttpHandler
    {
        AllowAutoRedirect = false,
        UseCookies = false,
        SslOptions = { RemoteCertificateValidationCallback = static (sender, certificate, chain, errors) =>
            errors == SslPolicyErrors.None && CertificateCheck?.Invoke(sender, certificate, chain, errors) != false },
    })
    {
        Timeout = TimeSpan.FromSeconds(SecondsToAnswer),
        MaxResponseContentBufferSize = LongestReply,
    };

    /// <summary>Can refuse a server that the platform trusts, never the other way round.</summary>
    public static RemoteCertificateValidationCallback? CertificateCheck { get; set; }

    private readonly CancellationTokenSource givenUp = new();
    private readonly Task sending;

    private WebRequest(string address, HttpContent form, string? authorization) => sending = Send(address, form, authorization);

    public bool IsDone => sending.IsCompleted;

    /// <summary>The server has answered, and agrees.</summary>
    public bool IsSuccess => IsDone && Error.Length == 0;

    /// <summary>Why there is no good reply; empty otherwise.</summary>
    public string Error { get; private set; } = "";

    /// <summary>0 if the server never answered.</summary>
    public int Code { get; private set; }
    public string Text { get; private set; } = "";

    public static WebRequest Post(string address, HttpContent form, string? authorization = null) => new(address, form, authorization);

    public void Dispose()
    {
        givenUp.Cancel();
        givenUp.Dispose();
    }

    private async Task Send(string address, HttpContent form, string? authorization)
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Post, address) { Content = form };
            if (authorization is not null) request.Headers.TryAddWithoutValidation("Authorization", authorization);
            using var reply = await Client.SendAsync(request, givenUp.Token).ConfigureAwait(false);
            Text = await reply.Content.ReadAsStringAsync(givenUp.Token).ConfigureAwait(false);
            Code = (int)reply.StatusCode;
            if (!reply.IsSuccessStatusCode) Error = $"{Code} {reply.ReasonPhrase}";
        }
        catch (Exception fault) when (fault is HttpRequestException or OperationCanceledException or IOException or InvalidOperationException or UriFormatException)
        {
            Error = fault.Message;
        }
    }
}

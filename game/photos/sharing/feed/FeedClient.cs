using System.Collections;
using System.Net.Http.Headers;
using System.Text.Json;
using System.Text.RegularExpressions;

/// <summary>Talks to a feed: logs a player in with a PIN, uploads pictures, and posts.</summary>
/// <remarks>
/// Each call is a routine of whoever starts it, and tells once how it went; nothing is told when its owner falls asleep.
/// To log in: ask for a token, open its page, and exchange the PIN that stands there.
/// </remarks>
public sealed partial class FeedClient(FeedAccount account)
{
    public const int MostCharacters = 140;

    private const string PictureName = "TidewickPicture.png";

    private string RequestTokenURL => account.API + "/oauth/request_token";
    private string AccessTokenURL => account.API + "/oauth/access_token";
    private string PostURL => account.API + "/1.1/statuses/update.json";
    private string UploadMediaURL => account.Upload + "/1.1/media/upload.json";

    // ---- logging in ----

    /// <param name="done">With null if there is none.</param>
    public IEnumerator GetRequestToken(Action<RequestTokenResponse> done)
    {
        var parameters = DefaultParameters();
        parameters["oauth_callback"] = "oob"; // out of band: the player brings the PIN
        using var request = Send(RequestTokenURL, parameters, "oauth_callback");
        yield return request;

        var token = new RequestTokenResponse { Token = Find(request.Text, "oauth_token"), TokenSecret = Find(request.Text, "oauth_token_secret") };
        done(IsGood(nameof(GetRequestToken), request, token.Token, token.TokenSecret) ? token : null);
    }

    /// <summary>Shows the page with the PIN. A token that would make another address of it is refused.</summary>
    public bool OpenAuthorizationPage(string requestToken) =>
        URLText().IsMatch(requestToken) && Desktop.OpenPage($"{account.API}/oauth/authenticate?oauth_token={requestToken}");

    /// <param name="requestToken">Whose page showed the PIN.</param>
    /// <param name="pin">As the player has typed it.</param>
    /// <param name="done">With null if that was wrong.</param>
    public IEnumerator GetAccessToken(string requestToken, string pin, Action<AccessTokenResponse> done)
    {
        var parameters = DefaultParameters();
        (parameters["oauth_token"], parameters["oauth_verifier"]) = (requestToken, pin);
        using var request = Send(AccessTokenURL, parameters);
        yield return request;

        var login = new AccessTokenResponse
        {
            Token = Find(request.Text, "oauth_token"),
            TokenSecret = Find(request.Text, "oauth_token_secret"),
            UserId = Find(request.Text, "user_id"),
            ScreenName = Find(request.Text, "screen_name"),
        };
        done(IsGood(nameof(GetAccessToken), request, login.Token, login.TokenSecret, login.UserId, login.ScreenName) ? login : null);
    }

    // ---- posting ----

    /// <summary>Posts a text alone, of at most <see cref="MostCharacters"/>.</summary>
    public IEnumerator Post(string text, AccessTokenResponse login, Action<bool> done)
    {
        if (Fits(text, done)) yield return PostWithMediaIds(text, [], login, done);
    }

    /// <param name="png">The picture.</param>
    /// <param name="login">Whose it is.</param>
    /// <param name="done">With the name under which a post can show it; null if it didn't arrive.</param>
    public IEnumerator SendMedia(byte[] png, AccessTokenResponse login, Action<string> done)
    {
        var picture = new ByteArrayContent(png) { Headers = { ContentType = new MediaTypeHeaderValue("image/png") } };
        // Its parts are never signed.
        using var request = WebRequest.Post(
            UploadMediaURL,
            new MultipartFormDataContent { { picture, "media", PictureName } },
            GetFinalOAuthHeader(UploadMediaURL, ParametersOf(login)));
        yield return request;

        string id = request.IsSuccess ? ReadMediaID(request.Text) : null;
        if (id == null) Log.Warning($"Upload failed! {request.Error}");
        done(id);
    }

    public IEnumerator PostWithPicture(string text, byte[] png, AccessTokenResponse login, Action<bool> done)
    {
        if (!Fits(text, done)) yield break;

        string id = null;
        yield return SendMedia(png, login, sent => id = sent);

        if (id == null) done(false);
        else yield return PostWithMediaIds(text, [id], login, done);
    }

    /// <summary>Posts a text of any length, with pictures that are there already.</summary>
    public IEnumerator PostWithMediaIds(string text, IReadOnlyList<string> mediaIds, AccessTokenResponse login, Action<bool> done)
    {
        var parameters = ParametersOf(login);
        parameters["status"] = text;
        if (mediaIds.Count > 0) parameters["media_ids"] = string.Join(',', mediaIds);
        using var request = Send(PostURL, parameters, "status", "media_ids");
        yield return request;

        string fault = request.IsSuccess ? ErrorElement().Match(request.Text).Groups[1].Value : $"{request.Error}\n{request.Text}";
        if (fault.Length > 0) Log.Warning($"{nameof(Post)} - failed. {Masked(fault)}");
        done(fault.Length == 0);
    }

    private static bool Fits(string text, Action<bool> done)
    {
        if (text is { Length: > 0 and <= MostCharacters }) return true;

        Log.Warning($"{nameof(Post)} - text[{text}] is empty or too long.");
        done(false);
        return false;
    }

    // ---- requests and replies ----
    private static WebRequest Send(string address, Dictionary<string, string> parameters, params string[] inForm) =>
        WebRequest.Post(address, new FormUrlEncodedContent(parameters.Where(p => inForm.Contains(p.Key))), GetFinalOAuthHeader(address, parameters));

    private static bool IsGood(string call, WebRequest request, params string[] found)
    {
        if (request.IsSuccess && !found.Contains("")) return true;

        Log.Warning(request.IsSuccess ? $"{call} - failed. response : {Masked(request.Text)}" : $"{call} - failed. error : {request.Error}");
        return false;
    }

    private static string Find(string reply, string name) => Regex.Match(reply, $"(?:^|[&?\\s]){name}=([^&\\s]+)").Groups[1].Value;

    private static string ReadMediaID(string reply)
    {
        try
        {
            using var json = JsonDocument.Parse(reply);
            return json.RootElement.ValueKind == JsonValueKind.Object && json.RootElement.TryGetProperty("media_id_string", out var id)
                && id.ValueKind == JsonValueKind.String && id.GetString() is { Length: > 0 } text ? text : null;
        }
        catch (JsonException)
        {
            return null;
        }
    }

    /// <summary>A reply as the log may know it.</summary>
    public static string Masked(string reply) => Tokens().Replace(reply, "$1***");

    [GeneratedRegex("(oauth_token(?:_secret)?\"?\\s*[=:]\\s*\"?)[^&\"\\s]+")] private static partial Regex Tokens();
    [GeneratedRegex("<error>([^&]+)</error>")] private static partial Regex ErrorElement();
    [GeneratedRegex(@"\A[A-Za-z0-9\-._~%]+\z")] private static partial Regex URLText();
}

using System.Collections;
using System.Net.Security;
using System.Security.Cryptography.X509Certificates;

/// <summary>The beginnings of another way to log in to a feed. Photos are posted by <see cref="FeedClient"/>.</summary>
/// <remarks>Where to, and as whom, stands in the player's own file: see <see cref="FeedAccount"/>.</remarks>
public class TwitterManager : Component
{
    private readonly FeedAccount account = FeedAccount.Find();

    public string BASE_URL => account?.API ?? "";
    public string AUTHORIZE_URL => BASE_URL + "/oauth/authorize";
    public string ConsumerKey => account?.Key ?? "";
    public string ConsumerSecret => account?.Secret ?? "";

    // Of the player who is logged in.
    public static string AccessToken => FeedSession.CurrentLogin?.Token ?? "";
    public static string AccessTokenSecret => FeedSession.CurrentLogin?.TokenSecret ?? "";

    public static string OAuthHeader() => null;
    public static void RequestToken() => WebRequest.CertificateCheck = CertificateValidationCallback;

    public static bool CertificateValidationCallback(object sender, X509Certificate certificate, X509Chain chain, SslPolicyErrors sslPolicyErrors) =>
        sslPolicyErrors == SslPolicyErrors.None;

    public IEnumerator PostRequestToken()
    {
        if (account == null) yield break;

        using var request = WebRequest.Post($"{AUTHORIZE_URL}?{ConsumerKey}", new FormUrlEncodedContent([new("field", "i")]), OAuthHeader());
        yield return request;

        Log.Info(request.IsSuccess ? "Form upload complete!" : request.Error, this);
    }
}

public class TwitterUI : Component
{
    [Authored] private Button getToken;

    protected override void OnStarted() => getToken.OnClicked += LoginClicked;

    private static void LoginClicked(Button button) => TwitterManager.RequestToken();
}

public class TwitterSettings : Asset
{
    public const string TWITTER_SETTINGS_ASSET_NAME = "TwitterSettings", TWITTER_SETTINGS_PATH = "Twitter/Resources";
}

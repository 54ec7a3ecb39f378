using System.Collections;

/// <summary>A station's way into the player's feed: shows the page with the PIN, takes the PIN, and posts photos.</summary>
/// <remarks>What it has begun ends when the station falls asleep; the answer then never comes.</remarks>
public sealed class FeedSession(Component station)
{
    private const string UserID = "FeedUserID", UserScreenName = "FeedUserScreenName";

    // What proves the login stays in memory: the disk is no place for it, and the system has none that is safe everywhere.
    private static readonly PerWorld<AccessTokenResponse> Login = new();

    internal static AccessTokenResponse CurrentLogin => Login.Value;

    private readonly FeedAccount account = FeedAccount.Find();
    private RequestTokenResponse requested;
    private Routine talk;

    /// <summary>The player has chosen a feed.</summary>
    public bool HasAccount => account != null;
    public bool IsLoggedIn => HasAccount && Login.Value != null;
    public bool IsBusy => talk is { IsRunning: true };

    /// <summary>The name of who is logged in, or was last time; empty for nobody.</summary>
    public string ScreenName => Login.Value?.ScreenName ?? Settings.GetText(UserScreenName);

    private FeedClient Client => new(account);

    public static void Forget()
    {
        Login.Value = null;
        Settings.Delete(UserID);
        Settings.Delete(UserScreenName);
    }

    /// <summary>Shows the page on which the PIN stands.</summary>
    public void AskForPIN(Action<bool> done)
    {
        if (!HasAccount || IsBusy) return;

        talk = station.Start(Client.GetRequestToken(token =>
        {
            requested = token;
            done(token != null && Client.OpenAuthorizationPage(token.Token));
        }));
    }

    /// <summary>Logs in. Does nothing before there was a page.</summary>
    public void EnterPIN(string pin, Action<bool> done)
    {
        if (requested == null || IsBusy) return;

        talk = station.Start(Client.GetAccessToken(requested.Token, pin, login =>
        {
            if (login != null)
            {
                Login.Value = login;
                Settings.Set(UserID, login.UserId);
                Settings.Set(UserScreenName, login.ScreenName);
            }
            done(login != null);
        }));
    }

    /// <summary>Posts a text with all these photos, or nothing.</summary>
    public void Post(string text, IReadOnlyList<CameraPicture> photos, Action<bool> done)
    {
        if (IsLoggedIn && !IsBusy && photos.Count > 0) talk = station.Start(UploadAndPost(text, photos, Login.Value, done));
    }

    private IEnumerator UploadAndPost(string text, IReadOnlyList<CameraPicture> photos, AccessTokenResponse login, Action<bool> done)
    {
        var ids = new List<string>();
        foreach (var photo in photos)
        {
            var png = photo && photo.PictureTexture is { } picture ? picture.GetFileAsync() : Task.FromResult<byte[]>(null);
            yield return png.WaitForComplete();

            string id = null;
            if (png.GetAwaiter().GetResult() is { } content) yield return Client.SendMedia(content, login, sent => id = sent);
            if (id == null)
            {
                done(false);
                yield break;
            }
            ids.Add(id);
        }
        yield return Client.PostWithMediaIds(text, ids, login, done);
    }
}

/*
 * Drives FeedClient over real HTTP against a FeedServer and checks both what it sends and what it
 * reports back. Its calls are coroutines, so Run starts each on a component of the test world and
 * lets the world go on until it ends. Desktop.Starter is replaced by one that only notes what
 * would be opened, and Dispose puts the earlier one back because it is shared by the whole
 * process.
 */
namespace Tidewick.Tests.Photos;

/// <summary>The client of feeds, against a server on this machine.</summary>
public sealed class FeedTests : IDisposable
{
    private static readonly AccessTokenResponse Me = new() { Token = "mine", TokenSecret = "mum", UserId = "7", ScreenName = "guest" };

    private readonly TestWorld world = new();
    private readonly FeedServer server = new();
    private readonly FeedClient client;
    private readonly Component owner;
    private readonly List<string> pages = [];
    /// <summary>
    /// Field initializers run before the constructor's body, so this holds the starter from before
    /// the replacement.
    /// </summary>
    private readonly Action<System.Diagnostics.ProcessStartInfo> starter = Desktop.Starter;

    public FeedTests()
    {
        client = new FeedClient(new FeedAccount("Test", server.Address, server.Address, "key", "secret&"));
        owner = world.Make<Light>();
        Desktop.Starter = start => pages.Add(start.FileName);
    }

    public void Dispose()
    {
        Desktop.Starter = starter;
        server.Dispose();
        world.Dispose();
    }

    private void Run(System.Collections.IEnumerator call)
    {
        // The assertion after the wait makes a call that hangs fail here, not later on a result
        // that never came.
        var routine = owner.Start(call);
        world.WaitFor(() => !routine.IsRunning);
        Assert.False(routine.IsRunning);
    }

    [Fact]
    public void LogsInWithAPIN()
    {
        RequestTokenResponse token = null;
        AccessTokenResponse login = null;
        Run(client.GetRequestToken(t => token = t));
        Assert.True(client.OpenAuthorizationPage(token.Token));
        Assert.Equal([server.Address + "/oauth/authenticate?oauth_token=page-1"], pages);
        // The pattern fixes the order of the header's fields as well as their form. The callback
        // is absent from it because it travels in the body, which is checked next.
        Assert.Matches(
            "^OAuth realm=\"[^\"]+\",oauth_consumer_key=\"key\",oauth_nonce=\"[0-9A-F]+\",oauth_signature_method=\"HMAC-SHA1\","
            + "oauth_timestamp=\"\\d+\",oauth_version=\"1.0\",oauth_signature=\"[^\"]+\"$",
            server.Requests[0].Authorization);
        Assert.Equal("oauth_callback=oob", server.Requests[0].Body);

        // The server answers this PIN with 401, so login must still be null. The text of that
        // answer contains "leak", which the last assertion looks for in the warnings.
        Run(client.GetAccessToken(token.Token, "7654321", l => login = l));
        Assert.Null(login);
        Run(client.GetAccessToken(token.Token, "1234567", l => login = l));
        Assert.Equal(("mine", "mum", "7", "guest"), (login.Token, login.TokenSecret, login.UserId, login.ScreenName));
        Assert.Contains("oauth_timestamp", server.Requests[^1].Authorization);
        Assert.Contains("oauth_token=\"page-1\",oauth_verifier=\"1234567\",oauth_version", server.Requests[^1].Authorization);
        Assert.DoesNotContain(world.Warnings, static w => w.Contains("leak") || w.Contains("secret&"));
    }

    [Fact]
    public void PostsSeveralPicturesInOrder()
    {
        var ids = new List<string>();
        // The server numbers its ids by request, so these two uploads become m1 and m2, and the
        // post after them is the third request.
        Run(client.SendMedia([1, 2], Me, ids.Add));
        Run(client.SendMedia([3], Me, ids.Add));
        bool isSent = false;
        Run(client.PostWithMediaIds("Sun & sea*", ids, Me, sent => isSent = sent));
        Assert.True(isSent);
        Assert.Contains("filename=TidewickPicture.png", server.Requests[0].Body);
        // The body is form-encoded: a space becomes +, while &, * and the comma between the ids
        // become %26, %2A and %2C.
        Assert.Equal("status=Sun+%26+sea%2A&media_ids=m1%2Cm2", server.Requests[^1].Body);
    }

    [Theory] // path that answers badly, its code and text
    [InlineData("/1.1/media/upload.json", 503, "")]
    [InlineData("/1.1/media/upload.json", 200, "{\"media\":3}")]
    [InlineData("/1.1/media/upload.json", 200, "<html>")]
    [InlineData("/1.1/statuses/update.json", 403, "oauth_token_secret=mum")]
    [InlineData("/1.1/statuses/update.json", 200, "<hash><error>Duplicate</error></hash>")]
    public void TellsOfEachFailureOnce(string path, int code, string text)
    {
        server.Answers[path] = (code, text);
        // A list, not a flag, so that a callback called twice fails the test too. In the rows for
        // update.json the upload still succeeds, and the failure comes only at the second request.
        var told = new List<bool>();
        Run(client.PostWithPicture("Hello", [1], Me, told.Add));
        Assert.Equal([false], told);
        Assert.DoesNotContain(world.Warnings, static w => w.Contains("mum"));
    }

    /// <summary>
    /// 140 is the longest text that goes out. An empty one and one of 141 are refused before any
    /// request, yet the caller still hears false.
    /// </summary>
    [Theory]
    [InlineData(0, false, 0)]
    [InlineData(140, true, 1)]
    [InlineData(141, false, 0)]
    public void PostsOnlyTextsThatFit(int length, bool isSent, int requests)
    {
        var told = new List<bool>();
        Run(client.Post(new string('a', length), Me, told.Add));
        Assert.Equal([isSent], told);
        Assert.Equal(requests, server.Requests.Count);
    }

    [Fact]
    public void WhoFallsAsleepHearsNothing()
    {
        server.Answers["/oauth/request_token"] = default; // it never answers
        bool hasHeard = false;
        var call = owner.Start(client.GetRequestToken(_ => hasHeard = true));
        world.Step(5);
        Assert.True(call.IsRunning);
        // Switching off the object that runs the coroutine ends it, and the callback must not be
        // called on the way out.
        owner.SceneObject.SetActive(false);
        world.Step(5);
        Assert.False(call.IsRunning || hasHeard);
    }

    /// <summary>
    /// An ampersand would add a parameter to the page's address. The line break stands at the end
    /// because in .NET a pattern that closes with $ still matches before it.
    /// </summary>
    [Theory]
    [InlineData("page&x=1")]
    [InlineData("")]
    [InlineData("a\n")]
    public void OpensNoPageForAStrangeToken(string token)
    {
        Assert.False(client.OpenAuthorizationPage(token));
        Assert.Empty(pages);
    }

    /// <summary>
    /// The nonce and timestamp are fixed, so the signature comes out the same on each run.
    /// </summary>
    [Fact] // worked out by another program, which gets the signature of RFC 5849, 1.2 right
    public void SignsLikeEverybodyElse() => Assert.Equal("/UvthHqLWsq3QBhDNNbCXRUcFvI=", FeedClient.GenerateSignature("https://photos.example.net/initiate", new()
    {
        ["oauth_consumer_key"] = "dpf43f3p2l4k3l03",
        ["oauth_consumer_secret"] = "kd24iq12o263ja94",
        ["oauth_signature_method"] = "HMAC-SHA1",
        ["oauth_timestamp"] = "137131200",
        ["oauth_nonce"] = "wIjqoxSZ",
        ["oauth_callback"] = "http://printer.example.com/ready",
    }));

    /// <summary>
    /// Encoding works on UTF-8 bytes, so é gives two escapes, %C3%A9. The tilde stays as it is, and
    /// null counts as an empty text.
    /// </summary>
    [Theory]
    [InlineData("a b*~é", "a%20b%2A~%C3%A9")]
    [InlineData("(!')", "%28%21%27%29")]
    [InlineData(null, "")]
    public void EncodesAllButTheUnreserved(string text, string encoded) => Assert.Equal(encoded, FeedClient.UrlEncode(text));
}

/// <summary>Where photos are posted, and as which program: a service that the player has chosen.</summary>
/// <remarks>
/// It stands in a file of the player's own, beside the saved games and never in the repository:
/// <code>
/// // feed.txt
/// name: "Postcards Home"  api: "https://api.example"  upload: "https://upload.example"  key: "..."  secret: "..."
/// </code>
/// Any server will do that speaks OAuth 1.0a with a PIN, and takes statuses with pictures.
/// </remarks>
public sealed record FeedAccount(string Name, string API, string Upload, string Key, string Secret)
{
    private const string FileName = "feed.txt";

    /// <summary>None if the player hasn't chosen any.</summary>
    public static FeedAccount Find()
    {
        string file = Path.Combine(Folders.Persistent, FileName);
        if (!File.Exists(file)) return null;

        try
        {
            var sheet = Sheet.Parse(File.ReadAllText(file));
            string Read(string name) => sheet[name] is { Text.Length: > 0 } value ? value.Text : throw new SheetException(1, $"'{name}' is missing");
            return new(Read("name"), Server(Read("api")), Server(Read("upload")), Read("key"), Read("secret"));
        }
        catch (Exception fault) when (fault is SheetException or IOException or UnauthorizedAccessException)
        {
            Log.Warning($"{FileName} can't be used: {fault.Message}"); // the file's text is nobody's business
            return null;
        }
    }

    // Who is logged in must not be read on the way. A server on this very machine is for trying things out.
    private static string Server(string address) =>
        Uri.TryCreate(address, UriKind.Absolute, out var uri) && (uri.Scheme == Uri.UriSchemeHttps || (uri.IsLoopback && uri.Scheme == Uri.UriSchemeHttp))
            ? address.TrimEnd('/')
            : throw new SheetException(1, "servers need an https address");

    public override string ToString() => Name; // and no secrets
}

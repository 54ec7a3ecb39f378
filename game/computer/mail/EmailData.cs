using QuillfenVR.Audio;

/// <summary>An email that the player can get. Its name is what saved games know of it.</summary>
/// <remarks>What it says stands beside it in a folder for each language: <see cref="EmailText"/>.</remarks>
[Content(Home = "Computer/Mail")]
public class EmailData : Asset
{
    private const string FirstLanguage = "en-US", Ending = "email";

    private readonly Dictionary<string, EmailText> texts = [];

    [Authored] private string senderName = "";
    [Authored] private Sprite senderIcon;
    [Authored] private SceneObject attachment;

    public string SenderName => senderName;
    public Sprite SenderIcon => senderIcon;

    /// <summary>What can be printed from it; null for most.</summary>
    public SceneObject Attachment => attachment;

    // In the player's language.
    public string Subject => Text.Subject;
    public string Body => Text.Body;

    /// <summary>The replies that the player can put together, as <see cref="BranchScript"/> reads them.</summary>
    public string ResponseBranchScript => Text.ResponseBranchScript;

    /// <summary>English where there is no other.</summary>
    private EmailText Text =>
        In(CaptionManager.Instance is { CurrentCultureCode: { } language } ? language : FirstLanguage) ?? In(FirstLanguage) ?? EmailText.None;

    private EmailText In(string language)
    {
        if (texts.TryGetValue(language, out var known)) return known;

        string file = Path.Combine(Folders.Content, Path.GetDirectoryName(AssetPath) ?? "", language, $"{Name}.{Ending}");
        return texts[language] = File.Exists(file) ? EmailText.Parse(File.ReadAllText(file)) : null;
    }
}

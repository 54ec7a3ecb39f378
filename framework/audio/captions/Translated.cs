namespace QuillfenVR.Audio;

/// <summary>Has the label beside it say its words in the player's language. What it is written with is English.</summary>
public class Translated : Component
{
    [Authored] private string ja, ko, zh;

    private Label label;
    private string english;

    protected override void OnCreated() => english = (label = Get<Label>()).Text;

    protected override void OnEnabled()
    {
        if (CaptionManager.Instance.Alive is not { } captions) return;

        captions.OnCaptionLanguageChanged += Write;
        Write(captions.SelectedCaptionLibraryData);
    }

    protected override void OnDisabled()
    {
        if (CaptionManager.Instance.Alive is { } captions) captions.OnCaptionLanguageChanged -= Write;
    }

    /// <summary>Who reads no captions may still have a language.</summary>
    private void Write(CaptionLibraryData captions)
    {
        label.Font = CaptionManager.Instance.CurrentFontAsset;
        label.Text = WordsIn(captions != null ? captions.CultureCode : CaptionManager.SystemLanguageToCultureCode(Culture.SystemLanguage)) ?? english;
    }

    private string WordsIn(string cultureCode) => cultureCode[..2] switch
    {
        "ja" => ja,
        "ko" => ko,
        "zh" => zh,
        _ => null,
    };
}

namespace QuillfenVR.Audio;

public enum CaptionUpdateMode { Normal, Unscaled }

/// <summary>Waits for the player's eyes and hands, though somebody speaks.</summary>
public interface IKeptClear
{
    Vector3 Middle { get; }

    /// <summary>Metres from the middle to the sides, and up.</summary>
    Vector2 HalfSize { get; }

    /// <summary>Metres from which it is read.</summary>
    float FarthestReader => 5f;

    /// <summary>It hangs before the player's eyes wherever they look: hints and the names of ways stay beside it, too.</summary>
    bool IsBeforeEyes => false;

    /// <summary>Hints stay beside it, too: somebody looks at the player.</summary>
    bool IsFace => false;
}

/// <summary>Knows the language of the captions, which of them wait and which are on screen. Others draw them.</summary>
public class CaptionManager : SingletonBehaviour<CaptionManager>
{
    /// <summary>The setting that holds a culture code, or <see cref="NoLanguage"/>.</summary>
    public const string PLAYER_PREFS_CAPTION_LANGUAGE_KEY = "CaptionLanguage";
    public const string NoLanguage = "None";

    // Set in the template.
    [Authored] private CaptionIconImplementation captionIconImplementation;
    [Authored] private CaptionLibraryCollectionData mainGameCaptionLibraryCollectionData, dlcLibraryCollectionData;
    [Authored] private CaptionLibraryFontData defaultFontData;

    private readonly CaptionQueue captions = new();
    private CaptionLibraryCollectionData selectedCaptionLibraryCollectionData;
    private string wordingCode; // of the signs

    public event Action<Caption> OnCaptionAdded { add => captions.OnAdded += value; remove => captions.OnAdded -= value; }
    public event Action<Caption> OnCaptionRemoved { add => captions.OnRemoved += value; remove => captions.OnRemoved -= value; }
    public event Action<CaptionLibraryData> OnCaptionLanguageChanged = delegate { };

    public int NumCaptions => captions.Active.Count;

    /// <summary>Captions stay beside these.</summary>
    public List<IKeptClear> KeptClear { get; } = [];

    public CaptionIconImplementation CaptionIconImplementation => captionIconImplementation;

    /// <summary>None while captions are off.</summary>
    public CaptionLibraryData SelectedCaptionLibraryData { get; private set; }
    public CaptionLibraryFontData DefaultFontData => defaultFontData;
    public Font CurrentFontAsset { get; private set; }
    public Material CurrentFontStandardMaterial { get; private set; }
    public Material CurrentFontCaptionMaterial { get; private set; }

    /// <summary>Captions are written as robots think them: in ones and noughts.</summary>
    public bool EnableBotStyledCaptions { get; set; }

    /// <summary>The clock by which boxes move. Captions come and go by the game's in any case.</summary>
    public CaptionUpdateMode UpdateMode { get; set; }

    public CaptionLibraryCollectionData SelectedCaptionLibraryCollectionData =>
        selectedCaptionLibraryCollectionData != null
            ? selectedCaptionLibraryCollectionData
            : selectedCaptionLibraryCollectionData = mainGameCaptionLibraryCollectionData;

    public string CurrentCultureCode => SelectedCaptionLibraryData == null ? null : SelectedCaptionLibraryData.CultureCode;
    public Culture CurrentCultureInfo => GetCultureInfo(CurrentCultureCode);

    protected override void OnStarted()
    {
        if (Settings.Has(PLAYER_PREFS_CAPTION_LANGUAGE_KEY))
        {
            ReportLanguage("Startup_Caption_Language");
            SetSelectedCaptionLibraryData(Settings.GetText(PLAYER_PREFS_CAPTION_LANGUAGE_KEY));
        }
        if (SelectedCaptionLibraryData == null) Enabled = false;
        Translate();
    }

    protected override void OnFrame() => captions.Update();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Wording.Use(null, null);
        if (Settings.Has(PLAYER_PREFS_CAPTION_LANGUAGE_KEY)) ReportLanguage("Shutdown_Caption_Language");
    }

    // ---- language ----

    /// <summary>Changes nothing for a language that the game doesn't have.</summary>
    public void SetSelectedCaptionLibraryData(string captionLanguagePreference)
    {
        if (captionLanguagePreference == NoLanguage) return;

        var libraries = SelectedCaptionLibraryCollectionData.CaptionLibraries;
        int place = Array.FindIndex(libraries, l => l != null && l.CultureCode == captionLanguagePreference);
        if (place < 0) return;

        if (place == libraries.Length - 1) EnableBotStyledCaptions = true;
        SetSelectedCaptionLibraryData(libraries[place]);
    }

    /// <param name="selection">None switches captions off.</param>
    public void SetSelectedCaptionLibraryData(CaptionLibraryData selection)
    {
        if (selection == SelectedCaptionLibraryData) return;

        captions.Clear();
        SelectedCaptionLibraryData = selection;
        var font = selection != null && selection.FontData != null ? selection.FontData : defaultFontData;
        if (font != null)
            (CurrentFontAsset, CurrentFontStandardMaterial, CurrentFontCaptionMaterial) = (font.FontAsset, font.FontStandardMaterial, font.FontCaptionMaterial);
        Enabled = selection != null;
        Translate();
        OnCaptionLanguageChanged(selection);
    }

    /// <summary>Signs speak the language of the captions; who reads none may still have one.</summary>
    private void Translate()
    {
        string code = CurrentCultureCode ?? SystemLanguageToCultureCode(Culture.SystemLanguage);
        if (code == wordingCode) return;

        wordingCode = code;
        Wording.Use(SignWords.In(code), CurrentFontAsset);
    }

    /// <summary>Each mode has texts of its own; the language stays.</summary>
    public void SetGameMode(bool inDlcMode)
    {
        var collection = inDlcMode ? dlcLibraryCollectionData : mainGameCaptionLibraryCollectionData;
        if (collection == SelectedCaptionLibraryCollectionData) return;

        selectedCaptionLibraryCollectionData = collection;
        SetSelectedCaptionLibraryData(CurrentCultureCode);
    }

    /// <summary>None for a code that nobody knows.</summary>
    public static Culture GetCultureInfo(string cultureCode) => string.IsNullOrEmpty(cultureCode) ? null : Culture.Find(cultureCode);

    /// <param name="systemLanguage">Two letters.</param>
    public static string SystemLanguageToCultureCode(string systemLanguage) => systemLanguage switch
    {
        "zh" => "zh-CN",
        "fr" => "fr-FR",
        "de" => "de-DE",
        "ja" => "ja-JP",
        "ko" => "ko-KR",
        "es" => "es-MX",
        _ => "en-US",
    };

    private static void ReportLanguage(string happening)
    {
        string language = Settings.GetText(PLAYER_PREFS_CAPTION_LANGUAGE_KEY);
        AnalyticsManager.CustomEvent(happening, "Language_Name", language == NoLanguage ? language : $"{nameof(CaptionLibraryData)}-{language}");
    }

    // ---- captions ----

    /// <inheritdoc cref="CaptionQueue.Queue"/>
    public bool QueueCaption(Caption caption, float relativeStartTime) => captions.Queue(caption, relativeStartTime);

    /// <inheritdoc cref="CaptionQueue.Add"/>
    public bool AddCaption(Caption caption) => captions.Add(caption);

    public void RemoveCaption(Caption caption) => captions.Remove(caption);

    public void RemoveCaptions(Caption[] removed)
    {
        foreach (var caption in removed) RemoveCaption(caption);
    }

    /// <param name="timings">Their times count from now.</param>
    public Caption[] QueueSpeechCaptions(object speaker, params SpeechCaptionTimingData[] timings) => QueueCaptions(CaptionType.Speech, speaker, timings);

    /// <inheritdoc cref="QueueSpeechCaptions(object, SpeechCaptionTimingData[])"/>
    public Caption[] QueueSoundEffectCaptions(object speaker, params SpeechCaptionTimingData[] timings) =>
        QueueCaptions(CaptionType.SoundEffect, speaker, timings);

    /// <summary>Cuts a whole text into captions.</summary>
    public Caption[] QueueSpeechCaptions(object speaker, string fullText, float fullDuration) => QueueSpeechCaptions(speaker, SpeechCaptionTimingData.GenerateFromFullText(
        fullText, fullDuration, SpeechCaptionTimingData.CHAR_READING_RATE, SpeechCaptionTimingData.MIN_CAPTION_DURATION, SpeechCaptionTimingData.MAX_CAPTION_DURATION, false));

    public Caption[] GetActiveCaptions() => [.. captions.Active];
    public Caption[] GetActiveCaptionsByType(CaptionType type) => [.. captions.Active.Where(c => c.CaptionType == type)];
    public Caption[] GetActiveCaptionsBySpeaker(object speaker) => [.. captions.Active.Where(c => ReferenceEquals(c.Speaker, speaker))];

    public Sprite GetCaptionSpriteFromSpeakerSource(WorldItemData speaker) =>
        captionIconImplementation == null ? null : captionIconImplementation.GetCaptionSpriteFromSpeakerSource(speaker);

    private Caption[] QueueCaptions(CaptionType type, object speaker, SpeechCaptionTimingData[] timings)
    {
        var queued = new List<Caption>();
        foreach (var timing in timings)
        {
            var caption = new Caption(type, timing.Text, timing.Duration, speaker);
            if (QueueCaption(caption, timing.StartTime)) queued.Add(caption);
        }
        return [.. queued];
    }
}

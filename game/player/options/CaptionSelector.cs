/*
 * Turns the snap positions of a knob into a choice of caption library. OnCreated lays out one
 * position for none and one for each library, so a knob index is always one ahead of its
 * library's. OnEnabled turns the knob to the stored language and then listens; each new position
 * goes through Choose to the CaptionManager and the settings, then moves the needle and the text.
 * OnDisabled shuts the drawer and reports a changed language.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A knob for the language of the captions. Its first position is none, its last the way in which robots write.</summary>
public class CaptionSelector : Component
{
    private const float WidestStep = 20f, WholeTurn = 160f; // degrees
    private const int RobotAnswer = 98;

    [Authored] private GrabbableHinge languageSelectionKnob;
    [Authored] private Text languageDisplay;

    /// <summary>Slides from the first mark to the last.</summary>
    [Authored] private Transform needleTransform, needleMinPosition, needleMaxPosition;

    /// <summary>Marks each position.</summary>
    [Authored] private SceneObject indexIndicatorPrefab;

    /// <summary>Where the knob lies in a drawer, it turns only while that is wide open.</summary>
    [Authored] private GrabbableSlider drawerSlider;

    /// <summary>
    /// The position at the last enabling or report, not the last one passed.
    /// </summary>
    private int prevLanguageIndex;

    private static CaptionManager Captions => CaptionManager.Instance;
    private static CaptionLibraryData[] Libraries =>
        Captions && Captions.SelectedCaptionLibraryCollectionData is { } collection ? collection.CaptionLibraries : [];

    protected override void OnCreated()
    {
        int last = Libraries.Length;
        // With 4 libraries, 160 / 5 = 32 is cut to 20 and the marks lie at 0 to 80 degrees. With
        // 9, 160 / 10 = 16 puts the last at 144.
        float step = MathF.Min(WholeTurn / (last + 1), WidestStep);
        languageSelectionKnob.SetSnapValues([.. Enumerable.Range(0, last + 1).Select(i => i * step)]);
        // Half a step to either side leaves no gap between neighbouring marks.
        languageSelectionKnob.SetSnapWithinRange(step * 0.5f);
        languageSelectionKnob.SetLimits(last * step, 0f);
        for (int i = 0; i <= last; i++)
            SpawnUtils.SpawnFromTemplate(indexIndicatorPrefab, parent: needleMinPosition.Parent).Transform.SetLocalPose(PlaceOf(i), needleMinPosition.LocalRotation);
    }

    /// <summary>
    /// Of 4 libraries, index 1 lies a quarter of the way along. Max keeps an empty list from
    /// dividing zero by zero.
    /// </summary>
    private Vector3 PlaceOf(int index) =>
        Vector3.Lerp(needleMinPosition.LocalPosition, needleMaxPosition.LocalPosition, (float)index / Math.Max(Libraries.Length, 1));

    protected override void OnEnabled()
    {
        string chosen = Settings.GetText(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, CaptionManager.NoLanguage);
        // FindIndex gives -1 for a language that isn't there, which becomes 0, the position for
        // none.
        prevLanguageIndex = 1 + Array.FindIndex(Libraries, l => l != null && l.CultureCode == chosen);
        languageSelectionKnob.SetSnapIndex(prevLanguageIndex, suppressEvents: false);
        // Called by hand, as the handler joins only afterwards: needle and text are set once,
        // whatever the knob raises.
        LanguageSelectionKnob_OnSnapIndexSelected(languageSelectionKnob, prevLanguageIndex);
        languageSelectionKnob.OnSnapIndexSelected += LanguageSelectionKnob_OnSnapIndexSelected;
        if (drawerSlider == null) return;

        languageSelectionKnob.Grabbable.Enabled = drawerSlider.IsUpperLocked;
        drawerSlider.OnUpperLocked += DrawerSlider_OnUpperLocked;
        drawerSlider.OnUpperUnlocked += DrawerSlider_OnUpperUnlocked;
    }

    protected override void OnDisabled()
    {
        languageSelectionKnob.OnSnapIndexSelected -= LanguageSelectionKnob_OnSnapIndexSelected;
        if (drawerSlider is not null)
        {
            drawerSlider.OnUpperLocked -= DrawerSlider_OnUpperLocked;
            drawerSlider.OnUpperUnlocked -= DrawerSlider_OnUpperUnlocked;
            // Shut after the handlers have left, so this doesn't reach the knob, while other
            // listeners still hear of it.
            if (drawerSlider) drawerSlider.LockLower(suppressEvents: false, suppressSounds: true);
        }
        // Only the outcome counts: a knob turned away and back again reports nothing.
        int index = languageSelectionKnob.CurrentSnapIndex;
        if (index == prevLanguageIndex) return;

        prevLanguageIndex = index;
        AnalyticsManager.CustomEvent(
            AnalyticsEvents.EVENT_CHANGE_CAPTION_LANGUAGE,
            AnalyticsEvents.DATA_LANGAUGE_NAME,
            Settings.GetText(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY));
    }

    private void DrawerSlider_OnUpperLocked(GrabbableSlider drawer, bool isInitial) => languageSelectionKnob.Grabbable.Enabled = true;
    private void DrawerSlider_OnUpperUnlocked(GrabbableSlider drawer) => languageSelectionKnob.Grabbable.Enabled = false;

    private void LanguageSelectionKnob_OnSnapIndexSelected(GrabbableHinge knob, int index)
    {
        // Without libraries any index but 0 would reach for element -1 in Choose.
        if (Captions && (index == 0 || Libraries.Length > 0)) Choose(index);
        needleTransform.LocalPosition = PlaceOf(index);
        ShowLanguage();
    }

    private static void Choose(int index)
    {
        // Of 4 libraries, index 4 takes the last, Libraries[3], in the robots' style; index 2
        // takes Libraries[1] in the plain one.
        Captions.EnableBotStyledCaptions = index > 0 && index == Libraries.Length;
        Captions.SetSelectedCaptionLibraryData(index == 0 ? null : Libraries[Math.Min(index, Libraries.Length) - 1]);
        // Read back from the manager, so it must come after the selection.
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, Captions.CurrentCultureCode ?? CaptionManager.NoLanguage);
    }

    private void ShowLanguage()
    {
        if (!Captions || Captions.SelectedCaptionLibraryData == null)
        {
            languageDisplay.Value = CaptionManager.NoLanguage;
            return;
        }
        languageDisplay.Font = Captions.CurrentFontAsset;
        // The robots' 98 shows as 1100010. Other names lose what follows a bracket, so "English
        // (United States)" becomes "English"; without a culture the bare code is shown.
        languageDisplay.Value = Captions.EnableBotStyledCaptions ? $"{RobotAnswer:b}\n(Binary)"
            : Captions.CurrentCultureInfo is { } culture ? culture.NativeName.Split('(')[0].Trim() : Captions.CurrentCultureCode;
    }
}
